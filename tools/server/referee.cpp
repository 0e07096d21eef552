#include "server/referee.h"

#include "battle/rules/combatant_state.h"
#include "battle/rules/game_manager.h"
#include "profile/room.h"
#include "world/rules/craters.h"

constexpr int FIRST_DELAY_STEP = 10;
constexpr int MOST_OF_A_SHOT = 320;   // by which somebody else is delayed: two gears of time, fired twice
constexpr int MOST_BY_OTHERS = 1500;  // by which he's delayed from one of his turns to the next

constexpr int MOST_TELEPORTS = 4;       // of a player: there's one a life
constexpr int MOST_CRATERS = 250;       // by a player and his bots
constexpr int MOST_AT_ONCE = 40;        // by one result: no shot digs half as many
constexpr double SMALLEST_CRATER = 10;  // or many could make a rim that takes seconds to smooth
constexpr int MOST_HEAL_POTS = 4 * SEATS;
constexpr double MOST = 1e12;  // of any number
constexpr const char* LIVES[] = {"team_a_score_lives", "team_b_score_lives"};
constexpr const char* OF_A_TURN[] = {"shot_seed", "thor_energy", "thor_level"};
constexpr const char* SCORES[] = {"kills", "damage_dealt"};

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

// What all hear again and again, phones tell in each result of their own, and the server keeps: some short
// values, and not the whole frame in which they came.
static std::optional<Record> short_copy(const Record& it, size_t most_bytes, int most_values) {
  const std::string words = it.written();
  const bool is_short = words.size() <= most_bytes && std::ranges::count(words, ',') < most_values;
  const bool is_flat = words.find('{', 1) == words.npos && words.find("[[") == words.npos;
  return is_short && is_flat ? Record::read(words) : std::nullopt;
}

Record Referee::hear(const Record& result, Seat whose, Seat by, bool has_shot) {
  const Team team = team_of(whose);
  Record counts = Record().set("shooter_slot", int(whose));
  for (const char* key : OF_A_TURN)
    if (result.kind(key) == Record::NUMBER) counts.set(key, result.number(key, 0, -MOST, MOST));
  std::vector<Record> pots;
  for (const Record& it : result.list("heal_pots", MOST_HEAL_POTS))
    if (const auto pot = short_copy(it, 150, 5)) pots.push_back(*pot);
  if (result.has("heal_pots")) counts.set("heal_pots", pots);
  int& dug = _seats[by].craters;
  std::vector<CraterEntry> craters;
  if (has_shot) craters = read_craters(result, "craters").value_or(craters);
  std::erase_if(craters, [](const CraterEntry& it) { return it.radius < SMALLEST_CRATER; });
  craters.resize(std::min(craters.size(), size_t(std::min(MOST_AT_ONCE, MOST_CRATERS - dug))));
  dug += int(craters.size());
  counts.set("craters", written(craters));
  for (const Team each : {Team::A, Team::B}) {
    const char* const key = LIVES[size_t(each)];
    if (result.kind(key) == Record::NUMBER && (has_shot || each == team))
      _lives.set(key, result.number(key, 0, -MOST, MOST));
    if (_lives.has(key)) counts.set(key, _lives.value(key));
  }

  BySeat<Record> told;  // or somebody named twice would be delayed twice
  for (const Record& it : result.list("players", SEATS))
    if (const std::optional<Seat> seat = read_seat(it, "slot_idx"))
      if (const auto his = short_copy(it, 1000, 40)) told[*seat] = *his;  // he has some 500 bytes
  for (const Seat seat : ALL_SEATS)
    if (_seats[seat].plays && told[seat].has("slot_idx"))
      hear_of(_seats[seat], told[seat], seat == whose, has_shot);
  Player& his = _seats[whose];  // or he'd always be next. Only a teleport takes less than a shot
  if (his.delay < GameManager::LEAST_SHOT_DELAY && ++his.teleports > MOST_TELEPORTS)
    his.delay = GameManager::LEAST_SHOT_DELAY;
  counts.set("players", described([](const Player& it) { return it.is_sure ? it.state : Record(); }));

  const std::string named = result.text("winner_team");
  const bool is_won =
      named == name_of(other(team)) || (has_shot && (named == name_of(team) || named == NEITHER_TEAM));
  _named = is_won ? named : "";
  return is_won ? counts.set("winner_team", named) : counts;
}

void Referee::hear_of(Player& player, const Record& told, bool is_own, bool has_shot) {
  if (is_own || has_shot) {
    player.state = told;
    player.is_sure = true;
    player.is_alive = told.flag("alive", player.is_alive) && told.number("hp", 1, 0, 1) > 0;  // as for phones
  } else if (!player.is_sure) {
    player.state = told;
  } else {  // whoever falls by himself may still be somebody's kill
    for (const char* key : SCORES)
      if (told.has(key)) player.state.set(key, told.value(key));
  }

  const int before = player.delay;
  if (is_own) {
    player.delay = int(told.number("delay", before, before, 1e9));
  } else if (has_shot) {
    const int most = std::min(MOST_OF_A_SHOT, MOST_BY_OTHERS - player.delay_by_others);
    player.delay = int(told.number("delay", before, before, before + most));
    player.delay_by_others += player.delay - before;
  }
}

std::vector<Record> Referee::described(auto state_of) const {
  std::vector<Record> players;
  for (const Seat seat : ALL_SEATS)
    if (_seats[seat].plays)
      players.push_back(Record(state_of(_seats[seat])).set("slot_idx", int(seat)).set("delay", delay(seat)));
  return players;
}

std::vector<Record> Referee::players() const {
  return described([](const Player& it) { return it.state; });
}

void Referee::begin_turn() {
  const std::optional<Seat> first = next();
  const int passed = first ? delay(*first) : 0;
  if (first) _seats[*first].delay_by_others = 0;
  const SeatSet in_play = alive();  // the others' doesn't pass
  for (const Seat seat : ALL_SEATS)
    if (in_play.has(seat)) _seats[seat].delay = std::max(0, _seats[seat].delay - passed);
}

void Referee::charge(Seat seat, int delay) {
  _seats[seat].delay += delay;
}
void Referee::pass_over(Seat seat) {
  SeatSet others = alive();
  others.take(seat);
  if (const std::optional<Seat> first = next_of(others))
    _seats[seat].delay = std::max(delay(seat), delay(*first) + 1);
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
  if (!_named.empty()) return _named;
  std::array<bool, 2> is_left = {};
  for (const Seat seat : ALL_SEATS)
    if (alive().has(seat)) is_left[size_t(team_of(seat))] = true;
  if (is_left[0] && is_left[1]) return {};
  return is_left[0] ? name_of(Team::A) : is_left[1] ? name_of(Team::B) : NEITHER_TEAM;
}
