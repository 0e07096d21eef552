/*
 * Checks how the eight seats of a match are filled and changed, offline through Rosters and online
 * by updates from a server or from peers. Seats 0 to 3 form one team and 4 to 7 the other; with a
 * team size of two, seats 0, 1, 4 and 5 play. Lobby sets up a match around Ana in seat 0, and
 * FullRoom puts more people into it. Updates are written as JSON, go through merge_room() or
 * merge_loadout(), and the tests then look at the match itself.
 */
#include "profile/room.h"

#include <gtest/gtest.h>

namespace {

struct Lobby {
  NextMatch match;
  Pilot pilot = {.nickname = "Ana", .level = 5, .battle_items = BattleItems::get_default_inventory()};
  Random random{3};

  explicit Lobby(int team_size = 1) { Rosters::setup_lobby_roster(match, pilot, random, team_size, true); }
  void merge(const std::string& room, bool match_is_running = false) {
    // The three texts are the device, the name and the e-mail by which the player is looked for.
    // The room must be valid JSON, because the result of Record::read() is dereferenced unchecked.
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
  // adjacent_find() compares neighbours only, so equal names have to be brought together first.
  std::ranges::sort(names);
  EXPECT_EQ(std::ranges::adjacent_find(names), names.end());
  EXPECT_EQ(lobby.match.enemy_leader().character_id, MobileId("energy_monk"));
  EXPECT_EQ(lobby.match.label(Seat{6}), "7P • " + lobby.match.seats[Seat{6}].nickname);
}

TEST(Rosters, keep_the_player_among_those_who_play) {
  // With two a side, seats 3 and 6 no longer play, so their player moves to the first seat of the
  // same team, 0 or 4. Seat 5 still plays and is kept. The host's seat follows the player's.
  for (const auto& [before, after] : {std::pair{Seat{3}, Seat{0}}, {Seat{6}, Seat{4}}, {Seat{5}, Seat{5}}}) {
    Lobby lobby(4);
    lobby.match.local_player_slot_idx = before;
    Rosters::setup_lobby_roster(lobby.match, lobby.pilot, lobby.random, 2);
    EXPECT_EQ(lobby.match.local_player_slot_idx, after);
    EXPECT_EQ(lobby.match.room_host_slot_idx, after);
  }
}

TEST(Rosters, change_teams_with_the_first_bot) {
  Lobby lobby(2);
  // A copy, since the switch writes over this seat.
  const std::string bot = lobby.match.seats[Seat{4}].nickname;
  const auto there = Rosters::switch_local_player_team_offline(lobby.match, lobby.pilot, lobby.random);
  EXPECT_TRUE(there.ok);
  EXPECT_EQ(there.new_slot_idx, Seat{4});
  EXPECT_EQ(lobby.match.seats[Seat{4}].nickname, "Ana");
  EXPECT_EQ(lobby.match.seats[Seat{0}].nickname, bot);
  EXPECT_TRUE(lobby.match.is_local_player_room_host());

  // Both playing seats of the other team now count as people, so there is no bot to trade places
  // with, and a refusal must leave the player where he is.
  lobby.match.seats[Seat{0}].is_bot = lobby.match.seats[Seat{1}].is_bot = false;
  EXPECT_FALSE(Rosters::switch_local_player_team_offline(lobby.match, lobby.pilot, lobby.random).ok);
  EXPECT_EQ(lobby.match.local_player_slot_idx, Seat{4});
}

TEST(Rosters, let_the_player_steer_his_allies_wherever_he_sits) {
  Lobby lobby;
  // Set before the roster is built again, because that is when the allies stop being bots.
  lobby.match.manual_control_all_allies = true;
  lobby.pilot.level = 9;
  Rosters::setup_lobby_roster(lobby.match, lobby.pilot, lobby.random, 2, true);
  EXPECT_FALSE(lobby.match.seats[Seat{1}].is_bot);
  EXPECT_EQ(lobby.match.seats[Seat{5}].level, 9);  // weak allies would weaken him, too
  // The player goes from seat 0 to seat 4, so his ally is now seat 5, and seat 1 falls back to a
  // bot.
  ASSERT_TRUE(Rosters::switch_local_player_team_offline(lobby.match, lobby.pilot, lobby.random).ok);
  EXPECT_TRUE(lobby.match.seats[Seat{1}].is_bot);
  EXPECT_FALSE(lobby.match.seats[Seat{5}].is_bot);
}

// Ana hosts from the first seat; others sit where a test puts them.
struct FullRoom : Lobby {
  FullRoom(int team_size, std::initializer_list<std::pair<Seat, const char*>> others) : Lobby(team_size) {
    for (const auto& [seat, name] : others) {
      RosterEntry& entry = match.seats[seat];
      // One text serves as name and device, so a person can be told by either.
      entry.nickname = entry.display_name = entry.device_id = name;
      entry.is_bot = entry.is_ready = false;
    }
  }
  // One character for each seat in order: a dash for a bot, else the first byte of the name. Names
  // in a test should therefore begin with different plain letters.
  std::string people() const {
    std::string all;
    for (const RosterEntry& entry : match.seats) all += entry.is_bot ? "-" : entry.nickname.substr(0, 1);
    return all;
  }
};

TEST(Rosters, find_a_seat_for_everybody_when_the_room_gets_smaller) {
  FullRoom room(4, {{Seat{3}, "Bia"}, {Seat{7}, "Caio"}});
  EXPECT_FALSE(Rosters::set_team_size(room.match, Seat{3}, 2));  // she isn't the host
  EXPECT_FALSE(Rosters::set_team_size(room.match, Seat{0}, 1));  // three on two seats
  // Neither refusal may have moved anybody.
  EXPECT_EQ(room.people(), "A--B---C");
  EXPECT_TRUE(Rosters::set_team_size(room.match, Seat{0}, 2));
  // Bia goes from seat 3 to 1 and Caio from 7 to 4: both stay in their teams and take the first
  // free seat that plays.
  EXPECT_EQ(room.people(), "AB--C---");
  // Caio holds seat 4, so Bia gets 5. That fills the other team with people, and Ana's wish to
  // switch finds no seat.
  EXPECT_EQ(Rosters::switch_team(room.match, Seat{1}), Seat{5});
  EXPECT_EQ(Rosters::switch_team(room.match, Seat{0}), std::nullopt);
}

TEST(Rosters, throw_out_whom_the_host_means) {
  // The target is trimmed and compared without regard to case. A whole name has to win over a part
  // of one, as Mariana contains "ana" and sits before the guest Ana; "maria" fits no whole name
  // and so finds Mariana by a part. A label such as 2P works as well and means seat 1. The seat
  // stays empty for each refusal.
  const struct {
    Seat asker;
    const char* who;
    KickResult::Reason reason;
    std::optional<Seat> seat = {};
  } CASES[] = {
      {Seat{1}, "ana", KickResult::NOT_HOST},
      {Seat{0}, "  ", KickResult::EMPTY_TARGET},
      {Seat{0}, "zeca", KickResult::NOT_FOUND},
      {Seat{0}, " ANA ", KickResult::OK, Seat{2}},  // not Mariana, and not himself
      {Seat{0}, "maria", KickResult::OK, Seat{1}},
      {Seat{0}, "2P", KickResult::OK, Seat{1}},
  };
  for (const auto& it : CASES) {
    // A new room for each case, because a kick changes it.
    FullRoom room(4, {{Seat{1}, "Mariana"}, {Seat{2}, "Ana"}});
    const KickResult result = Rosters::kick(room.match, it.asker, it.who);
    EXPECT_EQ(result.reason, it.reason) << it.who;
    EXPECT_EQ(result.seat, it.seat) << it.who;
  }
}

TEST(Rosters, wait_until_all_who_play_are_ready) {
  FullRoom room(2, {{Seat{4}, "Bia"}, {Seat{7}, "Caio"}});
  EXPECT_FALSE(Rosters::are_all_active_players_ready(room.match));
  EXPECT_TRUE(Rosters::set_ready(room.match, Seat{4}, true));
  EXPECT_FALSE(Rosters::set_ready(room.match, Seat{0}, false));  // the host always is
  // Caio isn't ready either, but seat 7 doesn't play with two a side, so nobody waits for him.
  EXPECT_TRUE(Rosters::are_all_active_players_ready(room.match));
  // This label means seat 5, a bot that plays. Once it is thrown out, the match has to wait again.
  Rosters::kick(room.match, Seat{0}, "6p");
  EXPECT_FALSE(Rosters::are_all_active_players_ready(room.match));
}

TEST(Room, believes_a_peer_about_himself_and_the_host_about_the_room) {
  // Reads an update as the phone in seat 1 would, with the sender's seat given apart from the seat
  // that the update names.
  const auto merge = [](FullRoom& room, int sender, const char* update) {
    merge_loadout(room.match, *Record::read(update), Seat(sender), Seat{1});
  };
  FullRoom room(2, {{Seat{1}, "Bia"}, {Seat{4}, "Caio"}});
  // Caio speaks about his own seat, so his outfit and readiness count, but the team size is the
  // host's to choose and stays 2. The second character is taken from within the loadout.
  merge(room, 4, R"({"slot_idx": 4, "team_size": 1, "character_id": "sky_diver", "is_ready": true,
                     "avatar_loadout": {"body": "body_gold_armor", "secondary_vehicle_id": "toy_engineer"}})");
  EXPECT_EQ(room.match.match_team_size, 2);
  // A reference into the match, so the checks below also see what later updates change.
  const RosterEntry& caio = room.match.seats[Seat{4}];
  EXPECT_EQ(caio.character_id, MobileId("sky_diver"));
  EXPECT_EQ(caio.secondary_character, MobileId("toy_engineer"));
  EXPECT_EQ(caio.avatar_loadout.body, AvatarItemId("body_gold_armor"));
  EXPECT_TRUE(caio.is_ready);

