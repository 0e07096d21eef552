/*
 * Checks the row that a match's events pass through, from the room and from the player herself,
 * until the game takes them. Ana feeds it with hear() and say(), empties it with take_all(), and
 * collects in sent what it would send to the room. The tests rest on turn numbers and timestamps,
 * by which repeats and late events show.
 */
#include "network/match_row.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;
using enum RoomEvent;

struct Ana {
  std::vector<MatchEvent> sent;
  MatchRow row{"ana", [this](const MatchEvent& event) { sent.push_back(event); }};

  void hear(RoomEvent event, int turn, int64_t at, bool force_local = false) {
    row.hear({.event = event, .turn_number = turn, .timestamp_ms = at, .force_local = force_local});
  }
  std::vector<RoomEvent> take_all() {
    std::vector<RoomEvent> events;
    while (const auto event = row.next_event()) events.push_back(event->event);
    return events;
  }
};

TEST(MatchRows, give_each_event_once_and_ones_own_result_when_it_comes_back) {
  Ana ana;
  ana.hear(TURN_CHANGED, 1, 10);
  EXPECT_THAT(ana.take_all(), ElementsAre(TURN_CHANGED));
  ana.row.say(SHOT_FIRED, {}, 20);
  ana.row.say(SHOT_RESOLUTION, {}, 20);
  EXPECT_THAT(ana.take_all(), ElementsAre());
  // The room returns both events twice. The loop runs over a copy, so it would bear the row adding
  // to sent.
  for (int times = 0; times < 2; ++times)
    for (const MatchEvent& event : std::vector(ana.sent)) ana.row.hear(event);
  EXPECT_THAT(ana.take_all(), ElementsAre(SHOT_RESOLUTION));
  // Both were said at 20, yet the second gets a later time, which keeps their order.
  EXPECT_GT(ana.sent[1].timestamp_ms, ana.sent[0].timestamp_ms);
}

TEST(MatchRows, give_one_shot_a_turn) {
  Ana ana;
  ana.hear(TURN_CHANGED, 1, 10);
  ana.take_all();
  ana.row.say(SHOT_FIRED, {}, 20);  // for a bot, as its host; but the line is dead, and there's a new one
  // Her own shot has already counted for turn 1, so this one is dropped. Turn 2 has room for a
  // shot again.
  ana.hear(SHOT_FIRED, 1, 21);
  ana.hear(SHOT_RESOLUTION, 1, 22);
  ana.hear(TURN_CHANGED, 2, 23);
  ana.hear(SHOT_FIRED, 2, 24);
  EXPECT_THAT(ana.take_all(), ElementsAre(SHOT_RESOLUTION, TURN_CHANGED, SHOT_FIRED));
}

// After a cut the room answers with a snapshot, and the turn's events again.
TEST(MatchRows, skip_what_they_know_and_say_again_what_may_be_lost) {
  struct Case {
    const char* what;
    int turn;  // in which she comes back
    bool played_alone, was_refused;
    std::vector<RoomEvent> takes;
    size_t says_again;
  };
  for (const Case& it : {
           Case{"a short cut", 1, false, false, {}, 2},
           Case{"alone for a while", 1, true, false, {MATCH_SNAPSHOT, TURN_CHANGED}, 1},
           Case{"another turn", 2, false, false, {MATCH_SNAPSHOT, TURN_CHANGED}, 0},
           Case{"a refusal", 1, false, true, {MATCH_SNAPSHOT, TURN_CHANGED}, 0},
       }) {
    Ana ana;
    ana.hear(TURN_CHANGED, 1, 10);
    ana.take_all();
    ana.row.say(SHOT_FIRED, {}, 20);
    if (it.played_alone) ana.row.play_alone();
    // From here on, sent holds only what goes out after the return.
    ana.sent.clear();
    ana.row.come_back();
    ana.row.say(SHOT_RESOLUTION, {}, 25);  // which mustn't overtake the shot
    EXPECT_TRUE(ana.sent.empty()) << it.what;
    ana.hear(MATCH_SNAPSHOT, it.turn, 30, it.was_refused);
    // In turn 1 this is the very event she took before, with time 10. In turn 2 it's new.
    ana.hear(TURN_CHANGED, it.turn, it.turn == 1 ? 10 : 40);
    EXPECT_EQ(ana.take_all(), it.takes) << it.what;
    EXPECT_EQ(ana.sent.size(), it.says_again) << it.what;
  }
}

}  // namespace
