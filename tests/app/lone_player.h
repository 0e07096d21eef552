/*
 * Lets a test play the game alone through touches and keys, from the sign-up and the lesson to a
 * won battle. Time moves on through plays_on(), which plays the given Rehearsal, so each waiting
 * method plays a little and looks again. Buttons are mostly found by their text, while turns,
 * angles and places on the HUD are read straight from the running game. In battle, wins() decides
 * when to shoot, and shoots() turns a bot's plan into touches.
 */
#pragma once

#include "ai/bot_tactical_brain.h"
#include "app/fingers.h"
#include "app/orvalis.h"
#include "battle/tutorial/ideal_force.h"

// A player with a whole game and without a server. Made again on the same phone, it's the same player after a
// restart.
class LonePlayer : public Fingers {
 public:
  static constexpr Seat OWN{0};

  explicit LonePlayer(Rehearsal& phone)
      : Fingers(phone.app().stage, [&phone](Seconds time) { phone.play(time); }), _app(phone.app()) {
    // The game begins before the stage shows it, and the tap at the end waits until the maker's
    // mark can be passed. A constructed player is therefore already beyond that first screen.
    _game->begin();
    _app.stage.shows([this] { return Part(_game); });
    plays_on(0.1);
    EXPECT_FALSE(_app.stage.sees("JOGAR"));  // the maker's mark comes first
    taps("AVANÇAR");
  }
  // The stage's callback holds this object, so it's taken away before _game is destroyed.
  ~LonePlayer() { _app.stage.shows({}); }

  using Fingers::taps;
  const GlobalGame& profile() { return _game->services().game; }

  void signs_up(const std::string& name = "Ana") {
    taps("CRIAR NOVA CONTA");
    fills("PilotoOrvalis", name.c_str()), fills("piloto@email", (name + "@email.example").c_str());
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
    // The last step needs the item chosen first and then a whole shot, as in step 2.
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
    // Holding the button charges the shot. find_ideal_force() gives a share of the full force, so
    // 0.5 means holding until half of MAX_SHOOT_FORCE is reached. Looking again after each TICK
    // keeps the excess to what one tick adds, and may_act() ends the loop if the turn runs out
    // first.
    _app.stage.press(hud.places().fire.centre());
    while (match.may_act(OWN) && hud.fire().force() < ideal * MAX_SHOOT_FORCE) plays_on(TICK);
    _app.stage.release();
    plays_on(0.3);
    EXPECT_FALSE(reads("DE 06")) << "the card hides what she has fired";
  }
  void waits_for_turn() {
    // ASSERT_LT leaves just this method when patience ends, so the calling test goes on with its
    // failure noted.
    for (Seconds waited = 0; !_game->battle()->match().may_act(OWN); waited += 0.1) {
      ASSERT_LT(waited, PATIENCE);
      plays_on(0.1);
    }
  }
  bool has_turn() { return _game->battle()->match().may_act(OWN); }
  bool has_destroyed_the_target() { return _game->battle()->match().rules.winner() == Team::A; }
  void leaves_and_comes_back() {  // to the game, with the phone turned
    const Vec glass = _app.stage.glass();
    _app.device.background(true);
    // Touches are dropped while the game is in the background, so that no finger is still down
    // when it returns with another glass size.
    _app.stage.cancel_all();
    plays_on(0.2);
    _app.device.background(false);
    for (const Vec now : {Vec(1560, 720), glass}) _app.stage.resize(now), plays_on(0.2);
  }

  void taps_twice(const char* text) {
    plays_on(0.3);
    _app.stage.press(text), _app.stage.release();
    plays_on(TICK);
    // The second tap comes one TICK later, and only if the text is still there, as the first may
    // have closed the screen.
    if (reads(text)) _app.stage.press(text), _app.stage.release();
    plays_on(0.1);
  }

  void takes_another_mobile_and_item() {
    taps("ESCOLHER"), taps("▶"), taps("EQUIPAR MOBILE");
    taps("ITENS DE"), taps("Mudar Vento"), taps("FECHAR");
  }
  void expects_them_in_profile() {
    EXPECT_EQ(profile().profile().selected_character, MobileId("cosmic_goalie"));
    EXPECT_EQ(profile().profile().equipped_battle_items[0], BattleItemId("wind_change"));
  }
  void expects_them_in_battle() {
    const Match& match = _game->battle()->match();
    EXPECT_EQ(match.mobiles[OWN]->mobile(), MobileId("cosmic_goalie"));
    EXPECT_EQ(match.combatants[OWN].deck[0], BattleItemId("wind_change"));
  }

