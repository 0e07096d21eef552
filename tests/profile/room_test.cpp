#include "profile/room.h"

#include <gtest/gtest.h>

namespace {

struct Lobby {
  NextMatch match;
  Pilot pilot = {.nickname = "Ana", .level = 5, .battle_items = BattleItems::get_default_inventory()};
  Random random{3};

  explicit Lobby(int team_size = 1) { Rosters::setup_lobby_roster(match, pilot, random, team_size, true); }
  void merge(const std::string& room, bool match_is_running = false) {
    merge_room(match, read_room(*Record::read(room)), {"phone", "Ana", "ana@x.com"}, match_is_running);
  }
};

TEST(Rosters, seat_everyone_by_different_names_at_the_players_level) {
  Lobby lobby(4);
  std::vector<std::string> names;
  for (const RosterEntry& entry : lobby.match.seats) {
    names.push_back(entry.nickname);
    EXPECT_EQ(entry.level, 5);
    EXPECT_EQ(entry.is_bot, entry.nickname != "Ana");
  }
  std::ranges::sort(names);
  EXPECT_EQ(std::ranges::adjacent_find(names), names.end());
  EXPECT_EQ(lobby.match.enemy_leader().character_id, MobileId("energy_monk"));
  EXPECT_EQ(lobby.match.label(6), "7P • " + lobby.match.seats[6].nickname);
}

TEST(Rosters, keep_the_player_among_those_who_play) {
  for (const auto& [before, after] : {std::pair{3, 0}, {6, 4}, {5, 5}}) {
    Lobby lobby(4);
    lobby.match.local_player_slot_idx = before;
    Rosters::setup_lobby_roster(lobby.match, lobby.pilot, lobby.random, 2);
    EXPECT_EQ(lobby.match.local_player_slot_idx, after);
    EXPECT_EQ(lobby.match.room_host_slot_idx, after);
  }
}

TEST(Rosters, change_teams_with_the_first_bot) {
  Lobby lobby(2);
  const std::string bot = lobby.match.seats[4].nickname;
  const auto there = Rosters::switch_local_player_team_offline(lobby.match, lobby.pilot, lobby.random);
  EXPECT_TRUE(there.ok);
  EXPECT_EQ(there.new_slot_idx, 4);
  EXPECT_EQ(lobby.match.seats[4].nickname, "Ana");
  EXPECT_EQ(lobby.match.seats[0].nickname, bot);
  EXPECT_TRUE(lobby.match.is_local_player_room_host());

  lobby.match.seats[0].is_bot = lobby.match.seats[1].is_bot = false;
  EXPECT_FALSE(Rosters::switch_local_player_team_offline(lobby.match, lobby.pilot, lobby.random).ok);
  EXPECT_EQ(lobby.match.local_player_slot_idx, 4);
}

TEST(Rosters, leave_the_tutorials_target_weak) {
  Lobby lobby;
  Rosters::configure_beginner_tutorial_match(lobby.match, lobby.pilot, lobby.random);
  Rosters::sync_bots_to_human_average_level(lobby.match, 9);
  EXPECT_EQ(lobby.match.label(4), "2P • Alvo_Treino");
  EXPECT_EQ(lobby.match.seats[4].level, 1);
  EXPECT_EQ(lobby.match.seats[4].avatar_loadout, AvatarLoadout());
}

TEST(Room, finds_the_player_and_the_host) {
  struct Case {
    const char *what, *room;
    int player, host;
  };
  for (const Case& it : {
           Case{
               "the lowest human hosts when nobody does",
               R"({"participants": [{"slot_idx": 2, "is_bot": false, "is_host": false, "device_id": "phone"},
                                     {"slot_idx": 5, "is_bot": false}]})",
               2,
               2},
           Case{
               "the last host flag counts",
               R"({"participants": [{"slot_idx": 1, "is_bot": false, "is_host": true},
                                     {"slot_idx": 5, "is_bot": false, "is_host": true}]})",
               0,
               5},
           Case{
               "a device is surer than an e-mail, whatever comes first",
               R"({"participants": [{"slot_idx": 3, "is_bot": false, "device_id": "phone_ana@x.com"},
                                     {"slot_idx": 4, "is_bot": false, "email": "ANA@x.com#other"}]})",
               3,
               3},
           Case{
               "mariana isn't ana",
               R"({"participants": [{"slot_idx": 1, "is_bot": false, "device_id": "other_mariana@x.com"}]})",
               0,
               1},
           Case{
               "an e-mail within a device id",
               R"({"participants": [{"slot_idx": 1, "is_bot": false, "device_id": "other_ana@x.com"}]})",
               1,
               1},
           Case{
               "a named e-mail is the only one that counts",
               R"({"participants": [{"slot_idx": 1, "is_bot": false, "device_id": "other_ana@x.com",
                                      "email": "bia@x.com"}]})",
               0,
               1},
           Case{"by name", R"({"participants": [{"slot": 7, "is_bot": false, "nickname": " aNA "}]})", 6, 6},
           Case{"assigned", R"({"assigned_slot_idx": 5, "assigned_device_id": "phone"})", 5, 0},
           Case{"somebody else's", R"({"assigned_slot_idx": 5, "assigned_device_id": "phone2"})", 0, 0},
           Case{
               "there's no such seat",
               R"({"assigned_slot_idx": 8, "host_slot_idx": 99,
                "participants": [{"slot_idx": -3, "is_bot": false, "is_host": true, "device_id": "phone"}]})",
               0,
               7},
       }) {
    Lobby lobby;
    lobby.merge(it.room);
    EXPECT_EQ(lobby.match.local_player_slot_idx, it.player) << it.what;
    EXPECT_EQ(lobby.match.room_host_slot_idx, it.host) << it.what;
  }
}

