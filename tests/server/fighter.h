#pragma once

#include "online/battle.h"
#include "server/meeting.h"

// What a match brings, and what he should have after all.
struct Earnings {
  int coins = 0, trophies = 0, xp = 0;
  Earnings operator+(const Earnings&) const;
  bool operator==(const Earnings&) const = default;
};
std::ostream& operator<<(std::ostream&, const Earnings&);

// A guest in a real match. However often his game is killed, he goes back into it. He notes how each turn
// began, and keeps books of his own.
class Fighter : public Living {
 public:
  Fighter(Meeting&, const std::string& name, MapLoader&, uint64_t seed, const Battle::Setup&);

  const std::string name;
  Guest& guest;

  Battle* battle() const { return _battle.get(); }  // null: he's in the menu, or his game is dead
  bool is_done() const { return _is_done; }         // there's no match for him any more
  Seat seat() const { return _seat; }
  std::map<int, Moment> turns;                // as each began
  std::optional<std::optional<Team>> winner;  // nothing: he wasn't there when his room's match ended
  int results = 0, corrected = 0;
  Seconds last_great_moment = 0;  // he has just fired, heard a result, or been paid

  void step();                // each tick
  void go(Seconds how_long);  // into a tunnel
  void kill(Seconds how_long);
  void abandon();
  bool is_away() const { return now(REAL) < _back_at; }

  void expect_exact_sum(const std::set<int>& known_turns) const;  // to his room

 private:
  void start();
  void listen_to_room();
  void look_for_match();
  void fight();
  void listen_to_pay(Battle&);
  void book(int turn, const Earnings&);
  bool has_booked(int turn) const;
  Earnings owned() const;

  struct Entry {
    int turn;
    Earnings all;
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

// They find each other by quick match, and the first of them begins.
struct Gathering {
  int people = 2, team_size = 1;
  MatchRuleMode mode = MatchRuleMode::SCORE;
  std::string map = "mapa_01";
  Habits habits = {.shows_aim = true};
  double slow_pace = 1;  // every second phone's
};
std::list<Own<Fighter>> gather(Meeting&, MapLoader&, const Gathering&, uint64_t seed);

// Each turn began alike for all who saw it, and all have seen the same end.
void expect_alike(const std::list<Own<Fighter>>&);
