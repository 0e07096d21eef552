#pragma once

#include <deque>

#include "online/phone.h"
#include "server/running_match.h"

// What goes wrong in a room: how often a second for each phone, or in which share of the cases.
struct Trouble {
  double cuts = 0;       // a second: for moments, for minutes or for good
  double kills = 0;      // of the longer cuts: the game is gone, too, and starts again
  double leaves = 0;     // a second
  double bends = 0;      // of the replays: they fly otherwise than the shot did
  double slow_pace = 1;  // every second phone's
  Habits habits;
  bool is_stranger = false;  // the server knows nothing of what is ours
};

using Figures = std::map<std::string, int>;  // how often what has happened

// One match on several phones and a server, whose lines are slow, repeat themselves and break. All chance
// comes from the seed.
class FlakyRoom {
 public:
  FlakyRoom(const MatchSetup&, const MapData&, int people_a_team, const Trouble&);

  void play();  // to its end
  // Nothing: every turn began alike on all phones, and all who stayed saw the same end.
  std::optional<std::string> fault() const;
  Figures figures() const;

 private:
  using Way = std::deque<std::pair<Seconds, std::function<void()>>>;  // what arrives when
  struct Line {
    Way up, down;
    bool is_open = true, is_heard = true;  // the latter: the server knows his new socket
    Seconds back_at = 0, cut_at = 0;
    std::optional<Seconds> noticed_at;  // by the server
    bool was_killed = false, is_out = false;
  };
  bool is_done() const;
  void start(Seat);
  void step(Seat);
  void cut(Seat);
  void come_back(Seat);
  void send(Seat, const MatchEvent&);
  void tell(Seat, MatchEvent);
  void tell_attendance(Seat);
  void on_its_way(Way&, std::function<void()> arrives);
  MatchEvent bent(MatchEvent);

  const Trouble _trouble;
  Random _random;
  MatchSetup _setup;
  const MapData _map;
  SeatSet _people;
  Schedule _world;
  Seconds _now = 0;
  BySeat<Line> _lines;
  BySeat<Maybe<Phone>> _phones;
  BySeat<std::map<int, Moment>> _before;  // turns of games that were killed
  std::unique_ptr<RunningMatch> _server;
  Figures _figures;
};
