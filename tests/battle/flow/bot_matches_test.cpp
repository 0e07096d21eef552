/*
 * Plays the same matches with different limits on how much the bots may think in a frame, and
 * compares their records, which must be equal.
 */
#include "ai/bot_tactical_brain.h"
#include "arena.h"

namespace {

std::string play(int number, const std::function<Pace()>& pace_of_a_frame) {
  constexpr MatchRuleMode MODES[] = {MatchRuleMode::SCORE, MatchRuleMode::SOLO, MatchRuleMode::TAG};
  // Number 5, for example, gives TAG with teams of two.
  const MatchSetup setup = draw_match_setup("mapa", MODES[number % 3], 1 + number % 4, 300 + number);
  const Own<Match> match{setup, create_fallback_map(), initialize_all_match_bots};
  const Own<MatchRecord> record{*match};
  match->start();
  // A frame in which the bots haven't finished thinking makes no step, so slow thinking costs
  // frames but no match time.
  while (!match->is_over() && match->rules.turns_started() < 1000)
    if (match->think(pace_of_a_frame())) match->step();
  record->end();
  EXPECT_TRUE(record->ended_cleanly()) << record->line(0);
  return record->line(0);
}

TEST(BotMatches, are_the_same_on_slow_and_on_fast_machines) {
  Random random(3);
  const auto at_once = [] { return AT_ONCE; };
  // Each frame gets a fresh count, which says yes once and then no.
  const auto one_flight = [] { return Pace([left = 1]() mutable { return left-- > 0; }); };
  const auto now_and_then = [&] { return Pace([&] { return random.chance(0.95); }); };
  for (int number = 0; number < 6; ++number) {
    const std::string match = play(number, at_once);
    EXPECT_EQ(match, play(number, one_flight));
    EXPECT_EQ(match, play(number, now_and_then));
  }
}

}  // namespace
