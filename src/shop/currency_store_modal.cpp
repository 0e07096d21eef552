/*
 * Draws the window that sells gems and gold, and turns the billing's signals into toasts. A card's
 * key hands its pack to the billing, and the result comes back through the signals connected in
 * the constructor. Whether a purchase is under way is asked of the billing at each draw and not
 * stored here, so a window opened in the middle of one locks its keys too. Apart from its widgets,
 * it keeps only the chosen tab.
 */
#include "shop/currency_store_modal.h"

#include "kit/pills.h"

namespace {

// How a card looks, by its pack's tier. Without a `ribbon` none is drawn; a `sign` of COUNT means
// that the ribbon has words only.
struct Tier {
  Card card;
  Surface key;
  std::optional<Surface> ribbon;
  Icon::Kind sign = Icon::COUNT;  // on the ribbon
};
// Row n - 1 belongs to tier n, so a pack's tier must be from 1 to 4. A fifth tier needs a row here
// first.
const Tier TIERS[] = {
    {{0x29c5f6, 0x0c3e63, 0x061e36, 0x29c5f6}, GREEN, {}},
    {{0x8b5cf6, 0x311869, 0x160a33, 0xa855f7}, GREEN, PURPLE},
    {{0xec4899, 0x4a1240, 0x1e0820, 0xec4899}, GREEN, RED, Icon::FLAME},
    {{0xfacc15, 0x6e4910, 0x261704, 0xfacc15}, GOLD, GOLD, Icon::CROWN}};

// Both the cards and `pictures` take their paths from here, so what is loaded beforehand is what
// gets drawn.
Picture art_of(const CurrencyPack& pack) {
  return {format_text("src/assets/ui/currency_store/{}.png", pack.picture)};
}

}  // namespace

CurrencyStoreModal::CurrencyStoreModal(const ShopServices& services, Currency first)
    : _services(services), _tab(first), _balances(services.game) {
  IAPBillingService& billing = services.billing;
  listen(billing.credited, [this](CurrencyPackId pack, int amount) {
    _services.sound.play_sfx("powerup");
    _services.sound.trigger_haptic(35);
    _toast->say(
        Tone::DONE,
        format_text("🎉 +{} {} adicionados ao seu saldo!", with_dots(amount), unit_of(pack->currency)));
  });
  listen(billing.failed, [this](const std::string& why) { refuse(why); });
  // Not a failure: the payment may still come through, so there's no error sound, and `how` is
  // added to the text as it comes.
  listen(billing.unconfirmed, [this](const std::string& how) {
    _toast->say(Tone::UNDER_WAY, "⏳ Seu pagamento ainda está sendo confirmado. " + how);
  });
  // Comes after the listeners are connected, so that they hear whatever it brings up.
  billing.refresh();
}

// Static, so the art can be listed before a window exists. It covers both currencies, because
// changing tabs loads nothing.
std::vector<std::string> CurrencyStoreModal::pictures() {
  std::vector<std::string> all;
  for (const CurrencyPackId pack : CurrencyPackId::all()) all.push_back(art_of(*pack).path);
  return all;
}

void CurrencyStoreModal::refuse(const std::string& why) {
  _services.sound.play_sfx("error");
  _services.sound.trigger_haptic(35);
  _toast->say(Tone::FAILED, "⚠️ " + why);
}

void CurrencyStoreModal::buy(CurrencyPackId pack) {
  _services.billing.buy(pack);
  // Asked only after the call: if the billing has refused at once, the toast with the reason must
  // not be replaced by one that says to wait.
  if (_services.billing.under_way()) _toast->say(Tone::UNDER_WAY, "⏳ Confirmando sua compra...");
}

Part CurrencyStoreModal::picture() {
  constexpr double BELOW_PRICES = 30;  // over the window's edge
  // Packs of the other currency stay in the list and yield an empty part.
  const auto is_shown = [this](CurrencyPackId pack) { return pack->currency == _tab; };
  return window(
      {.title = "LOJA DE MOEDAS", .least = {1034, 574}, .most = {1136, 620}},
      part(
          {},
          part(
              {.lay = COLUMN, .gap = 22},
              balances_and_tabs(),
              part(
                  {.share = 1, .lay = ROW, .gap = 14},
                  who(_tab),
                  each(
                      CurrencyPackId::all(),
                      [&](CurrencyPackId pack) { return is_shown(pack) ? card(pack) : Part(); }))),
          part({.at = {0, BELOW_PRICES}, .across = CENTRE, .down = END, .layer = 1}, _toast)));
}

Part CurrencyStoreModal::balances_and_tabs() {
  const auto tab = [this](Currency currency, const Picture& sign, const char* name) {
    // Setting `_tab` is enough: the lit key and the cards are both drawn from it.
    return choice(GOLD, {sign, name}, _tab == currency, [this, currency] { _tab = currency; });
  };
  return part(
      {.lay = ROW, .gap = 12},
      part({.down = CENTRE}, _balances),
      part({.share = 1}),
      part({.down = CENTRE}, tab(Currency::GEMS, GEM, "PACOTES DE GEMAS")),
      part({.down = CENTRE}, tab(Currency::GOLD, COIN, "PACOTES DE GOLD")),
      part({.share = 1}),
      part({.down = CENTRE}, back_button({Icon::CROSS, "FECHAR"}, [this] { closed(); })));
}

// Amount and price are what one reads first.
Part CurrencyStoreModal::card(CurrencyPackId pack) {
  const Tier& tier = TIERS[pack->tier - 1];
  // The pack being bought, if there is one. Its price gets the hourglass, and the keys on all
  // cards are off meanwhile, so no second purchase starts from this window.
  const auto under_way = _services.billing.under_way();
  // Only this card's amount is green; on the others it's yellow.
  const bool is_small_gem_pack = pack->tier == 1 && pack->currency == Currency::GEMS;
  Words price = _services.billing.price_of(pack);
  if (under_way == pack) price.text = "⏳ " + price.text;
  price.shrinks = true;  // a phone's store writes it as it likes
  // With the rows above, tier 1 gets no ribbon, tier 2 one with words alone, and tiers 3 and 4 one
  // with a sign as well.
  const auto ribbon = [&] {
    if (!tier.ribbon) return Part();
    return tier.sign == Icon::COUNT ? banner(*tier.ribbon, pack->ribbon, 13)
                                    : banner(*tier.ribbon, {tier.sign, pack->ribbon}, 13);
  };
  return part(
      tier.card,
      {.share = 1},
      part(
          {.lay = COLUMN, .gap = 6, .inside = {14, 26, 14, 16}},
          part(
              {.least = {0, 46}},
              part(Wrapped{caption(pack->title, 18), 200}, {.across = CENTRE, .down = CENTRE})),
          part(art_of(*pack), {.least = {0, 130}, .share = 1}),
          part(
              {.across = CENTRE, .lay = ROW, .gap = 7},
              caption(with_dots(pack->total()), 31, is_small_gem_pack ? 0x6ee7b7 : 0xfacc15),
              caption(unit_of(pack->currency), 18)),
          part({.least = {0, 54}}, button(tier.key, price, when(!under_way, [this, pack] { buy(pack); })))),
      ribbon());
}
