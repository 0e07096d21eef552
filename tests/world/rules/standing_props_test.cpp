/*
 * Checks where props stand and when they fall. Each starts on the surface at its x; after craters,
 * settle() compares them with the island and returns those that have lost their ground, which
 * fallen() turns into indices.
 */
#include "world/rules/standing_props.h"

#include <gmock/gmock.h>

namespace {

const std::vector<std::string> FOREST = {"prop_totem", "prop_bridge"}, OTHER = {"prop_b01_saturn_antenna"};

std::vector<int> fallen(StandingProps& props, const Island& island) {
  std::vector<int> all;
  for (const StandingProps::Prop& it : props.settle(island)) all.push_back(it.index);
  return all;
}

TEST(StandingProps, stand_on_the_ground_in_the_layout_of_their_biome) {
  const Island island({});
  const StandingProps forest(FOREST, island), other(OTHER, island), none({}, island);
  EXPECT_EQ(forest.all().size(), 7u);
  EXPECT_EQ(other.all().size(), 4u);
  EXPECT_TRUE(none.all().empty());
  for (const StandingProps::Prop& it : forest.all()) {
    EXPECT_EQ(it.base_y, island.columns().get_surface_y_at(it.x));
    EXPECT_LE(std::abs(it.tilt), it.is_bridge ? 0 : 0.2444);
  }
}

TEST(StandingProps, fall_with_their_ground_and_stand_again_after_a_replay) {
  Island island({});
  StandingProps props(FOREST, island);
  const double bridge_y = props.all()[3].base_y;
  island.destroy_area({310, island.columns().get_surface_y_at(310)}, 40);
  EXPECT_THAT(fallen(props, island), testing::ElementsAre(1));
  island.destroy_area({ARENA_CENTER_X + 140, bridge_y}, 60);  // the middle of the bridge still has its ground
  EXPECT_THAT(fallen(props, island), testing::ElementsAre(3));
  // A fallen prop is reported once, so a second call without new craters gives nothing.
  EXPECT_THAT(fallen(props, island), testing::IsEmpty());
  island.apply_craters_snapshot({});
  EXPECT_THAT(fallen(props, island), testing::IsEmpty());
  EXPECT_EQ(props.all().size(), 7u);
  // The replay sets the props up again on ground that already has this crater, so the bridge is
  // missing from the start.
  island.apply_craters_snapshot({{ARENA_CENTER_X + 140, bridge_y, 60}});
  props.settle(island);
  EXPECT_EQ(props.all().size(), 6u);  // the bridge would hang in the air
}

}  // namespace
