#pragma once

#include "engine/widget.h"

// Where the battle's signs and controls lie on the glass, for whoever points at them or keeps clear of them.
// What is pressed stays at the thumbs; on a longer glass the middle grows. What there isn't is nowhere.
struct HudPlaces {
  Rect menu = {}, top_bar = {}, turn = {}, allies = {}, wind = {}, dial = {}, time = {}, enemies = {},
       order = {}, gains = {};
  Rect delays = {}, bonuses = {}, chat = {}, chat_lines = {}, tag = {};
  Rect pad = {}, left = {}, right = {}, up = {}, down = {};
  Rect console = {}, own = {}, weapons = {}, second_weapon = {}, angle = {}, items = {}, first_item = {},
       ruler = {}, rival = {}, fire = {};

  Edges covers(Vec glass) const;  // how far they reach into it. Signs of what it doesn't show keep within
};

// On a glass with a notch, for a match of so many players.
HudPlaces hud_places(Vec glass, Edges notch, int players);

// One of the four cards in `weapons` or `items`.
Rect card_in(Rect row, int number, double gap);
inline constexpr double WEAPON_GAP = 5, ITEM_GAP = 9;

inline Place at(Rect room, Place its = {}) {
  its.at = {room.x, room.y}, its.least = {room.w, room.h};
  its.across = its.down = BEGIN;
  return its;
}
