#pragma once

#include "kit/icons.h"

// What a window tells the player beside its rows and keys.

// How it goes, or went. `status` and `Toast` are written in its colour.
enum class Tone : uint8_t { DONE, UNDER_WAY, MIND_THIS, FAILED };
Colour colour_of(Tone);

// A line that stays. Without a text there is none.
Part status(Tone, std::string text);

// Stands in a list without rows.
Part empty_list(Icon::Kind, std::string text, double widest = 640);

// A line that goes by itself. It lets touches through. The window keeps it in an Own, and mentions it where
// it shall appear:
//   part({.at = {0, -16}, .across = CENTRE, .down = END, .layer = 1}, _toast)
class Toast : public Widget {
 public:
  void say(Tone, std::string text);  // instead of what it said before
  void hide() { _text.clear(); }

 private:
  Task pass();  // comes, stays a while, and fades
  Part picture() override;

  Tone _tone = Tone::DONE;
  std::string _text;
  double _shown = 0;  // 0 to 1
  Task _course;
};
