#pragma once

#include "catalogue/seats.h"
#include "catalogue/vehicle_definitions.h"
#include "world/rules/destructible_terrain.h"
#include "world/rules/satellite_system.h"

// What falls from the sky strikes mobiles, of which this room knows only so much.
struct StrikeTarget {
  virtual ~StrikeTarget() = default;
  virtual Vec place() const = 0;
  // Grows when it comes back, or its pilot's other mobile takes over: what was meant for one life doesn't
  // reach the next.
  virtual int life() const = 0;
  virtual bool can_be_struck() const = 0;  // it lives, and isn't a wreck
  virtual void take_damage(double amount, DamageType type, std::optional<Seat> by) = 0;
  virtual void trigger_electric_shock(Seconds duration) = 0;
};
using StrikeTargets = std::vector<StrikeTarget*>;

// Where the satellite is drawn just now, and how large.
struct SatelliteSight {
  Vec centre;
  double scale;  // of its picture's height
};

// The satellite's cannon. All damage of the match charges it and so raises its level. In THOR each impact
// calls its beam down.
class OrbitalCannon {
 public:
  static constexpr int LEVELS = 6, THOR_MAX_CHARGE = 2;

  Signal<int> thor_charge_changed;
  Signal<Vec> thor_strike_fired;         // where it hits, before anything is hit
  Signal<Vec> lightning_strike_spawned;  // likewise

  bool add_thor_energy(double damage);                  // true when the level rose
  void register_shot_for_thor(const SatelliteSystem&);  // only shown: the charge holds nothing back
  bool is_thor_ready(const SatelliteSystem& weather) const {
    return weather.get_current_phase() == WeatherPhase::THOR;
  }

  void set_authoritative(double energy, int level);  // as it's in another player's match

  double thor_accumulated_energy() const { return _energy; }
  int thor_level() const { return _level; }  // 1 to 6
  int thor_charge_level() const { return _charge; }

  static constexpr double crater_radius(int level) { return 60 + 6 * (level - 1); }
  static double get_thor_visual_scale(int level);      // of the satellite's picture
  SatelliteSight sight(const SatelliteSystem&) const;  // at rest, for whoever draws no satellite

  void trigger_thor_strike(Vec impact, DestructibleTerrain&, const StrikeTargets&, Seat by);
  void trigger_random_lightning(Vec target, const StrikeTargets&);

 private:
  double _energy = 0;
  int _level = 1, _charge = 0;
};

// The lens from which the beam to an impact leaves.
Vec compute_thor_beam_muzzle_origin(Vec impact, SatelliteSight);
