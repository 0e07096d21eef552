/*
 * Plays deaths, falls and departures on a RuleTable and checks who is out, whose turn it is and
 * who wins. Deaths and falls are set up directly on the mobiles and take effect with the next
 * step(), so the expectations follow a step. Several things brought about before one step() count
 * as having happened in the same tick, which the draws and the tag swap depend on.
 */
#include "rule_table.h"

namespace {

using enum EliminationReason;
using enum MatchRuleMode;

// Also while the new mobile still drops from the sky, but not before an open shot is closed. Without a shot
// the turn costs as much as the quickest one.
TEST(Falls, of_the_player_on_turn_end_it) {
  for (const bool shot_open : {false, true}) {
    RuleTable match({Seat{0}, Seat{1}, Seat{4}, Seat{5}}, SCORE, 3);
    match.rules.start_match();
    match.shot_open = shot_open;
    match.drop_into_abyss(Seat{0});
    match.step();
    match.moving = true;
    EXPECT_EQ(match.respawned, std::vector{Seat{0}});
    EXPECT_EQ(match.rules.is_turn_active(), shot_open);
    // 180 is the least that a shot costs. The single tick of thinking time would add 8/60, which
    // rounds to 0.
    EXPECT_EQ(match.mobile(Seat{0}).delay(), shot_open ? 0 : 180);
    if (shot_open) {
      match.step(ticks(30));  // however long it flies
      EXPECT_EQ(match.rules.current_player(), Seat{0});
      match.mobile(Seat{0}).add_delay(200);  // as the shot does
      match.shot_open = false;
      match.rules.end_current_turn();
    }
    // Movement has to stop first, or the next turn would wait beyond the usual 0.8 s. Seat 4
    // follows since its starting delay is 10, while seat 0 now has 180 or 200.
    match.moving = false;
    match.step(ticks(0.8));
    EXPECT_TRUE(match.rules.is_turn_of(Seat{4}));
    EXPECT_EQ(match.rules.safety_nets(), 0);
  }
}

TEST(Victory, is_a_draw_when_one_tick_takes_the_last_of_both_teams) {
  struct Case {
    MatchRuleMode mode;
    std::vector<Seat> dead;
    bool is_over;
    std::optional<Team> winner;
  };
  for (const Case& it : {
           Case{SOLO, {Seat{0}}, true, Team::B},
           Case{SOLO, {Seat{4}}, true, Team::A},
           Case{SOLO, {Seat{0}, Seat{4}}, true, {}},
           Case{SCORE, {Seat{0}, Seat{4}}, false, {}},
       }) {
    RuleTable match({Seat{0}, Seat{4}}, it.mode);
    match.rules.start_match();
    for (const Seat seat : it.dead) match.kill(seat);
    match.step();
    EXPECT_EQ(match.rules.is_game_over(), it.is_over);
    EXPECT_EQ(match.rules.winner(), it.winner);
    // In SCORE each team has two lives here. The first deaths leave one each and the match goes
    // on; the second ones take both teams to 0 in the same tick, so nobody wins.
    if (it.is_over) continue;
    for (const Seat seat : it.dead) match.kill(seat);  // their last lives
    match.step();
    EXPECT_TRUE(match.rules.is_game_over());
    EXPECT_EQ(match.rules.winner(), std::nullopt);
  }
}

TEST(Lives, are_shared_by_a_team_and_its_last_one_ends_it) {
  RuleTable match({Seat{0}, Seat{1}, Seat{4}, Seat{5}}, SCORE, 3);
  match.rules.start_match();
  for (const Seat seat : {Seat{4}, Seat{5}}) {
    match.kill(seat);
    match.step();
    EXPECT_TRUE(match.mobile(seat).is_alive());
  }
  EXPECT_EQ(match.rules.score_lives(Team::B), 1);
  match.kill(Seat{4});
  match.step();
  // Only seat 4 died. Seat 5 is alive after its return but goes out with its team's lives, hence
  // the different reason.
  EXPECT_EQ(match.combatants[Seat{4}].ended, VIDA_ZERO);
  EXPECT_EQ(match.combatants[Seat{5}].ended, SCORE_ZERADO);
  EXPECT_EQ(match.rules.winner(), Team::A);
  EXPECT_EQ(match.rules.score_lives(Team::A), 3);
  EXPECT_EQ(match.rules.score_lives(Team::B), 0);
}

// Neither that of the player on turn, even if it's told twice, nor one between turns.
TEST(Deaths, cost_nobody_else_a_turn) {
  RuleTable match({Seat{0}, Seat{1}, Seat{4}, Seat{5}});
  match.rules.start_match();
  match.kill(Seat{0});
  // kill() has already noted this death, so this is the second report of it.
  match.rules.note_death(Seat{0});
  match.step();
  EXPECT_TRUE(match.rules.is_turn_of(Seat{4}));
  match.mobile(Seat{4}).add_delay(500);
  match.rules.end_current_turn();
  // The pause between turns lasts 48 ticks. Seat 4 dies after 10 of them, and the remaining 38
  // must still be enough for seat 1 to begin on time.
  match.step(10);
  match.kill(Seat{4});
  match.step(ticks(0.8) - 10);
  EXPECT_TRUE(match.rules.is_turn_of(Seat{1}));
  match.step(60);
  EXPECT_TRUE(match.rules.is_turn_of(Seat{1}));
  // One turn each for seats 0, 4 and 1. A death that cost somebody else a turn would make it more.
  EXPECT_EQ(match.rules.turns_started(), 3);
}

TEST(Deaths, dont_count_when_the_second_mobile_has_come_in_within_the_same_tick) {
  RuleTable match({Seat{0}, Seat{4}}, TAG);
  match.rules.start_match();
  match.mobile(Seat{4}).set_tag_partner(TagPartner{"sky_diver"});
  match.kill(Seat{4});
  // kill() only notes the death. The swap comes before the step that judges it, and by then a
  // living mobile has the seat.
  match.mobile(Seat{4}).perform_tag_swap(false);
  match.step();
  EXPECT_FALSE(match.rules.is_game_over());
}

TEST(Falls, of_guarded_mobiles_end_on_the_nearest_even_ground) {
  RuleTable match({Seat{0}, Seat{4}});
  // Twelve circles of radius 90, with centres 50 apart, overlap into one shaft. Even halfway
  // between two centres it is still about 86 wide to each side.
  for (double y = 400; y < 1000; y += 50) match.terrain.destroy_area({1000, y}, 90);  // a hole right through
  match.rules.start_match();
  match.mobile(Seat{4}).activate_bungee_guard();
  match.drop_into_abyss(Seat{4});
  match.step();
  EXPECT_FALSE(match.rules.is_game_over());
  EXPECT_FALSE(match.mobile(Seat{4}).is_bungee_guarded());
  const Vec place = match.mobile(Seat{4}).place();
  EXPECT_NEAR(std::abs(place.x - 1000), 170, 20);  // the hole's rim is 90 away
  EXPECT_TRUE(match.terrain.columns().has_true_support_below_tank(place.x, place.y));
  EXPECT_LT(place.y, 700);
  // The first fall has used up the guard, so the same drop now puts the mobile out.
  match.drop_into_abyss(Seat{4});
  match.step();
  EXPECT_EQ(match.combatants[Seat{4}].ended, QUEDA_ABISMO);
}

// Another phone may have told any place. A fall from there would happen on this phone alone.
TEST(Falls, never_begin_where_a_mobile_was_put_to_rest) {
  RuleTable match({Seat{0}, Seat{4}});
  match.rules.start_match();
  // The same place that drop_into_abyss() uses. What differs is the call: rest_at() puts the
  // mobile to rest there, and that alone keeps it from counting as fallen.
  match.mobile(Seat{4}).rest_at({1000, 1200}, 0, true, match.terrain.island());
  match.step();
  EXPECT_FALSE(match.rules.is_game_over());
}

TEST(Falls, through_a_hole_end_under_the_column) {
  RuleTable match({Seat{0}, Seat{4}});
  match.rules.start_match();
  const ColumnTable& columns = match.terrain.columns();
  const double x = 1420, bottom = columns.get_column_bottom_y_near(x);
  ASSERT_LT(bottom, 1000);
  // Ten below the column's bottom is no fall yet, seventeen is one, so the limit lies between the
  // two.
  match.mobile(Seat{4}).set_place_authoritative({x, bottom + 10}, 0, true);
  match.step();
  EXPECT_FALSE(match.rules.is_game_over());
  match.mobile(Seat{4}).set_place_authoritative({x, bottom + 17}, 0, true);
  match.step();
  EXPECT_TRUE(match.rules.is_game_over());
}

TEST(Leaving, costs_no_life_and_passes_the_turn_on) {
  RuleTable match({Seat{0}, Seat{1}, Seat{4}, Seat{5}}, SCORE, 3);
  match.rules.start_match();
  match.rules.eliminate_disconnected_participant(Seat{0});
  match.step();
  EXPECT_TRUE(match.rules.is_turn_of(Seat{4}));
  EXPECT_EQ(match.rules.score_lives(Team::A), 3);
  // Seat 0 is out already, so a later death isn't accepted, and a turn given to it in the next
  // line leaves seat 4 on turn.
  EXPECT_FALSE(match.rules.handle_participant_death_or_fall(Seat{0}, VIDA_ZERO));
  match.rules.apply_authoritative_remote_turn(Seat{0});
  EXPECT_TRUE(match.rules.is_turn_of(Seat{4}));

  match.rules.force_team_victory_by_abandon(Team::A);
  EXPECT_EQ(match.rules.winner(), Team::A);
  EXPECT_EQ(match.combatants[Seat{5}].ended, ABANDONOU);
  // Seat 1 is the last of team A, as seat 0 has left. Its death would matter if the match weren't
  // decided yet.
  match.kill(Seat{1});
  match.step(100);  // the match can't be lost any more
  EXPECT_EQ(match.rules.winner(), Team::A);
}

}  // namespace
