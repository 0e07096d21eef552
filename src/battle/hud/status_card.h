#pragma once

#include "engine/paint.h"

// How a mobile and its pilot do: the player's own, or the rival's, with less room.
struct StatusCard {
  std::string name = {}, mobile = {};  // the mobile's only on the own card
  int level = 1;
  double health = 0, max_health = 1, shield = 0, max_shield = 0;
  double fuel = 0;              // as a part of all
  int attack = 0, defense = 0;  // what the outfit adds, in percent
  bool is_rival = false;
  void paint(Painter p) const;

 private:
  void own(Painter) const, rival(Painter) const;
};
