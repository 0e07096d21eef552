// Somebody else has the player's password, and opens his account on another phone.
#include "app/distant_player.h"

namespace {

TEST(TwoPhones, have_one_account_until_its_owner_locks_the_other_one_out) {
  Meeting meeting;
  DistantPlayer ana(meeting, "Ana"), thief(meeting);
  const Seconds is_herself = 3;  // who a notice is about that comes sooner after a sign-in
  meeting.play(is_herself);
  thief.taps("OPÇÕES"), thief.taps("TROCAR DE CONTA");
  thief.fills("piloto@email", "ana@x.com"), thief.fills("••••", "segredo"), thief.taps("ENTRAR NO JOGO");
  thief.waits_for("OPÇÕES");
  EXPECT_EQ(thief.profile().player_nickname, "Ana");
  meeting.play(is_herself);

  ana.waits_for("CONTA ACESSADA EM OUTRO DISPOSITIVO!");
  ana.net().cut(), ana.taps("SIM, BLOQUEAR MINHA CONTA"), ana.waits_for("❌ Sem conexão com o servidor");
  ana.net().mend(), ana.taps("SIM, BLOQUEAR MINHA CONTA"), ana.waits_for("LOGIN");
  EXPECT_TRUE(meeting.until([&] { return !thief.services().account.is_signed_in(); }));

  ana.fills("••••", "segredo"), ana.taps("ENTRAR NO JOGO"), ana.waits_for("🔓 DESBLOQUEAR CONTA E ENTRAR >");
  ana.fills("••••", "segredo"), ana.holds(KEY_ENTER, 0.1);
  ana.taps("OPÇÕES"), ana.waits_for("Ana (Nível 1/24)");
  EXPECT_TRUE(ana.services().account.is_signed_in());
}

}  // namespace
