// A look paints anything with any numbers, and is shown at any scale. No display is needed.

#include "engine/canvas/composer.h"
#include "engine/core/files.h"
#include "engine/core/image.h"

namespace {

using namespace engine::inside;

// Zeros, tiny and huge values, infinities and NaN, which a byte below 17 picks by its place here.
// Adding one shifts which bytes number() turns into plain numbers.
constexpr double WILD[] = {
    0, -0.0, 1, -1, 0.5, 1e-9, 1e-30, 300, -300, 5000, 1e6, -1e9, 1e30, -1e300, INFINITY, -INFINITY, NAN};

// Eats the fuzzer's input from the front, without owning it. Once it is empty, byte() gives 0, so
// a painting cut short still gets all its arguments.
struct Bytes {
  std::span<const uint8_t> left;
  int byte() {
    if (left.empty()) return 0;
    const int it = left[0];
    left = left.subspan(1);
    return it;
  }
  double number() {
    // Byte 2 gives WILD[2], which is 1. From 17 on, bytes run in steps of a quarter: 17 is -5.75
    // and 255 is 53.75.
    const size_t it = size_t(byte());
    return it < std::size(WILD) ? WILD[it] : double(it) / 4 - 10;
  }
  Vec place() { return {number(), number()}; }
  Colour colour() {
    Colour it;
    it.r = float(number()), it.a = byte() % 3 ? 1 : float(number());
    return it;
  }
  std::vector<Vec> places() {
    std::vector<Vec> all(size_t(byte() % 12));
    for (Vec& it : all) it = place();
    return all;
  }
  Stroke stroke() {
    Stroke it = {.colour = colour(), .width = number(), .closed = byte() % 2 == 1, .round = byte() % 2 == 1};
    if (byte() % 4 == 0) it.widths = {float(number()), float(number())};
    if (byte() % 4 == 0) it.colours = {colour(), colour(), colour()};
    return it;
  }
};

const std::shared_ptr<const Image>& image() {
  static const auto image = std::make_shared<const Image>(40, 30);
  return image;
}

struct AnyPainting {
  std::vector<uint8_t> bytes;
  void paint(Painter p) const {
    // Each round reads at least the byte that picks the case, so the loop ends. Every call starts
    // a new view and leaves bytes as they are.
    for (Bytes from{bytes}; !from.left.empty();) paint(p, from);
  }
  // Draws one thing, or changes the painter and calls itself for what comes next. Each level takes
  // a byte, and spent input reads as case 0, a box, so the recursion ends.
  static void paint(Painter p, Bytes& from) {
    switch (from.byte() % 14) {
      case 0:
        return p.draw(
            Box{.fill = {from.colour(), from.colour()},
                .corners = from.number(),
                .border = from.number(),
                .shadow = {from.colour(), from.place(), from.number()}},
            {from.number(), from.number(), from.number(), from.number()});
      case 1:
        return p.draw(
            Text{
                .text = "ç🔥",
                .size = from.number(),
                .outline = from.number(),
                .bold = from.number(),
                .shadow = {from.colour(), from.place(), from.number()}},
            {from.number(), 0, 100, 30});
      case 2:
        return p.draw(
            Picture{
                .fit = Picture::Fit(from.byte() % 3),
                .region = {from.number(), from.number(), from.number(), from.number()},
                .mirrored = from.byte() % 2 == 1,
                .image = image()},
            {0, 0, from.number(), from.number()});
      case 3:
        return p.fill(from.places(), {from.colour(), from.colour()});
      case 4:
        return p.fill(from.places(), std::array{from.colour(), from.colour()});
      case 5:
        return p.fill(std::vector<Outline>{from.places(), from.places()}, from.colour());
      case 6:
        return p.line(from.places(), from.stroke());
      case 7:
        return p.disc(from.place(), from.place(), {from.colour(), from.colour()});
      case 8:
        return p.ring(from.place(), from.place(), from.stroke());
      case 9:
        return p.arc(from.place(), from.place(), from.number(), from.number(), from.stroke());
      case 10:
        return p.mesh(from.places(), std::array{from.colour()}, from.places(), {.image = image()});
      case 11:
        return paint(p.at(from.place(), from.number()), from);
      case 12:
        return paint(p.scaled(from.place()), from);
      case 13:
        return paint(p.faded(from.number()).glowing(), from);
    }
  }
};

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  // Kept from one input to the next. Each of the three is built on the one before it, so their
  // order matters.
  static const auto RESOURCES = resources_of_the_game();
  static Palette palette(*RESOURCES);
  static Composer composer(palette);
  Bytes from{{data, size}};
  Drawing drawing;
  Frame frame = {
      .pieces = {{.drawing = &drawing}}, .clips = {inside::Clip({10, 10, 50, 50})}, .glass = {1280, 720}};
  Piece& piece = frame.pieces[0];
  piece.shader = from.byte() % 4 ? nullptr : "any";
  piece.clip = from.byte() % 2 - 1;
  // The shader, the clip and this place take up to eight bytes first. What is left becomes the
  // painting, so this must come before the drawing is painted.
  const Affine places[] = {{}, {from.place(), from.place(), from.place()}, {{0.7, 0}, {0, 0.7}, {5, 5}}};
  drawing.paint(palette, LookOf<AnyPainting>({{from.left.begin(), from.left.end()}}), {100, 60}, {});
  for (const Affine& place : places) {
    piece.place = place;
    piece.tint.a = place == Affine() ? 1 : 0.5f;
    composer.compose(frame, 1280, 720);
    // The composer outlives this round, so each sheet loses its fresh parts and its image before
    // the next compose.
    for (inside::Sheet& sheet : composer.sheets.all()) sheet.fresh.clear(), sheet.image = nullptr;
    // Triangles are indices into corners. One past the end traps, which the fuzzer reports as a
    // crash.
    for (const uint32_t corner : composer.triangles)
      if (corner >= composer.corners.size()) __builtin_trap();
  }
  return 0;
}
