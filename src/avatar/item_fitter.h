#pragma once

#include "avatar/picture_cache.h"

struct ItemWearInfo {
  AvatarItemId item;
  bool hide_base_hair = false;
  bool has_back_sublayer = false;
  bool hide_base_brim = false;  // a face item that doesn't fit under the brim of the cadet's cap
};

struct ItemPicture {
  AvatarItemId id;
  SharedImage image = nullptr;
  bool is_dedicated_female = false;
  bool brimless = false;  // the cadet's head without the brim of his cap
};

// Finds an item's picture for a gender and fits it to the pilot's canvas. Art of the canvas' own size is
// taken as it was drawn; any other is placed by its content.
class ItemFitter {
 public:
  enum class Slot : uint8_t { HEAD, BODY, FACE, BACK, BACK_FRONT };

  explicit ItemFitter(PictureCache& pictures) : _pictures(pictures) {}

  static ItemWearInfo get_avatar_wear_info(AvatarItemId);

  // Null where nothing is worn, or the art is missing.
  SharedImage get_fitted_item(AvatarItemId, Gender);
  SharedImage get_fitted_back_front(AvatarItemId back, Gender);  // what of it lies over the shoulders
  ItemPicture get_fitted_head(AvatarItemId head, AvatarItemId face, Gender);

  ItemPicture load_gender_aware_item_image(AvatarItemId, Gender);
  SharedImage load_back_front_image(AvatarItemId back);
  SharedImage apply_anatomical_item_fit(const ItemPicture&, Slot, Gender);

 private:
  ItemPicture load_head_item_for_composition(AvatarItemId head, Gender, bool hide_base_brim);

  PictureCache& _pictures;
};
