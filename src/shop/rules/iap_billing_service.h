#pragma once

#include "network/account.h"
#include "shop/rules/app_store.h"
#include "shop/rules/google_play.h"

// Sells gems and gold for money. The game has one, for all its windows, so a purchase outlives whichever
// began it.
//
// Whatever the phone's store reports as paid goes the same way, whether it was asked for just now, comes late
// or twice, or is left from another run: the game's server checks the receipt, the profile credits it and
// saves that, and only then the store may forget it. So nothing that is paid is lost, and nothing is credited
// twice.
class IAPBillingService : public Living {
 public:
  struct Surroundings {  // which outlive it
    Schedule& schedule;
    Device& device;
    const NetworkSettings& settings;
    NetworkLog& log;
    Account& account;
    GlobalGame& game;
    StorePlugins plugins = {};
  };
  explicit IAPBillingService(const Surroundings&);

  std::string price_of(CurrencyPackId) const;  // as its key reads
  std::optional<CurrencyPackId> under_way() const {
    return _sale ? std::optional(_sale->pack) : std::nullopt;
  }
  void buy(CurrencyPackId);  // while nothing is under way
  void refresh();            // asks the store for prices, and for what is paid and still open

  Signal<CurrencyPackId, int> credited;  // whatever was bought, and whenever
  // What was under way has ended otherwise:
  Signal<std::string> failed;       // in words for the player
  Signal<std::string> unconfirmed;  // the player may have paid: how the purchase reaches him

 private:
  struct Sale {
    CurrencyPackId pack;
    bool may_be_paid = false;  // the store has shown its sheet, or reported a payment
  };
  struct Receipt {  // that the store has reported, and that isn't finished
    StoreReceipt receipt;
    enum : uint8_t { BEING_CHECKED, WAITS, REFUSED } state = WAITS;
  };

  std::string store_name() const, in_players_words(std::string why) const;
  bool knows_server() const { return !_around.settings.api.empty(); }
  bool sells_for_nothing() const;  // a computer on which the game is being made
  void credit_at_once(CurrencyPackId);

  Task wait_for_store();
  void heard_from_store();
  std::optional<Sale> end_sale();
  void fail(const std::string& why);
  void leave_open(const std::string& to_do = "");  // what the player must do; empty: nothing

  void receive(const StoreReceipt&);
  Receipt* find(const StoreReceipt&);
  void check(StoreReceipt);
  void end_check(const StoreReceipt&, const PurchaseResult&);
  void ask_again(bool also_refused);
  Task ask_again_soon();

  const Surroundings _around;
  Maybe<GooglePlay> _google_play;
  Maybe<AppStore> _app_store;
  PhoneStore* _store = nullptr;  // one of both; null: there is none here

  std::optional<Sale> _sale;
  Task _patience, _asking_again;
  Seconds _left = 0;        // of the store's patience
  bool _is_focused = true;  // the store's sheet doesn't lie before the game
  std::vector<Receipt> _receipts;
};
