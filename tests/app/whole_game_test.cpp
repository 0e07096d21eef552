// The whole game as somebody plays it who has nothing but the glass and the keys.
#include <gtest/gtest.h>

#include "ai/bot_tactical_brain.h"
#include "app/orvalis.h"
#include "battle/tutorial/ideal_force.h"
#include "engine/rehearsal.h"

namespace {

constexpr Seat OWN{0};
constexpr Seconds PATIENCE = 30;

class Player {
 public:
  explicit Player(Rehearsal& phone) : _rehearsal(phone) {
    _game->begin();
    _app.stage.shows([this] { return Part(_game); });
    plays_on(0.1);
    EXPECT_FALSE(_app.stage.sees("JOGAR"));  // but the maker's mark
    taps("AVANÇAR");
  }
  ~Player() { _app.stage.shows({}); }

  const GlobalGame& profile() { return _game->services().game; }

  void fills(const char* field, const char* text) {  // by what stands there, which goes
    taps(field);
    for (int i = 0; i < 40; ++i) _app.stage.type("\b");  // whatever she had typed
    _app.stage.type(text);
    plays_on(0.1);
  }
  void signs_up() {
    taps("CRIAR NOVA CONTA");
    fills("PilotoOrvalis", "Ana"), fills("piloto@email", "ana@email.example");
    fills("Senha", "segredo"), fills("Confirmar", "segredo");
    taps("Declaro ter +13 anos"), taps("CADASTRAR E ENTRAR");
  }

  // The lesson's steps, as its cards ask for them.
  static constexpr int STEPS = 5;
  void does_step(int step) {
    const HudPlaces hud = _game->battle()->hud().places();
    if (step == 0) rests_on(hud.right, 0.3);
    if (step == 1) plays_on(0.5), rests_on(hud.up, 0.25);
    if (step == 2) fires_at_golden_zone();
    if (step == 3) taps(hud.shot2);
    if (step == 4) taps(hud.item1), fires_at_golden_zone();
    plays_on(0.2);
  }
  void fires_at_golden_zone() {
    const Match& match = _game->battle()->match();
    const VehicleBase& own = *match.mobiles[OWN];
    const double ideal = find_ideal_force(
        match.bots.view(OWN),
        own.aim().weapon(),
        own.get_real_shoot_angle(),
        match.mobiles[Seat{4}]->place());
    const BattleHud& hud = _game->battle()->hud();
    _app.stage.press(hud.places().fire.centre());
    while (match.may_act(OWN) && hud.fire().force() < ideal * MAX_SHOOT_FORCE) plays_on(TICK);
    _app.stage.release();
    plays_on(0.3);
  }
  void waits_for_turn() {
    for (Seconds waited = 0; !_game->battle()->match().may_act(OWN); waited += 0.1) {
      ASSERT_LT(waited, PATIENCE);
      plays_on(0.1);
    }
  }
  bool has_destroyed_the_target() { return _game->battle()->match().rules.winner() == Team::A; }
  void is_called_away() {  // and comes back, with the phone turned
    const Vec glass = _app.stage.glass();
    _app.device.background(true);
    _app.stage.cancel_all();
    plays_on(0.2);
    _app.device.background(false);
    for (const Vec now : {Vec(1560, 720), glass}) _app.stage.resize(now), plays_on(0.2);
  }

  void waits_for(const char* text) {
    for (Seconds waited = 0; !_app.stage.sees(text); waited += 0.1) {
      ASSERT_LT(waited, PATIENCE) << text;
      plays_on(0.1);
    }
  }
  void taps(const char* text) {
    waits_for(text);
    plays_on(0.3);  // the curtain may still be lifting
    _app.stage.press(text), _app.stage.release();
    plays_on(0.1);
  }
  void taps_twice(const char* text) {
    plays_on(0.3);
    _app.stage.press(text), _app.stage.release();
    plays_on(TICK);
    if (reads(text)) _app.stage.press(text), _app.stage.release();
    plays_on(0.1);
  }
  bool reads(const char* text) { return _app.stage.sees(text); }

  void takes_another_mobile_and_item() {
    taps("ESCOLHER"), taps("▶"), taps("EQUIPAR MOBILE");
    taps("ITENS DE"), taps("Mudar Vento"), taps("FECHAR");
  }
  void has_taken_them() {
    EXPECT_EQ(profile().profile().selected_character, MobileId("cosmic_goalie"));
    EXPECT_EQ(profile().profile().equipped_battle_items[0], BattleItemId("wind_change"));
  }
  void fights_with_them() {
    const Match& match = _game->battle()->match();
    EXPECT_EQ(match.mobiles[OWN]->mobile(), MobileId("cosmic_goalie"));
    EXPECT_EQ(match.combatants[OWN].deck[0], BattleItemId("wind_change"));
  }

