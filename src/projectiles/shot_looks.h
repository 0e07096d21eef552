#pragma once

#include "engine/paint.h"
#include "projectiles/rules/shot_setup.h"

// What two ribbons do behind a shot.
enum class Ribbons : uint8_t {
  HELIX,  // twist around each other
  SMOKE,  // one billows, the other glows on the way
  WIND,   // braid
  SPARK,  // crackle
};

// What is seen at a shot's tail, alike for a mobile's weapons.
enum class Accent : uint8_t { NONE, COIL, THREADS, HANDS, ORBIT, ARC, GLINT, TRIM, THORNS, EDGE };

// How a weapon's shot is told from all others. A new weapon gets a row, and may fly with one of the white
// warheads, which take its colour: meteor_skull, blade_chakram, bio_crystal_seed, origami_star_wing.
struct ShotLook {
  ShotEffect of;
  const char* warhead;  // in src/assets/vfx/warheads, flying to the right
  Colour second;        // beside the weapon's own
  double spin = 0;      // radians a second
  Ribbons ribbons;
  Colour ribbon, other_ribbon;
  Accent accent = Accent::NONE;
};
const ShotLook& look_of(ShotEffect);
std::string warhead_picture(const char* name);

// 0 to 2: a mobile's first weapon, its second, its special one. Size and ornaments tell which.
int tier_of(const ShotSetup&);
Colour colour_of(ShotEffect);       // the weapon's own
Colour light_of(const ShotSetup&);  // what it shines in
