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
  beto.is_killed(), beto.waits_for("MARCAR PRONTO");
  EXPECT_EQ(beto.profile().next_match.local_player_slot_idx, seat);

  beto.taps("MARCAR PRONTO"), ana.taps("INICIAR PARTIDA"), ana.is_in_battle(), beto.is_in_battle();
  beto.is_killed(), beto.is_in_battle();
  EXPECT_EQ(beto.match().setup.local_seat, seat);
  EXPECT_EQ(beto.match().rules.current_player(), ana.match().rules.current_player());

  // He gives up where nobody hears it, and his game ends before anybody could.
  const int coins = beto.profile().coins();
  beto.net().cut(), beto.taps("Menu"), beto.taps("🏳️ ABANDONAR PARTIDA"), beto.taps("⚠️ CONFIRMAR ABANDONO");
  beto.waits_for("SALAS ONLINE");
  for (int starts = 0; starts < 2; ++starts) {
    beto.is_killed(), meeting.play(3);
    EXPECT_TRUE(beto.reads("SALAS ONLINE"));
    EXPECT_EQ(beto.profile().coins(), coins - 100);
  }
}

}  // namespace
