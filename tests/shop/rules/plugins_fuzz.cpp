/*
 * Builds one odd record from the fuzzer's bytes and passes it to the Google and Apple stores
 * through several plugin answers, alone and inside lists. Listeners on both paid signals trap when
 * a receipt breaks the rule.
 */
#include "../../profile/odd_record.h"
#include "shop/rules/app_store.h"
#include "shop/rules/google_play.h"
#include "shop/rules/scripted_stores.h"

// Whatever the stores' plugins say, only packs that the game knows come out, each with its amount.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  // Random bytes would hardly ever spell these names, so they are given to OddRecord.
  constexpr const char* KEYS[] = {
      "response_code",
      "status",
      "debug_message",
      "product_details",
      "purchases",
      "result_array",
      "product_id",
      "sku",
      "products",
      "purchase_state",
      "purchase_token",
      "order_id",
      "result",
      "productID",
      "id",
      "transactionId",
      "receipt",
      "receipt_data",
      "jwsRepresentation",
      "json",
      "error",
      "ids",
      "localized_prices",
      "type",
      "price"};
  // Shared by all runs; what follows is made anew, so that no purchase reaches into the next
  // input.
  static const ScriptedDevice device;
  Schedule schedule;
  NetworkLog log(device);
  ScriptedPlay play;
  ScriptedStoreKit store_kit;
  Own<GooglePlay> google(schedule, log, play);
  Own<AppStore> apple(schedule, log, store_kit);
  const auto must_be_known = [](const StoreReceipt& receipt) {
    // A trap ends the process, which the fuzzer records as a crash with its input.
    if (!CurrencyPackId::named(receipt.product_id) || receipt.gold + receipt.gems <= 0) __builtin_trap();
  };
  struct Listener : Living {
    explicit Listener(Schedule& schedule) : Living(schedule) {}
    using Living::listen;
  };
  Own<Listener> listener(schedule);
  listener->listen(google->paid, must_be_known);
  listener->listen(apple->paid, must_be_known);
  // The odd answers then arrive while a purchase has been asked for.
  google->sell("orvalis_gems_100"), apple->sell("orvalis_gems_100");

  Record odd = OddRecord(data, size).make(KEYS);
  // Sizes 7 and 8 get a known pack and a success, to get past the first checks; size 9 keeps what
  // the bytes gave.
  if (size % 3) odd.set("product_id", "orvalis_gold_5000").set("result", "success");
  play.product_details_response(odd);
  play.purchases_updated(odd);
  play.purchases_updated(Record().set("purchases", std::vector{odd}));
  // The same purchase twice in one answer.
  play.query_purchases_response(Record().set("purchases", std::vector{odd, odd}));
  for (const char* to : {"products", "purchase", "restore"}) store_kit.response(to, odd);
  return 0;
}
