#pragma once

#include "kit/buttons.h"
#include "kit/services.h"

const char* title_of(AvatarSlot);  // "ÓCULOS"

// The shop's catalogue: a tab for each slot, four filters, and a card for each item. It only keeps what is
// open; all else follows from what the player owns, wears and has.
class ItemGrid : public Widget {
 public:
  static constexpr double WIDTH = 760;  // for three cards in a row

  explicit ItemGrid(const Services& services) : _services(services) {}

  void open(AvatarSlot);
  Picture icon_of(AvatarItemId) const;  // empty until it's there

  Signal<AvatarItemId> card_tapped;
  Signal<AvatarItemId> key_tapped;  // on the card: to buy the item, or to wear it

 private:
  enum Filter : uint8_t { ALL, FOR_GOLD, FOR_GEMS, OWNED };

  Task load_icons();
  bool shows(AvatarItemId) const;

  void entered() override { _loading = load_icons(); }
  Part picture() override;
  Part tab(AvatarSlot);
  Part filter(Filter, Surface lit, const Words&);
  Part card(AvatarItemId);
  Part key_of(AvatarItemId);

  const Services _services;
  AvatarSlot _slot = AvatarSlot::HEAD;
  Filter _filter = ALL;
  std::array<bool, 4> _has_icons = {};  // by slot
  Task _loading;
};
