/*
 * Asks the player to confirm the purchase of one item. The window stacks the floating icon, the
 * rarity, the name, the bonuses and the sum that would be left, with the item's rarity setting
 * most of the colours. It spends nothing: the buttons send confirmed or closed, and the listener
 * does the rest. The purse is read whenever the picture is built, so the sums follow the game.
 */
#include "shop/purchase_confirm_dialog.h"

#include "catalogue/currency_packs.h"
#include "kit/backdrops.h"
#include "kit/ornaments.h"
#include "kit/pictures.h"
#include "shop/item_grid.h"
#include "shop/rules/rarity_spotlight.h"

namespace {

// The sign is 6 larger than the text beside it: text of 18 gets a sign of 24.
Part amount(const Picture& sign, std::string text, double size, Colour colour) {
  return part(
      {.lay = ROW, .gap = 6}, part(sign, {.least = size + 6}), caption(std::move(text), size, colour));
}

}  // namespace

Part PurchaseConfirmDialog::picture() {
  // Gives the light for the frame, the stars and the rarity's name. The stars number one more than
  // the rarity's numeric value, and as many are lit as there are, so no dark ones show.
  const RaritySpotlight& spotlight = spotlight_of(_item->rarity);
  return window(
      {.title = "CONFIRMAÇÃO DE COMPRA",
       .least = {540, 640},
       .panel = {.surface = surface_of(_item->rarity)},
       .firm = true},
      part(
          {.lay = COLUMN, .gap = 7},
          arena(),
          part(
              Slot{.border = spotlight.light},
              {.least = {0, 28}, .across = CENTRE, .lay = ROW, .gap = 8, .inside = {14, 0, 14, 0}},
              part(
                  Stars{
                      .lit = 1 + int(_item->rarity),
                      .all = 1 + int(_item->rarity),
                      .colour = spotlight.light},
                  {.down = CENTRE}),
              caption(spotlight.rarity, 15, spotlight.light.mixed(WHITE, 0.3))),
          part(Shrinking{caption(_item->name, 23), 15}, {.least = {0, 28}}),
          bonuses(),
          balance(),
          part(
              {.lay = ROW, .gap = 10},
              part({.share = 1}, button(GREEN, {Icon::CHECK, "CONFIRMAR COMPRA"}, [this] { confirmed(); })),
              back_button({Icon::CROSS, "CANCELAR"}, [this] { closed(); })),
          caption("Ao confirmar, o Palco dispara a animação da raridade correspondente", 13, 0xd8e4f8)));
}

// The icon bobs with now(): its offset is -14 give or take 4.5, so it moves between -18.5 and
// -9.5. The podium behind it stands still. Only a legendary item gets the sheen; for the others
// the shader is null.
Part PurchaseConfirmDialog::arena() const {
  const RaritySpotlight& spotlight = spotlight_of(_item->rarity);
  return part(
      Box{.fill = {spotlight.body.mixed(spotlight.light, 0.16), spotlight.body},
          .corners = 12,
          .border = 2,
          .border_colour = spotlight.light.mixed(INK, 0.35)},
      {.least = {0, 150}, .share = 1},
      part(Podium{spotlight.light}, {.least = {240, 0}, .across = CENTRE, .down = WHOLE}),
      part(
          Picture{.image = _services.avatars.get_item_icon_texture(_item)},
          {.at = {0, -14 + 4.5 * std::sin(3.1 * now())},
           .least = 126,
           .across = CENTRE,
           .down = CENTRE,
           .shader = _item->rarity == Rarity::LEGENDARY ? "legendary_sheen" : nullptr}),
      part(
          {.at = {10, 8}, .across = BEGIN, .down = BEGIN},
          badge(NAVY, format_text("SLOT: {}", title_of(_item->slot)))));
}

Part PurchaseConfirmDialog::bonuses() const {
  constexpr const char* NAMES[] = {"ATQ", "DEF", "HP", "DELAY", "PALA", "POP"};  // as BONUS_ICONS
  // NAMES, BONUS_ICONS and these texts are read with one index, so they must keep the same order
  // and length. The six cells are drawn whatever their values are, which keeps the grid at two
  // full rows of three.
  const auto texts = _item->stats.texts();
  return part(
      {.lay = COLUMN, .gap = 5},
      caption_from_left("ATRIBUTOS TÁTICOS DA PEÇA (6 BÔNUS ATIVOS):", 13, 0xd8e4f8),
      part({.lay = GRID, .columns = 3, .gap = 6}, each(std::size(NAMES), [&](size_t i) {
             return part(
                 Slot{.border = BONUS_ICONS[i].colour.mixed(INK, 0.4)},
                 {.least = {0, 32}, .share = 1, .lay = ROW, .gap = 6, .inside = {9, 0, 10, 0}},
                 part(BONUS_ICONS[i], {.least = 20}),
                 part(caption_from_left(NAMES[i], 15), {.share = 1}),
                 caption(texts[i], 15, 0x4ade80));
           })));
}

// Price, purse and remainder in the item's own currency. With 300 gems and a price of 500, left is
// -200: the arrow, the box and the number turn red, and the negative remainder is shown as it is.
Part PurchaseConfirmDialog::balance() const {
  const Currency currency = _item->currency();
  const bool for_gems = currency == Currency::GEMS;
  const Picture& sign = for_gems ? GEM : COIN;
  const int has = for_gems ? _services.game.gems() : _services.game.coins(), left = has - _item->price;
  // Nothing left still suffices, which agrees with can_pay on the item's card.
  const bool suffices = left >= 0;
  // For the price and the remainder. The purse between them goes without its unit, as the sign
  // beside it already tells the currency.
  const auto with_unit = [&](int number) { return with_dots(number) + " " + unit_of(currency); };
  return part(
      Slot{},
      {.lay = COLUMN, .gap = 5, .inside = {14, 7, 10, 8}},
      part(
          {.lay = ROW, .gap = 6},
          part(caption_from_left("CUSTO DO ITEM:", 15), {.share = 1}),
          amount(sign, with_unit(_item->price), 18, for_gems ? 0xe879f9 : 0xfbbf24)),
      part(
          {.lay = ROW, .gap = 6},
          part(caption_from_left("SEU SALDO:", 15, 0xc7d6f2), {.share = 1}),
          amount(sign, with_dots(has), 15, WHITE),
          part(Icon{Icon::RIGHT, suffices ? 0x38bdf8 : 0xf87171}, {.least = 20}),
          part(
              Slot{
                  .top = suffices ? 0x0d3626 : 0x3b121b,
                  .bottom = suffices ? 0x0d3626 : 0x3b121b,
                  .border = suffices ? 0x22c55e : 0xef4444},
              {.least = {0, 26}, .inside = {8, 0, 8, 0}},
              amount(sign, with_unit(left), 15, suffices ? 0x4ade80 : 0xfca5a5))));
}
