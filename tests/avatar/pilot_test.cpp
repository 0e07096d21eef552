/*
 * Paints flat rectangles as art held in memory, has a pilot composed from them, and reads single
 * pixels to see which layer ends up on top. The points are picked where the layers in question
 * overlap, or just beyond an edge. A test that adds or changes art after a first composition calls
 * pictures.clear() before it looks again, because the cache may still hold the earlier answer.
 */
#include <gtest/gtest.h>

#include "avatar/pilot_composer.h"
#include "painted_art.h"

namespace {

using enum PilotExpressionState;
constexpr Colour SKIN = {0xff9f40}, BROWN = 0x604020;

// The members are built in the order they are declared, and the later ones are handed those above
// them, so this order must stay.
struct PilotTest : testing::Test {
  PaintedArt art;
  PictureCache pictures{art};
  ItemFitter items{pictures};
  FacePainter faces{pictures};
  PilotComposer pilots{pictures, items, faces};

  void paint(const char* item, Rect box, Colour colour) {
    art.add(std::string("avatars/items/") + item, box, colour);
  }
  Colour seen(const AvatarLoadout& worn, int x, int y, PilotExpressionState state = IDLE) {
    return pilots.compose_pilot_image(worn, state)->pixel(x, y);
  }
};

TEST_F(PilotTest, head_lies_around_the_body_and_the_back_item_around_both) {
  paint("head_default", {100, 100, 240, 240}, RED);
  paint("body_default", {100, 150, 240, 240}, GREEN);
  paint("back_jetpack", {0, 0, 440, 440}, BLUE);
  const AvatarLoadout worn = {.back = "back_jetpack"};
  EXPECT_EQ(seen(worn, 50, 50), BLUE);
  // Head and body both cover this point and the next two, so the colours show where the head is
  // cut: its columns 100 to 167 go behind the body from row 188 down, and column 168 stays in
  // front.
  EXPECT_EQ(seen(worn, 120, 187), RED);
  EXPECT_EQ(seen(worn, 120, 188), GREEN);  // long hair lies behind the shoulders
  EXPECT_EQ(seen(worn, 168, 188), RED);    // the chin before them

  art.add("avatars/items_back_front/back_jetpack", {110, 160, 200, 60}, YELLOW);
  pictures.clear();
  EXPECT_EQ(seen(worn, 120, 190), YELLOW);
  EXPECT_EQ(seen(worn, 120, 187), RED);
  const SharedImage apart = pilots.compose_pilot_without_back(worn, IDLE);
  EXPECT_EQ(apart->pixel(50, 50), CLEAR);
  EXPECT_EQ(apart->pixel(120, 190), YELLOW);  // straps stay
}

TEST_F(PilotTest, tells_what_each_layer_holds) {
  paint("head_default", {100, 100, 240, 240}, RED);
  paint("body_default", {100, 150, 240, 240}, GREEN);
  const PilotLayerBreakdown breakdown = pilots.get_composed_pilot_layer_breakdown({});
  // Compared by index, so a changed order fails too. The hidden strip of the head starts at row
  // 188 and is 152 high, which ends at 340 like the head itself.
  const std::pair<std::string, Rect> expected[] = {
      {"flag_back", {}},
      {"head_back", {100, 188, 68, 152}},
      {"body_back", {100, 150, 76, 140}},
      {"body_main", {100, 150, 240, 240}},
      {"flag_front", {}},
      {"head_main", {100, 100, 240, 240}},
      {"face_glass", {}}};
  for (size_t i = 0; i < std::size(expected); ++i) {
    EXPECT_EQ(breakdown.layers[i].name, expected[i].first);
    EXPECT_TRUE(breakdown.layers[i].used_rect == expected[i].second) << expected[i].first;
  }
}

TEST_F(PilotTest, is_composed_of_whatever_art_there_is) {
  AvatarLoadout worn = {.head = "head_astro_dome", .face = "face_optrix", .back = "back_cape"};
  EXPECT_TRUE(pilots.compose_pilot_image(worn, HURT)->visible().empty());
  // These bytes are no PNG, and the face below comes on a canvas of 2000 by 1. Neither may keep
  // the body from being drawn.
  art.files["src/assets/avatars/items/head_astro_dome.png"] = "damaged";
  paint("body_default", {0, 0, 9, 9}, GREEN);
  art.add("avatars/items/face_optrix", {0, 0, 2000, 1}, RED, {2000, 1});
  pictures.clear();
  EXPECT_EQ(seen(worn, 8, 8), GREEN);
}

TEST_F(PilotTest, changes_expression_only_where_the_face_shows) {
  paint("head_default", {100, 20, 240, 240}, SKIN);
  // This picture covers the whole canvas, yet it may change the head at rows 180 and 210 and not
  // at 222. The fx picture has no such limit: it shows at (8, 8), far outside the head.
  art.add("avatars/expressions/expr_hurt_male", {0, 0, 440, 440}, BLUE);
  art.add("avatars/expressions/expr_hurt_fx", {0, 0, 9, 9}, YELLOW);
  EXPECT_EQ(seen({}, 250, 180), SKIN);
  EXPECT_EQ(seen({}, 250, 180, HURT), BLUE);
  EXPECT_EQ(seen({}, 250, 210, HURT), BLUE);
  EXPECT_EQ(seen({}, 250, 222, HURT), SKIN);
  EXPECT_EQ(seen({}, 8, 8, HURT), YELLOW);
  const AvatarLoadout masked = {.face = "face_ninja_mask"}, shaded = {.face = "face_sunglasses"};
  EXPECT_EQ(seen(masked, 250, 180, HURT), BLUE);
  EXPECT_EQ(seen(masked, 250, 210, HURT), SKIN);  // the mask covers the mouth
  EXPECT_EQ(pilots.compose_pilot_image(shaded, HURT), pilots.compose_pilot_image(shaded, IDLE));
}

// The brim is asked for under its own name, in whichever order the two masks come.
TEST_F(PilotTest, wears_glasses_under_the_brim_and_masks_without_one) {
  paint("head_default", {100, 20, 240, 140}, BROWN);
  // The head with a brim reaches down to row 159, this one to row 119. At (240, 150) the brim
  // therefore hides the glasses, while a mask, which goes with this head, is in full view.
  art.add("avatars/pilot_head_no_brim_male", {100, 20, 240, 100}, BROWN);
  for (const char* face : {"face_ninja_mask", "face_sunglasses"}) paint(face, {230, 130, 60, 80}, BLUE);
  const AvatarLoadout masked = {.face = "face_ninja_mask"}, shaded = {.face = "face_sunglasses"};
  // Both orders start from an empty cache, so a head fetched for one face item and wrongly reused
  // for the other shows up.
  for (const bool mask_first : {true, false}) {
    pictures.clear();
    if (mask_first) pilots.compose_pilot_image(masked, IDLE);
    EXPECT_EQ(seen(shaded, 240, 150), BROWN);
    EXPECT_EQ(seen(masked, 240, 150), BLUE);
  }
  EXPECT_LT(seen(shaded, 240, 162).b, 0.7);  // in the brim's shade
  EXPECT_EQ(seen(shaded, 240, 170), BLUE);
}

TEST_F(PilotTest, shows_only_what_a_helmet_leaves_open) {
  for (const char* head : {"head_halo", "head_silver_knight"}) paint(head, {100, 20, 240, 240}, SKIN);
  for (const char* face : {"face_gold_monocle", "face_ninja_mask"}) paint(face, {150, 100, 200, 200}, BLUE);
  EXPECT_EQ(seen({.head = "head_halo", .face = "face_gold_monocle"}, 260, 180), BLUE);
  EXPECT_EQ(seen({.head = "head_halo", .face = "face_gold_monocle"}, 260, 160), SKIN);
  EXPECT_EQ(seen({.head = "head_halo", .face = "face_ninja_mask"}, 260, 180), SKIN);

  const Colour accent = AvatarItemId("face_gold_monocle")->accent;
  const Colour eyes = seen({.head = "head_silver_knight", .face = "face_gold_monocle"}, 260, 160);
  EXPECT_NEAR(eyes.g, std::min(1.0, 0.4 * SKIN.g + 0.65 * accent.g), 0.01);
  EXPECT_EQ(seen({.head = "head_silver_knight", .face = "face_gold_monocle"}, 260, 190), SKIN);
}

TEST_F(PilotTest, shows_the_face_only_through_the_domes_window) {
  paint("face_sunglasses", {200, 150, 100, 50}, BLUE);
  const AvatarLoadout worn = {.head = "head_astro_dome", .face = "face_sunglasses"};
  EXPECT_EQ(seen(worn, 200, 150), BLUE);  // uncut while the dome's art is missing
  art.add("avatars/dome_glass_fg/head_astro_dome_aperture", {0, 0, 300, 440}, WHITE);
  art.add("avatars/dome_glass_fg/head_astro_dome_glass", {220, 130, 9, 9}, YELLOW);
  pictures.clear();
  const Rect content = pilots.compose_pilot_image(worn, IDLE)->visible();
  // The glasses, painted from column 200 on, begin at 217 once the dome's art is there. They end
  // at 217 + 83 = 300, the aperture's right edge. The glass lies inside this area and does not
  // widen it.
  EXPECT_TRUE(content == Rect(217, 128, 83, 48)) << content.x << " " << content.y << " " << content.w;
  EXPECT_EQ(seen(worn, 225, 135), YELLOW);
}

TEST_F(PilotTest, tucks_a_beard_behind_a_stiff_collar) {
  paint("face_elder_beard", {220, 200, 60, 100}, WHITE);
  const AvatarLoadout soft = {.face = "face_elder_beard"};
  AvatarLoadout stiff = soft;
  stiff.wear("body_gold_armor");
  EXPECT_EQ(seen(soft, 250, 270).a, 1);
  // The armor has no art here, so the alpha is the beard's alone: it fades out towards the collar
  // instead of ending in a hard edge.
  EXPECT_NEAR(seen(stiff, 250, 260).a, 0.5, 0.25);
  EXPECT_EQ(seen(stiff, 250, 272).a, 0);
  EXPECT_NEAR(seen(soft, 219, 250).a, 0.36, 0.01);  // its shadow
}

TEST_F(PilotTest, takes_the_goggles_off_the_hat_when_glasses_are_worn) {
  paint("head_steam_tophat", {230, 90, 60, 40}, 0x40ffff);
  EXPECT_EQ(seen({.head = "head_steam_tophat"}, 250, 100), Colour(0x40ffff));
  EXPECT_EQ(seen({.head = "head_steam_tophat", .face = "face_elder_beard"}, 250, 100), Colour(0x40ffff));
  EXPECT_LT(seen({.head = "head_steam_tophat", .face = "face_gold_monocle"}, 250, 100).b, 0.2);
}

TEST_F(PilotTest, has_long_hair_and_a_bow_under_a_hat_without_art_for_women) {
  paint("head_viking", {150, 20, 190, 240}, SKIN);
  const AvatarLoadout worn = {.gender = Gender::FEMALE, .head = "head_viking"};
  // This point lies within the hat's picture, so the bow must be drawn over it. The hair is looked
  // for at column 140, left of the hat, which starts at 150.
  EXPECT_EQ(seen(worn, 168, 156), Colour(0xffdb3d));  // the bow's knot
  EXPECT_GT(seen(worn, 140, 190).a, 0.5);             // hair
  EXPECT_EQ(seen({.head = "head_viking"}, 140, 190), CLEAR);
  art.add("avatars/items_female/head_viking", {0, 0, 440, 440}, SKIN);
  pictures.clear();
  EXPECT_EQ(seen(worn, 168, 156), SKIN);  // the hat has art for women now
}

}  // namespace
