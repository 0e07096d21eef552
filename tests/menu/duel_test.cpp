#include "menu/duel.h"

#include <gtest/gtest.h>

#include "engine/rehearsal.h"

namespace {

struct DuelTest : testing::Test {
  Rehearsal rehearsal;
  const App app = rehearsal.app();
  Own<GlobalGame> game{GlobalGame::Surroundings{app.stage, app.player_files, app.device, app.random}};

  void expect_duel() {
    set_up_duel(*game);
    NextMatch& match = game->next_match;
    const RosterEntry &player = match.local_player(), &rival = match.enemy_leader();
    EXPECT_EQ(match.selected_map, player.character_id->exclusive_map);
    EXPECT_TRUE(player.character_id == game->profile().selected_character);
    EXPECT_EQ(rival.character_id->id, std::string("toy_soldier"));
    EXPECT_EQ(rival.level, game->player_level());
    EXPECT_FALSE(player.is_bot);
    EXPECT_TRUE(rival.is_bot && rival.is_connected);
    EXPECT_EQ(match.match_team_size, 1);
    EXPECT_TRUE(match.is_local_player_room_host());
  }
};

TEST_F(DuelTest, is_fought_on_the_arena_of_each_mobile) {
  for (const MobileId mobile : MobileId::all()) {
    game->select_character(mobile);
    expect_duel();
  }
}

TEST_F(DuelTest, keeps_nothing_of_what_was_played_before) {
  game->apply_xp_delta_with_demotion(5000);
  game->configure_beginner_tutorial_match();
  expect_duel();

  NextMatch& match = game->next_match;
  match.is_online_room_match = true;
  match.local_player_slot_idx = Seat{6};
  match.room_host_slot_idx = Seat{1};
  match.match_team_size = 3;
  match.seats[Seat{4}].is_bot = false;
  game->set_opponent_target_level(24);
  expect_duel();
}

}  // namespace
