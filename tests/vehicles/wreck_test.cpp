/*
 * Checks that the pictures of every mobile's wreck can be read from the app's resources, and that
 * arcs appear on a wreck at the right ages. Arcs are found by counting drawn pieces.
 */
#include "vehicles/wreck.h"

#include <gtest/gtest.h>

#include "engine/rehearsal.h"
#include "engine/tree/show.h"

TEST(Wreck, has_a_burnt_hull_of_every_mobile) {
  Rehearsal rehearsal;
  for (const MobileId mobile : MobileId::all())
    for (const std::string& path : wreck_pictures(mobile)) {
      std::string content;
      EXPECT_EQ(rehearsal.app().resources.read(path, content), READ) << path;
    }
}

// The first arcs burn as the mobile dies. Later one flashes, then the other.
TEST(Wreck, crackles_at_once_and_then_now_and_again) {
  Stage stage;
  Seconds age = 0;
  stage.shows([&] { return wreckage(true, age); });
  const auto seen = [&](Seconds since_wrecked) {
    age = since_wrecked;
    return inside::show_now(stage).pieces.size();
  };
  // At 0.5 no arc burns, so this count is what the others are measured against.
  const size_t none = seen(0.5);
  EXPECT_EQ(seen(0.2), none + 2);
  EXPECT_EQ(seen(0.85), none + 1);
  EXPECT_EQ(seen(1.2), none + 1);
}
