#pragma once

#include "kit/pilots.h"
#include "menu/day_missions.h"
#include "menu/pilot_closet.h"

// The player's own board, on which the game opens: his pilot in his mobile, what he has, what he can claim
// today and what he can wear.
class PlayerBoard : public Widget {
 public:
  explicit PlayerBoard(const Services&);

  static std::vector<std::string> pictures(int level);  // that it shows at once

 private:
  void turn(int by);
  void play();

  void entered() override;
  Part picture() override;
  Part top_bar();
  Part stage();

  const Services _services;
  Own<DayMissions> _missions;
  Own<PilotCloset> _closet;
  Own<PilotInMobile> _pilot;
  bool _shows_closet = false;
};
