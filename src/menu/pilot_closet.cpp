#include "menu/pilot_closet.h"

#include "kit/buttons.h"
#include "kit/pills.h"

static Colour colour_of(Rarity rarity) {
  constexpr Colour COLOURS[] = {0x8ba3cc, 0x38bdf8, 0xc084fc, 0xfacc15};
  return COLOURS[size_t(rarity)];
}

static AvatarItemId worn_in(const AvatarLoadout& outfit, AvatarSlot slot) {
  return outfit.items()[size_t(slot)];
}

PilotCloset::PilotCloset(const Services& services)
    : _services(services), _tried(services.game.get_equipped_avatar().head) {}

void PilotCloset::entered() {
  _loading = load_icons();
}

AvatarLoadout PilotCloset::outfit() const {
  AvatarLoadout outfit = _services.game.get_equipped_avatar();
  outfit.wear(_tried);
  return outfit;
}

void PilotCloset::open(AvatarSlot slot) {
  _services.sound.play_click();
  _slot = slot;
  _tried = worn_in(_services.game.get_equipped_avatar(), slot);
  _loading = load_icons();
  changed();
}

void PilotCloset::try_on(AvatarItemId item) {
  _services.sound.play_click();
  _tried = item;
  changed();
}

void PilotCloset::take() {
  const bool is_worn = _services.game.buy_avatar_item(_tried);
  _services.sound.play_sfx(is_worn ? "equip" : "insufficient");
}

Task PilotCloset::load_icons() {
  const AvatarSlot slot = _slot;
  const auto items = Cosmetics::get_items_by_slot(slot);
  co_await _services.avatars.prepare_icons({items.begin(), items.end()});
  _has_icons[size_t(slot)] = true;
}

Part PilotCloset::picture() {
  constexpr const char* SLOTS[] = {"CABEÇA", "CORPO", "ROSTO", "COSTAS"};
  return part(
      Panel{},
      {.lay = COLUMN, .gap = 10, .inside = {20, 7, 20, 18}},
      part(caption("GUARDA-ROUPA", 23), {.least = {0, 50}}),
      part(
          {.lay = ROW, .gap = 6},
          each(
              4,
              [&](int slot) {
                return part({.share = 1}, choice(GOLD, SLOTS[slot], AvatarSlot(slot) == _slot, [this, slot] {
                              open(AvatarSlot(slot));
                            }));
              })),
      part(
          {.least = {0, 120}, .share = 1, .lay = GRID, .columns = 5, .gap = 8, .inside = {3, 3, 13, 3}},
          scrolls(DOWN),
          who(_slot),
          each(Cosmetics::get_items_by_slot(_slot), [this](AvatarItemId id) { return card(id); })),
      counter());
}

Part PilotCloset::card(AvatarItemId id) {
  const bool is_tried = id == _tried, is_owned = _services.game.is_avatar_item_owned(id);
  const Picture icon = {
      .image = _has_icons[size_t(_slot)] ? _services.avatars.get_item_icon_texture(id) : nullptr};
  return part(
      Plate{
          .rim = colour_of(id->rarity),
          .body = is_tried ? 0x2f6ad8 : 0x14213d,
          .border = colour_of(id->rarity).mixed(INK, 0.5),
          .glow = is_tried ? Colour(0xffe45a) : CLEAR},
      {.least = {104, 112}, .lay = COLUMN, .gap = 2, .inside = {8, 8, 8, 9}},
      on_tap([this, id] { try_on(id); }),
      part(icon, {.least = 66, .share = 1}),
      is_owned ? part(caption("SEU", 14, 0x6ee7b7), {.least = {0, 18}})
               : part(
                     {.lay = ROW, .gap = 3, .pack = CENTRE},
                     part(id->currency() == Currency::GEMS ? GEM : COIN, {.least = 18}),
                     caption(with_dots(id->price), 14)));
}

Part PilotCloset::counter() {
  const GlobalGame& game = _services.game;
  const bool is_owned = game.is_avatar_item_owned(_tried);
  const bool is_worn = worn_in(game.get_equipped_avatar(), _tried->slot) == _tried;
  const bool for_gems = _tried->currency() == Currency::GEMS;
  const bool can_pay = is_owned || _tried->price <= (for_gems ? game.gems() : game.coins());
  return part(
      Slot{.border = colour_of(_tried->rarity)},
      {.least = {0, 76}, .lay = ROW, .gap = 12, .inside = {14, 8, 12, 8}},
      part(
          {.share = 1, .lay = COLUMN, .gap = 4, .pack = CENTRE},
          yielding(caption_from_left(_tried->name, 18, colour_of(_tried->rarity))),
          part(
              Text{.text = _tried->desc, .size = 14, .colour = 0xc7d6f2, .across = BEGIN, .lines = 2},
              {.least = {0, 34}})),
      part(
          {.least = {150, 0}, .down = CENTRE, .enabled = !is_worn && can_pay},
          button(
              is_worn || !can_pay ? NAVY
              : is_owned          ? BLUE
                                  : GREEN,
              is_worn    ? "VESTIDO"
              : is_owned ? "VESTIR"
                         : format_text("{} {}", with_dots(_tried->price), for_gems ? "gemas" : "gold"),
              [this] { take(); })));
}
