/*
 * Buys packs from scripted stores, with a scripted server that checks the receipts, and compares
 * what the player reads and owns with what the store has sold. Buyer keeps the stores, the
 * server's account and the disk apart from what start() builds and end() takes down, so a test can
 * kill the game and go on with what is left. live() moves the time, told gathers the messages, and
 * expect_all_credited() draws the balance. The later tests break off purchases at many moments,
 * first in order and then at random.
 */
#include <gtest/gtest.h>

#include "../../profile/phone.h"
#include "engine/net/scripted_net.h"
#include "network/online_game.h"
#include "shop/rules/iap_billing_service.h"
#include "shop/rules/scripted_stores.h"

namespace {

constexpr const char* SERVER = "http://localhost:1/api/v1";
const CurrencyPackId GEMS = "orvalis_gems_500", GOLD = "orvalis_gold_5000";

// The values serve as indexes into arrays of expected texts, which list Google, Apple and old
// Apple in this order.
enum Kind : uint8_t { GOOGLE, APPLE, OLD_APPLE };
constexpr Kind ALL_KINDS[] = {GOOGLE, APPLE, OLD_APPLE};

// A player with a store and a server, both of which remember everything when his game ends.
struct Buyer {
  ScriptedPlay play;
  ScriptedStoreKit store_kit;
  ScriptedStoreKitQueue queue;
  const Kind kind;
  // Refers to the one store that start() plugs in. Its initializer reads kind and binds to one of
  // the stores, so all four have to be declared above it.
  ScriptedStore& store = kind == GOOGLE  ? static_cast<ScriptedStore&>(play)
                         : kind == APPLE ? static_cast<ScriptedStore&>(store_kit)
                                         : queue;
  // The server's side of the balance, which outlives each game.
  ServerAccount account = {.coins = 1000, .gems = 50};
  // Offline, the server gives an empty Reply; a player it doesn't know gets a 401 from billing.
  bool is_online = true, is_known = true;  // to the server

  // Only the player's files lie on the disk that can be killed; the resources have one of their
  // own.
  const std::shared_ptr<MortalDisk> disk = std::make_shared<MortalDisk>();
  const std::unique_ptr<Files> files = files_on(disk), resources = files_on(std::make_shared<MemoryDisk>());
  ScriptedDevice device;
  Random random{1};
  std::unique_ptr<Schedule> schedule;
  std::unique_ptr<ScriptedNet> net;
  std::optional<OnlineGame> game;
  struct Listener : Living {
    explicit Listener(Schedule& schedule) : Living(schedule) {}
    using Living::listen;
  };
  Maybe<IAPBillingService> billing;
  Maybe<Listener> listener;
  std::vector<std::string> told;

  explicit Buyer(Kind kind = GOOGLE) : kind(kind) {
    // The settings have to be there before start(), which builds a game that reads them.
    device.settings = {{"ORVALIS_API_URL", SERVER}};
    start();
    // Registered on the first net only: start() makes a new one without it, so after a restart the
    // game has to get by with the session it has kept.
    net->answer(std::string(SERVER) + "/auth/login_account", [](const Request&) {
      return Reply{Reply::ARRIVED, 200, R"({"auth_token": "secret", "player_id": "7", "display_name": "Ana",
          "email": "ana@x.com", "remember_me_30d": true})"};
    });
    sign_in();
  }
  ~Buyer() { end(); }

