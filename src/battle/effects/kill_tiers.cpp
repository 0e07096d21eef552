/*
 * Holds the look of a kill by its tier and the drawings that go with it. A table row joins title,
 * size and colours to an ornament around the plate and an icon for the medal, both kept as
 * function pointers. look_of() limits the number of kills so that it fits the table. Ornaments
 * place themselves by the plate's size and PLATE_TOP, with x = 0 in the plate's middle.
 */
#include "battle/effects/kill_tiers.h"

// Eight corners, clockwise from the upper left. cut may be at most half the shorter side, or the
// edges cross: for 412 by 66, that is 33.
std::vector<Vec> chamfered(Rect box, float cut) {
  const float r = box.x + box.w, b = box.y + box.h;
  return {
      {box.x + cut, box.y},
      {r - cut, box.y},
      {r, box.y + cut},
      {r, b - cut},
      {r - cut, b},
      {box.x + cut, b},
      {box.x, b - cut},
      {box.x, box.y + cut}};
}

void star(Painter p, Vec centre, float outer, float inner, Colour colour) {
  std::vector<Vec> points;
  // Even points lie at outer, odd ones at inner, which makes four rays.
  for (int i = 0; i < 8; ++i) points.push_back(centre + at_angle(i * PI / 4, i % 2 ? inner : outer));
  p.fill(points, colour);
}

namespace {

constexpr Colour GOLD = 0xfde047, CYAN = 0x38e0ff;

// Draws once as given and once mirrored.
template <class Draw>
void both_sides(Painter p, Draw draw) {
  draw(p);
  // The mirror lies at x = 0, so draw describes one side. What stands in the middle, such as the
  // crown, is drawn outside, or it would be painted twice.
  draw(p.scaled({-1, 1}));
}

void wing(Painter p, Vec root, int feathers, float length, Colour light, Colour dark) {
  // Runs backwards so that the first and longest feather comes out on top. A feather loses 0.13
  // against the one before: the fifth has 1 - 0.52 = 0.48 of length. From a ninth on, the factor
  // would be negative.
  for (int i = feathers; i-- > 0;) {
    const Vec tip = root + at_angle(-0.75 + i * 0.28, length * (1 - 0.13 * i));
    const Vec side = at_angle(-0.75 + i * 0.28 + PI / 2, 7);
    p.fill({root - side, tip, root + side}, {light, dark});
    p.line({root, tip}, {.colour = {BLACK, 0.35}, .width = 1});
  }
}

void fins(Painter p, Vec plate) {
  both_sides(p, [&](Painter side) {
    const float x = plate.x / 2 - 6;
    side.fill({{x, -36}, {x + 38, -24}, {x, -10}}, 0xfacc15);
    side.fill({{x, -18}, {x + 30, -6}, {x, 10}}, CYAN);
  });
}

void short_wings(Painter p, Vec plate) {
  // The plate is painted over this later, and its border reaches 3 beyond it, so 9 stay visible at
  // the sides and 3 above and below.
  p.fill(chamfered({-plate.x / 2 - 12, PLATE_TOP - 6, plate.x + 24, plate.y + 12}, 18), 0x7c2d12);
  both_sides(p, [&](Painter side) { wing(side, {plate.x / 2, -8}, 3, 56, 0xfde047, 0xea580c); });
}

void lightning(Painter p, Vec plate) {
  both_sides(p, [&](Painter side) {
    const float x = plate.x / 2;
    side.line(
        {{x, -30}, {x + 18, -20}, {x + 8, -8}, {x + 34, 6}}, {.colour = 0x67e8f9, .width = 4, .round = true});
    star(side, {46, PLATE_TOP - 12}, 9, 3.5, CYAN);
  });
  star(p, {0, PLATE_TOP - 16}, 14, 5, GOLD);
}

void wings_and_crown(Painter p, Vec plate) {
  both_sides(p, [&](Painter side) { wing(side, {plate.x / 2 - 8, -4}, 5, 104, 0xfef08a, 0xd97706); });
  const Painter crown = p.at({0, PLATE_TOP - 4}).scaled(1.22);
  crown.fill(
      {{-22, 0}, {-26, -20}, {-12, -10}, {0, -26}, {12, -10}, {26, -20}, {22, 0}}, {0xfef08a, 0xd97706});
  for (int x : {-26, 0, 26}) crown.disc({x, x ? -21 : -27}, 3, 0xf43f5e);
}

void reticle(Painter p) {
  p.ring({0, 0}, 14, {.colour = CYAN, .width = 2.5});
  for (int i = 0; i < 4; ++i)
    p.line({at_angle(i * PI / 2, 9), at_angle(i * PI / 2, 19)}, {.colour = WHITE, .width = 2.5});
  p.line({{-16, 12}, {14, -11}}, {.colour = GOLD, .width = 3, .round = true});
}

void blades(Painter p) {
  both_sides(p, [](Painter side) {
    side.fill({{-15, 13}, {12, -16}, {16, -12}, {-11, 17}}, {WHITE, 0x94a3b8});
    side.line({{-14, 6}, {-5, 15}}, {.colour = GOLD, .width = 3});
  });
  star(p, {0, 0}, 8, 3, WHITE);
}

void bolt(Painter p) {
  p.ring({0, 0}, 19, {.colour = 0x67e8f9, .width = 2});
  p.fill({{4, -17}, {-9, 3}, {-1, 3}, {-4, 17}, {9, -4}, {1, -4}}, {0xfef9c3, 0xfacc15});
}

void winged_sword(Painter p) {
  both_sides(p, [](Painter side) { wing(side, {3, -2}, 3, 19, 0xfef08a, 0xd97706); });
  p.fill({{0, -20}, {4, -14}, {4, 9}, {-4, 9}, {-4, -14}}, {WHITE, 0x94a3b8});
  p.line({{-9, 9}, {9, 9}}, {.colour = GOLD, .width = 3.5, .round = true});
  p.disc({0, 14}, 3.5, 0xe11d48);
}

// Rows follow the numbers of tier_of(), one kill first; a new row needs the limit there raised as
// well.
const KillTier TIERS[] = {
    {"KILL!", 36, {412, 66}, 0x24dbff, 0x0c4a76, 0x062648, 0xfacc15, 0x38e0ff, 0x38e0ff, fins, reticle},
    {"DOUBLE KILL!",
     35,
     {468, 66},
     0xff8a14,
     0xc2410c,
     0x7c220a,
     0xfde047,
     0xfb923c,
     0xfb923c,
     short_wings,
     blades},
    {"TRIPLE KILL!",
     35,
     {492, 66},
     0xc247ff,
     0x6b21a8,
     0x3b0764,
     0x67e8f9,
     0xe879f9,
     0xd946ef,
     lightning,
     bolt},
    {"MASTER KILL!",
     35,
     {518, 68},
     0xfa334d,
     0xb91c1c,
     0x6c0c16,
     0xfde047,
     0xfbbf24,
     0xfbbf24,
     wings_and_crown,
     winged_sword},
};

}  // namespace

int tier_of(int kills) {
  return std::clamp(kills, 1, 4);
}
const KillTier& look_of(int kills) {
  return TIERS[tier_of(kills) - 1];
}
