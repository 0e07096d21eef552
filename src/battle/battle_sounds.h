#pragma once

#include "battle/flow/match.h"
#include "sound/sound_manager.h"

// A match's sounds, and vibrations for what shakes the player's own mobile.
class BattleSounds : public Living {
 public:
  BattleSounds(Schedule&, const Match&, SoundManager&);

  Signal<> wind_told;  // a new one

  void begin_turn();  // its sound. That of a new wind comes a little later

 private:
  void watch(const VehicleBase&);
  void feel(const VehicleBase& own);
  void tell_new_wind();
  void tell_wind();

  const Match& _match;
  SoundManager& _sound;
  std::optional<Vec> _last_wind;  // to which the next one is compared
  Seconds _turn_sound_at = -1, _wind_sound_at = -1;
};
