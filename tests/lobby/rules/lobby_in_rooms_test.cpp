// The lobby on the real server, among people and alone.
#include <gtest/gtest.h>

#include "battle/setup/rules/match_setup.h"
#include "lobby/rules/lobby_room.h"
#include "server/meeting.h"

namespace {

// A person in the tests: the guest at the meeting, the lobby while it is open, and what that lobby
// has announced.
struct Player {
  Guest* guest = nullptr;
  Maybe<LobbyRoom> room = {};
  bool has_begun = false, was_thrown_out = false;

  LobbyRoom& lobby() { return *room.get(); }
  // Looked up anew at each call, as a test may kill a guest's game and start another.
  const NextMatch& match() { return (*guest)->game->next_match; }
};

struct LobbyInRooms : testing::Test {
  Meeting meeting;
  Rehearsal files;
  MapLoader maps{files.app().resources};
  Random random{3};
  // A list, because the listeners below and the tests keep references to players while others are
  // added or erased. A vector would move them.
  std::list<Player> players;

  explicit LobbyInRooms(Meeting::Way way = Meeting::SHORT_CUT) : meeting(1, way) {}
  ~LobbyInRooms() override {
    // The lobbies go while the players, the maps and the meeting they work with are all still
    // there.
    for (Player& it : players) it.room.drop();
  }
  void opens_lobby(Player& it, int size) {
    GlobalGame& game = *(*it.guest)->game;
    game.setup_lobby_roster(size, true);
    // A player may open a second lobby, and what the first announced must not count for it.
    it.has_begun = it.was_thrown_out = false;
    it.room.make(LobbyRoom::Surroundings{meeting.time(), random, maps, game, *(*it.guest)->room});
    // Listening begins after the lobby is made, so whatever it announces has to come later than
    // its constructor. The listener keeps a reference to the player.
    files.app().stage.listen(it.lobby().begins, [&it] { it.has_begun = true; });
    files.app().stage.listen(it.lobby().thrown_out, [&it] { it.was_thrown_out = true; });
  }
  Player& comes(Guest& guest, int size) {
    Player& it = players.emplace_back();
    it.guest = &guest;
    opens_lobby(it, size);
    return it;
  }
  Player& comes(const char* name, int size) { return comes(meeting.guest(name), size); }
  bool is_in_room(Player& it) {
    // Lets the meeting run until the player's link has a room, and says whether it got that far.
    return meeting.until([&] { return (*it.guest)->room->where() == RoomLink::IN_ROOM; });
  }
};

// For tests that need several meetings.
struct Room : LobbyInRooms {
  using LobbyInRooms::LobbyInRooms;
  // A test fixture can't be created without a body. With this empty one, a Room is a plain object,
  // and one test can build several in turn.
  void TestBody() override {}
};

// The lobby in one line, for comparison: map, rules and the state of each seat. Mobiles are named
// for the player's own seats alone, so bots that drew others make no difference.
std::string cards(Player& it) {
  std::string all = it.lobby().map() + " " + name_of(it.match().match_rule_mode);
  for (const Seat seat : ALL_SEATS) {
    const bool is_own = it.lobby().is_own(seat);
    all += format_text(
        " {}{}",
        int(it.lobby().state(seat)),
        is_own ? std::string(it.match().seats[seat].character_id->id) : "");
  }
  return all;
}

TEST_F(LobbyInRooms, is_the_same_among_bots_and_alone_in_a_room) {
  Player &bots = comes(meeting.guest(), 2), &alone = comes("Ana", 2);
  ASSERT_TRUE(is_in_room(alone));
  // The first step does nothing, so the two lobbies are also compared as they open.
  const std::function<void(Player&)> steps[] = {
      [](Player&) {},
      [](Player& it) { it.lobby().set_team_size(3); },
      [](Player& it) { it.lobby().set_rule_mode(MatchRuleMode::TAG); },
      [](Player& it) { it.lobby().select_map("mapa_04"); },
      [](Player& it) { it.lobby().switch_team(); },
      [](Player& it) { (*it.guest)->game->select_character("light_dancer"); },
      [](Player& it) { it.lobby().set_team_size(1); },
      [](Player& it) { it.lobby().start(); }};
  for (const auto& step : steps) {
    step(bots), step(alone);
    meeting.play(18);  // until all bots have come
    // Both lobbies have had the same step and the same time. The difference of the two pointers is
    // the number of the step.
    EXPECT_EQ(cards(bots), cards(alone)) << "after step " << &step - steps;
  }
  EXPECT_TRUE(bots.has_begun);
  EXPECT_TRUE(alone.has_begun);
}

// The phone finds its network again, and each player begins a moment later after that: before his phone asks
// for a room, while it does, or in the room.
TEST_F(LobbyInRooms, nobody_waits_for_whoever_has_begun_among_bots) {
  int among_bots = 0, in_rooms = 0;
  for (const char* name : {"Ana", "Bia", "Caio", "Davi", "Enzo", "Fabi", "Gil", "Hugo"}) {
    Guest& guest = meeting.guest(name);
    guest.net.cut();
    Player& it = comes(guest, 1);
    // Without a network the lobby has nothing but bots to offer.
    meeting.play(2.95);
    guest.net.mend();
    // Each player begins 1/30 s later than the one before: the first at once, the eighth after
    // 7/30 s, or 0.23 s.
    meeting.play((among_bots + in_rooms) / 30.0);
    it.lobby().start();
    ++(it.has_begun ? among_bots : in_rooms);
    // Time in which a search that was still running could bring the player into a room after all.
    // Whoever has begun must not end up in one.
    if (it.has_begun) meeting.play(20);
    EXPECT_EQ(guest->room->where() == RoomLink::IN_ROOM, !it.has_begun);
    EXPECT_FALSE(it.match().is_online_room_match);
    // Otherwise the next player could meet this one in his room.
    it.lobby().leave();
    meeting.play(2);
  }
  // If all eight had fallen on the same side, the test would have shown just half of what it is
  // for.
  EXPECT_GT(among_bots, 0);
  EXPECT_GT(in_rooms, 0);
  Player& newcomer = comes("Igor", 1);
  ASSERT_TRUE(is_in_room(newcomer));
  // She is alone in her room, so none of the eight has stayed behind on the server.
  EXPECT_FALSE(newcomer.match().is_online_room_match);
}

// The host begins while the other player is still in the menu.
TEST_F(LobbyInRooms, leads_into_the_match_that_has_begun_before_it) {
  Player &ana = comes("Ana", 1), &bia = comes("Bia", 1);
  ASSERT_TRUE(is_in_room(ana) && is_in_room(bia));
  meeting.play(1);
  // Either may have become host, so the roles are asked for rather than assumed.
  Player &host = ana.lobby().is_host() ? ana : bia, &other = &host == &ana ? bia : ana;
  // The host can begin once the other is ready.
  other.lobby().toggle_ready();
  meeting.play(1);
  // This closes the lobby alone. The link to the room stays, and through it the new lobby learns
  // of the match.
  other.room.drop();
  host.lobby().start();
  meeting.play(1);
  opens_lobby(other, 1);
  // Opening the lobby doesn't lead into the match by itself; that takes a moment of the meeting's
  // time.
  EXPECT_FALSE(other.has_begun);
  meeting.play(0.1);
  EXPECT_TRUE(other.has_begun);

  // Now the room is left too, and the new lobby must not lead into the old match again.
  other.room.drop(), (*other.guest)->room->leave();
  opens_lobby(other, 1);
  meeting.play(1);
  EXPECT_FALSE(other.has_begun);
}

// Bia has chosen the room in the list, so she's there before she sees the lobby.
TEST_F(LobbyInRooms, tells_whoever_comes_by_the_list_that_real_players_are_there) {
  Player& ana = comes("Ana", 1);
  ASSERT_TRUE(is_in_room(ana));
  Guest& bia = meeting.guest("Bia");
  const std::string anas_room = (*ana.guest)->room->room_id();
  // She enters through the link, with no lobby open yet.
  EXPECT_TRUE(meeting.answer(bia->room->enter({.kind = RoomWish::BY_NUMBER, .target = anas_room})).entered);
  const Own<LobbyRoom> lobby(LobbyRoom::Surroundings{meeting.time(), random, maps, *bia->game, *bia->room});
  std::string told;
  // The listener comes after the lobby was made, so the greeting has to wait for it; said in the
  // constructor, it would be lost.
  files.app().stage.listen(lobby->said, [&](const std::string& text, std::optional<Seat>) { told += text; });
  meeting.play(0.1);
  EXPECT_NE(told.find("Jogadores reais conectados"), told.npos);
}

TEST_F(LobbyInRooms, shows_at_once_what_was_asked_for_and_keeps_it_against_older_news) {
  Player &ana = comes("Ana", 2), &bia = comes("Bia", 2);
  ASSERT_TRUE(is_in_room(ana) && is_in_room(bia));
  meeting.play(1);
  Player &host = ana.lobby().is_host() ? ana : bia, &other = &host == &ana ? bia : ana;
  // The size is the host's to choose, and from anybody else it changes nothing.
  other.lobby().set_team_size(4);
  EXPECT_EQ(other.match().match_team_size, 2);

  // From here on the host's words take up to a second, so what comes in may still speak of the old
  // size of 2.
  host.guest->net.most_latency = 1;
  host.lobby().set_team_size(3);
  for (int i = 0; i < 10; ++i) {
    other.lobby().toggle_ready();  // which is news to the host
    meeting.play(0.4);
    EXPECT_EQ(host.match().match_team_size, 3);
    // Unready at first, so ready after the first toggle (i = 0), unready after the second, and so
    // on.
    EXPECT_EQ(other.match().local_player().is_ready, i % 2 == 0);
  }
  EXPECT_EQ(other.match().match_team_size, 3);
}

// Two players have been left alone in their rooms, and find each other. Whoever has opened a room himself
// stays there.
TEST_F(LobbyInRooms, brings_together_who_would_wait_alone) {
  // A team size of 1 makes rooms for two, so the four fill two rooms. When Bia and Davi leave, Ana
  // and Caio are each alone.
  Player &ana = comes("Ana", 1), &bia = comes("Bia", 1), &caio = comes("Caio", 1), &davi = comes("Davi", 1);
  for (Player* it : {&ana, &bia, &caio, &davi}) ASSERT_TRUE(is_in_room(*it));
  for (Player* it : {&bia, &davi}) it->lobby().leave();
  Guest& enzo = meeting.guest("Enzo");
  ASSERT_TRUE(meeting.answer(enzo->room->enter({.kind = RoomWish::NEW_ROOM})).entered);
  Player& waits = comes(enzo, 1);
  const std::string enzos_room = enzo->room->room_id();
  // Long enough for a lonely player to be led to another one.
  meeting.play(25);
  EXPECT_EQ((*caio.guest)->room->room_id(), (*ana.guest)->room->room_id());
  for (const Player* it : {&ana, &caio}) EXPECT_EQ(Rosters::people((*it->guest)->game->next_match), 2);
  // Enzo waits alone as well, but he asked for a new room, so he neither moves nor is joined by
  // the others.
  EXPECT_EQ(enzo->room->room_id(), enzos_room);
  EXPECT_EQ(Rosters::people(waits.match()), 1);
}

// A seat in a room of the old size is already on its way to her.
TEST_F(LobbyInRooms, finds_a_room_of_the_size_that_was_chosen_last) {
  Player& bia = comes("Bia", 1);
  ASSERT_TRUE(is_in_room(bia));
  Guest& guest = meeting.guest("Ana");
  // With both at 1, a word takes exactly one second in either direction.
  guest.net.least_latency = guest.net.most_latency = 1;
  Player& ana = comes(guest, 1);
  // Her question has arrived after 1 s, and the answer, a seat with Bia, needs another. The new
  // size is chosen in between.
  meeting.play(1.5);
  ana.lobby().set_team_size(3);
  ASSERT_TRUE(is_in_room(ana));
  // She sits in a room of her own size and not in Bia's, where Bia is the host.
  EXPECT_TRUE(ana.lobby().is_host());
  EXPECT_EQ(ana.match().match_team_size, 3);
  EXPECT_FALSE(bia.match().is_online_room_match);  // she is alone again
}

// What can be chosen, each time something else, and how any phone shows it.
struct Choice {
  const char* what;
  // Whose choice it is: the host's, the other player's, or either's.
  enum { HOST, GUEST, BOTH } who;
  // time runs from 0 to 3 and picks the value, so that the choice made last can be told from the
  // one before.
  std::function<void(Player&, int time)> choose;
  // Reads the choice from a match and a seat in it, so the same function serves for the phone of
  // the one who chose and for the others.
  std::function<std::string(const NextMatch&, const RosterEntry& entry)> shown;
};
// Size, for example, goes 2, 3, 4, 2 over the times 0 to 3, and the outfit 0, 1, 1, 0. Readiness
// has to stay last, since the test below finds it by its place.
const Choice CHOICES[] = {
    {"size",
     Choice::HOST,
     [](Player& it, int time) { it.lobby().set_team_size(2 + time % 3); },
     [](auto& match, auto&) { return std::to_string(match.match_team_size); }},
    {"rules",
     Choice::HOST,
     [](Player& it, int time) { it.lobby().set_rule_mode(MatchRuleMode((1 + time) % 3)); },
     [](auto& match, auto&) { return name_of(match.match_rule_mode); }},
    {"map",
     Choice::HOST,
     [](Player& it, int) { it.lobby().select_next_map(); },
     [](auto& match, auto&) { return match.selected_map; }},
    {"mobile",
     Choice::BOTH,
     [](Player& it, int time) { (*it.guest)->game->select_character(MobileId::all()[size_t(3 + time)]); },
     [](auto&, auto& entry) { return entry.character_id->id; }},
    {"first item",
     Choice::BOTH,
     [](Player& it, int time) {
       (*it.guest)->game->set_battle_item_slot(0, BattleItemId::all()[size_t(2 + time)]);
     },
     [](auto&, auto& entry) { return BattleItems::texts_of(entry.battle_items)[0]; }},
    {"outfit",
     Choice::BOTH,
     [](Player& it, int time) { (*it.guest)->game->set_avatar_gender(Gender((1 + time) / 2 % 2)); },
     [](auto&, auto& entry) { return name_of(entry.avatar_loadout.gender); }},
    {"readiness",
     Choice::GUEST,
     [](Player& it, int) { it.lobby().toggle_ready(); },
     [](auto&, auto& entry) { return entry.is_ready ? "yes" : "no"; }},
};

// They choose twice while their room is still looked for, and twice in it. An answer takes two seconds.
TEST(SlowLobbies, show_everybody_what_each_has_chosen_last) {
  for (const Meeting::Way server : {Meeting::SHORT_CUT, Meeting::FOREIGN_SERVER, Meeting::ECHOING_SERVER}) {
    Room room(server);
    // What a player's own phone showed right after the last choice of each kind. The players are
    // in a list, so their addresses hold.
    std::map<std::pair<Player*, const Choice*>, std::string> wanted;
    const auto changes_mind = [&](Player& it, int time) {
      // The first player is the host. This is the role whose choices the player can't make; BOTH
      // never equals it.
      const auto others = &it == &room.players.front() ? Choice::GUEST : Choice::HOST;
      for (const int now : {time, time + 1})
        for (const Choice& choice : CHOICES) {
          if (choice.who == others) continue;
          const auto seen = [&] { return choice.shown(it.match(), it.match().local_player()); };
          const std::string before = seen();
          // 0.1 s is far less than a word takes, so what is read next is the phone's own view and
          // no answer from the server.
          choice.choose(it, now), room.meeting.play(0.1);
          wanted[{&it, &choice}] = seen();
          // At the time 2 the outfit is the same as at 1, since 3 / 2 and 2 / 2 both give 1. At 0
          // and 1 the second player is still alone, and her readiness can't change. So something
          // new is certain at 3 alone.
          if (now == 3) EXPECT_NE(seen(), before) << choice.what;
        }
    };
    const auto expect_so = [&] {
      for (const auto& [choice, last] : wanted)
        for (Player& sees : room.players) {
          const std::string& nickname = (*choice.first->guest)->game->player_nickname;
          // Found by name, so it doesn't matter in which seat a player sits.
          const auto entry = std::ranges::find(sees.match().seats, nickname, &RosterEntry::nickname);
          // On failure this leaves the lambda and not the test.
          ASSERT_NE(entry, sees.match().seats.end());
          EXPECT_EQ(choice.second->shown(sees.match(), *entry), last)
              << nickname << "'s " << choice.second->what << ", server " << int(server);
        }
    };
    for (const char* name : {"Ana", "Bia"}) {
      Guest& guest = room.meeting.guest(name);
      guest.net.least_latency = guest.net.most_latency = 1;
      // The first player starts from the defaults; the second takes over the first one's size and
      // rules.
      const NextMatch hosts = room.players.empty() ? NextMatch() : room.players.front().match();
      guest->game->next_match.match_rule_mode = hosts.match_rule_mode;  // so that she finds it
      Player& it = room.comes(guest, hosts.match_team_size);
      // The first player makes 6 choices twice, 0.1 s each: 1.2 s, so all fall before the first
      // answer can come.
      changes_mind(it, 0);
      ASSERT_TRUE(room.is_in_room(it));
      room.meeting.play(5);
    }
    const Choice& readiness = CHOICES[std::size(CHOICES) - 1];
    wanted.erase({&room.players.back(), &readiness});  // whoever is alone is always ready
    expect_so();
    // Times 2 and 3, now with both in the room.
    for (Player& it : room.players) changes_mind(it, 2);
    room.meeting.play(5);
    expect_so();
  }
}

std::string shown(const NextMatch& match, Seat seat) {
  const RosterEntry& entry = match.seats[seat];
  std::string all = format_text("{} {} {}", entry.nickname, entry.character_id->id, entry.is_ready);
  for (const std::string& item : BattleItems::texts_of(entry.battle_items)) all += " " + item;
  return all;
}
// The map is handed in, because a player's choice and the map his lobby shows are read from
// different places.
std::string settings(const NextMatch& match, const std::string& map) {
  return format_text("{} {} {}", match.match_team_size, name_of(match.match_rule_mode), map);
}
// What this player alone decides, as his phone shows it.
std::string chosen(Player& it) {
  // His own seat, and for the host the size, rules and map as well, since nobody else can change
  // those.
  return shown(it.match(), it.match().local_player_slot_idx) +
         (it.lobby().is_host() ? settings(it.match(), it.match().selected_map) : "");
}
std::string all_shown(Player& it) {
  std::string all = settings(it.match(), it.lobby().map());
  // Empty seats are left out, the others follow in order, so two phones give the same text just
  // when they show the same lobby.
  for (const Seat seat : ALL_SEATS)
    if (it.match().plays(seat)) all += ", " + shown(it.match(), seat);
  return all;
}

constexpr int ROOMS = 6;  // --gtest_shuffle --gtest_repeat brings others

// Two to eight people change their minds quickly, from the moment in which they look for a room, and each
// word takes up to a second. Nobody sees what he has chosen change by itself. In the end all see the same,
// and that is played.
TEST_F(LobbyInRooms, comes_to_rest_as_each_has_chosen) {
  constexpr const char* NAMES[] = {"Ana", "Bia", "Caio", "Davi", "Enzo", "Fabi", "Gil", "Hugo"};
  for (int i = 0; i < ROOMS; ++i) {
    // Each seed has its own numbers: 0 gives the rooms 0 to 5, and 1 gives 6 to 11. The number is
    // printed on failure and decides all that follows in the room.
    const int number = ROOMS * testing::UnitTest::GetInstance()->random_seed() + i;
    SCOPED_TRACE(number);
    Room room;
    Random any{uint64_t(number)};
    // The smallest team that still seats everybody: five people need teams of (5 + 1) / 2 = 3. Any
    // smaller size would leave somebody without a seat.
    const int people = 2 + any.pick(SEATS - 1), smallest = (people + 1) / 2;
    const auto any_size = [&] { return smallest + any.pick(TEAM_SEATS + 1 - smallest); };
    std::map<Player*, std::string> last;  // chosen, by who sits in the room
    // Lets time pass and then checks that no player's own choices have been changed by news from
    // the others.
    const auto plays = [&](Seconds time) {
      room.meeting.play(time);
      for (const auto& [it, what] : last) EXPECT_EQ(chosen(*it), what);
    };
    const auto changes_mind = [&](Player& it) {
      GlobalGame& game = *(*it.guest)->game;
      LobbyRoom& lobby = it.lobby();
      // Anybody may use the first four; map, rules and size belong to the host. The pick below
      // relies on this order.
      const std::function<void()> keys[] = {
          [&] { game.select_character(MobileId::all()[size_t(any.pick(MobileId::COUNT))]); },
          [&] { game.set_battle_item_slot(0, BattleItemId::all()[size_t(any.pick(BattleItemId::COUNT))]); },
          [&] { lobby.toggle_ready(); },
          [&] { lobby.switch_team(); },
          [&] { lobby.select_next_map(); },
          [&] { lobby.set_rule_mode(MatchRuleMode(any.pick(3))); },
          [&] { lobby.set_team_size(any_size()); }};
      const auto& key = keys[any.pick(&it == &room.players.front() ? 7 : 4)];
      // The same key up to four times, faster than the answers come back.
      for (int taps = 1 + any.pick(4); taps > 0; --taps) {
        key();
        // Noted before time passes, as the player's own phone has to show the choice at once.
        // Players who aren't in the room yet have no entry and aren't checked.
        if (last.contains(&it)) last[&it] = chosen(it);
        plays(any.between(0.05, 0.3));
      }
    };
    for (const char* name : std::span(NAMES, size_t(people))) {
      Guest& guest = room.meeting.guest(name);
      guest.net.most_latency = any.between(0, 1);
      int size = any_size();
      if (!room.players.empty()) {  // and she finds it
        const NextMatch& wanted = room.players.front().match();
        size = wanted.match_team_size;
        // A search with other rules or another size would end in another room.
        guest->game->next_match.match_rule_mode = wanted.match_rule_mode;
      }
      Player& it = room.comes(guest, size);
      changes_mind(it);
      // A last change of map during the search. Whoever becomes host must still have it on
      // entering the room.
      it.lobby().select_next_map();
      const std::string map = it.match().selected_map;
      ASSERT_TRUE(room.is_in_room(it));
      if (it.lobby().is_host()) EXPECT_EQ(it.match().selected_map, map);
      // From here on plays() watches this player too.
      last[&it] = chosen(it);
      plays(2);
    }
    for (int minds = 0; minds < 4 * people; ++minds)
      changes_mind(*std::next(room.players.begin(), any.pick(people)));
    // A word takes a second at most, so the last choices have long gone round.
    plays(5);
    Player& host = room.players.front();
    for (Player& it : room.players) EXPECT_EQ(all_shown(it), all_shown(host));
    // If two phones kept correcting each other, this count would go on growing though both show
    // the same.
    const size_t heard = host.guest->net.heard->size();
    plays(3);
    EXPECT_EQ(host.guest->net.heard->size(), heard);  // nobody has anything more to say

    for (Player& it : room.players)
      if (!it.match().local_player().is_ready) it.lobby().toggle_ready();
    ASSERT_TRUE(room.meeting.until([&] { return host.lobby().are_all_active_players_ready(); }));
    // Taken after all are ready, since readiness is part of the text. The match that begins has to
    // match it on each phone.
    const std::string all = all_shown(host);
    host.lobby().start();
    ASSERT_TRUE(room.meeting.until([&] { return std::ranges::all_of(room.players, &Player::has_begun); }));
    for (Player& it : room.players) EXPECT_EQ(all_shown(it), all);
  }
}

TEST_F(LobbyInRooms, begins_also_when_its_host_does_nothing) {
  // Four people fill the two teams of 2, so no bots are needed.
  for (const char* name : {"Ana", "Bia", "Caio", "Davi"}) ASSERT_TRUE(is_in_room(comes(name, 2)));
  Player& ana = players.front();
  ASSERT_TRUE(ana.lobby().is_host());
  ana.lobby().select_map("random");
  for (Player& it : players)
    if (&it != &ana) it.lobby().toggle_ready();
  // Everybody but the host is ready, and she never calls start(): the match has to begin by itself
  // within this time.
  meeting.play(65);
  std::optional<MatchSetup> first;
  for (Player& it : players) {
    EXPECT_TRUE(it.has_begun);
    const MatchSetup setup = take_match_setup(*(*it.guest)->game, random);
    // The first phone's setup is the measure for the others. The map was left to chance, so equal
    // maps mean that it was drawn once for all.
    if (!first) first = setup;
    EXPECT_EQ(setup.map, first->map);
    EXPECT_EQ(setup.spawn_x_list, first->spawn_x_list);
  }
}

TEST_F(LobbyInRooms, nine_gather_for_eight_seats_and_begin_the_same_match) {
  // A team size of 4 gives eight seats, and these eight fill them.
  for (const char* name : {"Ana", "Bia", "Caio", "Davi", "Enzo", "Fabi", "Gil", "Hugo"})
    ASSERT_TRUE(is_in_room(comes(name, 4)));
  // Counts along the list. Erasing one player leaves the references to the others valid.
  const auto player = [&](int number) -> Player& { return *std::next(players.begin(), number); };
  Player &ana = player(0), &enzo = player(4), &gil = player(6);
  ASSERT_TRUE(ana.lobby().is_host());
  ana.lobby().select_map("random");
  meeting.play(1);

  EXPECT_TRUE(ana.lobby().execute_host_kick_command("enzo").ok());
  EXPECT_TRUE(meeting.until([&] { return enzo.was_thrown_out; }));
  // The lobby is closed before its player is erased. After that, enzo refers to nothing and must
  // not be used.
  enzo.room.drop();
  players.erase(std::next(players.begin(), 4));
  // He gets the seat that has just become free, and goes to the end of the list.
  ASSERT_TRUE(is_in_room(comes("Igor", 4)));

  // The lobby works on the guest's game, so it closes before that game is killed.
  gil.room.drop();
  gil.guest->kill_game();
  gil.guest->start_game();
  // The restarted game has to find its way back into the room by itself, before a lobby is opened.
  EXPECT_TRUE(meeting.answer((*gil.guest)->room->enter({.kind = RoomWish::LAST_ROOM})).entered);
  opens_lobby(gil, 4);
  ana.guest->net.cut();  // and somebody else is the host, until she's back
  meeting.play(5);
  ana.guest->net.mend();
  ASSERT_TRUE(is_in_room(ana));
  meeting.play(2);
  // Everybody must agree on it: Ana is the host again, and no other phone still thinks so of
  // itself.
  for (Player& it : players) ASSERT_EQ(it.lobby().is_host(), &it == &ana);

  for (Player& it : players)
    if (!it.lobby().is_host() && !it.match().local_player().is_ready) it.lobby().toggle_ready();
  EXPECT_TRUE(meeting.until([&] { return ana.lobby().are_all_active_players_ready(); }));
  // Ana chose "random"; this is the map her lobby shows for it, and the others must show the same.
  const std::string island = ana.lobby().map();
  for (Player& it : players) EXPECT_EQ(it.lobby().map(), island);
  ana.lobby().start();
  EXPECT_TRUE(meeting.until([&] { return std::ranges::all_of(players, &Player::has_begun); }));

  SeatSet taken;
  const MatchSetup first = take_match_setup(*(*ana.guest)->game, random);
  EXPECT_EQ(first.map, island);
  for (Player& it : players) {
    // Ana's setup has been taken above and is used again, so it is taken once from each game.
    const MatchSetup setup = &it == &ana ? first : take_match_setup(*(*it.guest)->game, random);
    EXPECT_EQ(setup.map, island);
    EXPECT_EQ(setup.seed, first.seed);
    EXPECT_EQ(setup.team_size, 4);
    EXPECT_EQ(setup.spawn_x_list, first.spawn_x_list);
    for (const Seat seat : ALL_SEATS) EXPECT_EQ(setup.seats[seat].nickname, first.seats[seat].nickname);
    taken.add(*setup.local_seat);
  }
  // Eight players and eight seats: the set is complete only if no two phones claim the same one.
  EXPECT_EQ(taken, SeatSet::all());
}

}  // namespace
