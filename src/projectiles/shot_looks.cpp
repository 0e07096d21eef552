/*
 * Holds the looks of weapon shots in one table, a row for an effect, and answers what drawing code
 * asks about a shot: its row, its tier, its own colour and the colour it shines in. The weapon's
 * main colour isn't in the table: it's looked up among the mobiles' definitions, and the row only
 * adds what goes with it. Nothing here changes while the game runs.
 */
#include "projectiles/shot_looks.h"

namespace {

// These lights take the place of a weapon's own colour in light_of.
constexpr Colour TELEPORT = 0xc080ff, HEAL_POT = 0x00e676, FORCE = 0xffd700;
// Shared by the rows with smoke ribbons; the leafy one is for THORN_SEED alone.
constexpr Colour SMOKE = 0x617085, LEAFY_SMOKE = 0x246147;

using E = ShotEffect;
using A = Accent;
// clang-format off
constexpr ShotLook LOOKS[] = {
    // warhead, second colour, spin, ribbons with their colours, accent
    {E::SPRING_BULLET,      "spring_bullet",      0xd97706, 0,    Ribbons::SMOKE, SMOKE,    0xfe9f20, A::COIL},
    {E::HEAVY_SHELL,        "heavy_shell",        0xfbbf24, 0,    Ribbons::SMOKE, SMOKE,    0xfe9f20, A::COIL},
    {E::MISSILE_BARRAGE,    "missile_barrage",    0xfde047, 0,    Ribbons::SMOKE, SMOKE,    0xfe9f20, A::COIL},
    {E::DRILL_SHELL,        "drill_shell",        0xcbd5e1, 0,    Ribbons::SMOKE, SMOKE,    0xf9bf29, A::THREADS},
    {E::SUB_MOLE_DRILL,     "sub_mole_drill",     0xe2e8f0, 0,    Ribbons::SPARK, 0xfb923c, 0xe2e8f0, A::THREADS},
    {E::SUB_SEISMIC_TORPEDO,"sub_seismic_torpedo",0xfde047, 0,    Ribbons::SPARK, 0xff5722, 0xfde047, A::THREADS},
    {E::VORTEX,             "vortex",             0xfbbf24, 0,    Ribbons::HELIX, 0xa855f7, 0xfbbf24, A::HANDS},
    {E::CHRONO_GEARS,       "chrono_gears",       0xa855f7, 11.5, Ribbons::HELIX, 0xf59e0b, 0xc084fc, A::HANDS},
    {E::BLACK_HOLE,         "black_hole",         0xfbbf24, 6.5,  Ribbons::HELIX, 0xa855f7, 0xfbbf24, A::HANDS},
    {E::SMOKE_SHOT,         "smoke_shot",         0xd97706, 0,    Ribbons::SMOKE, SMOKE,    0xfde047, A::NONE},
    {E::TOMMY_BURST,        "tommy_burst",        0xfef08a, 0,    Ribbons::SMOKE, SMOKE,    0xfde047, A::NONE},
    {E::CASE_CLOSED,        "case_closed",        0xfbbf24, 4.5,  Ribbons::SMOKE, SMOKE,    0xf47b36, A::NONE},
    {E::COSMIC_BALL,        "cosmic_ball",        0x38bdf8, 3.5,  Ribbons::HELIX, 0x38bdf8, 0xa855f7, A::ORBIT},
    {E::COSMIC_BOUNCE,      "cosmic_bounce",      0xa855f7, 9,    Ribbons::HELIX, 0x38bdf8, 0xa855f7, A::ORBIT},
    {E::COSMIC_PORTAL,      "cosmic_portal",      0x22d3ee, 7.5,  Ribbons::HELIX, 0x38bdf8, 0xa855f7, A::ORBIT},
    {E::CHI_ORB,            "chi_orb",            0x67e8f9, 0,    Ribbons::HELIX, 0xfacc15, WHITE,    A::ARC},
    {E::CHI_HEAL,           "chi_heal",           0xfbbf24, 8.5,  Ribbons::HELIX, 0x22d3ee, 0xfbbf24, A::ARC},
    {E::ELYSAR_STRIKE,      "elysar_strike",      0x38bdf8, 5.5,  Ribbons::HELIX, 0xff9800, 0xfef08a, A::ARC},
    {E::LASER_BEAM,         "laser_beam",         0x38bdf8, 0,    Ribbons::HELIX, 0xf472b6, 0x22d3ee, A::GLINT},
    {E::PRISM_SPLIT,        "prism_split",        0xf472b6, 0,    Ribbons::HELIX, 0xf472b6, 0x22d3ee, A::GLINT},
    {E::PRISM_BLAST,        "prism_blast",        0xec4899, 6.5,  Ribbons::HELIX, 0xec4899, 0x67e8f9, A::GLINT},
    {E::WIND_BOOMERANG,     "wind_boomerang",     0xe0f2fe, 20,   Ribbons::WIND,  0x2dd4bf, 0xe0f2fe, A::TRIM},
    {E::WIND_DOUBLE,        "wind_double",        0x2dd4bf, 20,   Ribbons::WIND,  0x2dd4bf, 0xe0f2fe, A::TRIM},
    {E::WIND_VORTEX,        "wind_vortex",        0x34d399, 20,   Ribbons::WIND,  0x06b6d4, 0xe0f2fe, A::NONE},
    {E::THORN_SEED,         "thorn_seed",         0xbef264, 0,    Ribbons::SMOKE, LEAFY_SMOKE, 0x70d871, A::THORNS},
    {E::SUB_CARNIVORE_ROOT, "sub_carnivore_root", 0xfef9c3, 0,    Ribbons::SPARK, 0x22c55e, 0xfef9c3, A::THORNS},
    {E::SUB_QUEEN_ERUPTION, "sub_queen_eruption", 0xf43f5e, 5,    Ribbons::SPARK, 0x84cc16, 0xf43f5e, A::THORNS},
    {E::SHADOW_BOLT,        "shadow_bolt",        0xe879f9, 0,    Ribbons::HELIX, 0x9333ea, 0xe879f9, A::NONE},
    {E::SUB_SHADOW_DIVE,    "sub_shadow_dive",    0xf43f5e, 0,    Ribbons::SPARK, 0x9333ea, 0xf43f5e, A::EDGE},
    {E::SUB_ABYSS_ECLIPSE,  "sub_abyss_eclipse",  0x9333ea, 8,    Ribbons::SPARK, 0xf43f5e, 0x9333ea, A::EDGE},
};
// clang-format on

static_assert(in_order(LOOKS, &ShotLook::of, int(E::SUB_ABYSS_ECLIPSE) + 1));

}  // namespace

