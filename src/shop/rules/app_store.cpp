/*
 * Sells currency packs through the App Store by one of two plugins: StoreKitPlugin answers by a
 * signal, StoreKitQueue is emptied by polling. Both ways meet in take_products and take_purchase,
 * which treat the replies alike but for a few defaults. A paid purchase goes through take_receipt
 * to report() and waits in _open. Only when finish() hears that it is credited is the store told
 * that the transaction is done.
 */
#include "shop/rules/app_store.h"

#include "engine/core/files.h"

constexpr Seconds UNTIL_ASKED_AGAIN = 0.25;
constexpr int MOST_AT_ONCE = 32, MOST_PRODUCTS = 200, LONGEST_RECEIPT = 200'000;

AppStore::AppStore(Schedule& schedule, NetworkLog& log, StoreKitPlugin& plugin)
    : PhoneStore(schedule, log), _plugin(&plugin) {
  // The signal's first text names the request that is answered; other names are passed over.
  listen(plugin.response, [this](const std::string& to, const Record& reply) {
    const std::string name = trimmed(to);
    if (name == "products") take_products(reply);
    if (name == "purchase" || name == "restore") take_purchase(reply);
  });
}

AppStore::AppStore(Schedule& schedule, NetworkLog& log, StoreKitQueue& queue)
    : PhoneStore(schedule, log), _queue(&queue) {
  // The transaction has to stay open in the store until finish() closes it, after the credit.
  // Closed by itself, a paid pack could be lost if the game stopped in between.
  queue.set_auto_finish_transaction(false);
  follow_queue();
}

// What isn't finished, the older plugin reports by itself.
void AppStore::refresh(bool is_signed_in) {
  // The flags let each of these two requests go out once, however often refresh is called. Signing
  // in is tested before the exchange, so a refresh while signed out doesn't use up the second one.
  if (_plugin && !std::exchange(_is_told_of_updates, true)) _plugin->request("startUpdateTask", {});
  if (_plugin && is_signed_in && !std::exchange(_has_asked_for_open, true))
    _plugin->request("proceedUnfinishedTransactions", {});
  ask_for_products();
}

void AppStore::ask_for_products() {
  // One query at a time. take_products clears the flag whether the answer is good or bad.
  if (_asks_for_products) return;
  const int code = _plugin ? _plugin->request("products", Record().set("productIDs", all_skus()))
                           : _queue->request_product_info(all_skus());
  // A code of 0 means the query is on its way. After any other code the flag stays off, and the
  // next refresh can try again.
  _asks_for_products = !code;
  if (code) _log.failure("AppStore.products", {}, "Falha ao consultar SKUs na App Store.", code);
}

Task AppStore::follow_queue() {
  while (true) {
    co_await seconds(UNTIL_ASKED_AGAIN, REAL);  // also at first: nobody listens to the signals yet
    // Limits the work of one round: of 40 waiting events 32 are taken now and 8 a quarter of a
    // second later.
    for (int i = 0; i < MOST_AT_ONCE && _queue->get_pending_event_count() > 0; ++i)
      take(_queue->pop_pending_event());
  }
}

void AppStore::take(const Record& event) {
  const std::string type = lower_case(trimmed(event.text("type")));
  if (type == "product_info") take_products(event);
  if (type == "purchase" || type == "restore") take_purchase(event);
}

// Products

void AppStore::take_products(const Record& reply) {
  _asks_for_products = false;
  // The queue may leave the result out, which counts as "ok"; from the plugin a missing result is
  // a failure. "success" is accepted from the plugin alone.
  const std::string result = lower_case(trimmed(reply.text("result", _queue ? "ok" : "")));
  if (result != "ok" && (_queue || result != "success")) {
    std::string why = trimmed(reply.text("error", "", 200));
    if (why.empty())
      why = _queue ? "Falha ao consultar produtos na App Store."
                   : "Falha ao consultar produtos StoreKit 2 na App Store.";
    _log.failure("AppStore.products", {}, why);
    // A sale that waits for prices would get no further, so it is refused with the same reason.
    if (_wanted) refuse(why);
    return;
  }
  _invalid.clear();
  // Ids that name none of our packs are dropped.
  for (const std::string& it : reply.texts("invalid_ids", MOST_PRODUCTS))
    if (const auto pack = CurrencyPackId::named(trimmed(it))) _invalid.push_back(*pack);
  // Prices come in two shapes, as parallel lists or as a list of records, and both are read. An id
  // without a price at its place gets an empty one.
  const auto ids = reply.texts("ids", MOST_PRODUCTS), prices = reply.texts("localized_prices", MOST_PRODUCTS);
  for (size_t i = 0; i < ids.size(); ++i) set_price(ids[i], i < prices.size() ? prices[i] : "");
  for (const Record& it : reply.list("products", MOST_PRODUCTS))
    set_price(
        text_of(it, {"id", "productID", "product_id", "sku"}),
        text_of(it, {"displayPrice", "formatted_price", "localized_price", "price"}));
  // Set before offer(), since is_ready_to_sell reads it.
  _has_prices = true;
  offer();
}

// Selling

bool AppStore::is_ready_to_sell() const {
  // A pack with an unfinished purchase can't be sold again yet: the store finishes by product id,
  // which couldn't tell the two apart. Other packs aren't held up.
  return _has_prices && (!_wanted || std::ranges::none_of(
                                         _open, [this](const Open& it) { return it.sku == (*_wanted)->id; }));
}

