/*
 * Lays out the icons and the weapons' icons at several sizes to compare how they read. Both
 * samples hold no state and rebuild their picture for each frame from the full lists, so a new
 * icon or mobile turns up here by itself.
 */
#include "gallery.h"
#include "kit/buttons.h"
#include "kit/weapon_icons.h"

namespace {

constexpr Fill NIGHT = {0x1c4a9c, 0x0b1f52}, DAY = {0xa8e6ff, 0xfef3c7};

// As small as they may be, and larger, on dark and on light.
const Sample ICONS("icons", [](App) {
  return [] {
    // The gap grows with the icons: 7 between those of 28, 15 between those of 60.
    const auto all = [](int columns, double size) {
      return part(
          {.lay = GRID, .columns = columns, .gap = size / 4},
          each(int(Icon::COUNT), [size](int kind) { return part(Icon{Icon::Kind(kind)}, {.least = size}); }));
    };
    // The smallest icons take half their number as columns, so an even number fills two rows. Both
    // halves have a share of 1 and split the width evenly.
    const auto half = [&](Fill behind) {
      return part(
          Box{.fill = behind},
          {.share = 1, .lay = COLUMN, .gap = 20, .inside = 20, .pack = CENTRE},
          part({.across = CENTRE}, all(Icon::COUNT / 2, 18)),
          part({.across = CENTRE}, all(14, 28)),
          part({.across = CENTRE}, all(8, 60)));
    };
    return part({.lay = ROW}, half(NIGHT), half(DAY));
  };
});

// Each mobile's three, as large as in the battle and in the garage.
const Sample WEAPON_ICONS("weapon_icons", [](App) {
  return [] {
    const auto weapons = [](MobileId mobile, double size) {
      return part({.lay = ROW, .gap = size / 6}, each(mobile->weapons, [size](const WeaponDefinition& it) {
                    return part(WeaponIcon{it.effect}, {.least = size});
                  }));
    };
    return part(
        Box{.fill = NIGHT},
        {.lay = GRID, .columns = 2, .gap = 14, .inside = {30, 24, 30, 24}},
        each(MobileId::all(), [&](MobileId mobile) {
          // The name takes the width that is left over, which pushes both sets of icons to the
          // right.
          return part(
              Slot{},
              {.lay = ROW, .gap = 20, .inside = {16, 8, 16, 8}},
              part(caption_from_left(mobile->name, 15), {.share = 1}),
              part({.down = CENTRE}, weapons(mobile, 28)),
              weapons(mobile, 88));
        }));
  };
});

}  // namespace