// The effect's number is the index, so rows must stand in the order of the enum, without gaps; the
// assertion below the table stops the build otherwise. It counts up to SUB_ABYSS_ECLIPSE, so an
// effect added after that one needs its row and a new last name there. The table lives as long as
// the program, so callers may keep a pointer to a row, as Warhead does.
const ShotLook& look_of(ShotEffect effect) {
  return LOOKS[size_t(effect)];
}

// The name is a row's warhead, without folder or ending. ShotLights::pictures lists the same paths
// that warhead draws, so both must be built here.
std::string warhead_picture(const char* name) {
  return std::string("src/assets/vfx/warheads/") + name + ".png";
}

// Weapon types are taken to count from 1, so the third gives 2. The result is used as an index
// into the three tiers of the warheads. Items get 0, as their weapon says nothing about their
// looks.
int tier_of(const ShotSetup& it) {
  return it.is_weapon() ? int(it.weapon) - 1 : 0;
}

// The kind is asked first, because an item's setup still has the default effect and would
// otherwise shine like a SPRING_BULLET. The force beam's gold then goes before the weapon's own
// colour.
Colour light_of(const ShotSetup& it) {
  if (it.kind == ShotKind::TELEPORT) return TELEPORT;
  if (it.kind == ShotKind::HEAL_POT) return HEAL_POT;
  return it.is_force_empowered ? FORCE : colour_of(it.effect);
}

// Walks through the mobiles until a weapon has this effect. If several share it, the first one's
// colour counts for all of them; an effect that no weapon has is white.
Colour colour_of(ShotEffect effect) {
  for (const MobileDefinition& mobile : MOBILES)
    for (const WeaponDefinition& weapon : mobile.weapons)
      if (weapon.effect == effect) return weapon.color;
  return WHITE;
}
