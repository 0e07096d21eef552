#pragma once

#include "catalogue/seats.h"
#include "engine/core/life.h"

// The wind of one match. It holds for some turns, and changes only when everybody has played in it. All
// players of a room draw the same winds: nothing else draws from this generator.
class Wind {
 public:
  static constexpr int STEPS = 26;  // the scale that players see; the last is the map's strongest

  Signal<Vec> wind_changed;

  Wind(int64_t seed, double max_wind, int combatants);

  Vec current_wind() const { return _current; }  // without the weather
  double max_wind() const { return _max_wind; }
  int wind_turn_counter() const { return _turn_counter; }
  int get_classic_wind_display_value() const;

  void roll_wind();
  void randomize_wind();  // the item's: the schedule begins anew
  void set_wind_authoritative(Vec);
  void set_turn_counter(int turns) { _turn_counter = std::max(1, turns); }  // as the server has it

  // Once a turn, with the seats that are alive and the one that has just played. True if there's a new wind.
  bool advance_turn_wind(SeatSet alive, Seat acted);
  void count_remote_turn();  // instead, when the room sends the wind

 private:
  int largest_target() const;
  void draw_target();
  void keep_target_in_range();

  Random _random;
  double _max_wind;
  int _combatants;
  Vec _current;
  double _angle = 0;
  int _strength = 0;
  int _turn_counter = 0;  // 0: no wind was drawn yet
  int _turns_since_change = 0;
  int _target_turns = 6;  // after so many the wind changes, as soon as everybody has played in it
  SeatSet _acted;         // who has played in the current round
};
