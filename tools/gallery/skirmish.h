#pragma once

#include "projectiles/rules/projectiles.h"
#include "sketch.h"

// Mobiles and their shots on an island in still air, moved as a match moves them. The sketch shows all that
// has happened.
class Skirmish : public Living {
 public:
  static constexpr double GRAVITY = 400;

  Skirmish(Schedule&, std::vector<Vec> ground, const std::vector<CraterEntry>& craters = {});

  VehicleBase& add(Seat seat, MobileId, double x);
  void fire(Seat seat, WeaponType, double angle, double force);  // and steps until its effects are over
  void step();
  Sketch sketch() const;

  DestructibleTerrain terrain;

 private:
  struct Seen {
    const ProjectileBase* shot;
    Sketch::Line path;
  };
  void watch(const ProjectileBase&);

  SatelliteSystem _weather;
  OrbitalCannon _cannon;
  Mobiles _mobiles;
  Projectiles _shots{{terrain, _weather, _cannon, _mobiles}};
  std::vector<Seen> _seen;
  std::vector<Sketch::Line> _aim_lines;
  std::vector<Sketch::Mark> _blasts;
  std::vector<Sketch::Note> _notes;
};
