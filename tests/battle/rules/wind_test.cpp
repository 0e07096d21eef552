/*
 * Checks that the wind follows from its seed alone, how long it stays and when a change is
 * announced. Every device draws its own wind, so two objects with equal seeds and equal calls must
 * agree after each step. The tests therefore run over many seeds, or compare with fixed values.
 */
#include "battle/rules/wind.h"

#include <gtest/gtest.h>

namespace {

// The condition lowers the count before the body uses it, so 3 adds seats 2, 1 and 0, and 0 gives
// an empty set.
SeatSet first(int players) {
  SeatSet seats;
  while (players-- > 0) seats.add(Seat(players));
  return seats;
}

TEST(Wind, is_never_twice_the_same) {
  int calms = 0;
  double strongest = 0;
  for (int64_t seed = 1; seed <= 60; ++seed) {
    Wind wind(seed, 115, 4), equal(seed, 115, 4);
    // Far from any real wind, so that the first comparison passes.
    Vec last = {1e6, 0};
    wind.advance_turn_wind(first(2), Seat{0});
    equal.advance_turn_wind(first(2), Seat{0});
    for (int roll = 0; roll < 200; ++roll) {
      EXPECT_GT((wind.current_wind() - last).length(), 0.5);
      strongest = std::max<double>(strongest, wind.current_wind().length());
      last = wind.current_wind();
      // Counts calms. They do occur, but never two in a row, since neighbouring winds differ by
      // more than 0.5.
      calms += last == Vec();
      wind.roll_wind();
      equal.roll_wind();
      EXPECT_EQ(wind.current_wind(), equal.current_wind());
    }
  }
  EXPECT_GT(calms, 0);
  EXPECT_NEAR(strongest, 115, 0.01);
}

// Each phone draws it by itself, and some may have an older version of the game.
TEST(Wind, follows_from_the_rooms_seed) {
  Wind wind(2026, 115, 4);
  for (const Vec drawn : {Vec(39.9, -19.1), Vec(66.8, -34.5), Vec(-65.5, -65.9)}) {
    wind.randomize_wind();
    EXPECT_NEAR(wind.current_wind().x, drawn.x, 0.1);
    EXPECT_NEAR(wind.current_wind().y, drawn.y, 0.1);
  }
}

TEST(Wind, stays_for_at_least_six_turns_and_until_everybody_has_played_in_it) {
  for (const int players : {2, 3, 8})
    for (int64_t seed = 1; seed <= 40; ++seed) {
      Wind wind(seed, 115, players);
      const SeatSet alive = first(players);
      wind.advance_turn_wind(alive, Seat{0});
      int since = 0;
      for (int turn = 0; turn < 100; ++turn) {
        const Vec before = wind.current_wind();
        ++since;
        if (!wind.advance_turn_wind(alive, Seat(turn % players))) {
          EXPECT_EQ(wind.current_wind(), before);
          EXPECT_LE(since, 12);
          continue;
        }
        // The wind may change only after whole rounds, and by the twelfth turn at the latest. That
        // allows 6, 8, 10 or 12 turns for two players, 6, 9 or 12 for three, and just 8 for eight.
        EXPECT_GE(since, 6);
        EXPECT_EQ(since % players, 0);
        since = 0;
      }
    }
}

TEST(Wind, of_a_peer_is_news_only_if_it_differs) {
  Wind wind(1, 115, 2);
  wind.set_wind_authoritative({30, 0});
  EXPECT_EQ(wind.get_classic_wind_display_value(), 7);
  struct Listener : Living {
    int heard = 0;
    Listener(Schedule& schedule, const Wind& wind) : Living(schedule) {
      listen(wind.wind_changed, [this](Vec) { ++heard; });
    }
  };
  Schedule schedule;
  const Own<Listener> listener{schedule, wind};
  // A difference of 1 is taken over silently, NaN is ignored, and the difference of 2 further down
  // is announced.
  wind.set_wind_authoritative({31, 0});
  wind.set_wind_authoritative({NAN, 0});
  EXPECT_EQ(listener->heard, 0);
  EXPECT_EQ(wind.current_wind(), Vec(31, 0));
  wind.set_wind_authoritative({33, 0});
  EXPECT_EQ(listener->heard, 1);
}

}  // namespace