  // The music begins with what she reads.
  void hears_with(const char* music, const char* text) {
    const auto plays = [&] { return _game->services().sound.get_active_bgm_context() == music; };
    for (Seconds waited = 0; !_app.stage.sees(text); waited += TICK) {
      ASSERT_LT(waited, PATIENCE) << text;
      ASSERT_FALSE(plays());
      plays_on(TICK);
    }
    EXPECT_TRUE(plays());
  }

  // Somebody answers what she has just said, and it's seen over his mobile.
  void is_answered() {
    const Chat& chat = *_game->services().social.chat;
    const int said = chat.count(Chat::ROOM);
    _app.stage.wheel(-20, {640, 300});  // so that she sees the whole island
    for (Seconds waited = 0; chat.count(Chat::ROOM) == said; waited += 0.1) {
      ASSERT_LT(waited, 3);
      plays_on(0.1);
    }
    EXPECT_FALSE(chat.lines(Chat::ROOM).back().is_own);
    plays_on(0.1);
    EXPECT_TRUE(_app.stage.sees("Chat (1)"));
    EXPECT_TRUE(_app.stage.sees(chat.lines(Chat::ROOM).back().text));
  }

  void is_in_battle() {
    const auto is_there = [&] { return _game->battle() && !_game->battle()->match().is_over(); };
    for (Seconds waited = 0; !is_there(); waited += 0.1) {
      ASSERT_LT(waited, PATIENCE);
      plays_on(0.1);
    }
    plays_on(0.5);  // until the curtain has lifted
  }

  // She aims as a master would, who is off by half a degree.
  void wins() {
    const Match& match = _game->battle()->match();
    BotTacticalBrain mind({.seat = OWN, .level = 24}, 0, 1);
    while (!match.is_over()) {
      ASSERT_LT(match.rules.turns_started(), 60);
      if (match.may_act(OWN)) shoots(match, mind);
      _app.stage.speed = match.may_act(OWN) ? 1 : 6;  // time flies while others play
      plays_on(0.1);
    }
    _app.stage.speed = 1;
    EXPECT_EQ(match.rules.winner(), Team::A);
  }

 private:
  void plays_on(Seconds time) { _rehearsal.play(time); }
  void holds(Key key, Seconds time) {
    _app.stage.press(key);
    plays_on(time);
    _app.stage.release(key);
    plays_on(TICK);
  }

  void rests_on(Rect where, Seconds time) {
    _app.stage.press(where.centre());
    plays_on(time);
    _app.stage.release();
  }
  void taps(Rect where) {
    _app.stage.press(where.centre()), _app.stage.release();
    plays_on(TICK);
  }

  void shoots(const Match& match, BotTacticalBrain& mind) {
    constexpr Key ITEMS[] = {KEY_F1, KEY_F2, KEY_F3, KEY_F4};
    const VehicleBase& own = *match.mobiles[OWN];
    const BotShotPlan plan = mind.plan_bot_shot_turn(match.bots.view(OWN));
    if (!plan.valid) return;
    _app.stage.speed = 1;
    const BattleHud& hud = _game->battle()->hud();
    const HudPlaces places = hud.places();
    const Rect weapons[] = {places.shot1, places.shot2, places.special};
    const BattleDeck deck = match.combatants[OWN].deck;
    taps(weapons[int(plan.weapon) - 1]);
    for (size_t slot = 0; slot < deck.size(); ++slot)
      if (plan.item && deck[slot] == plan.item) holds(ITEMS[slot], TICK);

    const bool to_right = at_degrees(plan.angle, 1).x >= 0;
    if (to_right != own.aim().faces_right()) holds(to_right ? KEY_RIGHT : KEY_LEFT, 2 * TICK);
    for (int tries = 0; tries < 90 && match.may_act(OWN); ++tries) {
      const double way = own.aim().to_local(plan.angle, own.chassis().tilt()) - own.aim().current_angle();
      if (std::abs(way) <= 0.5) break;
      holds(way < 0 ? KEY_UP : KEY_DOWN, std::abs(way) > 9 ? 0.2 + (std::abs(way) - 5) / 35 : TICK);
    }
    _app.stage.press("DISPARAR");
    while (match.may_act(OWN) && hud.fire().force() < std::min(plan.force, MAX_SHOOT_FORCE) - 6)
      plays_on(TICK);
    _app.stage.release();
    mind.remember(plan);
  }

