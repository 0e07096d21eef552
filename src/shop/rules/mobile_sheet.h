#pragma once

#include "catalogue/cosmetics.h"

// All that the garage says of a mobile, with what the pilot wears.
struct MobileSheet {
  struct Measure {
    std::string text;
    double share, more = 0;  // of its gauge; the second comes from the outfit
  };
  struct Shot {
    std::string name, way;  // "AÉREO SALVA DUPLA 2X"
    std::string damage, delay;
  };

  MobileSheet(MobileId, const AvatarLoadout&);

  std::string place;  // among all
  std::string armour, name, role, triangle;
  Measure health, fuel, protection, difficulty;
  std::array<std::string, 6> bonuses;  // attack, defence, health, digging, popularity, delay
  std::array<Shot, 3> shots;
};
