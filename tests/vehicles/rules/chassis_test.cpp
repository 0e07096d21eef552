#include "vehicles/rules/chassis.h"

#include <gmock/gmock.h>

#include <bit>

#include "world/rules/map_loader.h"
#include "world/rules/themes.h"

namespace {

std::vector<Island> carved_islands(int craters) {
  const auto resources = resources_of_the_game();
  MapLoader maps(*resources);
  std::vector<Island> islands;
  Random random(5);
  for (const std::string& id : maps.get_available_map_files()) {
    Island& island = islands.emplace_back(design_island(*maps.load_map(id)).shape);
    for (int i = 0; i < craters; ++i)
      island.destroy_area({random.between(60, 2780), random.between(420, 700)}, random.between(20, 80));
  }
  return islands;
}

void mix(uint64_t& hash, Vec place) {
  for (const float value : {place.x, place.y})
    hash = (hash ^ std::bit_cast<uint32_t>(value)) * 0x9e3779b97f4a7c15, hash ^= hash >> 29;
}

TEST(Chassis, drives_over_carved_islands_and_comes_to_rest) {
  uint64_t hash = 0;
  int fell = 0, restless = 0, rock = 0, stuck = 0, hops = 0;
  const bool debug = getenv("DEBUG") != nullptr;
  for (const Island& island : carved_islands(40))
    for (int mobile = 0; mobile < 100; ++mobile) {
      Random random(uint64_t(mobile) + 1);
      const double x = random.between(60, 2780);
      Chassis chassis({x, island.columns().get_surface_y_at(x)});
      chassis.recalculate_slope(island, true);
      const auto step = [&](double drive) {
        const Vec before = chassis.place();
        const bool floor = chassis.is_on_floor();
        const Chassis::Moved moved = chassis.move(island, drive, 400);
        chassis.align_to_terrain(island, drive >= 0);
        if (!island.ground().fits(chassis.place() + Vec(0, -26), 26)) {
          ++rock;
          if (debug)
            printf("rock %f %f from %f %f\n", chassis.place().x, chassis.place().y, before.x, before.y);
        }
        const double rise = before.y - chassis.place().y;
        if (rise > 6 && floor) ++hops;
        return moved;
      };
      for (int leg = 0; leg < 12 && chassis.place().y < 1200; ++leg) {
        const double drive = leg % 2 ? -1 : 1;
        int still = 0;
        for (int tick = 0; tick < 200; ++tick) {
          const Vec before = chassis.place();
          const auto moved = step(drive);
          if ((chassis.place() - before).length() < 0.15) ++still;
          if (debug && moved.is_blocked && tick > 2 && (chassis.place() - before).length() > 0.3 &&
              mobile == 1)
            printf("blocked yet moves %f %f\n", chassis.place().x, chassis.place().y);
        }
        if (still > 150) ++stuck;
        int ticks = 0;
        while (ticks < 600 && chassis.place().y < 1200 && !chassis.at_rest(island)) ++ticks, step(0);
        if (ticks == 600) {
          ++restless;
          if (debug)
            for (int i = 0; i < 6; ++i) {
              printf(
                  "restless %d %f %f floor %d tilt %f\n",
                  mobile,
                  chassis.place().x,
                  chassis.place().y,
                  chassis.is_on_floor(),
                  chassis.tilt());
              step(0);
            }
        }
        mix(hash, chassis.place());
      }
      fell += chassis.place().y >= 1200;
    }
  printf(
      "fell %d restless %d rock %d stuck %d hops %d hash %llu\n",
      fell,
      restless,
      rock,
      stuck,
      hops,
      (unsigned long long)hash);
  EXPECT_EQ(rock, 0);
  EXPECT_EQ(restless, 0);
}

}  // namespace
