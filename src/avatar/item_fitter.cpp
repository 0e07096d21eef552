/*
 * Turns an item id into a picture of canvas size. Each request picks a file by item and gender,
 * then passes through apply_anatomical_item_fit, which returns the art untouched or keeps a fitted
 * copy in the shared picture cache. Fitting measures the visible content, chooses a Fit for the
 * slot and redraws the picture on an empty canvas. A missing picture travels the whole path as
 * null. The face item matters for heads too, since it decides whether the cap is loaded with its
 * brim.
 */
#include "avatar/item_fitter.h"

#include "avatar/item_traits.h"
#include "avatar/layers.h"

namespace {

bool is_bare(AvatarItemId item) {
  return item == "face_none" || item == "back_none";
}
bool is_canvas(const Image& image) {
  return image.width() == PILOT_CANVAS_SIZE && image.height() == PILOT_CANVAS_SIZE;
}

// Applied in this order: the crop in the picture's own pixels, the scaling about HEAD_PIVOT, then
// the shift, which isn't scaled itself.
struct Fit {  // in pixels of the canvas
  int dx = 0, dy = 0;
  double scale = 1;
  int crop_y = 0;  // nothing is left from there on down. 0: all
};
constexpr Vec HEAD_PIVOT = {230, 192};  // items are scaled about it

constexpr Fit KITSUNE_MASK = {2 * PILOT_COORD_SCALE, -1 * PILOT_COORD_SCALE, 1.01};

int round_within(double value, int low, int high) {
  return std::clamp(int(std::lround(value)), low, high);
}

// Art of a foreign size is moved by its content towards where its kind of item belongs on the canvas, but
// only so far: the numbers are that place, and the shortest and the longest way there.
Fit fit_by_content(Rect content, const ItemPicture& item, ItemFitter::Slot slot, Gender gender) {
  using Slot = ItemFitter::Slot;
  const double x = content.x + content.w / 2, y = content.y + content.h / 2;
  const double top = content.y, bottom = content.y + content.h;
  const bool female = gender == Gender::FEMALE;
  Fit fit;
  switch (slot) {
    case Slot::BACK:
      // A centre at y = 200 moves down by 32; one at 150 would need 82 and stops at 48.
      if (y < 216) fit.dy = round_within(232 - y, 16, 48);
      if (x < 184) fit.dx = round_within(192 - x, 8, 24);
      break;
    case Slot::FACE: {
      const Vec eyes = female ? Vec(257, 185) : Vec(259, 183);
      if (x < 247 || x > 272) fit.dx = round_within(eyes.x - x, -32, 36);
      // A woman's item that is already at a good height still gets a nudge of 2 left and 2 down,
      // on top of any dx from above: a centre at (240, 200) gives dx = 17 - 2 = 15 and dy = 2.
      if (y < 177 || y > 219)
        fit.dy = round_within(eyes.y - y, -28, 32);
      else if (female)
        fit.dx -= 2, fit.dy += 2;
      break;
    }
    case Slot::HEAD:
      // The cap with its brim stays where it is, whereas the brimless one is fitted like other
      // heads.
      if (item.id == "head_default" && !item.brimless) break;
      if (content.h > 280 && bottom > 260) {
        fit.crop_y = 240;
      } else if (content.h < 172 && bottom <= 240) {
        // A height of 170 gives 192 / 170 = 1.13; from about 165 down it is 1.16. The shift below
        // uses the bottom before scaling, so a bottom at 228 adds 8.
        fit.scale = std::clamp(192 / std::max(content.h, 120.f), 1.04f, 1.16f);
        if (bottom < 232) fit.dy = round_within(236 - bottom, 0, 12);
      }
      break;
    case Slot::BODY:
      // Only upwards: a top at 240 rises by 24, one at 260 by the full 32.
      if (item.id != "body_default" && top > 228) fit.dy = round_within(216 - top, -32, 0);
      break;
    case Slot::BACK_FRONT:
      break;
  }
  return fit;
}

// Fades alpha over the last 8 rows before crop_y, so that the cut has no hard edge: with 240, row
// 232 keeps all of it and row 239 an eighth. The early return keeps subspan within the pixels.
void crop_below(Image& image, int crop_y) {
  constexpr int SOFT = 8;
  if (crop_y >= image.height()) return;
  const auto pixels = image.bytes();
  const size_t row = size_t(image.width()) * 4;
  for (int y = std::max(0, crop_y - SOFT); y < crop_y; ++y)
    for (size_t alpha = size_t(y) * row + 3; alpha < size_t(y + 1) * row; alpha += 4)
      pixels[alpha] = uint8_t(std::lround(pixels[alpha] * double(crop_y - y) / SOFT));
  std::ranges::fill(pixels.subspan(size_t(crop_y) * row), 0);
}

SharedImage fitted(const Image& source, const Fit& fit) {
  Image picture = source;
  if (fit.crop_y > 0) crop_below(picture, fit.crop_y);
  const auto canvas = std::make_shared<Image>(PILOT_CANVAS_SIZE, PILOT_CANVAS_SIZE);
  if (fit.scale == 1) {
    canvas->copy(picture, fit.dx, fit.dy);
    return canvas;
  }
  // Only the visible part is resized, and its corner moves away from the pivot by the same factor:
  // at 1.01, x = 130 lands on 230 - 101 = 129, before dx.
  const Rect content = picture.visible();
  if (content.w <= 2 || content.h <= 2) return canvas;
  const auto grown = [&fit](double length) { return std::max(1, int(std::lround(length * fit.scale))); };
  const auto moved = [&fit](double from, double pivot) {
    return int(std::lround(pivot + (from - pivot) * fit.scale));
  };
  canvas->copy(
      picture.part(content).resized(grown(content.w), grown(content.h)),
      moved(content.x, HEAD_PIVOT.x) + fit.dx,
      moved(content.y, HEAD_PIVOT.y) + fit.dy);
  return canvas;
}

std::string path_of(const char* folder, AvatarItemId item) {
  return std::string("src/assets/avatars/") + folder + "/" + item->id + ".png";
}

}  // namespace

