#pragma once

#include "battle/rules/wind.h"
#include "network/match_row.h"
#include "profile/next_match.h"
#include "server/referee.h"
#include "world/rules/craters.h"
#include "world/rules/satellite_system.h"

// The server's end of a match's row. It takes each event once, from whoever may say it, and hands it to all
// in one order. It keeps what the running turn has brought, for those who come back, and waits for who's
// missing. Sockets are somebody else's.
class RunningMatch {
 public:
  struct Setup {
    int team_size = 1;
    MatchRuleMode mode = MatchRuleMode::SCORE;
    SeatSet people;
    Seat host{0};
    int64_t seed = 1;
    double max_wind = 115;
    WeatherConfig weather = {};
    bool keeps_row = true;  // or it only passes on what it hears, as another server may
  };
  struct Sockets {  // nothing reaches a closed one
    std::function<void(SeatSet, const MatchEvent&)> tell;
    std::function<void(const Attendance&)> tell_attendance;  // to all
  };
  RunningMatch(const Setup&, Sockets);

  void step();  // a tick
  void hear(Seat from, const MatchEvent&);
  void join(Seat);      // he's back, by a new socket
  void catch_up(Seat);  // the first thing that this socket hears of the match: how it stands
  void lose(Seat);      // nothing has come from him for 3 s
  void leave(Seat);     // for good
  void end_for(Team);   // when no shot flies

  bool is_over() const { return _is_over; }
  int turn() const { return _turn; }
  std::optional<Seat> active() const { return _is_over ? std::nullopt : _referee.next(); }
  void write_air(Record&) const;  // wind and weather, as they are now
  const Attendance& attendance() const { return _attendance; }

  struct Window {           // of somebody missing, until he's out
    int disconnect_number;  // of his team
    bool paused_match;
    Seconds time_left;
  };
  Window window(Seat) const;

  struct Figures {
    int snapshots = 0, refused = 0, forced = 0;
  } figures;

 private:
  void relay(Seat from, MatchEvent);
  bool admits(Seat from, const MatchEvent&) const;
  SeatSet present() const;
  Seat speaker_for(Seat) const;
  Record with_true_air(Record payload);
  std::optional<Record> result_of(const Record& told, Seat by);  // nothing: it can't be true
  void go_on();
  void begin_turn();
  void drop_if_idle(Seat);
  void keep_for_snapshot(const Record& result);
  void force_turn();
  void let_others_play();
  void forget_turn();
  void finish(const std::string& winner);
  void choose_host();
  void pass_on_host();
  void say(RoomEvent, Record);
  void answer_refused();
  void answer(SeatSet, bool was_refused);

  const Setup _setup;
  const Sockets _sockets;
  const int _ticks_apart;  // by which this match waits longer, or many that nobody plays would go on at once
  Referee _referee;
  Wind _wind;
  SatelliteSystem _weather;

  Attendance _attendance;
  BySeat<int> _ticks_left = {};         // until somebody missing is out
  BySeat<int> _disconnect_number = {};  // of his team
  std::array<int, 2> _times_missing = {};

  std::optional<Seat> _active;
  int _turn = 0;
  int _ticks_of_turn = 0;         // without pauses
  int _ticks_until_forced = 0;    // unless he shoots, or his shot has a result
  BySeat<int> _ticks_taken = {};  // by each: his turns, those of bots for whom he speaks, and pauses for him
  BySeat<int> _ticks_idle = {};   // in his turns, since his last shot
  bool _has_shot = false, _is_over = false;
  std::optional<Record> _result = Record();  // of a turn that has ended
  Record _snapshot;                          // how the one before did
  std::optional<Record> _whole_snapshot;     // with all craters, once somebody has to hear of them
  std::vector<Record> _craters;
  std::vector<MatchEvent> _said;         // in this turn, and all departures
  std::optional<MatchEvent> _last_move;  // of whoever is about to shoot
  std::set<std::pair<std::string, int64_t>> _heard;
  SeatSet _refused;                                  // who still has to hear how things stand
  int _ticks_until_answer = 0, _times_answered = 0;  // the latter: in this turn
  int64_t _stamp = 0, _turn_stamp = 0;               // the newest one, and that with which this turn began
};
