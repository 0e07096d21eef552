/*
 * Plays the beginner tutorial from its first card to its last in a real match without a window.
 * Phone holds what is slow to make, and each Lesson builds a match and its tutorial on it.
 * does_step acts as the current card asks, then lets the match run until the tutorial has moved
 * on, and the tests check hits, wind and turns on the way. Time passes only through match steps,
 * so whatever is waited for needs plays_on or waits_for.
 */
#include "battle/tutorial/beginner_tutorial.h"

#include <gtest/gtest.h>

#include "ai/bot_tactical_brain.h"
#include "battle/setup/rules/battle_map.h"
#include "engine/rehearsal.h"
#include "profile/global_game.h"

namespace {

using enum BeginnerTutorial::Step;
constexpr Seat PLAYER = BeginnerTutorial::PLAYER, TARGET = BeginnerTutorial::TARGET;
// The longest that waits_for goes on, in time of the match and not of the clock on the wall.
constexpr Seconds PATIENCE = 40;

// Shared by all lessons, for it takes long to make.
struct Phone {
  // The order of these members matters: the app comes from the rehearsal, and the maps and the
  // game are built from the app.
  Rehearsal rehearsal;
  App app = rehearsal.app();
  MapLoader maps{app.resources};
  Own<GlobalGame> game{GlobalGame::Surroundings{app.stage, app.player_files, app.device, app.random}};

  MatchSetup lesson_with(MobileId mobile) {
    // The match has to be configured before its setup is taken; the mobile is then replaced in the
    // setup alone.
    game->configure_beginner_tutorial_match();
    MatchSetup setup = take_match_setup(*game, app.random);
    setup.seats[PLAYER].character_id = mobile;
    return setup;
  }
};

struct Lesson {
  const MatchSetup setup;
  Own<Match> match;
  // Made from the match, so it has to stand below it. It exists before the constructor's body
  // starts the match and thus misses nothing of it.
  Own<BeginnerTutorial> tutorial{*match};

  Lesson(Phone& phone, MobileId mobile)
      : setup(phone.lesson_with(mobile)),
        match(setup, load_battle_map(phone.maps, setup.map, setup.seed), initialize_all_match_bots) {
    match->start();
  }
  const VehicleBase& own() const { return *match->mobiles[PLAYER]; }
  const VehicleBase& target() const { return *match->mobiles[TARGET]; }
  auto step() const { return tutorial->current_step(); }

  void plays_on(Seconds time) {
    for (int tick = 0; tick < ticks(time); ++tick) match->step();
  }
  bool waits_for(const std::function<bool()>& happened) {
    // Asks before each tick, so nothing is played if it has happened already. It is asked once
    // more at the end, so the question must not change anything.
    for (int tick = 0; tick < ticks(PATIENCE) && !happened(); ++tick) match->step();
    return happened();
  }
  void fires() {
    match->fire(
        {.seat = PLAYER,
         .angle = own().get_real_shoot_angle(),
         .force = tutorial->ideal_force() * MAX_SHOOT_FORCE});
  }

  // Does what the current card asks for. True if that has led to the next step.
  bool does_step() {
    // Kept from the start, because the step may change in the middle of a try, and the branches
    // below must go on with the card that was read.
    const auto before = step();
    const auto has_passed = [&] { return step() != before; };
    // Passing the step ends the wait as well; otherwise a finished step would cost the time until
    // the player's next turn.
    const auto may_act = [&] { return match->may_act(PLAYER) || has_passed(); };
    if (before == WEATHER) tutorial->show_completion_card();
    // The step is checked on both sides of the wait, since it may pass while waiting, and a
    // further deed would then belong to the next card. Eight tries without success make the result
    // false.
    for (int tries = 0; tries < 8 && !has_passed() && waits_for(may_act) && !has_passed(); ++tries) {
      if (before == MOVE) {
        // Every other try goes back, so an obstacle or an edge on one side does not use up all
        // tries.
        match->drive(PLAYER, tries % 2 ? -1 : 1);
        plays_on(0.5);
        match->drive(PLAYER, 0);
      } else if (before == ANGLE) {
        plays_on(0.5);
        // Turns towards -45 degrees by 2.5 at a time: from -30 to -32.5, and from -60 to -57.5.
        match->turn_cannon(PLAYER, own().aim().current_angle() < -45 ? 2.5 : -2.5);
      } else if (before == WEAPON) {
        match->choose_weapon(PLAYER, WeaponType::SHOT2);
      } else {
        // Earlier deeds may have armed the dual shot already, and then the item must not be used
        // again.
        if (before == ITEM && !tutorial->was_dual_armed()) match->use_item(PLAYER, "dual");
        fires();
        waits_for([&] { return !match->flow.is_shot_open(); });
      }
      // Gives the tutorial some ticks to notice the deed before the step is compared.
      plays_on(0.1);
    }
    return has_passed();
  }
};

// GoogleTest makes a new fixture for each test, so a Phone is shared by the lessons of one test
// and not between tests.
struct BeginnerTutorialTest : testing::Test {
  Phone phone;
};

}  // namespace

