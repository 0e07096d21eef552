/*
 * Plays random volleys on random islands and folds what is left of each into one number. A melee
 * is driven by a single seeded generator, so the order of its draws decides everything that
 * follows. Each volley drives a mobile, fires, steps until shots and mobiles rest, and then hashes
 * the mobiles and the terrain. The final number must match a stored one, so a change in behaviour
 * or in floating-point results shows up as a different hash.
 */
#include <gtest/gtest.h>

#include "../../golden.h"
#include "ballistics/muzzle.h"
#include "shooting_range.h"

// Eight mobiles drive and fire at random, with everything that they have and in any weather, over an island
// that they carve to pieces. It must all end, and the same way in each build and on every phone.
namespace {

class Melee {
 public:
  // Landing a mobile draws from the generator, so even the starting places depend on the seed.
  explicit Melee(uint64_t seed) : _random(seed) {
    for (const Seat seat : ALL_SEATS) {
      const MobileId mobile = MobileId::all()[size_t(_random.pick(MobileId::COUNT))];
      land(_mobiles.add({.seat = seat, .team = team_of(seat), .mobile = mobile}));
    }
  }

  // False if a shot doesn't end, or not just once, or if a mobile finds no rest, or finds it in rock.
  bool fire() {
    _weather.set_phase(_random.pick(WEATHER_PHASES));
    const bool wild = _random.chance(0.05);
    _gravity = wild ? _random.between(-100, 100) : 400;
    VehicleBase& shooter = *_mobiles[Seat(_random.pick(SEATS))];
    drive(shooter, _random.chance(0.5) ? 1 : -1);
    // These draws are made in separate declarators, which run in the order written. As arguments
    // of one function call their order would be up to the compiler, and the hash could differ
    // between builds.
    const double angle = _random.between(-180, 45), force = _random.between(MIN_SHOOT_FORCE, MAX_SHOOT_FORCE);
    const double wind = wild ? 900 : 90, wind_x = _random.between(-wind, wind),
                 wind_y = _random.between(-wind, wind);
    _shots.spawn_single_projectile(
        {.shooter = shooter.seat(),
         .mobile = shooter.mobile(),
         .weapon = WeaponType(1 + _random.pick(3)),
         .item = any_item(),
         .muzzle = muzzle(shooter.place(), shooter.chassis().tilt()),
         .angle = angle,
         .force = force,
         .wind = {wind_x, wind_y},
         .gravity = _gravity,
         .seed = 1 + _random.pick(1 << 30)});
    for (int tick = 0; !rests(); ++tick) {
      // A volley that hasn't come to rest after 60 seconds of game time counts as stuck.
      if (tick == ticks(60)) return false;
      step();
    }
    note();
    const bool each_once = _told->ends.size() == _told->launched.size();
    // Cleared for the next volley, so that the two counts compared above are of one volley only.
    _told->launched.clear(), _told->ends.clear();
    return each_once && !is_anybody_in_rock();
  }

  uint64_t hash() const { return _hash; }

 private:
  void drive(VehicleBase& mobile, double side) {
    mobile.reset_turn_fuel();
    for (int tick = 0; tick < 40; ++tick) {
      mobile.move_vehicle(_terrain.island(), side, 400);
      step();
    }
  }
  std::optional<BattleItemId> any_item() {
    static constexpr BattleItemId ITEMS[] = {"dual_plus", "teleport"};
    const int which = _random.pick(12);
    // Two of twelve draws give an item, so about one volley in six carries one.
    return which < 2 ? std::optional(ITEMS[which]) : std::nullopt;
  }
  bool rests() const {
    return _shots.in_flight() == 0 && std::ranges::all_of(_mobiles, [&](const VehicleBase& it) {
             return it.at_rest(_terrain.island());
           });
  }
  bool is_anybody_in_rock() const {
    return std::ranges::any_of(_mobiles, [&](const VehicleBase& it) {
      // The body's centre is one radius above its place. The 0.1 px less lets a mobile touch the
      // ground it stands on.
      return !_terrain.ground().fits(it.place() + Vec(0, -Chassis::RADIUS), Chassis::RADIUS - 0.1);
    });
  }
  void step() {
    for (VehicleBase& mobile : _mobiles) mobile.step(_terrain.island(), 400);
    _shots.step();
    // The dead and those that fell below the island come back after the shots have moved, so
    // within a tick the shots still meet them dead.
    for (VehicleBase& mobile : _mobiles)
      if (!mobile.is_alive() || mobile.place().y > MAP_ISLAND_BOTTOM_Y + 60) {
        mobile.revive_for_score_respawn();
        land(mobile);
      }
    _terrain.end_step();
  }
  void land(VehicleBase& mobile) {
    for (int tries = 0; tries < 1000; ++tries) {
      // A y that isn't positive means that no ground is left at this x, and another is drawn.
      const double x = _random.between(100, 2740), y = _terrain.columns().find_safe_respawn_ground_y(x);
      if (y > 0) return mobile.drop_from_sky({x, y});
    }
    FAIL() << "no ground is left";
  }
  void note() {
    // Takes the exact bits of each value, so a difference in the last digit already changes the
    // hash.
    const auto add = [&](double value) { _hash = (_hash ^ std::bit_cast<uint64_t>(value)) * 0x100000001b3; };
    for (const VehicleBase& it : _mobiles)
      for (const double value :
           {double(it.place().x),
            double(it.place().y),
            it.chassis().tilt(),
            it.hull().health(),
            it.hull().shield_hp(),
            double(it.delay()),
            double(it.life())})
        add(value);
    for (const Outline& outline : _terrain.island().active_polygons()) add(area(outline));
  }

  Random _random;
  DestructibleTerrain _terrain{MapData()};
  SatelliteSystem _weather;
  OrbitalCannon _cannon;
  Mobiles _mobiles;
  // Built from the four members above, which must therefore stay declared before it; the witness
  // in turn listens to these shots.
  Projectiles _shots{{_terrain, _weather, _cannon, _mobiles}};
  Schedule _schedule;
  Own<Witness> _told{_schedule, _shots};
  double _gravity = 400;
  uint64_t _hash = 0;
};

TEST(Volleys, all_end_and_end_alike_everywhere) {
  uint64_t hash = 0;
  for (uint64_t island = 1; island <= 50; ++island) {
    Melee melee(island);
    for (int volley = 0; volley < 200; ++volley) ASSERT_TRUE(melee.fire()) << island << " " << volley;
    // Multiplying first makes the order of the islands count.
    hash = hash * 31 + melee.hash();
  }
  EXPECT_EQ(hash, 9958700891593741663u) << IF_IT_WAS_MEANT;
}

}  // namespace
