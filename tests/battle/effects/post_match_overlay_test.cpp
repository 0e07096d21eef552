/*
 * Checks how the best player of a match is elected, and what the overlay after a match shows and
 * signals. The fixture puts the overlay on a rehearsed stage, and its helpers fill in a config,
 * let half a second play and look for texts. The last test presses the buttons and gathers the
 * signals in one string, so that their order counts too.
 */
#include "battle/effects/post_match_overlay.h"

#include <gtest/gtest.h>

#include "engine/rehearsal.h"

namespace {

using Row = ParticipantMatchStats;

TEST(Mvp, is_chosen_by_damage_kills_and_victory) {
  const Row own = {
      .is_winner_team = true, .is_local_player = true, .slot_idx = Seat{0}, .damage_dealt = 300, .kills = 1};
  // Kills are equal, so damage stands against victory: 520 still loses to the winner's 300, and
  // 530 beats it. The bool is_rival serves as the index of the expected row.
  for (const auto& [damage, is_rival] : {std::pair(520, false), std::pair(530, true)}) {
    const std::vector<Row> rows = {own, {.slot_idx = Seat{5}, .damage_dealt = damage, .kills = 1}};
    EXPECT_EQ(&elect_match_mvp(rows), &rows[is_rival]) << damage;
  }
  const std::vector<Row> equals(3);
  EXPECT_EQ(&elect_match_mvp(equals), &equals[0]);
}

struct Result : testing::Test {
  Rehearsal rehearsal;
  // The app comes from the rehearsal and the avatars use its resources, so these members must stay
  // in this order.
  App app = rehearsal.app();
  PilotAvatarComposer avatars{app.resources};
  Maybe<PostMatchOverlay> overlay;

  Result() {
    app.stage.shows([this] { return part({}, overlay); });
  }
  PostMatchOverlay& show(PostMatchConfig config) {
    if (config.match_stats.empty()) config.match_stats.emplace_back();
    PostMatchOverlay& it = overlay.make(avatars, config);
    rehearsal.play(0.5);
    return it;
  }
  void expect(std::initializer_list<const char*> texts) {
    for (const char* text : texts) EXPECT_TRUE(app.stage.sees(text)) << text;
  }
};

TEST_F(Result, tells_what_the_match_brought) {
  show({.reward_coins = 168, .base_coins = 150, .pop_pct = 12, .pop_gold_bonus = 18, .req_xp = 100});
  expect(
      {"+168 GOLD", "Base +150 • Pop +18", "Bônus Popularidade +12%", "0 / 100 XP (0%)", "Patente Mantida"});

  // The bar stops at 100% although 250 of 100 XP are there.
  show({.total_coins = 1200, .reward_trophies = -5, .cur_xp = 250, .req_xp = 100, .leveled_down = true});
  expect(
      {"Recompensa de Combate", "Total: 1.200 Gold", "-5 TROFÉUS", "250 / 100 XP (100%)", "▼ CAIU DE NÍVEL"});

  // When both flags are set, the rise is what gets told.
  show({.leveled_up = true, .leveled_down = true});
  expect({"LEVEL UP! 100%", "★ SUBIU DE NÍVEL! ★"});

  // Braces in a player's name must come out as they are, and not be taken for a place to format.
  show({.match_stats = {{.player_name = "Ana {}", .damage_dealt = 1234, .kills = 1}}, .team_size = 3});
  expect({"Ana {}  •  1.234 DANO  •  1 ABATE", "ABATES", "SOLDADO DE BRINQUEDO  •  3V3"});
}

TEST_F(Result, leads_to_a_rematch_the_menu_or_the_room) {
  std::string told;
  PostMatchOverlay& it = show({});
  app.stage.listen(it.rematch_pressed, [&] { told += "again "; });
  app.stage.listen(it.back_to_menu_pressed, [&] { told += "menu "; });
  const auto tap = [&](const char* text) { app.stage.press(text), app.stage.release(), rehearsal.play(0.1); };
  tap("JOGAR NOVAMENTE"), tap("IR PRO MENU");
  // The back key gives the second "menu" in the expected string.
  app.stage.press(KEY_BACK), app.stage.release(KEY_BACK);
  // A blank notice still brings the text about the room, and the button that then appears signals
  // a rematch again.
  it.show_rematch_ready_notice(" ");
  rehearsal.play(0.3);
  expect({"🔄 Sala pronta para revanche!"});
  tap("VOLTAR À SALA");
  EXPECT_EQ(told, "again menu menu again ");
}

}  // namespace
