#pragma once

#include "shop/rules/phone_store.h"
#include "shop/rules/store_plugins.h"

// Apple's store, by either of its plugins: one answers by a signal, the older one is asked for its news.
//
// A transaction is finished by its pack's name alone. So while two of one pack are open, neither is finished
// before both are credited.
class AppStore : public PhoneStore {
 public:
  AppStore(Schedule&, NetworkLog&, StoreKitPlugin&);
  AppStore(Schedule&, NetworkLog&, StoreKitQueue&);

  const char* name() const override { return "App Store"; }
  const char* refused_receipt() const override { return "Recibo rejeitado pela validação da App Store."; }
  Seconds patience() const override { return 60; }
  void refresh(bool is_signed_in) override;
  void finish(const StoreReceipt&) override;

 private:
  void make_ready() override { ask_for_products(); }
  bool is_ready_to_sell() const override;
  bool is_off_sale(CurrencyPackId pack) const override {
    return !_prices.empty() || std::ranges::count(_invalid, pack);
  }
  void show_sheet(CurrencyPackId) override;

  void ask_for_products();
  Task follow_queue();
  void take(const Record& event);
  void take_products(const Record& reply);
  void take_purchase(const Record& reply);
  void take_receipt(const std::string& sku, const Record& reply);

  struct Open {
    std::string id;
    std::string sku;
    bool is_credited;
  };
  StoreKitPlugin* const _plugin = nullptr;
  StoreKitQueue* const _queue = nullptr;  // one of both
  bool _asks_for_products = false, _is_told_of_updates = false, _has_asked_for_open = false;
  std::vector<Open> _open;
  std::vector<CurrencyPackId> _invalid;  // by the older plugin's word
};
