/*
 * Finds the tracks of four menus and ten maps by name and plays them on silent speakers over the
 * game's own resources, expecting more than 120 s of each.
 */
#include "sound/tracks.h"

#include <gtest/gtest.h>

#include "engine/sound/speaker.h"

TEST(Tracks, lie_where_the_game_looks_for_them_and_last_two_minutes) {
  const auto resources = resources_of_the_game();
  const auto sounds = make_silent_sounds(*resources, [] { return 0.0; });
  std::vector<const Track*> tracks;
  for (const char* menu : {"main_menu", "lobby", "avatar_shop", "victory"})
    tracks.push_back(find_menu_track(menu));
  for (int map = 1; map <= 10; ++map) tracks.push_back(find_map_track(format_text("mapa_{:02}", map)));
  for (const Track* track : tracks) {
    ASSERT_TRUE(track);
    EXPECT_GT(sounds->length(sounds->play(std::string(track->path), {})), 120) << track->path;
  }
}
