#pragma once

#include "engine/widget.h"

// The surfaces on which all screens are built: toys of painted tin, lit from above. They're stacks of round
// boxes, each inner radius smaller by its inset.

inline constexpr Colour INK = 0x0b1030;  // what outlines everything

struct Surface {
  Colour top = WHITE, bottom = WHITE, lip = BLACK, rim = WHITE, ink = INK;
};
inline constexpr Surface GOLD = {
    0xfde047, 0xeab308, 0x854d0e, 0xfef9c3, 0x1e0f02};  // main actions, the dearest
inline constexpr Surface GREEN = {0x4ade80, 0x16a34a, 0x065f46, 0xbbf7d0, 0x04231c};  // buy, add, ready
inline constexpr Surface BLUE = {0x5cc0ff, 0x1f78ee, 0x123a94, 0xc4ecff};             // all that's ordinary
inline constexpr Surface FIRE = {0xff8a3c, 0xe0241c, 0x7c0c20, 0xffd9a0, 0x2a0410};   // shots
inline constexpr Surface RED = {0xf87171, 0xdc2626, 0x7f1d1d, 0xfecaca, 0x2a0606};    // back, remove
inline constexpr Surface RUBY = {0xf43f5e, 0xbe123c, 0x881337, 0xfde047, 0x2a060b};
inline constexpr Surface NAVY = {0x23407a, 0x142a58, 0x0a1530, 0x4a6cae};  // what isn't chosen
inline constexpr Surface GREY = {0x8d9ab5, 0x5a6784, 0x343d54, 0xc3ccdf};  // what can't be pressed

struct Slab {  // raised and glossy: buttons, rows, badges. One that reacts sinks while it's held
  Surface surface = BLUE;
  double radius = 12, lip = 4.5;
  bool precious = false;  // with a golden ring
  void paint(Painter p) const;
};

struct Plate {  // sunken into a metal rim: balances, the level, items, the force
  Colour rim = 0xadc7e6, body = 0x14213d, border = 0x527ab8;
  double radius = 14;
  Colour glow = CLEAR;  // around it, when it's armed
  void paint(Painter p) const;
};

struct Slot {  // a value inside a row
  Colour top = 0x050d1f, bottom = 0x0a1936, border = 0x60a5fa;
  double radius = 9;
  void paint(Painter p) const;
};

struct Panel {  // a window, with a glossy head for its title
  double head = 44;
  void paint(Painter p) const;
};

struct Card {  // a pack in the shop, with a light behind its picture
  Colour border = 0x8b5cf6, top = 0x311869, bottom = 0x160a33, light = 0xa855f7;
  void paint(Painter p) const;
};
