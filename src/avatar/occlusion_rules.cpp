#include "avatar/occlusion_rules.h"

namespace OcclusionRules {

namespace {

constexpr AvatarItemId CLOSED_HELMET_HEAD_IDS[] = {
    "head_silver_knight", "head_cyber_visor", "head_mecha_neon", "head_drovak_crest"};
constexpr AvatarItemId SEMI_CLOSED_SLIT_HEAD_IDS[] = {
    "head_halo", "head_shinobi_band", "head_crimson_dragon"};
constexpr AvatarItemId CHEEK_GUARD_HEAD_IDS[] = {
    "head_valkyrie_gold",
    "head_spartan_crest",
    "head_phoenix_crest",
    "head_shogun_kabuto",
    "head_nordic_horned",
    "head_pharaoh_nemes"};
constexpr AvatarItemId BEARD_FACE_IDS[] = {"face_elder_beard", "face_pharaoh_beard"};
constexpr AvatarItemId LOWER_JAW_FACE_IDS[] = {
    "face_kitsune_mask",
    "face_ninja_mask",
    "face_oni_fangs",
    "face_samurai_menpo",
    "face_plague_beak",
    "face_toxic_respirator",
    "face_elder_beard",
    "face_pharaoh_beard"};
constexpr AvatarItemId OPAQUE_EYE_MASK_FACE_IDS[] = {
    "face_kitsune_mask",
    "face_knight_visor",
    "face_night_vision",
    "face_arcane_mask",
    "face_plague_beak",
    "face_royal_masquerade",
    "face_dragon_visor",
    "face_crimson_laser",
    "face_rainbow_ski",
    "face_cosmic_visor",
    "face_sunglasses",
    "face_dark_aviator",
    "face_pixel_shades",
    "face_selvane_star",
    "face_brass_goggles",
    "face_bionic_eye",
    "face_toxic_respirator",
    "face_eyepatch",
    "face_skull_patch"};
constexpr AvatarItemId RIGID_HIGH_COLLAR_BODY_IDS[] = {
    "body_galaxy_armor",
    "body_void_armor",
    "body_crimson_mecha",
    "body_cyber_suit",
    "body_neon_exo",
    "body_astronaut_suit",
    "body_paladin_plate",
    "body_gold_armor",
    "body_glacier_plate",
    "body_phoenix_armor",
    "body_dragon_scales"};

}  // namespace

FaceOcclusionMode get_head_face_occlusion_mode(AvatarItemId head) {
  if (is_among(CLOSED_HELMET_HEAD_IDS, head)) return FaceOcclusionMode::OCLUIDO_TOTAL;
  if (is_among(SEMI_CLOSED_SLIT_HEAD_IDS, head)) return FaceOcclusionMode::SEMI_FECHADO_FENDA;
  return head == "head_astro_dome" ? FaceOcclusionMode::CUPULA_VIDRO : FaceOcclusionMode::SOB_ABA_COROA;
}

bool is_face_visually_occluded_by_head(AvatarItemId head, AvatarItemId face) {
  if (face == "face_none") return false;
  const FaceOcclusionMode mode = get_head_face_occlusion_mode(head);
  return mode == FaceOcclusionMode::OCLUIDO_TOTAL ||
         (mode == FaceOcclusionMode::SEMI_FECHADO_FENDA && covers_lower_jaw(face));
}

bool can_display_facial_expression(AvatarItemId head, AvatarItemId face) {
  return get_head_face_occlusion_mode(head) == FaceOcclusionMode::SOB_ABA_COROA &&
         !is_among(OPAQUE_EYE_MASK_FACE_IDS, face);
}

bool is_beard(AvatarItemId face) {
  return is_among(BEARD_FACE_IDS, face);
}
bool covers_lower_jaw(AvatarItemId face) {
  return is_among(LOWER_JAW_FACE_IDS, face);
}
bool has_rigid_high_collar(AvatarItemId body) {
  return is_among(RIGID_HIGH_COLLAR_BODY_IDS, body);
}
bool has_cheek_guards(AvatarItemId head) {
  return is_among(CHEEK_GUARD_HEAD_IDS, head);
}
bool wants_clean_tophat(AvatarItemId head, AvatarItemId face) {
  return head == "head_steam_tophat" && face != "face_none" && face != "face_tribal_paint" && !is_beard(face);
}

}  // namespace OcclusionRules
