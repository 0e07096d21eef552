#pragma once

#include "menu/day_missions.h"
#include "menu/pilot_closet.h"

// The player's own board, on which the game opens: his pilot in his mobile, what he has, what he can claim
// today and what he can wear.
class PlayerBoard : public Widget {
 public:
  explicit PlayerBoard(const Services&);

  static std::vector<std::string> pictures(int level);  // that it shows at once

 private:
  struct Seat {
    MobileId mobile;
    AvatarLoadout worn;
    bool operator==(const Seat&) const = default;
  };
  Seat wanted() const;
  Task dress();  // shows the pilot as soon as he's composed
  void turn(int by);

  void entered() override;
  Part picture() override;
  Part top_bar();
  Part stage();
  Part pilot_in_mobile() const;

  const Services _services;
  Own<DayMissions> _missions;
  Own<PilotCloset> _closet;
  bool _shows_closet = false;

  std::optional<Seat> _seat;  // as it's shown
  Seconds _came_at = 0;
  Task _dressing;
};
