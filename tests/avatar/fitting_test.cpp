/*
 * Checks how pieces of an outfit are brought onto the pilot's canvas of 440 by 440, and how the
 * pilot is cut to sit behind the cockpit's rim. The fitter reads art through a picture cache from
 * files painted by each test, so a single coloured box shows where the art ends up. Because the
 * cache remembers, it has to be cleared whenever art is repainted under a name already used.
 */
#include <gtest/gtest.h>

#include "avatar/item_fitter.h"
#include "avatar/layers.h"
#include "painted_art.h"

namespace {

struct ItemFitterTest : testing::Test {
  PaintedArt art;
  PictureCache pictures{art};
  ItemFitter fitter{pictures};
};

TEST_F(ItemFitterTest, moves_only_art_of_a_foreign_size) {
  struct Case {
    AvatarItemId item;
    Gender gender;
    Vec size;
    Rect painted, fitted;
  };
  using enum Gender;
  // Art of 300 or 400 is placed on the canvas and not stretched to it: the default head keeps its
  // box. The small crown grows from 100 to 116 about its middle, as 180 + 50 and 172 + 58 are both
  // 230. The kitsune mask is adjusted even at 440.
  for (const auto& [item, gender, size, painted, fitted] : std::initializer_list<Case>{
           {"back_jetpack", MALE, 440, {0, 0, 20, 20}, {0, 0, 20, 20}},
           {"back_jetpack", MALE, 300, {140, 140, 20, 20}, {164, 188, 20, 20}},
           {"face_sunglasses", MALE, 300, {250, 180, 20, 20}, {250, 180, 20, 20}},
           {"face_sunglasses", FEMALE, 300, {250, 180, 20, 20}, {248, 182, 20, 20}},
           {"head_crown", MALE, 400, {100, 10, 200, 290}, {100, 10, 200, 230}},    // cut off at the chin
           {"head_crown", MALE, 400, {180, 132, 100, 100}, {172, 122, 116, 116}},  // too small
           {"head_default", MALE, 400, {180, 132, 100, 100}, {180, 132, 100, 100}},
           {"body_noir_coat", MALE, 400, {100, 240, 50, 50}, {100, 216, 50, 50}},
           {"face_kitsune_mask", MALE, 440, {130, 92, 200, 200}, {133, 89, 202, 202}}}) {
    art.add(std::string("avatars/items/") + item->id, painted, RED, size);
    // The jetpack, sunglasses and crown come up more than once, and without this the earlier
    // picture would be served again.
    pictures.clear();
    const SharedImage image = fitter.get_fitted_item(item, gender);
    const Rect seen = image->visible();
    EXPECT_EQ(Vec(image->width(), image->height()), Vec(440)) << item->id;
    EXPECT_TRUE(seen == fitted) << item->id << " " << seen.x << " " << seen.y << " " << seen.w << " "
                                << seen.h;
  }
}

TEST_F(ItemFitterTest, enlarges_art_of_half_the_size) {
  // At 220 everything doubles: the box from 50, 60 with sides of 20 becomes one from 100, 120 with
  // sides of 40, and 120, 140 is its middle.
  art.add("avatars/items/face_sunglasses", {50, 60, 20, 20}, RED, 220);
  const SharedImage image = fitter.get_fitted_item("face_sunglasses", Gender::MALE);
  EXPECT_EQ(image->width(), 440);
  EXPECT_EQ(image->pixel(120, 140), RED);
}

TEST_F(ItemFitterTest, prefers_art_for_the_pilots_gender) {
  // Painted at full size, so the corner stays where it is and its colour tells which file was
  // used.
  art.add("avatars/items/head_crown", {0, 0, 9, 9}, RED);
  art.add("avatars/items_female/head_crown", {0, 0, 9, 9}, BLUE);
  EXPECT_EQ(fitter.get_fitted_item("head_crown", Gender::MALE)->pixel(0, 0), RED);
  EXPECT_EQ(fitter.get_fitted_item("head_crown", Gender::FEMALE)->pixel(0, 0), BLUE);
}

TEST_F(ItemFitterTest, takes_the_brim_off_only_for_masks_that_need_it) {
  art.add("avatars/items/head_default", {0, 0, 9, 9}, RED);
  EXPECT_FALSE(
      fitter.get_fitted_head("head_default", "face_ninja_mask", Gender::MALE).brimless);  // no such art
  art.add("avatars/pilot_head_no_brim_male", {0, 0, 9, 9}, BLUE);
  // Otherwise a picture made before the brimless art existed could be served.
  pictures.clear();
  EXPECT_EQ(fitter.get_fitted_head("head_default", "face_ninja_mask", Gender::MALE).image->pixel(0, 0), BLUE);
  EXPECT_EQ(fitter.get_fitted_head("head_default", "face_sunglasses", Gender::MALE).image->pixel(0, 0), RED);
}

TEST(CockpitTuck, follows_the_rim) {
  const auto tucked = [](int cutoff) {
    // Red all over, so whatever has changed was changed by the tuck.
    Image image = box_on(440, {0, 0, 440, 440}, RED);
    apply_cockpit_tuck_to_image(image, cutoff, 7);
    return image;
  };
  const Image seated = tucked(194);
  // At x 230 the pilot is gone by 388, twice the cutoff, half gone 7 above that, and whole at 373.
  EXPECT_EQ(seated.pixel(230, 388), CLEAR);
  EXPECT_NEAR(seated.pixel(230, 381).a, 0.5, 0.01);  // half way through the soft edge
  EXPECT_EQ(seated.pixel(230, 373), RED);
  EXPECT_EQ(seated.pixel(20, 376).a, 0);     // 13 higher at the side
  EXPECT_EQ(seated.pixel(296, 348), CLEAR);  // the feet
  EXPECT_EQ(seated.pixel(295, 348), RED);
  // Low cutoffs are held at a lower bound, so 100 cuts just as 120 does.
  EXPECT_TRUE(std::ranges::equal(tucked(100).bytes(), tucked(120).bytes()));
}

}  // namespace
