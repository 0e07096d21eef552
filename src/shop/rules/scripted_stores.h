/*
 * Implements the three plugin interfaces in memory, over one base that holds the prices, how the
 * next purchase goes, what was sold and what is still open. A purchase that pays is added to the
 * open ones and then reported, and its pack is refused until it's consumed or finished. The first
 * two stores answer through signals before the call returns, while the queue gathers events until
 * they are popped.
 */
#pragma once

#include "shop/rules/store_plugins.h"

// Stores for tests, and for whoever wants to try a purchase without paying. Like the real ones they remember
// what is paid and open when the game ends, and sell no pack that is still open.

enum class Payment : uint8_t { PAYS, CANCELS, PAYS_LATER, SAYS_NOTHING, IS_REFUSED };

struct ScriptedStore {
  std::string name = "purchase";    // with which its receipts begin
  // Needs at least one entry, since the pack's number is taken modulo the size: with two prices,
  // packs 0, 1 and 2 get the first, the second and the first again. An empty text leaves a pack
  // unsold.
  std::vector<std::string> prices;  // of one pack after the other. Without one it isn't sold
  // Holds for each purchase until it's set anew; buying doesn't reset it.
  Payment next = Payment::PAYS;
  std::vector<std::string> sold;         // packs
  // The field names differ by store, but each record has a `product_id`, by which packs are found
  // here.
  std::vector<Record> open;              // as it reports them
  std::function<void()> called = [] {};  // after each call, when a test may end the game

 protected:
  explicit ScriptedStore(const char* price) : prices{price} {}
  std::string price_of(size_t pack) const { return prices[pack % prices.size()]; }
  bool is_open(const std::string& sku) const {
    return std::ranges::any_of(open, [&](const Record& it) { return it.text("product_id") == sku; });
  }
  // The receipt is numbered after the sale is counted, so the first is "purchase_1". The count
  // runs over all packs, which keeps receipts apart even for the same one.
  std::string sell(const std::string& sku) {
    sold.push_back(sku);
    return name + "_" + std::to_string(sold.size());
  }
  // New purchases are added at the end, so the first match is the oldest. Without a match nothing
  // is erased, but `called` still runs.
  void close_oldest(const std::string& sku) {
    const auto oldest =
        std::ranges::find_if(open, [&](const Record& it) { return it.text("product_id") == sku; });
    if (oldest != open.end()) open.erase(oldest);
    called();
  }
};

class ScriptedPlay : public PlayPlugin, public ScriptedStore {
 public:
  bool is_there = false;
  ScriptedPlay() : ScriptedStore("R$ 9,99") {}

  // The flag is set before the signal, so a listener that asks `is_ready` at once hears true.
  void start_connection() override { is_there = true, connected(), called(); }
  std::optional<bool> is_ready() const override { return is_there; }
  bool query_product_details(const std::vector<std::string>& skus) override {
    std::vector<Record> products;
    // The price goes by the place in the whole question, so an unsold pack doesn't shift the
    // prices of those after it.
    for (size_t i = 0; i < skus.size(); ++i)
      if (const std::string price = price_of(i); !price.empty())
        products.push_back(Record().set("product_id", skus[i]).set("price", price));
    product_details_response(Record().set("response_code", 0).set("product_details", products));
    called();
    return true;
  }
  bool query_purchases() override {
    query_purchases_response(Record().set("response_code", 0).set("purchases", open));
    called();
    return true;
  }
  // A refusal returns before `called` and sends no signal. With SAYS_NOTHING no branch applies, so
  // the caller gets an empty record and hears no more.
  Record purchase(const std::string& sku) override {
    if (is_open(sku) || next == Payment::IS_REFUSED) return Record().set("response_code", 3);
    if (next == Payment::CANCELS) purchases_updated(Record().set("response_code", 1));
    if (next == Payment::PAYS || next == Payment::PAYS_LATER) {
      // A payment that comes later is open as well, in state 2, and so blocks its pack until it's
      // paid and consumed.
      open.push_back(Record()
                         .set("product_id", sku)
                         .set("purchase_token", sell(sku))
                         .set("purchase_state", next == Payment::PAYS ? 1 : 2));
      // The signal carries a copy, because a listener may consume the purchase at once, which
      // erases it from `open`.
      purchases_updated(Record().set("response_code", 0).set("purchases", std::vector{open.back()}));
    }
    called();
    return {};
  }
  bool consume_purchase(const std::string& token) override {
    std::erase_if(open, [&](const Record& it) { return it.text("purchase_token") == token; });
    called();
    return true;
  }
  void acknowledge_purchase(const std::string&) override {}
  // Sends no signal: the new state shows when the purchases are next queried.
  void pay_what_waits() {  // in a shop, some days later
    for (Record& it : open) it.set("purchase_state", 1);
  }
};

