// Short matches in which everything happens at the worst moment.
#include <set>

#include "arena.h"

namespace {

using enum MatchRuleMode;

TEST(Match, goes_on_when_the_player_on_turn_walks_off_the_island) {
  Arena arena(SCORE);
  // This is beyond the island's edge, so the mobile falls during its own turn. It costs one of the
  // team's two lives, and the mobile comes back.
  arena.mobile(Seat{0}).set_place_authoritative({30, 1100}, 0, false);
  EXPECT_TRUE(arena.next_turn_comes(3));
  EXPECT_EQ(arena.match->rules.score_lives(Team::A), 1);
  EXPECT_TRUE(arena.mobile(Seat{0}).is_alive());
  // The turn has to pass in the regular way, without safety_nets() counting up.
  EXPECT_EQ(arena.match->safety_nets(), 0);
}

TEST(Match, brings_the_dead_back_beside_nobody) {
  Arena arena(SCORE, 4);
  for (int death = 0; death < 4; ++death) {
    arena.hurt(Seat{4}, 1e6);
    arena.step();
    // The next round needs a living victim, so a death without a return ends the test here.
    ASSERT_TRUE(arena.mobile(Seat{4}).is_alive());
    for (const Seat other : {Seat{0}, Seat{1}, Seat{2}, Seat{3}, Seat{5}, Seat{6}, Seat{7}})
      EXPECT_GE(std::abs(arena.mobile(Seat{4}).place().x - arena.mobile(other).place().x), 120);
  }
}

TEST(Match, brings_the_dead_back_facing_their_foe) {
  // With the foe near either end of the island, the mobile comes back once on his left and once on
  // his right, so a fixed direction would fail.
  for (const double x : {200, 2640}) {
    Arena arena(SCORE);
    arena.put(Seat{0}, x);
    arena.hurt(Seat{4}, 1e6);
    arena.step();
    const VehicleBase& back = arena.mobile(Seat{4});
    EXPECT_EQ(back.aim().faces_right(), back.place().x < x) << x;
  }
}

TEST(Match, is_a_draw_when_one_blast_kills_the_last_of_both_teams) {
  Arena arena(SOLO);
  // They stand 40 apart with one point of health each, so the blast of a flat shot reaches both.
  arena.put(Seat{0}, 1400);
  arena.put(Seat{4}, 1440);
  arena.mobile(Seat{0}).set_health_authoritative(1, -1, 0);
  arena.mobile(Seat{4}).set_health_authoritative(1, -1, 0);
  ASSERT_TRUE(arena.fire(0, 300));
  EXPECT_TRUE(arena.until([&] { return arena.match->is_over(); }, 10));
  EXPECT_EQ(arena.match->rules.winner(), std::nullopt);
  // The shooter is credited with his opponent, but his own death gives no kill to the other side.
  EXPECT_EQ(arena.match->combatants[Seat{0}].kills, 1);
  EXPECT_EQ(arena.match->combatants[Seat{4}].kills, 0);
}

struct Muzzle : Living {
  int flashes = 0;  // of shots with an item
  Muzzle(const Schedule& schedule, const VehicleBase& mobile) : Living(schedule) {
    // The flag adds 0 or 1, so plain shots don't count.
    listen(mobile.launched, [this](double, double, bool with_item) { flashes += with_item; });
  }
};

TEST(Match, fires_no_second_dual_shot_for_a_dead_shooter) {
  for (const bool dies : {false, true}) {
    Arena arena(SCORE);
    const Own<Muzzle> muzzle{arena.match->time(), arena.mobile(Seat{0})};
    ASSERT_TRUE(arena.fire(-80, 900, BattleItemId("dual")));
    // After 10 ticks the first shot is out and the second still pending, which is the moment to
    // kill the shooter. In this mode he comes back to life, and the pending shot mustn't leave
    // from his new mobile either.
    arena.step(10);
    if (dies) arena.mobile(Seat{0}).take_damage(1e6);
    arena.step(30);
    EXPECT_EQ(arena.match->shots.all().size(), dies ? 1u : 2u);
    EXPECT_EQ(muzzle->flashes, dies ? 1 : 2);
    EXPECT_TRUE(arena.next_turn_comes(15));
    EXPECT_EQ(arena.match->safety_nets(), 0);
  }
}

struct Clueless : BotTacticalBrain {
  using BotTacticalBrain::BotTacticalBrain;
  std::unique_ptr<BotThinking> plan_bot_shot_turn_async(const BotView& view) override {
    // The view is const, so a copy is stripped of everybody but the bot itself. The real planning
    // then runs without a target.
    BotView alone = view;
    std::erase_if(alone.mobiles, [&](const BotView::Mobile& it) { return it.seat != view.seat; });
    return BotTacticalBrain::plan_bot_shot_turn_async(alone);
  }
};

// It costs delay, or the same bot would be next again, forever.
TEST(Match, passes_the_turn_of_a_bot_with_nothing_to_fire_at) {
  Arena arena(SOLO, 1, [](const std::vector<BotSeat>& seats, int, uint64_t seed) {
    BotMinds minds;
    minds[Seat{4}] = std::make_unique<Clueless>(seats[0], 0, seed);
    return minds;
  });
  // The player fires straight up just to end his turn, so that the bot's turn comes.
  ASSERT_TRUE(arena.fire(-90, 1000));
  ASSERT_TRUE(arena.next_turn_comes(20));
  ASSERT_TRUE(arena.match->rules.is_turn_of(Seat{4}));
  ASSERT_TRUE(arena.next_turn_comes(5));
  EXPECT_TRUE(arena.match->rules.is_turn_of(Seat{0}));
  EXPECT_GT(arena.mobile(Seat{4}).delay(), 0);
  EXPECT_EQ(arena.match->safety_nets(), 0);
}

TEST(Match, gives_a_tag_player_his_second_mobile_and_his_killer_both) {
  Arena arena(TAG);
  // It's read before the first death, because the swap changes what the partner is.
  const MobileId second = arena.mobile(Seat{4}).tag_partner()->mobile;
  arena.put(Seat{0}, 1000);
  arena.put(Seat{4}, 1300);
  // The large delay gives Seat 0 the next turn again. Otherwise the second round's shot would be
  // refused.
  arena.mobile(Seat{4}).add_delay(2000);
  for (const int kills : {1, 2}) {
    ASSERT_TRUE(arena.fire(-90, 1000));
    arena.hurt(Seat{4}, 1e6);
    arena.step();
    EXPECT_EQ(arena.match->combatants[Seat{0}].kills, kills);
    EXPECT_EQ(arena.match->rules.is_game_over(), kills == 2);
    // The first death swaps in the second mobile. The second death finds no other one, so it stays
    // and the game is over.
    EXPECT_EQ(arena.mobile(Seat{4}).mobile(), second);
    // The result is ignored, since no turn follows the second kill.
    arena.next_turn_comes(20);
  }
}

TEST(Shots, are_refused_without_a_trace) {
  Arena arena(SOLO);
  // A refusal must also leave the delay alone, or a rejected command would still push back the
  // shooter's next turn.
  const auto refused = [&](const ShotCommand& command) {
    const int delay = arena.mobile(Seat{0}).delay();
    return !arena.match->fire(command) && arena.mobile(Seat{0}).delay() == delay;
  };
  const int shots = int(arena.match->shots.all().size());
  EXPECT_TRUE(refused({.seat = Seat{4}, .force = 500}));
  EXPECT_TRUE(refused({.seat = Seat{0}, .angle = NAN, .force = 500}));
  EXPECT_TRUE(refused({.seat = Seat{0}, .force = INFINITY}));
  // Waiting for one seat holds up everybody, even the one on turn.
  arena.match->wait_for(Seat{4}, true);
  EXPECT_TRUE(refused({.seat = Seat{0}, .force = 500}));
  arena.match->wait_for(Seat{4}, false);
  EXPECT_EQ(int(arena.match->shots.all().size()), shots);
  // A finite force that is too large is cut down to the maximum, while an infinite one is refused.
  EXPECT_TRUE(arena.fire(-80, 1e9));
  EXPECT_EQ(arena.match->flow.last_volley().force, MAX_SHOOT_FORCE);
  // The turn's one shot has been fired, so a valid command is refused now.
  EXPECT_TRUE(refused({.seat = Seat{0}, .force = 500}));
  // A peer's shot has flown already, and tells the shooter's whole delay.
  arena.mobile(Seat{4}).add_delay(70);
  EXPECT_TRUE(arena.match->fire(
      {.seat = Seat{4},
       .angle = -90,
       .force = 500,
       .peer = ShotCommand::Peer{.muzzle = {1000, 100}, .seed = 77, .total_delay = 1234}}));
  // The peer's total replaces the delay of 70. Adding it would give 1304.
  EXPECT_EQ(arena.mobile(Seat{4}).delay(), 1234);
}

TEST(Shots, are_settled_as_the_rules_say) {
  struct Case {
    int cooldown;
    WeaponType weapon;
    std::optional<BattleItemId> armed;
    WeaponType fired;
    std::optional<BattleItemId> used;
    int delay;
  };
  const BattleItemId dual = "dual", pot = "dual_plus";
  using enum WeaponType;
  // A special shot that isn't ready falls back to SHOT1. A special shot doesn't take a dual along,
  // so the item stays unused and the delay is 600 with or without it. With SHOT1 the dual is used,
  // and raises the delay from 245 to 495.
  for (const Case& it : {
           Case{0, SS, {}, SS, {}, 600},
           Case{1, SS, {}, SHOT1, {}, 245},
           Case{0, SS, dual, SS, {}, 600},
           Case{1, SS, dual, SHOT1, dual, 495},
           Case{0, SHOT2, pot, SHOT2, pot, 220},
       }) {
    Arena arena(SOLO);
    arena.field().combatant(Seat{0}).ss_cooldown = it.cooldown;
    arena.mobile(Seat{0}).choose_weapon(it.weapon);
    ASSERT_TRUE(arena.fire(-45, 500, it.armed));
    EXPECT_EQ(arena.match->flow.last_volley().weapon, it.fired);
    EXPECT_EQ(arena.match->flow.last_volley().item, it.used);
    // Firing the special shot sets the cooldown to 4. Other shots leave it as it was.
    EXPECT_EQ(arena.match->combatants[Seat{0}].ss_cooldown, it.fired == SS ? 4 : it.cooldown);
    EXPECT_EQ(arena.mobile(Seat{0}).delay(), it.delay);
  }
  Arena arena(SOLO);  // only a manipulated game sends both
  arena.field().combatant(Seat{4}).ss_cooldown = 0;
  ASSERT_TRUE(arena.match->fire({.seat = Seat{4}, .force = 500, .peer = ShotCommand::Peer{{}, SS, dual}}));
  EXPECT_EQ(arena.match->flow.last_volley().weapon, SS);
  // The special shot still flies, but the item is dropped as it would be for a local player.
  EXPECT_EQ(arena.match->flow.last_volley().item, std::nullopt);
}

TEST(Shots, of_items_give_the_cannon_back_to_its_weapon) {
  Arena arena(SOLO);
  VehicleBase& mobile = arena.mobile(Seat{0});
  mobile.set_tag_partner(TagPartner{.mobile = "toy_engineer"});
  mobile.perform_tag_swap();
  arena.match->choose_weapon(Seat{0}, WeaponType::SHOT2);  // which burrows
  // This is the angle of the burrowing weapon, which has to be there again after the item's shot.
  mobile.set_current_angle(30);
  // An item has to be in the deck to be accepted.
  arena.field().combatant(Seat{0}).deck = {"teleport"};
  EXPECT_EQ(arena.match->use_item(Seat{0}, "teleport"), ACCEPTED);
  mobile.set_current_angle(-60);
  // It's read before firing, because the shot returns the cannon to its weapon and to 30.
  const int elevation = mobile.get_true_elevation_angle();
  ASSERT_TRUE(arena.match->fire({.seat = Seat{0}, .angle = -60, .force = 500}));
  EXPECT_EQ(arena.match->shots.all().back()->setup().true_elevation, elevation);
  EXPECT_EQ(mobile.aim().current_angle(), 30);
}

// One player has all turns and always chooses it. In between the plain weapon fires instead.
TEST(Shots, are_special_from_the_third_turn_on_and_then_every_fifth) {
  Arena arena(SOLO);
  arena.put(Seat{0}, 300);
  std::string fired;
  for (int turn = 0; turn < 9; ++turn) {
    // The opponent's delay is raised in every round, so Seat 0 is on turn each time.
    arena.mobile(Seat{4}).set_delay_authoritative(100'000);
    arena.mobile(Seat{0}).choose_weapon(WeaponType::SS);
    ASSERT_TRUE(arena.fire(-140, 1000));
    fired += arena.match->flow.last_volley().weapon == WeaponType::SS ? 'S' : '-';
    ASSERT_TRUE(arena.next_turn_comes(20));
    ASSERT_TRUE(arena.match->rules.is_turn_of(Seat{0}));
  }
  // The special shot comes in turns 3 and 8. Its cooldown of 4 covers turns 4 to 7.
  EXPECT_EQ(fired, "--S----S-");
}

struct Listener : Living {
  std::optional<ShotResolution> resolved;
  Listener(const Schedule& schedule, const ShotFlow& flow) : Living(schedule) {
    listen(flow.shot_resolved, [this](const ShotResolution& it) { resolved = it; });
  }
};

// Other phones take over the result, so it has to tell where everybody came to rest, and this turn's craters.
TEST(Shots, are_resolved_when_everybody_has_come_to_rest) {
  Arena arena(SOLO, 2);
  arena.put(Seat{0}, 1000);
  arena.put(Seat{4}, 1400);
  arena.mobile(Seat{5}).take_damage(1e6);
  const Own<Listener> listener{arena.match->time(), arena.match->flow};
  for (const bool falls : {false, true}) {
    // Both others get a huge delay, so that Seat 0 also fires in the second round.
    for (const Seat other : {Seat{1}, Seat{4}}) arena.mobile(other).set_delay_authoritative(100'000);
    listener->resolved.reset();
    ASSERT_TRUE(arena.fire(-120, 400));
    ASSERT_TRUE(arena.until([&] { return arena.match->shots.in_flight() == 0; }, 10));
    // Seat 4 is lifted high into the air after the shot has landed. The result must wait for its
    // fall, which takes it past one second.
    if (falls) arena.mobile(Seat{4}).set_place_authoritative({1400, -100}, 0, true);
    const Seconds landed = arena.match->now();
    ASSERT_TRUE(arena.until([&] { return listener->resolved.has_value(); }, 10));
    EXPECT_GE(arena.match->now() - landed, 0.6);
    EXPECT_EQ(arena.match->now() - landed > 1, falls);
    const std::vector<ResolvedTankState>& players = listener->resolved->players;
    // The players are listed by seat without gaps: 0, 1, 4, 5. So index 2 is Seat 4, and index 3
    // is the dead Seat 5.
    EXPECT_EQ(players[2].y, arena.mobile(Seat{4}).place().y);
    EXPECT_TRUE(players[2].alive && !players[3].alive);
    EXPECT_TRUE(arena.mobile(Seat{4}).at_rest(arena.match->terrain.island()));
    // Both rounds expect 2, so the first turn's craters mustn't be carried over into the second.
    EXPECT_EQ(listener->resolved->craters.size(), 2u);  // the satellite strikes, too
    ASSERT_TRUE(arena.next_turn_comes(5));
  }
}

TEST(Shots, dont_outlast_their_turn) {
  Arena arena(SOLO);
  ASSERT_TRUE(arena.fire(-80, 1000));
  arena.field().combatant(Seat{0}).armed_item = BattleItemId("dual");
  arena.step(10);
  EXPECT_EQ(arena.match->shots.in_flight(), 1);
  // The turn changes while the shot is in the air. Shot, open flow and armed item all have to go,
  // or they would reach into the next turn.
  arena.field().rules.apply_authoritative_remote_turn(Seat{4});
  EXPECT_EQ(arena.match->shots.in_flight(), 0);
  EXPECT_FALSE(arena.match->flow.is_shot_open());
  EXPECT_FALSE(arena.match->combatants[Seat{0}].armed_item);
}

TEST(Weather, comes_round_with_the_turns_but_for_what_is_switched_off) {
  MatchSetup setup = Arena::setup(SOLO, 1);
  setup.weather = {.mirror_enabled = true, .double_death_enabled = false};
  const Own<Match> match{setup, Arena::map(), initialize_all_match_bots};
  match->decide_for({});
  match->start();
  std::set<WeatherPhase> seen;
  for (int turn = 0; turn < 60; ++turn) {
    // The phase is noted before the turn is given up, so the first turn's weather counts, too.
    seen.insert(match->weather.get_current_phase());
    match->overrule().rules.forfeit_turn();
    for (int tick = 0; tick < 60; ++tick) match->step();
  }
  EXPECT_EQ(seen.size(), size_t(WEATHER_PHASES) - 1);
  EXPECT_FALSE(seen.contains(WeatherPhase::DOUBLE_DEATH));
}

}  // namespace
