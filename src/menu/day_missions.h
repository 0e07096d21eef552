#pragma once

#include "kit/modals.h"
#include "kit/services.h"

inline const Picture CLOSED_CHEST = {"src/assets/ui/missions/chest_day_closed.png"},
                     OPEN_CHEST = {"src/assets/ui/missions/chest_day_open_glow.png"};

// What there is to do today and to claim for it, and the week's chests.
class DayMissions : public Modal {
 public:
  explicit DayMissions(const Services& services) : _services(services) {}

 private:
  void tell(const RewardClaimResult&);
  Part picture() override;
  Part mission(MissionId);
  Part chest(int day, const WeeklyDayRow&);

  const Services _services;
};
