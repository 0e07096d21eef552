/*
 * Keeps the figures of the shots as constant tables and lets a Figure name one by a single running
 * number. mark_of() and digging_of() split a ShotEffect into mobile and weapon and turn that into
 * numbers; paint() finds the table with shapes_of() and draws it, with the weapon choosing the
 * rows. The numbers follow from the sizes of the tables, so an entry added to one group shifts the
 * groups behind it.
 */
#include "projectiles/mark_figures.h"

#include "projectiles/figures.h"

namespace {

// Bits for Shape::only, where weapon 0 is FIRST and weapon 2 is SPECIAL. A row without any of them
// is drawn for all three.
constexpr unsigned FIRST = 1, SECOND = 2, SPECIAL = 4, USUAL = FIRST | SECOND;
constexpr Colour VOID = 0x0a0418;

// Starts 14 away from the middle, so that copies turned around it leave the centre free. It has to
// stand above MARKS: objects in one file are initialised in order, and MARKS copies its points.
const std::vector<Vec> BOLT = {{14, 0}, {30, 8}, {48, -8}, {66, 0}};

// Points to the right like a kite, so that copies can be turned around the middle. petal(44) runs
// from 5.3 to 44 and is widest at 17.6, with 12.3 to each side.
std::vector<Vec> petal(double length) {
  return {
      {0.12 * length, 0},
      {0.4 * length, -0.28 * length},
      {0.75 * length, -0.22 * length},
      {length, 0},
      {0.75 * length, 0.22 * length},
      {0.4 * length, 0.28 * length}};
}

// By mobile.
const Shapes MARKS[] = {
    // The soldier's shells: a cloud of smoke, and splinters that fly out of it
    {{.points = oval({20, 17}, 10), .colours = {{0x3a4658, 0.9}}, .copies = 6, .first = 0.3, .on = {28, 21}},
     {.points = oval({27, 20}), .width = 5, .colours = {0xfb923c}, .glows = true},
     {.points = kite(38, 66, 6), .colours = {0xfde047, 0xff5500}, .copies = 6, .first = 0.2, .only = USUAL},
     {.points = kite(38, 76, 7),
      .colours = {0xfde047, 0xff5500},
      .copies = 8,
      .first = 0.2,
      .only = SPECIAL}},

    // The engineer's drills: the ground stands up
    {{.points = {{-9, 10}, {0, -42}, {9, 10}}, .colours = {0xf97316}, .copies = 2, .beside = {60, 0}},
     {.points = {{-10, 10}, {0, -56}, {10, 10}}, .colours = {0xfb923c}, .copies = 2, .beside = {31, 0}},
     {.points = {{-11, 10}, {0, -72}, {11, 10}}, .colours = {0xfde047}}},

    // The traveller's clock
    {{.points = {{38, 0}, {47, 0}}, .width = 8, .colours = {0xb45309}, .copies = 8},
     {.points = oval(36), .width = 6, .colours = {0xfbbf24}, .glows = true, .only = USUAL},
     {.points = oval(36), .width = 6, .colours = {0xc084fc}, .glows = true, .only = SPECIAL},
     {.points = oval(24), .colours = {VOID}, .only = SPECIAL},
     {.points = BOLT,
      .width = 4,
      .colours = {0xfbbf24, 0xc084fc},
      .copies = 5,
      .first = 0.4,
      .only = SPECIAL},
     {.points = {{0, -27}, {0, 0}, {20, 9}}, .width = 6, .colours = {0xfef08a}}},

    // The detective's muzzle flash, and his sights
    {{.points = {{13, 0}, {6, -11}, {-9, -10}, {-13, 2}, {-6, 11}, {8, 9}},
      .colours = {{0x596780, 0.85}},
      .copies = 6,
      .on = {25, 18},
      .only = USUAL},
     {.points = {{14, 0}, {7, -12}, {-10, -11}, {-14, 2}, {-7, 12}, {9, 10}},
      .colours = {{0x5c1626, 0.9}},
      .copies = 6,
      .on = {29, 21},
      .only = SPECIAL},
     {.points = star(52, 11, 4), .colours = {0xfbbf24}, .glows = true, .only = USUAL},
     {.points = star(60, 13, 4), .colours = {0xef4444}, .glows = true, .only = SPECIAL},
     {.points = oval(27), .width = 4, .colours = {0xe2e8f0}, .only = USUAL},
     {.points = oval(31), .width = 5, .colours = {0xfbbf24}, .only = SPECIAL}},

    // The goalkeeper's spiral
    {{.points = spiral(2.2, 6, 56, 0.68), .width = 6, .colours = {0x22d3ee}, .glows = true, .only = USUAL},
     {.points = spiral(2.2, 6, 62, 0.68), .width = 6, .colours = {0xc084fc}, .glows = true, .only = SPECIAL},
     {.points = oval(20), .colours = {VOID}, .only = SPECIAL},
     {.points = BOLT,
      .width = 4,
      .colours = {0x22d3ee, 0xa855f7},
      .copies = 5,
      .first = -0.3,
      .only = SPECIAL}},

    // The monk's lotus in lightning
    {{.points = {{0, 0}, {20, 9}, {36, -10}, {52, 7}, {68, 0}},
      .width = 3.5,
      .colours = {0x38bdf8, 0xfef08a},
      .copies = 6,
      .first = -0.8},
     {.points = petal(44), .colours = {0xfacc15}, .copies = 6, .only = FIRST},
     {.points = petal(44), .colours = {0x22d3ee, 0xfbbf24}, .copies = 6, .only = SECOND},
     {.points = kite(4, 52, 11),
      .colours = {0xff9800, 0xfde047},
      .copies = 8,
      .glows = true,
      .only = SPECIAL}},

    // The dancer's crystals
    {{.points = oval(30, 8), .width = 4, .colours = {0xf472b6}, .glows = true, .only = FIRST},
     {.points = oval(30, 8), .width = 4, .colours = {0x67e8f9}, .glows = true, .only = SECOND | SPECIAL},
     {.points = kite(10, 38, 7), .colours = {0x67e8f9, 0xc084fc}, .copies = 4, .first = 0.785},
     {.points = kite(10, 60, 8), .colours = {0xf472b6, 0xfef08a}, .copies = 4, .glows = true}},

    // The buggy's whirlwind
    {{.points = spiral(0.75, 8, 58),
      .width = 7,
      .colours = {0x2dd4bf, 0x2dd4bf, 0xe0f2fe},
      .glows = true,
      .copies = 3}},

    // The biologist's sprout: tendrils, leaves and spores
    {{.points = {{-4, 12}, {-18, -6}, {-38, -14}, {-52, -30}, {-50, -44}, {-38, -44}},
      .width = 7,
      .colours = {0x15a34a}},
     {.points = {{4, 12}, {18, -6}, {38, -14}, {52, -30}, {50, -44}, {38, -44}},
      .width = 7,
      .colours = {0x15a34a}},
     {.points = {{0, 14}, {-6, -10}, {4, -30}, {0, -46}}, .width = 9, .colours = {0x22c55e}},
     {.points = {{0, -40}, {-9, -62}, {-30, -72}, {-48, -64}, {-36, -48}, {-18, -40}},
      .colours = {0x4ade80},
      .glows = true},
     {.points = {{0, -40}, {9, -62}, {30, -72}, {48, -64}, {36, -48}, {18, -40}},
      .colours = {0x4ade80},
      .glows = true},
     {.points = oval(8, 9),
      .colours = {0xfef08a},
      .copies = 3,
      .first = -0.25 * PI,
      .step = -0.25 * PI,
      .on = {62, 92},
      .only = USUAL},
     {.points = oval(10, 9),
      .colours = {0xf43f5e, 0xbef264},
      .copies = 5,
      .first = -0.1 * PI,
      .step = -0.2 * PI,
      .on = {70, 94},
      .only = SPECIAL}},

    // The hunter's claws
    {{.points = oval(40), .width = 5, .colours = {0x9333ea}, .glows = true, .only = SPECIAL},
     {.points = {{-52, 3}, {-14, -9}, {26, -8}, {56, 4}, {22, 1}, {-12, 0}},
      .colours = {0xf43f5e},
      .glows = true,
      .copies = 3,
      .first = -0.5,
      .beside = {6, 19}}}};
// Catches a mobile without a row or a row too many, but not a wrong order: mark_of() takes the
// mobile's index as the row.
static_assert(std::size(MARKS) == MobileId::COUNT);

// y grows downwards, so a tongue has its tip at the top and its foot 4 below the place. The outer
// one is 48 wide and 112 high, the core 0.6 of that. Each weapon gets exactly one core, since
// USUAL and SPECIAL have no bit in common.
Shapes spire(Colour outer, Colour core, Colour special_core) {
  const auto tongue = [](double part) -> std::vector<Vec> {
    const double half = 24 * part, high = 112 * part;
    return {{-half, 4}, {-0.5 * half, -0.5 * high}, {0, -high}, {0.5 * half, -0.5 * high}, {half, 4}};
  };
  return {
      {.points = tongue(1), .colours = {outer}},
      {.points = tongue(0.6), .colours = {core}, .glows = true, .only = USUAL},
      {.points = tongue(0.6), .colours = {special_core}, .glows = true, .only = SPECIAL}};
}

// Mote and geyser share a row, so one position in DIGGERS yields both figure numbers. The row is
// looked up by its mobile, so the order of the rows is free.
struct Digger {
  MobileId mobile;
  Shapes mote, geyser;
  Colour sparks;
};
const Digger DIGGERS[] = {
    {"toy_engineer",
     {{.points = {{-15, 0}, {0, -10}, {17, 0}, {0, 10}}, .colours = {0xea580c}},
      {.points = {{-9, 2}, {-2, -3}, {3, 3}, {10, -1}}, .width = 2.5, .colours = {0xfde047}}},
     spire(0xf97316, 0xfde047, 0xfde047),
     0xfde047},
    {"plant_biologist",
     {{.points = {{0, 12}, {-13, 4}, {-11, -7}, {0, 1}, {11, -7}, {13, 4}}, .colours = {0x10b981}},
      {.points = {{0, -3}, {6, -10}, {0, -18}, {-6, -10}}, .colours = {0xbef264}, .only = USUAL},
      {.points = {{0, -3}, {6, -10}, {0, -18}, {-6, -10}}, .colours = {0xf43f5e}, .only = SPECIAL}},
     spire(0x16a34a, 0xbef264, 0xf43f5e),
     0xbef264},
    {"shadow_hunter",
     {{.points = oval({17, 11}, 10), .colours = {{0x4a1d78, 0.85}}},
      {.points = {{-12, 3}, {-4, -4}, {3, 4}, {12, -3}}, .width = 2.5, .colours = {0xf43f5e}}},
     spire(0x581c87, 0xf43f5e, 0xf43f5e),
     0xf43f5e}};

// No dark rim, so that there's nothing but white in them to be tinted. Neither row sets only, so
// they are drawn with weapon 0, which WHITE_RING keeps.
const Shapes RINGS[] = {
    {{.points = oval(28, 48), .width = 4, .colours = {WHITE}, .outlined = false}},
    {{.points = oval(42, 48), .width = 3, .colours = {WHITE}, .outlined = false}}};

// The first number of each group. With ten marks and three diggers, 0 to 9 are marks, 10 to 12
// motes, 13 to 15 geysers, and 16 and 17 the rings.
constexpr int MOTES = std::size(MARKS), GEYSERS = MOTES + std::size(DIGGERS),
              OTHERS = GEYSERS + std::size(DIGGERS);
// The header has the ring numbers as plain constants, so a new mobile or digger stops the build
// here until they're raised. WIDE_WHITE_RING has to stay one higher, for the second row of RINGS.
static_assert(WHITE_RING.number == OTHERS);

// Tries the groups from the lowest and subtracts the group's first number to get the row: 14 is
// below OTHERS, so it is geyser 14 - 13 = 1. Numbers above 17 have no row.
const Shapes& shapes_of(int number) {
  return number < MOTES     ? MARKS[number]
         : number < GEYSERS ? DIGGERS[number - MOTES].mote
         : number < OTHERS  ? DIGGERS[number - GEYSERS].geyser
                            : RINGS[number - OTHERS];
}

}  // namespace

void Figure::paint(Painter p) const {
  draw(p, shapes_of(number), weapon);
}

// ShotEffect names the three weapons of each mobile in turn, in the order of MobileId.
Figure mark_of(ShotEffect effect) {
  // Effect 7 gives 7 / 3 = 2 and 7 % 3 = 1, the second weapon of the third mobile. The mobile's
  // index serves as figure number unchanged, because the marks come first in the numbering.
  return {uint8_t(int(effect) / 3), uint8_t(int(effect) % 3)};
}

Digging digging_of(ShotEffect effect) {
  const int mobile = int(effect) / 3;
  const uint8_t weapon = uint8_t(int(effect) % 3);
  // Call this only for effects of mobiles that have a row in DIGGERS: the row found is used at
  // once, without a test for the end of the table.
  const Digger* digger =
      std::ranges::find(DIGGERS, mobile, [](const Digger& it) { return it.mobile.index(); });
  // Row 1 gives mote 11 and geyser 14.
  const int row = int(digger - DIGGERS);
  return {{uint8_t(MOTES + row), weapon}, {uint8_t(GEYSERS + row), weapon}, digger->sparks};
}
