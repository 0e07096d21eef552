#pragma once

#include "battle/setup/rules/match_setup.h"

// Who somebody in the match is, for everybody who looks at it from here.
struct SeatPlan {
  bool plays = false;
  std::string name, label;  // "Você", and "1P • Você" on the boards
  bool is_bot = true, is_local_human = false, is_remote_human = false;
  int level = 1;
};
using SeatPlans = std::array<SeatPlan, NextMatch::SEATS>;

SeatPlans plan_seats(const MatchSetup&);

// A player who isn't in the match after all sits in the last seat of his team that is.
std::optional<int> playing_local_seat(const MatchSetup&);
