#pragma once

#include "kit/modals.h"
#include "kit/services.h"

// Unwraps the item just bought: the rarer it is, the more there is to see. It stays until it's closed.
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

// Its card, at a time since it has opened.
Part reveal_card(AvatarItemId, const Picture& icon, Seconds time, Reaction<> close);
