#pragma once

#include "kit/modals.h"
#include "kit/services.h"

// What one has just bought is unwrapped, with the splendour of its rarity. It stays until it's closed.
class SkinPurchaseSpotlightStage : public Modal {
 public:
  SkinPurchaseSpotlightStage(const Services&, AvatarItemId);

 private:
  void entered() override;
  Part picture() override;

  const Services _services;
  const AvatarItemId _item;
  Seconds _began = 0;
};

// The card at one moment of it.
Part reveal_card(AvatarItemId, const Picture& icon, Seconds time, Reaction<> go_on);
