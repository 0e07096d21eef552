#pragma once

#include "engine/core/life.h"
#include "engine/core/record.h"

// What the phones' stores offer, through their makers' plugins. A phone's build fills these in, and tells all
// of it on the game's own thread. Records pass as the plugin made them, since its generations name things
// differently: `GooglePlay` and `AppStore` know all the names. What a generation lacks, it says; there's a
// way around it.

class PlayPlugin {
 public:
  virtual ~PlayPlugin() = default;
  virtual void start_connection() = 0;
  virtual std::optional<bool> is_ready() const { return {}; }                    // nothing: it doesn't tell
  virtual bool query_product_details(const std::vector<std::string>& skus) = 0;  // false: it can't
  virtual bool query_purchases() = 0;                                            // false: it can't
  virtual Record purchase(const std::string& sku) = 0;          // what is wrong, if it knows at once
  virtual bool consume_purchase(const std::string& token) = 0;  // false: it can't
  virtual void acknowledge_purchase(const std::string& token) = 0;

  Signal<> connected, disconnected;
  Signal<Record> product_details_response, query_purchases_response, purchases_updated;
  Signal<int, std::string> purchase_error;  // of the connection, too
};

class StoreKitPlugin {
 public:
  virtual ~StoreKitPlugin() = default;
  virtual int request(const std::string& name, const Record& arguments) = 0;  // 0: it's under way
  virtual void finish_transaction(const std::string& sku) = 0;

  Signal<std::string, Record> response;  // to what, and what it says
};

class StoreKitQueue {  // the older one, which is asked for its news
 public:
  virtual ~StoreKitQueue() = default;
  virtual void set_auto_finish_transaction(bool) = 0;
  virtual int request_product_info(const std::vector<std::string>& skus) = 0;  // 0: it's under way
  virtual Record purchase(const std::string& sku) = 0;  // what is wrong, if it knows at once
  virtual void finish_transaction(const std::string& sku) = 0;
  virtual int get_pending_event_count() = 0;
  virtual Record pop_pending_event() = 0;
};

struct StorePlugins {  // which outlive the game; a phone has one of them, a computer none
  PlayPlugin* play = nullptr;
  StoreKitPlugin* store_kit = nullptr;
  StoreKitQueue* store_kit_queue = nullptr;
};
