/*
 * Cuts and mends the connections of two guests in a running match and checks what the pause tells
 * about it. The constructor seats both, starts the match and makes the pause from Ana's room, so
 * the news is told from her side. The tests then change the line and let time pass.
 */
#include "battle/online/reconnect_pause.h"

#include <gtest/gtest.h>

#include "server/meeting.h"

namespace {

struct ReconnectPauses : testing::Test {
  Meeting meeting;
  Guest &ana = meeting.guest("Ana"), &beto = meeting.guest("Beto");
  Maybe<ReconnectPause> pause;

  ReconnectPauses() {
    for (Guest* it : {&ana, &beto}) {
      EXPECT_TRUE(meeting.answer((*it)->room->enter({})).entered);
      (*it)->room->choose({.is_ready = true});
    }
    meeting.play(0.5);
    ana->room->send(RoomEvent::START_MATCH);
    meeting.play(0.5);
    for (Guest* it : {&ana, &beto}) (*it)->game->begin_match();
    pause.make(meeting.time(), *ana->room);
  }
  ConnectionNews news() { return pause.get()->news().value_or(ConnectionNews{}); }
  // The pause is stepped after each tenth of a second of the meeting, so it meets changes in the
  // order in which they happen.
  void play(Seconds time) {
    for (; time > 0; time -= 0.1) meeting.play(0.1), pause.get()->step();
  }
  void cut(Guest& guest, Seconds time = 4) { guest.net.cut(), play(time); }
  void mend(Guest& guest) {
    guest.net.mend();
    EXPECT_TRUE(meeting.until([&] { return guest->room->where() == RoomLink::IN_ROOM; }));
    play(0.2);
  }
};

TEST_F(ReconnectPauses, are_made_twice_for_each_team) {
  for (const int times : {1, 2, 3}) {
    cut(beto, 1), mend(beto);  // a tunnel that nobody notices
    EXPECT_FALSE(pause.get()->news() && news().kind != ConnectionNews::IS_BACK);
    cut(beto);
    // The first two cuts pause the match. The third is still counted and told, but the match goes
    // on and nobody is awaited.
    EXPECT_EQ(news().kind, times < 3 ? ConnectionNews::PAUSED : ConnectionNews::NOT_PAUSED);
    EXPECT_EQ(news().disconnect_number, times);
    EXPECT_EQ(news().nick, "Beto");
    EXPECT_EQ(pause.get()->awaited().empty(), times == 3);
    mend(beto);
    EXPECT_EQ(news().kind, ConnectionNews::IS_BACK);
    EXPECT_TRUE(pause.get()->awaited().empty());
  }
  play(4);
  EXPECT_FALSE(pause.get()->news());
}

TEST_F(ReconnectPauses, tell_of_ones_own_line_once_it_matters) {
  cut(ana, 1);
  EXPECT_FALSE(pause.get()->news());
  play(2.5);
  EXPECT_EQ(news().kind, ConnectionNews::LOST_OWN);
  EXPECT_NEAR(news().seconds_left, 12, 1);
  mend(ana);
  EXPECT_FALSE(pause.get()->news());

  // Beto's four seconds start the pause. Within it 0.2 s without a line are news for Ana, while
  // alone she had none after a whole second.
  cut(beto), cut(ana, 0.2);
  EXPECT_EQ(news().kind, ConnectionNews::LOST_OWN_IN_PAUSE);
  pause.get()->force_unfreeze();
  EXPECT_TRUE(pause.get()->awaited().empty());
  EXPECT_EQ(news().kind, ConnectionNews::PLAYS_ALONE);
}

TEST_F(ReconnectPauses, end_with_whoever_stays_away) {
  // He is still awaited after 44 s, but out after 44 + 5 = 49 s.
  cut(beto, 44);
  EXPECT_EQ(news().kind, ConnectionNews::PAUSED);
  play(5);
  EXPECT_EQ(news().kind, ConnectionNews::IS_OUT);
  EXPECT_TRUE(pause.get()->awaited().empty());
}

}  // namespace
