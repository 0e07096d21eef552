#pragma once

#include "catalogue/cosmetics.h"
#include "catalogue/weather_config.h"
#include "engine/core/life.h"
#include "engine/core/record.h"

// What the profile needs of the game server. The network fills it in; tests script it.

struct SyncAnswer {
  enum Outcome : uint8_t {
    STORED,      // and here's the server's profile
    NOT_STORED,  // for certain
    UNKNOWN,     // the request or its reply got lost
  } outcome = UNKNOWN;
  Record reply = {};
};

struct StoreReceipt {
  enum Store : uint8_t { GOOGLE_PLAY, APP_STORE } store = GOOGLE_PLAY;
  std::string product_id;
  std::string purchase_token, order_id;  // from Apple: the receipt, and the transaction's id
  std::string signed_transaction = {};   // from Apple, if there is one
  int gold = 0, gems = 0;                // what the pack holds, for replies that don't say it

  const std::string& id() const { return store == GOOGLE_PLAY ? purchase_token : order_id; }
};

struct PurchaseAnswer {
  enum Outcome : uint8_t { VERIFIED, REFUSED, UNKNOWN } outcome = UNKNOWN;
  Record reply = {};
};

// What became of a receipt.
struct PurchaseResult {
  enum Outcome : uint8_t {
    CREDITED,  // and that is saved
    KNOWN,     // it was credited before
    REFUSED,
    UNKNOWN,  // nobody could be asked: later, again
  } outcome = UNKNOWN;
  int gold = 0, gems = 0;
  std::string reason = {};  // why it was refused, or what the player must do first, in the server's words
};

// Each question gets one answer, within 30 s and on the game's own thread.
class ProfileServer {
 public:
  virtual ~ProfileServer() = default;
  virtual std::string account() const = 0;   // always the same for one account; empty: signed out
  virtual bool syncs_by_itself() const = 0;  // not without a display, nor while online play is off
  virtual void sync(const Record& profile, std::function<void(SyncAnswer)> answer) = 0;
  virtual void verify_purchase(const StoreReceipt&, std::function<void(PurchaseAnswer)> answer) = 0;
  virtual void item_bought(AvatarItemId) = 0;                 // with gold or gems. Nobody waits for an answer
  virtual void session_taken_over(const Record& notice) = 0;  // another device has opened the account
};

class LiveConfig {  // settings that the server changes while the game runs
 public:
  virtual ~LiveConfig() = default;
  virtual WeatherConfig weather() const = 0;
  Signal<WeatherConfig> weather_changed;
};
