#include "lobby/rules/arrivals.h"

#include "profile/seat_names.h"

namespace {

struct Gap {
  Seconds least, most;
};
constexpr Gap FIRST = {1.1, 2.4}, NEXT = {1.3, 3.2};
constexpr int MOST_GREETINGS = 2;
constexpr double GREETS = 0.45;

}  // namespace

Arrivals::Arrivals(const Schedule& schedule, Random& random, NextMatch& match)
    : Living(schedule), _random(random), _match(match) {}

bool Arrivals::is_awaited(Seat seat) const {
  const RosterEntry& entry = _match.seats[seat];
  return _match.plays(seat) && entry.is_bot && !entry.kicked_by_host && !_there.has(seat);
}

std::vector<Seat> Arrivals::awaited() const {
  std::vector<Seat> seats;
  std::ranges::copy_if(ALL_SEATS, std::back_inserter(seats), [this](Seat it) { return is_awaited(it); });
  return seats;
}

// Where somebody real sat, the bot who takes over is there at once. Who loses his seat has gone.
void Arrivals::follow() {
  for (const Seat seat : ALL_SEATS) {
    RosterEntry& entry = _match.seats[seat];
    if (!_match.plays(seat))
      _there.take(seat);
    else if (!entry.is_bot)
      _there.add(seat);
    if (entry.is_bot) entry.is_connected = entry.is_ready = _there.has(seat) && !entry.kicked_by_host;
  }
  if (!_bringing.running() && !awaited().empty()) _bringing = bring();
}

void Arrivals::hurry() {
  for (const Seat seat : awaited()) _there.add(seat);
  _bringing.stop();
  follow();
}

Task Arrivals::bring() {
  for (Gap gap = FIRST; !awaited().empty(); gap = NEXT) {
    co_await seconds(_random.between(gap.least, gap.most));
    const std::vector<Seat> seats = awaited();
    if (!seats.empty()) seat(seats[size_t(_random.pick(int(seats.size())))]);
  }
}

void Arrivals::seat(Seat seat) {
  _there.add(seat);
  RosterEntry& entry = _match.seats[seat];
  entry.is_connected = entry.is_ready = true;
  const bool greets = _greetings < MOST_GREETINGS && _random.chance(GREETS);
  _greetings += greets;
  came({seat, _names.insert(lower_case(name_in_room(_match, seat))).second, greets});
}
