#include "battle/flow/match_field.h"

bool MatchField::is_anything_moving() const {
  constexpr double LOST_FROM = ABYSS_Y + 20;  // after the end, nobody is told of a fall
  return shots.in_flight() > 0 || std::ranges::any_of(mobiles, [&](const auto& mobile) {
           return mobile && mobile->is_alive() && !mobile->at_rest(island()) && mobile->place().y < LOST_FROM;
         });
}
