/*
 * Answers whether an item has a given trait, from a table written by hand and turned into an array
 * at compile time. The rows name only items with at least one trait, in an order that doesn't
 * matter, and the array has a place for every item index, so a query is one lookup and one bit
 * test. Item fitting asks it about hair, brims and back layers, item motion about wings, cloth and
 * plumes.
 */
#include "avatar/item_traits.h"

namespace {

// One item with all its traits. An item needs a single row, since a second one would replace the
// first and not add to it.
struct Row {
  AvatarItemId item;
  // Flags joined with |, hence an int. They are independent of each other: face_sunglasses hides
  // the eyes but leaves the cap its brim, while face_optrix takes the brim and leaves the eyes.
  int traits;
};

// clang-format off
constexpr Row ROWS[] = {
  {"head_default",          BACK_LAYER},
  {"head_viking",           BACK_LAYER},
  {"head_pirate_hat",       BACK_LAYER | PLUME},
  {"head_cyber_visor",      CLOSED_HELMET | HIDES_HAIR},
  {"head_halo",             EYE_SLIT | HIDES_HAIR | BACK_LAYER},
  {"head_silver_knight",    CLOSED_HELMET | HIDES_HAIR | BACK_LAYER | PLUME},
  {"head_crimson_dragon",   EYE_SLIT | HIDES_HAIR | BACK_LAYER},
  {"head_shogun_kabuto",    CHEEK_GUARDS | HIDES_HAIR | BACK_LAYER},
  {"head_star_wizard",      BACK_LAYER},
  {"head_mecha_neon",       CLOSED_HELMET | HIDES_HAIR},
  {"head_valkyrie_gold",    CHEEK_GUARDS | BACK_LAYER | PLUME},
  {"head_corsair_tricorne", BACK_LAYER | PLUME},
  {"head_tribal_feathers",  BACK_LAYER | PLUME},
  {"head_nordic_horned",    CHEEK_GUARDS | HIDES_HAIR},
  {"head_astro_dome",       GLASS_DOME | HIDES_HAIR},
  {"head_shinobi_band",     EYE_SLIT | HIDES_HAIR | BACK_LAYER | PLUME},
  {"head_seraph_halo",      BACK_LAYER | PLUME},
  {"head_pharaoh_nemes",    CHEEK_GUARDS | HIDES_HAIR | BACK_LAYER},
  {"head_spartan_crest",    CHEEK_GUARDS | HIDES_HAIR | BACK_LAYER | PLUME},
  {"head_lunar_ears",       PLUME},
  {"head_super_golden",     BACK_LAYER | PLUME},
  {"head_frost_tiara",      PLUME},
  {"head_phoenix_crest",    CHEEK_GUARDS | BACK_LAYER | PLUME},
  {"head_drovak_crest",     CLOSED_HELMET | HIDES_HAIR},
  {"head_cosmic_crown",     BACK_LAYER | PLUME},

  {"body_gold_armor",       STIFF_COLLAR},
  {"body_shadow_cloak",     BACK_LAYER | CLOTH},
  {"body_cyber_suit",       STIFF_COLLAR},
  {"body_admiral_coat",     BACK_LAYER | CLOTH},
  {"body_noir_coat",        BACK_LAYER | CLOTH},
  {"body_paladin_plate",    STIFF_COLLAR},
  {"body_dragon_scales",    STIFF_COLLAR},
  {"body_archmage_robe",    BACK_LAYER | CLOTH},
  {"body_neon_exo",         STIFF_COLLAR},
  {"body_buccaneer_coat",   BACK_LAYER},
  {"body_shaman_furs",      BACK_LAYER},
  {"body_viking_furs",      BACK_LAYER},
  {"body_astronaut_suit",   STIFF_COLLAR},
  {"body_steampunk_trench", BACK_LAYER},
  {"body_shinobi_garb",     BACK_LAYER},
  {"body_celestial_tunic",  BACK_LAYER | CLOTH},
  {"body_void_armor",       STIFF_COLLAR | BACK_LAYER},
  {"body_glacier_plate",    STIFF_COLLAR},
  {"body_phoenix_armor",    STIFF_COLLAR},
  {"body_crimson_mecha",    STIFF_COLLAR},
  {"body_galaxy_armor",     STIFF_COLLAR},

  {"face_sunglasses",       HIDES_EYES},
  {"face_optrix",           HIDES_BRIM},
  {"face_eyepatch",         HIDES_EYES},
  {"face_ninja_mask",       COVERS_JAW | HIDES_BRIM},
  {"face_dragon_visor",     HIDES_EYES | HIDES_BRIM},
  {"face_crimson_laser",    HIDES_EYES | HIDES_BRIM},
  {"face_dark_aviator",     HIDES_EYES},
  {"face_brass_goggles",    HIDES_EYES | HIDES_BRIM},
  {"face_skull_patch",      HIDES_EYES},
  {"face_oni_fangs",        COVERS_JAW | HIDES_BRIM},
  {"face_kitsune_mask",     HIDES_EYES | COVERS_JAW | HIDES_BRIM},
  {"face_royal_masquerade", HIDES_EYES | HIDES_BRIM},
  {"face_pixel_shades",     HIDES_EYES},
  {"face_night_vision",     HIDES_EYES | HIDES_BRIM},
  {"face_selvane_star",     HIDES_EYES},
  {"face_knight_visor",     HIDES_EYES | HIDES_BRIM},
  {"face_pharaoh_beard",    COVERS_JAW | BEARD},
  {"face_elder_beard",      COVERS_JAW | BEARD},
  {"face_arcane_mask",      HIDES_EYES | HIDES_BRIM},
  {"face_bionic_eye",       HIDES_EYES | HIDES_BRIM},
  {"face_rainbow_ski",      HIDES_EYES | HIDES_BRIM},
  {"face_plague_beak",      HIDES_EYES | COVERS_JAW | HIDES_BRIM},
  {"face_samurai_menpo",    COVERS_JAW | HIDES_BRIM},
  {"face_toxic_respirator", HIDES_EYES | COVERS_JAW | HIDES_BRIM},
  {"face_cosmic_visor",     HIDES_EYES | HIDES_BRIM},

  {"back_angel_wings",      WINGS},
  {"back_demon_wings",      WINGS},
  {"back_cape",             WINGS},
  {"back_seraph_wings",     WINGS},
  {"back_archangel_bronze", WINGS},
  {"back_bat_abyss",        WINGS},
  {"back_phoenix_fire",     WINGS},
  {"back_dragon_wyvern",    WINGS},
  {"back_emerald_fairy",    WINGS},
  {"back_plasma_wings",     WINGS},
  {"back_clockwork_wings",  WINGS},
  {"back_emperor_mantle",   CLOTH},
  {"back_samurai_banner",   CLOTH},
  {"back_jolly_roger",      CLOTH},
  {"back_crystal_wings",    WINGS},
  {"back_bone_wings",       WINGS},
  {"back_prism_wings",      WINGS},
  {"back_nebula_wings",     WINGS},
};
// clang-format on

constexpr auto TRAITS = [] {
  // Starts with zeros, so an item without a row has no traits, and a new item that needs some must
  // get its row above. COUNT has to lie above every index, or the table won't compile.
  std::array<int, AvatarItemId::COUNT> traits = {};
  for (const Row& row : ROWS) traits[size_t(row.item.index())] = row.traits;
  return traits;
}();

}  // namespace

// Tells only what the table says, so callers add what follows from the slot: back_jolly_roger has
// just CLOTH here, yet ItemFitter gives it a back sublayer because it is a back item.
bool has(AvatarItemId item, ItemTrait trait) {
  // Any common bit turns into true. For a head with BACK_LAYER | PLUME, asking for PLUME leaves
  // that one bit, and asking for HIDES_HAIR leaves 0.
  return TRAITS[size_t(item.index())] & trait;
}
