/*
 * Cuts craters into islands and checks that the rock comes out the same however the list arrives:
 * one by one, as a growing remote list or as a snapshot. Several tests draw a seeded list with
 * craters(), cut it in order with after() and compare outlines exactly with that reference, so
 * even a tiny difference in a coordinate fails. Others look at columns, caves, crumbs, refused
 * craters and crater lists as text, and the last counts the signals of DestructibleTerrain.
 */
#include "world/rules/island.h"

#include <gmock/gmock.h>

#include "world/rules/destructible_terrain.h"

namespace {

std::vector<CraterEntry> craters(int count, int seed) {
  Random random(uint64_t(seed) + 1);
  std::vector<CraterEntry> all;
  while (int(all.size()) < count) {
    if (!all.empty() && random.chance(0.05)) all.push_back(all.back());
    all.emplace_back(random.between(-20, 2860), random.between(300, 1000), random.between(12, 90));
  }
  // A pass that repeats a crater adds two, so 199 can grow to 201 when 200 are wanted.
  all.resize(size_t(count));
  return all;
}

Island after(const std::vector<CraterEntry>& list) {
  Island island({});
  for (const CraterEntry& it : list) island.destroy_area({it.x, it.y}, it.radius);
  return island;
}

// The bar marks where an outline begins, so the same points divided otherwise among outlines give
// another hash. Eight decimals make tiny drifts visible.
std::string trace(const Island& island) {
  std::string bytes;
  for (const Outline& outline : island.active_polygons()) {
    bytes += "|";
    for (const Vec point : outline) bytes += format_text("{:.8f} {:.8f},", point.x, point.y);
  }
  return sha256(bytes).substr(0, 16);
}

TEST(Island, is_the_same_however_the_craters_come) {
  const std::vector<CraterEntry> list = craters(200, 0);
  const Island shooters = after(list);
  Island listeners({}), late({});
  // The prefixes hold 0, 8, 16 and so on up to 200 craters. The last is the whole list just
  // because 200 is a multiple of 8; with another count the tail would be missing.
  for (size_t end = 0; end <= list.size(); end += 8)
    listeners.append_remote_craters_incremental({list.begin(), list.begin() + ptrdiff_t(end)});
  late.apply_craters_snapshot(list);
  EXPECT_EQ(listeners.active_polygons(), shooters.active_polygons());
  EXPECT_EQ(late.active_polygons(), shooters.active_polygons());
  EXPECT_EQ(late.columns().lut_top_y, shooters.columns().lut_top_y);
  EXPECT_EQ(listeners.times_restored(), 0);
  // Changing the random draws, the default shape or the cutting changes this hash, even while the
  // three ways still agree with each other.
  EXPECT_EQ(trace(shooters), "0176c02285c39dfc");  // on every phone, and in every build
}

// Or the game would freeze for a moment at each result that differs from what the phone has computed.
TEST(Island, cuts_anew_only_what_differs_from_the_last_list) {
  std::vector<CraterEntry> list = craters(400, 1);
  Island island({});
  const auto cost_of_list = [&] {
    const std::clock_t begin = std::clock();
    island.apply_craters_snapshot(list);
    return std::clock() - begin;
  };
  const std::clock_t all = cost_of_list();
  // The island has cut at 900 what the list puts at 910, so the first 400 craters agree and just
  // the last differs.
  island.destroy_area({900, 500}, 40);
  list.emplace_back(910, 500, 40);
  EXPECT_LT(4 * cost_of_list(), all);
  EXPECT_EQ(island.active_polygons(), after(list).active_polygons());
  list[7].x += 1;
  cost_of_list();
  EXPECT_EQ(island.active_polygons(), after(list).active_polygons());
}

TEST(Island, has_columns_that_agree_with_its_outlines) {
  for (int seed = 1; seed <= 6; ++seed) {
    const Island island = after(craters(100, seed));
    for (int column = 0; column < ColumnTable::LUT_COLUMN_COUNT; ++column)
      for (double y = 310.25; y < 1050; y += 3) {
        const auto solid = [&](double y) {
          return island.ground().solid({ColumnTable::sample_x(column), y});
        };
        // Where the answers 0.3 above and below differ, an outline passes close by, and the
        // columns may be off by a fraction of a pixel there.
        if (solid(y - 0.3) != solid(y + 0.3) || solid(y) != solid(y + 0.3)) continue;  // an edge
        const auto spans = island.columns().spans(column);
        const bool rock =
            std::ranges::any_of(spans, [&](auto span) { return y >= span.top && y <= span.bottom; });
        ASSERT_EQ(rock, solid(y)) << seed << ": " << ColumnTable::sample_x(column) << ", " << y;
      }
  }
}

TEST(Island, never_fills_a_hole_again) {
  for (int seed = 1; seed <= 20; ++seed) {
    const std::vector<CraterEntry> list = craters(120, seed);
    const Island island = after(list);
    for (const CraterEntry& it : list)
      for (int i = 0; i < 8; ++i) {
        // At 80 % of the radius, 40 from the middle for a radius of 50, the points keep clear of
        // the rim, whose sides are straight between the outline's points.
        const Vec place = Vec(it.x, it.y) + at_angle(i * PI / 4, it.radius * 0.8);
        EXPECT_FALSE(island.ground().solid(place)) << seed << ": " << place.x << ", " << place.y;
      }
  }
}

TEST(Island, keeps_caves_and_cuts_them_into_each_other) {
  Island island({});
  island.destroy_area({700, 650}, 40);
  island.destroy_area({760, 650}, 40);
  ASSERT_EQ(island.active_polygons().size(), 2u);
  // A hole is wound the other way round from the island, so one area is negative and the product
  // too.
  EXPECT_LT(area(island.active_polygons()[0]) * area(island.active_polygons()[1]), 0);
  // At 730 both circles reach about 26 up and down from 650, so the joined cave runs from about
  // 624 to 676, with one span above it and one below.
  EXPECT_EQ(island.columns().lut_span_pairs[size_t(ColumnTable::nearest_column(730))], 2);
  EXPECT_FALSE(island.columns().is_point_solid({730, 650}));
  EXPECT_TRUE(island.columns().is_point_solid({730, 720}));
}

TEST(Island, breaks_in_two_and_loses_its_crumbs) {
  Island island({});
  for (double y = 440; y < 960; y += 50) island.destroy_area({1000, y}, 60);
  ASSERT_EQ(island.active_polygons().size(), 2u);
  EXPECT_FALSE(island.columns().has_true_support_below_tank(1000, 450));
  EXPECT_EQ(island.columns().find_safe_respawn_ground_y(1000), -1);

  Island crumb({});  // a square of 20 pixels or so is left between four craters
  // The middle at (1050, 650) is about 70.7 from each centre, beyond the radius of 60, while
  // neighbouring craters overlap and so cut the piece off.
  for (const Vec at : {Vec(1000, 600), Vec(1100, 600), Vec(1000, 700), Vec(1100, 700)})
    crumb.destroy_area(at, 60);
  EXPECT_FALSE(crumb.ground().solid({1050, 650}));
  ASSERT_EQ(crumb.crumbs().size(), 1u);  // to be seen falling
  EXPECT_NEAR(around(crumb.crumbs()[0]).centre().x, 1050, 10);
  // The list holds what the latest crater broke off, so a cut elsewhere empties it.
  crumb.destroy_area({2000, 500}, 40);
  EXPECT_TRUE(crumb.crumbs().empty());
}

TEST(Island, counts_craters_that_change_nothing) {
  Island island({});
  island.destroy_area({1000, 500}, 60);
  const auto rock = island.active_polygons();
  const int revision = island.columns().revision;
  EXPECT_TRUE(island.destroy_area({1000.2, 500}, 60));  // the orbital strike on a shot's own crater
  EXPECT_TRUE(island.destroy_area({1400, 100}, 60));    // in the sky
  EXPECT_EQ(island.active_polygons(), rock);
  EXPECT_EQ(island.columns().revision, revision + 2);
  EXPECT_EQ(island.carved_craters_history().size(), 3u);

  // A refused crater returns false and doesn't raise the revision: a radius of 0 or one too large,
  // NaN, or a place far outside.
  for (const auto& [at, radius] :
       {std::pair(Vec(1000, 500), 0.0),
        {Vec(1000, 500), NAN},
        {Vec(NAN, 5), 60.0},
        {Vec(1e17, 500), 60.0},
        {Vec(1000, 500), 401.0}})
    EXPECT_FALSE(island.destroy_area(at, radius));
  EXPECT_EQ(island.columns().revision, revision + 2);
}

TEST(Island, follows_another_players_list) {
  const std::vector<CraterEntry> mine = craters(6, 3);
  struct Row {
    const char* what;
    std::function<void(std::vector<CraterEntry>&)> change;
    bool changes;
    int restored;
  };
  // A shift of 0.3 passes as the same crater and one of 0.6 doesn't. A longer list is cut further
  // from where the island stands, while a shorter or different one sets it back once.
  const Row ROWS[] = {
      {"the same", [](auto&) {}, false, 0},
      {"nearly the same", [](auto& list) { list[2].x += 0.3; }, false, 0},
      {"longer", [](auto& list) { list.push_back({900, 500, 40}); }, true, 0},
      {"shorter", [](auto& list) { list.pop_back(); }, true, 1},
      {"empty", [](auto& list) { list.clear(); }, true, 1},
      {"another", [](auto& list) { list[2].x += 0.6; }, true, 1},
  };
  for (const Row& row : ROWS) {
    Island island = after(mine);
    std::vector<CraterEntry> theirs = mine;
    row.change(theirs);
    EXPECT_EQ(island.append_remote_craters_incremental(theirs), row.changes) << row.what;
    EXPECT_EQ(island.times_restored(), row.restored) << row.what;
    EXPECT_EQ(island.carved_craters_history().size(), theirs.size()) << row.what;
    // After a shift of 0.3 the island keeps its own crater, so its outlines needn't equal those
    // cut from the other list.
    if (row.changes) EXPECT_EQ(island.active_polygons(), after(theirs).active_polygons()) << row.what;
  }
}

TEST(CraterEntry, is_read_in_all_its_forms) {
  // Bad entries are dropped one by one without spoiling the list, and coordinates are rounded to
  // hundredths: 200.006 becomes 200.01.
  const auto list = read_craters(
      *Record::read(R"([
      [100.004, 200.006, 30], {"x": 1, "y": 2, "r": 3}, {"pos": [4, 5], "radius": 6},
      {"pos": {"x": 7, "y": 8}, "radius": 9},
      [1, 2], [1, "2", 3], [1, 2, 0], [1, 2, 401], [10001, 2, 3], [1e300, 0, 5], 7, null])"),
      nullptr);
  ASSERT_TRUE(list);
  EXPECT_THAT(
      *list,
      testing::ElementsAre(
          CraterEntry(100, 200.01, 30), CraterEntry(1, 2, 3), CraterEntry(4, 5, 6), CraterEntry(7, 8, 9)));
  const std::string sent = Record().set("craters", written(*list)).written();
  EXPECT_EQ(read_craters(*Record::read(sent), "craters"), *list);