void AppStore::show_sheet(CurrencyPackId pack) {
  if (_plugin) {
    // Code 0 says only that the request went out. How the purchase ends comes later, through
    // take_purchase.
    if (const int code = _plugin->request("purchase", Record().set("productID", pack->id)))
      refuse(format_text("Não foi possível iniciar a compra na App Store (código {}).", code));
    return;
  }
  const Record refusal = _queue->purchase(pack->id);
  if (!refusal.number("response_code", 0, -1e6, 1e6)) return;
  const std::string why = text_of(refusal, {"error", "debug_message"});
  refuse(why.empty() ? "Falha ao iniciar compra na App Store." : why);
}

static bool is_one_of(const std::string& text, std::initializer_list<const char*> words) {
  return std::ranges::any_of(words, [&](const char* word) { return text == word; });
}

void AppStore::take_purchase(const Record& reply) {
  const std::string result = lower_case(trimmed(reply.text("result")));
  std::string sku = text_of(reply, {"productID", "product_id"});
  // A reply that names no product is taken to be about the sale in hand.
  if (sku.empty() && _wanted) sku = (*_wanted)->id;
  const bool is_wanted = _wanted && sku == (*_wanted)->id;

  if (is_one_of(result, {"progress", "purchasing", "completed"})) return under_way();
  if (is_one_of(result, {"deferred", "pending"})) {  // a parent has to allow it, or it's paid later
    if (!is_wanted) return;
    forget_sale();
    return left_open();
  }
  // Stands before the test for the wanted pack on purpose: restored and late purchases come
  // without a sale in hand, and they are paid all the same.
  if (is_one_of(result, {"success", "ok", "restored"})) return take_receipt(sku, reply);
  // From here on it is bad news, which concerns the player only if it is about the pack being
  // bought.
  if (!is_wanted) return;
  if (is_one_of(result, {"usercancelled", "cancelled", "canceled"}))
    return refuse("Compra cancelada na App Store.");
  const std::string why = text_of(reply, {"error", "message"});
  if (!why.empty()) return refuse(why);
  refuse(
      _queue ? "Compra cancelada ou recusada na App Store."
             : format_text("Compra não concluída na App Store ({}).", result.substr(0, 40)));
}

// What is paid

static bool is_signed_text(const std::string& text) {  // three parts, of which the first begins with {"
  return std::ranges::count(text, '.') == 2 && text.starts_with("eyJ");
}

// Looks in the reply first, then in the JSON text it may carry. Empty if neither has an id;
// take_receipt then makes a key from the receipt.
static std::string transaction_in(const Record& reply) {
  const std::string id = text_of(reply, {"transaction_id", "transactionId", "id"});
  if (!id.empty()) return id;
  const auto inner = Record::read(reply.text("json", "", LONGEST_RECEIPT));
  return inner ? text_of(*inner, {"transactionId", "transaction_id", "id"}) : "";
}

// A receipt may be plain text, a record with the text inside, or a record that is itself the
// receipt and is then written out whole. An empty record counts as none.
static std::string receipt_in(const Record& reply) {
  const Record receipt = first_of(reply, {"receipt", "receipt_data"});
  if (receipt.kind(nullptr) != Record::RECORD) return trimmed(receipt.text(nullptr, "", LONGEST_RECEIPT));
  if (receipt.keys().empty()) return "";
  const std::string text = text_of(receipt, {"receipt", "receipt_data"}, LONGEST_RECEIPT);
  return text.empty() ? receipt.written() : text;
}

void AppStore::take_receipt(const std::string& sku, const Record& reply) {
  std::string signed_text = text_of(
      reply, {"jwsRepresentation", "signed_transaction_info", "signedTransactionInfo"}, LONGEST_RECEIPT);
  std::string receipt = receipt_in(reply);
  // Each of the two can stand in for the other: a missing receipt is replaced by the signed text,
  // and a receipt that looks signed also serves as the signed text.
  if (receipt.empty()) receipt = signed_text;
  if (signed_text.empty() && is_signed_text(receipt)) signed_text = receipt;
  if (sku.empty() || receipt.empty()) {
    if (_wanted && (sku.empty() || sku == (*_wanted)->id))
      refuse("Recibo/JWS da App Store ausente ou incompleto.");
    return;
  }
  // finish() has to arrive at the same key from the order id and the token reported below, so the
  // two rules must change together.
  const std::string id = transaction_in(reply), key = id.empty() ? sha256(receipt) : id;
  // A transaction that comes twice is listed once but reported again.
  if (std::ranges::none_of(_open, [&](const Open& it) { return it.id == key; }))
    _open.push_back({key, sku, false});
  report(
      {.store = StoreReceipt::APP_STORE,
       .product_id = sku,
       .purchase_token = receipt,
       .order_id = id,
       .signed_transaction = signed_text});
}

void AppStore::finish(const StoreReceipt& receipt) {
  const std::string key = receipt.order_id.empty() ? sha256(receipt.purchase_token) : receipt.order_id;
  const std::string sku = receipt.product_id;
  // The plugins finish by product id, not by transaction, so purchases of one pack wait for each
  // other. With A and B open, finish(A) only marks A; finish(B) finds both credited, drops them
  // and calls the store twice.
  bool all_are = true;
  for (Open& it : _open) {
    it.is_credited |= it.id == key;
    all_are &= it.is_credited || it.sku != sku;
  }
  if (!all_are) return;
  // The entries are erased once, at the start of the loop; their number then says how many
  // transactions to finish.
  for (int left = int(std::erase_if(_open, [&](const Open& it) { return it.sku == sku; })); left > 0; --left)
    _plugin ? _plugin->finish_transaction(sku) : _queue->finish_transaction(sku);
  // The pack is no longer held up by _open, so a waiting sale may go on.
  offer();
}
