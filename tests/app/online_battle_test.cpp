// Two whole games on the real server, played by touching and reading the screen. Once the player on turn has
// driven, aimed and fired, bots play on for both.
#include "app/distant_player.h"

namespace {

constexpr std::nullopt_t ACCEPTED = std::nullopt;  // a command that gives no Refusal

class Player : public DistantPlayer {
 public:
  Player(Meeting& meeting, const std::string& name) : DistantPlayer(meeting, name) {
    profile().set_match_rule_mode(MatchRuleMode::SOLO);
  }
  int turn() { return room().row().turn_number(); }
  void waits_for_battle() {
    DistantPlayer::waits_for_battle();
    stage().listen(match().rules.turn_started, [this](Seat) { turns[turn()] = moment_of(match()); });
  }
  void weakens_all() {  // so that one good hit is enough
    for (const Seat seat : {Seat{0}, Seat{4}})
      match().overrule().mobile(seat)->set_health_authoritative(40, 40, 0);
  }

  std::map<int, Moment> turns;  // as each began
};

struct OnlineBattle : testing::Test {
  Meeting meeting;
  Player ana{meeting, "Ana"}, beto{meeting, "Beto"};

  void SetUp() override {
    ana.taps("JOGAR");
    ASSERT_TRUE(meeting.until([&] { return ana.room().where() == RoomLink::IN_ROOM; }));
    beto.taps("JOGAR"), beto.taps("MARCAR PRONTO"), ana.taps("INICIAR PARTIDA");
    ana.waits_for_battle(), beto.waits_for_battle();
  }
  std::pair<Player&, Player&> in_turn() {  // who begins, and the other one
    const bool is_hers = ana.match().rules.current_player() == ana.seat();
    return {is_hers ? ana : beto, is_hers ? beto : ana};
  }
};

TEST_F(OnlineBattle, is_one_for_both_of_its_players) {
  ana.weakens_all(), beto.weakens_all();

  // The other player sees what the player on turn does, and can't do anything.
  const auto [acts, watches] = in_turn();
  const Seat first = acts.seat();
  ASSERT_TRUE(meeting.until([&] { return acts.match().may_act(first); }));
  meeting.play(1);
  const VehicleBase &here = *acts.match().mobiles[first], &there = *watches.match().mobiles[first];
  const double x = here.place().x, angle = here.aim().current_angle();
  const Key forwards = here.aim().faces_right() ? KEY_RIGHT : KEY_LEFT;
  acts.holds(forwards, 0.2);
  acts.match().overrule().combatant(first).deck = {BattleItemId("wind_change")};
  EXPECT_EQ(acts.match().use_item(first, "wind_change"), ACCEPTED);  // while driving, which must go on
  acts.holds(forwards, 0.3), acts.holds(KEY_UP, 0.4);
  meeting.play(0.3);
  EXPECT_GT(std::abs(here.place().x - x), 10);
  EXPECT_GT(std::abs(here.aim().current_angle() - angle), 5);
  EXPECT_NEAR(there.place().x, here.place().x, 1);
  EXPECT_NEAR(there.aim().current_angle(), here.aim().current_angle(), 1);
  watches.holds(KEY_LEFT, 0.3);
  acts.stage().press("DISPARAR");
  meeting.play(0.6);
  acts.stage().release();
  EXPECT_TRUE(meeting.until([&] { return watches.match().flow.is_shot_open(); }));

  // Beto loses the connection for a second, and then for so long that the match waits for him.
  ana.lets_a_bot_play(), beto.lets_a_bot_play();
  beto.net().cut();
  meeting.play(1);
  beto.net().mend();
  ASSERT_TRUE(meeting.until([&] { return beto.room().where() == RoomLink::IN_ROOM; }));
  beto.net().cut();
  ana.waits_for("📡 Sinal de Beto caiu (1/2 pausas da equipe) • JOGO PAUSADO: 44s");
  beto.net().mend();
  ana.waits_for("✅ Beto reconectou à partida!");

  // His game crashes, and leads him back into the match when it starts again.
  beto.restarts_after_crash(), beto.waits_for_battle(), beto.lets_a_bot_play();

  const int coins = ana.profile().coins();
  for (int i = 0; i < 30 && !(ana.match().is_over() && beto.match().is_over()); ++i)
    meeting.until([&] { return ana.match().is_over() && beto.match().is_over(); });
  EXPECT_EQ(ana.match().rules.winner(), beto.match().rules.winner());
  ASSERT_TRUE(ana.match().rules.winner());
  EXPECT_GE(ana.turns.size(), 1u);
  for (const auto& [turn, moment] : ana.turns)
    if (beto.turns.contains(turn)) EXPECT_TRUE(beto.turns[turn] == moment) << turn;
  const bool ana_won = ana.match().rules.winner() == team_of(ana.seat());
  ana.waits_for(ana_won ? "VITÓRIA!" : "DERROTA");
  beto.waits_for(ana_won ? "DERROTA" : "VITÓRIA!");
  EXPECT_GE(ana.profile().coins(), coins + 30);

  // The next match has the same players on the same seats, though Beto's game crashes on the result.
  const Seat seats[] = {ana.seat(), beto.seat()};
  beto.restarts_after_crash(), ana.taps("VOLTAR À SALA");
  beto.taps("MARCAR PRONTO"), ana.taps("INICIAR PARTIDA");
  ana.waits_for_battle(), beto.waits_for_battle();
  EXPECT_EQ(ana.seat(), seats[0]);
  EXPECT_EQ(beto.seat(), seats[1]);

  // After 15 s without a connection his game plays on alone, and later returns to the room's match.
  beto.net().cut();
  beto.waits_for("⚠️ Sem conexão com o servidor após 15s");
  beto.net().mend();
  ASSERT_TRUE(meeting.until([&] { return beto.room().where() == RoomLink::IN_ROOM; }));
  EXPECT_TRUE(meeting.until([&] { return beto.turn() == ana.turn() && beto.match().rules.obeys_room(); }));
  EXPECT_EQ(beto.match().rules.current_player(), ana.match().rules.current_player());

  // Giving up costs coins, and the other player wins at once.
  beto.taps("Menu"), beto.taps("🏳️ ABANDONAR PARTIDA (-15🏆 -100 XP -100🪙)");
  const int before = beto.profile().coins();
  beto.taps("⚠️ CONFIRMAR ABANDONO (-15🏆 -100 XP -100🪙)");
  EXPECT_EQ(beto.profile().coins(), before - 100);
  ana.waits_for("🏳️ Beto ABANDONOU A PARTIDA!"), ana.waits_for("VITÓRIA!");
  beto.waits_for("JOGAR");
}

TEST_F(OnlineBattle, shows_its_end_to_a_player_who_was_offline_when_it_came) {
  const auto [wins, loses] = in_turn();
  const Seat first = wins.seat();
  ASSERT_TRUE(meeting.until([&] { return wins.match().may_act(first); }));
  EXPECT_TRUE(wins.match().fire({.seat = first, .angle = -80, .force = 500}));
  loses.net().cut();
  wins.match().overrule().mobile(loses.seat())->take_damage(1e6, DamageType::EXPLOSION, first);
  wins.taps("VOLTAR À SALA");
  meeting.play(20);  // the loser's game plays on alone

  const int coins = loses.profile().coins();
  loses.net().mend();
  loses.waits_for("DERROTA");
  EXPECT_GT(loses.profile().coins(), coins);
  loses.taps("VOLTAR À SALA"), loses.waits_for("CHAT DA SALA");
}

TEST_F(OnlineBattle, says_why_it_is_gone_after_its_server_has_restarted) {
  const int coins = ana.profile().coins();
  for (Player* it : {&ana, &beto}) it->net().cut();
  meeting.restart_server();
  for (Player* it : {&ana, &beto}) it->net().mend();
  for (Player* it : {&ana, &beto}) it->waits_for("⚠️ Sua partida não existe mais no servidor");
  EXPECT_EQ(ana.profile().coins(), coins);
  ana.taps("JOGAR"), beto.taps("JOGAR"), ana.waits_for("Beto");
}

// The player on turn drives, uses an item, teleports, and has the next turn, too, before the other phone
// shows any of it.
TEST_F(OnlineBattle, shows_rivals_in_the_right_place_on_a_phone_that_lags) {
  const auto [acts, watches] = in_turn();
  const Seat first = acts.seat();
  for (Player* it : {&ana, &beto}) {
    it->match().overrule().mobile(watches.seat())->set_delay_authoritative(9000);
    it->match().overrule().combatant(first).deck = {BattleItemId("wind_change"), BattleItemId("teleport")};
  }
  ASSERT_TRUE(meeting.until([&] { return acts.match().may_act(first); }));
  meeting.play(1);

  const VehicleBase &here = *acts.match().mobiles[first], &there = *watches.match().mobiles[first];
  watches.stage().speed = 0.001;
  EXPECT_EQ(acts.match().use_item(first, "wind_change"), ACCEPTED);
  acts.holds(here.aim().faces_right() ? KEY_RIGHT : KEY_LEFT, 0.4);
  const double x = here.place().x;
  EXPECT_EQ(acts.match().use_item(first, "teleport"), ACCEPTED);
  const double up = here.aim().faces_right() ? -70 : -110;
  EXPECT_TRUE(acts.match().fire({.seat = first, .angle = up, .force = 450}));
  const auto plays_again = [first](Player& it) { return it.turn() == 2 && it.match().may_act(first); };
  ASSERT_TRUE(meeting.until([&] { return plays_again(acts); }));
  watches.stage().speed = 1;
  ASSERT_TRUE(meeting.until([&] { return plays_again(watches); }));
  meeting.play(0.3);
  EXPECT_GT(std::abs(here.place().x - x), 100);
  EXPECT_NEAR(there.place().x, here.place().x, 1);
}

}  // namespace
