#pragma once

#include <map>

#include "catalogue/currency_packs.h"
#include "network/log.h"
#include "profile/services.h"

// What all phones' stores have in common. One pack is sold at a time. A payment is reported whenever the
// store tells of it: at once, late, twice, or because another run of the game left it open.
class PhoneStore : public Living {
 public:
  PhoneStore(Schedule& schedule, NetworkLog& log) : Living(schedule), _log(log) {}

  virtual const char* name() const = 0;
  virtual const char* refused_receipt() const = 0;  // by a server that doesn't say why
  virtual Seconds patience() const = 0;             // how long a sale waits for a sign of life from the store
  virtual void refresh(bool is_signed_in) = 0;      // asks for prices, and for what is paid and still open
  virtual void finish(const StoreReceipt&) = 0;     // the purchase is credited and saved: it may be forgotten

  void sell(CurrencyPackId);  // as soon as the store is ready. Some refuse at once
  void forget_sale() { _wanted.reset(); }

  bool has_prices() const { return _has_prices; }
  std::string price_of(CurrencyPackId) const;  // empty: it doesn't sell that

  Signal<StoreReceipt> paid;
  // Of the pack that is being sold:
  Signal<> under_way;
  Signal<> left_open;           // it may be paid in some days
  Signal<std::string> refused;  // in words for the player

 protected:
  virtual void make_ready() = 0;  // asks for what is missing, and calls offer() when that has come
  virtual bool is_ready_to_sell() const = 0;
  virtual bool is_off_sale(CurrencyPackId) const = 0;  // asked only of packs without a price
  virtual void refuse_unlisted(const std::string& why) { refuse(why); }
  virtual void show_sheet(CurrencyPackId) = 0;  // the store's own, in which the player pays

  void offer();  // shows the sheet for the wanted pack, if the store is ready
  void refuse(const std::string& why);
  void set_price(const std::string& sku, const std::string& price);
  void report(StoreReceipt);  // paid. Packs that this version doesn't know stay open, for a newer one

  NetworkLog& _log;
  std::optional<CurrencyPackId> _wanted;  // is being sold
  std::map<CurrencyPackId, std::string> _prices;
  bool _has_prices = false;
};

// What a plugin's record has under the first of these names that is there, also when that is empty.
Record first_of(const Record&, std::initializer_list<const char*> keys);
std::string text_of(const Record&, std::initializer_list<const char*> keys, int most = 200);
std::vector<std::string> all_skus();