  // Caio names the host's seat here, and neither the outfit nor the kick may reach it.
  merge(room, 4, R"({"slot_idx": 0, "character_id": "sky_diver"})");
  merge(room, 4, R"({"slot_idx": 0, "kicked_by_host": true})");
  merge(
      room, 0, R"({"slot_idx": 1, "kicked_by_host": true})");  // only the server throws out whoever reads it
  EXPECT_NE(room.match.seats[Seat{0}].character_id, MobileId("sky_diver"));
  for (const Seat seat : {Seat{0}, Seat{1}})
    EXPECT_FALSE(room.match.seats[seat].kicked_by_host) << number_of(seat);

  // The host may dress a bot and choose the map. Dressing the bot doesn't turn it into a person.
  merge(room, 0, R"({"slot_idx": 5, "character_id": "sky_diver", "rule_mode": "tag", "map_id": "mapa_03"})");
  EXPECT_EQ(room.match.seats[Seat{5}].character_id, MobileId("sky_diver"));
  EXPECT_TRUE(room.match.seats[Seat{5}].is_bot);
  EXPECT_EQ(room.match.selected_map, "mapa_03");
  // A kick also counts when it is wrapped in the loadout, provided that the host sends it about
  // somebody other than the reader.
  merge(room, 0, R"({"slot_idx": 4, "avatar_loadout": {"kicked_by_host": true}})");
  EXPECT_TRUE(caio.kicked_by_host);
}

TEST(Rosters, leave_the_tutorials_target_weak) {
  Lobby lobby;
  Rosters::configure_beginner_tutorial_match(lobby.match, lobby.pilot, lobby.random);
  // The other level must pass the target by: it stays at 1 although the bots are raised to 9.
  Rosters::sync_bots_to_human_average_level(lobby.match, 9);
  // A label isn't simply the seat plus one: seat 4 is 2P here, while seat 6 was 7P in the lobby of
  // four.
  EXPECT_EQ(lobby.match.label(Seat{4}), "2P • Alvo_Treino");
  EXPECT_EQ(lobby.match.seats[Seat{4}].level, 1);
  EXPECT_EQ(lobby.match.seats[Seat{4}].avatar_loadout, AvatarLoadout());
}

TEST(Room, finds_the_player_and_the_host) {
  struct Case {
    const char *what, *room;
    int player, host;
  };
  // Each room is merged into a new lobby where Ana sits in seat 0 and hosts, so a player of 0 also
  // means that no entry fitted her. Names and e-mails ignore case, and what follows a # in an
  // e-mail is left out. "slot" counts from 1, so slot 7 is seat 6, while "slot_idx" counts from 0.
  // In the last case the host's seat 99 ends as 7, and the assigned seat 8 is not taken.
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
    EXPECT_EQ(int(lobby.match.local_player_slot_idx), it.player) << it.what;
    EXPECT_EQ(int(lobby.match.room_host_slot_idx), it.host) << it.what;
  }
}

