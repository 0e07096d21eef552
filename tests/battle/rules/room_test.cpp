#include "rule_table.h"

namespace {

struct Room : RuleTable {
  Room() : RuleTable({Seat{0}, Seat{1}, Seat{4}}) {
    rules.obey_room(true);
    rules.start_match();
  }
};

TEST(Rooms, begin_each_turn_until_they_count_as_lost) {
  Room match;
  match.step(ticks(30));
  EXPECT_FALSE(match.rules.is_turn_active());
  match.rules.apply_authoritative_remote_turn(Seat{4});
  match.end_turn();
  EXPECT_FALSE(match.rules.is_turn_active());
  match.step(ticks(103));  // so long a room may wait for a shot and its result
  match.rules.eliminate_participant(Seat{1}, EliminationReason::VIDA_ZERO);
  match.rules.apply_authoritative_remote_turn(Seat{1});  // the room doesn't know yet that this one is out
  match.step(ticks(103));
  EXPECT_TRUE(match.rules.obeys_room());
  match.step(ticks(2));
  EXPECT_FALSE(match.rules.obeys_room());
  EXPECT_TRUE(match.rules.is_turn_active());
}

TEST(Rooms, take_over_and_let_go_between_two_turns) {
  RuleTable match({Seat{0}, Seat{4}});
  match.rules.start_match();
  match.rules.end_current_turn();
  match.rules.obey_room(true);  // just before the next turn would have begun
  match.step(ticks(10));
  EXPECT_FALSE(match.rules.is_turn_active());
  match.rules.obey_room(false);
  match.step();
  EXPECT_TRUE(match.rules.is_turn_active());
}

TEST(Rooms, end_turns_that_are_decided_elsewhere) {
  Room match;
  match.decided_here = {};
  match.rules.apply_authoritative_remote_turn(Seat{4});
  match.step(ticks(60));
  EXPECT_TRUE(match.rules.is_turn_of(Seat{4}));
  EXPECT_EQ(match.rules.turn_time_left(), 0);
  match.rules.end_remote_turn();
  EXPECT_FALSE(match.rules.is_turn_active());
}

// The first death decides it, though the rest of the volley kills the winner, too. What counts in the end is
// the shot's result, which may bring somebody back.
TEST(Rooms, end_a_match_only_by_a_result) {
  Room match;
  match.rules.apply_authoritative_remote_turn(Seat{0});
  match.shot_open = true;
  match.kill(Seat{4});
  match.step();
  match.kill(Seat{0});
  match.kill(Seat{1});
  match.step();
  EXPECT_FALSE(match.rules.is_game_over());
  EXPECT_EQ(match.rules.verdict(), GameManager::Verdict{Team::A});
  EXPECT_EQ(match.rules.judge(), GameManager::Verdict{});

  match.rules.bring_back(Seat{4});
  EXPECT_TRUE(match.mobile(Seat{4}).is_alive());
  EXPECT_EQ(match.rules.judge(), GameManager::Verdict{Team::B});
  match.rules.end_by_result(Team::A);
  EXPECT_TRUE(match.rules.is_game_over());
  EXPECT_EQ(match.rules.winner(), Team::A);
}

}  // namespace
