/*
 * Drives a whole mobile through its life on a real island: moving on fuel, being hit, dying,
 * reviving, swapping with a tag partner, falling, and taking places sent by a remote player. The
 * fixture sets the mobile down at rest, and time passes only when a test calls steps or drive.
 * Tests of lives also attach a listener that writes signals down as text, so their order is
 * checked along with their numbers. The last group feeds in places that are extreme or no numbers
 * at all and expects the mobile to stay usable.
 */
#include "vehicles/rules/vehicle_base.h"

#include <gmock/gmock.h>

namespace {

constexpr double GRAVITY = 400;
constexpr double FLAT_X = 1420;

struct MobileOnIsland : testing::Test {
  // Must be declared before the mobile, whose starting place is read from this island's surface.
  Island island{{}};
  VehicleBase mobile{{.mobile = "time_traveler", .place = on_ground(FLAT_X)}};

  // Reads the surface as it is now, so the same x gives a lower point once a crater has been cut
  // there.
  Vec on_ground(double x) const { return {x, island.columns().get_surface_y_at(x)}; }
  void steps(int count) {
    while (count-- > 0) mobile.step(island, GRAVITY);
  }
  // One tick is a move followed by a physics step. The size of dir_x is the pace, its sign the
  // direction.
  void drive(double dir_x, int ticks) {
    while (ticks-- > 0) {
      mobile.move_vehicle(island, dir_x, GRAVITY);
      mobile.step(island, GRAVITY);
    }
  }
  void SetUp() override { mobile.set_down(mobile.place(), island); }
};

using Driving = MobileOnIsland;

// A tick at full pace covers 1.5 px and costs a third of a unit of fuel and half a unit of delay:
// 60 ticks make 90, 20 and 30. At half pace all three are halved. Delay isn't reset between the
// two rounds, so its growth is compared.
TEST_F(Driving, costs_fuel_and_delay) {
  for (const double pace : {1.0, -0.5}) {
    mobile.reset_turn_fuel();
    const Vec before = mobile.place();
    const int delay = mobile.delay();
    drive(pace, 60);
    EXPECT_NEAR((mobile.place() - before).length(), 90 * std::abs(pace), 1);
    EXPECT_NEAR(mobile.fuel(), 100 - 20 * std::abs(pace), 1e-6);
    EXPECT_EQ(mobile.delay() - delay, 30 * std::abs(pace));
    EXPECT_EQ(mobile.aim().faces_right(), pace > 0);
  }
}

// 300 ticks use up exactly 100 fuel and add 150 delay. After that the mobile can still turn
// around, but it neither moves nor gains delay.
TEST_F(Driving, ends_with_the_fuel) {
  drive(1, 300);
  EXPECT_EQ(mobile.fuel(), 0);
  EXPECT_EQ(mobile.delay(), 150);
  steps(30);
  const Vec before = mobile.place();
  drive(-1, 10);
  EXPECT_EQ(mobile.place(), before);
  EXPECT_FALSE(mobile.aim().faces_right());
  EXPECT_EQ(mobile.delay(), 150);
}

// Pushing against the arena's border or a wall must not eat the turn's fuel. Every crater of the
// pit is centred 20 below the surface that the one before it left, so they stack downwards.
TEST_F(Driving, is_free_where_nothing_moves) {
  for (const double x : {PLAYABLE_ARENA_MIN_X, PLAYABLE_ARENA_MAX_X}) {
    mobile.set_down(on_ground(x), island);
    drive(x < FLAT_X ? -1 : 1, 30);
    EXPECT_EQ(mobile.place().x, x);
  }
  // At the bottom of a pit, whose walls lean over it.
  for (int depth = 60; depth <= 180; depth += 20) island.destroy_area(on_ground(FLAT_X) + Vec(0, 20), 60);
  mobile.set_down(on_ground(FLAT_X), island);
  steps(60);
  // These ticks bring the mobile up against the wall and may cost fuel. The next 60 must not.
  drive(1, 60);
  const double fuel = mobile.fuel();
  drive(1, 60);
  EXPECT_EQ(mobile.fuel(), fuel);
}

// Writes down a mobile's signals.
struct Listener : Living {
  // Signals land in one list in the order they are sent, so a test can tell that the health
  // changes before the hit is told.
  Listener(Schedule& schedule, const VehicleBase& mobile) : Living(schedule) {
    listen(mobile.died, [this](VehicleBase&) { told.push_back("died"); });
    listen(mobile.hit, [this](const Hit& it) { told.push_back(format_text("hit {:.0f}", it.shown)); });
    listen(mobile.health_changed, [this](double now, double most) {
      told.push_back(format_text("health {:.0f} of {:.0f}", now, most));
    });
    listen(mobile.shield_changed, [this](double now, double most) {
      told.push_back(format_text("shield {:.0f} of {:.0f}", now, most));
    });
    listen(mobile.shocked, [this](Seconds) { told.push_back("shocked"); });
    listen(mobile.guarded, [this] { told.push_back("guarded"); });
    listen(mobile.healed, [this](double by) { told.push_back(format_text("healed {:.0f}", by)); });
    listen(mobile.soul_ascended, [this](Vec from, bool) {
      told.push_back(format_text("soul from {:.0f}, {:.0f}", from.x, from.y));
    });
    listen(mobile.tag_mobile_swapped, [this](MobileId came, MobileId left) {
      told.push_back(format_text("{} for {}", came->id, left->id));
    });
  }
  std::vector<std::string> told;

