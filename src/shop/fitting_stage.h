#pragma once

#include "kit/pilots.h"
#include "kit/services.h"

// A pilot alone, large, with his back item behind him.
class DressedPilot : public PilotPicture {
 public:
  DressedPilot(PilotAvatarComposer& avatars, std::function<AvatarLoadout()> worn)
      : PilotPicture(avatars, PilotAvatarComposer::SHOP_STAGE, [worn = std::move(worn)] {
          return Rider{"toy_soldier", worn()};
        }) {}

 private:
  Part picture() override;
};

// The player and his mobile on their podiums, in whatever outfit it's told. The arrows below the mobile
// choose the one for the next battle.
class FittingStage : public Widget {
 public:
  FittingStage(const Services&, std::function<AvatarLoadout()> worn);

 private:
  void turn(int by);
  Part picture() override;

  const Services _services;
  Own<DressedPilot> _pilot;
  Own<PilotInMobile> _mobile;
};
