/*
 * Draws a weapon's icon from marks written as short path strings. Painting lays the ground first
 * if the weapon burrows, then the drawing from a table with a row for each effect, then the
 * stamps, which repeat shared marks at other places, sizes and colours. Table and stamps belong
 * together: the drawings left empty are those whose whole shot comes from stamps, so taking away
 * their stamps would leave nothing of it.
 */
#include "kit/weapon_icons.h"

#include "kit/marks.h"

namespace {

using enum ShotEffect;
using enum Mark::Ink;

// clang-format off
constexpr Marks MISSILE = {
  {"M-30 56 Q-24 92 0 114 Q24 92 30 56", 0, 0xfde047},
  {"M0 -108 Q50 -58 38 64 L-38 64 Q-50 -58 0 -108", 0, CLEAR, AROUND_IT},
  {"M0 -108 Q27 -82 35 -44 L-35 -44 Q-27 -82 0 -108", 0, 0xfef9c3, NONE}};
// Four bars through the middle make eight teeth, 45 degrees apart. The slanting ones end at 60,
// 60, about 85 from the middle, and so are practically as long as the straight ones with their 84.
// The teeth and the disc name no colour here, as each stamp brings its own.
constexpr Marks GEAR = {
  {"M-84 0 L84 0", 38}, {"M0 -84 L0 84", 38}, {"M-60 -60 L60 60", 38}, {"M60 -60 L-60 60", 38},
  {"O0 0 60 0 360"}, {"O0 0 30 0 360", 0, 0xfef08a, AROUND_IT}};
// Lies flat, 98 to each side but only 42 up and down. COSMIC_PORTAL stamps it twice, turned by 32
// and by -32, so that the two cross.
constexpr Marks ORBIT = {{"M98 0 Q98 42 0 42 Q-98 42 -98 0 Q-98 -42 0 -42 Q98 -42 98 0", 18}};
constexpr Marks SPARK = {{"S0 0 100 4 38"}};
// The ground reaches 98 each way and so nearly fills the 200 units. The bar is 24 thick around
// -86, from -98 to -74, which makes it level with the ground's upper edge.
constexpr Marks EARTH = {  // behind what burrows
  {"M-98 -98 L98 -98 L98 98 L-98 98", 0, 0x6b4230}, {"M-86 -86 L86 -86", 24, 0x84cc16, NONE}};

struct Drawing {
  ShotEffect of;
  Marks marks;
};
constexpr Drawing DRAWINGS[] = {
  {SPRING_BULLET, {
    {"M-80 79 L-96 40 L-23 80 L-62 6 L10 48", 19, 0xcbd5e1},
    {"M-41 -16 L17 44 L53 10 Q96 -32 91 -86 Q38 -92 -6 -51", 0, 0xef4444, AROUND_IT},
    {"M-41 -16 L17 44 L37 25 L-21 -35", 0, 0xfbbf24, NONE}, {"M47 -65 L7 -32", 14, 0xfecaca, NONE}}},
  {HEAVY_SHELL, {}},
  {MISSILE_BARRAGE, {}},

  {DRILL_SHELL, {
    {"M-100 -16 L-41 -92 L-17 -73 L-76 3", 0, 0xf59e0b},
    {"M-79 13 L-8 -78 L84 67", 0, 0x34d399, AROUND_IT}, {"M-62 16 L17 -42", 15, 0xfef08a, NONE},
    {"M-15 32 L40 -6", 15, 0xfef08a, NONE}, {"M28 45 L59 31", 13, 0xfef08a, NONE}}},
  {SUB_MOLE_DRILL, {}},
  {SUB_SEISMIC_TORPEDO, {
    {"O0 74 84 180 360", 22, 0x34d399}, {"M-46 84 L-30 -30 L0 -96 L30 -30 L46 84", 0, 0xfbbf24, AROUND_IT},
    {"M-20 84 L0 -40 L20 84", 0, 0xef4444, NONE}}},

  {VORTEX, {
    {"O0 0 84 0 360", 0, 0x4c1d95}, {"O0 0 74 0 360", 24, 0xc084fc, NONE},
    {"M0 0 L44 -40", 20, 0xfde047, NONE}, {"M0 0 L-8 -50", 18, 0xffffff, NONE},
    {"O0 0 13 0 360", 0, 0xffffff, NONE}}},
  {CHRONO_GEARS, {
    {"M-60 -76 L60 -76 Q58 -30 14 0 L-14 0 Q-58 -30 -60 -76", 0, 0xa855f7},
    {"M-14 0 L14 0 Q58 30 60 76 L-60 76 Q-58 30 -14 0", 0, 0x38bdf8},
    {"M-66 -82 L66 -82", 26, 0xfde047, AROUND_IT}, {"M-66 82 L66 82", 26, 0xfde047, AROUND_IT}}},
  {BLACK_HOLE, {
    {"M-98 40 C-120 -4 70 -92 98 -40 C120 4 -70 92 -98 40", 0, 0xfacc15},
    {"M-70 28 C-86 0 50 -62 70 -28 C86 0 -50 62 -70 28", 0, 0xf97316, NONE},
    {"O0 0 48 0 360", 14, 0xe879f9, AROUND_IT}, {"O0 0 44 0 360", 0, 0x050814, NONE},
    {"M-90 44 C-60 70 62 20 92 -28", 17, 0xfef08a, NONE}}},

  {SMOKE_SHOT, {
    {"O-46 36 42 0 360", 0, 0x94a3b8}, {"O44 40 42 0 360", 0, 0x94a3b8}, {"O0 -16 62 0 360", 0, 0xcbd5e1},
    {"O0 44 44 0 360", 0, 0xcbd5e1}, {"O0 -22 26 -180 60", 19, 0xb45309, NONE},
    {"M13 2 L0 20", 19, 0xb45309, NONE}, {"O0 54 12 0 360", 0, 0xb45309, NONE}}},
  {TOMMY_BURST, {
    {"M-58 -58 L-58 -86 L-14 -86 L-14 -58", 14, 0x94a3b8}, {"M-98 -60 L26 -60 L26 20 L-98 20", 0, 0xfbbf24},
    {"M-82 -44 L10 -44 L10 4 L-82 4", 0, 0x334155, NONE},
    {"M12 0 L12 -28 L62 -28 L62 0", 15, 0x94a3b8, AROUND_IT},
    {"M-32 0 L98 0 L98 86 L-32 86", 0, 0xfbbf24, AROUND_IT},
    {"M-15 17 L81 17 L81 69 L-15 69", 0, 0x475569, NONE}, {"O33 43 16 0 360", 0, 0xfef08a, NONE}}},
  {CASE_CLOSED, {
    {"O0 0 70 0 360", 24, 0xfacc15}, {"M-90 0 L-46 0", 18, 0xfef9c3}, {"M46 0 L90 0", 18, 0xfef9c3},
    {"M0 -90 L0 -46", 18, 0xfef9c3}, {"M0 46 L0 90", 18, 0xfef9c3}, {"O0 0 30 0 360", 0, 0xef4444}}},

  {COSMIC_BALL, {
    {"M-100 92 Q-64 -8 6 -66 L66 -6 Q8 66 -100 92", 0, 0x38bdf8},
    {"M-66 62 Q-40 10 8 -28 L28 -8 Q-10 40 -66 62", 0, 0xe0f2fe, NONE},
    {"O34 -34 56 0 360", 0, 0x2563eb, AROUND_IT}, {"O16 -54 17 0 360", 0, 0xe0f2fe, NONE}}},
  {COSMIC_BOUNCE, {
    {"M-92 88 L92 88", 22, 0x38bdf8}, {"O-50 26 34 0 360", 0, 0x93c5fd, AROUND_IT},
    {"O42 -34 56 0 360", 0, 0x2563eb, AROUND_IT}, {"O24 -54 17 0 360", 0, 0xe0f2fe, NONE}}},
  {COSMIC_PORTAL, {}},

  {CHI_ORB, {
    {"O52 30 34 0 360", 0, 0xf472b6}, {"O0 60 34 0 360", 0, 0xf472b6}, {"O-52 30 34 0 360", 0, 0xf472b6},
    {"O-52 -30 34 0 360", 0, 0xf472b6}, {"O0 -60 34 0 360", 0, 0xf472b6}, {"O52 -30 34 0 360", 0, 0xf472b6},
    {"O0 0 48 0 360", 0, 0xfde047, AROUND_IT}, {"O0 0 22 0 360", 0, 0xffffff, NONE}}},
  {CHI_HEAL, {
    {"O0 0 90 0 360", 0, 0x10b981},
    {"M0 -90 C-44 -90 -44 0 0 0 C44 0 44 90 0 90 C-120 90 -120 -90 0 -90", 0, 0xfde047, NONE},
    {"M0 -44 L0 44", 30, 0xffffff, AROUND_IT}, {"M-44 0 L44 0", 30, 0xffffff, AROUND_IT},
    {"M0 -44 L0 44", 30, 0xffffff, NONE}}},
  {ELYSAR_STRIKE, {
    {"S0 0 108 8 50", 0, 0xf59e0b}, {"O0 0 46 0 360", 0, 0xfde047, AROUND_IT},
    {"O0 0 22 0 360", 0, 0xffffff, NONE}}},

  {LASER_BEAM, {
    {"M-62 48 L90 -70", 40, 0xec4899}, {"M-62 48 L90 -70", 24, 0x38bdf8, NONE},
    {"M-62 48 L90 -70", 10, 0xffffff, NONE}, {"M-50 -8 L-3 39 L-50 86 L-97 39", 0, 0xf472b6, AROUND_IT}}},
  {PRISM_SPLIT, {
    {"M-94 16 L-20 0", 22, 0xf472b6}, {"M0 0 L92 -66", 26, 0x38bdf8}, {"M0 0 L92 66", 26, 0xe879f9},
    {"M-12 -52 L38 0 L-12 52 L-62 0", 0, 0xf0f9ff, AROUND_IT},
    {"M-12 -52 L-12 52 L-62 0", 0, 0xbae6fd, NONE}}},
  {PRISM_BLAST, {
    {"M-98 18 L-30 4", 20, 0xffffff}, {"M10 -14 L96 -58", 22, 0xfacc15}, {"M16 4 L98 4", 22, 0x38bdf8},
    {"M16 20 L96 66", 22, 0xf472b6}, {"M-10 -90 L66 76 L-86 76", 0, 0x7dd3fc, AROUND_IT},
    {"M-10 -90 L-10 76 L-86 76", 0, 0xe0f2fe, NONE}}},

  {WIND_BOOMERANG, {
    {"M-98 44 L-30 26", 16, 0x38bdf8}, {"M-82 84 L-2 62", 16, 0x38bdf8},
    {"M-58 -98 Q-78 -96 -70 -78 Q30 -60 42 84 Q48 102 66 92 Q104 74 92 10 Q76 -92 -58 "
     "-98", 0, 0x34d399, AROUND_IT}, {"M-46 -82 Q62 -70 74 66", 13, 0xecfdf5, NONE}}},
  {WIND_DOUBLE, {
    {"O-40 34 48 -30 230", 26, 0x0ea5e9}, {"O-40 34 17 0 360", 0, 0xffffff},
    {"O40 -30 48 150 410", 26, 0x7dd3fc, AROUND_IT}, {"O40 -30 17 0 360", 0, 0xffffff, AROUND_IT}}},
  {WIND_VORTEX, {
    {"M-78 -78 L78 -78", 36, 0xfacc15}, {"M-56 -34 L64 -34", 34, 0xd9e37a}, {"M-42 8 L40 8", 32, 0x9fd8b0},
    {"M-14 48 L36 48", 30, 0x5cc4e6}, {"M-2 84 L8 84", 28, 0x38bdf8}}},

  {THORN_SEED, {
    {"M-50 -34 L-90 -66", 20, 0xfbbf24}, {"M50 -34 L90 -66", 20, 0xfbbf24},
    {"M0 -98 Q76 -44 62 -8 Q48 44 0 100 Q-48 44 -62 -8 Q-76 -44 0 -98", 0, 0x22c55e, AROUND_IT},
    {"M0 -62 Q34 -30 28 -8 Q20 24 0 56 Q-20 24 -28 -8 Q-34 -30 0 -62", 0, 0xd9f99d, NONE}}},
  {SUB_CARNIVORE_ROOT, {
    {"M-66 92 Q-92 0 -58 -92 Q-10 -20 -6 92", 0, 0x4ade80}, {"M66 92 Q92 0 58 -92 Q10 -20 6 92", 0, 0xa3e635},
    {"M-62 -40 L-38 -24", 12, 0xfef9c3, NONE}, {"M-60 4 L-32 14", 12, 0xfef9c3, NONE},
    {"M62 -40 L38 -24", 12, 0xfef9c3, NONE}, {"M60 4 L32 14", 12, 0xfef9c3, NONE},
    {"M-78 88 Q0 30 78 88", 22, 0xf59e0b, AROUND_IT}}},
  {SUB_QUEEN_ERUPTION, {
    {"M0 60 L-84 -6", 14, 0x4ade80}, {"M0 60 L-46 -64", 14, 0x4ade80}, {"M0 60 L0 -86", 14, 0x4ade80},
    {"M0 60 L46 -64", 14, 0x4ade80}, {"M0 60 L84 -6", 14, 0x4ade80}, {"O-84 -6 18 0 360", 0, 0xfacc15},
    {"O-46 -64 18 0 360", 0, 0xfacc15}, {"O0 -86 18 0 360", 0, 0xfacc15}, {"O46 -64 18 0 360", 0, 0xfacc15},
    {"O84 -6 18 0 360", 0, 0xfacc15},
    {"M0 -28 Q10 4 44 20 Q74 44 54 76 Q36 100 0 100 Q-36 100 -54 76 Q-74 44 -44 20 Q-10 4 0 "
     "-28", 0, 0xe11d48, AROUND_IT}, {"M0 10 Q22 46 0 86 Q-22 46 0 10", 0, 0xfda4af, NONE}}},

  {SHADOW_BOLT, {
    {"O0 0 62 0 360", 0, 0x7e22ce}, {"O0 0 84 -40 212", 21, 0xc084fc, AROUND_IT},
    {"O0 0 34 0 360", 0, 0x12061f, NONE}, {"O14 -14 13 0 360", 0, 0xfbbf24, NONE}}},
  {SUB_SHADOW_DIVE, {
    {"M-22 96 Q-104 84 -98 -6 Q-90 -74 -14 -98 Q-58 -40 -44 10 Q-36 40 4 60", 0, 0xa855f7},
    {"M-74 -14 Q-70 -44 -46 -66", 14, 0xe9d5ff, NONE},
    {"M22 96 Q104 84 98 -6 Q90 -74 14 -98 Q58 -40 44 10 Q36 40 -4 60", 0, 0xe11d48, AROUND_IT},
    {"M74 -14 Q70 -44 46 -66", 14, 0xfecdd3, NONE}, {"O0 2 20 0 360", 0, 0xfbbf24, AROUND_IT}}},
  {SUB_ABYSS_ECLIPSE, {
    {"S0 0 106 12 80", 0, 0xf59e0b}, {"O0 0 66 0 360", 16, 0xfde047, NONE},
    {"O0 0 58 0 360", 0, 0x070312, NONE}, {"O0 0 46 120 250", 13, 0xc084fc, NONE}}},
};

// What some of them show more than once.
struct Stamp {
  ShotEffect weapon;
  Marks marks;
  Colour colour;
  // From the middle of the icon, in units of which 200 span its shorter side. A greater y is
  // lower.
  Vec at;
  // A size of 1 stands for the full 200 units. The turn is in degrees; painting makes radians of
  // it.
  double size, turn;
};
// The order within a weapon counts, as later stamps lie on earlier ones: the large missile in the
// middle of MISSILE_BARRAGE comes after the two beside it, and the spark of COSMIC_PORTAL after
// both orbits.
constexpr Stamp STAMPS[] = {
  {HEAVY_SHELL,     MISSILE, 0xf97316, {-28, -20}, 0.80, 48},
  {HEAVY_SHELL,     MISSILE, 0xef4444, {30, 34},   0.80, 48},
  {MISSILE_BARRAGE, MISSILE, 0xf97316, {-58, 20},  0.74, -24},
  {MISSILE_BARRAGE, MISSILE, 0xf97316, {58, 20},   0.74, 24},
  {MISSILE_BARRAGE, MISSILE, 0xef4444, {0, -8},    0.88, 0},
  {SUB_MOLE_DRILL,  GEAR,    0x34d399, {-32, -16}, 0.66, 11},
  {SUB_MOLE_DRILL,  GEAR,    0xf59e0b, {38, 40},   0.58, 11},
  {COSMIC_PORTAL,   ORBIT,   0x38bdf8, {0, 0},     1,    32},
  {COSMIC_PORTAL,   ORBIT,   0xc084fc, {0, 0},     1,    -32},
  {COSMIC_PORTAL,   SPARK,   0xfde047, {0, 0},     0.66, 0},
};
// clang-format on
static_assert(has_all(DRAWINGS, int(SUB_ABYSS_ECLIPSE) + 1));

// The catalogue decides, not the SUB_ in some names. The first weapon found with this effect
// settles it, so where several share an effect, the later ones have no say. The search runs anew
// each time an icon is painted.
bool burrows(ShotEffect weapon) {
  for (const MobileId mobile : MobileId::all())
    for (const WeaponDefinition& it : mobile->weapons)
      if (it.effect == weapon) return it.is_subterranean;
  // An effect that no mobile has among its weapons gets no ground.
  return false;
}

}  // namespace

