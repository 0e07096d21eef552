/*
 * Builds square pictures of 256 pixels for single items and keeps them in the picture cache. An
 * icon comes from the drawn set, or else from the item's art, cut to its content and centred. A
 * card has two layers of equal size, which share the pilot's place and scale so that wings or a
 * cape line up with the body when one is laid over the other.
 */
#include "avatar/item_icons.h"

namespace {

constexpr int ICON_SIZE = 256;

// Stretches both sides to the same length, so only a square source keeps its proportions.
SharedImage sized(const Image& image) {
  return std::make_shared<Image>(image.resized(ICON_SIZE, ICON_SIZE));
}

// Its content in the middle of a square, with some air around.
SharedImage icon_of(const SharedImage& item) {
  // Content of 100 by 60 gets 12 pixels of air and lies at (12, 32) in a square of 124. Small
  // content gets at least 8. With next to no content the item is returned as it is, in its own
  // size.
  const Rect content = item->visible();
  if (content.w <= 4 || content.h <= 4) return item;
  const int side = int(std::max(content.w, content.h));
  const int air = std::max(8, side * 12 / 100);
  Image square(side + 2 * air, side + 2 * air);
  square.copy(
      item->part(content), (square.width() - int(content.w)) / 2, (square.height() - int(content.h)) / 2);
  return sized(square);
}

// On a card: sizes, and where the upper left corners lie.
constexpr int PILOT = 232, PILOT_X = 12, PILOT_Y = 16;
constexpr int BADGE = 76, BADGE_X = 174, BADGE_Y = 6;

Image medallion(Colour rim) {
  constexpr double HALF = BADGE * 0.5, RIM_WIDTH = 2.2;
  constexpr Colour INNER = {0x0a1429, 0.76};
  Image disc(BADGE, BADGE);
  for (int y = 0; y < BADGE; ++y)
    for (int x = 0; x < BADGE; ++x) {
      // The radius is 38, so the rim begins 35.8 from the centre. Pixels beyond 38 aren't set,
      // which leaves the corners as the new image had them.
      const double far = (Vec(x, y) - Vec(HALF)).length();
      if (far <= HALF) disc.set(x, y, far >= HALF - RIM_WIDTH ? Colour(rim, 0.92) : INNER);
    }
  return disc;
}

// The group keeps an item's icon and its two card layers apart. Icons leave the gender at its
// default, because their art doesn't depend on it.
PictureKey key_of(PictureGroup group, AvatarItemId item, Gender gender = Gender::MALE) {
  PictureKey key = {.group = group, .variant = int(item->slot)};
  key.loadout.gender = gender;
  key.loadout.wear(item);
  return key;
}

}  // namespace

SharedImage ItemIcons::load_drawn_icon(AvatarItemId item) {
  return _pictures.load_if_any(std::string("src/assets/avatars/icons_hd/") + item->id + ".png");
}
SharedImage ItemIcons::load_art(AvatarItemId item) {
  return _pictures.load(std::string("src/assets/avatars/items/") + item->id + ".png");
}

SharedImage ItemIcons::get_item_icon_texture(AvatarItemId item) {
  return _pictures.get(key_of(PictureGroup::ITEM_ICON, item), [&]() -> SharedImage {
    if (const SharedImage drawn = load_drawn_icon(item))
      return drawn->width() == ICON_SIZE && drawn->height() == ICON_SIZE ? drawn : sized(*drawn);
    const SharedImage art = load_art(item);
    return art ? icon_of(art) : nullptr;
  });
}

SharedImage ItemIcons::get_item_paperdoll_card_back_only_texture(AvatarItemId item, Gender gender) {
  if (item->slot != AvatarSlot::BACK) return nullptr;
  return _pictures.get(key_of(PictureGroup::CARD_BACK, item, gender), [&]() -> SharedImage {
    const SharedImage back = _items.get_fitted_item(item, gender);
    if (!back) return nullptr;
    const auto card = std::make_shared<Image>(ICON_SIZE, ICON_SIZE);
    card->blend(back->resized(PILOT, PILOT), PILOT_X, PILOT_Y);
    return card;
  });
}

SharedImage ItemIcons::get_item_paperdoll_card_fg_texture(AvatarItemId item, Gender gender) {
  return _pictures.get(key_of(PictureGroup::CARD_PILOT, item, gender), [&] {
    AvatarLoadout worn = {.gender = gender};
    // Other items show on the badge alone, so the pilot stays without them.
    if (item->slot == AvatarSlot::BACK) worn.back = item;
    const SharedImage pilot = _pilots.compose_pilot_without_back(worn, PilotExpressionState::IDLE);
    const auto card = std::make_shared<Image>(ICON_SIZE, ICON_SIZE);
    card->blend(pilot->resized(PILOT, PILOT), PILOT_X, PILOT_Y);

    const SharedImage drawn = load_drawn_icon(item), badge = drawn ? drawn : load_art(item);
    // Without a picture for the badge the medallion is left out too, and the card shows just the
    // pilot.
    if (badge) {
      card->blend(medallion(item->accent), BADGE_X, BADGE_Y);
      card->blend(badge->resized(BADGE, BADGE), BADGE_X, BADGE_Y);
    }
    return card;
  });
}