class ScriptedStoreKit : public StoreKitPlugin, public ScriptedStore {
 public:
  ScriptedStoreKit() : ScriptedStore("R$ 9,90") {}

  // Only a refused purchase gives 1, and it does so before `called`. An unknown name is answered
  // with 0 and no response.
  int request(const std::string& name, const Record& arguments) override {
    if (name == "products") {
      std::vector<Record> products;
      const std::vector<std::string> skus = arguments.texts("productIDs");
      for (size_t i = 0; i < skus.size(); ++i)
        if (const std::string price = price_of(i); !price.empty())
          products.push_back(Record().set("id", skus[i]).set("displayPrice", price));
      response("products", Record().set("result", "success").set("products", products));
    }
    // Goes through a copy, since a listener may finish a transaction while it's told of it, and
    // that erases from `open`.
    if (name == "proceedUnfinishedTransactions")
      for (const Record& it : std::vector(open)) response("purchase", it);
    if (name == "purchase") {
      const std::string sku = arguments.text("productID");
      const auto say = [&](const char* result) {
        response("purchase", Record().set("result", result).set("productID", sku));
      };
      if (is_open(sku) || next == Payment::IS_REFUSED) return 1;
      if (next == Payment::CANCELS) say("userCancelled");
      // Unlike in `ScriptedPlay`, nothing is left open here, so the same pack can be asked for
      // again.
      if (next == Payment::PAYS_LATER) say("deferred");
      if (next == Payment::PAYS) {
        say("purchasing");
        // It has to be open before the response goes out, or a listener that finishes it at once
        // would find nothing to close.
        open.push_back(Record()
                           .set("result", "success")
                           .set("product_id", sku)
                           .set("transactionId", sell(sku))
                           .set("receipt", "receipt"));
        response("purchase", Record(open.back()));
      }
    }
    called();
    return 0;
  }
  void finish_transaction(const std::string& sku) override { close_oldest(sku); }
};

class ScriptedStoreKitQueue : public StoreKitQueue, public ScriptedStore {
 public:
  ScriptedStoreKitQueue() : ScriptedStore("R$ 9,80") {}

  // This replaces the queue, so events not yet popped are dropped, and only open purchases are
  // told.
  void set_auto_finish_transaction(bool) override { _events = open; }  // at each start it tells of them again
  int request_product_info(const std::vector<std::string>& skus) override {
    // This `sold` hides the member of the same name, so asking for prices doesn't count as
    // selling.
    std::vector<std::string> sold, their_prices, invalid;
    for (size_t i = 0; i < skus.size(); ++i) {
      const std::string price = price_of(i);
      (price.empty() ? invalid : sold).push_back(skus[i]);
      if (!price.empty()) their_prices.push_back(price);
    }
    // Ids and prices match by position. If the second of two packs has no price, one id and one
    // price are listed, and the second id is among the invalid ones.
    _events.push_back(Record()
                          .set("type", "product_info")
                          .set("ids", sold)
                          .set("localized_prices", their_prices)
                          .set("invalid_ids", invalid));
    called();
    return 0;
  }
  Record purchase(const std::string& sku) override {
    const auto say = [&](const char* result) {
      _events.push_back(Record().set("type", "purchase").set("result", result).set("product_id", sku));
    };
    if (is_open(sku) || next == Payment::IS_REFUSED) return Record().set("response_code", 1);
    if (next == Payment::CANCELS) say("cancelled");
    if (next == Payment::PAYS_LATER) say("deferred");
    if (next == Payment::PAYS) {
      say("ok");
      // The event is completed in the queue before it's copied to `open`, so a later start tells
      // of the same receipt.
      _events.back().set("transaction_id", sell(sku)).set("receipt", "receipt");
      open.push_back(_events.back());
    }
    called();
    return {};
  }
  void finish_transaction(const std::string& sku) override { close_oldest(sku); }
  void tell(const Record& event) { _events.push_back(event); }
  int get_pending_event_count() override { return int(_events.size()); }
  // The queue must not be empty: ask `get_pending_event_count` first.
  Record pop_pending_event() override {
    const Record first = _events.front();
    _events.erase(_events.begin());
    return first;
  }

 private:
  std::vector<Record> _events;
};
