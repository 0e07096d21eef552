#pragma once

#include "menu/day_missions.h"
#include "menu/wardrobe.h"

// The player's own board, on which the game opens: his pilot in his mobile, what he has, what he can claim
// today and what he can wear.
class PlayerBoard : public Widget {
 public:
  explicit PlayerBoard(const Services&);

  static std::vector<std::string> pictures();  // that it shows at once

 private:
  struct Seat {
    MobileId mobile;
    AvatarLoadout worn;
    bool operator==(const Seat&) const = default;
  };
  Seat wanted() const;
  Task dress();  // shows the pilot as soon as he's composed
  void turn(int by);

  Part picture() override;
  Part top_bar();
  Part stage();
  Part pilot_in_mobile() const;

  const Services _services;
  Own<DayMissions> _missions;
  Own<Wardrobe> _wardrobe;
  bool _shows_wardrobe = false;

  std::optional<Seat> _seat;  // as it's shown
  Seconds _came_at = 0;
  Task _dressing;
};
