/*
 * Draws the shop's catalogue and turns taps into signals. Tabs and filters write _slot and
 * _filter, and picture() builds the grid from those two and from what the game says of items and
 * purse. Buying and wearing happen elsewhere: a tap on a card or its key just sends the item out.
 * Icons arrive in the background slot by slot, and a card is drawn without its icon until then.
 */
#include "shop/item_grid.h"

#include "avatar/item_motion.h"
#include "kit/backdrops.h"
#include "kit/notices.h"
#include "kit/ornaments.h"
#include "kit/pictures.h"

namespace {

// The order of the tabs, and also the order in which load_icons fetches the slots after the open
// one.
constexpr AvatarSlot SLOTS[] = {AvatarSlot::HEAD, AvatarSlot::BODY, AvatarSlot::FACE, AvatarSlot::BACK};
constexpr double LEAST_CARD = 198, CARD_HEIGHT = 404, BETWEEN = 12;
constexpr Edges AROUND_CARDS = {4, 8, 12, 14};  // their glow, and the list's bar

Card card_of(Rarity rarity) {
  const Colour colour = colour_of(rarity);
  return {
      .border = colour, .top = colour.mixed(INK, 0.72), .bottom = colour.mixed(INK, 0.9), .light = colour};
}

// The row of a card's key. Parts left out stay empty, so a worn item can do with two and a price
// can take three.
Part key(Surface surface, Reaction<> tapped, Part first, Part second = {}, Part third = {}) {
  return part(
      Slab{surface},
      {.least = {174, 50}, .lay = ROW, .gap = 6, .inside = {8, 2, 8, 7}, .pack = CENTRE, .solid = true},
      on_tap(tapped),
      std::move(first),
      std::move(second),
      std::move(third));
}

}  // namespace

const char* title_of(AvatarSlot slot) {
  // Read by the slot's numeric value, so the titles must stand in the order of the enum. A change
  // there would mislabel the tabs and also the slot badge in the purchase dialog.
  constexpr const char* TITLES[] = {"CABEÇA", "TRAJES", "ÓCULOS", "COSTAS"};
  return TITLES[size_t(slot)];
}

void ItemGrid::open(AvatarSlot slot) {
  _slot = slot;
}

Picture ItemGrid::icon_of(AvatarItemId item) const {
  // The texture is asked for only after load_icons has marked the slot as there.
  if (!_has_icons[size_t(item->slot)]) return {};
  return {.image = _services.avatars.get_item_icon_texture(item)};
}

// The open tab's come first; then the others', so that no tab opens empty.
Task ItemGrid::load_icons() {
  // The order is fixed when loading starts: with BACK open it is BACK, HEAD, BODY, FACE. A change
  // of tab later on doesn't alter it.
  std::vector<AvatarSlot> slots = {_slot};
  for (const AvatarSlot slot : SLOTS)
    if (slot != _slot) slots.push_back(slot);
  for (const AvatarSlot slot : slots) {
    const auto items = Cosmetics::get_items_by_slot(slot);
    co_await _services.avatars.prepare_icons({items.begin(), items.end()});
    // Set after the wait, since icon_of takes it as leave to ask for textures. One slot is done
    // before the next begins, so the open tab doesn't wait for the rest.
    _has_icons[size_t(slot)] = true;
  }
}

bool ItemGrid::shows(AvatarItemId item) const {
  switch (_filter) {
    case ALL:
      return true;
    case FOR_GOLD:
      return item->currency() == Currency::GOLD;
    case FOR_GEMS:
      return item->currency() == Currency::GEMS;
    case OWNED:
      return _services.game.is_avatar_item_owned(item);
  }
  // Reached only by a value outside the enum; the four filters return above.
  return true;
}

Part ItemGrid::picture() {
  // Three columns need 3 * (198 + 12) = 630. At the full WIDTH of 760 there are three, at 629 two.
  const int columns = size().x >= 3 * (LEAST_CARD + BETWEEN) ? 3 : 2;
  return part(
      {.lay = COLUMN, .gap = 8},
      part({.lay = ROW, .gap = 8}, each(SLOTS, [this](AvatarSlot slot) { return tab(slot); })),
      part(
          {.lay = ROW, .gap = 8},
          filter(ALL, BLUE, "TODOS"),
          filter(FOR_GOLD, BROWN, {COIN, "GOLD"}),
          filter(FOR_GEMS, MAGENTA, {GEM, "GEMAS"}),
          filter(OWNED, BLUE, "ADQUIRIDOS")),
      part(
          {.least = {0, 200},
           .share = 1,
           .lay = GRID,
           .columns = columns,
           .gap = BETWEEN,
           .inside = AROUND_CARDS},
          scrolls(DOWN),
          who(_slot, _filter),
          each(Cosmetics::get_items_by_slot(_slot), [this](AvatarItemId item) {
            // The filter works here, item by item: a hidden one gives an empty Part instead of a
            // card.
            return shows(item) ? card(item) : Part();
          })));
}

