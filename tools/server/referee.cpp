#include "server/referee.h"

#include "profile/room.h"

constexpr int FIRST_DELAY_STEP = 10;

// As the match itself begins: the teams take turns.
Referee::Referee(int team_size) {
  for (int place = 0; place < team_size; ++place)
    for (const Team team : {Team::A, Team::B}) {
      const int priority = 2 * place + int(team);
      _seats[Seat(place + TEAM_SEATS * int(team))] = {
          .is_alive = true, .delay = team_size > 1 ? FIRST_DELAY_STEP * priority : 0, .priority = priority};
    }
}

void Referee::hear(const Record& result) {
  _named = result.text("winner_team");
  for (const Record& it : result.list("players", SEATS)) {
    const std::optional<Seat> seat = read_seat(it, "slot_idx");
    if (!seat) continue;
    Player& his = _seats[*seat];
    his.is_alive = it.flag("alive", his.is_alive);
    his.delay = int(it.number("delay", his.delay, 0, 1e9));
  }
}

void Referee::charge(Seat seat, int delay) {
  _seats[seat].delay += delay;
}
void Referee::remove(Seat seat) {
  _seats[seat].has_left = true;
}

SeatSet Referee::alive() const {
  SeatSet seats;
  for (const Seat seat : ALL_SEATS)
    if (_seats[seat].is_alive && !_seats[seat].has_left) seats.add(seat);
  return seats;
}

std::optional<Seat> Referee::next() const {
  const SeatSet in_play = alive();
  std::optional<Seat> next;
  const auto rank = [&](Seat seat) { return std::pair(_seats[seat].delay, _seats[seat].priority); };
  for (const Seat seat : ALL_SEATS)
    if (in_play.has(seat) && (!next || rank(seat) < rank(*next))) next = seat;
  return next;
}

// Whom the result names: the rest of the volley may have killed him since.
std::optional<std::string> Referee::winner() const {
  if (!_named.empty()) return _named;
  std::array<bool, 2> is_left = {};
  for (const Seat seat : ALL_SEATS)
    if (alive().has(seat)) is_left[size_t(team_of(seat))] = true;
  if (is_left[0] && is_left[1]) return {};
  return is_left[0] ? "Aliados" : is_left[1] ? "Inimigos" : "Nenhum";
}
