#pragma once

#include "kit/services.h"

// What the pilot can wear. A tap tries something on; only the button below it buys or puts it on for good.
class PilotCloset : public Widget {
 public:
  explicit PilotCloset(const Services&);

  AvatarLoadout outfit() const;  // with what is tried on

 private:
  void open(AvatarSlot);
  void take();
  Task load_icons();

  void entered() override;
  Part picture() override;
  Part card(AvatarItemId);
  Part counter();  // where the tried item is bought

  const Services _services;
  AvatarSlot _slot = AvatarSlot::HEAD;
  AvatarItemId _tried;
  std::array<bool, 4> _has_icons = {};  // by slot
  Task _loading;
};
