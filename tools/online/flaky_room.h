#pragma once

#include <deque>

#include "online/phone.h"
#include "server/running_match.h"

// What goes wrong in a room.
struct Trouble {
  double cuts = 0;    // how often a second a phone's line breaks: for moments, for minutes or for good
  double kills = 0;   // in which share of the longer cuts the game ends, too, and starts again
  double leaves = 0;  // how often a second a player leaves the match
  double altered_replays = 0;  // in which share of the shots another phone is told a wrong angle and force
  double slow_pace = 1;        // of every second phone: see Phone::Setup
  Habits habits;
  bool is_foreign_server = false;  // it keeps no row of events, and drops what only our server knows
};

using Figures = std::map<std::string, int>;  // how often each thing has happened

// One match on several phones and a server. Lines between them are slow, deliver some events twice, and
// break. The match's seed decides all of it.
class FlakyRoom {
 public:
  FlakyRoom(const MatchSetup&, const MapData&, int people_a_team, const Trouble&);

  void play();  // to its end
  // The first difference between phones. None if every turn began alike, and all who stayed saw the same end.
  std::optional<std::string> fault() const;
  Figures figures() const;

 private:
  using Deliveries = std::deque<std::pair<Seconds, std::function<void()>>>;  // when each arrives, in order
  struct Line {
    Deliveries up, down;  // to the server, and to the phone
    bool is_open = true;
    bool has_joined = true;  // since the last cut: before, the server sends nothing
    Seconds back_at = 0, cut_at = 0;
    std::optional<Seconds> noticed_at;  // when the server notices the cut
    bool was_killed = false;            // the game, with this cut
    bool is_out = false;                // the player has left, or was away for too long
  };
  bool is_done() const;
  void start(Seat);
  void step(Seat);
  void cut(Seat);
  void come_back(Seat);
  void send(Seat, const MatchEvent&);
  void tell(Seat, MatchEvent);
  void tell_attendance(Seat);
  void deliver_later(Deliveries&, std::function<void()> arrives);
  MatchEvent altered(MatchEvent shot);

  const Trouble _trouble;
  Random _random;
  MatchSetup _setup;
  const MapData _map;
  SeatSet _people;
  Schedule _world;
  Seconds _now = 0;
  BySeat<Line> _lines;
  BySeat<Maybe<Phone>> _phones;
  BySeat<std::map<int, Moment>> _turns_before_kill;  // as Phone::turns
  std::unique_ptr<RunningMatch> _server;
  Figures _figures;
};
