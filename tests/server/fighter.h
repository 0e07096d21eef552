#pragma once

#include "online/battle.h"
#include "server/meeting.h"

// What a player owns, or what a match has changed of it.
struct Earnings {
  int coins = 0, trophies = 0, xp = 0;
  Earnings operator+(const Earnings&) const;
  bool operator==(const Earnings&) const = default;
};
std::ostream& operator<<(std::ostream&, const Earnings&);

// A guest whose phone plays a real match. However often it loses its connection or the game is killed, it
// returns to that match. He notes how each turn began, and adds up what he should own.
class Fighter : public Living {
 public:
  Fighter(Meeting&, const std::string& name, MapLoader&, uint64_t seed, const Battle::Setup&);

  const std::string name;
  Guest& guest;

  Battle* battle() const { return _battle.get(); }  // null: he's in the menu, or his game isn't running
  bool is_done() const { return _is_done; }         // his match is over, or he can't return to it
  Seat seat() const { return _seat; }
  std::map<int, Moment> turns;                // by number: what he saw as each began
  std::optional<std::optional<Team>> winner;  // nothing: he wasn't there when his room's match ended
  Seconds last_key_moment = 0;                // when he last fired, or heard a result

  void step();  // each tick
  void lose_connection(Seconds how_long);
  void kill_game(Seconds how_long);  // without a last save; then it starts again
  void abandon();                    // the match, for good
  bool is_away() const { return now(REAL) < _back_at; }

  // He owns what he was paid, and that only for turns whose result somebody has heard.
  void expect_exact_sum(const std::set<int>& known_turns) const;

 private:
  void restart_game();
  void listen_to_room();
  void look_for_match();
  void fight();
  void listen_to_pay(Battle&);
  void book(int turn, const Earnings&);
  bool has_booked(int turn) const;
  Earnings owned() const;

  struct Entry {   // for what a turn has paid; GlobalGame::MATCH_END is the match's prize, or its penalty
    int turn;      // 0: what he had before
    Earnings all;  // that he should own from then on
    Seconds when;
  };
  Meeting& _meeting;
  MapLoader& _maps;
  Random _random;
  const Battle::Setup _setup;
  Maybe<Battle> _battle;
  Seat _seat{0};
  Seconds _back_at = 0, _killed_at = 0;
  bool _is_dead = false, _is_looking = false, _is_done = false;
  std::vector<Entry> _books;
  Earnings _of_this_turn;
};

struct MatchOptions {
  int people = 2, team_size = 1;
  MatchRuleMode mode = MatchRuleMode::SCORE;
  std::string map = "mapa_01";
  Habits habits = {.shows_aim = true};
  double slow_pace = 1;  // of the match on every second phone
};
// New guests find each other by quick match, and the first of them starts a match.
std::list<Own<Fighter>> start_match(Meeting&, MapLoader&, const MatchOptions&, uint64_t seed);

// Each turn began alike for all who saw it, and all have seen the same end.
void expect_alike(const std::list<Own<Fighter>>&);
