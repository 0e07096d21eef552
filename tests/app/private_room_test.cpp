// Two friends and their own room on the real server, from its number to a match that one of them gives up.
#include "app/distant_player.h"

namespace {

TEST(PrivateRoom, lets_in_who_knows_its_pin_and_keeps_his_seat) {
  Meeting meeting;
  DistantPlayer ana(meeting, "Ana"), beto(meeting, "Beto");
  ana.taps("SALAS ONLINE"), ana.taps("2v2"), ana.fills("Nome da Sala", "Quintal");
  ana.fills("PIN opcional", "4711"), ana.taps("CRIAR SALA"), ana.waits_for("SALA #001");

  beto.taps("SALAS ONLINE"), beto.taps_beside("SALA #001 • Quintal");
  beto.fills("Digite o PIN", "4712"), beto.taps("ENTRAR"), beto.waits_for("❌ A senha da sala está errada.");
  beto.taps_beside("SALA #001 • Quintal"), beto.fills("Digite o PIN", "4711"), beto.taps("ENTRAR");
  beto.waits_for("MARCAR PRONTO"), beto.waits_for("Ana"), ana.waits_for("Beto");
  const Seat seat = beto.profile().next_match.local_player_slot_idx;
  beto.restarts_after_crash(), beto.waits_for("MARCAR PRONTO");
  EXPECT_EQ(beto.profile().next_match.local_player_slot_idx, seat);

  beto.taps("MARCAR PRONTO"), ana.taps("INICIAR PARTIDA"), ana.waits_for_battle(), beto.waits_for_battle();
  beto.restarts_after_crash(), beto.waits_for_battle();
  EXPECT_EQ(beto.match().setup.local_seat, seat);
  EXPECT_EQ(beto.match().rules.current_player(), ana.match().rules.current_player());

  // Beto gives up while offline, and his game crashes before it could tell the server.
  const int coins = beto.profile().coins();
  beto.net().cut(), beto.taps("Menu"), beto.taps("🏳️ ABANDONAR PARTIDA"), beto.taps("⚠️ CONFIRMAR ABANDONO");
  beto.waits_for("SALAS ONLINE");
  for (int starts = 0; starts < 2; ++starts) {
    beto.restarts_after_crash(), meeting.play(3);
    EXPECT_TRUE(beto.reads("SALAS ONLINE"));
    EXPECT_EQ(beto.profile().coins(), coins - 100);
  }
}

// While Ana sends Beto the PIN from another app, her phone cuts the game's connection. In a public room she'd
// have lost her seat by then.
TEST(PrivateRoom, waits_for_a_friend_though_its_host_is_away_for_a_while) {
  Meeting meeting;
  DistantPlayer ana(meeting, "Ana"), beto(meeting, "Beto");
  ana.taps("SALAS ONLINE"), ana.fills("PIN opcional", "4711"), ana.taps("CRIAR SALA");
  ana.waits_for("SALA #001");
  EXPECT_TRUE(meeting.answer(meeting.guest("Caio")->room->enter({})).entered);
  ana.net().cut(), meeting.play(100);
  EXPECT_TRUE(ana.reads("RECONECTANDO"));
  ana.net().mend(), ana.waits_for("INICIAR PARTIDA");

  beto.taps("SALAS ONLINE"), beto.taps_beside("SALA #001"), beto.fills("Digite o PIN", "4711");
  beto.taps("ENTRAR"), beto.waits_for("MARCAR PRONTO"), beto.waits_for("Ana"), ana.waits_for("Beto");
}

// An answer takes up to two seconds.
TEST(PrivateRoom, is_as_both_have_chosen_though_their_lines_are_slow) {
  Meeting meeting;
  DistantPlayer ana(meeting, "Ana"), beto(meeting, "Beto");
  for (DistantPlayer* it : {&ana, &beto}) it->net().least_latency = 0.5, it->net().most_latency = 1;
  ana.taps("SALAS ONLINE"), ana.taps("2v2"), ana.fills("PIN opcional", "4711"), ana.taps("CRIAR SALA");
  ana.waits_for("SALA #001");
  beto.taps("SALAS ONLINE"), beto.taps_beside("SALA #001"), beto.fills("Digite o PIN", "4711");
  beto.taps("ENTRAR"), beto.waits_for("MARCAR PRONTO");

  ana.taps("TAG"), ana.taps("SOLO"), ana.taps("3v3"), ana.taps("1v1");
  ana.taps("TROCAR MAPA"), ana.taps("TROCAR MAPA");
  for (DistantPlayer* it : {&ana, &beto})
    for (const char* item : {"Mudar Vento", "Bungee"}) {
      it->taps("ESCOLHER"), it->taps("▶"), it->taps("EQUIPAR MOBILE");
      it->taps("ITENS DE"), it->taps(item), it->taps("FECHAR");
    }
  beto.taps("MARCAR PRONTO"), beto.taps("PRONTO! (AGUARDANDO)"), beto.taps("MARCAR PRONTO");
  const std::string map = ana.profile().next_match.selected_map;
  for (int matches = 0; matches < 2; ++matches) {
    meeting.play(3);  // until both phones know the last change
    ana.taps("INICIAR PARTIDA"), ana.waits_for_battle(), beto.waits_for_battle();
    for (DistantPlayer* sees : {&ana, &beto}) {
      const Match& match = sees->match();
      EXPECT_EQ(match.setup.map, map);
      EXPECT_EQ(match.setup.team_size, 1);
      EXPECT_EQ(match.setup.mode, MatchRuleMode::SOLO);
      for (DistantPlayer* player : {&ana, &beto}) {
        EXPECT_EQ(match.mobiles[player->seat()]->mobile(), player->profile().profile().selected_character);
        EXPECT_EQ(match.combatants[player->seat()].deck, player->profile().profile().equipped_battle_items);
      }
      sees->lets_a_bot_play({.falls = 0.5});  // or two beginners would miss each other for minutes
    }
    const auto is_over = [&] { return ana.match().is_over() && beto.match().is_over(); };
    for (int i = 0; i < 30 && !is_over(); ++i) meeting.until(is_over);
    for (DistantPlayer* it : {&ana, &beto}) it->taps("VOLTAR À SALA");
    beto.taps("MARCAR PRONTO");
  }
}

}  // namespace
