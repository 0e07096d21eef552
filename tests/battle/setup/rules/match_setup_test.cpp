/*
 * Checks how the settings for the next match become a setup, and that a map comes out even if its
 * file can't be used. take_match_setup() reads the settings from the game and also changes them:
 * it uses up the spawn list, so the order of calls matters.
 */
#include "battle/setup/rules/match_setup.h"

#include <gtest/gtest.h>

#include "battle/setup/rules/battle_map.h"
#include "profile/global_game.h"

namespace {

TEST(BattleMap, is_replaced_if_its_file_is_missing_or_damaged) {
  const auto disk = std::make_shared<MemoryDisk>();
  const std::unique_ptr<Files> files = files_on(disk);
  MapLoader maps(*files);
  EXPECT_EQ(load_battle_map(maps, "random", 7).name, "Arena Fallback");
  // From here on there is one damaged file. The names below lead to it, to no file at all, or out
  // of the map folder, and each must still give ground to stand on.
  disk->files["MAPAS/mapa_01.json"] = "{damaged";
  for (const char* map : {"random", "mapa_01", "mapa_77", "../save"})
    EXPECT_FALSE(load_battle_map(maps, map, 7).terrain_points.empty()) << map;
}

TEST(MatchSetup, has_the_rooms_seed_or_a_new_one_and_uses_a_spawn_list_once) {
  Schedule schedule;
  const std::unique_ptr<Files> files = files_on(std::make_shared<MemoryDisk>());
  ScriptedDevice device;
  Random random(1);
  const Own<GlobalGame> game{GlobalGame::Surroundings{schedule, *files, device, random}};
  game->next_match.online_match_seed = 77;
  game->next_match.online_spawn_x_list = {300, 2000};

  // The first call gets the two spawn places, the second finds none left. The room's seed is set
  // but must be ignored, as this isn't a room match yet.
  const MatchSetup offline = take_match_setup(*game, random), rematch = take_match_setup(*game, random);
  EXPECT_EQ(offline.spawn_x_list.size(), 2u);
  EXPECT_TRUE(rematch.spawn_x_list.empty());
  EXPECT_NE(offline.seed, 77);
  EXPECT_NE(offline.seed, rematch.seed);
  EXPECT_EQ(offline.seed_of_room_or(5), 5);

  game->next_match.is_online_room_match = true;
  const MatchSetup online = take_match_setup(*game, random), peer = take_match_setup(*game, random);
  EXPECT_EQ(online.seed, 77);
  EXPECT_EQ(online.seed_of_room_or(5), 77);
  // Peers share the room's seed, but each call draws a private one of its own.
  EXPECT_NE(online.private_seed, peer.private_seed);

  game->next_match.local_player_slot_idx = Seat{7};  // outside of a team of this size
  EXPECT_EQ(take_match_setup(*game, random).local_seat, Seat{4});
}

}  // namespace
