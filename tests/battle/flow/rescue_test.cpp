/*
 * Digs the ground away under guarded mobiles on cratered maps, and measures how many of those
 * rescued are still there some seconds later.
 */
#include "arena.h"

namespace {

struct Witness : Living {
  SeatSet rescued, fallen;  // the latter without a guard
  Witness(const Schedule& schedule, const Match& match) : Living(schedule) {
    listen(match.rules.bungee_guard_rescued, [this](Seat seat) { rescued.add(seat); });
    listen(match.bungee_fall, [this](Seat seat, Vec) { fallen.add(seat); });
  }
};

// The ground nearest to a hole is its rim, from which one soon slides back.
TEST(Rescue, sets_mobiles_down_where_they_can_stay) {
  Random random(5);
  int rescued = 0, stayed = 0;
  // An arena adds at most eight rescues, so this takes at least 125 random maps.
  while (rescued < 1000) {
    Arena arena(MatchRuleMode::SCORE, 4);
    arena.match->wait_for(Seat{0}, true);  // nobody plays
    DestructibleTerrain& terrain = arena.field().terrain;
    for (int crater = 0; crater < 30; ++crater)
      terrain.destroy_area({random.between(100, 2740), random.between(420, 700)}, random.between(40, 90));
    for (VehicleBase& mobile : arena.field().mobiles) {
      // Discs of radius 80 every 50 down to 1100 overlap, which leaves an open shaft under the
      // mobile.
      for (double y = 300; y < 1150; y += 50) terrain.destroy_area({mobile.place().x, y}, 80);
      mobile.activate_bungee_guard();
    }
    const Own<Witness> witness{arena.match->time(), *arena.match};
    arena.until([&] { return witness->rescued == SeatSet::all(); }, 4);
    arena.step(ticks(4));
    rescued += witness->rescued.count();
    // Whoever was rescued and then fell without a guard has slid back into the hole.
    stayed += witness->rescued.without(witness->fallen).count();
  }
  EXPECT_GE(stayed, 0.97 * rescued);
}

}  // namespace