 private:
  void is_kept_in_an_Own_or_a_Maybe() override {}
};

struct Lives : MobileOnIsland {
  Schedule schedule;
  Own<Listener> listener{schedule, mobile};
  // Empties the list as it hands it over, so a check sees just what was told since the last one.
  std::vector<std::string> told() { return std::exchange(listener->told, {}); }
};

using testing::ElementsAre, testing::IsEmpty;

TEST_F(Lives, end_once_and_nothing_reaches_the_dead) {
  mobile.take_damage(100, DamageType::ELECTRIC);
  EXPECT_THAT(told(), ElementsAre("health 900 of 1000", "hit 100", "shocked"));
  mobile.heal_hp(20);
  EXPECT_THAT(told(), ElementsAre("health 920 of 1000", "healed 20"));
  mobile.activate_bungee_guard();
  EXPECT_THAT(told(), ElementsAre("guarded"));
  // The guard halves damage: with it, 1000 would take 500 of the 920 health and the mobile would
  // live.
  mobile.end_bungee_guard();
  mobile.take_damage(1000, DamageType::IMPACT);
  EXPECT_THAT(told(), ElementsAre("health 0 of 1000", "hit 1000", "died"));
  // The life number grows at a revival, which lets a caller notice that the mobile it knew has
  // died since.
  const int life = mobile.life();
  mobile.take_damage(10);
  mobile.heal_hp(500);
  mobile.activate_bungee_guard();
  mobile.trigger_electric_shock();
  mobile.push(30, island);
  EXPECT_THAT(told(), IsEmpty());

  // The soul rises once in a life: the second call is refused, and after the revival below it may
  // rise again.
  EXPECT_TRUE(mobile.trigger_death_soul_ascension(false));
  EXPECT_FALSE(mobile.trigger_death_soul_ascension(false));
  mobile.enter_defeated_wreck_state();
  EXPECT_EQ(mobile.fuel(), 0);
  told();
  mobile.revive_for_score_respawn();
  EXPECT_THAT(told(), ElementsAre("health 1000 of 1000", "shield 0 of 0"));
  EXPECT_GT(mobile.life(), life);
  EXPECT_EQ(mobile.fuel(), 100);
  EXPECT_FALSE(mobile.is_defeated_wreck());
  // Far outside the world. The soul is told to start at -4, 1056 instead.
  mobile.set_place_authoritative({-300, 1500}, 0, true);
  EXPECT_TRUE(mobile.trigger_death_soul_ascension(true));
  EXPECT_THAT(told(), ElementsAre("soul from -4, 1056"));
}

// Both mobiles get the pilot's 45 extra health. The sky diver comes in with 0.8 of 940 + 45 = 985,
// which is 788, and with the same share of its own tank, 60 / 105 of 125. The goalie returns with
// the 400 health it left with and 400 / 1045 of its 300 shield, about 115. Delay belongs to the
// turn and stays.
TEST_F(Lives, go_on_with_the_partner) {
  VehicleBase goalie({.mobile = "cosmic_goalie", .pilot = {.hp_bonus = 45}, .place = on_ground(FLAT_X)});
  const Own<Listener> listener{schedule, goalie};
  const auto told = [&] { return std::exchange(listener->told, {}); };
  EXPECT_FALSE(goalie.perform_tag_swap());
  goalie.set_tag_partner(TagPartner{"sky_diver", 0.8});
  goalie.set_health_authoritative(400);
  goalie.set_fuel_authoritative(60);
  goalie.add_delay(70);
  told();

  EXPECT_TRUE(goalie.perform_tag_swap());
  EXPECT_THAT(told(), ElementsAre("health 788 of 985", "shield 0 of 0", "sky_diver for cosmic_goalie"));
  EXPECT_DOUBLE_EQ(goalie.fuel(), 125 * 60 / 105.0);
  EXPECT_TRUE(goalie.tag_swapped_this_turn());
  EXPECT_EQ(goalie.delay(), 70);
  EXPECT_TRUE(goalie.perform_tag_swap());
  EXPECT_THAT(told(), ElementsAre("health 400 of 1045", "shield 115 of 300", "cosmic_goalie for sky_diver"));

  goalie.take_damage(99999);
  const int life = goalie.life();
  // A dead mobile can still be followed by its partner, which counts as a new life. The dead one
  // can't be swapped back in.
  EXPECT_TRUE(goalie.perform_tag_swap(false));
  EXPECT_EQ(goalie.mobile(), MobileId("sky_diver"));
  EXPECT_GT(goalie.life(), life);
  EXPECT_FALSE(goalie.perform_tag_swap());  // nobody is left
}

// The mobile hangs 160 px above its landing place until the first step. A push or a new slope
// doesn't move it there, but damage already counts.
TEST_F(Lives, begin_in_the_sky) {
  const Vec landing = mobile.place();
  mobile.drop_from_sky(landing);
  mobile.push(30, island);
  mobile.recalculate_slope_and_true_angle_from_terrain(island);
  EXPECT_EQ(mobile.place(), landing + Vec(0, -160));
  mobile.take_damage(100, DamageType::IMPACT);
  EXPECT_EQ(mobile.hull().health(), 900);
  steps(25);
  EXPECT_FALSE(mobile.at_rest(island));
  EXPECT_LT(mobile.place().y, landing.y);
  steps(30);
  EXPECT_TRUE(mobile.at_rest(island));
  EXPECT_NEAR(mobile.place().y, landing.y, 1);
}

TEST_F(Lives, end_in_the_air_and_the_wreck_falls_on) {
  for (int depth = 0; depth <= 600; depth += 50) island.destroy_area(on_ground(FLAT_X) + Vec(0, depth), 60);
  // The craters above are measured from a surface that sinks meanwhile: the third lies 100 below
  // it and leaves about 40 px of rock. These lie at fixed heights 50 apart with a radius of 60, so
  // they overlap and open the shaft right through.
  for (int depth = 0; depth <= 600; depth += 50) island.destroy_area({FLAT_X, 400 + depth}, 60);
  steps(10);
  mobile.take_damage(99999);
  mobile.enter_defeated_wreck_state();
  EXPECT_FALSE(mobile.at_rest(island));
  steps(200);
  EXPECT_TRUE(mobile.has_left_the_world());
  // A wreck that has left the world counts as resting, though no ground holds it; otherwise
  // waiting for rest would have no end.
  EXPECT_TRUE(mobile.at_rest(island));
}

using Places = MobileOnIsland;

// Whatever the height of the target, the mobile ends on the topmost ground there, so a target in
// rock or in a cave leads to the surface above it. At the cliff's foot, x = 656 is 4 px from the
// wall at 660, and the mobile is moved away from it to 611.
TEST_F(Places, are_reached_by_capsules) {
  island.destroy_area({800, 600}, 60);  // a cave
  const Vec cliff = on_ground(600);
  for (int depth = 0; depth <= 100; depth += 10) island.destroy_area(cliff + Vec(0, depth), 60);
  const struct {
    const char* what;
    Vec target;
    double x;
  } CASES[] = {
      {"in the open", {1000, 300}, 1000},
      {"beyond the arena", {3000, 400}, PLAYABLE_ARENA_MAX_X},
      {"in rock", {1000, 600}, 1000},
      {"in a cave", {800, 620}, 800},
      {"at the foot of a cliff", on_ground(656) + Vec(0, -25), 611},
  };
  for (const auto& [what, target, x] : CASES) {
    mobile.teleport_to(target, island);
    steps(200);
    EXPECT_TRUE(mobile.at_rest(island)) << what;
    EXPECT_NEAR(mobile.place().x, x, 1) << what;
    EXPECT_NEAR(mobile.place().y, on_ground(x).y, 5) << what;
  }
}

// A remote player's phone sends one with every third tick. Between them the mobile must not slide, though it
// drives up a slope that is too steep to rest on.
TEST_F(Places, of_remote_players_are_kept_until_the_next_one_arrives) {
  island.destroy_area(on_ground(FLAT_X), 90);
  // Stands for the remote player's own copy, which really climbs; the mobile under test is merely
  // told where it is.
  Chassis climber(on_ground(FLAT_X));
  climber.recalculate_slope(island, true);
  for (int tick = 0; tick < 45; ++tick) {
    climber.move(island, 1, GRAVITY);
    climber.align_to_terrain(island, true);
    if (tick % 3 == 0) mobile.set_place_authoritative(climber.place(), climber.tilt(), true);
    // Taken after the new place was set, so a difference can come from the step alone.
    const Vec before = mobile.place();
    const double tilt = mobile.chassis().tilt();
    steps(1);
    EXPECT_EQ(mobile.place(), before);
    EXPECT_EQ(mobile.chassis().tilt(), tilt);
  }
  const float height = mobile.place().y;
  // No more places arrive, so the hold runs out and the mobile slides back down the crater.
  steps(60);
  EXPECT_GT(mobile.place().y, height + 5);
  EXPECT_TRUE(mobile.at_rest(island));
}

// Or the match would wait for minutes until a mobile has fallen down.
TEST_F(Places, of_remote_players_are_near_the_island_whatever_is_sent) {
  for (const bool rests : {true, false}) {
    const Vec far_up(FLAT_X, -1e5);
    // Both ways of taking a place must hold it near the island: one says that the mobile rests
    // there, the other that it is still on its way.
    rests ? mobile.rest_at(far_up, 0, true, island) : mobile.go_on_from(far_up, 0, true);
    island.destroy_area(on_ground(FLAT_X) + Vec(400, 0), 20);  // nothing at rest falls before that
    steps(5 * PHYSICS_FIXED_HZ);
    EXPECT_TRUE(mobile.at_rest(island)) << rests;
  }
}

// A place with NaN in any part is refused as a whole, and fuel and health keep their values. A
// partner whose health is no number comes in with full health, a ratio of 1.
TEST_F(Places, of_remote_players_stay_when_no_number_is_sent) {
  const Vec before = mobile.place();
  const float none = NAN;
  mobile.set_place_authoritative({none, 300}, 0, true);
  mobile.set_place_authoritative(before, NAN, true);
  mobile.set_fuel_authoritative(NAN);
  mobile.set_health_authoritative(NAN, NAN, NAN);
  mobile.set_tag_partner(TagPartner{"sky_diver", NAN});
  EXPECT_EQ(mobile.place(), before);
  EXPECT_EQ(mobile.fuel(), 100);
  EXPECT_EQ(mobile.hull().health(), 1000);
  EXPECT_EQ(mobile.tag_partner()->health_ratio, 1);
  steps(30);
  EXPECT_TRUE(mobile.at_rest(island));

  // Unlike NaN, 1e30 is a number: it is accepted, and the mobile ends up below the island.
  mobile.set_place_authoritative({-1e30, 1e30}, 1e30, true);
  steps(30);
  EXPECT_GT(mobile.place().y, MAP_ISLAND_BOTTOM_Y);  // where the match takes it for fallen
}

}  // namespace
