/*
 * Checks the geometry of the tutorial's spotlight: its callouts must keep clear of the rings, of
 * each other and of their own tips, and its veil must darken everything but the holes. The first
 * test builds a spotlight for several glasses, steps and forces; the second looks at single points
 * of the veil.
 */
#include "battle/tutorial/tutorial_spotlight.h"

#include <gtest/gtest.h>

namespace {

// Rectangles that merely touch do not overlap: one from 0 to 10 and one from 10 to 15 fail at 10 <
// 10.
bool overlap(const Rect& one, const Rect& other) {
  return one.x < other.x + other.w && other.x < one.x + one.w && one.y < other.y + other.h &&
         other.y < one.y + one.h;
}

TEST(TutorialSpotlight, covers_nothing_that_it_points_at) {
  const struct {
    Vec glass;
    Edges notch;
  } PHONES[] = {
      {{1280, 720}, {}}, {{1280, 960}, {}}, {{1560, 720}, {59, 0, 0, 21}}, {{1560, 720}, {0, 0, 59, 21}}};
  for (const auto& [glass, notch] : PHONES)
    for (int step = BeginnerTutorial::MOVE; step <= BeginnerTutorial::WEATHER; ++step)
      for (const double last : {0.2, 0.42, 0.56, 0.9}) {
        SCOPED_TRACE(testing::Message() << glass.x << " step " << step << " last " << last);
        Stage stage(glass);
        const LessonNow now = {
            .step = BeginnerTutorial::Step(step),
            .is_dual_armed = last > 0.5,
            .ideal_force = 0.56,
            .last_force = last,
            .satellite = {glass.x - 200, 215, 150, 150}};
        const TutorialSpotlight light(now, hud_places(glass, notch, 2), glass, notch, stage);
        // Without a callout the loops below would check nothing and pass.
        ASSERT_FALSE(light.callouts.empty());
        for (size_t i = 0; i < light.callouts.size(); ++i) {
          const Rect box = light.callouts[i].room();
          EXPECT_FALSE(box.holds(light.callouts[i].tip)) << i;
          for (const auto& ring : light.rings) EXPECT_FALSE(overlap(box, ring.around)) << i;
          for (size_t j = i + 1; j < light.callouts.size(); ++j)
            EXPECT_FALSE(overlap(box, light.callouts[j].room())) << i << " " << j;
        }
      }
}

TEST(TutorialSpotlight, darkens_each_place_once) {
  // Two holes overlap, one lies wholly outside the glass and one reaches beyond it.
  const std::vector<Rect> holes = {{10, 10, 50, 50}, {40, 30, 40, 40}, {-50, -50, 20, 20}, {90, 0, 30, 200}};
  const std::vector<Rect> pieces = veil({100, 100}, holes);
  for (float x = 0.5; x < 100; ++x)
    for (float y = 0.5; y < 100; ++y) {
      const auto holds = [&](const Rect& it) { return it.holds({x, y}); };
      // One piece is expected outside the holes and none inside, for a veil laid twice would be
      // darker there. The point (50.5, 40.5) lies in both of the first holes and still counts as
      // none. The halves keep the points off the edges.
      ASSERT_EQ(std::ranges::count_if(pieces, holds), !std::ranges::any_of(holes, holds)) << x << " " << y;
    }
}

}  // namespace
