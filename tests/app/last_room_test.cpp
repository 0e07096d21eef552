// Beto's game crashes while he sits in a room. When it starts again, on a slow connection, the menu asks the
// server for that room.
#include "app/distant_player.h"

namespace {

constexpr Meeting::Way SERVERS[] = {Meeting::SHORT_CUT, Meeting::ECHOING_SERVER};

struct LastRoom : testing::TestWithParam<Meeting::Way> {
  Meeting meeting{1, GetParam()};
  DistantPlayer ana{meeting, "Ana"}, beto{meeting, "Beto"};

  LastRoom() {
    ana.taps("SALAS ONLINE"), ana.taps("CRIAR SALA"), ana.waits_for("SALA #001");
    beto.taps("SALAS ONLINE"), beto.taps_beside("SALA #001"), beto.waits_for("MARCAR PRONTO");
  }
  void restarts_after_crash(Seconds latency) {
    beto.restarts_after_crash();
    beto.net().least_latency = beto.net().most_latency = latency;
  }
};
INSTANTIATE_TEST_SUITE_P(Servers, LastRoom, testing::ValuesIn(SERVERS));

TEST_P(LastRoom, takes_its_player_back) {
  restarts_after_crash(1), beto.waits_for("MARCAR PRONTO");
}

TEST_P(LastRoom, is_forgotten_for_a_new_one) {
  restarts_after_crash(1.2), beto.taps("SALAS ONLINE"), beto.taps("CRIAR SALA"), beto.waits_for("SALA #002");
  EXPECT_FALSE(beto.reads("Ana"));
}

TEST_P(LastRoom, takes_nobody_away_from_the_sign_in) {
  restarts_after_crash(1.2), beto.taps("OPÇÕES"), beto.taps("TROCAR DE CONTA"), meeting.play(10);
  EXPECT_TRUE(beto.reads("LOGIN"));
}

// The menu has stopped waiting long before the answer comes.
TEST_P(LastRoom, keeps_a_seat_in_its_match_though_the_answer_comes_too_late) {
  beto.taps("MARCAR PRONTO"), ana.taps("INICIAR PARTIDA"), ana.waits_for_battle(), beto.waits_for_battle();
  restarts_after_crash(4), meeting.play(12);
  EXPECT_TRUE(beto.reads("JOGAR"));
  restarts_after_crash(0), beto.waits_for_battle();
  EXPECT_FALSE(ana.match().is_over());
}

// Only her phone knew how it stood. She'd have to play it from the beginning, or pay for leaving it.
TEST_P(LastRoom, waits_with_its_lobby_for_whoever_has_lost_a_match_against_bots) {
  beto.taps("VOLTAR"), ana.taps("INICIAR PARTIDA");
  ASSERT_TRUE(meeting.until([&] { return ana.battle() && ana.match().rules.current_player(); }));
  ana.restarts_after_crash(), ana.waits_for("INICIAR PARTIDA");
}

TEST_P(LastRoom, can_be_left_and_entered_again_whatever_is_pressed_meanwhile) {
  beto.taps("VOLTAR");
  beto.net().least_latency = beto.net().most_latency = 3;
  beto.taps("SALAS ONLINE"), beto.taps_beside("SALA #001"), beto.taps("FECHAR");
  for (const char* way : {"TROCAR DE CONTA", "TUTORIAL"}) {
    beto.taps("OPÇÕES"), beto.taps(way);
    EXPECT_TRUE(beto.reads("⏳ Entrando na sala")) << way;
  }
  beto.taps("VOLTAR AO MENU"), beto.taps("TROCAR MOBILE"), beto.taps("IR PARA O LOBBY");
  EXPECT_TRUE(beto.reads("⏳ Entrando na sala"));
  beto.waits_for("MARCAR PRONTO"), beto.waits_for("Ana");
}

}  // namespace
