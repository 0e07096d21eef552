/*
 * Turns the plugin's signals into prices, receipts and the end of a sale. A connection leads to
 * ask(), which queries products and purchases; each answer that succeeds ends in offer(), and the
 * sheet appears once both are known and the wanted pack is neither open nor unpaid. Paid purchases
 * go to report() and stay in _open until finish() consumes them.
 */
#include "shop/rules/google_play.h"

constexpr int NOT_FOR_SALE = 4;  // the store's own code for it
constexpr int PURCHASED = 1;     // other states: to be paid later
constexpr int MOST_AT_ONCE = 200, LONGEST_TOKEN = 4000;

// Some generations of the plugin call it one way, some another.
static int code_of(const Record& reply) {
  // A reply with neither key reads as 0, which the callers take for success.
  return int(first_of(reply, {"response_code", "status"}).number(nullptr, 0, -1e6, 1e6));
}
static std::string message_of(const Record& reply) {
  return trimmed(reply.text("debug_message", "", 200));
}

GooglePlay::GooglePlay(Schedule& schedule, NetworkLog& log, PlayPlugin& plugin)
    : PhoneStore(schedule, log), _plugin(plugin) {
  listen(plugin.connected, [this] {
    _is_connected = true;
    ask();
  });
  listen(plugin.disconnected, [this] {
    // A sale begun after this waits for fresh answers. Prices already received stay, so they can
    // still be shown.
    _is_connected = _asks_for_products = _knows_products = _knows_open = false;
  });
  listen(plugin.product_details_response, [this](const Record& reply) { take_products(reply); });
  listen(plugin.query_purchases_response, [this](const Record& reply) {
    // Built anew from each reply, so an order that has since been paid or dropped no longer blocks
    // its pack. A failed query still sets _knows_open, or the sale would wait for an answer that
    // has already come.
    _unpaid.clear();
    if (!code_of(reply)) take_purchases(reply);
    _knows_open = true;
    offer();
  });
  listen(plugin.purchases_updated, [this](const Record& reply) {
    code_of(reply) ? fail(code_of(reply), message_of(reply)) : take_purchases(reply);
  });
  listen(
      plugin.purchase_error, [this](int code, const std::string& message) { fail(code, trimmed(message)); });
}

void GooglePlay::refresh(bool) {
  // A new connection comes back through the connected signal, which calls ask() itself.
  is_connected() ? ask() : _plugin.start_connection();
}

void GooglePlay::ask() {
  // One product query runs at a time. If it can't be sent, the products count as known but
  // _has_prices isn't set, so is_off_sale() doesn't turn away a pack for lack of a price.
  if (!_asks_for_products) {
    _asks_for_products = _plugin.query_product_details(all_skus());
    if (!_asks_for_products) _knows_products = true;
  }
  if (!_plugin.query_purchases()) _unpaid.clear(), _knows_open = true;
  offer();
}

// Products

static std::string price_in(const Record& product) {
  if (const auto offers = product.list("one_time_purchase_offer_details_list", 1); !offers.empty())
    return offers[0].text("formatted_price");
  if (product.kind("one_time_purchase_offer_details") == Record::RECORD)
    return product.record("one_time_purchase_offer_details").text("formatted_price");
  return product.text("price");
}

void GooglePlay::take_products(const Record& reply) {
  _asks_for_products = false;
  if (const int code = code_of(reply)) {
    const std::string message = message_of(reply);
    _log.failure(
        "GooglePlay.query_product_details",
        Record().set("response_code", code),
        message.empty() ? "Falha ao consultar SKUs no Google Play." : message,
        code);
    // _knows_products isn't set here, so after a first failure the next sell() asks again.
    if (_wanted) fail(code, message);
    return;
  }
  // A pack that the reply leaves out keeps its earlier price. If it never had one, offer() refuses
  // it from now on, because _has_prices is set.
  for (const Record& it :
       first_of(reply, {"product_details", "details", "result_array"}).list(nullptr, MOST_AT_ONCE))
    set_price(text_of(it, {"product_id", "sku"}), price_in(it));
  _knows_products = _has_prices = true;
  offer();
}

