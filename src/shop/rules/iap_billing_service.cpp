/*
 * Leads a purchase from the player's wish to the credited balance. buy() opens _sale and hands the
 * pack to the store; the store's signals or the end of its patience close it again. Receipts go
 * their own way, with or without a sale: receive(), check(), the game's server, then end_check().
 * Because _receipts is separate from _sale, a payment is still checked and credited after its sale
 * was given up.
 */
#include "shop/rules/iap_billing_service.h"

#ifdef ORVALIS_RELEASE
constexpr bool IS_RELEASE = true;
#else
constexpr bool IS_RELEASE = false;
#endif
constexpr Seconds UNTIL_ASKED_AGAIN = 30;

IAPBillingService::IAPBillingService(const Surroundings& around) : Living(around.schedule), _around(around) {
  const StorePlugins& plugins = around.plugins;
  // The first plugin that is there decides. Without one, _store stays null and no signal is
  // listened to.
  if (plugins.play)
    _store = &_google_play.make(around.schedule, around.log, *plugins.play);
  else if (plugins.store_kit)
    _store = &_app_store.make(around.schedule, around.log, *plugins.store_kit);
  else if (plugins.store_kit_queue)
    _store = &_app_store.make(around.schedule, around.log, *plugins.store_kit_queue);
  if (!_store) return;

  listen(_store->paid, [this](const StoreReceipt& receipt) { receive(receipt); });
  listen(_store->under_way, [this] { heard_from_store(); });
  listen(_store->left_open, [this] { leave_open(); });
  listen(_store->refused, [this](const std::string& why) { fail(why); });
  // Losing or regaining focus counts as a sign of life, as the store's sheet may have come up or
  // gone. From then on a timeout ends as unconfirmed, not as failed.
  listen(around.device.focused, [this](bool is_focused) {
    _is_focused = is_focused;
    heard_from_store();
  });
  listen(around.account.signed_in, [this] { refresh(), ask_again(true); });
  // For an account that signed in before this object began to listen.
  if (around.account.is_signed_in()) refresh();
}

void IAPBillingService::refresh() {
  if (_store && knows_server()) _store->refresh(_around.account.is_signed_in());
}

// Where it's sold

std::string IAPBillingService::store_name() const {
  const std::string system = _around.device.system_name();
  return _store                ? _store->name()
         : system == "iOS"     ? "App Store"
         : system == "Android" ? "Google Play"
                               : "Loja Oficial";
}

bool IAPBillingService::sells_for_nothing() const {
  const std::string system = _around.device.system_name();
  return !_store && !IS_RELEASE && system != "Android" && system != "iOS";
}

std::string IAPBillingService::price_of(CurrencyPackId pack) const {
  if (!_store || !knows_server()) return pack->price;
  if (!_store->has_prices()) return "...";
  const std::string price = _store->price_of(pack);
  return price.empty() ? "Indisponível" : price;
}

// Buying

void IAPBillingService::buy(CurrencyPackId pack) {
  if (_sale) return;
  if (sells_for_nothing()) return credit_at_once(pack);
  // Opened before the checks below, because fail() signals nothing when there is no sale to end.
  _sale = {pack};
  const Account& account = _around.account;
  const bool is_made_here = account.is_signed_in() && !account.is_known_to_server();
  if (!_store || !knows_server() || is_made_here) return fail("");  // nobody could check what he pays
  if (!account.is_signed_in()) return fail(NOT_SIGNED_IN);
  // Started before sell(), which may refuse at once: end_sale() then stops it.
  _patience = wait_for_store();

  // If this pack is paid already, its receipt is checked: the store sells no pack that is still open.
  _store->sell(pack);
  // Loops over a copy, since an answer to check() may erase from _receipts.
  for (const Receipt& it : std::vector(_receipts))
    if (it.receipt.product_id == pack->id) heard_from_store(), check(it.receipt);
}

void IAPBillingService::credit_at_once(CurrencyPackId pack) {
  if (pack->currency == Currency::GEMS)
    _around.game.add_gems(pack->total(), format_text("dev_sandbox_{}", pack->id));
  else
    _around.game.add_coins(pack->total());
  credited(pack, pack->total());
}

// No time passes while the player pays, and each sign of life from the store begins it anew.
Task IAPBillingService::wait_for_store() {
  // heard_from_store() refills _left while this loop runs. With a patience of 15 s, a signal after
  // 10 s gives the sale another 15 s, counted only while the game has the focus.
  for (_left = _store->patience(); _left > 0;) {
    const Seconds passed = co_await next_frame(REAL);
    if (_is_focused) _left -= passed;
  }
  if (_sale && _sale->may_be_paid) co_return leave_open();
  fail(format_text(
      "A loja não respondeu em {:.0f}s. Compra destravada — tente novamente.", _store->patience()));
}

