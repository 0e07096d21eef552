#pragma once

#include <array>
#include <bit>
#include <cstddef>
#include <cstdint>
#include <optional>

// A match has eight seats, of which team A has the first half. Players and mobiles may be replaced during a
// match, but a seat stays: matches, rooms and bots know everybody by his seat.
inline constexpr int SEATS = 8, TEAM_SEATS = SEATS / 2;

enum class Seat : uint8_t {};
inline constexpr std::array<Seat, SEATS> ALL_SEATS = {
    Seat{0}, Seat{1}, Seat{2}, Seat{3}, Seat{4}, Seat{5}, Seat{6}, Seat{7}};

enum class Team : uint8_t { A, B };
constexpr Team team_of(Seat seat) {
  return int(seat) < TEAM_SEATS ? Team::A : Team::B;
}

constexpr Team other(Team team) {
  return team == Team::A ? Team::B : Team::A;
}
constexpr Seat first_seat(Team team) {
  return Seat(team == Team::A ? 0 : TEAM_SEATS);
}
constexpr int place_in_team(Seat seat) {  // from 0. A smaller match leaves out the last ones
  return int(seat) % TEAM_SEATS;
}
constexpr std::optional<Seat> find_seat(int slot) {  // what comes from outside
  return slot >= 0 && slot < SEATS ? std::optional(Seat(slot)) : std::nullopt;
}
constexpr int number_of(Seat seat) {  // as players read it: 3P
  return int(seat) + 1;
}

class SeatSet {
 public:
  constexpr SeatSet() = default;
  constexpr bool has(Seat seat) const { return _bits >> int(seat) & 1; }
  constexpr void add(Seat seat) { _bits |= 1u << int(seat); }
  constexpr void remove(Seat seat) { _bits &= ~(1u << int(seat)); }
  constexpr bool empty() const { return _bits == 0; }
  constexpr int count() const { return std::popcount(_bits); }
  constexpr SeatSet without(SeatSet others) const { return SeatSet(_bits & ~others._bits); }
  constexpr SeatSet within(SeatSet others) const { return SeatSet(_bits & others._bits); }
  static constexpr SeatSet all() { return SeatSet((1u << SEATS) - 1); }
  friend constexpr bool operator==(SeatSet, SeatSet) = default;

 private:
  explicit constexpr SeatSet(unsigned bits) : _bits(bits) {}
  unsigned _bits = 0;
};

template <class T>
struct BySeat : std::array<T, SEATS> {
  constexpr T& operator[](Seat seat) { return std::array<T, SEATS>::operator[](size_t(seat)); }
  constexpr const T& operator[](Seat seat) const { return std::array<T, SEATS>::operator[](size_t(seat)); }
};
