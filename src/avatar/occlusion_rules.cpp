/*
 * Answers what hides what between head, face and body from item traits and a few ids, and keeps no
 * state. The head's mode is settled first. Whether a face item is hidden and whether an expression
 * can show both follow from that mode and a trait of the face.
 */
#include "avatar/occlusion_rules.h"

#include "avatar/item_traits.h"

namespace OcclusionRules {

FaceOcclusionMode get_head_face_occlusion_mode(AvatarItemId head) {
  // The first match wins, so a closed helmet with a glass dome still hides the face, and a head
  // with none of the three traits counts as open.
  if (has(head, CLOSED_HELMET)) return FaceOcclusionMode::OCLUIDO_TOTAL;
  if (has(head, EYE_SLIT)) return FaceOcclusionMode::SEMI_FECHADO_FENDA;
  return has(head, GLASS_DOME) ? FaceOcclusionMode::CUPULA_VIDRO : FaceOcclusionMode::SOB_ABA_COROA;
}

bool is_face_visually_occluded_by_head(AvatarItemId head, AvatarItemId face) {
  if (face == "face_none") return false;
  const FaceOcclusionMode mode = get_head_face_occlusion_mode(head);
  return mode == FaceOcclusionMode::OCLUIDO_TOTAL ||
         (mode == FaceOcclusionMode::SEMI_FECHADO_FENDA && covers_lower_jaw(face));
}

bool can_display_facial_expression(AvatarItemId head, AvatarItemId face) {
  return get_head_face_occlusion_mode(head) == FaceOcclusionMode::SOB_ABA_COROA && !has(face, HIDES_EYES);
}

bool is_beard(AvatarItemId face) {
  return has(face, BEARD);
}
bool covers_lower_jaw(AvatarItemId face) {
  return has(face, COVERS_JAW);
}
bool has_rigid_high_collar(AvatarItemId body) {
  return has(body, STIFF_COLLAR);
}
bool has_cheek_guards(AvatarItemId head) {
  return has(head, CHEEK_GUARDS);
}
bool wants_clean_tophat(AvatarItemId head, AvatarItemId face) {
  return head == "head_steam_tophat" && face != "face_none" && face != "face_tribal_paint" && !is_beard(face);
}

}  // namespace OcclusionRules
