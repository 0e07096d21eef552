#pragma once

#include "avatar/pilot_composer.h"

// Square pictures that stand for one item: in the shop's cards, and wherever a purchase shows.
class ItemIcons {
 public:
  ItemIcons(PictureCache& pictures, ItemFitter& items, PilotComposer& pilots)
      : _pictures(pictures), _items(items), _pilots(pilots) {}

  SharedImage get_item_icon_texture(AvatarItemId);
  // A card in two layers: a pilot without any items, and beside him a badge with this one. A back item is
  // worn, too, and lies alone in the first layer, which is null for all others.
  SharedImage get_item_paperdoll_card_back_only_texture(AvatarItemId, Gender = Gender::MALE);
  SharedImage get_item_paperdoll_card_fg_texture(AvatarItemId, Gender = Gender::MALE);

 private:
  SharedImage load_drawn_icon(AvatarItemId), load_art(AvatarItemId);

  PictureCache& _pictures;
  ItemFitter& _items;
  PilotComposer& _pilots;
};
