/*
 * Holds the one wanted pack and the known prices for the stores built on it. sell() either offers
 * the pack at once or has the store fetch what is missing; the store then calls offer() again when
 * answers come. Payments go out through report() whether or not anything is wanted.
 */
#include "shop/rules/phone_store.h"

void PhoneStore::sell(CurrencyPackId pack) {
  _wanted = pack;
  is_ready_to_sell() ? offer() : make_ready();
}

void PhoneStore::offer() {
  // Called after many answers, so it must do nothing without a sale.
  if (!_wanted || !is_ready_to_sell()) return;
  const CurrencyPackId pack = *_wanted;
  if (!_prices.contains(pack) && is_off_sale(pack))
    return refuse_unlisted(format_text("Este pacote ainda não está ativo na {} no momento.", name()));
  show_sheet(pack);
}

void PhoneStore::refuse(const std::string& why) {
  // Emptied before the signal, so a listener finds no sale left. Without one, the reason is only
  // logged.
  const auto pack = std::exchange(_wanted, {});
  _log.failure(format_text("{}.purchase", name()), Record().set("sku", pack ? (*pack)->id : ""), why);
  if (pack) refused(why);
}

std::string PhoneStore::price_of(CurrencyPackId pack) const {
  const auto it = _prices.find(pack);
  return it == _prices.end() ? "" : it->second;
}

void PhoneStore::set_price(const std::string& sku, const std::string& price) {
  if (const auto pack = CurrencyPackId::named(trimmed(sku))) _prices[*pack] = trimmed(price);
}

void PhoneStore::report(StoreReceipt receipt) {
  // The amount comes from the game's own pack, not from the store.
  const auto pack = CurrencyPackId::named(receipt.product_id);
  if (!pack) {
    _log.failure(
        format_text("{}.paid", name()),
        Record().set("sku", receipt.product_id),
        "SKU desconhecido nesta versão.");
    return;
  }
  ((*pack)->currency == Currency::GEMS ? receipt.gems : receipt.gold) = (*pack)->total();
  paid(receipt);
}

Record first_of(const Record& record, std::initializer_list<const char*> keys) {
  for (const char* key : keys)
    if (record.has(key)) return record.value(key);
  return {};
}

std::string text_of(const Record& record, std::initializer_list<const char*> keys, int most) {
  return trimmed(first_of(record, keys).text(nullptr, "", most));
}

std::vector<std::string> all_skus() {
  return {std::begin(CURRENCY_PACK_IDS), std::end(CURRENCY_PACK_IDS)};
}
