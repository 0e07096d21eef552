#pragma once

#include "ai/bot_mind.h"
#include "battle/online/online_match.h"

// In which share of his turns a simulated player does something beside playing well.
struct Habits {
  double sleeps = 0;         // does nothing until his time is over
  double falls = 0;          // lands off the island
  double swaps = 0.3;        // changes to his other mobile, where he has two
  double fires_driving = 0;  // doesn't stop before he fires
  // In every turn: he drives, turns the cannon and charges step by step, which the other phones show.
  // Otherwise he only fires.
  bool shows_aim = false;
};

// Plays one seat as a person would: a bot decides, but acts only through the commands that the controls give.
class SimulatedPlayer : public Living {
 public:
  SimulatedPlayer(Match&, Seat me, const MakeBotMinds&, const Habits&);

 private:
  Task play();
  Task drive_about();
  Task aim(BotShotPlan);

  Match& _match;
  const Seat _me;
  const Habits _habits;
  const BotMinds _minds;
  Random _random;
  Task _turn;
};

// What must be the same on all phones when a turn begins.
struct Moment {
  std::vector<ResolvedTankState> players;  // a dead one has nothing but its seat
  std::vector<CraterEntry> craters;
  std::vector<HealPot> heal_pots;
  Vec wind;
  WeatherPhase phase = WeatherPhase::THOR;
  std::array<int, 2> lives = {};
  double thor_energy = 0;
  bool operator==(const Moment&) const = default;
};
Moment moment_of(const Match&);

// One player's device in an online match, with a simulated player.
class Phone : public Living {
 public:
  struct Setup {
    MatchSetup match;
    Habits habits;
    double pace = 1;  // ticks of the match in a tick of the world: below 1 on a slow phone
    MatchRow::Send send;
    bool server_keeps_row = true;
  };
  Phone(const Schedule&, const Setup&, const MapData&, const MakeBotMinds&);

  void step();  // a tick of the world
  bool is_over() const { return _match->rules.is_game_over() && !_match->flow.is_shot_open(); }
  std::optional<Team> winner() const { return _match->rules.winner(); }

  MatchRow row;
  std::map<int, Moment> turns;     // as each began, by its number
  int results = 0, corrected = 0;  // results applied, and how many of them changed something here

 private:
  Own<Match> _match;
  Own<OnlineMatch> _online;
  Own<SimulatedPlayer> _player;
  const double _pace;
  double _ticks_due = 0;

 public:
  OnlineMatch& online = *_online;
};
