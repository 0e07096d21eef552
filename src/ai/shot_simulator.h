#pragma once

#include "ai/weapon_profile.h"
#include "ballistics/hit_circles.h"

// The battlefield as the flights in a bot's head need it, made once a thought from the view's own copy.
struct BotSimEnvironment {
  explicit BotSimEnvironment(const BotView&);

  struct Nearness {
    double self, allies;
  };
  Nearness measure(Vec impact) const;

  // At least as high as all ground between them.
  double highest_ground_between(double left, double right) const;

  static constexpr int BAND_COLUMNS = 8, BANDS = 105;
  const BotView& view;
  const Vec own_place;
  std::vector<Vec> allies, enemy_bodies;  // places, and centres
  double highest_ground = MAP_ISLAND_BOTTOM_Y;
  std::array<double, BANDS> band_tops;
};

struct ShotSimResult {
  Vec hit_pos;                                          // or where it was lost
  bool hit_terrain = false, hit_target_direct = false;  // the former by another enemy's body, too
  bool out_of_bounds = false;                           // lost, or it hits the bot itself
  bool safe_self = false, safe_allies = false;
  bool passed_force_beam = false;
  double dist_to_target = 1e9;                        // to be kept small; a miss costs extra
  double min_self_dist = 9999, min_ally_dist = 9999;  // from its impacts
  int ticks = 0;

  bool is_safe() const { return safe_self && safe_allies; }
};

struct SimulatedShot {
  double real_angle = -45, force = 420;
  Vec target;
  SafeRadii safe;
  int bounces = 0;
  bool flies_past_target = false;  // as if nobody stood there
  int stride = 1;                  // ticks between looks around. The way itself is always exact
};

// Flies a weapon in a bot's head, by the rule of the real shots. It allocates nothing: one plan asks for
// hundreds of flights. Three things differ on purpose, because the bots' strength rests on them: the target
// is smaller, a muzzle in a wall stays there, and allies' bodies stop nothing.
class ShotSimulator {
 public:
  static constexpr Vec BODY = DIRECT_HIT_OFFSET;
  static constexpr double BODY_RADIUS = DIRECT_HIT_RADIUS;
  // In dist_to_target: the part that counts of a direct hit's distance, what a miss costs extra, and a hit on
  // the bot itself.
  static constexpr double DIRECT_HIT = 0.45, MISS = 240, SELF_HIT = std::numeric_limits<double>::infinity();

  ShotSimulator(const BotSimEnvironment&, const WeaponBallisticProfile&);

  ShotSimResult fly(const SimulatedShot&) const;

  // Whose body stops a heal pot; nobody's if the ground does.
  std::optional<Seat> whom_it_meets(double real_angle, double force) const;

  const BotSimEnvironment& environment() const { return _environment; }
  const WeaponBallisticProfile& profile() const { return _profile; }
  SafeRadii safe_radii() const { return _safe; }
  const BotView::Mobile& bot() const { return _bot; }
  Launch launch(double real_angle, double force) const;

 private:
  ShotSimResult burrow(const SimulatedShot&) const;
  ShotSimResult explode_below(const SimulatedShot&, Vec at, double dist_to_target, size_t points) const;

  const BotSimEnvironment& _environment;
  const WeaponBallisticProfile _profile;
  const BotView::Mobile& _bot;
  const SafeRadii _safe;
  const Vec _muzzle;
};
