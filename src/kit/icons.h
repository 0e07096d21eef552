#pragma once

#include "kit/surfaces.h"

// Small signs, for keys, values and rows. None is shown below 18.
struct Icon {
  // clang-format off
  enum Kind : uint8_t {
    CHECK, CROSS, PLUS, LEFT, RIGHT, UP, DOWN, SKIP, AGAIN, SEARCH, EYE,  // what keys do, in white
    LOCK, HOURGLASS, CLOCK, CALENDAR, CHAT, MAIL, SPEAKER, NOTE, USERS, DOOR, BIN, RADAR, GEAR, ROCKET, FUEL,
    LEAF, STAR, CROWN, FLAME, SEAL, DOT,
    MALE, FEMALE,
    SWORD, SHIELD, HEART, BOLT, PICK,
    DIAMOND, TARGET, BURST, SKULL, GAUGE, ABOVE, BELOW, SWAP,
    COUNT,
    PLAY = RIGHT,
  } kind = CHECK;
  // clang-format on
  Colour colour = CLEAR;  // instead of its own
  void paint(Painter p) const;
};

// What an outfit is good for, in the order of LoadoutStats: attack, defence, health, delay, digging,
// popularity. A gauge beside one has its colour.
inline constexpr Icon BONUS_ICONS[] = {
    {Icon::SWORD, 0xfbbf24},
    {Icon::SHIELD, 0x38bdf8},
    {Icon::HEART, 0xf87171},
    {Icon::HOURGLASS, 0xc084fc},
    {Icon::PICK, 0xe08c3a},
    {Icon::STAR, 0xf472b6}};
