#pragma once

#include <memory>

#include "engine/controls.h"

namespace engine {
struct Files;
}

// Texts become lines of glyphs, and glyphs become pictures. Nothing here needs a display.
namespace engine::inside {

constexpr int EMOJI = 2;  // the typeface of pictures, of which each takes as long as many letters

struct Glyph {
  uint16_t face = 0;
  uint16_t run = 0;  // whose colour and boldness it has
  uint32_t number = 0;
  Vec at;  // its origin on the baseline, from the paragraph's upper left corner
};

// A text that is shaped, wrapped and cut for one width, in the units of the text's own size.
struct Paragraph {
  std::vector<Glyph> glyphs;
  std::vector<float> baselines;  // one a line
  Vec size;                      // of all lines, with the room that the letters themselves take
  bool cut = false;              // it ends in …
};

struct GlyphPicture {
  int width = 0, height = 0;
  Vec offset;             // from the glyph's origin to the picture's upper left corner, in device pixels
  bool coloured = false;  // an emoji: four premultiplied bytes a pixel instead of one of coverage
  std::vector<uint8_t> pixels;  // empty for a space
};

// Where each character of a text begins, in bytes, and where the last one ends. A character is what a reader
// takes for one: accents and an emoji's modifiers belong to it.
std::vector<size_t> characters_in(std::string_view text);

class Typesetter {
 public:
  explicit Typesetter(const Files& resources);
  ~Typesetter();

  // Lays a text out, or finds it in memory, where it stays while it's asked for now and then. `width` is the
  // room it has; with 0 it takes what it needs. Of `style` the size, bold, across, lines, yields and line_gap
  // count.
  std::shared_ptr<const Paragraph> set(std::span<const RichText::Run>, const Text& style, float width);
  std::shared_ptr<const Paragraph> set(const Text&, float width);

  // Where the caret stands before each character and after the last, on a single line: as many places as
  // characters_in tells. Before one that is read from right to left it stands to the right; the text is as
  // wide as the furthest.
  std::vector<float> carets(const Text&);

  // Where the characters of a text lie in its paragraph, if that isn't cut and its lines begin at the left.
  // Those that a line's end swallows are nowhere.
  struct CharacterBox {
    size_t begin = 0;  // in bytes, over all runs
    Rect box;          // as high as its line
  };
  std::vector<CharacterBox> characters(std::span<const RichText::Run>, const Text& style, float width);

  // One glyph for a text of `pixels` device pixels, thickened by `bold`, or, when `outline` device pixels are
  // above 0, the broader letter that lies behind it. `shift` is a part of a pixel to the right.
  GlyphPicture draw(const Glyph&, float pixels, float bold, float outline, float shift = 0);

  // Has the disk read their typeface, which is large, before the first text needs it.
  void expect_emoji();

 private:
  struct Insides;
  std::unique_ptr<Insides> _insides;
};

}  // namespace engine::inside
