/*
 * Puts a bot with fixed decisions in the rival seat and watches how the driver carries them out:
 * driving, planning, charging and firing. Since the brain is known beforehand, whatever differs
 * from its plan comes from the driver or the match. The last test takes the normal bots instead,
 * and kills one at many moments of its turn.
 */
#include "arena.h"

namespace {

// Always drives to the right, and fires one fixed shot. The first time that it's asked whether its plan still
// holds, it says no.
struct Stubborn : BotTacticalBrain {
  int* checks;  // of its plan
  BotShotPlan plan = {.valid = true, .angle = -178, .force = 400, .think_duration = 0.5};

  Stubborn(const BotSeat& seat, int* checks) : BotTacticalBrain(seat, 0, 1), checks(checks) {}
  std::optional<BattleItemId> decide_instant_item_before_shot(const BotView&) override { return {}; }
  BotMovePlan decide_tactical_movement(const BotView&, bool) override { return {true, 1, 115}; }
  std::unique_ptr<BotThinking> plan_bot_shot_turn_async(const BotView&) override {
    // The plan is there from the start, so no search can change it or draw it out.
    struct Ready : BotThinking {
      BotShotPlan ready;
      bool go_on(const Pace&) override { return true; }
      const BotShotPlan& plan() const override { return ready; }
    };
    auto thinking = std::make_unique<Ready>();
    thinking->ready = plan;
    return thinking;
  }
  // With a counter that starts at 0, the first call makes it 1 and says no, and the second makes
  // it 2 and says yes. A start at 1 gives yes at once. The counter lies outside, where the test
  // can read it after the brain has been handed over.
  bool still_holds(const BotShotPlan&, const BotView&) const override { return ++*checks > 1; }
};

TEST(BotDriver, stops_before_a_cliff_and_fires_all_the_same) {
  int checks = 0;
  Arena arena(MatchRuleMode::SCORE, 1, [&](const std::vector<BotSeat>& seats, int, uint64_t) {
    BotMinds minds;
    minds[Seat{4}] = std::make_unique<Stubborn>(seats[0], &checks);
    return minds;
  });
  arena.put(Seat{0}, 600);
  arena.put(Seat{4}, 1400);
  // Ten holes of radius 60, from y 450 to 855, overlap into one shaft. Its left edge is at x 1460,
  // which the bot must not reach on its way from 1400.
  for (int depth = 0; depth < 10; ++depth) arena.field().terrain.destroy_area({1520, 450 + 45.0 * depth}, 60);
  arena.fire(-90, 1000);
  ASSERT_TRUE(arena.next_turn_comes(20));
  ASSERT_TRUE(arena.match->rules.is_turn_of(Seat{4}));
  const int turn = arena.match->rules.turns_started();
  ASSERT_TRUE(arena.until([&] { return arena.match->flow.shooter() == Seat{4}; }, 5));
  EXPECT_EQ(arena.match->rules.turns_started(), turn);
  EXPECT_GT(arena.mobile(Seat{4}).place().x, 1405);
  EXPECT_LT(arena.mobile(Seat{4}).place().x, 1460);
  // Both lives are left, so the bot didn't fall into the shaft.
  EXPECT_EQ(arena.match->rules.score_lives(Team::B), 2);
  EXPECT_EQ(checks, 1);  // it made a new plan, and didn't ask again
  // The shot flies as planned, although the cannon can't point there.
  EXPECT_EQ(arena.match->flow.last_volley().angle, -178);
  EXPECT_NE(arena.mobile(Seat{4}).get_real_shoot_angle(), -178);
}

struct Charge : Living {
  bool is_seen = false;
  Charge(const Schedule& schedule, const VehicleBase& mobile) : Living(schedule) {
    // The signal carries no value when a charge ends, which makes is_seen false again.
    listen(mobile.charging, [this](std::optional<double> how_far) { is_seen = how_far.has_value(); });
  }
};

TEST(BotDriver, starts_its_turn_again_after_the_match_has_waited_for_a_player) {
  int checks = 1;
  Arena arena(MatchRuleMode::SCORE, 1, [&](const std::vector<BotSeat>& seats, int, uint64_t) {
    BotMinds minds;
    minds[Seat{4}] = std::make_unique<Stubborn>(seats[0], &checks);
    return minds;
  });
  const Own<Charge> charge{arena.match->time(), arena.mobile(Seat{4})};
  arena.fire(-90, 1000);
  ASSERT_TRUE(arena.until([&] { return charge->is_seen; }, 20));
  arena.match->wait_for(Seat{0}, true);
  EXPECT_FALSE(charge->is_seen);
  // The half minute goes by without a shot from the bot and without the loss of its turn.
  arena.step(ticks(30));
  EXPECT_EQ(arena.match->flow.shooter(), Seat{0});
  EXPECT_TRUE(arena.match->rules.is_turn_of(Seat{4}));
  arena.match->wait_for(Seat{0}, false);
  EXPECT_TRUE(arena.until([&] { return arena.match->flow.shooter() == Seat{4}; }, 5));
}

// A late shot from another device may hit the bot at any moment.
TEST(BotDriver, plays_its_turn_although_it_dies_in_it_and_comes_back) {
  // Fifty matches, with the hit from tick 0 to tick 147 of the bot's turn.
  for (int moment = 0; moment < 150; moment += 3) {
    Arena arena(MatchRuleMode::SCORE);
    arena.fire(-90, 1000);
    ASSERT_TRUE(arena.next_turn_comes(20));
    ASSERT_TRUE(arena.match->rules.is_turn_of(Seat{4}));
    arena.step(moment);
    arena.mobile(Seat{4}).take_damage(1e6);
    EXPECT_TRUE(arena.next_turn_comes(30)) << moment;
    // The bot must have fired after its return, and not merely have let the turn pass.
    EXPECT_EQ(arena.match->flow.shooter(), Seat{4}) << moment;
    EXPECT_EQ(arena.match->safety_nets(), 0) << moment;
  }
}

}  // namespace
