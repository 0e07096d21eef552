/*
 * Keeps the set of seats that count as filled and copies it into the bots' connected and ready
 * flags. update() brings the set in line with the roster, then starts a task that waits a while,
 * picks one awaited seat by chance and fills it, until nobody is awaited.
 */
#include "lobby/rules/arrivals.h"

#include "profile/seat_names.h"

namespace {

struct Gap {  // between two arrivals
  Seconds least, most;
};
constexpr Gap FIRST = {1.1, 2.4}, NEXT = {1.3, 3.2};
constexpr int MOST_GREETINGS = 2;
constexpr double GREETING_CHANCE = 0.45;

}  // namespace

Arrivals::Arrivals(const Schedule& schedule, Random& random, NextMatch& match)
    : Living(schedule), _random(random), _match(match) {}

bool Arrivals::is_awaited(Seat seat) const {
  const RosterEntry& entry = _match.seats[seat];
  return _match.plays(seat) && entry.is_bot && !entry.kicked_by_host && !_seated.has(seat);
}

std::vector<Seat> Arrivals::awaited() const {
  std::vector<Seat> seats;
  std::ranges::copy_if(ALL_SEATS, std::back_inserter(seats), [this](Seat it) { return is_awaited(it); });
  return seats;
}

// A bot that replaces a real player is there at once. One whose seat is closed has to arrive again.
void Arrivals::update() {
  for (const Seat seat : ALL_SEATS) {
    RosterEntry& entry = _match.seats[seat];
    if (!_match.plays(seat))
      _seated.remove(seat);
    else if (!entry.is_bot)
      _seated.add(seat);
    // A kicked bot can still be in the set, so his flag is asked as well, or he'd be ready again.
    if (entry.is_bot) entry.is_connected = entry.is_ready = _seated.has(seat) && !entry.kicked_by_host;
  }
  if (!_arriving.running() && !awaited().empty()) _arriving = seat_one_by_one();
}

// With nobody awaited any more, update() sets the flags and doesn't start the task again.
void Arrivals::seat_all() {
  for (const Seat seat : awaited()) _seated.add(seat);
  _arriving.stop();
  update();
}

Task Arrivals::seat_one_by_one() {
  for (Gap gap = FIRST; !awaited().empty(); gap = NEXT) {
    co_await seconds(_random.between(gap.least, gap.most));
    // Asked anew after the wait, in which a seat may have been closed or taken by a real player.
    const std::vector<Seat> seats = awaited();
    if (!seats.empty()) seat_bot(seats[size_t(_random.pick(int(seats.size())))]);
  }
}

void Arrivals::seat_bot(Seat seat) {
  _seated.add(seat);
  RosterEntry& entry = _match.seats[seat];
  entry.is_connected = entry.is_ready = true;
  const bool greets = _greetings < MOST_GREETINGS && _random.chance(GREETING_CHANCE);
  _greetings += greets;
  // insert() tells whether the name was new. In lower case, "Ana" and "ANA" are the same name.
  arrived({seat, _names.insert(lower_case(name_in_room(_match, seat))).second, greets});
}
