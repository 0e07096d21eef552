#pragma once

#include "catalogue/vehicle_definitions.h"
#include "engine/core/record.h"

// What pilots wear, and what it's good for in battle.

enum class AvatarSlot : uint8_t { HEAD, BODY, FACE, BACK };
enum class Rarity : uint8_t { STANDARD, RARE, EPIC, LEGENDARY };
enum class Currency : uint8_t { GOLD, GEMS };
enum class Gender : uint8_t { MALE, FEMALE };

const char* name_of(AvatarSlot);  // "head", as in records
const char* name_of(Rarity);      // "LENDÁRIO"
const char* name_of(Gender);      // "female"
std::optional<Gender> find_gender(const std::string& text);

struct LoadoutStats {  // of one item, or of all that a pilot wears
  int attack_pct = 0, defense_pct = 0, hp_bonus = 0;
  int delay_bonus = 0;  // delay points less for each turn
  int dig_pct = 0, popularity_pct = 0, item_delay_pct = 0;

  LoadoutStats& operator+=(const LoadoutStats&);
  bool operator==(const LoadoutStats&) const = default;

  // From 18 to 100, where a gauge is full.
  double attack_bar() const { return bar(attack_pct * 1.35); }
  double defense_bar() const { return bar(defense_pct * 1.35); }
  double delay_bar() const { return bar(delay_bonus * 2.0); }
  double hp_bar() const { return bar(hp_bonus / 550.0 * 82); }
  double dig_bar() const { return bar(dig_pct * 1.45); }
  double popularity_bar() const { return bar(popularity_pct * 1.45); }
  std::string summary_text() const;
  std::array<std::string, 6> texts() const;  // "+12%" for attack, and so on, as BONUS_ICONS show them

 private:
  static double bar(double filled) { return std::clamp(18 + filled, 18.0, 100.0); }
};

struct AvatarItem {
  const char* id;
  AvatarSlot slot;
  Rarity rarity;
  int price;  // in its currency
  LoadoutStats stats;
  Colour accent;
  const char* name;
  const char* desc;

  Currency currency() const { return rarity == Rarity::LEGENDARY ? Currency::GEMS : Currency::GOLD; }
  bool free() const { return price == 0; }  // everyone owns it: the bare pilot
};

// clang-format off
inline constexpr std::string_view AVATAR_ITEM_IDS[] = {
    "head_default", "head_crown", "head_viking", "head_pirate_hat", "head_cyber_visor", "head_halo",
    "head_general", "head_chef", "head_silver_knight", "head_crimson_dragon", "head_shogun_kabuto",
    "head_star_wizard", "head_mecha_neon", "head_valkyrie_gold", "head_corsair_tricorne",
    "head_tribal_feathers", "head_nordic_horned", "head_astro_dome", "head_steam_tophat",
    "head_shinobi_band", "head_seraph_halo", "head_abyss_diadem", "head_pharaoh_nemes",
    "head_spartan_crest", "head_lunar_ears", "head_super_golden", "head_frost_tiara",
    "head_phoenix_crest", "head_drovak_crest", "head_cosmic_crown",

    "body_default", "body_gold_armor", "body_shadow_cloak", "body_cyber_suit", "body_pirate_vest",
    "body_admiral_coat", "body_chef_tunic", "body_noir_coat", "body_paladin_plate", "body_dragon_scales",
    "body_samurai_yoroi", "body_archmage_robe", "body_neon_exo", "body_valkyrie_mail",
    "body_buccaneer_coat", "body_shaman_furs", "body_viking_furs", "body_astronaut_suit",
    "body_steampunk_trench", "body_shinobi_garb", "body_celestial_tunic", "body_void_armor",
    "body_pharaoh_regalia", "body_spartan_cuirass", "body_martial_gi", "body_glacier_plate",
    "body_phoenix_armor", "body_commando_vest", "body_crimson_mecha", "body_galaxy_armor",

    "face_none", "face_sunglasses", "face_optrix", "face_eyepatch", "face_ninja_mask", "face_dragon_visor",
    "face_crimson_laser", "face_dark_aviator", "face_brass_goggles", "face_skull_patch",
    "face_gold_monocle", "face_oni_fangs", "face_kitsune_mask", "face_royal_masquerade",
    "face_pixel_shades", "face_night_vision", "face_selvane_star", "face_knight_visor",
    "face_pharaoh_beard", "face_elder_beard", "face_arcane_mask", "face_bionic_eye", "face_tribal_paint",
    "face_rose_retro", "face_rainbow_ski", "face_plague_beak", "face_samurai_menpo",
    "face_toxic_respirator", "face_cosmic_visor",

    "back_none", "back_angel_wings", "back_demon_wings", "back_jetpack", "back_cape", "back_seraph_wings",
    "back_archangel_bronze", "back_bat_abyss", "back_phoenix_fire", "back_dragon_wyvern",
    "back_emerald_fairy", "back_plasma_wings", "back_clockwork_wings", "back_emperor_mantle",
    "back_twin_katanas", "back_paladin_aegis", "back_samurai_banner", "back_jolly_roger",
    "back_raijin_drums", "back_void_grimoire", "back_hunter_quiver", "back_astro_pack",
    "back_alchemist_vat", "back_crystal_wings", "back_giant_shuriken", "back_solar_halo",
    "back_treasure_chest", "back_bone_wings", "back_prism_wings", "back_nebula_wings",
};
// clang-format on
extern const std::array<AvatarItem, std::size(AVATAR_ITEM_IDS)> SHOP_CATALOG;
using AvatarItemId = Id<AVATAR_ITEM_IDS, SHOP_CATALOG>;

struct AvatarLoadout {  // what a pilot wears; at first, what everyone owns
  Gender gender = Gender::MALE;
  AvatarItemId head = "head_default", body = "body_default", face = "face_none", back = "back_none";

  std::array<AvatarItemId, 4> items() const { return {head, body, face, back}; }
  void wear(AvatarItemId);  // in its slot
  bool operator==(const AvatarLoadout&) const = default;
};

namespace Cosmetics {

std::optional<AvatarItemId> find_item(const std::string& text);  // old names too
std::span<const AvatarItemId> get_items_by_slot(AvatarSlot);     // the free one first
std::vector<AvatarItemId> read_worn(const Record& outfit);       // only what is known, and in its own slot

// The only way in for an outfit, be it a save's or a peer's: what is unknown becomes the slot's free item. A
// save is written with the record that it was read from, so what a newer version of the game knows stays
// there until the player puts on something else.
AvatarLoadout read_loadout(const Record&);
Record write_loadout(const AvatarLoadout&, const Record& read_from = {});

LoadoutStats calculate_loadout_stats(const AvatarLoadout&);
bool has_legendary_item(const AvatarLoadout&);
bool has_full_avatar_set_bonus(const AvatarLoadout&);  // nothing free in it
int with_set_bonus(int gold, const AvatarLoadout&);    // the gold that is earned in this outfit

// The same for the same seat and level. Seats count from 1; level 0 is an unknown one.
AvatarLoadout get_bot_loadout_for_slot(int seat_number, int level = 0);

// As VehicleDefinitions does it, but it also knows the names that only the mobiles' pictures once had.
MobileId resolve_vehicle_id(const std::string& text);

}  // namespace Cosmetics