TEST(Room, is_online_with_two_people_and_stays_so_while_they_play) {
  const char* both =
      R"({"participants": [{"slot_idx": 0, "is_bot": false}, {"slot_idx": 4, "is_bot": false}]})";
  const char* one_left = R"({"participants": [{"slot_idx": 0, "is_bot": false},
                                              {"slot_idx": 4, "is_bot": false, "abandoned": true}]})";
  Lobby lobby;
  // Somebody who has abandoned the room doesn't count as a person, so one is left and the room
  // isn't online.
  lobby.merge(one_left);
  EXPECT_FALSE(lobby.match.is_online_room_match);
  lobby.merge(both);
  EXPECT_TRUE(lobby.match.is_online_room_match);
  // The same room as at first, but now the match is running, and losing a person must not turn it
  // into an offline one halfway.
  lobby.merge(one_left, true);
  EXPECT_TRUE(lobby.match.is_online_room_match);
}

TEST(Room, plays_by_the_usual_rules_if_it_names_none_that_are_known) {
  Lobby lobby;
  lobby.match.match_rule_mode = MatchRuleMode::TAG;
  // A blank name counts as no name and keeps the rules already chosen; an unknown one, as below,
  // falls back to SCORE.
  lobby.merge(R"({"rule_mode": " "})");
  EXPECT_EQ(lobby.match.match_rule_mode, MatchRuleMode::TAG);
  lobby.merge(R"({"rule_mode": "CAOS"})");
  EXPECT_EQ(lobby.match.match_rule_mode, MatchRuleMode::SCORE);
}