  Rehearsal& _rehearsal;
  const App _app = _rehearsal.app();
  const Own<Orvalis> _game{_app};
};

TEST(WholeGame, from_the_board_through_two_won_battles_and_back) {
  Rehearsal phone;
  std::optional<Player> ana_now(phone);
  Player& ana = *ana_now;
  ana.signs_up(), ana.taps("PULAR TUTORIAL");
  const int coins = ana.profile().coins();
  ana.taps("JOGAR"), ana.takes_another_mobile_and_item();
  ana.taps("INICIAR PARTIDA"), ana.is_in_battle(), ana.fights_with_them();
  ana.taps("Chat"), ana.taps("🔥 Bom"), ana.taps("Fechar ▼"), ana.is_answered();
  ana.wins(), ana.hears_with("victory", "VITÓRIA!");
  ana.taps("JOGAR NOVAMENTE"), ana.is_in_battle(), ana.wins(), ana.taps("IR PRO MENU");
  EXPECT_EQ(ana.profile().profile().matches_played, 2);
  EXPECT_GE(ana.profile().coins(), coins + 2 * 150);
  EXPECT_FALSE(ana.profile().is_in_match());

  // It's Monday, and some of the day's missions are done.
  const int before = ana.profile().coins();
  ana.taps("MISSÕES"), ana.taps("TER");
  EXPECT_TRUE(ana.reads("🔒 Disponível apenas no respectivo dia da semana."));
  ana.taps("COLETAR!");
  const int after_mission = ana.profile().coins();
  EXPECT_GE(after_mission, before + 150);
  ana.taps("SEG"), ana.taps("SEG");
  EXPECT_EQ(ana.profile().coins(), after_mission + 150);
  EXPECT_TRUE(ana.reads("Sequência: 1/7 Dias"));
  ana.taps("VOLTAR"), ana.taps("JOGAR"), ana.taps("INICIAR PARTIDA"), ana.is_in_battle();
  ana_now.emplace(phone).has_taken_them();
}

struct Belongings {
  int coins, trophies, xp, matches;
  explicit Belongings(const GlobalGame& game)
      : coins(game.coins()),
        trophies(game.trophies()),
        xp(game.player_xp()),
        matches(game.profile().matches_played) {}
  bool operator==(const Belongings&) const = default;
};

TEST(WholeGame, teaches_a_beginner_and_pays_her_first_real_battle) {
  Rehearsal phone;
  Player bia(phone);
  bia.signs_up();
  const Belongings before(bia.profile());
  bia.taps("INICIAR TREINO"), bia.is_in_battle();
  for (int step = 0; step < Player::STEPS; ++step) bia.waits_for_turn(), bia.does_step(step);
  bia.waits_for("ENTENDI!"), bia.is_called_away(), bia.taps("ENTENDI!");
  EXPECT_TRUE(bia.has_destroyed_the_target());
  bia.waits_for("IR PARA A ARENA"), bia.is_called_away();
  bia.taps("IR PARA A ARENA"), bia.taps("JOGAR");
  EXPECT_TRUE(bia.profile().profile().tutorial_completed);
  EXPECT_EQ(Belongings(bia.profile()), before);
  bia.taps("INICIAR PARTIDA"), bia.is_in_battle(), bia.wins(), bia.taps("IR PRO MENU");
  EXPECT_GE(bia.profile().coins(), before.coins + 150);
}

TEST(WholeGame, lets_her_leave_the_lesson_at_any_moment) {
  Rehearsal phone;
  Player bia(phone);
  bia.signs_up(), bia.taps("PULAR TUTORIAL");
  const Belongings before(bia.profile());
  for (int steps = 0; steps < Player::STEPS; ++steps) {
    SCOPED_TRACE(steps);
    bia.taps("OPÇÕES"), bia.taps("REFAZER TUTORIAL"), bia.is_in_battle();
    for (int step = 0; step < steps; ++step) bia.waits_for_turn(), bia.does_step(step);
    bia.is_called_away();
    if (steps % 2) bia.waits_for_turn(), bia.fires_at_golden_zone();
    bia.is_called_away();
    if (steps % 3)
      bia.taps("PULAR TREINO");
    else
      bia.taps("Menu"), bia.taps("SAIR DO TUTORIAL");
    EXPECT_EQ(Belongings(bia.profile()), before);
    EXPECT_FALSE(bia.profile().is_in_match());
  }
  bia.taps("OPÇÕES"), bia.taps("REFAZER TUTORIAL"), bia.is_in_battle();
  for (int step = 0; step < Player::STEPS; ++step) bia.waits_for_turn(), bia.does_step(step);
  bia.waits_for("ENTENDI!");  // on the weather's card
  bia.taps("Menu"), bia.taps("SAIR DO TUTORIAL"), bia.taps("JOGAR");
  EXPECT_EQ(Belongings(bia.profile()), before);
}

TEST(WholeGame, keeps_her_account_and_deletes_his) {
  Rehearsal phone;
  std::optional<Player> now(phone);
  Player& ana = *now;
  ana.taps("CRIAR NOVA CONTA");
  ana.fills("PilotoOrvalis", "Ana"), ana.fills("piloto@email", "ana@email.example");
  ana.fills("Senha", "cinco"), ana.fills("Confirmar", "cinco"), ana.taps("CADASTRAR E ENTRAR");
  EXPECT_TRUE(ana.reads("marque o aceite dos Termos"));
  ana.taps("Declaro ter +13 anos"), ana.taps("CADASTRAR E ENTRAR");
  EXPECT_TRUE(ana.reads("A Senha deve ter no mínimo 6 caracteres."));
  ana.taps("👁"), ana.fills("cinco", "segredo"), ana.fills("cinco", "segredo");
  ana.taps("CADASTRAR E ENTRAR"), ana.taps("PULAR TUTORIAL"), ana.taps("LOJA DE SKINS");
  const int coins = ana.profile().coins();

  now.emplace(phone);
  EXPECT_TRUE(ana.reads("OPÇÕES"));
  ana.taps("OPÇÕES"), ana.taps("TROCAR DE CONTA"), ana.taps("SAIR DA CONTA");
  ana.fills("••", "errada"), ana.taps("ENTRAR NO JOGO");
  EXPECT_TRUE(ana.reads("E-mail/Apelido ou Senha incorretos."));
  ana.fills("••", "segredo"), ana.taps("ENTRAR NO JOGO"), ana.taps("OPÇÕES");
  EXPECT_TRUE(ana.reads("Ana (Nível 1/24)"));
  EXPECT_EQ(ana.profile().coins(), coins);

  ana.taps("EXCLUIR MINHA CONTA"), ana.taps("EXCLUIR PERMANENTEMENTE");
  EXPECT_TRUE(ana.reads("Marque a caixa de ciência"));
  ana.taps("1. Estou ciente"), ana.fills("2. Digite a senha", "errada"),
      ana.fills("3. Digite EXCLUIR", " excluir");
  ana.taps("EXCLUIR PERMANENTEMENTE");
  EXPECT_TRUE(ana.reads("E-mail/Apelido ou Senha incorretos."));
  ana.fills("••", "segredo"), ana.taps("EXCLUIR PERMANENTEMENTE");
  EXPECT_TRUE(ana.reads("LOGIN"));
  EXPECT_FALSE(ana.reads("ana@email.example"));
  now.emplace(phone);
  EXPECT_TRUE(ana.reads("LOGIN"));
}

TEST(WholeGame, unwraps_a_helmet_that_she_could_not_pay_at_first) {
  Rehearsal phone;
  std::optional<Player> now(phone);
  Player& ana = *now;
  ana.signs_up(), ana.taps("PULAR TUTORIAL");
  ana.taps("TROCAR MOBILE"), ana.taps("Monge"), ana.taps("CONFIRMAR MOBILE");
  ana.taps("LOJA DE SKINS"), ana.taps("Elmo Aviador"), ana.taps("6.100"), ana.taps("CONFIRMAR COMPRA");
  EXPECT_TRUE(ana.reads("Gold insuficiente para 'Elmo Aviador'"));
  EXPECT_TRUE(ana.reads("EXPERIMENTANDO"));
  const int coins = ana.profile().coins();
  ana.taps("FECHAR"), ana.taps("1.200"), ana.taps("R$ 4,90"), ana.taps("FECHAR");
  EXPECT_EQ(ana.profile().coins(), coins + 5000);

  ana.taps("LOJA DE SKINS"), ana.taps("6.100"), ana.taps_twice("CONFIRMAR COMPRA");
  EXPECT_EQ(ana.profile().coins(), coins + 5000 - 6100);
  ana.taps("EQUIPADO! CONTINUAR"), ana.taps("FECHAR");
  now.emplace(phone);
  EXPECT_EQ(now->profile().get_equipped_avatar().head, AvatarItemId("head_viking"));
  EXPECT_EQ(now->profile().profile().selected_character, MobileId("energy_monk"));
}

}  // namespace
