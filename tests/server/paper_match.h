#pragma once

#include "catalogue/seats.h"
#include "network/events.h"
#include "profile/next_match.h"

// A match that bots have played beforehand: for each turn, the events that its player's phone would send, of
// which the result is the last. Tests of server and rooms send them again, and so need no battle.
struct PaperTurn {
  Seat seat{0};
  std::vector<std::pair<RoomEvent, Record>> said = {};
};
struct PaperMatch {
  std::vector<PaperTurn> turns;
  std::string winner;  // as in MATCH_OVER
};
PaperMatch play_on_paper(MatchRuleMode, int team_size, int64_t seed);
