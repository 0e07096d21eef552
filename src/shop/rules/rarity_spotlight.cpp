/*
 * Holds one fixed set of colours, captions and numbers for each tier of rarity, and lends it out
 * by reference.
 */
#include "shop/rules/rarity_spotlight.h"

// The rarity's value is the index of the row, so the rows have to keep the order of the enum.
const RaritySpotlight& spotlight_of(Rarity rarity) {
  // clang-format off
  static constexpr RaritySpotlight TIERS[] = {
      {0x4a90e2, 0x7cb5f9, 0x071224, "RARIDADE: COMUM", "COMUM", "ITEM ADQUIRIDO!",
       0, 1, 4, false, false, 0, 0.86},
      {0x00e5ff, 0x38bdf8, 0x06172b, "RARIDADE: RARO", "RARO", "RARO DESBLOQUEADO!",
       8, 2, 14, false, false, 0, 0.9},
      {0xc084fc, 0x00e5ff, 0x110924, "RARIDADE: ÉPICO", "ÉPICO", "ITEM ÉPICO DESBLOQUEADO!",
       12, 3, 24, false, true, 4.2, 0.93},
      {0xffb800, 0xff2a6d, 0x1a1205, "RARIDADE: LENDÁRIO", "ESPECIAL / LENDÁRIO", "RELÍQUIA LENDÁRIA!",
       16, 4, 36, true, true, 9.5, 0.95}};
  // clang-format on
  return TIERS[size_t(rarity)];
}
