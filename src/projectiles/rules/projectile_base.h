#pragma once

#include "ballistics/burrow.h"
#include "projectiles/rules/shot_setup.h"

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

inline constexpr int SS_TRANSFORMS_AFTER = ticks(0.75);  // then a special shot grows, and its damage with it

// One shot of one weapon, from its start to its last effect. It ends exactly once. It knows how it moves;
// whom it meets and what it does to them is up to `Projectiles` and `Impact`.
class ProjectileBase {
 public:
  explicit ProjectileBase(const ShotSetup&);

  // For looks, and for whoever asks what flies there.
  int id() const { return _id; }                     // in order of launch
  const ShotSetup& setup() const { return _setup; }  // as it is now: damage and size change on the way
  Vec position() const { return _flight.position; }
  Vec previous_position() const { return _previous; }
  Vec velocity() const { return _flight.velocity; }
  Vec spawn_position() const { return _setup.launch.from; }
  int ticks_flown() const { return _ticks; }
  bool is_burrowing() const { return _burrow.has_value(); }  // still so while it erupts
  double rock_crossed() const { return _burrow ? _burrow->rock_crossed() : 0; }
  bool is_aerial_unstable() const { return _tumble.has_value(); }
  bool is_resting_heal_pot() const { return _is_resting_heal_pot; }
  bool has_ended() const { return _has_ended; }  // a pot that rests hasn't, until somebody takes it

 private:
  friend class Projectiles;
  friend class Impact;
  struct Tumble {
    double phase, turbulence;
  };

  // A tick has one of these.
  void fly();
  void burrow(const ColumnTable&);
  Burrow::Stage look_around(const ColumnTable&);  // after it burrowed, and met nobody

  void enter_underground_phase(const ColumnTable&, Vec entry);
  void transition_subterranean_to_aerial_flight(bool through_cliff);
  void activate_aerial_instability();
  ProjectileBase split_child(double turn, double pace) const;

  bool can_enter_rock() const { return _setup.is_subterranean && !_has_entered_rock && !_tumble; }
  bool is_clearing_canyon_exit_wall(const ColumnTable&) const;
  double heading() const;  // 1 to the right, -1 to the left
  Vec turbulence() const;
  LastShotReport report() const;

  ShotSetup _setup;
  int _id = 0, _ticks = 0;
  Flight _flight;
  Vec _previous;
  double _initial_dir_x, _min_y_reached;
  ChronoPause _chrono_pause;
  bool _wind_curved_backshot = false;
  std::optional<Burrow> _burrow;
  std::optional<Vec> _canyon_wall_exit;
  std::optional<Tumble> _tumble;
  unsigned _touches = 0;  // see contacts.h
  bool _has_entered_rock = false, _has_split = false, _is_resting_heal_pot = false, _has_ended = false;
};
