/*
 * Checks where the players' places come from and how mobiles are put on them. Places are x
 * positions in seat order, the first half for one team and the second half for the other, so that
 * order has to be read before a list is sorted. choose_places takes the list of a setup if it can
 * be used and otherwise gives what the seeded search finds; spawn_mobiles then makes mobiles with
 * seats, teams and directions. The ground is the fallback map, except in the test that visits the
 * game's own islands.
 */
#include "battle/setup/rules/spawning.h"

#include <gmock/gmock.h>

#include "ballistics/ground_queries.h"
#include "battle/setup/rules/battle_map.h"
#include "world/rules/spawn_list.h"

namespace {

// Teams are mixed if the stretches they occupy overlap. 400 and 1700 against 2400 and 800 pass,
// for 1700 > 800 and 2400 > 400; 200 and 900 against 1600 and 2300 fail at 900 > 1600. Two single
// places cannot overlap, so a duel passes without that.
bool are_mixed(const std::vector<double>& places) {
  const size_t half = places.size() / 2;
  const auto [a_left, a_right] = std::ranges::minmax(std::span(places).first(half));
  const auto [b_left, b_right] = std::ranges::minmax(std::span(places).subspan(half));
  return places.size() == 2 || (a_right > b_left && b_right > a_left);
}

TEST(SpawnPlaces, lie_apart_with_the_teams_mixed) {
  const DestructibleTerrain terrain(create_fallback_map());
  for (const int count : {2, 4, 6, 8}) {
    int left_first = 0;
    for (int64_t seed = 1; seed <= 300; ++seed)
      for (const bool searched : {false, true}) {
        const auto make = [&] {
          return searched ? Spawning::generate_random_mixed_spawn_positions(count, seed, terrain.columns())
                          : generate_spawn_x_list(count, seed);
        };
        std::vector<double> places = make();
        EXPECT_EQ(places, make());
        ASSERT_EQ(places.size(), size_t(count));
        EXPECT_TRUE(are_mixed(places));
        // Must be read before sorting, which would make it true for every list. 300 seeds in two
        // ways give 600 lists, so an even chance means about 300.
        left_first += places[0] < places[1];
        std::ranges::sort(places);
        EXPECT_GE(places.front(), 140);
        EXPECT_LE(places.back(), 2700);
        // Eight places need at least 7 × 295 = 2065 units, which fit into the 2560 between 140 and
        // 2700.
        for (size_t i = 1; i < places.size(); ++i)
          EXPECT_GE(places[i] - places[i - 1], count == 2 ? 580 : 295);
      }
    EXPECT_NEAR(left_first, 300, 60);
  }
}

TEST(SpawnPlaces, of_a_duel_are_level_on_every_island) {
  const auto resources = resources_of_the_game();
  MapLoader maps(*resources);
  int steep = 0;
  for (const std::string& map : maps.get_available_map_files()) {
    const DestructibleTerrain terrain(*maps.load_map(map));
    for (int64_t seed = 1; seed <= 80; ++seed)
      for (const double x : Spawning::generate_random_mixed_spawn_positions(2, seed, terrain.columns()))
        steep += std::abs(GroundQueries::get_actual_terrain_angle_at(terrain.columns(), x)) > 23 * PI / 180;
  }
  // Two places for each of 80 seeds are 160 a map, so 1600 stands for ten maps. Fewer than 30
  // steep ones is less than two in a hundred.
  EXPECT_LT(steep, 30) << "of 1600";
}

TEST(SpawnPlaces, of_a_room_count_only_if_they_can_be_used) {
  const DestructibleTerrain terrain(create_fallback_map());
  struct Case {
    int team_size;
    std::vector<double> list, places;  // the latter empty: searched
  };
  // A surplus entry is dropped and far values end at the limits; too few values, NaN or places
  // only 100 apart lead to the search. A given list has to meet less than a searched one: 900 and
  // 1400 stay though they are less than 580 apart, and the last row stays though its teams are not
  // mixed.
  for (const Case& it : {
           Case{1, {900, 1400}, {900, 1400}},
           Case{1, {-1e9, 1e9, 5}, {140, 2700}},
           Case{1, {900}, {}},
           Case{1, {900, NAN}, {}},
           Case{1, {120, 1220}, {140, 2700}},  // an older version's
           Case{2, {1300, 1400, 1500, 1600}, {}},
           Case{2, {200, 900, 1600, 2300}, {200, 900, 1600, 2300}},
       }) {
    const MatchSetup setup = {.team_size = it.team_size, .spawn_x_list = it.list, .seed = 7};
    const auto searched =
        Spawning::generate_random_mixed_spawn_positions(2 * it.team_size, setup.seed, terrain.columns());
    EXPECT_EQ(Spawning::choose_places(setup, terrain.columns()), it.places.empty() ? searched : it.places);
  }
}

TEST(Mobiles, stand_on_the_ground_at_their_seats_places_and_face_their_rivals) {
  const DestructibleTerrain terrain(create_fallback_map());
  for (const auto& [team_size, places] :
       {std::pair(1, std::vector<double>{1400, 900}), {2, {400, 1700, 2400, 800}}}) {
    const MatchSetup setup = {.mode = MatchRuleMode::TAG, .team_size = team_size, .spawn_x_list = places};
    const Mobiles mobiles = Spawning::spawn_mobiles(setup, terrain.island());
    std::vector<Seat> seats;
    std::vector<double> stand;
    for (const VehicleBase& mobile : mobiles) {
      seats.push_back(mobile.seat());
      stand.push_back(std::round(mobile.place().x));
      // 1150 is the middle of 900 and 1400, and 1420 that of the limits 140 and 2700.
      const double towards = team_size == 1 ? 1150 : 1420;  // between both, or the middle of the island
      EXPECT_EQ(mobile.aim().faces_right(), mobile.place().x < towards) << number_of(mobile.seat());
      EXPECT_EQ(mobile.team(), team_of(mobile.seat()));
      EXPECT_TRUE(mobile.at_rest(terrain.island()) || mobile.chassis().is_on_floor());
      EXPECT_NE(mobile.tag_partner()->mobile, mobile.mobile());
    }
    EXPECT_EQ(
        seats,
        (team_size == 1 ? std::vector{Seat{0}, Seat{4}} : std::vector{Seat{0}, Seat{1}, Seat{4}, Seat{5}}));
    // The mobiles come in the order of their seats, so the third place, 2400, belongs to seat 4,
    // the first of the other team.
    EXPECT_EQ(stand, places);
  }
}

TEST(SecondMobiles, differ_from_the_first) {
  EXPECT_EQ(
      Spawning::pick_distinct_secondary_vehicle_id("toy_soldier", {}, Seat{0}, 2026),
      MobileId("cosmic_goalie"));
  EXPECT_EQ(
      Spawning::pick_distinct_secondary_vehicle_id("toy_soldier", "sky_diver", Seat{0}, 2026),
      MobileId("sky_diver"));
  // Wishing for the first mobile again must give another one. The seed is negative because a
  // remainder of it is negative too in C++ and could not serve as an index as it is.
  for (const MobileId mobile : MobileId::all())
    for (const Seat seat : ALL_SEATS)
      EXPECT_NE(Spawning::pick_distinct_secondary_vehicle_id(mobile, mobile, seat, -5), mobile);
}

}  // namespace
