/*
 * Builds the keys of the game's screens. button(), back_button(), action() and choice() differ in
 * their Shape and surface and share key_of(), which has written() lay out the sign and lines. An
 * empty reaction is what marks a key as off, and when() makes one from a condition. icon_button()
 * follows the same rule with a layout of its own, while check_box() changes a field directly.
 */
#include "kit/buttons.h"

#include "engine/controls.h"

namespace {

constexpr double FINGERTIP = 48;  // what is drawn smaller lies in an unseen part of this size
constexpr double OFF = 0.38;      // so clear is the sign of a key that can't be pressed

struct Shape {
  Place place;
  double radius, lip;
  double text, below, sign;  // how high
  bool sign_aside = false;   // before the middle, not in it
};
const Shape BUTTON = {{.least = {0, 48}, .inside = {16, 2, 16, 7}}, 12, 4.5, 18, 13, 26},
            CHOICE = {{.least = {70, 42}, .inside = {12, 2, 12, 6}}, 10, 4, 16, 13, 24},
            ACTION = {{.least = {250, 72}, .inside = {12, 3, 18, 9}}, 14, 5.5, 31, 17, 60, true};

// The sign, and both lines close below each other, in the middle.
Part written(const Words& words, const Shape& shape, Colour colour, Colour ink, double clear) {
  // An empty text gives an empty part instead of a blank line. Words that shrink may go down to 10
  // here, below the usual 13.
  const auto line = [&](const std::string& text, double size) {
    const Text shown = caption(text, size, colour, ink);
    return text.empty() ? Part() : words.shrinks ? Part(Shrinking{shown, 10}) : Part(shown);
  };
  if (!words.sign && words.below.empty()) return line(words.text, shape.text);
  return part(
      {.lay = ROW, .gap = 8, .pack = CENTRE},
      words.sign ? part({.least = shape.sign, .alpha = clear}, words.sign) : Part(),
      part(
          {.share = shape.sign_aside ? 1.0 : 0,
           .lay = COLUMN,
           .gap = shape.text * -0.2,
           .pack = CENTRE,
           .visible = !words.text.empty()},
          line(words.text, shape.text),
          line(words.below, shape.below)));
}

// The outer part catches the finger and is at least 48 high, while the Slab inside may be lower,
// as with a CHOICE of 42. It's solid even when off, so a tap doesn't fall through to what lies
// behind. Further reactions, such as the back key, come in through more.
Part key_of(const Shape& shape, Surface surface, const Words& words, Reaction<> tapped, auto... more) {
  const bool off = !tapped;
  if (off) surface = GREY;
  const Colour colour = off || surface == NAVY ? Colour(0xc7d6f2) : WHITE;
  Place place = shape.place;
  place.across = WHOLE;
  // Two lines need more height: this lifts a CHOICE from 42 to 48 and leaves the other shapes as
  // they are.
  if (!words.below.empty()) place.least.y = std::max(place.least.y, float(FINGERTIP));
  return part(
      {.least = {0, FINGERTIP}, .enabled = !off, .solid = true},
      on_tap(tapped),
      more...,
      part(
          Slab{surface, shape.radius, shape.lip},
          place,
          written(words, shape, colour, surface.ink, off ? OFF : 1)));
}

}  // namespace

// The empty reaction isn't just a silent one: key_of() and icon_button() test for it and turn the
// key grey.
Reaction<> when(bool may, Reaction<> action) {
  return may ? action : nullptr;
}

Part button(Surface surface, const Words& words, Reaction<> tapped) {
  return key_of(BUTTON, surface, words, tapped);
}

// Passes KEY_BACK along as one more part of the key, next to the tap.
Part back_button(const Words& words, Reaction<> tapped, Surface surface) {
  return key_of(BUTTON, surface, words, tapped, key(KEY_BACK));
}

Part action(Surface surface, const Words& words, Reaction<> tapped) {
  return key_of(ACTION, surface, words, tapped);
}

Part choice(Surface lit, const Words& words, bool active, Reaction<> tapped) {
  return key_of(CHOICE, active ? lit : NAVY, words, tapped);
}

// With a word below, the square grows from 48 to 76 x 62, and the sign moves up by 5 to make room
// for it.
Part icon_button(Surface surface, Sign sign, Reaction<> tapped, std::string below) {
  if (!tapped) surface = GREY;
  const bool has_word = !below.empty();
  return part(
      Slab{surface, 12, 4},
      {.least = has_word ? Vec(76, 62) : Vec(FINGERTIP), .enabled = bool(tapped), .solid = true},
      on_tap(tapped),
      part(
          {.at = {0, has_word ? -5 : -2},
           .least = has_word ? 46 : 28,
           .across = CENTRE,
           .down = CENTRE,
           .alpha = tapped ? 1 : OFF},
          sign.seen),
      has_word ? part({.at = {0, 5}, .down = END}, caption(std::move(below), 15)) : Part());
}

// Keeps the pointer for the tap, so the field must not be null and must outlive the part. The tick
// is read while the part is built, so a change shows once it's built again.
Part check_box(bool* field, std::string text, std::function<void()> changed) {
  constexpr double WIDEST = 460;
  return part(
      {.least = {0, FINGERTIP}, .lay = ROW, .gap = 10},
      on_tap([field, changed] {
        *field = !*field;
        // Comes after the flip, so that changed() already finds the new value in the field.
        if (changed) changed();
      }),
      part(
          Well{.radius = 8},
          {.least = 32, .down = CENTRE, .inside = 4},
          *field ? Part(Icon{Icon::CHECK, 0x4ade80}) : Part()),
      part(Wrapped{caption_from_left(std::move(text), 16), WIDEST}, {.share = 1, .down = CENTRE}));
}
