/*
 * Builds the dialog for choosing battle items from a table of display texts and the deck in the
 * player's profile. The dialog itself remembers just the number of the selected place; the deck is
 * read from the profile again whenever it's drawn. A tap on a place in the deck moves the
 * selection, and a tap on an item in the arsenal hands that item to the game object for the
 * selected place. So there is no draft of the deck here that could differ from the profile.
 */
#include "lobby/battle_items_modal.h"

#include "kit/buttons.h"
#include "kit/ornaments.h"

namespace {

struct ItemCard {
  BattleItemId item;
  // The icon is the middle of a file name and needn't match the id: "dual_plus" has "cura" and so
  // shows item_cura.png.
  const char *name, *icon, *role_tag, *short_desc;
};
// The figures in these texts, such as 35%, 250 HP or 50%, are plain words. They don't follow the
// rules of the battle and must be changed by hand along with them.
constexpr ItemCard CARDS[] = {
    {"dual",
     "Dual",
     "dual",
     "MOD. DE TIRO",
     "Dispara 2 tiros seguidos da arma atual no mesmo ângulo e força."},
    {"dual_plus",
     "Pote de Cura",
     "cura",
     "CURA ALIADA +35%",
     "Tiro alquímico: cura +35% da Vida Máxima do aliado atingido."},
    {"teleport",
     "Teleporte",
     "teleport",
     "MOBILIDADE TÁTICA",
     "Transforma o tiro em cápsula e move seu Mobile ao impacto."},
    {"energy_kit",
     "Kit Energia",
     "energy",
     "CURA IMEDIATA",
     "Uso instantâneo: recupera +250 HP direto no seu Mobile."},
    {"wind_change",
     "Mudar Vento",
     "wind",
     "CLIMA INSTANTÂNEO",
     "Sorteia na hora uma nova direção e força para o vento."},
    {"bungee_guard",
     "Bungee Guard",
     "bungee",
     "ESCUDO & ABISMO",
     "Protege de queda no abismo e reduz dano recebido em 50%."}};

// card_of() looks a card up by the item's index alone, so the table must hold each item once and
// in the order of all(). A new item without a card, or two cards swapped, stops the build here
// instead of showing wrong texts.
static_assert(std::ranges::equal(CARDS, BattleItemId::all(), {}, &ItemCard::item));

const ItemCard& card_of(BattleItemId item) {
  return CARDS[item.index()];
}
Picture icon_of(BattleItemId item) {
  return {format_text("src/assets/ui/battle_hud_modern/item_{}.png", card_of(item).icon)};
}
Part well_of(BattleItemId item, Colour border) {
  return part(
      Slot{.border = border},
      {.least = 74, .across = CENTRE, .down = CENTRE, .inside = 5},
      Sign(icon_of(item)).seen);
}
// The delay comes from the item's definition and not from its card, so the badge follows a change
// there by itself.
Part delay_of(BattleItemId item) {
  return badge(NAVY, {Icon::HOURGLASS, format_text("+{} Delay", item->delay)});
}

}  // namespace

BattleItemsModal::BattleItemsModal(const Services& services) : _services(services) {}

// Uses the same icon_of() that well_of() draws with, so the paths to load and the paths shown
// can't drift apart.
std::vector<std::string> BattleItemsModal::pictures() {
  std::vector<std::string> all;
  for (const BattleItemId item : BattleItemId::all()) all.push_back(icon_of(item).path);
  return all;
}

// Choosing what already lies in the selected place does nothing, which spares a needless write.
// Only that one place is compared: an item that lies in another place is handed on as well.
void BattleItemsModal::pick(BattleItemId item) {
  if (deck()[size_t(_selected)] != item) _services.game.set_battle_item_slot(_selected, item);
}

// Each place of the default inventory must be filled, as its entries are dereferenced without a
// test. The selection goes back to the first place too.
void BattleItemsModal::reset() {
  std::vector<BattleItemId> usual;
  for (const auto& item : BattleItems::get_default_inventory()) usual.push_back(*item);
  _services.game.set_equipped_battle_items(usual);
  _selected = 0;
}

