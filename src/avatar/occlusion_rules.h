#pragma once

#include "avatar/outfits.h"

enum class FaceOcclusionMode : uint8_t {
  OCLUIDO_TOTAL,       // a closed helmet hides the face item
  SEMI_FECHADO_FENDA,  // only what lies behind the slit shows
  CUPULA_VIDRO,        // the item lies under glass
  SOB_ABA_COROA,       // before the face, under the brim
};

// What hides what between head, face and body. No pictures are needed to tell.
namespace OcclusionRules {

FaceOcclusionMode get_head_face_occlusion_mode(AvatarItemId head);
// Then the face item isn't seen, but its bonuses count all the same.
bool is_face_visually_occluded_by_head(AvatarItemId head, AvatarItemId face);
bool can_display_facial_expression(AvatarItemId head, AvatarItemId face);

bool is_beard(AvatarItemId face);
bool covers_lower_jaw(AvatarItemId face);
bool has_rigid_high_collar(AvatarItemId body);
bool has_cheek_guards(AvatarItemId head);
bool wants_clean_tophat(AvatarItemId head, AvatarItemId face);  // without the goggles on its crown

}  // namespace OcclusionRules
