#pragma once

#include "kit/modals.h"
#include "kit/pilots.h"
#include "kit/services.h"
#include "shop/rules/mobile_sheet.h"

// What each of the ten mobiles can do. The one on show is the player's choice for the next battle, at once.
class GarageModal : public Modal {
 public:
  explicit GarageModal(const Services&);

  Signal<> wants_lobby;

 private:
  MobileId mobile() const { return _services.game.profile().selected_character; }
  const AvatarLoadout& worn() const { return _services.game.get_equipped_avatar(); }
  void step(int by);
  void step_with_click(int by);  // for finger and wheel, which make no sound of their own
  Task swipe(Hold);
  Task load();

  void entered() override;
  Part picture() override;
  Part header(const MobileSheet&);
  Part hero(const MobileSheet&), stage(const MobileSheet&);
  Part arrow(int way);
  Part telemetry(const MobileSheet&) const;
  Part dock();
  Part dock_card(MobileId);

  const Services _services;
  Own<PilotInMobile> _hero;
  bool _has_all = false;  // in the dock
  Task _swipe;
};

// What one of a mobile's three shots does.
Part shot_card(MobileId, WeaponType);
