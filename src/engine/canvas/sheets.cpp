/*
 * Gives pictures, letters and squares a place on sheets and remembers it, so that asking again
 * costs a lookup. The first SHARED_SHEETS sheets hold many small things on shelves; each later one
 * holds a single picture. New pixels wait in a sheet's `fresh` patches, or the sheet keeps the
 * image itself. begin_frame() has to come before a frame's requests, since it counts the frames by
 * which sheets age and frees those not seen lately. Each emptied or opened sheet gets a higher
 * serial, by which hold() tells whether earlier work still stands.
 */
#include "engine/canvas/sheets.h"

#include <bit>

#include "engine/core/image.h"

namespace engine::inside {

namespace {

constexpr int LARGEST_SHARED = 512 * 512;  // pixels of a picture
constexpr int SMALL = 128 * 128;           // the largest while it's crowded: letters can't lie anywhere else
constexpr size_t MOST_ALONE = 96'000'000;  // bytes; more only while all of it is seen
constexpr uint64_t FORGOTTEN = 3;          // frames after which a sheet may be used for something else
constexpr uint64_t LONG_FORGOTTEN = 300;   // after which one for a single picture goes
constexpr int MOST_SHARED = 10;            // sheets; the others are for what comes up in a frame
constexpr int MOST_HALVINGS = 8;
constexpr int PIXELS_A_LETTER = 4000;  // which take as long as drawing one
constexpr int MOST_EMOJI = 8;          // new ones a frame, or a line full of them would hold it up

// What of the image the picture shows, in whole pixels.
Rect region_of(const Picture& picture, const Image& image) {
  const Rect& region = picture.region;
  if (region.empty()) return {0, 0, image.width(), image.height()};
  // Keeps a part within the image, and makes 0 of what is no number. With an image 100 wide, a
  // region from 90.5 that is 20.3 wide starts at 90 and is held to 10.
  const auto held = [](float part, int most) { return int(std::min(float(most), std::max(0.f, part))); };
  const int left = held(region.x, image.width()), top = held(region.y, image.height());
  return {
      left,
      top,
      held(std::ceil(region.w), image.width() - left),
      held(std::ceil(region.h), image.height() - top)};
}

// What of the region isn't clear, from its corner.
Rect seen_of(const Image& image, const Rect& region) {
  const Rect seen = image.visible();
  const Vec from = {
      std::clamp(seen.x - region.x, 0.f, region.w), std::clamp(seen.y - region.y, 0.f, region.h)};
  // The lower bound is `from`, so a region with nothing visible in it gets a size of 0, never a
  // negative one.
  const Vec to = {
      std::clamp(seen.x + seen.w - region.x, from.x, region.w),
      std::clamp(seen.y + seen.h - region.y, from.y, region.h)};
  return {from.x, from.y, to.x - from.x, to.y - from.y};
}

// As shares of the region, 10 of 40 being 0.25. The region must not be empty, or this divides by
// 0.
Rect in_parts(const Rect& of, const Rect& region) {
  const Vec part = {1 / region.w, 1 / region.h};
  return {of.x * part.x, of.y * part.y, of.w * part.x, of.h * part.y};
}

}  // namespace

size_t Sheets::Hash::operator()(const Key& key) const {
  size_t hash = std::hash<std::string>()(key.path) ^ std::hash<const void*>()(key.image) ^ size_t(key.halved);
  // Multiplying after each part makes their order count; with xor alone, equal numbers would
  // cancel out. The last shift brings the high bits down, since a multiplication carries only
  // upwards.
  for (const float part : {key.region.x, key.region.y, key.region.w, key.region.h})
    hash = (hash ^ std::bit_cast<uint32_t>(part)) * 0x9e3779b97f4a7c15ull;
  return hash ^ hash >> 32;
}

size_t Sheets::Hash::operator()(const GlyphKey& key) const {
  uint64_t hash = key.number * 0x9e3779b97f4a7c15ull + key.face;
  for (const uint16_t part : {key.pixels, key.bold, key.outline, key.blur, key.shift})
    hash = (hash ^ part) * 0xff51afd7ed558ccdull;
  return hash ^ hash >> 32;
}

Sheets::Sheets(Palette& palette) : _palette(palette), _sheets(SHARED_SHEETS) {
  new_shared();
}

void Sheets::begin_frame() {
  ++_frame;
  _emoji_left = MOST_EMOJI;
  make_room();
}

// Every slot stays, but with a new serial, so whatever was made with its old contents no longer
// holds. One shared sheet is opened again, as at the start.
void Sheets::forget() {
  for (size_t i = 0; i < _sheets.size(); ++i) drop(int(i));
  new_shared();
}

// No change of serial since means nothing was emptied. Otherwise each sheet that was used must be
// no newer than the work: made at 7, it fails if one of its sheets was renewed at 9.
bool Sheets::hold(const Made& made) const {
  if (made.sheets_serial == _serial) return true;
  const auto stands = [&](size_t sheet) { return _sheets[sheet].serial <= made.sheets_serial; };
  for (size_t i = 0; i < SHARED_SHEETS; ++i)
    if (made.shared >> i & 1 && !stands(i)) return false;
  return std::ranges::all_of(
      made.stretches, [&](const Stretch& it) { return !it.sheet || stands(size_t(it.sheet)); });
}

void Sheets::mark_shown(const Made& made) {
  // Takes the lowest bit off each time: 0b1010 marks sheet 1, then sheet 3. Sheets for single
  // pictures aren't marked here.
  for (uint32_t left = made.shared; left; left &= left - 1) mark_shown(std::countr_zero(left));
}

// A shared sheet that isn't seen any more is used again when another is needed. But most hold something that
// is seen among much that isn't; when there are too many, the oldest is emptied, and what is seen finds a new
// place.
void Sheets::make_room() {
  size_t alone = 0;
  int shared = 0, oldest = -1, unseen = -1;
  for (int i = 0; i < int(_sheets.size()); ++i) {
    const Sheet& it = _sheets[size_t(i)];
    // A width of 0 means that the slot is free.
    if (!it.width) continue;
    if (i < SHARED_SHEETS) {
      ++shared;
      if (oldest < 0 || it.serial < _sheets[size_t(oldest)].serial) oldest = i;
    } else {
      // One last shown in frame 10 is forgotten from frame 14 on. Temporary ones go then, others
      // wait for 300 frames unless memory is short.
      const bool forgotten = it.shown + FORGOTTEN < _frame;
      if (forgotten && (it.temporary || it.shown + LONG_FORGOTTEN < _frame)) {
        drop(i);
        continue;
      }
      alone += size_t(it.width) * size_t(it.height) * 4;
      if (forgotten && (unseen < 0 || it.shown < _sheets[size_t(unseen)].shown)) unseen = i;
    }
  }
  // One a frame at most, the longest unseen. What was shown lately stays, even if that is too
  // much.
  if (alone > MOST_ALONE && unseen >= 0) drop(unseen);
  _crowded = shared > MOST_SHARED;
  // The oldest is the one opened first, not the one longest unseen. _crowded stays set for this
  // frame and lowers the size up to which pictures may share a sheet.
  if (_crowded) drop(oldest);
}

// Whatever remembers a place on the sheet has to forget it along with the sheet, or its stamp
// would show what is put there next. The slot itself remains, so the numbers of other sheets don't
// change.
void Sheets::drop(int sheet) {
  std::erase_if(_pictures, [&](const auto& it) { return it.second.stamp.sheet == sheet; });
  std::erase_if(_letters, [&](const auto& it) { return it.second.stamp.sheet == sheet; });
  for (Stamp& square : _squares)
    if (square.sheet == sheet) square = {};
  _sheets[size_t(sheet)] = {.serial = ++_serial};
}

// Takes the first slot that is free or forgotten, and gives -1 when all shared sheets were shown
// lately.
int Sheets::new_shared(bool temporary) {
  int free = 0;
  const auto usable = [&](const Sheet& it) { return !it.width || it.shown + FORGOTTEN < _frame; };
  while (free < SHARED_SHEETS && !usable(_sheets[size_t(free)])) ++free;
  if (free == SHARED_SHEETS) return -1;
  if (_sheets[size_t(free)].width) drop(free);
  Sheet& it = _sheets[size_t(free)] = {
      .width = SIDE, .height = SIDE, .serial = ++_serial, .shown = _frame, .temporary = temporary};
  // 4 by 4 white pixels of 4 bytes each. The first shelf is 5 high and starts at 5, so nothing is
  // put over them; it also gives place_on_shelf() a last shelf to build on.
  it.fresh.push_back({0, 0, 4, 4, std::vector<uint8_t>(64, 255)});
  it.shelves.push_back({0, 5, 5});
  return free;
}

// Width must be above 0, or the slot would still count as free and be given away again.
int Sheets::new_alone(int width, int height) {
  size_t free = SHARED_SHEETS;
  while (free < _sheets.size() && _sheets[free].width) ++free;
  if (free == _sheets.size()) _sheets.emplace_back();
  _sheets[free] = {.width = width, .height = height, .serial = ++_serial, .shown = _frame};
  return int(free);
}

bool Sheets::place_on_shelf(Sheet& sheet, int width, int height, Stamp& stamp) {
  Sheet::Shelf* best = nullptr;
  for (Sheet::Shelf& shelf : sheet.shelves)
    if (shelf.height >= height && shelf.height <= height + height / 4 + 2 && shelf.x + width <= SIDE)
      if (!best || shelf.height < best->height) best = &shelf;
  if (!best) {
    // Shelves lie one below the other, so the last one ends where free space begins. A new shelf
    // isn't checked for width; callers have to keep within SIDE.
    const int top = sheet.shelves.back().y + sheet.shelves.back().height;
    if (top + height > SIDE) return false;
    best = &sheet.shelves.emplace_back(Sheet::Shelf{top, height, 0});
  }
  stamp.x = best->x, stamp.y = best->y;
  best->x += width;
  return true;
}

// Around everything lies a border of a pixel, since neighbours are smoothed together: a clear one, or the
// edge once more where that is `solid`.
Stamp Sheets::put(int width, int height, std::span<const uint8_t> pixels, bool solid, bool temporary) {
  Stamp stamp = {.width = width, .height = height};
  const auto place_on = [&](int sheet) {
    Sheet& it = _sheets[size_t(sheet)];
    // Temporary things never share a sheet with lasting ones, so they take no room there.
    return it.width && it.temporary == temporary && place_on_shelf(it, width + 2, height + 2, stamp);
  };
  while (++stamp.sheet < SHARED_SHEETS && !place_on(stamp.sheet)) continue;
  if (stamp.sheet == SHARED_SHEETS) {
    stamp.sheet = new_shared(temporary);
    if (stamp.sheet < 0 || !place_on(stamp.sheet)) return {};
  }

  Patch patch = {stamp.x, stamp.y, width + 2, height + 2, {}};
  // Resizing fills with 0, which is the clear border. A picture of 10 by 10 takes 12 by 12 pixels,
  // or 576 bytes.
  patch.pixels.resize(size_t(width + 2) * size_t(height + 2) * 4);
  uint8_t* to = patch.pixels.data();
  for (int y = -1; y <= height; ++y, to += (width + 2) * 4) {
    if (!solid && (y < 0 || y == height)) continue;
    // Holding y within the picture repeats its first and last row above and below, corners
    // included.
    const uint8_t* row = &pixels[size_t(std::clamp(y, 0, height - 1)) * size_t(width) * 4];
    std::copy_n(row, width * 4, to + 4);
    if (!solid) continue;
    std::copy_n(row, 4, to);
    std::copy_n(row + (width - 1) * 4, 4, to + (width + 1) * 4);
  }
  _sheets[size_t(stamp.sheet)].fresh.push_back(std::move(patch));
  // Past the border, to the first pixel of the picture. The patch has to be made before, as it
  // starts at the border.
  ++stamp.x, ++stamp.y;
  return stamp;
}

// For a picture given by its path both pointers are empty, and so equal.
const Sheets::Known* Sheets::find(const Key& key, const Picture& picture) const {
  const auto known = _pictures.find(key);
  // Another image may have got the place in memory of one that is gone.
  return known != _pictures.end() && known->second.image.lock() == picture.image ? &known->second : nullptr;
}

std::shared_ptr<const Image> Sheets::image_of(const Picture& picture) {
  return picture.image ? picture.image : _palette.pictures.image(picture.path);
}

// Remembered stamps are handed out through this, since a sheet that isn't marked would be
// forgotten and reused while still in view. Letters without pixels have no sheet.
const Stamp& Sheets::marked_shown(const Stamp& stamp) {
  if (stamp.sheet >= 0) mark_shown(stamp.sheet);
  return stamp;
}

Vec Sheets::size(const Picture& picture) {
  if (!picture.region.empty()) return {picture.region.w, picture.region.h};
  if (picture.image) return {picture.image->width(), picture.image->height()};
  return picture.path.empty() ? Vec{} : _palette.pictures.size(picture.path);
}

Stamp Sheets::picture(const Picture& picture, float scale) {
  // Halved once for each time the scale falls by half, with a little to spare: 0.5 gives
  // log2(2.08), so 1, while 0.53 gives 0. Holding the scale within bounds first keeps 0 out of the
  // division.
  const int halvings =
      std::clamp(int(std::log2(1.04f / std::min(1e3f, std::max(1e-3f, scale)))), 0, MOST_HALVINGS);
  const Vec halved_size = size(picture) * (1.0 / (1 << halvings));
  const bool large = halved_size.x * halved_size.y > (_crowded ? SMALL : LARGEST_SHARED) ||
                     std::max(halved_size.x, halved_size.y) > SIDE - 8;
  if (large) return picture_alone(picture);
  const Key key = {picture.path, picture.image.get(), picture.region, halvings};
  if (const Known* known = find(key, picture)) return marked_shown(known->stamp);

  // The copy that has a sheet for itself, kept under -1 halvings, serves meanwhile if there is
  // one.
  if (!picture.image && !_palette.pictures.is_decoded(picture.path))  // that would hold up a frame
    if (const Known* alone = find({picture.path, nullptr, picture.region, -1}, picture))
      return marked_shown(alone->stamp);

  const auto image = image_of(picture);
  const Rect region = image ? region_of(picture, *image) : Rect();
  if (region.empty()) return {};
  const Rect seen = seen_of(*image, region);
  Pixels pixels = cut_out(*image, region);
  for (int i = 0; i < halvings; ++i) pixels = halved(pixels);
  // A picture with 200 by 200 visible pixels counts as 11 letters.
  _drawn += 1 + int(seen.w * seen.h) / PIXELS_A_LETTER;
  const bool solid = reaches_its_edge(pixels.width, pixels.height, [&](int x, int y) {
    return pixels.bytes[size_t(y * pixels.width + x) * 4 + 3] > 0;
  });
  Stamp stamp = put(pixels.width, pixels.height, pixels.bytes, solid);
  if (stamp.sheet < 0) return picture_alone(picture);
  stamp.solid = solid;
  stamp.seen = in_parts(seen, region);
  // Somewhat wider than the scales that lead to this size: one halving is chosen from 0.26 to
  // 0.52, but its bounds are 0.24 and 0.56. A scale that wavers about 0.52 thus stays within them.
  if (halvings < MOST_HALVINGS) stamp.low = 0.48f / float(1 << halvings);
  if (halvings > 0) stamp.high = 1.12f / float(1 << halvings);
  _pictures[key] = {stamp, picture.image};
  return stamp;
}

// From pixels on a sheet to parts of its texture. Shared sheets count as tiles of one large
// square, so the place of the tile is added first.
Vec Sheets::place(const Stamp& stamp, Vec texel) const {
  const Sheet& sheet = _sheets[size_t(stamp.sheet)];
  if (stamp.sheet >= SHARED_SHEETS) return {texel.x / float(sheet.width), texel.y / float(sheet.height)};
  return (corner(stamp.sheet) + texel) * (1.0 / ACROSS);
}

// Four in a row: sheet 6 is the third in the second row.
Vec Sheets::corner(int shared) {
  return {shared % 4 * SIDE, shared / 4 * SIDE};
}

Stamp Sheets::picture_alone(const Picture& picture) {
  // No shared copy has -1 halvings, so both kinds can be remembered side by side.
  const Key key = {picture.path, picture.image.get(), picture.region, -1};
  if (const Known* known = find(key, picture)) return marked_shown(known->stamp);

  const auto image = image_of(picture);
  const Rect region = image ? region_of(picture, *image) : Rect();
  if (region.empty()) return {};
  const int width = int(region.w), height = int(region.h);
  Stamp stamp = {.width = width, .height = height};
  stamp.solid = reaches_its_edge(
      width, height, [&](int x, int y) { return image->pixel(int(region.x) + x, int(region.y) + y).a > 0; });
  stamp.covers = image->is_solid();
  stamp.seen = in_parts(seen_of(*image, region), region);
  if (std::max(width, height) <= LARGEST_SIDE) {
    stamp.sheet = new_alone(width, height);
    // The sheet keeps the image and the region instead of a copy of the pixels.
    _sheets[size_t(stamp.sheet)].image = image;
    _sheets[size_t(stamp.sheet)].region = region;
    // Its texture serves all scales; most are backdrops, and take more memory than a hundred others. But what
    // is only here for want of room will soon be needed again, and decoding it would hold up a frame.
    const bool lacks_room = _crowded && width * height <= LARGEST_SHARED;
    if (!picture.image && picture.region.empty() && !lacks_room)
      _sheets[size_t(stamp.sheet)].holds_file = _palette.pictures.moved_to_texture(picture.path);
  } else {
    // Too large for one texture, so it is halved once, and the stamp takes the size of what is
    // really there.
    Pixels half = halved(cut_out(*image, region));
    stamp.width = half.width, stamp.height = half.height;
    stamp.sheet = new_alone(half.width, half.height);
    _sheets[size_t(stamp.sheet)].fresh.push_back({0, 0, half.width, half.height, std::move(half.bytes)});
  }
  _pictures[key] = {stamp, picture.image};
  return stamp;
}

// White, and made once for each size. If there is no room its sheet stays below 0, so the next
// call tries again.
Stamp Sheets::square(int pixels) {
  pixels = std::clamp(pixels, 1, int(_squares.size()) - 1);
  Stamp& square = _squares[size_t(pixels)];
  if (square.sheet < 0)
    square = put(pixels, pixels, std::vector<uint8_t>(size_t(pixels * pixels) * 4, 255), false);
  return marked_shown(square);
}

const DrawnLetter& Sheets::letter(
    const Glyph& glyph, float pixels, float bold, float outline, float blur, float shift) {
  // Rounds to steps, so that nearly equal letters share a picture: at 16 steps a pixel, 12.03
  // becomes 192, as 12 does. The picture is drawn with the exact values of whoever asked first.
  const auto steps = [](float value, float a_unit) {
    return value > 0 ? uint16_t(std::min(value * a_unit + 0.5f, 65535.f)) : uint16_t(0);
  };
  const GlyphKey key = {
      glyph.number,
      glyph.face,
      steps(pixels, 16),
      steps(bold, 256),
      steps(outline, 16),
      steps(blur, 4),
      steps(shift, 4)};
  const auto known = _letters.find(key);
  if (known != _letters.end()) {
    marked_shown(known->second.stamp);
    return known->second;
  }

  const bool is_emoji = glyph.face == EMOJI && outline <= 0;  // its outline is empty, and takes no time
  // Not remembered, so a later frame asks again. What is returned lies in _postponed and lasts
  // only until another letter is put off.
  if (is_emoji && --_emoji_left < 0) return ++_letters_postponed, _postponed = {};
  ++_drawn;
  DrawnLetter letter = {.picture = _palette.type.draw(glyph, pixels, bold, outline, shift)};
  GlyphPicture& drawn = letter.picture;
  if (blur > 0.5f && !drawn.coloured && !drawn.pixels.empty()) inside::blur(drawn, blur);
  // A letter that is too large keeps its picture but gets no stamp. It is remembered all the same,
  // as is one without pixels, so neither is drawn again.
  const bool fits = drawn.width < SIDE - 2 && drawn.height < SIDE - 8;
  if (!drawn.pixels.empty() && fits) {
    std::vector<uint8_t> colours;
    if (!drawn.coloured) {
      colours.resize(drawn.pixels.size() * 4);
      // The one byte of a pixel goes into all four channels: 128 becomes 128, 128, 128, 128, which
      // is white already multiplied by its alpha.
      for (size_t i = 0; i < colours.size(); ++i) colours[i] = drawn.pixels[i / 4];
    }
    letter.stamp = put(drawn.width, drawn.height, drawn.coloured ? drawn.pixels : colours, false);
    if (letter.stamp.sheet < 0) return ++_letters_postponed, _postponed = std::move(letter);
  }
  return _letters[key] = std::move(letter);
}

// Nothing remembers the stamp, so the caller has to keep it, and has to check for a sheet below 0.
Stamp Sheets::temporary(const Pixels& pixels) {
  const Stamp stamp = put(pixels.width, pixels.height, pixels.bytes, true, true);
  if (stamp.sheet < 0) ++_letters_postponed;
  return stamp;
}

Stamp Sheets::temporary_alone(Pixels pixels) {
  const Stamp stamp = {
      .sheet = new_alone(pixels.width, pixels.height), .width = pixels.width, .height = pixels.height};
  Sheet& sheet = _sheets[size_t(stamp.sheet)];
  // Lets make_room() drop it soon after it was last shown, instead of after 300 frames.
  sheet.temporary = true;
  sheet.fresh.push_back({0, 0, pixels.width, pixels.height, std::move(pixels.bytes)});
  return stamp;
}

}  // namespace engine::inside
