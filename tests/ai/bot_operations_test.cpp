/*
 * Checks how bots choose their items, level, moves, targets and weapons, and how their shots
 * improve with practice. The tests build small views from outlines of rock and seats with a place,
 * then compare what BotAI makes of them. Seat 0 is the bot, seat 1 a friend, 4 and 5 are enemies,
 * and `view.mobiles` is indexed in the order in which they were listed. Chance comes from fixed
 * seeds or from a given roll, so a failure can be repeated.
 */
#include "ai/ballistic_memory.h"
#include "ai/bot_items.h"
#include "ai/bot_level.h"
#include "ai/bot_movement.h"
#include "ai/bot_targets.h"
#include "views.h"

namespace {

TEST(BotItems, fill_a_deck_with_what_suits_the_bot) {
  const auto deck = [](const BattleDeck& items, bool team) {
    return BattleItems::texts_of(BotAI::sanitize_unique_4_items(items, team));
  };
  using testing::ElementsAre;
  EXPECT_THAT(deck({}, false), ElementsAre("energy_kit", "teleport", "dual", "bungee_guard"));
  EXPECT_THAT(deck({}, true), ElementsAre("energy_kit", "teleport", "dual_plus", "dual"));
  // The second dual_plus and the empty slot are dropped. What is left keeps its order, and the
  // gaps are filled from the usual deck, without the teleport that is already there.
  EXPECT_THAT(
      deck({"dual_plus", "dual_plus", {}, "teleport"}, false),
      ElementsAre("dual_plus", "teleport", "energy_kit", "dual"));
}

// A chosen level of 7 beats everything else, 0 stands for no choice, and 25 is ignored. The mean
// of 10 and 15 is rounded up to 13, an own level of 99 is held at 24, and a bot that knows nothing
// gets 12.
TEST(BotLevel, follows_the_people_it_meets) {
  struct Case {
    int own, chosen;
    std::vector<int> people;
    int level;
  };
  // The first row must name Case: the list takes its type from there, and bare braces couldn't
  // tell it.
  for (const auto& [own, chosen, people, level] : {
           Case{20, 7, {3}, 7},
           {20, 0, {10, 15}, 13},
           {20, 0, {9}, 20},
           {9, 0, {9}, 9},
           {99, 0, {}, 24},
           {0, 0, {}, 12},
           {0, 0, {5}, 5},
           {3, 25, {}, 3},
       }) {
    BotLevel bot(own, chosen);
    bot.resolve(people);
    EXPECT_EQ(bot.now(), level) << own;
  }
}

TEST(BotSituation, knows_pits_edges_and_thin_floors) {
  struct Case {
    const char* where;
    Vec bot;
    std::vector<Outline> rock;
    bool trapped, danger;
  };
  // The walls stand 35 to either side of the bot and rise 80 above its feet, since smaller y is
  // higher. Either both of them or one higher wall on low ground make a trap, but the left one
  // alone doesn't.
  const Outline left = block(400, 520, 965, 900), right = block(1035, 520, 1600, 900);
  for (const auto& [where, bot, rock, trapped, danger] : {
           Case{"a plain", {1000, 600}, {PLAIN}, false, false},
           {"a pit", {1000, 600}, {PLAIN, left, right}, true, false},
           {"beside a wall", {1000, 600}, {PLAIN, left}, false, false},
           {"low beside a wall",
            {1000, 760},
            {block(0, 760, 2840, 1000), block(400, 660, 965, 900)},
            true,
            false},
           {"an edge", {1000, 600}, {block(0, 600, 1020, 900)}, false, true},
           {"a thin floor", {1000, 890}, {block(0, 890, 2840, 1000)}, false, true},
       }) {
    const BotTerrainSituation situation = BotAI::analyze_terrain_situation(view_of(rock, {{0, bot}}));
    EXPECT_EQ(situation.trapped_in_deep_pit, trapped) << where;
    EXPECT_EQ(situation.bungee_danger, danger) << where;
  }
}

// The rows come in pairs around a limit. The guard is used at 0.38 of full health but not at 0.4,
// and the wind is changed when it blows against the shot, at level 9 but not at level 4.
TEST(BotSituation, asks_for_the_item_that_helps) {
  const std::vector<Outline> pit = {PLAIN, block(400, 520, 965, 900), block(1035, 520, 1600, 900)};
  struct Case {
    std::vector<Outline> rock;
    double health, wind;
    int level;
    BattleDeck deck;
    std::optional<BattleItemId> item;
  };
  for (const auto& [rock, health, wind, level, deck, item] : {
           Case{pit, 0.5, 0, 9, {"teleport", "energy_kit"}, {}},
           {pit, 0.3, 0, 9, {"teleport", "energy_kit"}, "energy_kit"},
           {{PLAIN}, 0.4, 0, 9, {"bungee_guard"}, {}},
           {{PLAIN}, 0.38, 0, 9, {"bungee_guard"}, "bungee_guard"},
           {{PLAIN}, 1, -80, 9, {"wind_change"}, "wind_change"},
           {{PLAIN}, 1, 80, 9, {"wind_change"}, {}},
           {{PLAIN}, 1, -80, 4, {"wind_change"}, {}},
       }) {
    // The target stands to the right, so a wind of -80 is a headwind. Full health is taken as
    // 1200.
    BotView view = view_of(rock, {{0, {1000, 600}}, {4, {2000, 600}}});
    view.mobiles[0].health = 1200 * health;
    view.wind = {wind, 0}, view.target = Seat{4};
    EXPECT_EQ(BotAI::decide_instant_item_before_shot(view, level, deck), item) << health << ' ' << wind;
  }
}

TEST(BotMovement, walks_only_where_the_ground_lets_it) {
  const auto distance = [](const std::vector<Outline>& rock) {
    return BotAI::compute_safe_walkable_distance(view_of(rock, {{0, {1000, 600}}}), 1, 82);
  };
  // The same call meets four grounds: a plain, a wall 40 high right ahead, a drop of 55, and an
  // edge with nothing behind it. The 28 before the drop leaves the bot at 1028, short of the ledge
  // at 1035.
  EXPECT_EQ(distance({PLAIN}), 70);
  EXPECT_EQ(distance({PLAIN, block(1012, 560, 2000, 900)}), 0);
  EXPECT_EQ(distance({block(0, 600, 1035, 1000), block(1035, 655, 2840, 1000)}), 28);
  EXPECT_LT(distance({block(0, 600, 1050, 1000)}), 42);

  Random random(3);
  // The enemy is to the left, but so is the end of the map: the bot must go right, away from both.
  BotView view = view_of({PLAIN}, {{0, {140, 600}}, {4, {60, 600}}});
  view.target = Seat{4};
  const BotMovePlan from_edge = BotAI::decide_tactical_movement(view, true, random);
  EXPECT_TRUE(from_edge.should_move && from_edge.dir == 1);
  // Here the target is far to the right, yet the neighbour 40 away counts for more, so the bot
  // steps left.
  view = view_of({PLAIN}, {{0, {1000, 600}}, {4, {1040, 600}}, {5, {2000, 600}}});
  view.target = Seat{5};
  const BotMovePlan out_of_crowd = BotAI::decide_tactical_movement(view, true, random);
  EXPECT_TRUE(out_of_crowd.should_move && out_of_crowd.dir == -1);
  // The same crowd as before, so it is the lack of fuel that keeps the bot in place.
  view.fuel = 12;
  EXPECT_FALSE(BotAI::decide_tactical_movement(view, true, random).should_move);
  view = view_of({PLAIN}, {{0, {1000, 600}}});
  int steps = 0;
  // With no enemy and no danger a bot still moves now and then, in about 15 of 100 turns. The
  // margin of 40 is some three and a half standard deviations, so another order of random numbers
  // should pass as well.
  for (int turn = 0; turn < 1000; ++turn)
    steps += BotAI::decide_tactical_movement(view, true, random).should_move;
  EXPECT_NEAR(steps, 150, 40);
}

TEST(BotMovement, leaves_a_place_only_for_a_better_one) {
  // The seed is the same in both calls, so the right wall alone makes the difference.
  const auto moves = [](const Outline& right_wall) {
    BotView view = view_of({PLAIN, block(700, 500, 930, 900), right_wall}, {{0, {1000, 600}}});
    Random random(3);
    return BotAI::decide_tactical_movement(view, true, random).should_move;
  };
  EXPECT_FALSE(moves(block(1070, 500, 1300, 900)));  // the floor of this pit is the same everywhere
  // This wall is a ramp that begins at the bot's feet and rises 108 over 200, so steps to the
  // right lead up and out.
  EXPECT_TRUE(moves({{1000, 600}, {1200, 492}, {1300, 492}, {1300, 900}, {1000, 900}}));
}

TEST(BotMovement, takes_its_time) {
  EXPECT_NEAR(BotAI::compute_human_thinking_duration({0, 0}, {1400, 0}, {85, 0}, false), 1.23, 1e-9);
  // The numbers fit a fixed 0.65 plus a part for the change of aim: the flag cuts that part from
  // 0.58 to 0.377 and leaves the 0.65 alone.
  EXPECT_NEAR(BotAI::compute_human_thinking_duration({0, 0}, {1400, 0}, {85, 0}, true), 1.027, 1e-9);
  EXPECT_EQ(BotAI::compute_human_thinking_duration({0, 0}, {0, 0}, {}, false), 0.65);
}

TEST(BotTargets, prefer_whom_it_can_finish_and_spare_its_friends) {
  const auto first = [](const BotView& view) {
    const BotAI::WeaponProfiles weapons = {
        BotAI::get_weapon_ballistic_profile("toy_soldier", WeaponType::SHOT1),
        BotAI::get_weapon_ballistic_profile("toy_soldier", WeaponType::SHOT2),
        BotAI::get_weapon_ballistic_profile("toy_soldier", WeaponType::SS)};
    return BotAI::rank_living_enemies_for_turn(view, weapons, false)[0].enemy->seat;
  };
  // One view is changed step by step, so each check builds on the ones before. Index 2 is seat 4
  // and index 3 is seat 5.
  BotView view = view_of({PLAIN}, {{0, {400, 600}}, {1, {2500, 600}}, {4, {900, 600}}, {5, {900, 600}}});
  EXPECT_EQ(first(view), Seat{4});  // equals by seat
  view.mobiles[3].health = 200;
  EXPECT_EQ(first(view), Seat{5});
  // Health is equal again, but now the friend stands 50 from seat 4, so the farther seat 5 is the
  // better target.
  view.mobiles[3].health = 1200, view.mobiles[1].place = {850, 600}, view.mobiles[3].place = {1500, 600};
  EXPECT_EQ(first(view), Seat{5});
  view.mobiles[2].health = 400, view.mobiles[3].health = 370;  // one hit finishes only the latter
  // The friend is out of the way and seat 4 is much nearer, yet the enemy that can be finished
  // comes first.
  view.mobiles[1].place = {2500, 600}, view.mobiles[3].place = {2300, 600};
  EXPECT_EQ(first(view), Seat{5});
}

TEST(BotTargets, take_the_weapon_that_is_worth_it) {
  using enum WeaponType;
  struct Case {
    double health, enemy_x, wind, ally_x;
    int level;
    bool ss;
    double roll;
    std::vector<WeaponType> order;
  };
  // A health of 300 is within the entry's 320, so a plain shot will do. A friend at 550 stands
  // just in front of the bot, which rules out the stronger weapons; one at 0 is behind it. The
  // last two rows differ in their roll alone and put the limit between 0.44 and 0.46.
  for (const auto& [health, enemy_x, wind, ally_x, level, ss, roll, order] : {
           Case{300, 1400, 0, 0, 20, true, 0, {SHOT1}},
           {350, 1400, 0, 0, 20, true, 0, {SHOT2, SHOT1}},  // nearly finished by a plain shot
           {1200, 1400, 0, 550, 20, true, 0, {SHOT1}},
           {1200, 1400, 0, 0, 20, true, 0.99, {SS, SHOT1}},
           {1200, 1400, 0, 0, 20, false, 0.99, {SHOT2, SHOT1}},
           {1200, 1400, 70, 0, 6, false, 0, {SHOT1}},
           {1200, 1200, 70, 0, 6, false, 0.44, {SHOT2, SHOT1}},
           {1200, 1200, 70, 0, 6, false, 0.46, {SHOT1, SHOT2}},
       }) {
    BotView view = view_of({PLAIN}, {{0, {400, 600}}, {1, {ally_x, 600}}, {4, {enemy_x, 600}}});
    view.wind = {wind, 0};
    // The entry points into `view`, so it mustn't outlive it. The health under test goes in here,
    // while the mobile in the view keeps its own.
    const RankedEnemyEntry entry = {&view.mobiles[2], health, {320, 400, 600}};
    EXPECT_EQ(BotAI::select_weapon_priority_for_enemy(view, entry, level, ss, roll), order) << roll << health;
  }
}

// Aims at where the enemy of this view stands, as a bot does that has found the way there.
struct ShotAtEnemy {
  // Tests give the view and the shot; the rest is built from them. The order of the members
  // matters, as the environment needs the view and the simulator needs the environment.
  const BotView view;
  const AimedShot shot;
  const BotSimEnvironment environment{view};
  const ShotSimulator simulator{
      environment, BotAI::get_weapon_ballistic_profile("toy_soldier", WeaponType::SHOT1)};