  void sign_in() {
    game->account->login_account({.identifier = "Ana", .password = "123456"}).start([](AccountAnswer) {});
    live(2);
  }
  void start() {
    schedule = std::make_unique<Schedule>();
    net = std::make_unique<ScriptedNet>(*schedule);
    net->answer(std::string(SERVER) + "/profile/sync", [this](const Request& request) {
      if (!is_online) return Reply{};
      // The game's record goes into the account first, so the reply already contains it.
      account.take(*Record::read(request.body));
      return Reply{Reply::ARRIVED, 200, account.profile().written()};
    });
    net->answer(std::string(SERVER) + "/billing", [this](const Request& request) {
      if (!is_online) return Reply{};
      if (!is_known) return Reply{Reply::ARRIVED, 401, "{}"};
      const Record question = *Record::read(request.body);
      const auto pack = CurrencyPackId::named(question.text("product_id"));
      const bool is_gems = (*pack)->currency == Currency::GEMS;
      // Joining both fields gives an id whether the question names its purchase by a token or by a
      // transaction.
      const std::string id = question.text("purchase_token") + question.text("transaction_id");
      StoreReceipt receipt = {.purchase_token = id};
      (is_gems ? receipt.gems : receipt.gold) = (*pack)->total();
      // The pack's amount comes from the server's own table, not from the question.
      return Reply{Reply::ARRIVED, 200, account.pay(receipt).written()};
    });
    game.emplace(OnlineGame::Surroundings{*schedule, *files, *resources, device, random, *net});
    StorePlugins plugins;
    // The scripted store outlives the game, so what the last life left in this flag has to be
    // reset.
    play.is_there = false;
    if (kind == GOOGLE) plugins.play = &play;
    if (kind == APPLE) plugins.store_kit = &store_kit;
    if (kind == OLD_APPLE) plugins.store_kit_queue = &queue;
    billing.make(IAPBillingService::Surroundings{
        *schedule, device, game->settings, game->log, *game->account, *game->game, plugins});
    Listener& signals = listener.make(*schedule);
    // Each signal adds one text to told, so a test sees the outcomes in the order in which they
    // came, and also sees one that comes twice.
    signals.listen(billing.get()->credited, [this](CurrencyPackId pack, int amount) {
      told.push_back(format_text("+{} {}", amount, unit_of(pack->currency)));
    });
    signals.listen(billing.get()->failed, [this](const std::string& why) { told.push_back(why); });
    signals.listen(billing.get()->unconfirmed, [this](const std::string& how) {
      // The usual words for a purchase that isn't settled are shortened to "?"; others stay as
      // they are and would show up in a comparison.
      told.push_back(how == "O saldo entra sozinho." ? "?" : how);
    });
  }
  void end() {
    // The reverse of the order in start(): each part goes before those it was built on, and the
    // schedule goes last.
    listener.drop(), billing.drop(), game.reset();
    net.reset(), schedule.reset();
  }
  void kill_game() {  // without a last save
    // The disk dies before the game is taken down, so whatever the game writes while it ends is
    // lost. It works again afterwards, for the next start().
    disk->kill(true);
    end();
    disk->kill(false);
  }
  void live(Seconds time) {
    for (; time > 0; time -= 1 / 60.0) {
      schedule->advance(1 / 60.0);
      // Waiting after each frame keeps background work from finishing at a different frame in each
      // run.
      engine::inside::wait_for_workers();
    }
  }
  std::vector<std::string> buys(CurrencyPackId pack, Seconds patience = 3) {
    // Only what is told from here on counts, though that may include an older purchase which is
    // settled meanwhile.
    told.clear();
    billing.get()->buy(pack);
    live(patience);
    return told;
  }

  // All that he has paid, and nothing else.
  void expect_all_credited() {
    // The balances before any purchase. After one GEMS and one GOLD they should be 50 + 550 = 600
    // gems and 1200 + 5000 = 6200 coins.
    int gems = 50, coins = 1200;
    for (const std::string& sku : store.sold) {
      const CurrencyPack& pack = **CurrencyPackId::named(sku);
      (pack.currency == Currency::GEMS ? gems : coins) += pack.total();
    }
    EXPECT_EQ(game->game->gems(), gems);
    EXPECT_EQ(game->game->coins(), coins);
    // A purchase still open here was credited but never finished with the store.
    EXPECT_TRUE(store.open.empty());
  }
};

TEST(Purchases, are_credited_and_finished_in_each_store) {
  for (const Kind kind : ALL_KINDS) {
    Buyer ana(kind);
    // The pack's total is credited, which is more than the 500 in its id.
    EXPECT_EQ(ana.buys(GEMS), std::vector<std::string>{"+550 Gemas"});
    EXPECT_EQ(ana.buys(GOLD), std::vector<std::string>{"+5000 Gold"});
    // Each scripted store names another price, so this also shows that the price comes from the
    // store in use.
    EXPECT_EQ(ana.billing.get()->price_of(GOLD), (std::array{"R$ 9,99", "R$ 9,90", "R$ 9,80"})[kind]);
    ana.expect_all_credited();
  }
}

