#pragma once

#include "avatar/pilot_composer.h"

// Square pictures that stand for one item: in the shop's cards, and wherever a purchase shows.
class ItemIcons {
 public:
  ItemIcons(PictureCache& pictures, ItemFitter& items, PilotComposer& pilots)
      : _pictures(pictures), _items(items), _pilots(pilots) {}

  SharedImage get_item_icon_texture(AvatarItemId);

 private:
  PictureCache& _pictures;
  ItemFitter& _items;
  PilotComposer& _pilots;
};
