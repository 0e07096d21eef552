/*
 * Checks that a sign is wanted just for what is off the glass or hidden by the controls.
 */
#include "battle/edge_signs.h"

#include <gtest/gtest.h>

TEST(EdgeSigns, point_at_whatever_nobody_sees) {
  const Vec glass = {1280, 720};
  const Edges controls = {60, 80, 60, 110};
  const auto pilot = std::make_shared<const Image>(1, 1);
  const struct {
    const char* what;
    EdgeSign sign;
    bool is_needed;
  } CASES[] = {
      {"a shot in the open", {.at = {640, 300}}, false},
      {"a shot above the glass", {.at = {640, -200}}, true},
      {"a shot behind the wind dial", {.at = {640, 40}}, true},
      {"a shot behind the console", {.at = {640, 650}}, true},
      {"a mobile that the console doesn't hide", {.at = {640, 650}, .portrait = pilot}, false},
      {"half a mobile", {.at = {-10, 300}, .portrait = pilot}, false},
      {"a mobile beside the glass", {.at = {-90, 300}, .portrait = pilot}, true}};
  for (const auto& [what, sign, is_needed] : CASES)
    EXPECT_EQ(sign.is_needed(glass, controls), is_needed) << what;
}
