// The whole game without a server, played by touching and reading the screen.
#include "app/books.h"
#include "app/lone_player.h"

namespace {

TEST(WholeGame, leads_from_the_sign_up_through_two_won_battles_and_out_of_a_third) {
  Rehearsal phone;
  // emplace() ends one session and builds the next in the same storage, on the same phone. That is
  // how the tests restart the game, and why the reference below goes on naming the current
  // session.
  std::optional<LonePlayer> session(phone);
  LonePlayer& ana = *session;
  ana.signs_up(), ana.taps("PULAR TUTORIAL");
  int coins = ana.profile().coins();
  ana.taps("JOGAR"), ana.takes_another_mobile_and_item();
  ana.taps("INICIAR PARTIDA"), ana.waits_for_battle(), ana.expects_them_in_battle();
  ana.taps("Chat"), ana.taps("🔥 Bom"), ana.taps("Fechar ▼"), ana.waits_for_answer();
  ana.wins(), ana.waits_for_music_with("victory", "VITÓRIA!"), ana.taps("IR PRO MENU");
  EXPECT_EQ(ana.profile().profile().matches_played, 1);
  // Measured from before the battle. The win pays at least 150, and more may come on top.
  EXPECT_GE(ana.profile().coins(), coins + 150);
  EXPECT_FALSE(ana.profile().is_in_match());

  // It's Monday, and some of the day's missions are done.
  coins = ana.profile().coins();
  // Another day's missions can be looked at but are locked.
  ana.taps("MISSÕES"), ana.taps("TER");
  EXPECT_TRUE(ana.reads("🔒 Disponível apenas no respectivo dia da semana."));
  ana.taps("COLETAR!");
  const int after_mission = ana.profile().coins();
  EXPECT_GE(after_mission, coins + 150);
  ana.taps("SEG"), ana.taps("SEG");
  // The two taps on SEG bring exactly 150 between them and count as one day of the sequence.
  EXPECT_EQ(ana.profile().coins(), after_mission + 150);
  EXPECT_TRUE(ana.reads("Sequência: 1/7 Dias"));
  ana.taps("IR BATALHAR"), ana.taps("⚡");  // a quick match
  ana.taps("INICIAR PARTIDA"), ana.waits_for_battle();
  ana.wins(), ana.taps("JOGAR NOVAMENTE"), ana.waits_for_battle();
  // The third battle has already begun, but a match counts when it ends, so there are 2.
  EXPECT_EQ(ana.profile().profile().matches_played, 2);

  // She nearly gives the third one up, and then does.
  coins = ana.profile().coins();
  ana.taps("Menu"), ana.taps("ABANDONAR PARTIDA"), ana.taps("VOLTAR AO JOGO");
  ana.taps("Menu"), ana.taps("ABANDONAR PARTIDA");
  // Until she confirms, asking to leave changes nothing: she is still in the match and has paid
  // nothing.
  EXPECT_TRUE(ana.profile().is_in_match());
  EXPECT_EQ(ana.profile().coins(), coins);
  ana.taps("CONFIRMAR ABANDONO"), ana.waits_for("JOGAR");

  session.emplace(phone).expects_them_in_profile();
  // The 100 for giving up was saved before the restart and is not taken again by it.
  EXPECT_EQ(ana.profile().coins(), coins - 100);
  ana.taps("MISSÕES"), ana.taps("SEG");
  EXPECT_TRUE(ana.reads("COLETADO ✓"));
  // The reward stays collected after a restart, so tapping SEG again pays nothing.
  EXPECT_EQ(ana.profile().coins(), coins - 100);
}

TEST(WholeGame, teaches_a_beginner_and_pays_her_first_real_battle) {
  Rehearsal phone;
  LonePlayer bia(phone);
  bia.signs_up();
  // What she owns before the lesson, to show that it neither gives nor costs her anything.
  const Belongings before(bia.profile().profile());
  bia.taps("INICIAR TREINO"), bia.waits_for_battle();
  // Each step needs her turn, so it has to wait for the one before to play out.
  for (int step = 0; step < LonePlayer::STEPS; ++step) bia.waits_for_turn(), bia.does_step(step);
  // Leaving the app while a card is up must not lose the card, or the lesson couldn't go on.
  bia.waits_for("ENTENDI!"), bia.leaves_and_comes_back(), bia.taps("ENTENDI!");
  EXPECT_TRUE(bia.has_destroyed_the_target());
  EXPECT_EQ(bia.chat_lines(), 0) << "what it says would greet her in the next room";
  bia.waits_for("IR PARA A ARENA"), bia.leaves_and_comes_back();
  bia.taps("IR PARA A ARENA"), bia.taps("JOGAR");
  EXPECT_TRUE(bia.profile().profile().tutorial_completed);
  EXPECT_EQ(Belongings(bia.profile().profile()), before);
  bia.taps("INICIAR PARTIDA"), bia.waits_for_battle(), bia.wins(), bia.taps("IR PRO MENU");
  // Compared with the gold from before the lesson, so the whole gain is the real battle's.
  EXPECT_GE(bia.profile().coins(), before.balance[size_t(Currency::GOLD)] + 150);
}

TEST(WholeGame, rests_while_she_writes_in_battle) {
  Rehearsal phone;
  LonePlayer ana(phone);
  ana.signs_up(), ana.taps("PULAR TUTORIAL"), ana.taps("JOGAR"), ana.taps("INICIAR PARTIDA");
  ana.waits_for_battle(), ana.waits_for_turn();
  // Each newline sends a line and leaves the chat open for the next. The spaces in the texts must
  // not reach the battle, so she still has her turn afterwards.
  ana.clicks("Chat"), ana.writes("Boa partida\n"), ana.writes("a todos\n");
  EXPECT_TRUE(ana.reads("Boa partida") && ana.reads("a todos"));
  EXPECT_TRUE(ana.has_turn());
  // The empty line gives the keys back to the battle, and the space that follows uses up her turn.
  ana.writes("\n"), ana.writes(" ");  // with nothing to say, she plays on
  EXPECT_FALSE(ana.has_turn());
}

TEST(WholeGame, lets_her_leave_the_lesson_at_any_moment) {
  Rehearsal phone;
  LonePlayer bia(phone);
  bia.signs_up(), bia.taps("PULAR TUTORIAL");
  const Belongings before(bia.profile().profile());
  // Leaves after 0 steps, then 1, and so on. Odd rounds also fire a shot and leave the app right
  // after it, and every third round goes out through the menu instead of the skip button. So round
  // 1 fires and skips, round 2 only skips, and round 3 fires and takes the menu.
  for (int steps = 0; steps < LonePlayer::STEPS; ++steps) {
    SCOPED_TRACE(steps);
    bia.taps("OPÇÕES"), bia.taps("REFAZER TUTORIAL"), bia.waits_for_battle();
    for (int step = 0; step < steps; ++step) bia.waits_for_turn(), bia.does_step(step);
    bia.leaves_and_comes_back();
    if (steps % 2) bia.waits_for_turn(), bia.fires_at_golden_zone();
    bia.leaves_and_comes_back();
    if (steps % 3)
      bia.taps("PULAR TREINO");
    else
      bia.taps("Menu"), bia.taps("SAIR DO TUTORIAL");
    // Checked every round, so that a gain or loss shows up in the round that caused it.
    EXPECT_EQ(Belongings(bia.profile().profile()), before);
    EXPECT_FALSE(bia.profile().is_in_match());
  }
  bia.taps("OPÇÕES"), bia.taps("REFAZER TUTORIAL"), bia.waits_for_battle();
  for (int step = 0; step < LonePlayer::STEPS; ++step) bia.waits_for_turn(), bia.does_step(step);
  bia.waits_for("ENTENDI!");  // on the weather's card
  // JOGAR must work right after the lesson is left on its last card.
  bia.taps("Menu"), bia.taps("SAIR DO TUTORIAL"), bia.taps("JOGAR");
  EXPECT_EQ(Belongings(bia.profile().profile()), before);
}

TEST(WholeGame, keeps_her_account) {
  Rehearsal phone;
  std::optional<LonePlayer> session(phone);
  LonePlayer& ana = *session;
  ana.taps("CRIAR NOVA CONTA");
  ana.fills("PilotoOrvalis", "Ana"), ana.fills("piloto@email", "ana@email.example");
  // Five letters are one too few, but the terms are asked for first, so the password is only
  // refused once the box is ticked.
  ana.fills("Senha", "cinco"), ana.fills("Confirmar", "cinco"), ana.taps("CADASTRAR E ENTRAR");
  EXPECT_TRUE(ana.reads("marque o aceite dos Termos"));
  ana.taps("Declaro ter +13 anos"), ana.taps("CADASTRAR E ENTRAR");
  EXPECT_TRUE(ana.reads("A Senha deve ter no mínimo 6 caracteres."));
  // With the passwords made visible, a field can be found by its text. The first call changes one
  // field, so the second finds "cinco" only in the other.
  ana.taps("👁"), ana.fills("cinco", "segredo"), ana.fills("cinco", "segredo");
  ana.taps("CADASTRAR E ENTRAR"), ana.taps("PULAR TUTORIAL"), ana.taps("LOJA DE SKINS");
  const int coins = ana.profile().coins();

  session.emplace(phone);
  // The new session opens in the menu without a sign-in.
  EXPECT_TRUE(ana.reads("OPÇÕES"));
  ana.taps("OPÇÕES"), ana.taps("TROCAR DE CONTA"), ana.taps("SAIR DA CONTA");
  // Only the password is filled in, as the form still knows whose account it was.
  ana.fills("••", "errada"), ana.taps("ENTRAR NO JOGO");
  EXPECT_TRUE(ana.reads("E-mail/Apelido ou Senha incorretos."));
  ana.fills("••", "segredo"), ana.taps("ENTRAR NO JOGO"), ana.taps("OPÇÕES");
  EXPECT_TRUE(ana.reads("Ana (Nível 1/24)"));
  EXPECT_EQ(ana.profile().coins(), coins);
}

TEST(WholeGame, deletes_his_account_with_his_password_alone) {
  Rehearsal phone;
  std::optional<LonePlayer> session(phone);
  LonePlayer& beto = *session;
  beto.signs_up("Beto"), beto.taps("PULAR TUTORIAL");
  const int coins = beto.profile().coins();
  // Buying 5000 gold makes this account differ from a new one, which the last check relies on.
  beto.taps("1.200"), beto.taps("R$ 4,90"), beto.taps("FECHAR"), beto.taps("OPÇÕES");

  beto.taps("EXCLUIR MINHA CONTA"), beto.taps("EXCLUIR PERMANENTEMENTE");
  EXPECT_TRUE(beto.reads("Marque a caixa de ciência"));
  beto.taps("1. Estou ciente"), beto.fills("2. Digite a senha", "errada");
  // A small-letter word with a space before it is accepted: the complaint is about the password.
  beto.fills("3. Digite EXCLUIR", " excluir"), beto.taps("EXCLUIR PERMANENTEMENTE");
  EXPECT_TRUE(beto.reads("E-mail/Apelido ou Senha incorretos."));
  // The refused attempts have taken nothing away.
  EXPECT_EQ(beto.profile().coins(), coins + 5000);
  beto.fills("••", "segredo"), beto.taps("EXCLUIR PERMANENTEMENTE"), beto.waits_for("LOGIN");
  EXPECT_TRUE(beto.reads("✅ Conta e dados locais excluídos permanentemente."));
  EXPECT_FALSE(beto.reads("Beto@email.example"));

  // The deletion outlasts a restart, and the same name can then sign up again, starting with the
  // coins of a new player.
  session.emplace(phone).waits_for("LOGIN");
  beto.signs_up("Beto"), beto.taps("PULAR TUTORIAL");  // a new account is offered the lesson again
  EXPECT_EQ(beto.profile().coins(), coins);
}

TEST(WholeGame, sells_a_helmet_once_there_is_enough_gold_for_it) {
  Rehearsal phone;
  std::optional<LonePlayer> session(phone);
  LonePlayer& ana = *session;
  ana.signs_up(), ana.taps("PULAR TUTORIAL");
  ana.taps("TROCAR MOBILE"), ana.taps("Monge"), ana.taps("CONFIRMAR MOBILE");
  ana.taps("LOJA DE SKINS"), ana.taps("Elmo Aviador"), ana.taps("6.100"), ana.taps("CONFIRMAR COMPRA");
  // The helmet costs 6100. The refused purchase leaves it on to be tried.
  EXPECT_TRUE(ana.reads("Gold insuficiente para 'Elmo Aviador'"));
  EXPECT_TRUE(ana.reads("EXPERIMENTANDO"));
  const int coins = ana.profile().coins();
  ana.taps("FECHAR"), ana.taps("1.200"), ana.taps("R$ 4,90"), ana.taps("FECHAR");
  EXPECT_EQ(ana.profile().coins(), coins + 5000);

  // The second tap must not buy again: the balance falls by 6100 once.
  ana.taps("LOJA DE SKINS"), ana.taps("6.100"), ana.taps_twice("CONFIRMAR COMPRA");
  EXPECT_EQ(ana.profile().coins(), coins + 5000 - 6100);
  ana.taps("EQUIPADO! CONTINUAR"), ana.taps("FECHAR");
  session.emplace(phone);
  // The shop's Elmo Aviador has the id head_viking. Both it and the mobile chosen at the start
  // survive the restart.
  EXPECT_EQ(session->profile().get_equipped_avatar().head, AvatarItemId("head_viking"));
  EXPECT_EQ(session->profile().profile().selected_character, MobileId("energy_monk"));
}

}  // namespace
