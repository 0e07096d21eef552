/*
 * Plays whole matches on simulated phones and keeps accounts beside the game's own, so that a test
 * can see whether pay and turns survive lost connections and killed games. The room's
 * match_started leads to fight(), whose listeners note how turns began and book what was earned.
 * step() has to run each tick: it mends the connection, restarts a killed game, and looks for the
 * last room while there is no battle and the match isn't done. start_match() brings fighters
 * together; expect_exact_sum() and expect_alike() compare what they went through.
 */
#include "server/fighter.h"

#include <gtest/gtest.h>

#include "battle/online/battle_records.h"

namespace {

constexpr Earnings SAVINGS = {5000, 1000, 30'000};  // so that no loss ends at 0
constexpr Earnings PENALTY = {-100, -15, -100};
constexpr Seconds ON_DISK_WITHIN = 0.1;  // is each change of a profile
constexpr const char* NAMES[] = {"Ana", "Bia", "Caio", "Dora", "Enzo", "Fabi", "Gil", "Hugo"};

}  // namespace

Earnings Earnings::operator+(const Earnings& more) const {
  return {coins + more.coins, trophies + more.trophies, xp + more.xp};
}
std::ostream& operator<<(std::ostream& out, const Earnings& it) {
  return out << it.coins << " gold, " << it.trophies << " trophies, " << it.xp << " XP";
}

Fighter::Fighter(
    Meeting& meeting, const std::string& name, MapLoader& maps, uint64_t seed, const Battle::Setup& setup)
    : Living(meeting.time()),
      name(name),
      guest(meeting.guest(name)),
      _meeting(meeting),
      _maps(maps),
      _random(seed),
      _setup(setup) {
  guest->game->add_coins(SAVINGS.coins);
  guest->game->add_trophies(SAVINGS.trophies);
  guest->game->apply_xp_delta_with_demotion(SAVINGS.xp);
  _books.push_back({0, owned(), now(REAL)});
  listen_to_room();
}

// Read from the game's own profile, so it can be held against _books, which are added up from
// events.
Earnings Fighter::owned() const {
  const Numbers<int>& numbers = guest->game->profile().numbers;
  return {numbers.coins, numbers.trophies, numbers.climbed_xp};
}

// Fighting

void Fighter::listen_to_room() {
  listen(guest->room->match_started, [this] { fight(); });
  // Penalty and prize share the key MATCH_END, so a penalty that comes after either was booked
  // fails here.
  listen(guest->room->penalty(), [this] {
    EXPECT_FALSE(has_booked(GlobalGame::MATCH_END)) << name;
    book(GlobalGame::MATCH_END, PENALTY);
  });
}

void Fighter::fight() {
  Battle& battle = _battle.make(_meeting.time(), *guest.operator->(), _random, _maps, _setup);
  const Match& match = battle.match();
  _seat = *match.setup.local_seat;
  listen(match.rules.turn_started, [this](Seat) {
    Battle& now = *_battle.get();
    // A turn that begins anew after a return has the same number, so the newer moment replaces the
    // older one. Turns played alone aren't noted.
    if (!now.is_alone()) turns[now.turn_number()] = moment_of(now.match());
  });
  listen(match.flow.shot_fired, [this](const Volley& shot) {
    if (shot.shooter == _seat) last_key_moment = now(REAL);
  });
  listen(battle.online.result_applied, [this](bool) { last_key_moment = now(REAL); });
  listen(battle.over, [this] {
    // _is_done stays false here, so step() finds no battle and looks for the room again.
    if (_battle.get()->is_alone()) return _battle.drop();  // the room's may still go on
    winner = _battle.get()->match().rules.winner();
    _is_done = true;
  });
  listen(battle.room->lost, [this] { _battle.drop(); });
  listen_to_pay(battle);
}

// What he should own

void Fighter::listen_to_pay(Battle& battle) {
  // Awards from a battle that was dropped before its result must not be booked in the next one.
  _of_this_turn = {};
  listen(battle.match().rules.turn_started, [this](Seat) { _of_this_turn = {}; });
  listen(battle.bonuses->awarded, [this](const CombatBonuses::Award& it) {
    _of_this_turn = _of_this_turn + Earnings{it.payout.gold, it.payout.gp, 0};
  });
  listen(battle.online.result_applied, [this](bool) {
    const int turn = _battle.get()->turn_number();
    // Taken out and emptied at once, so a second result in the same turn finds nothing to book. If
    // turn 3 has an entry already, what its replay earns is discarded.
    const Earnings earnings = std::exchange(_of_this_turn, {});
    if (!has_booked(turn) && !(earnings == Earnings{})) book(turn, earnings);
  });
  listen(battle.rewards->paid, [this](const PostMatchConfig& it) {
    // The config must promise coins exactly when a prize is due: not to someone who ends alone,
    // nor once the match is settled.
    const bool is_due = !_battle.get()->is_alone() && !has_booked(GlobalGame::MATCH_END);
    EXPECT_EQ(it.reward_coins > 0, is_due) << name;
    if (is_due) book(GlobalGame::MATCH_END, {it.reward_coins, it.reward_trophies, it.xp_delta});
  });
}

// Entries hold running totals, not differences: from 5000 gold, a turn that pays 50 adds an entry
// of 5050. So restart_game() can undo the latest pay by removing the last entry.
void Fighter::book(int turn, const Earnings& earnings) {
  _books.push_back({turn, _books.back().all + earnings, now(REAL)});
}

bool Fighter::has_booked(int turn) const {
  return std::ranges::count(_books, turn, &Entry::turn) > 0;
}

void Fighter::expect_exact_sum(const std::set<int>& known_turns) const {
  EXPECT_EQ(owned(), _books.back().all) << name;
  // Turn 0 is the savings and MATCH_END settles the match, so neither needs a result that somebody
  // heard.
  for (const Entry& it : _books)
    if (it.turn > 0 && it.turn < GlobalGame::MATCH_END)
      EXPECT_TRUE(known_turns.contains(it.turn)) << name << " was paid for turn " << it.turn;
}

// Coming and going

void Fighter::lose_connection(Seconds how_long) {
  guest.net.cut();
  _back_at = now(REAL) + how_long;
}

void Fighter::kill_game(Seconds how_long) {
  lose_connection(how_long);
  // The disk's steps stay at 0 while battle and game are torn down, so that the teardown can't
  // save anything more; they are reset before the game starts again.
  guest.disk->steps = 0;
  _battle.drop();
  guest.kill_game();
  guest.disk->steps = -1;
  _killed_at = now(REAL);
  _is_dead = true;
}

// Needs a running battle. _is_done isn't set here: step() asks for the last room once more, and
// the answer that he isn't playing there ends it.
void Fighter::abandon() {
  if (!has_booked(GlobalGame::MATCH_END)) book(GlobalGame::MATCH_END, PENALTY);
  _battle.get()->room->abandon();
  _battle.drop();
}

void Fighter::step() {
  if (is_away()) return;
  // Emptying _back_at makes the return happen once. The connection is mended first, as a restarted
  // game asks for its room immediately.
  if (std::exchange(_back_at, 0) > 0) {
    guest.net.mend();
    if (std::exchange(_is_dead, false)) restart_game();
  }
  if (!_battle && !_is_done && !_is_looking) look_for_match();
}

// What he earned just before his game was killed may not have reached the disk. Then it was never paid.
void Fighter::restart_game() {
  // After a kill at 12.0, an entry from 11.95 may be taken back if the profile lacks it. One from
  // 11.85 must have reached the disk, or the check after the loop fails.
  guest.start_game();
  while (_books.back().all != owned() && _books.back().when > _killed_at - ON_DISK_WITHIN) _books.pop_back();
  EXPECT_EQ(owned(), _books.back().all) << name;
  listen_to_room();
  _is_looking = false;
  look_for_match();
}

// As the menu does when the game starts.
void Fighter::look_for_match() {
  _is_looking = true;
  guest->room->enter({.kind = RoomWish::LAST_ROOM}).start([this](const RoomAnswer& answer) {
    _is_looking = false;
    // A refusal counts only while he is connected. If he is away, the failure says nothing about
    // the match, and step() tries again later.
    _is_done |= !answer.is_playing && !is_away();
  });
}

// Several fighters

std::list<Own<Fighter>> start_match(
    Meeting& meeting, MapLoader& maps, const MatchOptions& options, uint64_t seed) {
  // NAMES limits a match to 8 people. Their seeds differ, and matches with neighbouring seeds
  // share none while people is at most SEATS.
  std::list<Own<Fighter>> fighters;
  for (int i = 0; i < options.people; ++i) {
    const Battle::Setup setup = {options.habits, i % 2 ? options.slow_pace : 1};
    Fighter& it = *fighters.emplace_back(meeting, NAMES[i], maps, seed * SEATS + uint64_t(i), setup);
    NextMatch& next = it.guest->game->next_match;
    next.match_team_size = options.team_size;
    next.match_rule_mode = options.mode;
    next.selected_map = options.map;
    EXPECT_TRUE(meeting.answer(it.guest->room->enter({})).entered);
    it.guest->room->choose({.is_ready = true});
  }
  meeting.play(0.5);
  fighters.front()->guest->room->send(RoomEvent::START_MATCH);
  meeting.play(0.1);
  for (const Own<Fighter>& it : fighters) EXPECT_TRUE(it->battle()) << it->name;
  return fighters;
}

// Names what differs; empty: nothing does.
static std::string difference(const Moment& one, const Moment& other) {
  std::string all;
  const auto compare = [&](const char* what, const auto& here, const auto& there) {
    if (!(here == there)) all += std::string(what) + " ";
  };
  // Goes up to the shorter list; a difference in length still shows as "players" below. A value of
  // 10 here and 12 there is written as 10/12.
  for (size_t i = 0; i < std::min(one.players.size(), other.players.size()); ++i) {
    const Record here = written(one.players[i]), there = written(other.players[i]);
    for (const std::string& key : here.keys())
      if (here.value(key.c_str()).written() != there.value(key.c_str()).written())
        all += format_text(
            "{}P's {} {}/{} ",
            number_of(one.players[i].slot_idx),
            key,
            here.value(key.c_str()).written(),
            there.value(key.c_str()).written());
  }
  compare("players", one.players, other.players);
  compare("craters", one.craters, other.craters);
  compare("heal pots", one.heal_pots, other.heal_pots);
  compare("wind", one.wind, other.wind);
  compare("phase", one.phase, other.phase);
  compare("lives", one.lives, other.lives);
  compare("energy", one.thor_energy, other.thor_energy);
  return all;
}

// A player who returns in the middle of a turn begins it anew. Somebody may have left by then, so the states
// of those who left aren't compared.
void expect_alike(const std::list<Own<Fighter>>& fighters) {
  SeatSet gone;
  for (const Own<Fighter>& it : fighters)
    if (!it->winner) gone.add(it->seat());
  std::map<int, Moment> all;
  // The outer optional tells whether an end has been seen, the inner one what it was, so an end
  // without a winning team is compared too.
  std::optional<std::optional<Team>> winner;
  for (const Own<Fighter>& it : fighters) {
    EXPECT_TRUE(it->is_done()) << it->name;
    if (it->winner) EXPECT_EQ(winner.value_or(*it->winner), *it->winner) << it->name;
    if (it->winner) winner = it->winner;
    // A copy, because the players who left are erased from it and the fighter's own notes must
    // stay whole.
    for (auto [turn, moment] : it->turns) {
      std::erase_if(
          moment.players, [&](const ResolvedTankState& player) { return gone.has(player.slot_idx); });
      // The first fighter who saw a turn puts his moment into `all` and is compared with himself;
      // later ones are compared with that moment. A turn seen by one fighter alone passes.
      EXPECT_EQ(difference(all.try_emplace(turn, moment).first->second, moment), "")
          << it->name << " in turn " << turn;
    }
  }
}