Part ItemGrid::tab(AvatarSlot slot) {
  const auto items = Cosmetics::get_items_by_slot(slot);
  // Counted anew with each picture, so a purchase shows at once. The numbers ignore the filter: 3
  // owned of 12 reads "3/12" under any of them.
  const auto owned = std::ranges::count_if(
      items, [this](AvatarItemId item) { return _services.game.is_avatar_item_owned(item); });
  const Surface surface = slot == _slot ? GOLD : NAVY;
  return part(
      Slab{surface, 13},
      {.least = {0, 62}, .share = 1, .lay = ROW, .gap = 8, .inside = {8, 3, 8, 8}, .pack = CENTRE},
      on_tap([this, slot] { open(slot); }),
      part(Picture{format_text("src/assets/ui/skin_shop_hd/icon_tab_{}.png", name_of(slot))}, {.least = 44}),
      part(
          {.lay = COLUMN, .pack = CENTRE},
          caption(title_of(slot), 16, WHITE, surface.ink),
          caption(format_text("{}/{}", owned, items.size()), 14, 0xe0ecff, surface.ink)));
}

Part ItemGrid::filter(Filter filter, Surface lit, const Words& words) {
  return part({.share = 1}, choice(lit, words, _filter == filter, [this, filter] { _filter = filter; }));
}

// The whole card sends card_tapped, while the key at its foot has a tap of its own and sends
// key_tapped.
Part ItemGrid::card(AvatarItemId item) {
  const bool is_legendary = item->rarity == Rarity::LEGENDARY;
  // The same place serves the plain icon and the moving material laid on it, so the two stay in
  // line.
  const Place icon = {.at = {0, -20}, .least = 206, .across = CENTRE, .down = CENTRE};
  return part(
      card_of(item->rarity),
      {.least = {LEAST_CARD, CARD_HEIGHT},
       .across = WHOLE,
       .lay = COLUMN,
       .gap = 8,
       .inside = {12, 12, 12, 12}},
      who(item.index()),
      on_tap([this, item] { card_tapped(item); }),
      part(Shrinking{caption(item->name, 18)}, {.least = {0, 24}}),
      part(
          Podium{colour_of(item->rarity)},
          {.share = 1},
          part(icon_of(item), ItemMotion::create_standalone_showcase_material(item, is_legendary).on(icon))),
      key_of(item));
}

// What is too dear only looks different: it can be tapped, and then the shop says why it isn't sold.
Part ItemGrid::key_of(AvatarItemId item) {
  const GlobalGame& game = _services.game;
  const auto write = [](std::string text, const Surface& on) {
    return caption(std::move(text), 16, WHITE, on.ink);
  };
  // Worn is asked before owned, or a worn item would offer "EQUIPAR" again. Its key has no
  // reaction, as nothing is left to do.
  if (game.get_equipped_avatar().items()[size_t(item->slot)] == item)
    return key(DONE, nullptr, part(Icon{Icon::CHECK}, {.least = 24}), write("EQUIPADO", DONE));
  const auto tap = [this, item] { key_tapped(item); };
  if (game.is_avatar_item_owned(item)) return key(BLUE, tap, write("EQUIPAR", BLUE));
  const bool for_gems = item->currency() == Currency::GEMS;
  // The price is held against the purse of its own currency, and an exact match is enough: at a
  // price of 500, 500 coins give a green key and 499 a brown one.
  const bool can_pay = item->price <= (for_gems ? game.gems() : game.coins());
  const Surface surface = for_gems ? (can_pay ? MAGENTA : PURPLE) : (can_pay ? GREEN : BROWN);
  return key(
      surface,
      tap,
      write("COMPRAR •", surface),
      part(for_gems ? GEM : COIN, {.least = 24}),
      write(with_dots(item->price), surface));
}
