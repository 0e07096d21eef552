#pragma once

#include "catalogue/seats.h"
#include "network/events.h"
#include "profile/next_match.h"

// What a match of bots has brought, turn by turn, as each seat's phone would tell it: the result comes last.
struct PaperTurn {
  Seat seat{0};
  std::vector<std::pair<RoomEvent, Record>> said = {};
};
struct PaperMatch {
  std::vector<PaperTurn> turns;
  std::string winner;  // as a room names him
};
PaperMatch play_on_paper(MatchRuleMode, int team_size, int64_t seed);
