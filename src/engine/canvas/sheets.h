#pragma once

#include <unordered_map>

#include "engine/canvas/painting.h"
#include "engine/canvas/pixels.h"

namespace engine::inside {

struct Patch {  // what a sheet's texture doesn't have yet
  int x = 0, y = 0, width = 0, height = 0;
  std::vector<uint8_t> pixels;
};

// A texture as it should be; the canvas makes it so. Small pictures and glyphs share large ones. What has a
// sheet for itself can repeat, and keeps smaller copies of itself for when it's shown from afar.
struct Sheet {
  int width = 0, height = 0;
  uint32_t serial = 0;     // higher than before when what lay here has gone
  uint64_t shown = 0;      // the last frame that needed it
  bool temporary = false;  // everything on it is soon forgotten, and so is the sheet
  std::vector<Patch> fresh;
  std::shared_ptr<const Image> image = nullptr;  // all of it, from this region, when it's still to be sent
  Rect region = {};
  std::shared_ptr<void> holds_file = nullptr;  // so that Pictures doesn't decode it again

  struct Shelf {
    int y, height, x;
  };
  std::vector<Shelf> shelves;
};

struct Stamp {     // where something lies on a sheet
  int sheet = -1;  // none
  int x = 0, y = 0, width = 0, height = 0;
  float low = 0, high = 1e9f;  // scales for which it serves
  bool solid = false;          // up to its edge, which has to be smoothed
  bool covers = false;         // all of it: nothing shines through
  Rect seen = {0, 0, 1, 1};    // in parts of its size; all around is clear
};

struct DrawnLetter {
  Stamp stamp;
  GlyphPicture picture;  // its pixels, for Lettering
};

// Finds room for pictures and glyphs, and gives it back when it gets scarce. Everything in here is a copy.
class Sheets {
 public:
  static constexpr int LARGEST_SIDE = 4096;  // that every phone can do; images have twice as much at most
  static constexpr int SIDE = 1024;  // of a shared sheet. All of them lie in one texture, in rows of four
  static constexpr int ACROSS = 4 * SIDE, DOWN = SHARED_SHEETS / 4 * SIDE;  // of that texture
  static constexpr Vec WHITE_AT = {2, 2};  // here every shared sheet is white, for what has no picture

  explicit Sheets(Palette& palette);

  void begin_frame();
  void forget();  // all of it, since the textures are gone

  Vec size(const Picture&);
  // `scale` is the size on the glass in parts of the picture's own.
  Stamp picture(const Picture&, float scale);
  Stamp picture_alone(const Picture&);
  Stamp square(int pixels);  // white, for particles
  // Good until the next call.
  const DrawnLetter& letter(const Glyph&, float pixels, float bold, float outline, float blur, float shift);
  // For one drawing, and soon forgotten.
  Stamp temporary(const Pixels&), temporary_alone(Pixels);

  uint32_t serial() const { return _serial; }
  bool hold(const Made&) const;  // all that it needs still lies where it did
  // What isn't marked for some frames makes room for others.
  void mark_shown(int sheet) { _sheets[size_t(sheet)].shown = _frame; }
  void mark_shown(const Made&);
  static Vec corner(int shared);             // where a sheet lies in their texture
  Vec place(const Stamp&, Vec texel) const;  // in parts of the texture; the shared one counts as a square
  std::vector<Sheet>& all() { return _sheets; }
  // Since the beginning: what was drawn, counted in letters, and how many letters had to wait.
  int drawn() const { return _drawn; }
  int letters_postponed() const { return _letters_postponed; }

 private:
  struct Key {
    std::string path;
    const Image* image = nullptr;
    Rect region;
    int halved = 0;
    bool operator==(const Key&) const = default;
  };
  struct GlyphKey {
    uint32_t number;
    uint16_t face, pixels, bold, outline, blur, shift;
    bool operator==(const GlyphKey&) const = default;
  };
  struct Hash {
    size_t operator()(const Key&) const;
    size_t operator()(const GlyphKey&) const;
  };
  struct Known {
    Stamp stamp;
    std::weak_ptr<const Image> image;
  };

  const Known* find(const Key&, const Picture&) const;
  Stamp put(int width, int height, std::span<const uint8_t> pixels, bool solid, bool temporary = false);
  std::shared_ptr<const Image> image_of(const Picture&);
  const Stamp& marked_shown(const Stamp&);
  static bool place_on_shelf(Sheet&, int width, int height, Stamp&);  // false: no shelf has room
  int new_shared(bool temporary = false), new_alone(int width, int height);
  void drop(int sheet);
  void make_room();

  Palette& _palette;
  std::vector<Sheet> _sheets;
  std::unordered_map<Key, Known, Hash> _pictures;
  std::unordered_map<GlyphKey, DrawnLetter, Hash> _letters;
  DrawnLetter _postponed;  // the last one
  std::array<Stamp, 33> _squares = {};
  uint64_t _frame = 0;
  uint32_t _serial = 0;
  bool _crowded = false;
  int _drawn = 0, _letters_postponed = 0, _emoji_left = 0;
};

}  // namespace engine::inside
