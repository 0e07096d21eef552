/*
 * Fires the cannon on a rehearsal stage and looks for its strikes in what is drawn and in how the
 * camera moves. The fixture shows the strikes inside the camera's world, and tests move time on
 * with stage.advance, as a strike needs it to appear, shake the view and end.
 */
#include "world/sky_strikes.h"

#include <gtest/gtest.h>

#include "engine/rehearsal.h"
#include "engine/tree/show.h"

// How many things are drawn tells whether a strike is seen.
struct SkyStrikesTest : testing::Test {
  Rehearsal rehearsal;
  const App app = rehearsal.app();
  Stage& stage = app.stage;
  Random& random = app.random;
  // The order of these members matters: sounds needs game, and strikes needs cannon, camera and
  // sounds. C++ destroys them in reverse, so strikes goes first.
  Own<GlobalGame> game{GlobalGame::Surroundings{app.stage, app.player_files, app.device, app.random}};
  Own<SoundManager> sounds{app, *game};
  DestructibleTerrain terrain{MapData()};
  SatelliteSystem weather;
  OrbitalCannon cannon;
  Own<BattleCamera> camera{stage, random, [] { return CameraTarget(); }};
  Own<SkyStrikes> strikes{cannon, [this] { return cannon.sight(weather); }, *camera, *sounds, random};

  SkyStrikesTest() {
    stage.shows([this] { return part({}, camera, part(camera->world(), strikes)); });
    stage.advance(0.1);
  }
  size_t seen() { return inside::show_now(stage).pieces.size(); }
};

TEST_F(SkyStrikesTest, each_is_seen_for_a_moment_and_shakes_the_view) {
  const size_t before = seen();
  const std::function<void()> strike[] = {
      [this] { cannon.trigger_thor_strike({1420, 500}, terrain, {}, Seat{0}); },
      [this] { cannon.trigger_random_lightning({1420, 500}, {}); }};
  for (const auto& one : strike) {
    const Vec still = camera->view().centre;
    one();
    stage.advance(0.05);
    EXPECT_GT(seen(), before);
    EXPECT_NE(camera->view().centre, still);
    stage.advance(4);
    EXPECT_EQ(seen(), before);
  }
}

TEST_F(SkyStrikesTest, outlive_their_camera) {
  Maybe<BattleCamera> other;
  Own<SkyStrikes> lonely(
      cannon,
      [this] { return cannon.sight(weather); },
      other.make(stage, random, [] { return CameraTarget(); }),
      *sounds,
      random);
  // The camera goes while lonely still listens to the cannon, so the strike below must get by
  // without it.
  other.drop();
  cannon.trigger_thor_strike({1420, 500}, terrain, {}, Seat{0});
}