Part BattleItemsModal::picture() {
  const std::string hint = format_text(
      "Slot {} selecionado • Escolha outro item livre abaixo p/ substituir (sem repetição)", _selected + 1);
  // The 4 is written out in the captions, and the items left over are counted as COUNT - 4, which
  // makes 2 with the six items of the table. Both hold for a deck of four different items.
  return window(
      {.title = "ITENS DE BATALHA", .least = {1096, 640}},
      part(
          {.lay = COLUMN, .gap = 8},
          part(
              {.lay = ROW, .gap = 10},
              part(
                  {.share = 1, .lay = COLUMN, .gap = 2, .pack = CENTRE},
                  part(
                      {.lay = ROW, .gap = 10},
                      caption_from_left("MEU DECK DE PARTIDA — 4 / 4", 18, 0xfde047),
                      badge(DONE, {Icon::CHECK, "SALVO"})),
                  caption_from_left(hint, 14, 0xc7d6f2)),
              button(BLUE, {Icon::AGAIN, "PADRÃO"}, [this] { reset(); }),
              back_button({Icon::CROSS, "FECHAR"}, [this] { closed(); })),
          part({.lay = ROW, .gap = 12}, each(int(deck().size()), [this](int i) { return slot(i); })),
          part(
              {.lay = ROW, .gap = 10},
              part(
                  caption_from_left("ARSENAL DISPONÍVEL — ESCOLHA 4 DIFERENTES", 18, 0xfde047), {.share = 1}),
              caption(
                  format_text("4 Equipados • {} Disponíveis p/ Troca", BattleItemId::COUNT - 4),
                  14,
                  0x4ade80)),
          part(
              {.share = 1, .lay = GRID, .columns = 3, .gap = 10},
              each(BattleItemId::all(), [this](BattleItemId it) { return item(it); }))));
}

// Places count from 0 in the code and from 1 on the screen: place 0 reads "1º SLOT" and "F1".
Part BattleItemsModal::slot(int number) {
  const auto& item = deck()[size_t(number)];
  const bool is_selected = number == _selected;
  // An empty place yields an empty Part, and the code below may then dereference the item freely.
  if (!item) return {};
  return part(
      Slab{
          .surface = is_selected ? GOLD : GREEN,
          .radius = 14,
          .precious = is_selected,
          .glow = is_selected ? Colour(0xfde047, 0.9) : CLEAR},
      {.least = {0, 154}, .share = 1, .lay = COLUMN, .gap = 4, .inside = {10, 7, 10, 11}},
      on_tap([this, number] { _selected = number; }),
      caption(
          is_selected ? format_text("★ SLOT {} • SELECIONADO", number + 1)
                      : format_text("EQUIPADO ({}º SLOT)", number + 1),
          14),
      part(
          {.share = 1, .lay = ROW, .gap = 8},
          well_of(*item, 0x0b1030),
          part(
              {.share = 1, .lay = COLUMN, .gap = 4, .pack = CENTRE},
              caption_from_left(card_of(*item).name, 18),
              part({.across = BEGIN}, delay_of(*item)))),
      caption(
          format_text(
              "{}  •  TECLA [F{}]", is_selected ? "PRONTO P/ TROCAR" : card_of(*item).role_tag, number + 1),
          13));
}

Part BattleItemsModal::item(BattleItemId item) {
  // The deck holds optionals, so the item is wrapped to be compared with them; empty places never
  // match. The position found also gives the number in the badge: an item at index 2 reads "3º
  // SLOT".
  const auto at = std::ranges::find(deck(), std::optional(item));
  const bool is_free = at == deck().end();
  const ItemCard& card = card_of(item);
  return part(
      Slab{.surface = is_free ? BLUE : DONE, .radius = 14},
      {.least = {0, 144}, .across = WHOLE, .lay = ROW, .gap = 10, .inside = {10, 8, 10, 12}},
      on_tap([this, item] { pick(item); }),
      part(
          {.least = {104, 0}, .lay = COLUMN, .gap = 4, .pack = CENTRE},  // so that all names stand in line
          well_of(item, is_free ? 0xfde047 : 0x4ade80),
          delay_of(item)),
      part(
          {.share = 1, .lay = COLUMN, .gap = 2, .pack = CENTRE},
          caption_from_left(card.name, 18, is_free ? Colour(0xfef9c3) : WHITE),
          part(
              Text{
                  .text = card.short_desc,
                  .size = 14,
                  .outline = 1.2,
                  .across = BEGIN,
                  .down = BEGIN,
                  .lines = 3},
              {.share = 1}),
          is_free ? badge(GOLD, format_text("EQUIPAR NO SLOT {}", _selected + 1))
                  : badge(
                        DONE,
                        {Icon::CHECK, format_text("JÁ NO DECK ({}º SLOT)", int(at - deck().begin()) + 1)})));
}