void WeaponIcon::paint(Painter p) const {
  const bool in_earth = burrows(weapon);
  if (in_earth) draw(p, EARTH);
  const Vec size = p.size();
  // Leaves a rim of ground to be seen, widest above, where the green bar runs: on an icon of 100
  // by 100 it is 13 at the top, 3 at the foot and 8 on either side. What follows paints into
  // `shot`, so the stamps shrink along with the drawing.
  const Painter shot = in_earth ? p.in({size.x * 0.08, size.y * 0.13, size.x * 0.84, size.y * 0.84}) : p;
  // The weapon's value is the row, so it must be one of the effects up to SUB_ABYSS_ECLIPSE.
  draw(shot, DRAWINGS[size_t(weapon)].marks);

  // Taken from the shorter side, so that stamps keep their shape on an icon that isn't square: 160
  // by 100 gives 0.5.
  const float unit = std::min(shot.size().x, shot.size().y) / 200;
  // Goes through the whole list, as a weapon may have several. On 100 by 100 the first missile of
  // MISSILE_BARRAGE has its middle at 50 - 58 * 0.5 = 21 across and 50 + 20 * 0.5 = 60 down, and a
  // size of 200 * 0.5 * 0.74 = 74. The origin is moved there and turned before the square is laid
  // around 0, so each stamp turns about its own middle and not about the icon's.
  for (const Stamp& it : STAMPS)
    if (it.weapon == weapon)
      draw(
          shot.at(shot.size() * 0.5 + it.at * unit, it.turn * PI / 180)
              .in(engine::around(0, 200 * unit * it.size)),
          it.marks,
          it.colour);
}
