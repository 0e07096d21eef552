#include "server/referee.h"

#include "battle/online/battle_records.h"
#include "battle/rules/combatant_state.h"
#include "profile/room.h"
#include "world/rules/craters.h"

constexpr int FIRST_DELAY_STEP = 10;
constexpr int MOST_OF_A_SHOT = 320;     // by which somebody else is delayed: two gears of time, fired twice
constexpr int MOST_CRATERS = 250;       // by a player and his bots
constexpr int MOST_AT_ONCE = 40;        // by one result: no shot digs half as many
constexpr double SMALLEST_CRATER = 10;  // or many could make a rim that takes seconds to smooth
constexpr int MOST_HEAL_POTS = 4 * SEATS;
constexpr double LARGEST = 1e12;  // of any number
constexpr int MOST_LIVES = TEAM_SEATS + 1;
constexpr const char* LIVES[] = {"team_a_score_lives", "team_b_score_lives"};
constexpr const char* OF_A_POT[] = {"x", "y", "shooter_slot"};
constexpr const char* NUMBERS[] = {"shot_seed", "thor_energy", "thor_level"};

// As the match itself begins: the teams take turns.
Referee::Referee(int team_size) {
  for (int place = 0; place < team_size; ++place)
    for (const Team team : {Team::A, Team::B}) {
      const int priority = 2 * place + int(team);
      _seats[Seat(place + TEAM_SEATS * int(team))] = {
          .plays = true,
          .is_alive = true,
          .delay = team_size > 1 ? FIRST_DELAY_STEP * priority : 0,
          .priority = priority};
    }
}

// Only what phones know of a result counts: each of them tells it again in its own ones. What a result leaves
// out is as it was, or phones would keep what each has seen itself.
Record Referee::hear(const Record& result, Seat whose, Seat by, bool has_shot) {
  const Team team = team_of(whose);
  hear_of_match(result, team, has_shot);
  BySeat<Record> told;  // or somebody named twice would be delayed twice
  for (const Record& it : result.list("players", SEATS))
    if (const std::optional<Seat> seat = read_seat(it, "slot_idx")) told[*seat] = it;
  for (const Seat seat : ALL_SEATS)
    if (_seats[seat].plays && told[seat].has("slot_idx"))
      hear_of(_seats[seat], told[seat], seat == whose, has_shot);

  Record counts = Record(_of_match).set("shooter_slot", int(whose));
  counts.set("craters", written(has_shot ? craters_in(result, by) : std::vector<CraterEntry>()));
  counts.set("players", described([](const Player& it) { return it.is_sure; }));
  const std::string winner = result.text("winner_team");
  const bool is_won =
      winner == name_of(other(team)) || (has_shot && (winner == name_of(team) || winner == NEITHER_TEAM));
  _told_winner = is_won ? winner : "";
  return is_won ? counts.set("winner_team", winner) : counts;
}

void Referee::hear_of_match(const Record& result, Team shooters, bool has_shot) {
  for (const char* key : NUMBERS)
    if (result.kind(key) == Record::NUMBER) _of_match.set(key, result.number(key, 0, -LARGEST, LARGEST));
  std::vector<Record> pots;
  for (const Record& it : result.list("heal_pots", MOST_HEAL_POTS)) {
    Record& pot = pots.emplace_back();
    for (const char* key : OF_A_POT) pot.set(key, it.number(key, -1, -LARGEST, LARGEST));
  }
  if (result.kind("heal_pots") == Record::LIST) _of_match.set("heal_pots", pots);
  for (const Team team : {Team::A, Team::B}) {
    const char* const key = LIVES[size_t(team)];
    if (result.kind(key) == Record::NUMBER && (has_shot || team == shooters))  // they never become more
      _of_match.set(key, result.number(key, 0, 0, _of_match.number(key, MOST_LIVES, 0, MOST_LIVES)));
  }
}

std::vector<CraterEntry> Referee::craters_in(const Record& result, Seat by) {
  std::vector<CraterEntry> craters = read_craters(result, "craters").value_or(std::vector<CraterEntry>());
  std::erase_if(craters, [](const CraterEntry& it) { return it.radius < SMALLEST_CRATER; });
  int& dug = _seats[by].craters;
  craters.resize(std::min(craters.size(), size_t(std::min(MOST_AT_ONCE, MOST_CRATERS - dug))));
  dug += int(craters.size());
  return craters;
}

void Referee::hear_of(Player& player, const Record& told, bool is_own, bool has_shot) {
  const ResolvedTankState state =
      read_state(told, player.state.value_or(ResolvedTankState{.hp = 1, .alive = true}));
  if (is_own || has_shot) {
    player.state = state;
    player.is_sure = true;
    player.is_alive = state.alive;
  } else if (!player.is_sure) {
    player.state = state;
  } else {  // whoever falls by himself may still be somebody's kill
    player.state->kills = state.kills;
    player.state->damage_dealt = state.damage_dealt;
  }

  const double before = player.delay, most = is_own ? 1e9 : before + MOST_OF_A_SHOT;
  if (is_own || has_shot) player.delay = int(told.number("delay", before, before, most));
}

std::vector<Record> Referee::described(auto is_known) const {
  std::vector<Record> players;
  for (const Seat seat : ALL_SEATS) {
    const Player& it = _seats[seat];
    Record player = is_known(it) ? written(*it.state) : Record();
    if (it.plays) players.push_back(player.set("slot_idx", int(seat)).set("delay", delay(seat)));
  }
  return players;
}

std::vector<Record> Referee::players() const {
  return described([](const Player& it) { return it.state.has_value(); });
}

void Referee::begin_turn() {
  const std::optional<Seat> first = next();
  const int passed = first ? delay(*first) : 0;
  const SeatSet in_play = alive();  // the others' doesn't pass
  for (const Seat seat : ALL_SEATS)
    if (in_play.has(seat)) _seats[seat].delay = std::max(0, _seats[seat].delay - passed);
}

void Referee::charge(Seat seat, int delay) {
  _seats[seat].delay += delay;
}
void Referee::pass_over(SeatSet seats) {
  const std::optional<Seat> first = next_of(alive().without(seats));
  for (const Seat seat : ALL_SEATS)
    if (first && seats.has(seat)) _seats[seat].delay = std::max(delay(seat), delay(*first) + 1);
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

std::optional<Seat> Referee::next_of(SeatSet seats) const {
  std::optional<Seat> next;
  const auto rank = [&](Seat seat) { return std::pair(_seats[seat].delay, _seats[seat].priority); };
  for (const Seat seat : ALL_SEATS)
    if (seats.has(seat) && (!next || rank(seat) < rank(*next))) next = seat;
  return next;
}

// Whom the result names: the rest of the volley may have killed him since.
std::optional<std::string> Referee::winner() const {
  if (!_told_winner.empty()) return _told_winner;
  std::array<bool, 2> is_left = {};
  for (const Seat seat : ALL_SEATS)
    if (alive().has(seat)) is_left[size_t(team_of(seat))] = true;
  if (is_left[0] && is_left[1]) return {};
  return is_left[0] ? name_of(Team::A) : is_left[1] ? name_of(Team::B) : NEITHER_TEAM;
}
