/*
 * Plans turns for a bot on small made-up battlefields and judges what comes out: angle, force,
 * weapon, item and target. The helpers build a fresh brain, put items into a copied view and
 * compare two plans. Where a plan's effect matters, the test flies the shot again in a
 * ShotSimulator built from the same view and looks at where it lands. Since planning leaves the
 * brain's memory alone, a test that needs memory must call remember itself.
 */
#include "ai/bot_tactical_brain.h"

#include "ai/shot_simulator.h"
#include "views.h"

namespace {

// A new brain for each call, so plans made through it share no memory. Tests that need one brain
// across turns keep their own.
BotTacticalBrain brain(int level = 14) {
  return {{.level = level}, 0, 5};
}
// Takes the view by value, so the caller's own deck stays as it was.
BotView with(const BattleDeck& items, BotView view) {
  view.deck = BotAI::sanitize_unique_4_items(items, true);
  return view;
}
// Angle and force are compared exactly, without tolerance: the same input has to give the same
// numbers to the last bit.
bool alike(const BotShotPlan& one, const BotShotPlan& other) {
  return one.angle == other.angle && one.force == other.force && one.weapon == other.weapon &&
         one.item == other.item && one.target == other.target && one.think_duration == other.think_duration;
}

TEST(BotTacticalBrain, finds_the_same_however_its_thinking_is_cut_up) {
  const Outline hill = {{900, 600}, {1000, 250}, {1100, 600}};
  for (int turn = 0; turn < 12; ++turn) {
    BotView view =
        view_of({PLAIN, hill}, {{0, {500, 600}}, {1, {1500, 600}}, {4, {1600, 600}}, {5, {700, 600}}});
    // Over twelve turns the wind grows from 0 to 110 and the cooldown runs 0, 1, 2. On turns 0, 4
    // and 8 the ally is also weak, which brings other choices into play.
    view.turn = turn, view.ss_cooldown = turn % 3, view.wind = {10 * turn, 0};
    if (turn % 4 == 0) view.mobiles[1].health = 300;
    const BotShotPlan at_once = brain().plan_bot_shot_turn(view);
    BotTacticalBrain slow = brain();
    const std::unique_ptr<BotThinking> thinking = slow.plan_bot_shot_turn_async(view);
    // The callback says yes on odd calls and no on even ones, so the thinking has to stop and
    // resume again and again. More than 50 rests prove that it really was cut up.
    int rests = 0, flights = 0;
    view.mobiles.clear();  // it has a copy
    while (!thinking->go_on([&] { return ++flights % 2 == 1; })) ++rests;
    EXPECT_TRUE(alike(at_once, thinking->plan())) << turn;
    EXPECT_GT(rests, 50);
  }
  const BotView view = view_of({PLAIN}, {{0, {500, 600}}, {4, {1600, 600}}});
  BotTacticalBrain dropped = brain();
  // The thinking is a temporary here and is destroyed half done, right after its first pause.
  EXPECT_FALSE(dropped.plan_bot_shot_turn_async(view)->go_on([] { return false; }));
}

TEST(BotTacticalBrain, always_fires_while_an_enemy_lives) {
  const std::vector<std::pair<int, Vec>> duel = {{0, {500, 600}}, {4, {1600, 600}}};
  // Y grows downwards, so rock from 300 to 1000 leaves both mobiles at 600 buried 300 deep. The
  // destroyed field has no rock at all.
  BotView buried = view_of({block(0, 300, 2840, 1000)}, duel), weightless = view_of({PLAIN}, duel);
  BotView blown_up = view_of({PLAIN}, duel), destroyed = view_of({}, duel), heavy = view_of({PLAIN}, duel);
  weightless.gravity = 0;
  blown_up.wind = {90, -400};
  heavy.gravity = 4000;
  // An ally 40 to the left and an enemy 40 to the right, so a shot at the enemy is dangerous to
  // its own side too. A valid plan must come out all the same.
  const BotView close = view_of({PLAIN}, {{0, {500, 600}}, {1, {460, 600}}, {4, {540, 600}}});
  for (BotView view : {buried, weightless, blown_up, destroyed, heavy, close})
    for (const int level : {1, 24}) {
      view.already_used_instant_item = true;  // so there's no teleport
      const BotShotPlan plan = brain(level).plan_bot_shot_turn(view);
      EXPECT_TRUE(plan.valid);
      EXPECT_TRUE(std::isfinite(plan.angle) && plan.force >= 70 && plan.force <= 1060);
    }
  // Without an enemy there's nobody to aim at, and the plan must say so through valid.
  EXPECT_FALSE(brain().plan_bot_shot_turn(view_of({PLAIN}, {{0, {500, 600}}})).valid);
}

TEST(BotTacticalBrain, has_a_sound_plan_on_any_battlefield) {
  // A fixed seed, so a failing i can be repeated. The draws build on each other, though: a new one
  // in the loop changes the battlefields that follow.
  Random random(9);
  for (int i = 0; i < 300; ++i) {
    std::vector<Outline> rock;
    for (int left = i % 30; left > 0; --left) {
      const double x = random.between(-300, 3100), y = random.between(0, 1100);
      rock.push_back(block(x, y, x + random.between(1, 900), y + random.between(1, 400)));
    }
    // The places are left empty because the loop below overwrites them, partly with places outside
    // the world.
    BotView view = view_of(rock, {{0, {}}, {1, {}}, {2, {}}, {4, {}}, {5, {}}});
    for (BotView::Mobile& it : view.mobiles) {
      it.place = {random.between(-500, 3300), random.between(-500, 1300)};
      it.mobile = MobileId::all()[size_t(i) % MobileId::COUNT];
      it.health = random.between(0.1, 1200), it.tilt = random.between(-1.5, 1.5);
    }
    view.wind = {random.between(-400, 400), random.between(-600, 600)};
    // Gravity may come out negative here, so a shot need not come down. The limits on angle and
    // force have to hold even then.
    view.gravity = random.between(-200, 1500), view.phase = WeatherPhase(i % 8), view.turn = i;
    const BotShotPlan plan = brain(1 + i % 24).plan_bot_shot_turn(view);
    ASSERT_TRUE(plan.valid && std::isfinite(plan.angle) && plan.force >= 70 && plan.force <= 1060) << i;

    // The plan's real angle is turned into the cannon's local one and read back. Weapon and facing
    // are set first because to_local is given just the angle and the tilt; the rest has to come
    // from the cannon's state. A difference would mean that the cannon points elsewhere than the
    // bot means to fire.
    Aim cannon(view.own().mobile);
    cannon.choose_weapon(plan.weapon, plan.item && (*plan.item)->type != BattleItemType::SHOT_MODIFIER);
    cannon.set_facing(plan.faces_right);
    cannon.set_current_angle(cannon.to_local(plan.angle, view.own().tilt));
    EXPECT_NEAR(cannon.get_real_shoot_angle(view.own().tilt), plan.angle, 1e-6) << i;  // it's seen to aim so
  }
}

TEST(BotTacticalBrain, throws_heal_pots_to_weak_allies_where_no_enemy_would_get_them) {
  // Mobiles stand in the order given here, so index 3 is the enemy in seat 4. Seat 2 is farther
  // off than seat 1 but weaker, 300 against 500, and should get the pot first.
  BotView view = view_of({PLAIN}, {{0, {500, 600}}, {1, {1000, 600}}, {2, {1500, 600}}, {4, {2500, 600}}});
  view.mobiles[1].health = 500, view.mobiles[2].health = 300;
  BotShotPlan plan = brain().plan_bot_shot_turn(with({"dual_plus"}, view));
  EXPECT_EQ(plan.item, std::optional<BattleItemId>("dual_plus"));
  EXPECT_EQ(plan.target, Seat{2});
  view.mobiles[3].place = view.mobiles[2].place + Vec(-4, 0);  // an enemy would take it
  plan = brain().plan_bot_shot_turn(with({"dual_plus"}, view));
  EXPECT_EQ(plan.target, Seat{1});
  // Reads the view by reference, so the changes below count at its next call.
  const auto heals = [&] {
    return brain().plan_bot_shot_turn(with({"dual_plus"}, view)).item ==
           std::optional<BattleItemId>("dual_plus");
  };
  // Of 1200 health, 700 brings no pot and 500 does, so the limit lies somewhere between them. The
  // enemy still stands beside seat 2, who is now in full health.
  view.mobiles[1].health = 700, view.mobiles[2].health = 1200;  // they are well enough
  EXPECT_FALSE(heals());
  view.mobiles[1].health = 500;
  EXPECT_TRUE(heals());
  // The ally is as weak as before; the used-up instant item alone must hold the pot back.
  view.already_used_instant_item = true;
  EXPECT_FALSE(heals());
}

TEST(BotTacticalBrain, fires_twice_at_whom_one_shot_wont_finish) {
  // The same duel twice: 1200 health is worth the item, while 100 would be a waste of it.
  for (const double health : {1200, 100}) {
    BotView view = view_of({PLAIN}, {{0, {500, 600}}, {4, {1400, 600}}});
    view.mobiles[1].health = health, view.ss_cooldown = 3;
    const BotShotPlan plan = brain(20).plan_bot_shot_turn(with({"dual"}, view));
    EXPECT_EQ(plan.item == std::optional<BattleItemId>("dual"), health > 1000);
  }
}

TEST(BotTacticalBrain, aims_past_an_enemy_beside_whom_its_friend_stands) {
  // The ally stands 80 before or 80 behind the enemy at 1400, so the side to aim for changes with
  // it.
  for (const double ally : {1320.0, 1480.0}) {
    int hits_far_side = 0;
    for (int turn = 0; turn < 10; ++turn) {
      BotView view = view_of({PLAIN}, {{0, {500, 600}}, {1, {ally, 600}}, {4, {1400, 600}}});
      view.turn = turn;
      const BotShotPlan plan = brain(24).plan_bot_shot_turn(view);
      const BotSimEnvironment environment(view);
      const ShotSimulator shell(environment, BotAI::get_weapon_ballistic_profile("toy_soldier", plan.weapon));
      // Flown at a far target, so that the enemy at 1400 isn't the one aimed at and hit_pos tells
      // the side.
      const Vec hit =
          shell.fly({.real_angle = plan.angle, .force = plan.force, .target = {2600, 600}}).hit_pos;
      // With the ally at 1320 a hit beyond 1400 counts; with the ally at 1480, one at 1400 or
      // before it. Eight of ten turns must agree, which leaves room for a few plans that differ.
      hits_far_side += (hit.x > 1400) == (ally < 1400);
    }
    EXPECT_GE(hits_far_side, 8) << ally;
  }
}

TEST(BotTacticalBrain, throws_itself_out_of_a_pit_and_at_nobody) {
  // Two blocks with their tops at 450 leave a gap from 965 to 1035 above the ground at 600: a pit
  // 70 wide and 150 deep, with the bot at its bottom.
  BotView view = view_of(
      {PLAIN, block(100, 450, 965, 900), block(1035, 450, 2700, 900)}, {{0, {1000, 600}}, {4, {2000, 450}}});
  view = with({"teleport"}, view);
  BotTacticalBrain bot = brain();
  EXPECT_FALSE(bot.decide_tactical_movement(view, false).should_move);
  const auto landing = [&] {
    const BotShotPlan plan = bot.plan_bot_shot_turn(view);
    EXPECT_EQ(plan.item, std::optional<BattleItemId>("teleport"));
    const BotSimEnvironment environment(view);
    const ShotSimulator capsule(
        environment, BotAI::get_weapon_ballistic_profile("toy_soldier", WeaponType::SHOT1, "teleport"));
    const ShotSimResult result =
        capsule.fly({.real_angle = plan.angle, .force = plan.force, .target = {2000, 420}});
    EXPECT_TRUE(result.hit_terrain);
    // Above 500 means up on the ledge at 450. The floor of the pit, at 600, would fail.
    EXPECT_LT(result.hit_pos.y, 500);
    return result.hit_pos;
  };
  const Vec first = landing();
  // The copy brings the enemy's team and health along. Placed on the first landing, it must drive
  // the next one at least 200 away.
  view.mobiles.push_back(view.mobiles[1]);
  view.mobiles[2].seat = Seat{5}, view.mobiles[2].place = first;
  EXPECT_GE((landing() - first).length(), 200);
  view.mobiles[2].seat = Seat{1}, view.mobiles[2].team = Team::A;  // an ally; too near, both look like one
  EXPECT_GE((landing() - first).length(), 80);

  // The same brain has chosen the teleport three times by now; with none left in the deck it must
  // turn to something else.
  BattleItems::consume_item(view.deck, "teleport");
  EXPECT_NE(bot.plan_bot_shot_turn(view).item, std::optional<BattleItemId>("teleport"));
}

TEST(BotTacticalBrain, clears_its_way_to_whom_it_cant_reach) {
  // A roof from 300 to 450 over two walls, each 20 thick, shuts the enemy in on both sides and
  // above.
  const std::vector<Outline> bunker = {
      PLAIN, block(1400, 300, 1800, 450), block(1400, 450, 1420, 600), block(1780, 450, 1800, 600)};
  BotTacticalBrain bot = brain();
  const BotView view = with({"dual"}, view_of(bunker, {{0, {500, 600}}, {4, {1600, 600}}}));
  const BotShotPlan plan = bot.plan_bot_shot_turn(view);
  EXPECT_EQ(plan.weapon, WeaponType::SHOT1);
  const BotSimEnvironment environment(view);
  const ShotSimulator shell(
      environment, BotAI::get_weapon_ballistic_profile("toy_soldier", WeaponType::SHOT1));
  const ShotSimResult shot =
      shell.fly({.real_angle = plan.angle, .force = plan.force, .target = {1600, 600}});
  // The bunker spans 1400 to 1800, so 1200 to 2000 takes in its walls and a little ground before
  // and behind.
  EXPECT_NEAR(shot.hit_pos.x, 1600, 400);
}

TEST(BotTacticalBrain, strikes_whoever_stands_beside_it) {
  // The enemy is 35 away on a narrow pillar, so a hit on it is also a hit close to the bot.
  BotView view = view_of({block(900, 500, 1100, 1000)}, {{0, {1000, 500}}, {4, {1035, 500}}});
  view.already_used_instant_item = true;
  const auto miss = [&] {
    const BotShotPlan plan = brain().plan_bot_shot_turn(view);
    const BotSimEnvironment environment(view);
    const ShotSimulator shell(environment, BotAI::get_weapon_ballistic_profile("toy_soldier", plan.weapon));
    return shell.fly({.real_angle = plan.angle, .force = plan.force, .target = {1035, 500}}).dist_to_target;
  };
  EXPECT_LT(miss(), 46);
  view.mobiles[0].health = 100;  // that would be its end
  EXPECT_GT(miss(), 46);
}

TEST(BotTacticalBrain, learns_from_shots_that_left_and_from_no_others) {
  BotView view = view_of({PLAIN}, {{0, {500, 600}}, {4, {1600, 600}}});
  BotTacticalBrain bot = brain();
  const BotShotPlan first = bot.plan_bot_shot_turn(view);
  // Planning twice gives the same plan, so the planning itself must not count as a shot.
  EXPECT_TRUE(alike(first, bot.plan_bot_shot_turn(view)));
  bot.remember(first);
  view.turn = 2;
  // This is the third plan but just one was remembered. A count of plans would give 3; the
  // expected 2 goes with the one shot that left.
  EXPECT_EQ(bot.plan_bot_shot_turn(view).aimed->shots_at_target, 2);
}

TEST(BotTacticalBrain, notices_what_a_plan_no_longer_fits) {
  const BotView before = view_of({PLAIN}, {{0, {500, 600}}, {4, {1600, 600}}, {5, {2200, 600}}});
  BotTacticalBrain bot = brain();
  const BotShotPlan plan = bot.plan_bot_shot_turn(before);
  ASSERT_EQ(plan.target, Seat{4});
  // Starts from a fresh copy each time, so the changes below don't add up.
  const auto holds = [&](auto change) {
    BotView view = before;
    change(view);
    return bot.still_holds(plan, view);
  };
  // The target may drift by 3 but not by 5. How far another enemy moves doesn't matter, though its
  // disappearance does.
  EXPECT_TRUE(holds([](BotView& it) { it.mobiles[1].place.x += 3, it.mobiles[2].place.x += 99; }));
  EXPECT_FALSE(holds([](BotView& it) { it.mobiles[1].place.x += 5; }));
  EXPECT_FALSE(holds([](BotView& it) { it.mobiles[0].place.y += 5; }));
  EXPECT_FALSE(holds([](BotView& it) { it.mobiles.pop_back(); }));
  EXPECT_FALSE(holds([](BotView& it) { ++it.columns.revision; }));
  EXPECT_FALSE(holds([](BotView& it) { it.phase = WeatherPhase::FORCE; }));
  EXPECT_FALSE(holds([](BotView& it) { it.wind.x += 1; }));
}

}  // namespace
