#pragma once

#include <array>

#include "engine/core/geometry.h"
#include "engine/core/image.h"
#include "engine/core/life.h"
#include "engine/inside.h"

namespace engine {

// What is seen is a look: a plain struct with `void paint(Painter p) const`, and perhaps with
// `Vec least(Painter p) const`, the size that it needs. Its picture follows from its fields, its size and
// how it's touched, and from nothing else. It is painted when one of them changes, and kept. A button's
// look can also have `double sinks() const`: how far it goes down while it's held, with all that lies on it.
template <class T>
concept Look = std::copyable<T> && requires(const T& look, Painter p) { look.paint(p); };

struct Fill {  // one colour, or {0xf87171, 0xb91c1c} from the top of the shape to its bottom
  Colour top, bottom;
  constexpr Fill(Colour both = WHITE) : Fill(both, both) {}
  constexpr Fill(std::integral auto both) : Fill(Colour(both)) {}
  constexpr Fill(Colour both, std::floating_point auto alpha) : Fill(Colour(both, alpha)) {}
  constexpr Fill(Colour top, Colour bottom) : top(top), bottom(bottom) {}
  bool operator==(const Fill&) const = default;
};
struct Shadow {
  Colour colour = CLEAR;
  Vec offset = {};
  double blur = 0;
};
struct Stroke {
  Colour colour = WHITE;
  double width = 1;
  bool closed = false, round = false;  // the second: its ends and corners
  std::vector<float> widths = {};      // spread along the line, instead of one width
  std::vector<Colour> colours = {};    // likewise
  std::string picture = {};            // tiled along it
};

enum Side : uint8_t { USUAL, BEGIN, CENTRE, END, WHOLE };
struct Text {
  std::string text = {};
  double size = 16;
  Colour colour = WHITE, outline_colour = BLACK;
  double outline = 0;
  double bold = 0;  // 0.18 to 0.58
  Side across = CENTRE, down = CENTRE;
  int lines = 1;        // the most it may take; what doesn't fit ends in …
  bool yields = false;  // a single line, too, may get less room than it needs, and is cut
  double line_gap = 0;
  Shadow shadow = {};
  void paint(Painter p) const;
  Vec least(Painter p) const;
};
struct Picture {
  std::string path = {};  // among the game's resources; one that is missing paints nothing
  enum Fit { INSIDE, COVER, STRETCH } fit = INSIDE;
  Rect region = {};  // all of it when empty
  bool mirrored = false;
  std::shared_ptr<const Image> image = nullptr;  // instead of a path
  void paint(Painter p) const;
  Vec least(Painter p) const;
};
struct Box {
  Fill fill = WHITE;
  double fold = 0;  // where on the way down the colour turns, softly; 0: evenly from top to bottom
  Corners corners = {};
  Edges border = {};
  Colour border_colour = BLACK;
  Shadow shadow = {};
  void paint(Painter p) const;
};

// Paints into one box, whose top left corner is (0, 0); drawing outside it is fine.
class Painter {
 public:
  Vec size() const { return _size; }
  Rect all() const { return {0, 0, _size.x, _size.y}; }
  bool held() const, pointed_at() const, focused() const, enabled() const;  // the part, or what it lies in

  Painter in(Rect box) const;  // the same picture with a frame of its own
  Painter at(Vec origin, double turned = 0) const, scaled(Vec by) const;  // {-1, 1} mirrors
  Painter faded(double alpha) const, glowing() const;  // the second adds its light to what lies below

  void draw(const Look auto& look) const { look.paint(*this); }  // any look can be a part of another
  void draw(const Look auto& look, Rect box) const { look.paint(in(box)); }
  Vec measure(const Text& text) const;
  void write(const Text& text, Vec baseline) const;  // its begin, middle or end lies there, as `across` says
  void say(std::string_view text) const;  // what an icon stands for: tests find and press it by this text
  void fill(Points outline, Fill) const;
  void fill(Points outline, std::span<const Colour> corners) const;
  void fill(std::span<const Outline> outlines_and_holes, Fill) const;
  // Triangles, three corners each. Places on the picture are in parts of its size; beyond 1 it repeats.
  void mesh(Points corners, std::span<const Colour>, Points on_picture, const Picture&) const;
  void line(Points, const Stroke&) const;
  void disc(Vec centre, Vec radius, Fill) const, ring(Vec centre, Vec radius, const Stroke&) const;
  void arc(Vec centre, Vec radius, double from, double to, const Stroke&) const;

 private:
  friend struct inside::Recorder;
  inside::Recorder* _recorder = nullptr;
  Vec _size;
  Vec _right = {1, 0}, _down = {0, 1}, _origin = {};  // its frame within the part's
  float _alpha = 1;
  bool _glows = false;
};

}  // namespace engine