  EXPECT_EQ(read_craters(*Record::read(R"({"craters": []})"), "craters")->size(), 0u);
  for (const char* other : {"{}", R"({"craters": null})", R"({"craters": {"0": [1, 2, 3]}})"})
    EXPECT_FALSE(read_craters(*Record::read(other), "craters")) << other;

  std::string many = "[[1,2,3]";
  for (int i = 0; i < 10000; ++i) many += ",[1,2,3]";
  EXPECT_FALSE(read_craters(*Record::read(many + "]"), nullptr));
}

struct Listener : Living {
  int told = 0;
  Listener(Schedule& schedule, DestructibleTerrain& terrain) : Living(schedule) {
    listen(terrain.terrain_modified, [this] { ++told; });
  }

 private:
  void is_kept_in_an_Own_or_a_Maybe() override {}
};

TEST(DestructibleTerrain, tells_once_a_step_that_there_were_craters) {
  Schedule schedule;
  DestructibleTerrain terrain{MapData()};
  const Own<Listener> listener{schedule, terrain};
  terrain.end_step();
  EXPECT_EQ(listener->told, 0);
  terrain.destroy_area({1000, 500}, 40);
  terrain.destroy_area({1000, 60}, 40);
  EXPECT_EQ(listener->told, 0);
  terrain.end_step();
  terrain.end_step();
  EXPECT_EQ(listener->told, 1);
  // Its own list changes nothing, so no signal follows; the empty snapshot below takes craters
  // away and does tell.
  terrain.append_remote_craters_incremental(terrain.export_craters_snapshot());
  terrain.end_step();
  EXPECT_EQ(listener->told, 1);
  terrain.apply_craters_snapshot({});
  terrain.end_step();
  EXPECT_EQ(listener->told, 2);
}

}  // namespace
