#pragma once

#include "engine/text/characters.h"
#include "engine/text/typesetter.h"

struct FT_FaceRec_;
struct FT_LibraryRec_;
struct hb_font_t;
struct hb_buffer_t;

namespace engine::inside {

// One glyph of a shaped text. Lengths are in parts of the text's size, so one shaping serves all sizes.
struct Letter {
  uint32_t number = 0;
  uint16_t face = 0;
  uint8_t characters = 0;  // as a reader counts them; 0: a further glyph of the one before
  bool may_break = false;  // a line may end after it
  bool reversed = false;   // it was shaped from right to left: the next character stands to its left
  Direction direction = NEUTRAL;
  float width = 0;
  Vec offset;  // up is positive, as in the typefaces
};

// One file of letters, opened when it's first asked. It stays on the disk: the emoji have ten megabytes, of
// which a game needs few. One that can't be read has no glyphs, and the log says so once.
class Typeface {
 public:
  Typeface(FT_LibraryRec_*, const Files& resources, std::string name, uint16_t number);
  ~Typeface();
  Typeface(const Typeface&) = delete;

  uint32_t glyph(uint32_t character);  // 0: it has none
  void shape(std::span<const Character>, std::vector<Letter>&);
  GlyphPicture draw(uint32_t glyph, float pixels, float bold, float outline, float shift);

 private:
  bool opened();

  FT_LibraryRec_* _library;
  std::string _name;
  uint16_t _number;
  std::shared_ptr<const std::string_view> _file;  // null: it can't be read
  bool _is_opened = false;
  FT_FaceRec_* _face = nullptr;  // draws glyphs
  hb_font_t* _font = nullptr;    // shapes texts; null: the file can't be read
  hb_buffer_t* _buffer = nullptr;
  float _unit = 0;  // in parts of the text's size
};

}  // namespace engine::inside
