/*
 * Drives, pushes and drops a chassis on islands full of craters and checks that it stays out of
 * the rock, doesn't hop or tremble, and comes to rest or falls into the abyss. In a tick, move()
 * comes first and align_to_terrain() then leans it; recalculate_slope() leans it at once and sets
 * it down if the ground is not far below. Blasts alter the island, so heights have to be taken at
 * the right moment. Random places come from fixed seeds, which makes failures repeatable.
 */
#include "vehicles/rules/chassis.h"

#include <gtest/gtest.h>

#include <bit>

#include "../../golden.h"
#include "world/rules/map_loader.h"
#include "world/rules/themes.h"

namespace {

constexpr double GRAVITY = 400;

Vec on_ground(const Island& island, double x) {
  return {x, island.columns().get_surface_y_at(x)};
}
bool is_free(const Island& island, const Chassis& chassis) {
  // The place is where it touches the ground; its body is a circle whose centre lies RADIUS above,
  // and y grows downwards.
  return island.ground().fits(chassis.place() + Vec(0, -Chassis::RADIUS), Chassis::RADIUS);
}
// How many ticks it takes until it's at rest.
int settle(const Island& island, Chassis& chassis, double gravity = GRAVITY) {
  for (int tick = 0; tick < 400; ++tick) {
    // Falling below the island ends the wait just as rest does, so callers that care must look at
    // y.
    if (chassis.at_rest(island) || chassis.place().y > MAP_ISLAND_BOTTOM_Y) return tick;
    chassis.move(island, 0, gravity);
    chassis.align_to_terrain(island, true);
    EXPECT_TRUE(is_free(island, chassis)) << chassis.place().x << ", " << chassis.place().y;
  }
  ADD_FAILURE() << "never rests at " << chassis.place().x << ", " << chassis.place().y;
  return 400;
}

// To and fro over the ten maps, each with forty craters and eight shafts right through.
TEST(Chassis, drives_over_battered_islands_without_sinking_in_hopping_or_trembling_and_comes_to_rest) {
  const auto resources = resources_of_the_game();
  MapLoader maps(*resources);
  Random places(5);
  uint64_t hash = 0;
  for (const std::string& id : maps.get_available_map_files()) {
    Island island(design_island(*maps.load_map(id)).shape);
    for (int crater = 0; crater < 40; ++crater)
      island.destroy_area({places.between(60, 2780), places.between(420, 700)}, places.between(20, 80));
    for (int shaft = 0; shaft < 8; ++shaft) {
      const double x = places.between(60, 2780), radius = places.between(10, 35);
      // Blasts one radius apart overlap, which leaves a shaft open from y 420 down to the bottom.
      for (double y = 420; y < MAP_ISLAND_BOTTOM_Y; y += radius) island.destroy_area({x, y}, radius);
    }
    for (int mobile = 0; mobile < 100; ++mobile) {
      Chassis chassis(on_ground(island, places.between(60, 2780)));
      chassis.recalculate_slope(island, true);
      for (const double drive : {1.0, -1.0, 0.4, -1.0}) {
        int turns = 0;
        double last = 0;
        for (int tick = 0; tick < 150 && chassis.place().y < MAP_ISLAND_BOTTOM_Y; ++tick) {
          const Vec before = chassis.place();
          // Taken before the move: the checks on going backwards and hopping apply to ticks that
          // began on the floor, not to falls.
          const bool was_on_floor = chassis.is_on_floor();
          chassis.move(island, drive, GRAVITY);
          chassis.align_to_terrain(island, drive > 0);
          ASSERT_TRUE(is_free(island, chassis)) << id << ": " << before.x << ", " << before.y;
          const double across = chassis.place().x - before.x;
          if (was_on_floor) {
            ASSERT_GT(across * drive, -0.05) << id << ": " << before.x << ", " << before.y;
            ASSERT_LT(before.y - chassis.place().y, 6) << id << ": hops at " << before.x << ", " << before.y;
          }
          // Counts reversals. Ticks without sideways movement don't touch `last`, so left, still,
          // right is one reversal and not none.
          turns += across * last < 0;
          if (across != 0) last = across;
        }
        ASSERT_LT(turns, 20) << id << ": " << chassis.place().x << ", " << chassis.place().y;
        settle(island, chassis);
        if (chassis.place().y < MAP_ISLAND_BOTTOM_Y) {
          Chassis elsewhere(chassis.place());  // on another phone, which was told where it stands
          // `elsewhere` knows the place and nothing of the way there, so a resting place must not
          // depend on speed or tilt from before.
          settle(island, elsewhere);
          ASSERT_LT((elsewhere.place() - chassis.place()).length(), 1) << id;
        }
        // Mixes the exact bits of where it stopped, in order, so a change in the last digit of one
        // float gives another hash.
        for (const float value : {chassis.place().x, chassis.place().y, float(chassis.tilt())})
          hash = (hash ^ std::bit_cast<uint32_t>(value)) * 0x9e3779b97f4a7c15, hash ^= hash >> 29;
      }
    }
  }
  EXPECT_EQ(hash, 10181585317310673951u) << IF_IT_WAS_MEANT;
}

// Craters under and beside it, blasts that push it, and ground that comes back when a peer's list has fewer
// craters.
TEST(Chassis, stays_out_of_rock_whatever_happens_to_the_ground) {
  for (uint64_t seed = 0; seed < 8; ++seed) {
    Random random(seed);
    Island island({});
    std::vector<Chassis> all;
    for (int i = 0; i < 16; ++i) all.emplace_back(on_ground(island, random.between(60, 2780)));
    for (int round = 0; round < 60; ++round) {
      const Vec near = all[size_t(random.pick(16))].place();
      island.destroy_area(
          near + Vec(random.between(-60, 60), random.between(-50, 60)), random.between(12, 90));
      if (random.chance(0.05)) {
        const auto& craters = island.carved_craters_history();
        // Keeps the first half of the craters, so rock comes back where a chassis may be standing.
        // The list passed is a copy, made before the history changes.
        island.apply_craters_snapshot({craters.begin(), craters.begin() + ptrdiff_t(craters.size() / 2)});
      }
      for (Chassis& chassis : all) {
        // About half of them are set down by recalculate_slope(), the others have to fall by
        // themselves in settle().
        if (random.chance(0.5)) chassis.recalculate_slope(island, true);
        settle(island, chassis);
        const Vec before = chassis.place();
        chassis.push(island, random.between(-38, 38));
        ASSERT_TRUE(is_free(island, chassis)) << "seed " << seed << ", round " << round;
        ASSERT_LT((chassis.place() - before).length(), 90) << "thrown up a cliff";
        for (int tick = 0; tick < 20; ++tick) chassis.move(island, random.between(-1, 1), GRAVITY);
        if (chassis.place().y > MAP_ISLAND_BOTTOM_Y) chassis.put({random.between(60, 2780), 100});
      }
    }
  }
}

TEST(Chassis, is_set_down_at_once_or_falls) {
  const double x = 1000;
  // Without gravity or with gravity upwards it must still come down and end at the same depths.
  for (const double gravity : {400.0, 0.0, -100.0}) {
    Island island({});
    Chassis chassis(on_ground(island, x));
    settle(island, chassis);
    const Vec ground = chassis.place();

    island.destroy_area(ground, 50);
    EXPECT_FALSE(chassis.at_rest(island));
    chassis.recalculate_slope(island, true);
    // The blast's centre was at its feet, so the floor is now 50 lower, near enough to be set down
    // at once.
    EXPECT_NEAR(chassis.place().y, ground.y + 50, 4);

    // Four more blasts take the floor to 250, which is 200 below it. That is too far to be set
    // down, so its place stays and it falls over many ticks.
    for (int depth = 50; depth <= 200; depth += 50) island.destroy_area(ground + Vec(0, depth), 50);
    const double before = chassis.place().y;
    chassis.recalculate_slope(island, true);
    EXPECT_EQ(chassis.place().y, before);
    EXPECT_GT(settle(island, chassis, gravity), 10);
    EXPECT_NEAR(chassis.place().y, ground.y + 250, 4);

    island.destroy_area(ground + Vec(0, 250), 50);  // as Thor does, after which no mobile is set down
    settle(island, chassis, gravity);
    EXPECT_NEAR(chassis.place().y, ground.y + 300, 4);

    for (int depth = 300; depth <= 600; depth += 50) island.destroy_area(ground + Vec(0, depth), 50);
    settle(island, chassis, gravity);
    EXPECT_GT(chassis.place().y, MAP_ISLAND_BOTTOM_Y);
  }
}

TEST(Chassis, stands_on_slopes_and_slides_down_steep_ones) {
  Island island({});
  const Vec ground = on_ground(island, 1400);
  island.destroy_area(ground, 90);
  for (const double aside : {-55, -20, 20, 55}) {
    Chassis chassis(ground + Vec(aside, 0));
    settle(island, chassis);
    // A circle of RADIUS that rolls in one of 90 has its centre 90 - RADIUS from the crater's; the
    // sideways part divided by that is the sine of the slope.
    const double slope = std::asin(std::abs(chassis.place().x - 1400) / (90 - Chassis::RADIUS)) * 180 / PI;
    EXPECT_LT(slope, 33) << aside;
    // Starting 20 aside it stays where it lands. From 55 it slides until the slope is below 33
    // degrees, but not to the bottom.
    if (std::abs(aside) < 30)
      EXPECT_NEAR(chassis.place().x, 1400 + aside, 1);
    else
      EXPECT_GT(slope, 10) << aside;  // not down to the bottom
  }
}

// The widest is what the largest special shot of the best digger leaves.
TEST(Chassis, drives_out_of_any_single_crater) {
  for (const double radius : {40.0, 60.0, 78.0, 96.0, 120.0, 145.0})
    for (const double side : {1.0, -1.0}) {
      Island island({});
      const Vec ground = on_ground(island, 1400);
      island.destroy_area(ground, radius);
      Chassis chassis(ground + Vec(0, radius - 1));
      settle(island, chassis);
      for (int tick = 0; tick < 200; ++tick) chassis.move(island, side, GRAVITY);
      EXPECT_GT((chassis.place().x - 1400) * side, radius + 26) << radius << ", " << side;
    }
}

// Right through the island, with the abyss below.
TEST(Chassis, drives_over_gaps_that_it_cannot_fall_through) {
  for (const double width : {10, 24, 36, 44, 60})
    for (const double side : {1.0, -1.0}) {
      Island island({});
      // The height comes from an untouched island, since the surface of `island` sinks as the
      // shaft is dug.
      for (int depth = -20; depth < 600; depth += 5)
        island.destroy_area(on_ground(Island({}), 1400) + Vec(0, depth), width / 2);
      Chassis chassis(on_ground(island, 1400 - 60 * side));
      settle(island, chassis);
      for (int tick = 0; tick < 150; ++tick) {
        const double before = chassis.place().x;
        chassis.move(island, side, GRAVITY);
        // A gap narrower than the body must not rock it back even for one tick; a wider one
        // swallows it.
        if (width < 2 * Chassis::RADIUS) ASSERT_GE((chassis.place().x - before) * side, 0) << width;
      }
      if (width < 2 * Chassis::RADIUS)
        EXPECT_GT((chassis.place().x - 1400) * side, 60) << width;
      else
        EXPECT_GT(chassis.place().y, MAP_ISLAND_BOTTOM_Y) << width;
    }
}

// On a slope that leads out of it, too.
TEST(Chassis, stands_still_against_the_arenas_edge) {
  for (const double side : {1.0, -1.0})
    for (const bool is_steep : {false, true}) {
      Island island({});
      const double edge = side > 0 ? PLAYABLE_ARENA_MAX_X : PLAYABLE_ARENA_MIN_X;
      // The crater's centre lies 40 beyond the edge and its radius is 70, so the edge is on a
      // slope leading down and out.
      if (is_steep) island.destroy_area(on_ground(island, edge + 40 * side), 70);
      Chassis chassis(on_ground(island, edge - 60 * side));
      settle(island, chassis);
      for (int tick = 0; tick < 100; ++tick) chassis.move(island, side, GRAVITY);
      const Vec place = chassis.place();
      EXPECT_NEAR(place.x, edge, 0.1);
      for (int tick = 0; tick < 20; ++tick) {
        chassis.move(island, side, GRAVITY);
        EXPECT_LT((chassis.place() - place).length(), 0.1) << is_steep;
      }
    }
}

TEST(Chassis, leans_with_the_ground) {
  Island island({});
  const Vec ground = on_ground(island, 1400);
  island.destroy_area(ground, 90);
  Chassis chassis(ground + Vec(-25, 0));
  chassis.recalculate_slope(island, true);
  const double at_once = chassis.tilt();
  EXPECT_NEAR(at_once * 180 / PI, 20, 8);
  chassis.put(ground + Vec(-25, 0));
  settle(island, chassis);
  // Leaning tick by tick ends where recalculate_slope() went at once, to within 0.05 rad, about 3
  // degrees.
  EXPECT_NEAR(chassis.tilt(), at_once, 0.05);
}

}  // namespace