TEST(Purchases, end_in_words_that_say_whether_one_has_paid) {
  struct Case {
    Payment payment;
    // The old plugin's words equal Apple's unless a case gives its own.
    const char *google, *apple, *old_apple = apple;
  };
  for (const Case& it :
       {Case{
            Payment::CANCELS,
            "Compra na Google Play não concluída (código 1).",
            "Compra cancelada na App Store."},
        Case{
            Payment::IS_REFUSED,
            "Compra na Google Play não concluída (código 3: Falha ao iniciar fluxo de compra na Google "
            "Play.).",
            "Não foi possível iniciar a compra na App Store (código 1).",
            "Falha ao iniciar compra na App Store."},
        Case{Payment::PAYS_LATER, "?", "?"},
        Case{
            Payment::SAYS_NOTHING,
            "A loja não respondeu em 15s. Compra destravada — tente novamente.",
            "A loja não respondeu em 60s. Compra destravada — tente novamente."}}) {
    for (const Kind kind : ALL_KINDS) {
      Buyer ana(kind);
      ana.store.next = it.payment;
      EXPECT_EQ(
          ana.buys(GEMS, 61),
          std::vector<std::string>{(std::array{it.google, it.apple, it.old_apple})[kind]});
      // However it ended, the next purchase must not be blocked.
      EXPECT_FALSE(ana.billing.get()->under_way());
      EXPECT_EQ(ana.game->game->gems(), 50);
    }
  }
}

// What the three plugins say, and what the player reads.
TEST(Purchases, fail_in_the_stores_own_words_if_it_has_any) {
  struct Case {
    Kind kind;
    const char *said, *read;
  };
  // The cases also show how the words are tidied: spaces around them go, "[StoreKit]" is cut off,
  // an unknown result is put in small letters, and "PURCHASE " still counts as a purchase.
  for (const Case& it : {
           Case{
               GOOGLE,
               R"({"response_code": 2, "debug_message": " sem rede "})",
               "Compra na Google Play não concluída (código 2: sem rede)."},
           Case{GOOGLE, R"({"status": -1})", "Compra na Google Play não concluída (código -1)."},
           Case{
               GOOGLE,
               R"({"response_code": 3, "debug_message": "BILLING_UNAVAILABLE"})",
               "Compra indisponível na Google Play neste dispositivo no momento."},
           Case{
               APPLE,
               R"({"result": "failed", "productID": "orvalis_gems_500", "error": "Cartão recusado."})",
               "Cartão recusado."},
           Case{APPLE, R"({"result": "failed", "message": "[StoreKit] Sem saldo."})", "Sem saldo."},
           Case{APPLE, R"({"result": "Estranho"})", "Compra não concluída na App Store (estranho)."},
           Case{APPLE, R"({"result": "success"})", "Recibo/JWS da App Store ausente ou incompleto."},
           Case{OLD_APPLE, R"({"type": "purchase"})", "Compra cancelada ou recusada na App Store."},
           Case{
               OLD_APPLE,
               R"({"type": "PURCHASE ", "result": "ok"})",
               "Recibo/JWS da App Store ausente ou incompleto."},
           Case{
               OLD_APPLE,
               R"({"type": "product_info", "result": "error"})",
               "Falha ao consultar produtos na App Store."},
       }) {
    Buyer ana(it.kind);
    // The store keeps silent, so that the purchase is still waiting when the test speaks in its
    // place. Half a second is far from the end of the wait.
    ana.store.next = Payment::SAYS_NOTHING;
    ana.buys(GEMS, 0.5);
    const Record said = *Record::read(it.said);
    if (it.kind == GOOGLE) ana.play.purchases_updated(said);
    if (it.kind == APPLE) ana.store_kit.response("purchase", said);
    // What the queue is told needs some frames to arrive; the other two plugins are heard at once.
    if (it.kind == OLD_APPLE) ana.queue.tell(said), ana.live(0.5);
    EXPECT_EQ(ana.told, std::vector<std::string>{it.read}) << it.said;
  }

  Buyer ana;  // a failed question about prices, one that isn't sold, and a receipt that the server refuses
  ana.play.next = Payment::SAYS_NOTHING;
  ana.buys(GEMS, 0.5);
  ana.play.product_details_response(Record().set("response_code", 3));
  EXPECT_EQ(ana.told, std::vector<std::string>{"Compra na Google Play não concluída (código 3)."});
  ana.play.next = Payment::PAYS;
  // Replaces the billing answer on this net alone; the restart below brings back the usual one.
  ana.net->answer(
      std::string(SERVER) + "/billing",
      {Reply::ARRIVED, 200, R"({"verified": false, "reason": "Recibo vencido."})"});
  EXPECT_EQ(ana.buys(GEMS), std::vector<std::string>{"Recibo vencido."});
  // An empty price stands for a pack that isn't sold. The game is started again so that it asks
  // for the prices anew.
  ana.play.prices = {"R$ 1", "", "R$ 1", "R$ 1"};
  ana.end(), ana.start();
  ana.live(2);
  EXPECT_EQ(
      ana.buys("orvalis_gold_25000"),
      std::vector<std::string>{
          "Compra na Google Play não concluída (código 4: Este pacote ainda não está ativo na "
          "Google Play no momento.)."});
}

