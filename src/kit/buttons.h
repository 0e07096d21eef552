#pragma once

#include "kit/captions.h"
#include "kit/icons.h"

struct Sign {  // Icon::LOCK, Icon{Icon::LOCK, WHITE} or a picture, as large as there's room
  Sign(Icon::Kind kind) : Sign(Icon{kind}) {}
  Sign(Icon icon) : seen(icon) {}
  Sign(const Picture& picture) : seen(part(picture, {.least = 1, .across = WHOLE, .down = WHOLE})) {}
  Part seen;
};

// What stands on a key: "JOGAR", or a sign before it too, or a smaller line below it.
//   button(GREEN, {Icon::CHECK, "CONFIRMAR COMPRA"}, …)    action(GOLD, {SWORDS, "JOGAR", "contra bots"}, …)
struct Words {
  Words(const char* text) : text(text) {}
  Words(std::string text, std::string below = "") : text(std::move(text)), below(std::move(below)) {}
  Words(Sign sign, std::string text = "", std::string below = "")
      : sign(sign.seen), text(std::move(text)), below(std::move(below)) {}
  Part sign = {};
  std::string text, below = {};
  bool shrinks = false;  // written smaller where the key has less room than it needs
};

// The action of a key that may be pressed only sometimes. Without one it's grey and silent, but still stops
// the finger.
//   button(GREEN, "COMPRAR", when(_chosen, [this] { buy(); }))
Reaction<> when(bool may, Reaction<> action);

// As wide as its words need, or wider.
Part button(Surface, const Words&, Reaction<> tapped);

// The way out of a screen or a window, which the phone's back key presses too.
Part back_button(const Words&, Reaction<> tapped, Surface = RED);

// A square with a picture or a sign, and perhaps a word across its lower edge.
Part icon_button(Surface, Sign, Reaction<> tapped, std::string below = "");

// One of several, of which the active one is lit. In GREEN it's a switch.
Part choice(Surface lit, const Words&, bool active, Reaction<> tapped);

// What a screen is there for.
Part action(Surface, const Words&, Reaction<> tapped);

// Shows the field, and changes it.
Part check_box(bool* field, std::string text, std::function<void()> changed = nullptr);
