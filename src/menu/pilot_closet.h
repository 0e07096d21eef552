#pragma once

#include "kit/modals.h"
#include "kit/pilots.h"
#include "kit/services.h"

// What the pilot can wear. A tap tries something on; only the button below it buys or puts it on for good.
class PilotCloset : public Modal {
 public:
  explicit PilotCloset(const Services&);

 private:
  AvatarLoadout outfit() const;  // with what is tried on
  void open(AvatarSlot);
  void take();
  Task load_icons();

  void entered() override;
  Part picture() override;
  Part card(AvatarItemId);
  Part counter();  // where the tried item is bought

  const Services _services;
  Own<PilotInMobile> _pilot;
  AvatarSlot _slot = AvatarSlot::HEAD;
  AvatarItemId _tried;
  std::array<bool, 4> _has_icons = {};  // by slot
  Task _loading;
};