// Two of the stores say so. The third only lists nothing, which may have other reasons.
TEST(Purchases, are_not_asked_for_where_the_store_does_not_sell_them) {
  for (const Kind kind : ALL_KINDS) {
    Buyer ana(kind);
    ana.store.prices = {""};
    ana.end(), ana.start();
    ana.live(2);
    ASSERT_EQ(ana.buys(GEMS).size(), 1u);
    // The words must be missing for APPLE and present for the other two.
    EXPECT_EQ(ana.told[0].find("Este pacote ainda não está ativo na ") == std::string::npos, kind == APPLE);
    // The comparison counts as 1 or 0: APPLE sells once, the others not at all.
    EXPECT_EQ(ana.store.sold.size(), kind == APPLE);
  }
}

TEST(Purchases, ask_whoever_is_signed_out_to_sign_in) {
  const std::vector<std::string> sign_in = {"Entre na sua conta para continuar."};
  Buyer ana;
  ana.is_known = false;  // the phone hasn't heard of it
  // The store is paid before the server answers with 401, so this purchase stays open until he
  // signs in.
  EXPECT_EQ(ana.buys(GEMS), sign_in);
  ana.game->account->logout();
  EXPECT_EQ(ana.buys(GOLD), sign_in);
  EXPECT_EQ(ana.play.sold.size(), 1u);  // nor has he to pay first, where the phone knows
  ana.is_known = true;
  // sign_in() doesn't clear told as buys() does, so the old messages have to go first.
  ana.told.clear();
  ana.sign_in();
  EXPECT_EQ(ana.told, std::vector<std::string>{"+550 Gemas"});
  ana.expect_all_credited();
}

TEST(Purchases, wait_while_one_pays_and_are_credited_when_the_server_answers) {
  Buyer ana;
  ana.play.next = Payment::SAYS_NOTHING;
  ana.billing.get()->buy(GEMS);
  ana.device.focused(false);  // the store's sheet
  // Far more than the 15 seconds of the wait, which must not run out while the game is out of
  // focus.
  ana.live(100);
  EXPECT_TRUE(ana.billing.get()->under_way());
  ana.device.focused(true);
  ana.live(16);
  // Back in focus the wait does run out, but as unconfirmed and not as a failure.
  EXPECT_EQ(ana.told, std::vector<std::string>{"?"});

  ana.play.next = Payment::PAYS;
  ana.is_online = false;
  EXPECT_EQ(ana.buys(GOLD), std::vector<std::string>{"?"});
  // The first GOLD is paid but not confirmed, so asking again must not lead to a second sale.
  EXPECT_EQ(ana.buys(GOLD), std::vector<std::string>{"?"});  // he isn't sold another
  EXPECT_EQ(ana.play.sold.size(), 1u);
  ana.is_online = true;
  ana.told.clear();
  // Nobody taps anything here: the game has to ask the server again by itself within 40 seconds.
  ana.live(40);
  EXPECT_EQ(ana.told, std::vector<std::string>{"+5000 Gold"});
  ana.expect_all_credited();
}

TEST(Purchases, are_ordered_once_by_who_pays_later) {
  Buyer ana;
  ana.play.next = Payment::PAYS_LATER;
  EXPECT_EQ(ana.buys(GEMS), std::vector<std::string>{"?"});
  ana.play.next = Payment::PAYS;
  // The store would now take the money at once, but the same pack is still on order. Another pack,
  // as in the next line, can be bought.
  EXPECT_EQ(ana.buys(GEMS), std::vector<std::string>{"?"});
  EXPECT_EQ(ana.buys(GOLD), std::vector<std::string>{"+5000 Gold"});
  ana.play.pay_what_waits();
  // Credits the order that was paid meanwhile. The two sales counted below are this one and the
  // gold; only the last purchase of the test sells gems again.
  EXPECT_EQ(ana.buys(GEMS), std::vector<std::string>{"+550 Gemas"});
  EXPECT_EQ(ana.play.sold.size(), 2u);
  ana.expect_all_credited();
  EXPECT_EQ(ana.buys(GEMS), std::vector<std::string>{"+550 Gemas"});
}

