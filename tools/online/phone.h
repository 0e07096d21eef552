#pragma once

#include "ai/bot_mind.h"
#include "battle/online/online_match.h"

// What its player does beside playing well, each as the share of his turns.
struct Habits {
  double sleeps = 0;  // and does nothing
  double falls = 0;   // off the island
  double swaps = 0.3;
  double hurries = 0;      // and fires while he still drives
  bool shows_aim = false;  // he drives, turns his cannon and charges in sight of all
};

// A person at his phone. He thinks as a bot does, but has only the commands that fingers have.
class Thumb : public Living {
 public:
  Thumb(Match&, Seat me, const MakeBotMinds&, const Habits&);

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

// All that players of one match must have alike.
struct Moment {
  std::vector<ResolvedTankState> players;  // of the dead, only that they are
  std::vector<CraterEntry> craters;
  std::vector<HealPot> heal_pots;
  Vec wind;
  WeatherPhase phase = WeatherPhase::THOR;
  std::array<int, 2> lives = {};
  double thor_energy = 0;
  bool operator==(const Moment&) const = default;
};
Moment moment_of(const Match&);

// One player's device in an online match: the match, its end of the row, and his thumb.
class Phone : public Living {
 public:
  struct Setup {
    MatchSetup match;
    Habits habits;
    double pace = 1;  // of a match's time in the world's
    MatchRow::Send send;
    bool server_keeps_row = true;
  };
  Phone(const Schedule&, const Setup&, const MapData&, const MakeBotMinds&);

  void step();  // a tick of the world
  bool is_over() const { return _match->rules.is_game_over() && !_match->flow.is_shot_open(); }
  std::optional<Team> winner() const { return _match->rules.winner(); }

  MatchRow row;
  std::map<int, Moment> turns;  // as each began
  int results = 0, corrected = 0;

 private:
  Own<Match> _match;
  Own<OnlineMatch> _online;
  Own<Thumb> _thumb;
  const double _pace;
  double _ticks_due = 0;

 public:
  OnlineMatch& online = *_online;
};
