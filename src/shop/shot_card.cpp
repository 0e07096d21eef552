/*
 * Builds the card that describes one shot of a mobile: icon and slot badge on the left, name,
 * description and figures in the middle, a sketch of its path on the right. The texts come partly
 * from the weapon's definition and partly from a sheet made of the mobile. Two choices set the
 * colours: the slot decides the frame, while slot and burrowing together decide the pill beside
 * the name.
 */
#include "kit/ornaments.h"
#include "kit/weapon_icons.h"
#include "shop/garage_modal.h"
#include "shop/trajectory_sketch.h"

namespace {

struct Style {  // by slot; it stays though a shot burrows
  const char* tag;
  Surface surface;
  Colour rim, name, damage;
};
// In the order of WeaponType, whose first value is 1, so the index is the value less one.
const Style STYLES[] = {
    {"TIRO 1", GREEN, 0x34d399, WHITE, 0x0a221c},
    {"TIRO 2", BLUE, 0x38bdf8, WHITE, 0x0a1e36},
    {"SS", GOLD, 0xfacc15, 0xfef08a, 0x2a1d06}};

struct Way {  // how the pill looks that says whether it flies
  Icon::Kind sign;
  Colour fill, rim, text;
};
// The sign tells flying from burrowing, and the colours also set the SS apart from the other two
// shots.
constexpr Way FLIES = {Icon::ABOVE, 0x082640, 0x38bdf8, 0xbae6fd},
              FLIES_AS_SS = {Icon::ABOVE, 0x281246, 0xa855f7, 0xf3e8ff},
              BURROWS = {Icon::BELOW, 0x3b1a06, 0xf59e0b, 0xfbbf24},
              BURROWS_AS_SS = {Icon::BELOW, 0x451a03, 0xfacc15, 0xfde047};

}  // namespace

Part shot_card(MobileId mobile, WeaponType weapon) {
  const WeaponDefinition& definition = mobile->weapon(weapon);
  const MobileSheet sheet(mobile, {});
  // The sheet's shots are in the same order as the styles, hence the same step down by one.
  const MobileSheet::Shot& shot = sheet.shots[size_t(weapon) - 1];
  const Style& style = STYLES[size_t(weapon) - 1];
  const bool is_ss = weapon == WeaponType::SS, burrows = definition.is_subterranean;
  // A burrowing SS, for instance, gets BURROWS_AS_SS here but keeps the gold frame of its slot.
  const Way& way = burrows ? (is_ss ? BURROWS_AS_SS : BURROWS) : (is_ss ? FLIES_AS_SS : FLIES);
  // Only the middle column has a share of the row; the icon and the sketch ask for 72 and 124
  // units. A long name shrinks so that the pill beside it keeps its room, and the description gets
  // two lines at most.
  return part(
      Plate{.rim = style.rim, .body = 0x0c1a33},
      {.least = {0, 96}, .share = 1, .lay = ROW, .gap = 8, .inside = {10, 8, 8, 9}},
      part(
          {.least = {72, 0}},
          part(WeaponIcon{definition.effect}, {.at = {0, 8}, .least = 60, .across = CENTRE, .down = CENTRE}),
          part({.at = {-4, -4}, .across = BEGIN, .down = BEGIN}, badge(style.surface, style.tag))),
      part(
          {.share = 1, .lay = COLUMN, .gap = 3, .pack = CENTRE},
          part(
              {.lay = ROW, .gap = 8},
              part(Shrinking{caption_from_left(shot.name, 16, style.name)}, {.share = 1}),
              part(
                  Slot{.top = way.fill, .bottom = way.fill, .border = way.rim},
                  {.least = {0, 22}, .lay = ROW, .gap = 4, .inside = {7, 0, 8, 0}},
                  part(Icon{way.sign, way.rim}, {.least = 18}),
                  caption(shot.way, 13, way.text))),
          part(
              Text{
                  .text = definition.weapon_desc,
                  .size = 14,
                  .colour = 0xc7d6f2,
                  .across = BEGIN,
                  .down = CENTRE,
                  .lines = 2},
              {.least = {0, 36}}),
          part(
              {.lay = ROW, .gap = 8},
              part(
                  Slot{.top = style.damage, .bottom = style.damage, .border = style.rim},
                  {.least = {78, 22}},
                  caption(shot.damage, 15, style.rim.mixed(WHITE, 0.28))),
              caption("Dificuldade:", 13, 0xb6c6e2),
              part(Stars{.lit = mobile->difficulty_stars, .all = 3, .size = 16}, {.down = CENTRE}),
              part(yielding(caption_from_left(shot.delay, 15, 0x7dd3fc)), {.share = 1}))),
      part(
          Slot{.border = 0x2c4a7c},
          {.least = {124, 0}, .lay = COLUMN, .inside = {5, 0, 5, 3}},
          part(TrajectorySketch{definition.effect, weapon, burrows}, {.share = 1}),
          part(
              Shrinking{caption(definition.diagram_caption, 13, burrows ? 0xfbbf24 : 0xb6c6e2), 11},
              {.least = {0, 16}})));
}
