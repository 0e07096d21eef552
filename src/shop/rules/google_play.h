#pragma once

#include "shop/rules/phone_store.h"
#include "shop/rules/store_plugins.h"

// Google's store. Each connection asks for its prices and for what is paid and still open; a sale waits for
// both, since a pack that is still open isn't sold again.
class GooglePlay : public PhoneStore {
 public:
  GooglePlay(Schedule&, NetworkLog&, PlayPlugin&);

  const char* name() const override { return "Google Play"; }
  const char* refused_receipt() const override { return "Recibo rejeitado na verificação do servidor."; }
  Seconds patience() const override { return 15; }
  void refresh(bool is_signed_in) override;
  void finish(const StoreReceipt&) override;

 private:
  void make_ready() override { refresh(true); }
  bool is_ready_to_sell() const override;
  bool is_off_sale(CurrencyPackId) const override { return _has_prices; }
  void refuse_unlisted(const std::string& why) override;
  void show_sheet(CurrencyPackId) override;

  bool is_connected() const { return _plugin.is_ready().value_or(_is_connected); }
  void ask();
  void take_products(const Record& reply);
  void take_purchases(const Record& reply);
  void take_purchase(const Record&);
  void fail(int code, const std::string& message);

  struct Open {
    std::string token;
    CurrencyPackId pack;
    bool is_acknowledged;
  };
  PlayPlugin& _plugin;
  bool _is_connected = false, _asks_for_products = false, _knows_products = false, _knows_open = false;
  std::vector<Open> _open;              // paid, and not finished yet
  std::vector<CurrencyPackId> _unpaid;  // ordered, to be paid later, perhaps never
};
