/*
 * Pins down the rules that look only at an item's id: which faces a head hides, when an expression
 * may show, how an item moves and shines, and which parts of the pilot it covers. No pictures are
 * needed. The tables pair ids with answers, so a new rule can be tried by adding a row.
 */
#include <gtest/gtest.h>

#include "avatar/item_fitter.h"
#include "avatar/item_motion.h"
#include "avatar/occlusion_rules.h"

namespace {

TEST(OcclusionRules, tell_what_a_head_leaves_of_a_face) {
  struct Case {
    AvatarItemId head, face;
    bool hidden, has_expressions;
  };
  // The two answers don't follow from each other. The astro dome hides no ninja mask yet leaves no
  // expression, while the default head with the same mask allows one. An empty face is never
  // hidden, as there is nothing to hide.
  for (const auto& [head, face, hidden, has_expressions] : std::initializer_list<Case>{
           {"head_cyber_visor", "face_sunglasses", true, false},
           {"head_cyber_visor", "face_none", false, false},
           {"head_halo", "face_ninja_mask", true, false},
           {"head_halo", "face_gold_monocle", false, false},
           {"head_astro_dome", "face_ninja_mask", false, false},
           {"head_default", "face_ninja_mask", false, true},
           {"head_default", "face_sunglasses", false, false},
           {"head_crown", "face_none", false, true}}) {
    EXPECT_EQ(OcclusionRules::is_face_visually_occluded_by_head(head, face), hidden) << head->id << face->id;
    EXPECT_EQ(OcclusionRules::can_display_facial_expression(head, face), has_expressions)
        << head->id << face->id;
  }
}

TEST(ItemMotion, follows_the_kind_of_item) {
  const std::pair<AvatarItemId, MotionMode> cases[] = {
      {"back_angel_wings", MotionMode::WING_FLAP},
      {"back_samurai_banner", MotionMode::CLOTH_WAVE},  // not just any back item
      {"body_noir_coat", MotionMode::CLOTH_WAVE},
      {"back_jetpack", MotionMode::HOVER_PULSE},
      {"head_spartan_crest", MotionMode::PLUME_WAVE},
      {"back_none", MotionMode::NONE},
      {"face_eyepatch", MotionMode::NONE}};
  for (const auto& [item, mode] : cases) EXPECT_EQ(ItemMotion::get_item_motion_spec(item).motion_mode, mode);
}

TEST(ItemMotion, lets_legendary_things_shine_even_when_they_rest) {
  EXPECT_FALSE(ItemMotion::create_item_physics_material("face_eyepatch", false));
  const auto shining = ItemMotion::create_item_physics_material("face_eyepatch", true);
  // Stops here if there is no material, since the next line reads through it.
  ASSERT_TRUE(shining);
  EXPECT_EQ(shining->sheen_intensity, 0.85);
  // An empty slot has nothing to shine, even when it is asked to.
  EXPECT_EQ(ItemMotion::create_standalone_showcase_material("face_none", true).sheen_intensity, 0);
  // On show by itself, even an item that rests when worn hovers.
  EXPECT_EQ(
      ItemMotion::create_standalone_showcase_material("face_eyepatch", true).motion.motion_mode,
      MotionMode::HOVER_PULSE);
}

TEST(WearInfo, knows_what_an_item_covers) {
  const ItemWearInfo mask = ItemFitter::get_avatar_wear_info("face_oni_fangs");
  EXPECT_TRUE(mask.hide_base_brim && !mask.has_back_sublayer);
  EXPECT_TRUE(ItemFitter::get_avatar_wear_info("back_jetpack").has_back_sublayer);
  // Being a back item isn't enough: the empty one has no layer behind the pilot.
  EXPECT_FALSE(ItemFitter::get_avatar_wear_info("back_none").has_back_sublayer);
  EXPECT_TRUE(ItemFitter::get_avatar_wear_info("head_halo").hide_base_hair);
}

}  // namespace
