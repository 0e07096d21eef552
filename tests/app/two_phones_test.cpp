// One account on two phones: a thief's, or the player's own.
#include "app/distant_player.h"

namespace {

TEST(TwoPhones, have_one_account_until_its_owner_locks_the_other_one_out) {
  Meeting meeting;
  DistantPlayer ana(meeting, "Ana"), thief(meeting);
  meeting.play(3);  // sooner, a notice is taken for an echo of her own sign-in
  thief.taps("OPÇÕES"), thief.taps("TROCAR DE CONTA");
  thief.fills("piloto@email", "ana@x.com"), thief.fills("••••", "segredo"), thief.taps("ENTRAR NO JOGO");
  thief.waits_for("OPÇÕES");
  // Both phones now hold the same account.
  EXPECT_EQ(thief.profile().player_nickname, "Ana");

  ana.waits_for("CONTA ACESSADA EM OUTRO DISPOSITIVO!");
  // The first try fails for want of a connection. The question has to stay on the screen, since
  // she answers it again with the same button.
  ana.net().cut(), ana.taps("SIM, BLOQUEAR MINHA CONTA"), ana.waits_for("❌ Sem conexão com o servidor");
  ana.net().mend(), ana.taps("SIM, BLOQUEAR MINHA CONTA"), ana.waits_for("LOGIN");
  // Nobody touches the thief's phone: the lock alone must sign it out.
  EXPECT_TRUE(meeting.until([&] { return !thief.services().account.is_signed_in(); }));

  // The right password no longer lets her straight in. It leads to the offer to unlock, and she
  // then gives it again and confirms with Enter.
  ana.fills("••••", "segredo"), ana.taps("ENTRAR NO JOGO"), ana.waits_for("🔓 DESBLOQUEAR CONTA E ENTRAR >");
  ana.fills("••••", "segredo"), ana.holds(KEY_ENTER, 0.1);
  ana.taps("OPÇÕES"), ana.waits_for("Ana (Nível 1/24)");
  EXPECT_TRUE(ana.services().account.is_signed_in());
}

// Each new sign-in ends the session before it, and the server tells this same phone of that first.
TEST(TwoPhones, are_not_suspected_when_one_phone_signs_in_again) {
  Meeting meeting;
  DistantPlayer ana(meeting, "Ana");
  // Waits before it looks, since a notice may come late. The 4 also outlasts the 3 in which a
  // notice would pass for an echo.
  const auto sees_no_warning = [&] {
    meeting.play(4);
    EXPECT_FALSE(ana.reads("CONTA ACESSADA EM OUTRO DISPOSITIVO!"));
  };
  sees_no_warning(), ana.taps("OPÇÕES"), ana.taps("TROCAR DE CONTA");
  ana.fills("••••", "segredo"), ana.taps("ENTRAR NO JOGO"), sees_no_warning();

  ana.taps("OPÇÕES"), ana.taps("TROCAR DE CONTA"), ana.taps("RECUPERAR SENHA"), ana.taps("PEDIR CÓDIGO");
  ana.waits_for("o código está a caminho");
  ana.fills("Código de", meeting.recovery_code().c_str());
  ana.fills("Nova Senha (", "segredo2"), ana.fills("Confirmar Nova", "segredo2"), ana.taps("SALVAR NOVA");
  // Looks twice, as the new password and the sign-in that follows could each set off the warning.
  sees_no_warning(), ana.taps("ENTRAR NO JOGO"), sees_no_warning();
  EXPECT_TRUE(ana.services().account.is_signed_in());

  ana.taps("OPÇÕES"), ana.taps("EXCLUIR MINHA CONTA"), ana.taps("1. Estou ciente");
  // Takes the new password, which shows that the recovery replaced the old one.
  ana.fills("2. Digite a senha", "segredo2"), ana.fills("3. Digite EXCLUIR", "EXCLUIR");
  ana.taps("EXCLUIR PERMANENTEMENTE"), ana.waits_for("LOGIN"), sees_no_warning();
}

TEST(TwoPhones, take_a_match_from_one_to_the_other) {
  Meeting meeting;
  DistantPlayer phone(meeting, "Ana"), tablet(meeting);
  // Taken before the match, to show at the end that moving it costs nothing.
  const int coins = phone.profile().coins();
  Guest& beto = meeting.guest("Beto");
  phone.taps("JOGAR"), phone.waits_for("SALA #001"), meeting.play(1);
  // Beto has to be in the room before he can choose anything there.
  EXPECT_TRUE(meeting.answer(beto->room->enter({})).entered);
  beto->room->choose({.is_ready = true});
  phone.taps("INICIAR PARTIDA"), phone.waits_for_battle();
  tablet.taps("OPÇÕES"), tablet.taps("TROCAR DE CONTA");
  tablet.fills("piloto@email", "Ana"), tablet.fills("••••", "segredo"), tablet.taps("ENTRAR NO JOGO");
  // Signing in is enough: the tablet goes straight to the running battle, in the same seat 0.
  tablet.waits_for_battle();
  EXPECT_EQ(tablet.match().setup.local_seat, Seat{0});
  phone.taps("APENAS SAIR"), phone.waits_for("LOGIN");
  // Leaving the phone behind is not giving up the match, so neither profile has lost coins.
  for (DistantPlayer* it : {&phone, &tablet}) EXPECT_EQ(it->profile().coins(), coins);
}

}  // namespace
