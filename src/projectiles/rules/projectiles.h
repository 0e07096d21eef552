#pragma once

#include "projectiles/rules/projectile_base.h"

// What an explosion shows, when all its effects on the match are done.
struct Blast {
  double crater_radius = 0;  // 0: it left the ground alone
  bool is_direct = false;    // it hit a mobile
  bool is_bounce = false;    // the shot flies on
  bool has_sky_pillar = false;
};

// What a popup says about a shot beside its damage.
struct ShotBonus {
  enum Kind : uint8_t {
    UNSTABLE_PENALTY,
    WIND_BACKSHOT,
    LIFE_STEAL,
    HEAL_POT,
    DELAY,
  } kind;
  Vec place;          // of the impact, or of the mobile that was hit or healed
  double amount = 0;  // of health or delay, if it has one
};

// One that lies on the ground, until somebody needs it.
struct HealPot {
  Vec place;
  Seat shooter{0};
  bool operator==(const HealPot&) const = default;
};

// All shots that fly or lie waiting. What is made during a tick moves from the next one on.
class Projectiles {
 public:
  explicit Projectiles(const Battlefield& field) : _field(field) {}
  Projectiles(const Projectiles&) = delete;

  using Shot = const ProjectileBase&;
  Signal<Shot, ShotEnd> ended;  // all is done. Of a heal pot it's told when it comes to rest

  Signal<Shot> launched, entered_rock, became_unstable;
  Signal<Shot, bool> left_rock;  // and flies on: through a cliff, or else out of the island from below
  Signal<Shot> chrono_paused;    // at its highest point
  Signal<Shot> split;            // before its children are launched
  Signal<Shot, Blast> blasted;   // bounces too
  Signal<Shot, ShotBonus> bonus;
  Signal<Seat, Vec, double> dug;     // who, where, and how wide; his orbital strikes too
  Signal<Seat, Seat> team_attacked;  // the shooter's seat, and his ally's

  void spawn_single_projectile(const Volley&);  // all projectiles of its pattern
  void step();
  int in_flight() const;  // without pots that rest
  void clear_flying();    // these stay too
  std::vector<HealPot> heal_pots() const;
  void lay_heal_pots(const std::vector<HealPot>&);  // instead of all that is there

  // By launch. What has ended is still here until the next step, so that looks can glide to its end.
  const std::vector<std::unique_ptr<ProjectileBase>>& all() const { return _all; }

 private:
  void launch(const ProjectileBase&);
  void step(ProjectileBase&);
  void fly(ProjectileBase&);
  void burrow(ProjectileBase&);
  bool meet_on_way(ProjectileBase&);
  void meet_by_touch(ProjectileBase&);

  void check_force_beam_entry(ProjectileBase&);
  void trigger_ss_phase_transform(ProjectileBase&);
  void trigger_prism_apex_split(ProjectileBase&);
  void enter_underground_phase(ProjectileBase&, Vec entry);
  void explode(ProjectileBase&, VehicleBase* direct);
  void explode_at_surface(ProjectileBase&);
  void explode_underground_eruption(ProjectileBase&, VehicleBase* direct);
  void end_without_impact(ProjectileBase&, ShotEnd);

  Battlefield _field;
  std::vector<std::unique_ptr<ProjectileBase>> _all;
  int _launched = 0;
};
