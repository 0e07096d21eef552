/*
 * Runs the lobby screen with the player's real services on a Rehearsal, presses what is on the
 * glass by its text, and reads the outcome from the profile, the next match or the glass. open()
 * sets up the roster and builds the screen anew for a team size; the constructor calls it with 1.
 * The last test touches at random and watches the current scene to see whether a battle has begun.
 */
#include "lobby/lobby_room_screen.h"

#include <gtest/gtest.h>

#include "engine/rehearsal.h"
#include "social/online_player.h"

namespace {

// The lobby as somebody sees it who has just come from the menu.
struct LobbyRoomScreenTest : testing::Test {
  Rehearsal rehearsal;
  // Almost all members below are built from this, so it has to come before them.
  const App app = rehearsal.app();
  MapLoader maps{app.resources};
  OnlinePlayer player{app.stage, app.player_files, app.resources, app.device, app.random, app.net};
  Own<IAPBillingService> billing{IAPBillingService::Surroundings{
      app.stage, app.device, player.settings, player.log, *player.account, *player.game}};
  Own<SoundManager> sound{app, *player.game};
  PilotAvatarComposer avatars{app.resources};
  // The first function uses loader, which is declared further down, so no scene may change before
  // the fixture is complete. The second makes an empty picture for any scene: the tests need
  // scene(), not the other screens.
  Own<Screens> screens{[this](Scene) { return loader->load(); }, [](Scene) { return [] { return Part(); }; }};
  std::unique_ptr<Own<LobbyRoomScreen>> screen;
  struct Loader : Living {
    explicit Loader(const Schedule& schedule) : Living(schedule) {}
    Task load() { co_return; }  // screens that have nothing to load
  };
  Own<Loader> loader{app.stage};

  LobbyRoomScreenTest() { open(1); }
  // The picture on the stage reads this fixture's members, so it has to go before they do.
  ~LobbyRoomScreenTest() override { app.stage.shows({}); }
  void open(int size) {
    // The old picture draws *screen, so the stage lets go of it before the screen is destroyed,
    // and the screen goes before the roster is set up anew.
    app.stage.shows({});
    screen = nullptr;
    player.game->setup_lobby_roster(size, true);
    const Services services = {app, *player.game, *sound, avatars, *screens};
    const ShopServices with_shop = {player.services(services), *billing};
    screen = std::make_unique<Own<LobbyRoomScreen>>(with_shop, maps);
    app.stage.shows([this] { return part({}, *screen, screens); });
    app.stage.advance(0.1);
  }
  void tap(const char* text) {
    app.stage.press(text), app.stage.release();
    app.stage.advance(0.3);
  }
  const Profile& profile() { return player.game->profile(); }
};

TEST_F(LobbyRoomScreenTest, leafs_through_the_mobiles_by_finger_wheel_and_dice_and_takes_one) {
  tap("ESCOLHER");
  ASSERT_TRUE(app.stage.sees("SOLDADO DE BRINQUEDO  1/10"));
  app.stage.press(Vec{640, 330});
  // 90 units to the right lead two mobiles back, past the first: 1, 10, 9.
  for (int i = 0; i < 9; ++i) app.stage.drag({10, 0}), app.stage.advance(0.05);
  app.stage.release();
  EXPECT_TRUE(app.stage.sees("9/10"));
  // Two steps of the wheel lead on again, past the last: 9, 10, 1.
  app.stage.wheel(-2, {640, 330});
  app.stage.advance(0.05);
  EXPECT_TRUE(app.stage.sees("1/10"));
  for (int i = 0; i < 20; ++i) tap("🎲  ALEATÓRIO");
  tap("FECHAR");
  EXPECT_EQ(profile().selected_character, MobileId("toy_soldier"));  // until one is chosen

  tap("ESCOLHER"), tap("▶"), tap("EQUIPAR MOBILE");
  EXPECT_EQ(profile().selected_character, MobileId("cosmic_goalie"));
  // The choice has to arrive in the match as well as in the profile.
  EXPECT_EQ(player.game->next_match.local_player().character_id, MobileId("cosmic_goalie"));
}

TEST_F(LobbyRoomScreenTest, offers_the_second_mobile_in_tag_matches_alone) {
  EXPECT_FALSE(app.stage.sees("2º MOBILE"));
  tap("TAG");
  tap("🔄 2º MOBILE (TAG): Monge de Energia"), tap("▶"), tap("EQUIPAR 2º MOBILE");
  EXPECT_TRUE(app.stage.sees("🔄 2º MOBILE (TAG): Dançarina da Luz"));
}

TEST_F(LobbyRoomScreenTest, lets_items_change_places_and_come_anew) {
  const auto deck = [this] { return BattleItems::texts_of(profile().equipped_battle_items); };
  using Texts = std::vector<std::string>;
  // With the third slot picked, an item that is already in the first changes places with it: dual
  // and teleport swap.
  tap("ITENS DE"), tap("EQUIPADO (3º SLOT)"), tap("JÁ NO DECK (1º SLOT)");
  EXPECT_EQ(deck(), (Texts{"teleport", "dual_plus", "dual", "energy_kit"}));
  // The third slot is still picked. This item isn't in the deck yet, so it replaces dual there.
  tap("Mudar Vento");
  EXPECT_EQ(deck(), (Texts{"teleport", "dual_plus", "wind_change", "energy_kit"}));
  tap("PADRÃO");
  EXPECT_EQ(deck(), (Texts{"dual", "dual_plus", "teleport", "energy_kit"}));
}

// Fingers that know nothing. Whatever they do, no battle begins before all are there.
TEST_F(LobbyRoomScreenTest, begins_no_battle_by_random_fingers_before_all_have_come) {
  // The seed follows the test run's own, so a shuffled run brings other touches and its seed
  // brings the same ones back.
  Random random(uint64_t(testing::UnitTest::GetInstance()->random_seed()) + 5);
  const NextMatch& match = player.game->next_match;
  int battles = 0;
  // Three visits at least, and more until a battle has begun: without one, may_begin would never
  // have been checked.
  for (int visit = 0; visit < 3 || !battles; ++visit) {
    open(1 + random.pick(TEAM_SEATS));
    screens->change_scene_smooth(Scene::LOBBY_ROOM, 0);
    for (int touch = 0; touch < 150 && screens->scene() == Scene::LOBBY_ROOM; ++touch) {
      // Asked before the touch, since the touch may itself change who is ready or begin the
      // battle.
      const bool may_begin = Rosters::are_all_active_players_ready(match);
      const Vec at = Vec(random.between(0, 1280), random.between(0, 720));
      app.stage.press(at);
      if (random.chance(0.3)) app.stage.drag({random.between(-90, 90), random.between(-90, 90)});
      if (random.chance(0.1)) app.stage.type("/kick 2p\n");
      if (random.chance(0.1)) app.stage.press(KEY_BACK), app.stage.release(KEY_BACK);
      app.stage.release();
      app.stage.advance(random.between(0.02, 0.4));
      // When a battle has begun, the loop's own condition ends this visit.
      if (screens->scene() != Scene::BATTLE_ARENA) continue;
      EXPECT_TRUE(may_begin);
      ++battles;
    }
  }
}

}  // namespace
