#pragma once

#include "projectiles/rules/projectiles.h"

// Writes down the signals of all shots.
class Witness : public Living {
 public:
  struct End {
    int shot;
    ShotEnd how;
    Vec place;
    ShotSetup setup;
  };
  std::vector<int> launched;
  std::vector<End> ends;
  std::vector<Blast> blasts;
  std::vector<ShotBonus> bonuses;
  std::vector<Seat> attacked_allies;
  int entered_rock = 0, through_cliffs = 0, leaks = 0, unstable = 0, chrono_pauses = 0;

  Witness(Schedule& schedule, const Projectiles& shots) : Living(schedule) {
    using Shot = Projectiles::Shot;
    listen(shots.launched, [this](Shot shot) { launched.push_back(shot.id()); });
    listen(shots.ended, [this](Shot shot, ShotEnd how) {
      ends.push_back({shot.id(), how, shot.position(), shot.setup()});
    });
    listen(shots.blasted, [this](Shot, Blast blast) { blasts.push_back(blast); });
    listen(shots.bonus, [this](Shot, ShotBonus bonus) { bonuses.push_back(bonus); });
    listen(shots.team_attacked, [this](Seat, Seat ally) { attacked_allies.push_back(ally); });
    listen(shots.entered_rock, [this](Shot) { ++entered_rock; });
    listen(shots.left_rock, [this](Shot, bool through_cliff) { ++(through_cliff ? through_cliffs : leaks); });
    listen(shots.became_unstable, [this](Shot) { ++unstable; });
    listen(shots.chrono_paused, [this](Shot) { ++chrono_pauses; });
  }
};

// An island with mobiles where a test wants them. They're never stepped, so a mobile in the sky stays there,
// where no crater moves it.
struct ShootingRange {
  DestructibleTerrain terrain{MapData()};
  SatelliteSystem weather;
  OrbitalCannon cannon;
  Mobiles mobiles;
  Projectiles shots{Battlefield{terrain, weather, cannon, mobiles}};
  Schedule schedule;
  Own<Witness> told{schedule, shots};

  // The shooter stands at the island's right end, far away from what tests shoot at.
  explicit ShootingRange(MobileId shooter = "toy_soldier", LoadoutStats pilot = {}) {
    weather.set_phase(int(WeatherPhase::DARK_FOG));
    put(Seat{0}, Team::A, {2600, floor(2600)}, shooter, pilot);
  }

  double floor(double x) const { return terrain.columns().get_surface_y_at(x); }
  VehicleBase& put(
      Seat seat, Team team, Vec place, MobileId mobile = "toy_soldier", LoadoutStats pilot = {}) {
    return mobiles.add({.seat = seat, .team = team, .mobile = mobile, .pilot = pilot, .place = place});
  }

  // A shot straight down. Tests may change it before they fire it.
  Volley above(Vec place, WeaponType weapon = WeaponType::SHOT1) const {
    return {
        .shooter = Seat{0},
        .mobile = mobiles[Seat{0}]->mobile(),
        .weapon = weapon,
        .muzzle = place,
        .angle = 90,
        .force = 400};
  }
  void step(int ticks) {
    while (ticks-- > 0) shots.step();
  }
  // Returns when all projectiles have ended, or after more ticks than any may take.
  void fire(const Volley& volley) {
    shots.spawn_single_projectile(volley);
    for (int tick = 0; shots.in_flight() > 0 && tick < 2000; ++tick) shots.step();
  }
};
