#pragma once

#include "engine/widget.h"

namespace engine {

// A button is any part with on_tap. What else the player changes is a field that leads in both directions:
// the player writes into it, and the control shows what stands there. Only the player's changes are told.
//
//   input(&_name, {.size = 18}, "Seu apelido", {.least = {300, 46}}, [this] { sign_in(); })
//
// Each lies in a Well, unless the last parameter gives it another look.

struct Well {  // sunken, and lit while one types there
  Colour top = 0x050d1f, bottom = 0x0d2148, border = 0x4f8fdc;
  double radius = 10;
  void paint(Painter p) const;
};

struct Typing {
  std::string text = {};
  bool focused = false;  // it has the keyboard, alone, until Enter, a tap elsewhere or the next focused field
  int most = 0;          // characters, when above 0
  bool masked = false;
  int caret = AT_THE_END;  // before which character one types
  double slid = 0;         // how far a text is moved that is longer than its field

  static constexpr int AT_THE_END = 1'000'000'000;
};
Part input(
    Typing* field,
    Text look,
    std::string hint,
    Place place,
    std::function<void()> entered = nullptr,
    Part behind = Well{});

struct Bar {
  double part = 0;  // 0 to 1
  Fill fill = WHITE, track = CLEAR;
  double corner = 2;
  void paint(Painter p) const;
};
Part slider(
    double* field,  // 0 to 1
    Place place,
    std::function<void()> moved = nullptr,
    Bar look = {.fill = {0x8be0ff, 0x1f78ee}, .track = 0x07122b, .corner = 6},
    Picture grip = {});

struct Choice {
  std::string text = {};
  bool enabled = true;
};
struct Sheet {  // on which the choices lie, above everything
  Colour top = 0x1c4a9c, bottom = 0x0b1f52, border = 0x7cc4ff;
  double radius = 12;
  void paint(Painter p) const;
};
Part drop_down(
    int* field,
    Text look,
    std::vector<Choice> choices,
    Place place,
    std::function<void()> chosen = nullptr,
    Part behind = Well{},
    Part sheet = Sheet{});

struct RichText {  // coloured and bold runs in one text. A chat is a list of them, each with its on_tap
  struct Run {
    std::string text = {};
    Colour colour = WHITE;
    double bold = 0;
  };
  std::vector<Run> runs = {};
  Text style = {};
  void paint(Painter p) const;
  Vec least(Painter p) const;
};

struct Particles {                // squares or pictures that fly. With an amount of 0 the living ones finish
  int amount = 20;                // how many fly at once, or in one burst
  Seconds life = 1, already = 0;  // starts as if it had run for so long
  double burst = 0;               // 0: one after the other, 1: all at once, again after each life
  bool again = true;              // otherwise just once; another who(), or an amount that was 0, begins anew
  bool stay = true;               // behind in the world when their part moves
  Vec area = {}, pull = {};       // they begin in a box of that size around the part's middle
  double direction = 0, spread = 0, spin = 0;  // up to so much to either side: PI is all around
  Vec speed = {}, size = 4;                    // from, to: each has its own for all its life
  std::vector<Colour> colours = {WHITE};       // along its life; end in a clear one to let it fade
  Picture picture = {};
  bool glowing = false;  // they add their light to what lies below
  void paint(Painter p) const;
};

}  // namespace engine
