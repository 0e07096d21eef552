#pragma once

#include "kit/modals.h"
#include "kit/services.h"

// What an item is good for, what it costs, and what would be left. It can be confirmed even if it's too dear:
// then the shop says so.
class PurchaseConfirmDialog : public Modal {
 public:
  PurchaseConfirmDialog(const Services& services, AvatarItemId item) : _services(services), _item(item) {}

  Signal<> confirmed;

 private:
  Part picture() override;
  Part arena() const, bonuses() const, balance() const;

  const Services _services;
  const AvatarItemId _item;
};
