#include "arena.h"

namespace {

// However the bots' thinking is cut up.
std::string play(int number, const Pace& pace) {
  constexpr MatchRuleMode MODES[] = {MatchRuleMode::SCORE, MatchRuleMode::SOLO, MatchRuleMode::TAG};
  const MatchSetup setup = draw_match_setup("mapa", MODES[number % 3], 1 + number % 4, 100 + number);
  const Own<Match> match{setup, create_fallback_map(), make_plain_bots};
  const Own<MatchRecord> record{*match};
  match->start();
  while (!match->is_over() && match->rules.turns_started() < 1000)
    if (match->think(pace)) match->step();
  record->end();
  EXPECT_TRUE(record->was_won_in_peace()) << record->line(0);
  return record->line(0);
}

TEST(WholeMatches, end_by_the_rules_and_twice_alike) {
  Random random(3);
  for (int number = 0; number < 12; ++number)
    EXPECT_EQ(play(number, AT_ONCE), play(number, [&] { return random.chance(0.7); }));
}

}  // namespace