TEST(Room, is_online_with_two_people_and_stays_so_while_they_play) {
  const char* both =
      R"({"participants": [{"slot_idx": 0, "is_bot": false}, {"slot_idx": 4, "is_bot": false}]})";
  const char* one_left = R"({"participants": [{"slot_idx": 0, "is_bot": false},
                                              {"slot_idx": 4, "is_bot": false, "abandoned": true}]})";
  Lobby lobby;
  lobby.merge(one_left);
  EXPECT_FALSE(lobby.match.is_online_room_match);
  lobby.merge(both);
  EXPECT_TRUE(lobby.match.is_online_room_match);
  lobby.merge(one_left, true);
  EXPECT_TRUE(lobby.match.is_online_room_match);
}

TEST(Room, plays_by_the_usual_rules_if_it_names_none_that_are_known) {
  Lobby lobby;
  lobby.match.match_rule_mode = MatchRuleMode::TAG;
  lobby.merge(R"({"rule_mode": " "})");
  EXPECT_EQ(lobby.match.match_rule_mode, MatchRuleMode::TAG);
  lobby.merge(R"({"rule_mode": "CAOS"})");
  EXPECT_EQ(lobby.match.match_rule_mode, MatchRuleMode::SCORE);
}

TEST(Room, lets_no_unknown_outfit_in_and_keeps_who_is_not_listed) {
  Lobby lobby(4);
  const std::string third = lobby.match.seats[2].nickname;
  lobby.merge(R"({"team_size": 9, "rule_mode": "tag", "room_id": "room_12", "participants": [
      {"slot_idx": 1, "is_bot": false, "level": 1e300, "character_id": "../../etc", "display_name": "",
       "avatar_loadout": {"head": "../../x", "body": "body_pirate", "secondary_character": "knight"}},
      {"slot_idx": 0, "is_bot": false, "level": 3}, 7, null]})");
  const RosterEntry& guest = lobby.match.seats[1];
  EXPECT_EQ(guest.nickname, "Piloto");
  EXPECT_EQ(guest.level, 24);
  EXPECT_EQ(guest.character_id, MobileId("toy_soldier"));
  EXPECT_EQ(guest.secondary_character, MobileId("toy_soldier"));
  EXPECT_EQ(guest.avatar_loadout.head, AvatarItemId("head_default"));
  EXPECT_EQ(guest.avatar_loadout.body, AvatarItemId("body_pirate_vest"));
  EXPECT_EQ(lobby.match.seats[2].nickname, third);
  EXPECT_EQ(lobby.match.seats[2].level, 14);  // 13.5, of the two humans
  EXPECT_EQ(lobby.match.match_team_size, 4);
  EXPECT_EQ(lobby.match.match_rule_mode, MatchRuleMode::TAG);
  EXPECT_TRUE(lobby.match.is_online_room_match);
  EXPECT_EQ(lobby.match.online_match_seed, 1'543'663'121);
}

}  // namespace
