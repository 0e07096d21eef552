/*
 * Buys the same gems through one store plugin per round, each round with a fresh server, device
 * and game, and checks that the profile is credited exactly once and that no purchase stays open
 * in either store.
 */
#include <gtest/gtest.h>

#include "app/orvalis.h"
#include "server/meeting.h"
#include "shop/rules/scripted_stores.h"

namespace {

// The whole way of a purchase: the store, the real server, the profile, and the store again.
TEST(OnlineStore, is_paid_once_by_the_real_server) {
  ScriptedPlay google;
  ScriptedStoreKit apple;
  for (const StorePlugins& plugins : {StorePlugins{.play = &google}, StorePlugins{.store_kit = &apple}}) {
    Meeting meeting;
    Rehearsal phone;
    const App app = meeting.app(phone);
    const auto game = std::make_shared<Own<Orvalis>>(app, plugins);
    app.stage.shows([game] { return Part(*game); });
    const ShopServices services = (*game)->services();
    EXPECT_TRUE(meeting
                    .answer(services.account.register_account(
                        {.display_name = "Ana",
                         .email = "ana@x.com",
                         .password = "segredo",
                         .confirm_password = "segredo",
                         .accepted_terms = true}))
                    .ok);
    services.billing.buy("orvalis_gems_500");
    EXPECT_TRUE(meeting.until([&] { return !services.billing.under_way(); }));
    EXPECT_EQ(services.game.gems(), 575);
    meeting.play(1);
    // The stage's function shares the game, so it has to go here; then the local pointer is the
    // last owner, and the game ends before the phone and the server it uses.
    app.stage.shows({});
  }
  EXPECT_TRUE(google.open.empty() && apple.open.empty());
}

}  // namespace
