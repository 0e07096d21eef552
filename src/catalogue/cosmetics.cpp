/*
 * Turns outfits from records into loadouts and back, and works out what they are worth. Texts pass
 * through find_item, which knows old names, and read_worn, which drops what doesn't belong; from
 * there on the code deals only with valid ids. Bonuses, the gold for a full set and the checks for
 * rarity are computed from the four worn items on each call, so nothing has to be kept up to date.
 * Bots skip the records and get their outfit from a fixed table.
 */
#include "catalogue/cosmetics.h"

#include "catalogue/ranks.h"

// The names stand in the order of AvatarSlot. They are also the keys under which records keep an
// outfit, so a changed name would no longer find what was saved.
const char* name_of(AvatarSlot slot) {
  constexpr const char* NAMES[] = {"head", "body", "face", "back"};
  return NAMES[int(slot)];
}
// In the order of Rarity, which serves as the index.
const char* name_of(Rarity rarity) {
  constexpr const char* NAMES[] = {"PADRÃO", "RARO", "ÉPICO", "LENDÁRIO"};
  return NAMES[int(rarity)];
}
const char* name_of(Gender gender) {
  return gender == Gender::FEMALE ? "female" : "male";
}
// Takes what name_of writes, in whatever case and with spaces around it. Other texts give nothing,
// and the caller chooses the default.
std::optional<Gender> find_gender(const std::string& text) {
  const std::string name = lower_case(trimmed(text));
  if (name == "male") return Gender::MALE;
  if (name == "female") return Gender::FEMALE;
  return {};
}

// A new field of LoadoutStats has to be added here, or it would be missing from the sum of an
// outfit.
LoadoutStats& LoadoutStats::operator+=(const LoadoutStats& more) {
  attack_pct += more.attack_pct;
  defense_pct += more.defense_pct;
  hp_bonus += more.hp_bonus;
  delay_bonus += more.delay_bonus;
  dig_pct += more.dig_pct;
  popularity_pct += more.popularity_pct;
  item_delay_pct += more.item_delay_pct;
  return *this;
}

// Leaves out both delay bonuses, delay_bonus and item_delay_pct.
std::string LoadoutStats::summary_text() const {
  return format_text(
      "⚔️ +{}% | 🛡️ +{}% | ❤️ +{} | ⛏️ +{}% | ⭐ +{}%",
      attack_pct,
      defense_pct,
      hp_bonus,
      dig_pct,
      popularity_pct);
}

// The order is fixed, since the icons are matched by position: attack, defence, health, delay,
// digging, popularity.
std::array<std::string, 6> LoadoutStats::texts() const {
  const auto percent = [](int bonus) { return format_text("+{}%", bonus); };
  return {
      percent(attack_pct),
      percent(defense_pct),
      format_text("+{}", hp_bonus),
      percent(delay_bonus),
      percent(dig_pct),
      percent(popularity_pct)};
}

// The pointers follow the order of AvatarSlot, so the item's own slot picks the place, and what
// was worn there is replaced.
void AvatarLoadout::wear(AvatarItemId item) {
  AvatarItemId* slots[] = {&head, &body, &face, &back};
  *slots[int(item->slot)] = item;
}

