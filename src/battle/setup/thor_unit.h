#pragma once

#include "engine/widget.h"
#include "world/rules/orbital_cannon.h"

// The satellite over the island, in the world. Its picture shows the weather, the level of its cannon, and
// that it has just fired.
class ThorUnit : public Widget {
 public:
  static constexpr double PICTURE_SIDE = 256;
  using Held = std::function<std::optional<SatelliteSight>()>;  // where it's pinned; nothing: it flies freely
  using Writing = std::function<double()>;  // the scale of its label, which must be readable from afar
  ThorUnit(
      const SatelliteSystem&,
      const OrbitalCannon&,
      Writing = [] { return 1.0; },
      bool saves_battery = false);  // then it hangs still

  Signal<> repositioned;  // it sets out for another place

  void follow_orbit();  // with each turn
  void hold(Held where) { _held = std::move(where); }
  SatelliteSight sight() const;  // where it's drawn, and its beam begins
  std::string face() const;      // the path of its picture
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
