#pragma once

#include "engine/text/recent.h"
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

  // The glyphs of a text without spaces or line ends, from memory when it was asked lately.
  const std::vector<Letter>& shaped(std::string_view word);
  GlyphPicture draw(const Glyph&, float pixels, float bold, float outline, float shift);

 private:
  struct Face;
  struct Character;

  void open(const Files&, const char* name);
  int face_for(std::span<const Character> cluster) const;
  std::vector<Letter> shape(std::string_view word);
  void shape(std::span<const Character>, int face, std::vector<Letter>&);

  FT_LibraryRec_* _library = nullptr;
  hb_buffer_t* _buffer = nullptr;
  std::vector<std::unique_ptr<Face>> _faces;
  std::vector<Character> _characters;  // of the word that is being shaped
  Recent<std::vector<Letter>> _words{50'000};
};

}  // namespace engine::inside
