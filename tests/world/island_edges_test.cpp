/*
 * Checks how an island's outline is split into strips of rim, underside and scorched edge, and
 * that cutting it in one place leaves the strips and crags elsewhere exactly equal. Tests carve
 * craters or caves and compare the strips from before and after.
 */
#include "world/island_edges.h"

#include <gtest/gtest.h>

#include "world/crags.h"

TEST(IslandEdges, begin_and_end_where_the_edge_changes_and_nowhere_else) {
  const IslandEdges whole = edges_of(Island({}));
  ASSERT_EQ(whole.rims.size(), 1u);
  ASSERT_EQ(whole.undersides.size(), 1u);
  EXPECT_TRUE(whole.scorched.empty());
  // The outline has 284 points; the two where rim and underside meet belong to both strips.
  EXPECT_EQ(whole.rims[0].points.size() + whole.undersides[0].points.size(), 284u + 2);
}

TEST(IslandEdges, far_from_a_crater_nothing_changes) {
  Island island({});
  island.destroy_area({700, 500}, 60);
  const IslandEdges before = edges_of(island);
  ASSERT_EQ(before.rims.size(), 2u);
  EXPECT_EQ(before.scorched.size(), 1u);
  island.destroy_area({2000, 500}, 60);
  const IslandEdges after = edges_of(island);
  ASSERT_EQ(after.rims.size(), 3u);
  const auto has = [](const std::vector<EdgeStrip>& strips, const EdgeStrip& strip) {
    return std::ranges::find(strips, strip) != strips.end();
  };
  EXPECT_TRUE(has(after.scorched, before.scorched[0]));
  // The second crater cuts the right-hand rim in two, so just the left one is found again.
  EXPECT_EQ(has(after.rims, before.rims[0]) + has(after.rims, before.rims[1]), 1);
}

TEST(IslandEdges, a_cave_is_burnt_all_around) {
  Island island({});
  island.destroy_area({700, 700}, 40);
  const IslandEdges edges = edges_of(island);
  ASSERT_EQ(edges.scorched.size(), 1u);
  EXPECT_TRUE(edges.scorched[0].closed);
  EXPECT_EQ(part_within(edges.scorched, {700, 700, 40}).size(), 1u);
  EXPECT_TRUE(part_within(edges.scorched, {900, 700, 40}).empty());
}

// Two caves of radius 40 with centres 90 apart leave 10 px of rock. Every point has its own
// thickness, which goes no higher than BURNT.
TEST(IslandEdges, know_how_thin_the_rock_is) {
  Island island({});
  island.destroy_area({700, 700}, 40);
  island.destroy_area({790, 700}, 40);  // another cave, 10 px from the first
  float thinnest = 99;
  for (const EdgeStrip& strip : edges_of(island).scorched) {
    ASSERT_EQ(strip.rock.size(), strip.points.size());
    thinnest = std::min(thinnest, *std::ranges::min_element(strip.rock));
    EXPECT_EQ(*std::ranges::max_element(strip.rock), BURNT);
  }
  EXPECT_LE(thinnest, 10);
}

// Cutting the underside gives the strips new ends, so crags must be placed by where they are in
// the world and not by counting from a strip's start. Pairs of foot and tip are compared exactly,
// except within 120 px of the cut, twice its radius.
TEST(Crags, stay_as_they_were_when_a_shot_cuts_their_edge) {
  const auto crags = [](const Island& island) {
    std::vector<std::pair<Vec, Vec>> all;
    for (const EdgeStrip& strip : edges_of(island).undersides) {
      const Crags drawn(strip, 13, [](Vec at, Vec) { return 20 * lump_at(at); });
      for (size_t i = 0; i < drawn.feet.size(); ++i) all.emplace_back(drawn.feet[i], drawn.tips[i]);
    }
    return all;
  };
  Island island({});
  const auto before = crags(island);
  island.destroy_area({1400, 680}, 60);
  const auto after = crags(island);
  const auto far = [](const auto& it) { return std::abs(it.first.x - 1400) > 120; };
  // Makes sure that the loop below has something to compare.
  EXPECT_GT(std::ranges::count_if(after, far), 100);
  for (const auto& it : after)
    if (far(it)) EXPECT_TRUE(std::ranges::find(before, it) != before.end()) << it.first.x;
}
