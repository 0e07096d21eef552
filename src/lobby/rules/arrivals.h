#pragma once

#include <set>

#include "engine/core/life.h"
#include "profile/next_match.h"

// Lets a room's bots arrive one after the other, as people would: until its bot has arrived, a seat waits. As
// soon as another real player is in the room, the rest are seated at once.
class Arrivals : public Living {
 public:
  Arrivals(const Schedule&, Random&, NextMatch&);  // at first only real players are there

  void update();  // after each change of the seats
  void seat_all();

  struct Arrival {
    Seat seat;
    bool is_new;  // false: its name has arrived in this room before, and lost its seat meanwhile
    bool greets;
  };
  Signal<Arrival> arrived;

 private:
  Task seat_one_by_one();
  void seat_bot(Seat);
  bool is_awaited(Seat) const;
  std::vector<Seat> awaited() const;

  Random& _random;
  NextMatch& _match;
  SeatSet _seated;  // of bots that have arrived, and of all real players
  std::set<std::string> _names;
  int _greetings = 0;
  Task _arriving;
};
