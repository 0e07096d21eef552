#pragma once

#include "battle/hud/hud_places.h"

// The four keys under the player's other thumb, which drive and turn the cannon. Each finger counts for
// itself, so letting go of one key never stops another.
class SteeringPad : public Living {
 public:
  explicit SteeringPad(const Schedule& schedule) : Living(schedule) {}

  Part keys(const HudPlaces&, bool may_steer);

  Signal<double> turned;  // the cannon, by degrees; upwards is below 0. A tap turns exactly one
  Signal<int> driven;     // -1 or 1, and 0 when no key is held any more

 private:
  struct Held {
    Hold hold;
    int way;
  };
  void press(Hold, int way);
  Task drive();
  Task turn(Hold, int way);

  std::vector<Held> _held;  // of the two that drive; the last one counts
  Task _drive;
};
