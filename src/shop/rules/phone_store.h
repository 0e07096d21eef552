#pragma once

#include <map>

#include "catalogue/currency_packs.h"
#include "network/log.h"
#include "profile/services.h"

// A phone's store in the game's own words. It sells one pack at a time. What is paid it tells whenever it
// learns of it: just bought, late, twice, or left open by another run of the game.
class PhoneStore : public Living {
 public:
  PhoneStore(Schedule& schedule, NetworkLog& log) : Living(schedule), _log(log) {}

  virtual const char* name() const = 0;
  virtual const char* refused_receipt() const = 0;  // by a server that doesn't say why
  virtual Seconds patience() const = 0;             // without a sign of life from it
  virtual void look(bool is_signed_in) = 0;         // for its prices, and for what is paid and still open
  virtual void finish(const StoreReceipt&) = 0;     // it's credited, and saved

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
  virtual void make_ready() = 0;  // and then offer()
  virtual bool is_ready_to_sell() const = 0;
  virtual bool is_off_sale(CurrencyPackId) const = 0;  // by its own word: it isn't asked for that
  virtual void refuse_unlisted(const std::string& why) { refuse(why); }
  virtual void show_sheet(CurrencyPackId) = 0;  // the store's own, in which one pays

  void offer();  // the pack that is wanted, if the store is ready
  void refuse(const std::string& why);
  void set_price(const std::string& sku, const std::string& price);
  void report(StoreReceipt);  // one of a pack that this version doesn't know stays open, for a newer one

  NetworkLog& _log;
  std::optional<CurrencyPackId> _wanted;
  std::map<CurrencyPackId, std::string> _prices;
  bool _has_prices = false;
};

// What a plugin's record has under the first of these names that is there, also when that is empty.
Record first_of(const Record&, std::initializer_list<const char*> keys);
std::string text_of(const Record&, std::initializer_list<const char*> keys, int most = 200);
std::vector<std::string> all_skus();
