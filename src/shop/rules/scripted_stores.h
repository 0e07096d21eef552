#pragma once

#include "shop/rules/store_plugins.h"

// Stores for tests, and for whoever wants to try a purchase without paying. Like the real ones they remember
// what is paid and open when the game ends, and Google's sells no pack that is still open.

enum class Payment : uint8_t { PAYS, CANCELS, PAYS_LATER, SAYS_NOTHING, IS_REFUSED };

class ScriptedPlay : public PlayPlugin {
 public:
  Payment next = Payment::PAYS;
  int sold = 0, finished = 0;
  std::vector<Record> open;
  std::function<void()> called = [] {};  // after each call, when a test may end the game

  void start_connection() override { is_there = true, connected(), called(); }
  bool query_product_details(const std::vector<std::string>& skus) override {
    std::vector<Record> products;
    for (const std::string& sku : skus)
      products.push_back(Record().set("product_id", sku).set("price", "R$ 9,99"));
    product_details_response(Record().set("response_code", 0).set("product_details", products));
    called();
    return true;
  }
  bool query_purchases() override {
    query_purchases_response(Record().set("response_code", 0).set("purchases", open));
    called();
    return true;
  }
  Record purchase(const std::string& sku) override {
    const auto is_it = [&](const Record& it) { return it.text("sku") == sku; };
    const bool is_open = std::ranges::any_of(open, is_it);
    if (is_open || next == Payment::IS_REFUSED) return Record().set("response_code", is_open ? 7 : 3);
    if (next == Payment::CANCELS) purchases_updated(Record().set("response_code", 1));
    if (next == Payment::PAYS || next == Payment::PAYS_LATER) {
      open.push_back(Record()
                         .set("sku", sku)
                         .set("purchase_token", "token_" + std::to_string(++sold))
                         .set("purchase_state", next == Payment::PAYS ? 1 : 2));
      purchases_updated(Record().set("response_code", 0).set("purchases", std::vector{open.back()}));
    }
    called();
    return {};
  }
  bool consume_purchase(const std::string& token) override {
    finished +=
        int(std::erase_if(open, [&](const Record& it) { return it.text("purchase_token") == token; }));
    called();
    return true;
  }
  void acknowledge_purchase(const std::string&) override {}
  std::optional<bool> is_ready() const override { return is_there; }
  void pay_what_waits() {  // in a shop, some days later
    for (Record& it : open) it.set("purchase_state", 1);
  }

  bool is_there = false;
};

class ScriptedStoreKit : public StoreKitPlugin {
 public:
  Payment next = Payment::PAYS;
  int sold = 0, finished = 0;
  std::vector<Record> open;
  std::function<void()> called = [] {};

  int request(const std::string& name, const Record& arguments) override {
    if (name == "products") {
      std::vector<Record> products;
      for (const std::string& sku : arguments.texts("productIDs"))
        products.push_back(Record().set("id", sku).set("displayPrice", "R$ 9,90"));
      response("products", Record().set("result", "success").set("products", products));
    }
    if (name == "proceedUnfinishedTransactions")
      for (const Record& it : std::vector(open)) response("purchase", it);
    if (name == "purchase") {
      const std::string sku = arguments.text("productID");
      const auto say = [&](const char* result) {
        response("purchase", Record().set("result", result).set("productID", sku));
      };
      if (next == Payment::IS_REFUSED) return 1;
      if (next == Payment::CANCELS) say("userCancelled");
      if (next == Payment::PAYS_LATER) say("deferred");
      if (next == Payment::PAYS) {
        say("purchasing");
        open.push_back(Record()
                           .set("result", "success")
                           .set("productID", sku)
                           .set("transactionId", std::to_string(++sold))
                           .set("receipt", "receipt"));
        response("purchase", Record(open.back()));
      }
    }
    called();
    return 0;
  }
  void finish_transaction(const std::string& sku) override {  // the oldest
    const auto its =
        std::ranges::find_if(open, [&](const Record& it) { return it.text("productID") == sku; });
    if (its != open.end()) open.erase(its), ++finished;
    called();
  }
};