TEST_F(BeginnerTutorialTest, leads_to_hits_with_every_mobile_if_its_cards_are_followed) {
  for (const MobileId mobile : MobileId::all()) {
    SCOPED_TRACE(mobile->id);
    Lesson lesson(phone, mobile);
    // Indexed by the step in which a hit lands, so its size must exceed the highest step.
    std::vector<int> hits_in_step(8);
    phone.app.stage.listen(lesson.target().hit, [&](const Hit& hit) {
      hits_in_step[lesson.step()] += hit.shown > 0 && hit.by == PLAYER;
    });
    for (const auto step : {MOVE, ANGLE, SHOOT, WEAPON, ITEM, WEATHER}) {
      ASSERT_EQ(lesson.step(), step);
      if (step == SHOOT) EXPECT_EQ(lesson.match->rules.wind().current_wind(), Vec());
      if (step == WEAPON) EXPECT_EQ(lesson.match->rules.wind().get_classic_wind_display_value(), 3);
      // Taken before the step, to show that the target got no turn between the player's shot and
      // the next card.
      const int turns = lesson.match->combatants[TARGET].turns;
      ASSERT_TRUE(lesson.does_step()) << int(step);
      if (step == SHOOT)
        EXPECT_EQ(lesson.match->combatants[TARGET].turns, turns);  // the player is next again
    }
    EXPECT_EQ(lesson.step(), COMPLETED);
    EXPECT_GE(hits_in_step[SHOOT], 1);
    // A dual shot strikes twice, hence two hits where the plain shot needs one.
    EXPECT_GE(hits_in_step[ITEM], 2);
    EXPECT_EQ(lesson.match->safety_nets(), 0);
  }
}

TEST_F(BeginnerTutorialTest, leads_to_a_hit_though_the_cannon_was_turned_too_far) {
  Lesson lesson(phone, "sky_diver");
  ASSERT_TRUE(lesson.does_step());
  lesson.plays_on(0.5);
  // Turning goes on for three seconds, past the point at which the angle card is content. The shot
  // that follows must still hit, with the force that the tutorial names for this angle.
  for (int tick = 0; tick < ticks(3); ++tick) lesson.match->turn_cannon(PLAYER, -0.5), lesson.match->step();
  ASSERT_EQ(lesson.step(), SHOOT);
  int hits = 0;
  phone.app.stage.listen(lesson.target().hit, [&](const Hit&) { ++hits; });
  ASSERT_TRUE(lesson.does_step());
  EXPECT_GT(hits, 0);
}

// Beginners do anything at random, and then what the cards ask for. Other seeds with --gtest_shuffle.
TEST_F(BeginnerTutorialTest, can_be_finished_whatever_was_done_before) {
  constexpr int BEGINNERS = 50, DEEDS = 80;
  // random_seed() is 0 unless tests are shuffled, so an ordinary run uses 1 and repeats the same
  // deeds.
  Random random(uint64_t(testing::UnitTest::GetInstance()->random_seed()) + 1);
  for (int beginner = 0; beginner < BEGINNERS; ++beginner) {
    SCOPED_TRACE(beginner);
    Lesson lesson(phone, MobileId::all()[size_t(random.pick(MobileId::COUNT))]);
    Match& match = *lesson.match;
    // Deeds are done without asking whether the player may act, so some come at the wrong time on
    // purpose. They stop at the weather card, so that the end is left to does_step.
    for (int deed = 0; deed < DEEDS && lesson.step() < WEATHER; ++deed) {
      const BattleDeck& deck = match.combatants[PLAYER].deck;
      switch (random.pick(6)) {
        case 0:
          match.drive(PLAYER, random.pick(3) - 1);
          break;
        case 1:
          match.turn_cannon(PLAYER, random.between(-40, 40));
          break;
        case 2:
          match.choose_weapon(PLAYER, WeaponType(1 + random.pick(3)));
          break;
        case 3:
          if (const auto item = deck[size_t(random.pick(4))]) match.use_item(PLAYER, *item);
          break;
        case 4:
          if (random.chance(0.5)) lesson.fires();
          break;
        case 5:
          match.fire(
              {.seat = PLAYER,
               .angle = lesson.own().get_real_shoot_angle(),
               .force = random.between(MIN_SHOOT_FORCE, MAX_SHOOT_FORCE)});
      }
      lesson.plays_on(random.between(0, 1.5));
    }
    // The last deed may have left the mobile driving, which would go on during the cards.
    match.drive(PLAYER, 0);
    while (lesson.step() < COMPLETED) ASSERT_TRUE(lesson.does_step()) << int(lesson.step());
    EXPECT_EQ(match.safety_nets(), 0);
  }
}
