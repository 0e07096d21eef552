/*
 * Prepares a duel, lets a lobby room fill and start it, and checks the match that comes out. The
 * game, which belongs to the player, carries the state from set_up_duel() through the room to
 * take_match_setup(). expect_duel() holds that whole path, so a test only has to bring the game
 * into some state beforehand.
 */
#include "menu/duel.h"

#include <gtest/gtest.h>

#include "battle/setup/rules/match_setup.h"
#include "engine/rehearsal.h"
#include "lobby/rules/lobby_room.h"
#include "social/online_player.h"

namespace {

struct DuelTest : testing::Test {
  Rehearsal rehearsal;
  const App app = rehearsal.app();
  Schedule schedule;
  MapLoader maps{app.resources};
  OnlinePlayer player{schedule, app.player_files, app.resources, app.device, app.random, app.net};
  GlobalGame& game = *player.game;

  // From "JOGAR" through the lobby, in which nobody changes anything.
  void expect_duel() {
    set_up_duel(game);
    const Own<LobbyRoom> room(LobbyRoom::Surroundings{schedule, app.random, maps, game, *player.room});
    // Waits at most ten simulated seconds for the rival, since start() needs everybody to be
    // ready.
    for (int i = 0; i < 100 && !room->are_all_active_players_ready(); ++i) schedule.advance(0.1);
    room->start();
    const MatchSetup match = take_match_setup(game, app.random);
    const MobileId mobile = game.profile().selected_character;
    EXPECT_EQ(match.map, mobile->exclusive_map);
    EXPECT_FALSE(match.is_online || match.is_lesson);
    EXPECT_EQ(match.team_size, 1);
    EXPECT_EQ(match.mode, MatchRuleMode::SCORE);
    // With one a side, seats 0 and 4 are the two that play.
    const RosterEntry &own = match.seats[Seat{0}], &rival = match.seats[Seat{4}];
    EXPECT_EQ(own.character_id, mobile);
    EXPECT_EQ(rival.character_id, MobileId("toy_soldier"));
    EXPECT_EQ(rival.level, game.player_level());
    EXPECT_TRUE(rival.is_bot && !own.is_bot);
  }
};

TEST_F(DuelTest, is_fought_on_the_arena_of_each_mobile) {
  for (const MobileId mobile : MobileId::all()) {
    game.select_character(mobile);
    expect_duel();
  }
}

TEST_F(DuelTest, keeps_nothing_of_what_was_played_before) {
  game.apply_xp_delta_with_demotion(5000);
  game.configure_beginner_tutorial_match();
  expect_duel();

  // Now each value contradicts a duel, such as three a side, local seat 6 or a person on the
  // rival's seat. set_up_duel() has to overwrite them all, and the rival's level must follow the
  // player's instead of 24.
  NextMatch& match = game.next_match;
  match.is_online_room_match = true;
  match.local_player_slot_idx = Seat{6};
  match.room_host_slot_idx = Seat{1};
  match.match_team_size = 3;
  match.match_rule_mode = MatchRuleMode::TAG;
  match.seats[Seat{4}].is_bot = false;
  game.set_opponent_target_level(24);
  expect_duel();
}

}  // namespace
