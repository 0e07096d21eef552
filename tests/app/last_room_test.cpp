// Somebody whose game was killed comes back on a slow line, and the menu asks for his last room.
#include "app/distant_player.h"

namespace {

constexpr Meeting::Way SERVERS[] = {Meeting::SHORT_CUT, Meeting::ECHOING_STRANGER};

struct LastRoom : testing::TestWithParam<Meeting::Way> {
  Meeting meeting{1, GetParam()};
  DistantPlayer ana{meeting, "Ana"}, beto{meeting, "Beto"};

  LastRoom() {
    ana.taps("SALAS ONLINE"), ana.taps("CRIAR SALA"), ana.waits_for("SALA #001");
    beto.taps("SALAS ONLINE"), beto.taps_beside("SALA #001"), beto.waits_for("MARCAR PRONTO");
  }
  void comes_back(Seconds latency) {
    beto.is_killed();
    beto.net().least_latency = beto.net().most_latency = latency;
  }
};
INSTANTIATE_TEST_SUITE_P(Servers, LastRoom, testing::ValuesIn(SERVERS));

TEST_P(LastRoom, takes_him_back) {
  comes_back(1), beto.waits_for("MARCAR PRONTO");
}

TEST_P(LastRoom, is_forgotten_for_a_new_one) {
  comes_back(1.2), beto.taps("SALAS ONLINE"), beto.taps("CRIAR SALA"), beto.waits_for("SALA #002");
  EXPECT_FALSE(beto.reads("Ana"));
}

TEST_P(LastRoom, leaves_him_at_the_sign_in) {
  comes_back(1.2), beto.taps("OPÇÕES"), beto.taps("TROCAR DE CONTA"), meeting.play(10);
  EXPECT_TRUE(beto.reads("LOGIN"));
}

// The menu has stopped waiting long before the answer comes.
TEST_P(LastRoom, keeps_his_seat_in_a_match_whose_answer_comes_too_late) {
  beto.taps("MARCAR PRONTO"), ana.taps("INICIAR PARTIDA"), ana.is_in_battle(), beto.is_in_battle();
  comes_back(4), meeting.play(12);
  EXPECT_TRUE(beto.reads("JOGAR"));
  comes_back(0), beto.is_in_battle();
  EXPECT_FALSE(ana.match().is_over());
}

// Whatever he presses on his way into a room: he reads what he's waiting for, and gets there.
TEST_P(LastRoom, is_left_for_another_that_nothing_crosses) {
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
