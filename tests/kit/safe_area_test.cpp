/*
 * Checks the sums behind the safe margins with plain numbers and no Stage. What the system covers
 * and a least margin go in; margins, a free rectangle, a dialog's position or a container's Place
 * come out.
 */
#include "kit/safe_area.h"

#include <gtest/gtest.h>

using namespace SafeAreaHelper;

constexpr Vec GLASS = {1280, 720};

static void expect_margins(Edges covered, double min_margin, Edges expected) {
  const SafeMargins margins = get_safe_margins(GLASS, covered, min_margin);
  EXPECT_NEAR(margins.left, expected.left, 0.01);
  EXPECT_NEAR(margins.top, expected.top, 0.01);
  EXPECT_NEAR(margins.right, expected.right, 0.01);
  EXPECT_NEAR(margins.bottom, expected.bottom, 0.01);
}

TEST(SafeArea, keeps_clear_of_notches_without_giving_the_glass_away) {
  // A least margin of 12 is 8 at the top and bottom, 4 is 4 all round, and a negative one counts
  // as 0.
  expect_margins({}, 12, {12, 8, 12, 8});
  expect_margins({}, 4, 4);
  expect_margins({}, -5, 0);
  expect_margins({46.93, 0, 46.93, 0}, 12, {46.93, 8, 46.93, 8});
  // No margin takes more than 12% of the glass: 1280 * 0.12 = 153.6 and 720 * 0.12 = 86.4.
  expect_margins({160, 0, 5, 300}, 12, {153.6, 8, 12, 86.4});
}

TEST(SafeArea, has_a_size_before_the_first_picture) {
  EXPECT_EQ(get_safe_margins({}, {}).viewport_size, GLASS);
  EXPECT_EQ(get_safe_content_rect(GLASS, {}), Rect(12, 8, 1256, 704));
  // 40 - 2 * 12 = 16 would be left, so the size is raised to 64.
  EXPECT_EQ(get_safe_content_rect({40, 30}, {}), Rect(12, 8, 64, 64));
}

TEST(SafeArea, centres_dialogs_within_it_if_they_fit) {
  EXPECT_EQ(center_control_in_viewport({400, 300}, GLASS, {}), Vec(440, 210));
  EXPECT_EQ(center_control_in_viewport({401, 300}, GLASS, {}), Vec(440, 210));
  // The shift is held within the safe area: 100 on the left, and 720 - 8 - 300 = 412 at the
  // bottom.
  EXPECT_EQ(center_control_in_viewport({400, 300}, GLASS, {100, 0, 0, 0}, {-900, 900}), Vec(100, 412));
  // Too wide for the safe area, so it is centred on the whole glass: (1280 - 1270) / 2 = 5.
  EXPECT_EQ(center_control_in_viewport({1270, 300}, GLASS, {100, 0, 0, 0}), Vec(5, 210));
}

TEST(SafeArea, leaves_a_container_whole_units) {
  const Place place = apply_safe_margins_to_container({.gap = 3}, GLASS, {46.93, 0, 0, 0}, 10, 2);
  // 46.93 + 10 becomes 57, 12 + 10 = 22, and 8 + 2 = 10.
  EXPECT_EQ(place.inside, Edges(57, 10, 22, 10));
  EXPECT_EQ(place.gap, 3);
}