// Selling

bool GooglePlay::is_ready_to_sell() const {
  // With nothing wanted, the empty optional equals no pack.
  const auto is_wanted = [this](const Open& it) { return it.pack == _wanted; };
  return is_connected() && _knows_products && _knows_open && std::ranges::none_of(_open, is_wanted) &&
         !(_wanted && std::ranges::count(_unpaid, *_wanted));
}

void GooglePlay::show_sheet(CurrencyPackId pack) {
  const Record refusal = _plugin.purchase(pack->id);
  const int code = int(refusal.number("response_code", 0, -1e6, 1e6));
  // 0 means only that the sheet was started; the outcome comes later by a signal.
  if (!code) return;
  fail(
      code,
      refusal.has("debug_message") ? message_of(refusal)
                                   : format_text("Falha ao iniciar fluxo de compra na {}.", name()));
}

void GooglePlay::refuse_unlisted(const std::string& why) {
  fail(NOT_FOR_SALE, why);
}

void GooglePlay::fail(int code, const std::string& message) {
  refuse(format_text(
      "Compra na {} não concluída (código {}{}).", name(), code, message.empty() ? "" : ": " + message));
}

// What is paid

void GooglePlay::take_purchases(const Record& reply) {
  for (const Record& it : first_of(reply, {"purchases", "result_array"}).list(nullptr, MOST_AT_ONCE))
    if (it.kind(nullptr) == Record::RECORD) take_purchase(it);
}

static std::string sku_in(const Record& purchase) {
  for (const char* key : {"sku", "product_id", "productId"})
    if (const std::string sku = trimmed(purchase.text(key)); !sku.empty()) return sku;
  for (const char* key : {"product_ids", "products", "skus", "productIds"})
    if (const auto skus = purchase.texts(key, 1); !skus.empty()) return trimmed(skus[0]);
  return "";
}

void GooglePlay::take_purchase(const Record& purchase) {
  std::string sku = sku_in(purchase);
  // A purchase that names no product is taken for the pack being sold.
  if (sku.empty() && _wanted) sku = (*_wanted)->id;
  const int state = int(purchase.number("purchase_state", PURCHASED, -1e6, 1e6));
  const auto pack = CurrencyPackId::named(sku);
  // An order to be paid later isn't reported. Its pack is kept from being sold again, and if it is
  // the wanted one, the sale ends as left open.
  if (state != PURCHASED) {
    if (pack) _unpaid.push_back(*pack);
    if (!_wanted || pack != _wanted) return;
    forget_sale();
    return left_open();
  }
  const std::string token = text_of(purchase, {"purchase_token", "purchaseToken"}, LONGEST_TOKEN);
  const std::string order = text_of(purchase, {"order_id", "orderId"});
  if (token.empty() || sku.empty()) {
    _log.failure(
        "GooglePlay.purchases_updated",
        Record().set("sku", sku).set("state", state),
        "Recibo da loja sem purchase_token ou SKU válido.");
    return;
  }
  // The store may tell of one purchase several times: it is listed once by its token, yet reported
  // each time.
  if (pack && std::ranges::none_of(_open, [&](const Open& it) { return it.token == token; }))
    _open.push_back({token, *pack, purchase.flag("is_acknowledged", false)});
  report({.store = StoreReceipt::GOOGLE_PLAY, .product_id = sku, .purchase_token = token, .order_id = order});
}

void GooglePlay::finish(const StoreReceipt& receipt) {
  const auto found = std::ranges::find(_open, receipt.purchase_token, &Open::token);
  if (found == _open.end()) return;
  // Copied, since erasing invalidates the iterator. Acknowledging is the fallback for a purchase
  // that couldn't be consumed.
  const Open open = *found;
  _open.erase(found);
  if (!_plugin.consume_purchase(open.token) && !open.is_acknowledged)
    _plugin.acknowledge_purchase(open.token);
  // A sale of the same pack may have been waiting for this one to leave _open.
  offer();
}
