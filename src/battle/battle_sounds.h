#pragma once

#include "battle/flow/match.h"
#include "sound/sound_manager.h"

// Lets a match be heard, and its player feel in his hand what shakes his mobile. It listens, and nobody waits
// for it.
class BattleSounds : public Living {
 public:
  BattleSounds(Schedule&, const Match&, SoundManager&);

  Signal<> wind_told;  // a new one

  void begin_turn();  // a sound of its own, after which a new wind is told a little later

 private:
  void watch(const VehicleBase&);
  void feel(const VehicleBase& own);
  void tell_new_wind();
  void tell_wind();

  const Match& _match;
  SoundManager& _sound;
  std::optional<Vec> _told_wind;
  Seconds _turn_told = -1, _wind_told_at = -1;
};
