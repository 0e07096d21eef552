/*
 * Holds the table of items and the rules for the decks made from it. Loose texts go through
 * find_item, and both they and the bots' choices end in sanitize_unique_deck, which alone decides
 * what fits. During a match consume_slot and consume_item empty places without moving the others,
 * so a slot number keeps its meaning until the end.
 */
#include "catalogue/battle_items.h"

#include "catalogue/ranks.h"

using enum BattleItemType;

// clang-format off
constexpr std::array<BattleItem, std::size(BATTLE_ITEM_IDS)> BATTLE_ITEMS = {{
    // id, name, icon, delay, type, shots, share of the full health healed, health healed, description
    {"dual", "Dual", "⚔️", 250, SHOT_MODIFIER, 2, 0, 0,
     "Dispara 2 tiros seguidos da arma selecionada no mesmo ângulo e força (+{} Delay)."},
    {"dual_plus", "Pote de Cura", "🧪", 220, HEAL_POT, 1, 0.35, 0,
     "Dispara o Pote Alquímico Esmeralda & Ouro (+{} Delay). "
     "Cura +35% da Vida Máxima de qualquer carrinho atingido (exceto o atirador)."},
    {"teleport", "Teleporte", "🌀", 100, TELEPORT, 1, 0, 0,
     "Transforma o tiro em cápsula de teletransporte (+{} Delay). "
     "No impacto, move o Mobile até o local (Dano 0)."},
    {"energy_kit", "Energy Kit (+250 HP)", "🩸", 100, ENERGY, 0, 0, 250,
     "Recupera instantaneamente +250 HP do seu Mobile (+{} Delay)."},
    {"wind_change", "Mudar Vento", "🌪️", 80, WIND, 0, 0, 0,
     "Sorteia imediatamente uma nova direção e intensidade estável para o vento do mapa (+{} Delay)."},
    {"bungee_guard", "Bungee Guard", "🛡️", 100, GUARD, 0, 0, 0,
     "Ativa proteção contra queda no abismo e reduz todo dano recebido em 50% por 1 turno (+{} Delay)."},
}};
// clang-format on
static_assert(in_order(BATTLE_ITEM_IDS, BATTLE_ITEMS), "BATTLE_ITEM_IDS must name these rows, in this order");

namespace BattleItems {

// Trims and lowers the text before comparing, so " HEAL_1 " still finds the energy kit. The two
// old names are tried first, as the catalogue doesn't have them.
std::optional<BattleItemId> find_item(const std::string& text) {
  const std::string id = lower_case(trimmed(text));
  if (id == "heal_pot") return "dual_plus";
  if (id == "heal_1") return "energy_kit";
  return BattleItemId::named(id);
}

// Places are filled from the front: the given items first, in their order, then the catalogue's.
// Two times "wind_change" gives wind_change, dual, dual_plus, teleport. With six items for four
// places, none stays empty.
BattleDeck sanitize_unique_deck(std::span<const BattleItemId> items) {
  BattleDeck deck;
  auto free = deck.begin();
  // The check for the end has to stay, since both loops go on after the deck is full and would
  // write behind it.
  const auto add = [&](BattleItemId item) {
    if (free != deck.end() && !holds(deck, item)) *free++ = item;
  };
  std::ranges::for_each(items, add);
  std::ranges::for_each(BattleItemId::all(), add);
  return deck;
}

// An unknown text leaves no gap, as the later ones move up: "sword", "teleport" becomes teleport,
// dual, dual_plus, energy_kit.
BattleDeck sanitize_unique_deck(const std::vector<std::string>& texts) {
  std::vector<BattleItemId> items;
  for (const std::string& text : texts)
    if (const auto item = find_item(text)) items.push_back(*item);
  return sanitize_unique_deck(items);
}

// The same four that sanitize_unique_deck makes of an empty list.
BattleDeck get_default_inventory() {
  return {"dual", "dual_plus", "teleport", "energy_kit"};
}

// Puts more into the list than fits and lets sanitize_unique_deck cut it, so the order is the
// priority. Level 7 takes row 1: a lone bot gets dual, energy_kit, bungee_guard and wind_change,
// while one in a team has dual_plus and only the first of these tactics.
BattleDeck build_bot_tactical_deck_for_level(int level, int team_size) {
  static constexpr BattleItemId TACTICS[3][3] = {
      {"teleport", "bungee_guard", "wind_change"},
      {"bungee_guard", "wind_change", "teleport"},
      {"wind_change", "teleport", "bungee_guard"},
  };
  std::vector<BattleItemId> items = {"dual"};
  if (team_size >= 2) items.push_back("dual_plus");  // its shooter can't heal himself
  items.push_back("energy_kit");
  std::ranges::copy(TACTICS[Ranks::clamp_level(level) % 3], std::back_inserter(items));
  return sanitize_unique_deck(items);
}

std::vector<std::string> texts_of(const BattleDeck& deck) {
  std::vector<std::string> texts;
  for (const auto& item : deck) texts.push_back(item ? (*item)->id : "");
  return texts;
}

bool holds(const BattleDeck& deck, BattleItemId item) {
  return std::ranges::count(deck, std::optional(item)) > 0;
}

int get_effective_item_delay(BattleItemId item, double multiplier) {
  return int(std::round(item->delay * std::clamp(multiplier, 0.5, 1.0)));
}

// The slot must be from 0 to 3, as it isn't checked here. A second call for the same slot returns
// nothing.
std::optional<BattleItemId> consume_slot(BattleDeck& deck, int slot) {
  return std::exchange(deck[slot], std::nullopt);
}

// Finding the first match is enough, because sanitised decks hold no item twice. In the default
// deck "teleport" gives 2, and -1 when asked again.
int consume_item(BattleDeck& deck, BattleItemId item) {
  const auto slot = std::ranges::find(deck, std::optional(item));
  if (slot == deck.end()) return -1;
  slot->reset();
  return int(slot - deck.begin());
}

}  // namespace BattleItems
