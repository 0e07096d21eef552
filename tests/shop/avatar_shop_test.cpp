/*
 * Plays the avatar shop and the garage on a rehearsed stage: the tests press texts or points, let
 * some time pass, and compare the screen, the outfit and the balances. The fixture joins a player,
 * billing, sound and screens into one ShopServices, from which the shop and the garage are made.
 * The last test replaces the script with random touches and checks the sums.
 */
#include "shop/avatar_shop_modal.h"

#include <gtest/gtest.h>

#include "engine/rehearsal.h"
#include "shop/garage_modal.h"
#include "social/online_player.h"

namespace {

// Members are built in this order and destroyed in reverse, so whatever uses another member has to
// stand below it; the shop comes last and goes first.
struct Shop : testing::Test {
  Rehearsal rehearsal;
  const App app = rehearsal.app();
  OnlinePlayer player{app.stage, app.player_files, app.resources, app.device, app.random, app.net};
  Own<IAPBillingService> billing{IAPBillingService::Surroundings{
      app.stage, app.device, player.settings, player.log, *player.account, *player.game}};
  Own<SoundManager> sound{app, *player.game};
  PilotAvatarComposer avatars{app.resources};
  Own<Screens> screens{[](Scene) { return Task(); }, [](Scene) { return [] { return Part(); }; }};
  const ShopServices services{player.services({app, *player.game, *sound, avatars, *screens}), *billing};
  GlobalGame& game = *player.game;
  // Empty until opens(), and again once the shop has signalled that it is closed.
  Maybe<AvatarShopModal> shop;

