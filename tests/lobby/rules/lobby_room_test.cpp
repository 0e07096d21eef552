/*
 * Drives a lobby room on simulated time: a test moves the shared schedule forward in small steps,
 * then asks the room for its seats, its map or whether the match begins. The fixture listens to
 * the room's two signals, so begun and said hold what was announced since the last enter(). The
 * last test ties the room to the match setup: it plays random histories and compares what the room
 * showed with what take_match_setup() makes of the same game.
 */
#include "lobby/rules/lobby_room.h"

#include <gtest/gtest.h>

#include "battle/setup/rules/match_setup.h"
#include "engine/rehearsal.h"
#include "social/online_player.h"

namespace {

using enum SeatState;

constexpr Seconds ALL_HAVE_COME = 22;  // in the largest room

class LobbyRoomTest : public testing::Test {
 protected:
  LobbyRoomTest() {
    game().player_nickname = "Ana";
    enter();
  }

  // Can be called again within a test: it replaces the room, clears what was heard and listens to
  // the new room. The roster is set up first, because the room is made on that same game.
  void enter(int size = 4) {
    game().setup_lobby_roster(size, true);
    begun = false;
    said.clear();
    room.make(LobbyRoom::Surroundings{schedule, app.random, maps, game(), *player.room});
    app.stage.listen(lobby().begins, [this] { begun = true; });
    app.stage.listen(
        lobby().said, [this](const std::string& text, std::optional<Seat>) { said.push_back(text); });
  }
  void wait(Seconds time) {
    // Goes in tenths instead of one leap, and a remainder costs a whole step: wait(0.25) advances
    // three times. Zero does nothing.
    for (; time > 0; time -= 0.1) schedule.advance(0.1);
  }
  int count(SeatState state) {
    return int(std::ranges::count_if(ALL_SEATS, [&](Seat seat) { return lobby().state(seat) == state; }));
  }
  LobbyRoom& lobby() { return *room.get(); }
  GlobalGame& game() { return *player.game; }