namespace Cosmetics {

// Old name first, then the item that took its place. Several old names may lead to one item, as
// body_ninja and body_ninja_garb do. A record that is read with an old name gets the current id
// when it is written again.
constexpr OldName<AvatarItemId> ITEM_ID_ALIASES[] = {
    {"head_imperial_crown", "head_crown"},
    {"back_valkyrie_wings", "back_angel_wings"},
    {"head_cyber_helmet", "head_cyber_visor"},
    {"head_noir_fedora", "head_pirate_hat"},
    {"head_soldier_helmet", "head_general"},
    {"head_chef_hat", "head_chef"},
    {"body_soldier_coat", "body_admiral_coat"},
    {"face_aviator", "face_eyepatch"},
    {"back_thunder_halo", "back_demon_wings"},
    {"back_pirate_flag", "back_cape"},
    {"face_tactical_optrix", "face_optrix"},
    {"body_ninja_garb", "body_shinobi_garb"},
    {"body_ninja", "body_shinobi_garb"},
    {"face_aviator_shades", "face_sunglasses"},
    {"body_pirate_coat", "body_buccaneer_coat"},
    {"body_pirate", "body_pirate_vest"},
    {"head_knight_helm", "head_silver_knight"},
    {"head_knight", "head_silver_knight"},
    {"face_oni_mask", "face_oni_fangs"},
    {"face_holo_target", "face_none"},
    {"face_default", "face_none"},
    {"back_butterfly_nebula", "back_nebula_wings"},
};

// Asked before VehicleDefinitions, so a name in the left column wins over what that would make of
// it.
constexpr OldName<MobileId> VEHICLE_ID_ALIASES[] = {
    {"chrono_spider", "time_traveler"},
    {"biotech_mantis", "plant_biologist"},
    {"prism_walker", "light_dancer"},
    {"shadow_scorpion", "shadow_hunter"},
    {"star_marshal", "cosmic_goalie"},
    {"electro_bug", "toy_engineer"},
    {"sky_valkyrie", "sky_diver"},
    {"steel_saber", "toy_soldier"},
    {"runic_golem", "energy_monk"},
};

// clang-format off
constexpr AvatarItemId BOT_OUTFITS[4][8][4] = {
    {  // levels 1 and 2
     {"head_default", "body_default", "face_none", "back_none"},
     {"head_default", "body_commando_vest", "face_none", "back_none"},
     {"head_general", "body_default", "face_none", "back_none"},
     {"head_viking", "body_default", "face_none", "back_none"},
     {"head_default", "body_pirate_vest", "face_none", "back_none"},
     {"head_lunar_ears", "body_default", "face_none", "back_none"},
     {"head_chef", "body_default", "face_none", "back_none"},
     {"head_default", "body_default", "face_dark_aviator", "back_none"},
    },
    {  // levels 3 to 6
     {"head_viking", "body_pirate_vest", "face_eyepatch", "back_none"},
     {"head_general", "body_commando_vest", "face_dark_aviator", "back_none"},
     {"head_silver_knight", "body_paladin_plate", "face_none", "back_none"},
     {"head_corsair_tricorne", "body_buccaneer_coat", "face_skull_patch", "back_none"},
     {"head_shinobi_band", "body_shinobi_garb", "face_ninja_mask", "back_none"},
     {"head_chef", "body_default", "face_sunglasses", "back_none"},
     {"head_nordic_horned", "body_viking_furs", "face_tribal_paint", "back_none"},
     {"head_lunar_ears", "body_pirate_vest", "face_rose_retro", "back_none"},
    },
    {  // levels 7 to 15
     {"head_cyber_visor", "body_cyber_suit", "face_optrix", "back_jetpack"},
     {"head_pirate_hat", "body_noir_coat", "face_sunglasses", "back_none"},
     {"head_shogun_kabuto", "body_samurai_yoroi", "face_samurai_menpo", "back_none"},
     {"head_star_wizard", "body_archmage_robe", "face_gold_monocle", "back_emerald_fairy"},
     {"head_spartan_crest", "body_spartan_cuirass", "face_none", "back_none"},
     {"head_steam_tophat", "body_steampunk_trench", "face_brass_goggles", "back_jetpack"},
     {"head_astro_dome", "body_astronaut_suit", "face_dragon_visor", "back_none"},
     {"head_chef", "body_chef_tunic", "face_rainbow_ski", "back_none"},
    },
    {  // levels 16 to 24
     {"head_crown", "body_gold_armor", "face_royal_masquerade", "back_angel_wings"},
     {"head_halo", "body_void_armor", "face_arcane_mask", "back_demon_wings"},
     {"head_crimson_dragon", "body_dragon_scales", "face_oni_fangs", "back_dragon_wyvern"},
     {"head_valkyrie_gold", "body_valkyrie_mail", "face_none", "back_seraph_wings"},
     {"head_phoenix_crest", "body_phoenix_armor", "face_selvane_star", "back_phoenix_fire"},
     {"head_drovak_crest", "body_crimson_mecha", "face_bionic_eye", "back_plasma_wings"},
     {"head_cosmic_crown", "body_galaxy_armor", "face_cosmic_visor", "back_cape"},
     {"head_pharaoh_nemes", "body_pharaoh_regalia", "face_pharaoh_beard", "back_archangel_bronze"},
    },
};
// clang-format on

std::optional<AvatarItemId> find_item(const std::string& text) {
  return find_row<AvatarItemId>(trimmed(text), ITEM_ID_ALIASES);
}

std::span<const AvatarItemId> get_items_by_slot(AvatarSlot slot) {
  // The search by halves needs the catalogue sorted by slot, in the order of AvatarSlot; an item
  // in the wrong group could get lost. ALL is static because the returned span points into it.
  static constexpr auto ALL = AvatarItemId::all();
  const auto items = std::ranges::equal_range(ALL, slot, {}, [](AvatarItemId item) { return item->slot; });
  return {items.begin(), items.end()};
}

std::vector<AvatarItemId> read_worn(const Record& outfit) {
  std::vector<AvatarItemId> worn;
  for (int slot = 0; slot < 4; ++slot) {
    const auto item = find_item(outfit.text(name_of(AvatarSlot(slot))));
    // An item under the wrong key is dropped. Otherwise a face item saved as "head" would end up
    // in wear() and replace the real face item.
    if (item && (*item)->slot == AvatarSlot(slot)) worn.push_back(*item);
  }
  return worn;
}

// Starts with the free items and puts on only what read_worn accepts, so a slot with a missing or
// unknown item keeps its free one.
AvatarLoadout read_loadout(const Record& record) {
  AvatarLoadout loadout = {.gender = find_gender(record.text("gender")).value_or(Gender::MALE)};
  for (const AvatarItemId item : read_worn(record)) loadout.wear(item);
  return loadout;
}

Record write_loadout(const AvatarLoadout& loadout, const Record& read_from) {
  // Starts from a copy, so fields that this code doesn't know survive the writing.
  Record record = read_from;
  record.set("gender", name_of(loadout.gender));
  for (const AvatarItemId item : loadout.items()) {
    const char* key = name_of(item->slot);
    const std::string before = record.text(key);
    // An id that find_item doesn't know was read as the slot's free item. Writing that back would
    // wipe it, so the old text stays while the slot is free: "head_future" outlasts head_default,
    // but gives way to head_crown.
    const bool is_unknown = !before.empty() && !find_item(before);
    if (!item->free() || !is_unknown) record.set(key, item->id);
  }
  return record;
}

LoadoutStats calculate_loadout_stats(const AvatarLoadout& loadout) {
  LoadoutStats sum;
  for (const AvatarItemId item : loadout.items()) sum += item->stats;
  return sum;
}

bool has_legendary_item(const AvatarLoadout& loadout) {
  return std::ranges::any_of(
      loadout.items(), [](AvatarItemId item) { return item->rarity == Rarity::LEGENDARY; });
}

// All four slots must hold something with a price; a single free item is enough to lose the bonus.
bool has_full_avatar_set_bonus(const AvatarLoadout& loadout) {
  return std::ranges::none_of(loadout.items(), [](AvatarItemId item) { return item->free(); });
}
// A full set earns a tenth more, rounded to whole gold: 104 becomes 114.
int with_set_bonus(int gold, const AvatarLoadout& loadout) {
  return has_full_avatar_set_bonus(loadout) ? int(std::round(gold * 1.1)) : gold;
}

AvatarLoadout get_bot_loadout_for_slot(int seat_number, int level) {
  // An unknown level counts as 6, which leads to the second tier of outfits.
  level = level > 0 ? Ranks::clamp_level(level) : 6;
  const int tier = level <= 2 ? 0 : level <= 6 ? 1 : level <= 15 ? 2 : 3;
  AvatarLoadout loadout = {.gender = seat_number % 2 == 0 ? Gender::FEMALE : Gender::MALE};
  // Seat and level together choose the row, so eight neighbouring seats of one level wear eight
  // different outfits. Seat 1 at level 0 counts as level 6 and takes row 6 of the second tier, the
  // one with head_nordic_horned. Seats from 1 on keep the index from going negative.
  for (const AvatarItemId item : BOT_OUTFITS[tier][(seat_number - 1 + level) % 8]) loadout.wear(item);
  return loadout;
}

// Tries the aliases first, so "electro_bug" gives toy_engineer, and leaves the rest to
// VehicleDefinitions with the text as it came.
MobileId resolve_vehicle_id(const std::string& text) {
  const auto mobile = find_row<MobileId>(trimmed(text), VEHICLE_ID_ALIASES);
  return mobile ? *mobile : VehicleDefinitions::resolve_vehicle_id(text);
}

}  // namespace Cosmetics
