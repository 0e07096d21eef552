#pragma once

#include "battle/hud/hud_places.h"

// A weapon, the fire mode or an item: one touch each.
struct ActionCard {
  enum State : uint8_t {
    READY,
    CHOSEN,  // or armed for the next shot
    WAITS,   // for the player's turn
    OFF,
    USED,
  };
  std::string above = {}, aside = {}, below = {};  // the second at the upper right
  Colour accent = WHITE;
  State state = READY;
  void paint(Painter p) const;
};

// With a picture or an icon in it. Without a reaction it can't be touched.
Part action_card(
    Rect room,
    const ActionCard&,
    Part sign,
    Rect sign_room,
    std::string tip,
    Reaction<> touched,
    Key = NO_KEY);
