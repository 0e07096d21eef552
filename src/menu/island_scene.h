#pragma once

#include "battle/setup/scenery.h"
#include "kit/services.h"
#include "projectiles/explosions.h"
#include "projectiles/shot_lights.h"
#include "vehicles/mobile_look.h"
#include "world/terrain_view.h"

// Somebody who plays in a scene.
struct Actor {
  MobileId mobile = "toy_soldier";
  AvatarLoadout worn = {};
  double x = 0;  // on his island
  bool faces_right = true;
};

// One island whose actors do as they're told: the battle's ground, mobiles and shots with all their looks,
// and nobody who plays a match there. Whoever shows it says from where, and moves it on, tick by tick.
class IslandScene : public Widget {
 public:
  static constexpr int MOST_ACTORS = 2;

  // What has to be loaded before the scene is made, and before that shot hits that victim. The latter holds
  // only the explosion of the shot's weapon: all explosions take as much memory as two islands.
  static std::vector<std::string> pictures(const MapData&, const std::vector<Actor>&);
  static std::vector<std::string> pictures_of_hit(MobileId shooter, WeaponType, MobileId victim);
  static std::vector<PilotAvatarComposer::Seat> pilots(const std::vector<Actor>&);

  IslandScene(const Services&, const MapData&, const std::vector<Actor>&, std::function<Camera()> view);

  void step();

  VehicleBase& actor(int number) { return *_mobiles[SEATS_OF_ACTORS[number]]; }
  const VehicleBase& actor(int number) const { return *_mobiles[SEATS_OF_ACTORS[number]]; }
  Vec place(int number) const;                                  // as he's seen, between two ticks
  Part alone(int number) const { return _looks[number].look; }  // he can act elsewhere too
  void cheer(int number);
  void put(int number, double x);
  void drive(int number, double direction);  // for this tick
  void fire(int number, WeaponType, double angle, double force);
  std::optional<Vec> shot() const;  // the first that flies

 private:
  static constexpr Seat SEATS_OF_ACTORS[MOST_ACTORS] = {first_seat(Team::A), first_seat(Team::B)};

  struct Look {
    Maybe<MobileLook> look;
    Vec before;  // a tick ago
  };

  Part picture() override;
  Part seen(int number) const;

  const Services _services;
  const MapData _map;
  const int _count;
  DestructibleTerrain _terrain;
  SatelliteSystem _weather;
  OrbitalCannon _cannon;
  Mobiles _mobiles;
  Projectiles _shots;
  Own<TerrainView> _ground;
  Own<Scenery> _scenery;
  Own<ShotLights> _lights;
  Own<Explosions> _explosions;
  Look _looks[MOST_ACTORS];
  const std::function<Camera()> _view;
};