ItemWearInfo ItemFitter::get_avatar_wear_info(AvatarItemId item) {
  return {
      .item = item,
      .hide_base_hair = has(item, HIDES_HAIR),
      .has_back_sublayer = has(item, BACK_LAYER) || (item->slot == AvatarSlot::BACK && !is_bare(item)),
      .hide_base_brim = has(item, HIDES_BRIM)};
}

SharedImage ItemFitter::get_fitted_item(AvatarItemId item, Gender gender) {
  if (is_bare(item)) return nullptr;
  // Indexed by the item's slot number, so the order must be that of AvatarSlot. BACK_FRONT has no
  // entry, as it is a second picture of a back item.
  constexpr Slot SLOTS[] = {Slot::HEAD, Slot::BODY, Slot::FACE, Slot::BACK};
  return apply_anatomical_item_fit(
      load_gender_aware_item_image(item, gender), SLOTS[int(item->slot)], gender);
}

SharedImage ItemFitter::get_fitted_back_front(AvatarItemId back, Gender gender) {
  return apply_anatomical_item_fit({back, load_back_front_image(back)}, Slot::BACK_FRONT, gender);
}

ItemPicture ItemFitter::get_fitted_head(AvatarItemId head, AvatarItemId face, Gender gender) {
  ItemPicture item = load_head_item_for_composition(head, gender, get_avatar_wear_info(face).hide_base_brim);
  item.image = apply_anatomical_item_fit(item, Slot::HEAD, gender);
  return item;
}

ItemPicture ItemFitter::load_gender_aware_item_image(AvatarItemId item, Gender gender) {
  if (gender == Gender::FEMALE) {
    SharedImage female = _pictures.load_if_any(path_of("items_female", item));
    if (!female && item == "head_default")
      female = _pictures.load_if_any("src/assets/avatars/pilot_base_female.png");
    if (female) return {item, female, true};
  }
  return {item, _pictures.load(path_of("items", item))};
}

ItemPicture ItemFitter::load_head_item_for_composition(
    AvatarItemId head, Gender gender, bool hide_base_brim) {
  // If the brimless art can't be loaded, the usual head is taken and brimless stays false, so the
  // flag tells what was really loaded.
  if (head == "head_default" && hide_base_brim) {
    const bool female = gender == Gender::FEMALE;
    const SharedImage brimless = _pictures.load_if_any(
        female ? "src/assets/avatars/pilot_head_no_brim_female.png"
               : "src/assets/avatars/pilot_head_no_brim_male.png");
    if (brimless) return {head, brimless, female, true};
  }
  return load_gender_aware_item_image(head, gender);
}

SharedImage ItemFitter::load_back_front_image(AvatarItemId back) {
  // Souls fly on an angel's wings, and have no shoulders.
  if (is_bare(back) || back == "back_angel_wings") return nullptr;
  return _pictures.load_if_any(path_of("items_back_front", back));
}

SharedImage ItemFitter::apply_anatomical_item_fit(const ItemPicture& item, Slot slot, Gender gender) {
  const SharedImage source = item.image;
  if (!source || source->memory() == 0) return source;
  const bool has_override = item.id == "face_kitsune_mask";
  if (is_canvas(*source) && !has_override) return source;

  // The slot keeps a back item's two pictures apart (variants 6 and 8), and the last bit the two
  // caps (0 and 1). The source isn't in the key, so equal keys must come with equal art.
  PictureKey key = {.group = PictureGroup::FITTED_ITEM, .variant = int(slot) * 2 + item.brimless};
  key.loadout.gender = gender;
  key.loadout.wear(item.id);
  return _pictures.get(key, [&]() -> SharedImage {
    constexpr int ITEM_FRAME = PILOT_CANVAS_SIZE / PILOT_COORD_SCALE;
    SharedImage picture = source;
    // Art of this smaller frame is enlarged to the whole canvas first, and then counts as canvas
    // art: apart from the kitsune mask, it isn't moved by its content.
    if (source->width() == ITEM_FRAME && source->height() == ITEM_FRAME)
      picture = std::make_shared<Image>(source->resized(PILOT_CANVAS_SIZE, PILOT_CANVAS_SIZE));
    if (has_override) return fitted(*picture, KITSUNE_MASK);
    if (is_canvas(*picture)) return picture;
    const Rect content = picture->visible();
    // So little content says nothing about where the item belongs, so it is copied without a
    // shift.
    const bool is_speck = content.w <= 4 || content.h <= 4;
    return fitted(*picture, is_speck ? Fit() : fit_by_content(content, item, slot, gender));
  });
}
