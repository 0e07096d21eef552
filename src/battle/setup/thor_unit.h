#pragma once

#include "engine/widget.h"
#include "world/rules/orbital_cannon.h"

// The satellite over the island. Its face tells the weather, how far its cannon has grown, and that it has
// just fired. It lies in the world.
class ThorUnit : public Widget {
 public:
  static constexpr double PICTURE_SIDE = 256;
  using Held = std::function<std::optional<SatelliteSight>()>;  // for as long as somebody holds it in a place
  using Writing = std::function<double()>;  // how much larger than usual: from afar it would be unreadable
  ThorUnit(
      const SatelliteSystem&,
      const OrbitalCannon&,
      Writing = [] { return 1.0; },
      bool saves_battery = false);  // then it hangs still

  Signal<> repositioned;  // it sets out for another place

  void follow_orbit();  // with each turn
  void hold(Held its) { _held = std::move(its); }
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
  Held _held = [] { return std::nullopt; };
  Task _strike;
};
