#pragma once

#include "engine/widget.h"

// Where the battle's signs and controls lie on the glass, also for what points at them or keeps clear of
// them. What is pressed stays at the thumbs; on a longer glass the middle grows.
struct HudPlaces {
  Rect menu = {}, top_bar = {}, turn = {}, weather = {}, allies = {}, wind = {}, dial = {}, time = {},
       enemies = {}, order = {}, gains = {};  // the weather's is a part of the turn's
  Rect delays = {}, bonuses = {}, chat = {}, chat_lines = {}, tag = {};
  Rect pad = {}, left = {}, right = {}, up = {}, down = {};
  Rect console = {}, own = {}, weapons = {}, angle = {}, items = {}, ruler = {}, rival = {}, fire = {};
  Rect shot1 = {}, shot2 = {}, special = {}, fire_mode = {}, item1 = {}, item2 = {}, item3 = {}, item4 = {};

  Vec banners = {};    // they lie in one column below the dial: the middle of its upper edge
  Edges covered = {};  // how far all this reaches into the glass. Within, the battlefield is seen

  Vec on_ruler(double force) const;  // the place of that force on the ruler
};

// On a glass with a notch, for a match of so many players.
HudPlaces hud_places(Vec glass, Edges notch, int players);

inline Place at(Rect room, Place place = {}) {
  place.at = {room.x, room.y}, place.least = {room.w, room.h};
  place.across = place.down = BEGIN;
  return place;
}
