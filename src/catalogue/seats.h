#pragma once

#include <cstdint>

// A match has eight seats, of which team A has the first half. Mobiles come and go, and so do those who steer
// them: what a match, a room or a bot remembers of somebody, it remembers by his seat.
inline constexpr int SEATS = 8, TEAM_SEATS = SEATS / 2;

enum class Team : uint8_t { A, B };
constexpr Team team_of(int seat) {
  return seat < TEAM_SEATS ? Team::A : Team::B;
}