  // A new Random for each call makes a shot depend on its arguments alone: the same seed and
  // memory give the same shot.
  BotLockedShot fired_by(int level, std::optional<BallisticMemoryEntry> last, uint64_t seed) const {
    Breath breath;
    return result_of(
        breath,
        BotAI::apply_ballistic_memory_and_safety_lock(breath, simulator, level, shot, last, Random(seed)));
  }
};

TEST(BallisticMemory, closes_in_on_an_enemy_who_stays_and_starts_anew_when_one_moves) {
  // The spread shrinks with the level, from 278.4 to 77.5 at the same distance, and grows with
  // distance and wind.
  EXPECT_NEAR(BotAI::compute_human_first_shot_sigma_px(1, 920, 0), 278.4, 0.1);
  EXPECT_NEAR(BotAI::compute_human_first_shot_sigma_px(12, 920, 0), 77.5, 0.1);
  EXPECT_NEAR(BotAI::compute_human_first_shot_sigma_px(1, 1800, 46), 574.2, 0.1);

  const ShotAtEnemy shot = {view_of({PLAIN}, {{0, {400, 600}}, {4, {1400, 600}}}), {-50, 640, {1400, 600}}};
  double first = 0, third = 0;
  // Three shots in a row, each given the memory of the one before. The seeds are 1000 apart, so no
  // two shots in the whole loop share one.
  for (uint64_t seed = 0; seed < 300; ++seed) {
    const BotLockedShot one = shot.fired_by(9, {}, seed);
    const BotLockedShot two = shot.fired_by(9, one.entry, seed + 1000);
    const BotLockedShot three = shot.fired_by(9, two.entry, seed + 2000);
    EXPECT_EQ(one.entry.shots_at_target, 1);
    EXPECT_EQ(three.entry.shots_at_target, 3);
    EXPECT_TRUE(one.approved && three.entry.used_last_calibration);
    // Absolute values, or errors to both sides would cancel out and hide a wide spread.
    first += std::abs(one.entry.force_error), third += std::abs(three.entry.force_error);
  }
  EXPECT_LT(third, first / 2);

  BallisticMemoryEntry last = shot.fired_by(9, {}, 1).entry;
  // The enemy has moved by 100: at level 9 the count starts again at 1, at level 20 the same
  // memory still holds and it goes on to 2.
  last.target.x += 100;
  EXPECT_EQ(shot.fired_by(9, last, 2).entry.shots_at_target, 1);
  EXPECT_EQ(shot.fired_by(20, last, 2).entry.shots_at_target, 2);  // the better remember longer
}

TEST(BallisticMemory, turns_an_error_around_that_would_hurt_the_bot_or_refuses_the_shot) {
  // So near that every shot too short is dangerous.
  const ShotAtEnemy near = {view_of({PLAIN}, {{0, {400, 600}}, {4, {540, 600}}}), {-75, 370, {540, 600}}};
  int approved = 0;
  for (uint64_t seed = 0; seed < 100; ++seed) {
    const BotLockedShot shot = near.fired_by(3, {}, seed);
    if (!shot.approved) continue;
    ++approved;
    // Flies the approved shot once more, with its error in it, to prove that it spares the bot.
    EXPECT_TRUE(near.simulator.fly(BotAI::simulated(near.simulator, shot.shot)).safe_self);
  }
  // Both limits are needed: a lock that refused nearly everything would pass the loop above, and
  // so would one that never had to refuse.
  EXPECT_GT(approved, 50);
  EXPECT_LT(approved, 100);  // the others hurt it either way
}

}  // namespace