TEST(Purchases, are_not_sold_where_nobody_could_check_them) {
  Buyer ana;
  // Without its address the game has no server to check a receipt, and must refuse before the
  // store takes any money.
  ana.device.settings = {};
  ana.end(), ana.start();
  EXPECT_EQ(
      ana.buys(GEMS),
      std::vector<std::string>{"Compra indisponível na Google Play neste dispositivo no momento."});
  EXPECT_TRUE(ana.play.sold.empty());
}

// Whatever ends in the middle of a purchase, be it the game, its disk or the network: in the end the player
// has his pack once, and the store nothing open.
TEST(Purchases, survive_a_death_at_any_moment) {
  // Tries about 0 to 29 frames in each store and stops after the first failure. The death may come
  // before or after the payment; both are covered, as the balance is drawn from what the store has
  // sold.
  for (const Kind kind : ALL_KINDS)
    for (int frames = 0; frames < 30 && !HasFailure(); ++frames) {
      SCOPED_TRACE(format_text("store {} after {} frames", int(kind), frames));
      Buyer ana(kind);
      ana.billing.get()->buy(GEMS);
      ana.live(frames / 60.0);
      ana.kill_game();
      // After an even number of frames the new game finds no server for its first second, and has
      // to catch up in the 35 seconds that follow.
      ana.is_online = frames % 2;
      ana.start();
      ana.live(1);
      ana.is_online = true;
      ana.live(35);
      ana.expect_all_credited();
    }
}

// The store may only forget a purchase once it lies on the disk.
TEST(Purchases, survive_a_disk_that_dies_at_any_call_of_the_store) {
  for (const Kind kind : ALL_KINDS)
    for (int call = 0; call < 8 && !HasFailure(); ++call) {
      SCOPED_TRACE(format_text("store {} at call {}", int(kind), call));
      Buyer ana(kind);
      ana.store.called = [&, calls = 0]() mutable {
        // Counts the store's calls from 0 and kills the disk at the chosen one. It stays dead
        // until kill_game() revives it, so nothing later in this life is saved.
        if (calls++ == call) ana.disk->kill(true);
      };
      ana.billing.get()->buy(GEMS);
      ana.live(2);
      // Takes the hook away, or a call in the next life could kill the disk again.
      ana.store.called = [] {};
      ana.kill_game();
      ana.start();
      ana.live(4);
      ana.expect_all_credited();
    }
}

TEST(Purchases, end_any_life_at_the_exact_sum) {
  for (uint64_t seed = 1; seed <= 12 && !HasFailure(); ++seed) {
    SCOPED_TRACE(seed);
    Random random(seed);
    // Seed 1 takes APPLE, 2 OLD_APPLE and 3 GOOGLE, so the 12 seeds give each store four lives.
    Buyer ana(ALL_KINDS[seed % 3]);
    for (int event = 0; event < 30; ++event) {
      ana.store.next = Payment(random.pick(5));
      if (random.chance(0.5))
        ana.billing.get()->buy(CurrencyPackId::all()[size_t(random.pick(CurrencyPackId::COUNT))]);
      if (random.chance(0.2)) ana.is_online = !ana.is_online;
      if (random.chance(0.2)) ana.billing.get()->refresh();
      if (random.chance(0.1)) ana.play.pay_what_waits();
      // Mostly a few frames, so that events overlap; 20 seconds when the dice give 0, which is
      // longer than Google's wait but shorter than Apple's.
      ana.live(random.pick(3) ? 0.1 : 20);
      if (random.chance(0.2)) ana.kill_game(), ana.start();
    }
    ana.is_online = true;
    // Everything gets its chance to settle: the server is back, waiting orders are paid, and 70
    // seconds outlast the longest wait of 60. The restart then shows that the sum also holds in a
    // new game.
    ana.play.pay_what_waits();
    ana.live(70);
    ana.end(), ana.start();
    ana.live(40);
    ana.expect_all_credited();
  }
}

}  // namespace