TEST(Room, lets_no_unknown_outfit_in_and_keeps_who_is_not_listed) {
  Lobby lobby(4);
  const std::string third = lobby.match.seats[Seat{2}].nickname;
  // Wrong values are replaced one by one instead of spoiling the whole room: the team size 9
  // becomes 4, the level 1e300 becomes 24, and the entries 7 and null are passed over.
  lobby.merge(R"({"team_size": 9, "rule_mode": "tag", "room_id": "room_12", "participants": [
      {"slot_idx": 1, "is_bot": false, "level": 1e300, "character_id": "../../etc", "display_name": "",
       "avatar_loadout": {"head": "../../x", "body": "body_pirate", "secondary_character": "knight"}},
      {"slot_idx": 0, "is_bot": false, "level": 3}, 7, null]})");
  const RosterEntry& guest = lobby.match.seats[Seat{1}];
  EXPECT_EQ(guest.nickname, "Piloto");
  EXPECT_EQ(guest.level, 24);
  EXPECT_EQ(guest.character_id, MobileId("toy_soldier"));
  EXPECT_EQ(guest.secondary_character, MobileId("toy_soldier"));
  EXPECT_EQ(guest.avatar_loadout.head, AvatarItemId("head_default"));
  // A short name that is known is turned into the full one, unlike the unknown head, which gives
  // way to the default.
  EXPECT_EQ(guest.avatar_loadout.body, AvatarItemId("body_pirate_vest"));
  EXPECT_EQ(lobby.match.seats[Seat{2}].nickname, third);
  // Seat 2 isn't listed, so its bot keeps its name, but its level follows the people: 24 and 3
  // make 13.5, rounded up.
  EXPECT_EQ(lobby.match.seats[Seat{2}].level, 14);  // 13.5, of the two humans
  EXPECT_EQ(lobby.match.match_team_size, 4);
  EXPECT_EQ(lobby.match.match_rule_mode, MatchRuleMode::TAG);
  EXPECT_TRUE(lobby.match.is_online_room_match);
  // The room names no match_seed, so the number is derived, and any change to how that is done
  // shows here.
  EXPECT_EQ(lobby.match.online_match_seed, 1'543'663'121);
}

}  // namespace
