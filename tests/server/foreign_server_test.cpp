/*
 * Plays matches through a Meeting, against our server as it is and in its foreign guises. In the
 * first test three guests send a match that was played on paper: each PaperGuest takes the room's
 * events to learn how far the match is, and sends the next one if its seat, or a bot of its host,
 * is on turn. In the second, Fighters play battles on the game's maps until all are done, and what
 * they have seen is compared.
 */
#include <gmock/gmock.h>

#include "server/fighter.h"
#include "server/paper_match.h"

namespace {

constexpr int BATTLES = 2;  // --gtest_shuffle --gtest_repeat brings others

// A guest whose game sends a match from paper, and takes its events as a battle would.
struct PaperGuest {
  Guest& guest;
  const PaperMatch& paper;
  // turn counts the announced turns from 1, so the current one is paper.turns[turn - 1], and 0
  // means that none has begun.
  size_t turn = 0, told = 0;  // of this turn's events
  std::string winner = {};

  void take(const MatchEvent& event) {
    if (event.event == RoomEvent::MATCH_OVER) winner = event.payload.text("winner_team");
    if (event.event != RoomEvent::TURN_CHANGED) return (void)++told;
    // A turn that is announced while its own events are still untold is a repeat: the first
    // announcement sets told to 0, and a second one finds 0 < said.size().
    if (turn > 0 && told < paper.turns[turn - 1].said.size())
      return;  // foreign servers announce a turn twice
    told = 0;
    ASSERT_LT(turn, paper.turns.size());
    EXPECT_EQ(event.payload.number("next_slot_idx", -1, -1, 9), int(paper.turns[turn].seat)) << turn;
    ++turn;
  }
  void step() {
    RoomLink& room = *guest->room;
    while (const auto event = room.row().next_event()) take(*event);
    if (turn == 0 || !winner.empty()) return;
    const NextMatch& match = guest->game->next_match;
    const PaperTurn& now = paper.turns[turn - 1];
    const bool is_mine = match.local_player_slot_idx == now.seat;
    if (!is_mine && !(match.is_local_player_room_host() && match.seats[now.seat].is_bot)) return;
    if (told >= now.said.size()) return;
    const auto& [event, record] = now.said[told];
    // What he sends counts at once, but a result only when take hears it, so each step sends it
    // again until then.
    if (event != RoomEvent::SHOT_RESOLUTION) ++told;
    room.send(event, record);
    if (event == RoomEvent::SHOT_RESOLUTION)
      room.send(RoomEvent::TURN_END, Record().set("slot_idx", int(now.seat)));
  }
};

// Sign-in, room, chat and a match, though the server uses other names and lacks what only ours tells.
TEST(ForeignServers, can_be_played_on) {
  // Three guests in two teams of two leave one seat to a bot, whose events the room's host sends.
  const PaperMatch paper = play_on_paper(MatchRuleMode::SOLO, 2, 3);
  for (const Meeting::Way way : {Meeting::SHORT_CUT, Meeting::FOREIGN_SERVER, Meeting::ECHOING_SERVER}) {
    SCOPED_TRACE(int(way));
    Meeting meeting(1, way);
    std::list<PaperGuest> guests;
    for (const char* name : {"Ana", "Bia", "Caio"}) {
      Guest& guest = meeting.guest(name);
      EXPECT_TRUE(guest->account->is_signed_in());
      guest->game->next_match.match_team_size = 2;
      guest->game->next_match.match_rule_mode = MatchRuleMode::SOLO;
      EXPECT_TRUE(meeting.answer(guest->room->enter({})).entered);
      guest->room->choose({.is_ready = true});
      guests.push_back({guest, paper});
    }
    Guest &ana = guests.front().guest, &bia = std::next(guests.begin())->guest;
    bia->social.chat->say("Oi, Ana!");
    meeting.play(0.1);
    ASSERT_FALSE(ana->social.chat->lines(Chat::ROOM).empty());
    EXPECT_EQ(ana->social.chat->lines(Chat::ROOM).back().nickname, "Bia");
    // Her own line counts once, even if the server returns it to her.
    EXPECT_EQ(bia->social.chat->count(Chat::ROOM), 1);

    ana->room->send(RoomEvent::START_MATCH);
    const auto is_over = [](const PaperGuest& it) { return !it.winner.empty(); };
    meeting.until([&] {
      for (PaperGuest& guest : guests) guest.step();
      return std::ranges::all_of(guests, is_over);
    });
    for (const PaperGuest& guest : guests) EXPECT_EQ(guest.winner, paper.winner) << guest.turn;
    // With SHORT_CUT the phone hears keeps_row and neither of the others; with the two foreign
    // servers it is the other way round.
    for (const auto& [word, is_ours] :
         {std::pair("keeps_row", true), {"access_token", false}, {"remote_shot_fired", false}})
      EXPECT_EQ(ana.net.heard->find(word) != std::string::npos, is_ours == (way == Meeting::SHORT_CUT))
          << word;
  }
}

// Its results name no winner, and lack much of what ours tell. While no connection breaks, all see one match.
TEST(ForeignServers, lead_whole_battles_to_one_end) {
  const auto resources = resources_of_the_game();
  MapLoader maps(*resources);
  for (int i = 0; i < BATTLES; ++i) {
    // Different seeds share no number: seed 5 brings 10 and 11, seed 6 brings 12 and 13. One of
    // the two is odd, so both kinds of foreign server have their turn.
    const int number = BATTLES * testing::UnitTest::GetInstance()->random_seed() + i;
    SCOPED_TRACE(number);
    const int size = 1 + number % TEAM_SEATS;
    Meeting meeting(uint64_t(number), number % 2 ? Meeting::ECHOING_SERVER : Meeting::FOREIGN_SERVER);
    const std::list<Own<Fighter>> fighters = start_match(
        meeting,
        maps,
        {.people = std::min(2 * size, 3), .team_size = size, .mode = MatchRuleMode(number % 3)},
        uint64_t(number));
    const auto is_done = [](const Own<Fighter>& it) { return it->is_done(); };
    for (Seconds time = 0; time < 3600 && !std::ranges::all_of(fighters, is_done); time += 1) meeting.play(1);
    for (const Own<Fighter>& it : fighters)  // a turn may begin before the server has told its weather
      for (auto& [turn, moment] : it->turns) moment.wind = {}, moment.phase = {};
    expect_alike(fighters);
    for (const Own<Fighter>& it : fighters) EXPECT_TRUE(it->winner) << it->name;
  }
}

}  // namespace
