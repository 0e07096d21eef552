#pragma once

#include <set>

#include "engine/core/life.h"
#include "profile/next_match.h"

// Lets a room's bots come one after the other, as people would: until its bot has come, a seat waits. Once
// somebody real is in the room, nobody pretends any more, and all are there.
class Arrivals : public Living {
 public:
  Arrivals(const Schedule&, Random&, NextMatch&);  // nobody is there yet but people

  void follow();  // after each change of the seats
  void hurry();   // all that are still to come are there

  struct Arrival {
    Seat seat;
    bool is_new;  // in this room: whoever left with his seat, and comes again, isn't
    bool greets;
  };
  Signal<Arrival> came;

 private:
  Task bring();
  void seat(Seat);
  bool is_awaited(Seat) const;
  std::vector<Seat> awaited() const;

  Random& _random;
  NextMatch& _match;
  SeatSet _there;  // who has come, and all people
  std::set<std::string> _names;
  int _greetings = 0;
  Task _bringing;
};
