#pragma once

#include "engine/widget.h"
#include "world/rules/orbital_cannon.h"

// The satellite over the island. Its face tells the weather, how far its cannon has grown, and that it has
// just fired. It lies in the world.
class ThorUnit : public Widget {
 public:
  using Writing = std::function<double()>;  // how much larger than usual: from afar it would be unreadable
  ThorUnit(
      const SatelliteSystem&,
      const OrbitalCannon&,
      Writing = [] { return 1.0; },
      bool saves_battery = false);  // then it hangs still

  Signal<> repositioned;  // it sets out for another place

  void follow_orbit();  // with each turn
  void hold_at(std::function<std::optional<Vec>()> place) {
    _held_at = std::move(place);
  }                              // as long as there is one
  SatelliteSight sight() const;  // its beam begins there
  std::string face() const;      // the picture's path
  static std::vector<std::string> pictures();

 private:
  enum Mood : uint8_t { CALM, FIRING, COOLDOWN };

  Part picture() override;
  Task strike();
  Vec place() const;

  const SatelliteSystem& _weather;
  const OrbitalCannon& _cannon;
  const Writing _writing;
  const bool _is_still;
  Mood _mood = CALM;
  Vec _from, _to;
  Seconds _set_out = -10;
  std::function<std::optional<Vec>()> _held_at = [] { return std::nullopt; };
  Task _strike;
};
