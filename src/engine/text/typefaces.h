#pragma once

#include <array>

#include "engine/text/typesetter.h"

struct FT_FaceRec_;
struct FT_LibraryRec_;
struct hb_font_t;
struct hb_buffer_t;

namespace engine::inside {

// One glyph of a shaped word. Lengths are in parts of the text's size, so one shaping serves all sizes.
struct Letter {
  uint32_t number = 0;
  uint16_t face = 0;
  uint8_t characters = 0;  // as a reader counts them; 0: a further glyph of the one before
  bool ends_line = false;  // a line may end after it
  float width = 0;
  Vec offset;  // up is positive, as in the typefaces
};

// The typefaces in the order in which they are tried. Each is opened once; one that can't be read is left
// out.
class Typefaces {
 public:
  explicit Typefaces(const Files& resources);
  ~Typefaces();

  // Adds the glyphs of a text without line ends.
  void shape(std::string_view text, std::vector<Letter>&);
  GlyphPicture draw(const Glyph&, float pixels, float bold, float outline, float shift);

 private:
  struct Face;
  struct Character;

  void open(const Files&, const char* name);
  void open_shovel(const Files&);
  int face_for(std::span<const Character> cluster) const;
  bool shape_plainly(std::string_view, std::vector<Letter>&);
  float width(uint8_t character, uint8_t next);
  void shape(std::span<const Character>, int face, std::vector<Letter>&);

  FT_LibraryRec_* _library = nullptr;
  hb_buffer_t* _buffer = nullptr;
  std::vector<std::unique_ptr<Face>> _faces;
  GlyphPicture _shovel;
  std::vector<Character> _characters;     // of the text that is being shaped
  std::array<uint16_t, 256> _plain = {};  // glyphs of the usual letters; 0: none
  std::vector<float> _widths =
      std::vector<float>(256 * 256, -1.f);  // of the usual letters, before each of them
};

}  // namespace engine::inside
