/*
 * Runs the real currency store window against a scripted shop, device and network. TestStore holds
 * that whole world: it logs an account in, opens the window on entering and draws a row of choices
 * over it. store() builds one, shows it on the stage, may tap through some buttons and returns its
 * picture function. The samples differ only in the shop's plugin, the prices and those taps.
 */
#include "app/orvalis.h"
#include "engine/net/scripted_net.h"
#include "gallery.h"
#include "kit/buttons.h"
#include "shop/currency_store_modal.h"
#include "shop/rules/scripted_stores.h"

namespace {

// Nothing has to listen here, as ScriptedNet gives the answers. The device's setting and the
// answers must share this text to match.
constexpr const char* SERVER = "http://localhost:1/api/v1";

// A store in which purchases end as the buttons at the top choose. Its server accepts every receipt.
template <class Store>
struct TestStore : Opener {
  // Stays above the game, which gets a pointer to it: members are built from the top and destroyed
  // from the bottom, so the shop, device and net outlive the game and its window.
  Store store;
  struct OnlineDevice : ScriptedDevice {
    OnlineDevice() { settings = {{"ORVALIS_API_URL", SERVER}}; }
  } device;
  ScriptedNet net;
  Own<Orvalis> game;
  Maybe<CurrencyStoreModal> window;

  TestStore(App app, StorePlugins (*plugins)(Store&))
      : net(app.stage),
        game(
            App{app.stage, app.random, app.player_files, app.resources, app.sounds, net, device},
            plugins(store)) {
    // Both answers are in place before the login that needs one of them starts.
    net.answer(SERVER, {Reply::ARRIVED, 200, R"({"verified": true})"}, 0.5);
    net.answer(std::string(SERVER) + "/auth", {Reply::ARRIVED, 200, R"({"auth_token": "a"})"});
    (*game).services().account.login_account({"Ana", "segredo"}).start([](const AccountAnswer&) {});
  }
  void entered() override { open(window, (*game).services(), Currency::GEMS); }
  Part picture() override {
    constexpr const char* ENDS[] = {"paga", "desiste", "paga depois", "sem resposta", "recusada"};
    return part(
        Box{.fill = {0x0f5ac8, 0xa8e6ff}},
        {},
        window ? Part(window) : Part(),
        part(
            {.down = BEGIN, .lay = ROW, .gap = 8, .inside = 4, .pack = CENTRE, .layer = 200},
            each(5, [&](int i) {
              // The index is cast to Payment, so ENDS must follow the order of that enum.
              return choice(GOLD, ENDS[i], store.next == Payment(i), [this, i] { store.next = Payment(i); });
            })));
  }
};

template <class Store>
Sample::Opened store(App app, StorePlugins (*plugins)(Store&), std::initializer_list<const char*> taps = {}) {
  const auto made = std::make_shared<Own<TestStore<Store>>>(app, plugins);
  const auto shown = [made] { return Part(*made); };
  // Must come before the taps, since press() looks for a text that is on the stage. For the gold
  // sample, the first tap opens the page on which the second finds its price.
  app.stage.shows(shown);
  for (const char* text : taps) app.stage.advance(0.3), app.stage.press(text), app.stage.release();
  return shown;
}

StorePlugins google(ScriptedPlay& play) {
  return {.play = &play};
}
const Sample GEMS("currency_store", [](App app) { return store<ScriptedPlay>(app, google); });
const Sample GOLDS("currency_store_gold", [](App app) {
  return store<ScriptedPlay>(app, google, {"PACOTES DE GOLD", "R$ 9,99"});
});
const Sample ABROAD("currency_store_abroad", [](App app) {
  return store<ScriptedPlay>(app, [](ScriptedPlay& play) {
    // Set before the game is built, because the plugins are made as its constructor's argument.
    // They include very long prices and an empty one.
    play.prices = {"₲ 1.234.567,00", "", "CHF 4.50", "Rp 1.234.567.890,00 (com impostos)"};
    return StorePlugins{.play = &play};
  });
});
const Sample APPLES("currency_store_apple", [](App app) {
  return store<ScriptedStoreKit>(
      app, [](ScriptedStoreKit& store) { return StorePlugins{.store_kit = &store}; });
});

}  // namespace
