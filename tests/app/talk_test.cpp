// Two players chat, in the menu and in a room, until one blocks the other.
#include "app/distant_player.h"

namespace {

struct Talker : DistantPlayer {
  using DistantPlayer::DistantPlayer;
  void says(const char* text) { fills("Digite sua mensagem", text), taps("Enviar"); }
};

TEST(Talk, reaches_everybody_but_those_who_have_blocked_the_speaker) {
  Meeting meeting;
  Talker ana(meeting, "Ana"), beto(meeting, "Beto");
  ana.says("Bom dia!"), beto.waits_for("[Ana] Bom dia!");
  beto.says("Quem joga?"), ana.waits_for("[Beto] Quem joga?");

  ana.taps("JOGAR"), ana.waits_for("SALA #001"), meeting.play(1), beto.taps("JOGAR"), beto.waits_for("Ana");
  ana.says("Prontos?"), beto.waits_for("[1P Ana] Prontos?");
  beto.says("Já vou"), ana.waits_for("[5P Beto] Já vou");
  EXPECT_FALSE(beto.reads("Bom dia!"));  // that was for the menu

  ana.taps("VOLTAR"), beto.taps("VOLTAR"), ana.waits_for("[Beto] Quem joga?");
  beto.taps("Moderar"), beto.taps("BLOQUEAR / SILENCIAR"), beto.waits_for("🚫 'Ana' foi bloqueado!");
  beto.holds(KEY_BACK, 0.1);
  ana.says("Vamos!"), beto.says("Silêncio"), ana.waits_for("[Beto] Silêncio");
  for (const char* text : {"Bom dia!", "Vamos!"}) EXPECT_FALSE(beto.reads(text));
}

TEST(Talk, reconnects_as_soon_as_it_can) {
  Meeting meeting;
  Talker ana(meeting, "Ana");
  const auto connects = [&] {
    return meeting.until([&] { return ana.room().where() == RoomLink::IN_CHAT; });
  };
  EXPECT_TRUE(connects());
  ana.net().cut(), ana.starts(), ana.waits_for("SALAS ONLINE"), meeting.play(3), ana.net().mend();
  EXPECT_TRUE(connects());

  // The chat waits while a room is asked for. There is no such room, so it connects then.
  ana.net().cut(), ana.starts(), ana.taps("SALAS ONLINE"), ana.fills("Ex: #001", "77"), ana.net().mend();
  ana.taps("ENTRAR"), ana.waits_for("❌ Sala não encontrada.");
  EXPECT_TRUE(connects());

  // The lesson is played offline, so the chat stays connected.
  ana.taps("FECHAR"), ana.taps("OPÇÕES"), ana.taps("REFAZER TUTORIAL");
  ana.taps("Menu"), ana.taps("SAIR DO TUTORIAL"), ana.waits_for("Ninguém falou ainda.");
}

}  // namespace