  // The music must begin with the text, not before it.
  void waits_for_music_with(const char* music, const char* text) {
    const auto plays = [&] { return _game->services().sound.get_active_bgm_context() == music; };
    for (Seconds waited = 0; !_app.stage.sees(text); waited += TICK) {
      ASSERT_LT(waited, PATIENCE) << text;
      // Checked before each tick, so music that starts even one tick ahead of the text fails. The
      // loop ends once the text is seen, and by then the music must be playing.
      ASSERT_FALSE(plays());
      plays_on(TICK);
    }
    EXPECT_TRUE(plays());
  }

  int chat_lines() { return _game->services().social.chat->count(Chat::ROOM); }

  // A bot answers in the chat, and its words are seen over its mobile.
  void waits_for_answer() {
    const Chat& chat = *_game->services().social.chat;
    // Counted before the wait, so that lines already in the chat aren't taken for the answer.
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

  void waits_for_battle() {
    // battle() is tested for null first, and a battle that is already over doesn't count, so a
    // rematch is waited for as well.
    const auto is_there = [&] { return _game->battle() && !_game->battle()->match().is_over(); };
    for (Seconds waited = 0; !is_there(); waited += 0.1) {
      ASSERT_LT(waited, PATIENCE);
      plays_on(0.1);
    }
    plays_on(0.5);  // until the curtain has lifted
  }

  // Each shot is planned by a bot of the highest level, and aimed by keys to half a degree.
  void wins() {
    const Match& match = _game->battle()->match();
    // One mind serves the whole battle, since shoots() hands each plan back to it through
    // remember().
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
    // Without a valid plan nothing is touched, and wins() asks again after its next 0.1 s if the
    // turn still lasts.
    if (!plan.valid) return;
    _app.stage.speed = 1;
    const BattleHud& hud = _game->battle()->hud();
    const HudPlaces places = hud.places();
    const Rect weapons[] = {places.shot1, places.shot2, places.special};
    const BattleDeck deck = match.combatants[OWN].deck;
    // The plan counts weapons from 1 and the array from 0, so weapon 1 is shot1 and weapon 3 is
    // special.
    taps(weapons[int(plan.weapon) - 1]);
    for (size_t slot = 0; slot < deck.size(); ++slot)
      if (plan.item && deck[slot] == plan.item) holds(ITEMS[slot], TICK);

    // The mobile is turned before the aiming loop, because to_local() there works from the state
    // it is in by then.
    if (plan.faces_right != own.aim().faces_right()) holds(plan.faces_right ? KEY_RIGHT : KEY_LEFT, 2 * TICK);
    for (int tries = 0; tries < 90 && match.may_act(OWN); ++tries) {
      // The plan's angle is converted with the chassis' present tilt, then compared with the
      // barrel's. A negative difference asks for KEY_UP.
      const double way = own.aim().to_local(plan.angle, own.chassis().tilt()) - own.aim().current_angle();
      if (std::abs(way) <= 0.5) break;
      // Far from the goal the key is held longer: 20 degrees give 0.2 + 15 / 35, about 0.63 s.
      // Within 9 degrees it's held for one TICK at a time, so that the last steps are fine enough
      // to stop within half a degree.
      holds(way < 0 ? KEY_UP : KEY_DOWN, std::abs(way) > 9 ? 0.2 + (std::abs(way) - 5) / 35 : TICK);
    }
    _app.stage.press("DISPARAR");
    // A plan above MAX_SHOOT_FORCE is capped first. The finger then lets go within 6 of the goal,
    // as the force is only read once a tick.
    while (match.may_act(OWN) && hud.fire().force() < std::min(plan.force, MAX_SHOOT_FORCE) - 6)
      plays_on(TICK);
    _app.stage.release();
    mind.remember(plan);
  }

  // Declared before _game, which is built from it.
  const App _app;
  const Own<Orvalis> _game{_app};
};
