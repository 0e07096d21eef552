#pragma once

#include "ballistics/burrow.h"
#include "projectiles/rules/battlefield.h"
#include "projectiles/rules/volley.h"

class Projectiles;

// What a shot is made of. Its shooter may die, change his mobile or leave while it flies, so it keeps what it
// needs of him. All bonuses are in its damage already.
struct ShotSetup {
  int shooter = 0;       // his seat
  int shooter_life = 0;  // in which he fired
  Team team = Team::A;
  double dig_multiplier = 1;
  double true_elevation = 0;

  ShotKind kind = ShotKind::WEAPON;
  WeaponType weapon = WeaponType::SHOT1;
  ShotEffect effect = ShotEffect::SPRING_BULLET;  // these three count for weapons only
  TrajStyle traj_style = TrajStyle::ARC_CLEAN;
  bool is_subterranean = false;
  DamageType damage_type = DamageType::EXPLOSION;
  double damage = 0, explosion_radius = 0;
  int bounces_left = 0;
  bool is_double_death = false;     // it was doubled
  bool is_force_empowered = false;  // it crossed the force beam
  bool is_split_child = false;

  Launch launch;  // with wind and gravity as this shot feels them
  Vec wind;       // as it blows
  int seed = 1;
};

// How a shot ended.
enum class ShotEnd : uint8_t {
  EXPLODED,
  TELEPORTED,       // and its shooter with it, if he's still the one who fired
  HEALED,           // a heal pot reached somebody
  RESTS,            // a heal pot waits on the ground
  MISSED_TELEPORT,  // the capsule left the island
  ABYSS,            // lost under the ground
  LOST,             // left the world, or flew too long
  CLEARED,
};

// One shot of one weapon, from its start to its last effect. It ends once, whatever the way.
class ProjectileBase {
 public:
  explicit ProjectileBase(const ShotSetup&);

  // For looks, and for whoever asks what flies there.
  int id() const { return _id; }                  // in order of launch
  const ShotSetup& setup() const { return _it; }  // as it is now: on its way it may gain and lose
  Vec position() const { return _flight.position; }
  Vec previous_position() const { return _previous; }
  Vec velocity() const { return _flight.velocity; }
  Vec spawn_position() const { return _it.launch.from; }
  int ticks_flown() const { return _ticks; }
  bool is_burrowing() const { return _burrow.has_value(); }
  bool is_aerial_unstable() const { return _is_aerial_unstable; }
  bool is_resting_heal_pot() const { return _is_resting_heal_pot; }
  bool has_ended() const { return _has_ended; }

 private:
  friend class Projectiles;
  ShotSetup _it;
  int _id = 0, _ticks = 0;
  Flight _flight;
  Vec _previous;
  Random _random;
  std::optional<Burrow> _burrow;
  bool _is_aerial_unstable = false, _is_resting_heal_pot = false, _has_ended = false;
};