  Rehearsal rehearsal;
  App app = rehearsal.app();
  Schedule schedule;
  MapLoader maps{app.resources};
  OnlinePlayer player{schedule, app.player_files, app.resources, app.device, app.random, app.net};
  Maybe<LobbyRoom> room;
  bool begun = false;
  std::vector<std::string> said;
};

TEST_F(LobbyRoomTest, fills_with_bots_one_by_one_and_starts_when_all_are_there) {
  EXPECT_EQ(lobby().state(Seat{0}), HOST);
  // Four a side opens all eight seats: the host's own and seven to fill.
  EXPECT_EQ(count(WAITING), 7);
  lobby().start();
  EXPECT_FALSE(begun);
  wait(2.5);
  EXPECT_EQ(count(BOT), 1);
  wait(ALL_HAVE_COME);
  EXPECT_EQ(count(BOT), 7);
  EXPECT_EQ(said.size(), 8u);  // the refusal, and who has come
  lobby().start();
  EXPECT_TRUE(begun);
}

TEST_F(LobbyRoomTest, keeps_who_is_there_when_it_grows_and_says_no_name_twice) {
  wait(ALL_HAVE_COME);
  // Two a side closes four of the eight seats and keeps the three bots on the others. Growing
  // again reopens the four as WAITING, without the bots that sat there.
  lobby().set_team_size(2);
  EXPECT_EQ(count(CLOSED), 4);
  lobby().set_team_size(4);
  EXPECT_EQ(count(BOT), 3);
  EXPECT_EQ(count(WAITING), 4);
  wait(ALL_HAVE_COME);
  EXPECT_EQ(count(BOT), 7);
  // Seven lines from the first filling; the four who came afterwards add none.
  EXPECT_EQ(said.size(), 7u);
}

TEST_F(LobbyRoomTest, never_fills_the_seat_of_whom_the_host_threw_out) {
  wait(ALL_HAVE_COME);
  // The command counts seats from one and puts up with the blank before it: 3P is Seat{2}.
  EXPECT_TRUE(lobby().execute_host_kick_command(" 3P").ok());
  wait(ALL_HAVE_COME);
  EXPECT_EQ(lobby().state(Seat{2}), KICKED);
  lobby().start();
  EXPECT_FALSE(begun);
  // With two a side, seat 2 is out of play, so its being KICKED no longer holds up the start.
  lobby().set_team_size(2);
  lobby().start();
  EXPECT_TRUE(begun);
}

TEST_F(LobbyRoomTest, lets_the_host_change_places_with_a_bot_over_there) {
  wait(ALL_HAVE_COME);
  // The host goes from seat 0 to seat 4 on the other side. There are still seven bots, so the one
  // who sat there has not been lost.
  lobby().switch_team();
  EXPECT_TRUE(lobby().is_own(Seat{4}));
  EXPECT_EQ(lobby().state(Seat{4}), HOST);
  EXPECT_EQ(count(BOT), 7);
}

TEST_F(LobbyRoomTest, leads_through_all_maps_to_a_random_one_that_stays) {
  std::set<std::string> seen;
  // The bound ends the loop if the random choice never comes up. It also limits seen to 20 names,
  // so with more map files than that the comparison below would fail.
  for (size_t maps_before = 0; !lobby().is_map_random() && maps_before < 20; ++maps_before) {
    seen.insert(lobby().map());
    lobby().select_next_map();
  }
  EXPECT_EQ(seen.size(), maps.get_available_map_files().size());
  const std::string shown = lobby().map();
  lobby().set_team_size(1);
  wait(ALL_HAVE_COME);
  EXPECT_EQ(lobby().map(), shown);
  // After the random choice comes the first map file again; a name that no map has then changes
  // nothing.
  lobby().select_next_map();
  EXPECT_EQ(lobby().map(), maps.get_available_map_files().front());
  lobby().select_map("nowhere");
  EXPECT_EQ(lobby().map(), maps.get_available_map_files().front());
}

// Whatever has happened before: the match is the one that was shown.
TEST_F(LobbyRoomTest, begins_the_match_that_it_shows) {
  Random random(7);
  const auto any_mobile = [&] { return MobileId::all()[size_t(random.pick(MobileId::COUNT))]; };
  for (int history = 0; history < 2000; ++history) {
    // Only the roster and the room are new in each history. The player and the game go on, so
    // mobiles chosen in earlier histories are still there.
    enter(1 + random.pick(TEAM_SEATS));
    const std::function<void()> steps[] = {
        [&] { lobby().set_team_size(1 + random.pick(TEAM_SEATS)); },
        [&] { lobby().set_rule_mode(MatchRuleMode(random.pick(3))); },
        [&] { lobby().select_next_map(); },
        [&] { lobby().select_map("random"); },
        [&] { lobby().switch_team(); },
        [&] { game().select_character(any_mobile()); },
        [&] { game().set_secondary_character(any_mobile()); },
        [&] { wait(random.between(0, 5)); }};
    // pick(n) has to stay below n, as it serves as an index here; so a history has at most eleven
    // steps, or none.
    for (int count = random.pick(12); count > 0; --count) steps[random.pick(int(std::size(steps)))]();
    // An open seat would make start() refuse, so the bots get up to 60 simulated seconds to come.
    for (Seconds waited = 0; !lobby().are_all_active_players_ready() && waited < 60; ++waited) wait(1);
    // These are copies, so that neither start() nor take_match_setup() can change what is compared
    // below.
    const NextMatch shown = lobby().match();
    const std::string map = lobby().map();
    lobby().start();
    ASSERT_TRUE(begun) << history;

    const MatchSetup setup = take_match_setup(game(), app.random);
    ASSERT_EQ(setup.map, map);
    ASSERT_EQ(setup.team_size, shown.match_team_size);
    ASSERT_EQ(setup.mode, shown.match_rule_mode);
    ASSERT_EQ(setup.local_seat, shown.local_player_slot_idx);
    ASSERT_EQ(setup.spawn_x_list.size(), size_t(2 * setup.team_size));
    std::set<std::string> names;
    // Goes through all eight seats, also those that a small team leaves empty: even there the two
    // mobiles have to differ, although the steps may choose the same one twice, and no nickname
    // may return.
    for (const Seat seat : ALL_SEATS) {
      const RosterEntry &played = setup.seats[seat], &seen = shown.seats[seat];
      ASSERT_EQ(played.character_id, seen.character_id);
      ASSERT_EQ(played.avatar_loadout, seen.avatar_loadout);
      ASSERT_EQ(played.battle_items, seen.battle_items);
      ASSERT_NE(played.secondary_character, played.character_id);
      ASSERT_EQ(played.is_bot, seat != setup.local_seat);
      ASSERT_TRUE(names.insert(played.nickname).second) << "sits twice";
    }
  }
}

}  // namespace