void IAPBillingService::heard_from_store() {
  if (!_sale) return;
  _left = _store->patience();
  _sale->may_be_paid = true;
}

// Returns the sale so that callers signal an outcome only if there was one; a late second refusal
// stays silent. The store must forget the pack too, or a late answer could still open the sheet
// for it.
std::optional<IAPBillingService::Sale> IAPBillingService::end_sale() {
  _patience.stop();
  if (_store) _store->forget_sale();
  return std::exchange(_sale, {});
}

// What stores and servers say may be meant for the game's developers.
std::string IAPBillingService::in_players_words(std::string why) const {
  for (const char* meant_for_developers : {"BILLING_UNAVAILABLE", "indisponível neste dispositivo/build"})
    if (why.find(meant_for_developers) != why.npos) why.clear();
  // "[X] Sem saldo" becomes "Sem saldo", while a bare "[X]" stays. Without a "]", tag + 1 wraps to
  // 0 and the text is kept whole.
  if (const size_t tag = why.find(']'); why.starts_with('[') && tag + 1 < why.size())
    why = trimmed(why.substr(tag + 1));
  if (!why.empty()) return why;
  return format_text("Compra indisponível na {} neste dispositivo no momento.", store_name());
}

void IAPBillingService::fail(const std::string& why) {
  if (end_sale()) failed(in_players_words(why));
}

void IAPBillingService::leave_open(const std::string& to_do) {
  if (end_sale()) unconfirmed(to_do.empty() ? "O saldo entra sozinho." : to_do);
}

// What is paid

IAPBillingService::Receipt* IAPBillingService::find(const StoreReceipt& receipt) {
  // The pointer returned holds only until _receipts changes.
  const auto found = std::ranges::find_if(_receipts, [&](const Receipt& it) {
    return it.receipt.id() == receipt.id() && it.receipt.purchase_token == receipt.purchase_token;
  });
  return found == _receipts.end() ? nullptr : &*found;
}

void IAPBillingService::receive(const StoreReceipt& receipt) {
  heard_from_store();
  if (!find(receipt)) _receipts.push_back({receipt});
  check(receipt);
}

void IAPBillingService::check(StoreReceipt receipt) {
  Receipt* const it = find(receipt);
  // Tests and marks in one step, so a receipt reported twice has one check under way at most.
  if (!it || std::exchange(it->state, Receipt::BEING_CHECKED) == Receipt::BEING_CHECKED) return;
  _around.game.verify_playstore_purchase(
      receipt, [self = Handle<IAPBillingService>(*this), receipt](const PurchaseResult& result) {
        if (self.get()) self.get()->end_check(receipt, result);
      });
}

void IAPBillingService::end_check(const StoreReceipt& receipt, const PurchaseResult& result) {
  // There is always such a pack: PhoneStore::report() passes on no others.
  const CurrencyPackId pack = *CurrencyPackId::named(receipt.product_id);
  const bool is_sold_now = _sale && _sale->pack == pack;
  switch (result.outcome) {
    case PurchaseResult::CREDITED:
    case PurchaseResult::KNOWN: {
      const bool is_news = result.outcome == PurchaseResult::CREDITED;
      _receipts.erase(_receipts.begin() + (find(receipt) - _receipts.data()));
      // The sale must end before finish(), which may call offer() and show the sheet again for the
      // pack just paid. For KNOWN it goes on: an old purchase is cleared away, and the sheet can
      // then open.
      if (is_news && is_sold_now) end_sale();
      _store->finish(receipt);
      if (is_news) credited(pack, pack->currency == Currency::GEMS ? result.gems : result.gold);
      return;
    }
    case PurchaseResult::REFUSED:
      // Kept, and checked again when the player signs in, buys this pack or the store reports it
      // anew.
      find(receipt)->state = Receipt::REFUSED;
      if (is_sold_now) fail(result.reason.empty() ? _store->refused_receipt() : result.reason);
      return;
    case PurchaseResult::UNKNOWN:
      find(receipt)->state = Receipt::WAITS;
      // One timer serves all waiting receipts.
      if (!_asking_again.running()) _asking_again = ask_again_soon();
      if (is_sold_now) leave_open(result.reason);
  }
}

void IAPBillingService::ask_again(bool also_refused) {
  for (const Receipt& it : std::vector(_receipts))
    if (it.state == Receipt::WAITS || also_refused) check(it.receipt);
}

Task IAPBillingService::ask_again_soon() {
  co_await seconds(UNTIL_ASKED_AGAIN, REAL);
  // Cleared first, so that a check ending in UNKNOWN can start the next wait.
  _asking_again = {};
  ask_again(false);
}
