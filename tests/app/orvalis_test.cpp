/*
 * Plays the game on a scripted device by tapping texts and reading the screen, while
 * rehearsal.play lets the time pass. The fixture starts a game before each test, and start() can
 * replace it with a new one over the same player files, which shows what was really saved. The
 * last test needs no game and checks the frame cap rules as plain functions.
 */
#include "app/orvalis.h"

#include <gtest/gtest.h>

#include "engine/rehearsal.h"
#include "shop/currency_store_modal.h"

namespace {

// The whole game without a window. What it does to its device and its files is seen from outside.
struct OrvalisTest : testing::Test {
  Rehearsal rehearsal;
  const App app = rehearsal.app();
  ScriptedDevice& device = static_cast<ScriptedDevice&>(app.device);
  // Owned by the function the stage holds, so this pointer is good only until the stage shows
  // something else.
  Orvalis* game = nullptr;

  OrvalisTest() { start(); }
  void start() { start(app); }
  void start(const App& app) {
    app.stage.shows({});  // the one before ends first
    const auto own = std::make_shared<Own<Orvalis>>(app);
    game = &**own;
    app.stage.shows([own] { return Part(*own); });
    rehearsal.play(0.1);
  }
  void enter_battle() {
    app.stage.press("JOGAR"), app.stage.release();
    rehearsal.play(5);  // in the lobby, until the other one has come
    tap("INICIAR PARTIDA");
    rehearsal.play(2);
  }
  GlobalGame& profile() { return game->services().game; }
  void tap(const char* text) {
    app.stage.press(text), app.stage.release();
    rehearsal.play(0.05);
  }
};

TEST_F(OrvalisTest, shows_the_menu_and_keeps_what_the_player_has) {
  EXPECT_TRUE(app.stage.sees("1.200"));
  profile().add_coins(300);
  rehearsal.play(0.7);  // while they're counted
  EXPECT_TRUE(app.stage.sees("1.500"));
  start();
  EXPECT_TRUE(app.stage.sees("1.500"));
}

TEST_F(OrvalisTest, sells_gold) {
  const auto own = std::make_shared<Own<Orvalis>>(app);
  const auto store = std::make_shared<Own<CurrencyStoreModal>>((*own)->services(), Currency::GOLD);
  app.stage.shows([own, store] { return Part(*store); });
  rehearsal.play(0.3);
  tap("R$ 4,90");
  rehearsal.play(0.7);
  EXPECT_TRUE(app.stage.sees("+5.000 Gold"));
  EXPECT_TRUE(app.stage.sees("6.200"));
}

TEST_F(OrvalisTest, pays_missions_once_and_sells_what_is_tried_on) {
  tap("MISSÕES");
  rehearsal.play(0.3);
  EXPECT_FALSE(app.stage.sees("COLETAR!"));
  int coins = profile().coins();
  for (const MissionId mission : MissionId::all()) {
    profile().record_mission_progress(mission, 2);
    coins += mission->reward_gold;
  }
  rehearsal.play(0.05);
  // A collected reward changes its button's text, so the next tap finds another mission.
  for (int i = 0; i < MissionId::COUNT; ++i) tap("COLETAR!");
  EXPECT_EQ(profile().coins(), coins);
  EXPECT_TRUE(app.stage.sees("COLETADO ✓"));
  const WeekDay& today = WEEK_DAYS[size_t(profile().missions().weekday())];
  // The second tap goes to the same chest by its day's name and must add nothing, as the expected
  // sum has today's gold once.
  for (const char* chest : {"HOJE • COLETAR!", today.short_name}) tap(chest);
  EXPECT_EQ(profile().coins(), coins + today.gold);

  // Brings the balance to a known sum whatever the rewards were: 11,800 less the price of 6,100
  // leaves 5,700. Tapping the price only tries the skin on; the confirmation pays.
  profile().add_coins(11'800 - profile().coins());
  tap("VOLTAR");
  tap("LOJA DE SKINS");
  rehearsal.play(0.3);
  tap("6.100");
  EXPECT_EQ(profile().coins(), 11'800);
  tap("CONFIRMAR COMPRA");
  EXPECT_EQ(profile().coins(), 5'700);
  EXPECT_TRUE(app.stage.sees("RARO DESBLOQUEADO!"));

  start();
  tap("MISSÕES");
  EXPECT_TRUE(app.stage.sees("COLETADO ✓"));
  EXPECT_FALSE(app.stage.sees("COLETAR!"));
}

TEST_F(OrvalisTest, turns_through_the_mobiles_both_ways) {
  // From index 0 forwards to 1, back to 0, and back once more, which wraps round to the last
  // mobile.
  for (const auto& [arrow, mobile] : {std::pair("▶", 1), {"◀", 0}, {"◀", MobileId::COUNT - 1}}) {
    tap(arrow);
    EXPECT_EQ(profile().profile().selected_character.index(), mobile);
  }
}

TEST_F(OrvalisTest, leads_from_a_mission_to_where_it_can_be_done) {
  tap("MISSÕES");
  tap("IR BATALHAR");
  rehearsal.play(0.5);
  EXPECT_TRUE(app.stage.sees("Nenhuma sala aberta no momento."));
  tap("⚡");  // PARTIDA RÁPIDA
  rehearsal.play(1);
  EXPECT_TRUE(app.stage.sees("TROCAR MAPA"));
}

// Giving up takes a second press, whenever the options have been opened anew, and costs once.
TEST_F(OrvalisTest, leads_into_a_battle_and_back) {
  profile().add_coins(500);
  enter_battle();
  ASSERT_TRUE(app.stage.sees("Menu"));
  EXPECT_EQ(device.frame_limit, 60);
  const char *const leave = "🏳️ ABANDONAR PARTIDA (-15🏆 -100 XP -100🪙)",
                    *const confirm = "⚠️ CONFIRMAR ABANDONO (-15🏆 -100 XP -100🪙)";
  const int coins = profile().coins();
  // The first press on leave must be forgotten when the options are closed, so after the second
  // Menu the text to tap is leave again and not confirm.
  for (const char* text : {"Menu", leave, "▶️ VOLTAR AO JOGO", "Menu"}) {
    ASSERT_TRUE(app.stage.sees(text)) << text;
    tap(text);
    rehearsal.play(0.3);
  }
  // Only 0.05 s lie between these taps, so the confirmation is ignored and the match goes on; the
  // same tap 0.3 s later counts.
  tap(leave), tap(confirm);  // in haste
  rehearsal.play(0.3);
  EXPECT_TRUE(profile().is_in_match());
  EXPECT_EQ(profile().coins(), coins);
  tap(confirm);
  rehearsal.play(0.5);
  EXPECT_TRUE(app.stage.sees("JOGAR"));
  EXPECT_FALSE(profile().is_in_match());
  EXPECT_EQ(profile().coins(), coins - 100);
}

TEST_F(OrvalisTest, goes_on_without_its_maps_and_pictures) {
  const auto nothing = files_on(std::make_shared<MemoryDisk>());
  start({app.stage, app.random, app.player_files, *nothing, app.sounds, app.net, app.device});
  enter_battle();
  EXPECT_TRUE(app.stage.sees("Menu"));
  // The stage outlives this function but the empty files don't, so the game that reads them must
  // end first.
  app.stage.shows({});
}

TEST_F(OrvalisTest, saves_before_it_goes_to_the_background_even_in_battle) {
  profile().begin_match();
  profile().add_coins(300);
  std::string before, after;
  app.player_files.read("savegame.dat", before);
  // No time is played between the two reads, so the save has to be done before this call returns.
  device.background(true);  // the last that is heard, perhaps
  app.player_files.read("savegame.dat", after);
  EXPECT_NE(before, after);
}

TEST_F(OrvalisTest, draws_fewer_frames_when_nobody_touches_the_menu) {
  EXPECT_EQ(device.frame_limit, 60);
  rehearsal.play(12.1);
  EXPECT_EQ(device.frame_limit, 30);
  // The first of these leaves its finger down, so a touch that is held still counts as idle too.
  const std::function<void()> uses[] = {
      [this] { app.stage.press(Vec(5, 5)); },
      [this] { app.stage.drag({1, 0}); },
      [this] { app.stage.type("a"); },
      [this] { app.stage.wheel(1, {5, 5}); },
      [this] { app.stage.point({6, 5}); }};
  for (const auto& use : uses) {
    use();
    EXPECT_EQ(device.frame_limit, 60);
    // The limit falls 12 s after the last use: 11.9 s leave it at 60, and 0.2 s more bring it to
    // 30.
    rehearsal.play(11.9);
    EXPECT_EQ(device.frame_limit, 60);
    rehearsal.play(0.2);
    EXPECT_EQ(device.frame_limit, 30);
  }
  app.stage.press(Vec(5, 5)), app.stage.release();
  // Takes effect at once, though the press just before would otherwise mean 60 frames.
  profile().set_battery_saver_mode(true);
  EXPECT_EQ(device.frame_limit, 30);
}

TEST_F(OrvalisTest, draws_the_film_as_smoothly_as_the_glass_can) {
  game->begin();
  // These 30 s without a touch go well past the 12 s after which the menu slows down.
  for (int i = 0; i < 60; ++i) {
    ASSERT_EQ(device.frame_limit, 60);
    rehearsal.play(0.5);
  }
  ASSERT_TRUE(app.stage.sees("ENTRAR NO JOGO >"));
}

TEST(FrameCap, follows_the_glass_the_battle_and_the_battery) {
  // A rate between two steps comes down to the lower one, as 100 to 90 and 75 to 60. But 36
  // doesn't come down to 30: it gives 60, as 20 and 0 do.
  constexpr struct {
    int refresh_rate, cap;
  } GLASSES[] = {{144, 120}, {100, 90}, {75, 60}, {36, 60}, {30, 30}, {20, 60}, {0, 60}};
  for (const auto& it : GLASSES)
    EXPECT_EQ(FrameCap::get_native_screen_fps_cap(it.refresh_rate), it.cap) << it.refresh_rate;

  // With a glass cap of 120, saving the battery gives 45 in battle, 30 in the menu and 15 when
  // that is idle. Idling alone gives 30.
  constexpr struct {
    bool in_combat, is_idle, saves_battery;
    int cap;
  } CONTEXTS[] = {
      {true, false, false, 120},
      {true, false, true, 45},
      {false, false, false, 120},
      {false, false, true, 30},
      {false, true, false, 30},
      {false, true, true, 15}};
  for (const auto& it : CONTEXTS)
    EXPECT_EQ(FrameCap::get_fps_cap(120, it.in_combat, it.is_idle, it.saves_battery), it.cap);
}

}  // namespace
