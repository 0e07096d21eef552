#include "network/profile_link.h"

#include "profile/server_profile.h"

ProfileLink::ProfileLink(
    Schedule& schedule, const NetworkSettings& settings, const Session& session, Api& api)
    : Living(schedule), _settings(settings), _session(session), _api(api) {}

// Each account has a profile of its own on this phone, also where its server names no player_id. The server's
// address is a part of the name: another server could use the same id, and replace the profile by its own.
std::string ProfileLink::account() const {
  if (!_session.is_signed_in() || _session.is_of_this_phone()) return "";
  const Session::Holder& holder = _session.holder();
  return (holder.player_id.empty() ? holder.email : holder.player_id) + " " + _settings.api;
}

void ProfileLink::sync(const Record& profile, std::function<void(SyncAnswer)> answer) {
  exchange(profile, std::move(answer));
}

Task ProfileLink::exchange(Record profile, std::function<void(SyncAnswer)> answer) {
  const Session::Holder& holder = _session.holder();
  if (!holder.email.empty()) profile.set("email", holder.email);
  if (!holder.display_name.empty()) profile.set("display_name", holder.display_name);
  if (!_settings.plays_online() || account().empty()) co_return answer({SyncAnswer::NOT_STORED});

  const std::string session = _session.fingerprint();
  const Answer reply = co_await _api.ask(Route::SYNC_PROFILE, profile);
  if (read_server_profile(reply.data).taken_over) {  // a refusal may say so, too
    taken_over(reply.data);
    co_return answer({SyncAnswer::NOT_STORED});
  }
  // A hotel's sign-in page refuses him, too, but in other words.
  if (reply.status == 401 && reply.reason("") == NOT_SIGNED_IN && _session.fingerprint() == session)
    forgotten();
  const bool was_refused = reply.status / 100 == 4, never_left = !reply.status && !reply.may_have_arrived;
  if (reply.ok)
    answer({SyncAnswer::STORED, reply.data});
  else
    answer({was_refused || never_left ? SyncAnswer::NOT_STORED : SyncAnswer::UNKNOWN});
}

void ProfileLink::verify_purchase(const StoreReceipt& receipt, std::function<void(PurchaseAnswer)> answer) {
  check(receipt, std::move(answer));
}

Task ProfileLink::check(StoreReceipt receipt, std::function<void(PurchaseAnswer)> answer) {
  if (trimmed(receipt.product_id).empty()) co_return answer({PurchaseAnswer::REFUSED});
  Record question;
  question.set("product_id", receipt.product_id).set("package_name", _settings.package_name);
  const bool is_apples = receipt.store == StoreReceipt::APP_STORE;
  if (is_apples) {
    question.set("receipt_data", receipt.purchase_token).set("transaction_id", receipt.order_id);
    question.set("platform", "ios");
    if (!receipt.signed_transaction.empty())
      question.set("signed_transaction_info", receipt.signed_transaction);
  } else {
    question.set("purchase_token", receipt.purchase_token).set("order_id", receipt.order_id);
  }
  const Answer reply = co_await _api.ask(is_apples ? Route::VERIFY_APPLE : Route::VERIFY_GOOGLE, question);
  const bool is_verified = reply.ok && reply.data.flag("verified", true);
  // That he isn't signed in, or the game too old, says nothing of what he has paid.
  bool was_refused = reply.ok || reply.status / 100 == 4;
  for (const int says_nothing : {401, 403, 408, 426, 429}) was_refused &= reply.status != says_nothing;
  if (is_verified || was_refused)
    co_return answer({is_verified ? PurchaseAnswer::VERIFIED : PurchaseAnswer::REFUSED, reply.data});
  Record to_do;  // for the player, or his purchase is never credited
  if (reply.status == 401) to_do.set("reason", NOT_SIGNED_IN);
  answer({PurchaseAnswer::UNKNOWN, to_do});
}

void ProfileLink::item_bought(AvatarItemId item) {
  tell_of(item);
}

Task ProfileLink::tell_of(AvatarItemId item) {
  const char* currency = item->currency() == Currency::GEMS ? "gems" : "gold";
  co_await _api.ask(
      Route::ITEM_BOUGHT,
      Record().set("item_id", item->id).set("currency", currency).set("price", item->price));
}