  void opens() {
    app.stage.listen(shop.make(services, "main_menu").closed, [this] { shop.drop(); });
    app.stage.shows([this] { return part({}, shop); });
    rehearsal.play(0.5);
  }
  void tap(const char* text) {
    app.stage.press(text), app.stage.release();
    rehearsal.play(0.3);
  }
  bool sees(const char* text) { return app.stage.sees(text); }
};

TEST_F(Shop, tries_one_thing_on_at_a_time_and_keeps_it_off_the_player) {
  opens();
  const AvatarLoadout before = game.get_equipped_avatar();
  tap("Coroa Imperial");
  EXPECT_TRUE(sees("Experimentando: Coroa Imperial"));
  EXPECT_TRUE(sees("+15% (+15% ▲)"));
  EXPECT_TRUE(sees("+135 (+135 ▲)"));  // health is counted in points
  tap("COSTAS"), tap("Asas do Anjo");
  EXPECT_TRUE(sees("+18% (+18% ▲)"));
  // Both pieces together would give 15 + 18 = 33%.
  EXPECT_FALSE(sees("+33%"));  // the crown is off again
  tap("Sem Costas");
  EXPECT_TRUE(sees("Equipado: Sem Costas"));
  EXPECT_FALSE(sees("EXPERIMENTANDO"));
  // Trying on must leave the equipped outfit as it was before the first tap.
  EXPECT_EQ(game.get_equipped_avatar(), before);
}

TEST_F(Shop, says_why_it_does_not_sell_and_charges_once_when_it_does) {
  const int has = game.coins();
  opens();
  // The first tap finds the item by its price; without enough gold the purchase fails, but the
  // item stays on trial.
  tap("6.100"), tap("CONFIRMAR COMPRA");
  EXPECT_TRUE(sees("Gold insuficiente para 'Elmo Aviador' (6100"));
  EXPECT_TRUE(sees("EXPERIMENTANDO"));
  EXPECT_EQ(game.coins(), has);

  game.add_coins(20'000);
  tap("6.100");
  // No time is played between the two presses, so the second comes before the shop could have
  // moved on. The price may still be taken only once.
  for (int i = 0; i < 2; ++i) app.stage.press("CONFIRMAR COMPRA"), app.stage.release();
  rehearsal.play(0.1);
  EXPECT_EQ(game.coins(), has + 20'000 - 6100);
  // So soon after the purchase a tap must not close the announcement, or an impatient finger would
  // skip it. The same tap closes it after the long wait below.
  app.stage.press(Vec(60, 400)), app.stage.release();  // in haste
  rehearsal.play(0.1);
  EXPECT_TRUE(sees("RARO DESBLOQUEADO!"));
  rehearsal.play(60);
  EXPECT_TRUE(sees("RARO DESBLOQUEADO!"));  // as long as he likes to look
  app.stage.press(Vec(60, 400)), app.stage.release();
  rehearsal.play(0.1);
  EXPECT_FALSE(sees("RARO DESBLOQUEADO!"));
  // What was bought is also put on.
  EXPECT_EQ(game.get_equipped_avatar().head, AvatarItemId("head_viking"));
}

TEST_F(Shop, does_not_undress_who_is_about_to_save_a_set) {
  game.add_coins(20'000);
  game.set_avatar_gender(Gender::FEMALE);
  game.buy_avatar_item("head_viking");
  const AvatarLoadout own = game.get_equipped_avatar();
  opens();
  // Set 2 holds nothing yet, and the outfit now worn isn't saved anywhere, so choosing the set
  // must leave it on.
  tap("Set 2");
  EXPECT_EQ(game.get_equipped_avatar(), own);
  // Once the outfit lies in Set 2, the empty Set 1 may take it off, and Set 2 brings it back.
  tap("Salvar"), tap("Set 1");  // now it's safe
  EXPECT_EQ(game.get_equipped_avatar(), AvatarLoadout());
  tap("Set 2");
  EXPECT_EQ(game.get_equipped_avatar(), own);
}

TEST_F(Shop, takes_a_mobile_into_battle_by_tap_and_by_swipe) {
  Own<GarageModal> garage(services);
  app.stage.shows([&] { return part({}, garage); });
  rehearsal.play(0.5);
  tap("Monge");
  EXPECT_EQ(game.profile().selected_character, MobileId("energy_monk"));
  app.stage.press(Vec(300, 300));
  // 30 steps of 4 make a swipe of 120 to the left over half a second. However many steps it has,
  // the selection may move on only once.
  for (int i = 0; i < 30; ++i) app.stage.drag({-4, 0}), rehearsal.play(1 / 60.0);
  app.stage.release(), rehearsal.play(0.1);
  EXPECT_EQ(game.profile().selected_character, MobileId("light_dancer"));  // one swipe, one mobile
}

// Whatever fingers do, what was spent is the price of what is owned.
TEST_F(Shop, keeps_its_books_under_random_fingers) {
  constexpr int MUCH = 1'000'000;
  int bought[2] = {};  // by Currency: fingers also find the store
  app.stage.listen(
      billing->credited, [&](CurrencyPackId pack, int amount) { bought[size_t(pack->currency)] += amount; });
  // Adds just what is missing, so that both balances start at exactly MUCH.
  game.add_coins(MUCH - game.coins()), game.add_gems(MUCH - game.gems());
  // The fixed seed makes a failure repeatable.
  Random dice(5);
  Own<GarageModal> garage(services);
  for (int i = 0; i < 900; ++i) {
    if (i == 700) app.stage.shows([&] { return part({}, garage); });
    // Random fingers also close the shop; it is opened again, so that the first 700 touches have
    // something to hit.
    if (i < 700 && !shop) opens();
    const Vec at = {dice.between(0, 1280), dice.between(0, 720)};
    app.stage.press(at);
    if (dice.pick(4) == 0) app.stage.drag({0, dice.between(-300, 300)});
    app.stage.release();
    // When the dice give 0 no time passes, and the next touch follows at once.
    if (dice.pick(3)) rehearsal.play(dice.between(0, 0.4));
  }
  int gold = 0, gems = 0;
  for (const AvatarItemId item : AvatarItemId::all())
    if (game.is_avatar_item_owned(item)) (item->currency() == Currency::GEMS ? gems : gold) += item->price;
  // Without a single purchase the sums below would prove nothing.
  EXPECT_GT(gold + gems, 0);
  EXPECT_EQ(game.coins(), MUCH + bought[0] - gold);
  EXPECT_EQ(game.gems(), MUCH + bought[1] - gems);
}

}  // namespace
