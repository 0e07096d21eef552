#include "engine/canvas/maker.h"
#include "engine/canvas/shapes_inside.h"

// Texts become letters that lie on the sheets, or one picture each while they fade or a shader works on them.
namespace engine::inside {

namespace {

constexpr float SHARP = 2e-4f;       // a text may be drawn larger by this part before anybody sees it
constexpr float LARGEST_TEXT = 200;  // device pixels; what is larger is made from these letters

// Letters stand at parts of a pixel where that shows.
int steps_in_a_pixel(float letters) {
  return letters < 28 ? 4 : letters < 56 ? 2 : 1;
}

}  // namespace

struct Maker::Layer {  // the text itself, its outline or its shadow, in the text's units
  Colour colour;
  float outline = 0, blur = 0;
  Vec offset = {};
  bool itself = false;
};

void Maker::make(const Written& it) {
  const Text& style = it.style;
  const float outline = float(style.outline);
  std::array<Layer, 3> layers;
  size_t count = 0;
  if (style.shadow.colour.a > 0)
    layers[count++] = {style.shadow.colour, outline, float(style.shadow.blur), style.shadow.offset};
  if (outline > 0) layers[count++] = {style.outline_colour, outline};
  layers[count++] = {.colour = style.colour, .itself = true};
  const std::span all(layers.data(), count);

  _made->layered |= count > 1;
  const bool shows_through =
      _made->fades || _command->alpha < 1 || (outline > 0 && style.outline_colour.a < 1);
  const bool as_one = _made->shaded || (count > 1 && shows_through);
  if (!as_one || !write_as_one(it, all))
    for (const Layer& layer : all) write(it, layer);
  good_between(1 - SHARP, 1 + SHARP);
}

// Calls call(letter, at, colour); `at` is in device pixels from the text's upper left corner.
void Maker::each_letter(const Written& it, const Layer& layer, auto call) {
  const float pixels = letter_pixels(it), to_pixels = pixels / float(it.style.size);
  const int steps = steps_in_a_pixel(pixels);
  const Vec moved = {std::round(layer.offset.x * to_pixels), std::round(layer.offset.y * to_pixels)};
  const uint32_t ink = Ink(layer.colour).packed(), emoji = Ink({WHITE, layer.colour.a}).packed();
  int run = -1;
  float bold = float(it.style.bold);
  uint32_t runs_ink = ink;
  for (const Glyph& glyph : it.paragraph->glyphs) {
    if (!it.runs.empty() && glyph.run != run) {
      const RichText::Run& current = it.runs[run = std::min<int>(glyph.run, int(it.runs.size()) - 1)];
      bold = float(current.bold);
      if (layer.itself) runs_ink = Ink(current.colour).packed();
    }
    const Vec at = glyph.at * to_pixels;
    if (!usable(at)) continue;
    const float stepped = std::floor(at.x * float(steps) + 0.5f) / float(steps);
    const float left = std::floor(stepped), top = std::round(at.y);
    const DrawnLetter& letter = _sheets.letter(
        glyph, pixels, bold, layer.outline * to_pixels, layer.blur * to_pixels, stepped - left);
    call(letter, Vec{left, top} + moved, letter.picture.coloured ? emoji : runs_ink);
  }
}

float Maker::letter_pixels(const Written& it) const {
  return std::min(float(it.style.size) * _scale, LARGEST_TEXT);
}

void Maker::write(const Written& it, const Layer& layer) {
  each_letter(it, layer, [&](const DrawnLetter& letter, Vec at, uint32_t colour) {
    const Stamp& stamp = letter.stamp;
    const Rect texels = {stamp.x - 0.5, stamp.y - 0.5, stamp.width + 1, stamp.height + 1};
    if (stamp.sheet >= 0) put_letters(it, stamp, texels, at + letter.picture.offset - Vec(0.5), colour);
  });
}

// As one picture. False when it's too large for that.
bool Maker::write_as_one(const Written& it, std::span<const Layer> layers) {
  const float pixels = letter_pixels(it), to_pixels = pixels / float(it.style.size);
  float reach = 0;
  for (const Layer& layer : layers)
    reach = std::max(reach, layer.outline + 2 * layer.blur + layer.offset.length());
  const Vec size = it.paragraph->size * to_pixels;
  if (!_lettering.begin(Rect(0, 0, size.x, size.y).grown(reach * to_pixels + pixels))) return false;
  for (const Layer& layer : layers)
    each_letter(it, layer, [&](const DrawnLetter& letter, Vec at, uint32_t colour) {
      _lettering.lay(letter.picture, at, colour);
    });

  const Rect all = _lettering.finish();
  if (all.empty()) return true;
  if (_made->shaded) {
    if (std::max(all.w, all.h) > Sheets::LARGEST_SIDE) return false;
    const float back = 1 / to_pixels;
    const Vec at = it.at + Vec{all.x, all.y} * back;
    shaded(_sheets.temporary_alone(_lettering.cut_out(all)), {at.x, at.y, all.w * back, all.h * back});
    return true;
  }
  constexpr float MOST = Sheets::SIDE - 24;  // in one piece
  for (float y = 0; y < all.h; y += MOST)
    for (float x = 0; x < all.w; x += MOST) {
      const Rect part = {all.x + x, all.y + y, std::min(MOST, all.w - x), std::min(MOST, all.h - y)};
      const Stamp stamp = _sheets.temporary(_lettering.cut_out(part));
      const Rect texels = {stamp.x, stamp.y, part.w, part.h};
      if (stamp.sheet >= 0) put_letters(it, stamp, texels, {part.x, part.y}, 0xffffffff);
    }
  return true;
}

// `at` is in device pixels from the text's upper left corner.
void Maker::put_letters(const Written& it, const Stamp& stamp, Rect texels, Vec at, uint32_t colour) {
  const Affine& frame = _command->frame;
  const Vec size = {texels.w, texels.h};
  const bool as_large = float(it.style.size) * _scale <= LARGEST_TEXT;
  if (frame.upright() && frame.right.x == frame.down.y && as_large) {
    stretch(Stretch::GLYPHS, &stamp, true, frame(it.at));
    return quad(stamp, texels, at, {size.x, 0}, {0, size.y}, inked(colour));
  }
  stretch(Stretch::PLAIN, &stamp);
  const float back = float(it.style.size) / letter_pixels(it);
  quad(
      stamp,
      texels,
      frame(it.at + at * back),
      frame.right * (size.x * back),
      frame.down * (size.y * back),
      inked(colour));
}

}  // namespace engine::inside
