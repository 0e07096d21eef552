#pragma once

#include "engine/widget.h"

// The surfaces on which all screens are built: toys of painted tin, lit from above. They're stacks of round
// boxes, each inner radius smaller by its inset.

inline constexpr Colour INK = 0x0b1030;  // what outlines everything

struct Surface {
  Colour top = WHITE, bottom = WHITE, lip = BLACK, rim = WHITE, ink = INK;
  bool operator==(const Surface&) const = default;
};
// What is meant by each. One key in sight is golden; rarities and teams have colours of their own.
// clang-format off
inline constexpr Surface
    GOLD    = {0xfde047, 0xeab308, 0x854d0e, 0xfef9c3, 0x1e0f02},  // the main action, what is chosen, the first
    SILVER  = {0xcbd5e1, 0x64748b, 0x334155, 0xf8fafc, 0x0f172a},  // the second
    BRONZE  = {0xfb923c, 0x9a3412, 0x5c1d08, 0xfed7aa, 0x270b02},  // the third
    GREEN   = {0x4ade80, 0x16a34a, 0x065f46, 0xbbf7d0, 0x04231c},  // buy, add, ready; the player's own row
    DONE    = {0x1f7a46, 0x14532d, 0x0c301a, 0x4ade80, 0x04231c},  // done, or owned already
    BLUE    = {0x5cc0ff, 0x1f78ee, 0x123a94, 0xc4ecff},            // all that's ordinary
    NAVY    = {0x23407a, 0x142a58, 0x0a1530, 0x4a6cae},            // what isn't chosen
    GREY    = {0x6f7d98, 0x434f69, 0x232c40, 0x9aa8c2},            // what can't be pressed
    RED     = {0xf87171, 0xdc2626, 0x7f1d1d, 0xfecaca, 0x2a0606},  // back, remove
    RUBY    = {0xf43f5e, 0xbe123c, 0x881337, 0xfde047, 0x2a060b},  // punished
    FIRE    = {0xff8a3c, 0xe0241c, 0x7c0c20, 0xffd9a0, 0x2a0410},  // shots
    MAGENTA = {0xe879f9, 0xa21caf, 0x701a75, 0xf5d0fe, 0x2b0733},  // for gems
    PURPLE  = {0x7e22ce, 0x4c1d95, 0x2e1065, 0xc084fc, 0x16062e},  // for more gems than the player has
    BROWN   = {0xb45309, 0x78350f, 0x451a03, 0xfdba74, 0x1c0a02};  // for more gold than the player has
// clang-format on

struct Slab {  // raised and glossy: keys, rows, badges. One that is held sinks, with all that lies on it
  Surface surface = BLUE;
  double radius = 12, lip = 4.5;
  bool precious = false;  // with a golden ring
  Colour glow = CLEAR;    // around it, when it's chosen
  void paint(Painter p) const;
  double sinks() const { return lip - 1; }
};

struct Plate {  // sunken into a metal rim: balances, the level, items, the force
  Colour rim = 0xadc7e6, body = 0x14213d, border = 0x527ab8;
  double radius = 14;
  Colour glow = CLEAR;  // around it, when it's armed or chosen
  void paint(Painter p) const;
};

struct Slot {  // a value inside a row
  Colour top = 0x050d1f, bottom = 0x0a1936, border = 0x60a5fa;
  double radius = 9;
  void paint(Painter p) const;
};

struct Panel {  // a window, with a glossy head for its title
  double head = 44;
  Surface surface = BLUE;
  void paint(Painter p) const;
};

struct Card {  // a pack in the shop, with a light behind its picture
  Colour border = 0x8b5cf6, top = 0x311869, bottom = 0x160a33, light = 0xa855f7;
  void paint(Painter p) const;
};
