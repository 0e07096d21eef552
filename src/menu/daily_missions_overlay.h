#pragma once

#include "kit/modals.h"
#include "kit/notices.h"
#include "kit/pills.h"
#include "kit/services.h"

// What there is to do today and to collect for it, and the week's chests. All can be pressed that isn't
// collected yet: what isn't due says why.
class DailyMissionsOverlay : public Modal {
 public:
  explicit DailyMissionsOverlay(const Services& services) : _services(services), _balances(services.game) {}

  Signal<> wants_battle;  // for which a mission waits

  static std::vector<std::string> pictures();

 private:
  enum Claim : uint8_t { DAY, WHOLE_WEEK, MISSION };
  void tell(Claim, const RewardClaimResult&, const char* day_name = "");

  Part picture() override;
  Part header();
  Part week();
  Part day(int number, const WeeklyDayRow&);
  Part big_chest();
  Part mission(MissionId);
  Part key_of(MissionId);

  const Services _services;
  Own<Balances> _balances;
  Own<Toast> _toast;
};
