// Short matches in which everything happens at the worst moment.
#include <set>

#include "arena.h"

namespace {

using enum MatchRuleMode;

TEST(Match, goes_on_when_the_player_on_turn_walks_off_the_island) {
  Arena arena(SCORE);
  arena.mobile(0).set_place_authoritative({30, 1100}, 0, false);
  EXPECT_TRUE(arena.next_turn_comes(3));
  EXPECT_EQ(arena.match->rules.score_lives(Team::A), 1);
  EXPECT_TRUE(arena.mobile(0).is_alive());
  EXPECT_EQ(arena.match->safety_nets(), 0);
}

TEST(Match, brings_the_dead_back_beside_nobody) {
  Arena arena(SCORE, 4);
  for (int death = 0; death < 4; ++death) {
    arena.mobile(4).take_damage(1e6);
    arena.step();
    ASSERT_TRUE(arena.mobile(4).is_alive());
    for (const int other : {0, 1, 2, 3, 5, 6, 7})
      EXPECT_GE(std::abs(arena.mobile(4).place().x - arena.mobile(other).place().x), 120);
  }
}

TEST(Match, is_a_draw_when_one_blast_kills_the_last_of_both_teams) {
  Arena arena(SOLO);
  arena.put(0, 1400);
  arena.put(4, 1440);
  arena.mobile(0).set_health_authoritative(1, -1, 0);
  arena.mobile(4).set_health_authoritative(1, -1, 0);
  ASSERT_TRUE(arena.fire(0, 300));
  EXPECT_TRUE(arena.until([&] { return arena.match->is_over(); }, 10));
  EXPECT_EQ(arena.match->rules.winner(), std::nullopt);
  EXPECT_EQ(arena.match->combatants[0].kills, 1);
  EXPECT_EQ(arena.match->combatants[4].kills, 0);
}

TEST(Match, fires_no_second_dual_shot_for_a_dead_shooter) {
  for (const bool dies : {false, true}) {
    Arena arena(SCORE);
    ASSERT_TRUE(arena.fire(-80, 900, BattleItemId("dual")));
    arena.step(10);
    if (dies) arena.mobile(0).take_damage(1e6);
    arena.step(30);
    EXPECT_EQ(arena.match->shots.all().size(), dies ? 1u : 2u);
    EXPECT_TRUE(arena.next_turn_comes(15));
    EXPECT_EQ(arena.match->safety_nets(), 0);
  }
}

struct Clueless : PlainBot {
  using PlainBot::PlainBot;
  std::unique_ptr<BotThinking> plan_bot_shot_turn_async(const BotView& view) override {
    BotView alone = view;
    std::erase_if(alone.mobiles, [&](const BotView::Mobile& it) { return it.seat != view.seat; });
    return PlainBot::plan_bot_shot_turn_async(alone);
  }
};

// He pays for it, or he'd be next again, without end.
TEST(Match, passes_the_turn_of_a_bot_with_nothing_to_fire_at) {
  Arena arena(SOLO, 1, [](const std::vector<BotSeat>& seats, int, uint64_t seed) {
    BotMinds minds;
    minds[4] = std::make_unique<Clueless>(seats[0], seed);
    return minds;
  });
  ASSERT_TRUE(arena.fire(-90, 1000));
  ASSERT_TRUE(arena.next_turn_comes(20));
  ASSERT_TRUE(arena.match->rules.is_turn_of(4));
  ASSERT_TRUE(arena.next_turn_comes(5));
  EXPECT_TRUE(arena.match->rules.is_turn_of(0));
  EXPECT_GE(arena.mobile(4).delay(), 180);
  EXPECT_EQ(arena.match->safety_nets(), 0);
}

TEST(Match, gives_a_tag_player_his_second_mobile_and_his_killer_both) {
  Arena arena(TAG);
  const MobileId second = arena.mobile(4).tag_partner()->mobile;
  arena.put(0, 1000);
  arena.put(4, 1300);
  arena.mobile(4).add_delay(2000);
  for (const int kills : {1, 2}) {
    ASSERT_TRUE(arena.fire(-90, 1000));
    arena.mobile(4).take_damage(1e6);
    arena.step();
    EXPECT_EQ(arena.match->combatants[0].kills, kills);
    EXPECT_EQ(arena.match->rules.is_game_over(), kills == 2);
    EXPECT_EQ(arena.mobile(4).mobile(), second);
    arena.next_turn_comes(20);
  }
}

TEST(Shots, are_refused_without_a_trace) {
  Arena arena(SOLO);
  const auto refused = [&](const ShotCommand& command) {
    const int delay = arena.mobile(0).delay();
    return !arena.match->flow->fire(command) && arena.mobile(0).delay() == delay;
  };
  const int shots = int(arena.match->shots.all().size());
  EXPECT_TRUE(refused({.seat = 4, .force = 500}));
  EXPECT_TRUE(refused({.seat = 9, .force = 500}));
  EXPECT_TRUE(refused({.seat = 0, .angle = NAN, .force = 500}));
  EXPECT_TRUE(refused({.seat = 0, .force = INFINITY}));
  arena.match->wait_for(4, true);
  EXPECT_TRUE(refused({.seat = 0, .force = 500}));
  arena.match->wait_for(4, false);
  EXPECT_EQ(int(arena.match->shots.all().size()), shots);
  EXPECT_TRUE(arena.fire(-80, 1e9));
  EXPECT_EQ(arena.match->flow->last_volley().force, MAX_SHOOT_FORCE);
  EXPECT_TRUE(refused({.seat = 0, .force = 500}));
  // A peer's has flown already, and he tells the whole of his delay.
  arena.mobile(4).add_delay(70);
  EXPECT_TRUE(arena.match->flow->fire(
      {.seat = 4, .angle = -90, .force = 500, .peer = ShotCommand::Peer{{1000, 100}, 77, 1234}}));
  EXPECT_EQ(arena.mobile(4).delay(), 1234);
}

TEST(Shots, are_settled_as_the_rules_say) {
  struct Case {
    int cooldown;
    WeaponType weapon;
    std::optional<BattleItemId> armed, asked;
    WeaponType fired;
    std::optional<BattleItemId> used;
    int delay;
  };
  const BattleItemId dual = "dual", pot = "dual_plus", guard = "bungee_guard";
  using enum WeaponType;
  for (const Case& it : {
           Case{0, SS, {}, {}, SS, {}, 600},
           Case{1, SS, {}, {}, SHOT1, {}, 245},
           Case{0, SS, dual, dual, SS, {}, 600},
           Case{1, SS, dual, dual, SHOT1, dual, 495},
           Case{0, SHOT2, {}, dual, SHOT2, {}, 355},
           Case{0, SHOT2, pot, pot, SHOT2, pot, 220},
           Case{0, SHOT2, guard, guard, SHOT2, {}, 355},
           Case{0, WeaponType(9), {}, {}, SS, {}, 600},
       }) {
    Arena arena(SOLO);
    arena.match->combatants[0].ss_cooldown = it.cooldown;
    arena.match->flow->arm_item(0, it.armed);
    ASSERT_TRUE(arena.match->flow->fire({.seat = 0, .force = 500, .weapon = it.weapon, .item = it.asked}));
    EXPECT_EQ(arena.match->flow->last_volley().weapon, it.fired);
    EXPECT_EQ(arena.match->flow->last_volley().item, it.used);
    EXPECT_EQ(arena.match->combatants[0].ss_cooldown, it.fired == SS ? 4 : it.cooldown);
    EXPECT_EQ(arena.mobile(0).delay(), it.delay);
  }
}

TEST(Shots, of_items_give_the_cannon_back_to_its_weapon) {
  Arena arena(SOLO);
  VehicleBase& mobile = arena.mobile(0);
  mobile.set_tag_partner(TagPartner{.mobile = "toy_engineer"});
  mobile.perform_tag_swap();
  mobile.apply_weapon_angle_limits(WeaponType::SHOT2);  // which burrows
  mobile.set_current_angle(30);
  mobile.apply_weapon_angle_limits(WeaponType::SHOT2, true);
  mobile.set_current_angle(-60);
  const int elevation = mobile.get_true_elevation_angle();
  arena.match->flow->arm_item(0, BattleItemId("teleport"));
  ASSERT_TRUE(arena.match->flow->fire(
      {.seat = 0,
       .angle = -60,
       .force = 500,
       .weapon = WeaponType::SHOT2,
       .item = BattleItemId("teleport")}));
  EXPECT_EQ(arena.match->shots.all().back()->setup().true_elevation, elevation);
  EXPECT_EQ(mobile.aim().current_angle(), 30);
}

// He alone plays, always asks for it, and has the plain weapon instead.
TEST(Shots, are_special_from_the_third_turn_on_and_then_every_fifth) {
  Arena arena(SOLO);
  arena.put(0, 300);
  std::string fired;
  for (int turn = 0; turn < 9; ++turn) {
    arena.mobile(4).set_delay_authoritative(100'000);
    ASSERT_TRUE(arena.match->flow->fire({.seat = 0, .angle = -140, .force = 1000, .weapon = WeaponType::SS}));
    fired += arena.match->flow->last_volley().weapon == WeaponType::SS ? 'S' : '-';
    ASSERT_TRUE(arena.next_turn_comes(20));
    ASSERT_TRUE(arena.match->rules.is_turn_of(0));
  }
  EXPECT_EQ(fired, "--S----S-");
}

struct Ear : Living {
  std::optional<ShotResolution> resolved;
  Ear(Schedule& schedule, const ShotFlow& flow) : Living(schedule) {
    listen(flow.shot_resolved, [this](const ShotResolution& it) { resolved = it; });
  }
};

// Other players take over what it tells: also where somebody fell to, and the holes of this turn alone.
TEST(Shots, are_resolved_when_everybody_has_come_to_rest) {
  Arena arena(SOLO, 2);
  arena.put(0, 1000);
  arena.put(4, 1400);
  arena.mobile(5).take_damage(1e6);
  const Own<Ear> ear{arena.match->time(), *arena.match->flow};
  for (const bool falls : {false, true}) {
    for (const int other : {1, 4}) arena.mobile(other).set_delay_authoritative(100'000);
    ear->resolved.reset();
    ASSERT_TRUE(arena.fire(-120, 400));
    ASSERT_TRUE(arena.until([&] { return arena.match->shots.in_flight() == 0; }, 10));
    if (falls) arena.mobile(4).set_place_authoritative({1400, -100}, 0, true);
    const Seconds landed = arena.match->now();
    ASSERT_TRUE(arena.until([&] { return ear->resolved.has_value(); }, 10));
    EXPECT_GE(arena.match->now() - landed, 0.6);
    EXPECT_EQ(arena.match->now() - landed > 1, falls);
    const std::vector<ResolvedTankState>& players = ear->resolved->players;
    EXPECT_EQ(players[2].y, arena.mobile(4).place().y);
    EXPECT_TRUE(players[2].alive && !players[3].alive);
    EXPECT_TRUE(arena.mobile(4).at_rest(arena.match->terrain.island()));
    EXPECT_EQ(ear->resolved->craters.size(), 2u);  // the satellite strikes, too
    ASSERT_TRUE(arena.next_turn_comes(5));
  }
}

TEST(Shots, dont_outlast_their_turn) {
  Arena arena(SOLO);
  ASSERT_TRUE(arena.fire(-80, 1000));
  arena.match->flow->arm_item(0, BattleItemId("dual"));
  arena.step(10);
  EXPECT_EQ(arena.match->shots.in_flight(), 1);
  arena.match->rules.apply_authoritative_remote_turn(4);
  EXPECT_EQ(arena.match->shots.in_flight(), 0);
  EXPECT_FALSE(arena.match->flow->is_shot_open());
  EXPECT_FALSE(arena.match->combatants[0].armed_item);
}

TEST(Weather, comes_round_with_the_turns_but_for_what_is_switched_off) {
  MatchSetup setup = Arena::setup(SOLO, 1);
  setup.weather = {.mirror_enabled = true, .double_death_enabled = false};
  const Own<Match> match{setup, Arena::map(), make_plain_bots};
  match->drive_bots(false);
  match->start();
  std::set<WeatherPhase> seen;
  for (int turn = 0; turn < 60; ++turn) {
    seen.insert(match->weather.get_current_phase());
    match->rules.forfeit_turn();
    for (int tick = 0; tick < 60; ++tick) match->step();
  }
  EXPECT_EQ(seen.size(), size_t(WEATHER_PHASES) - 1);
  EXPECT_FALSE(seen.contains(WeatherPhase::DOUBLE_DEATH));
}

}  // namespace
