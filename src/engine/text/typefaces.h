#pragma once

#include <array>

#include "engine/text/typeface.h"

namespace engine::inside {

// All typefaces together: each character is taken from the first that has it.
class Typefaces {
 public:
  explicit Typefaces(const Files& resources);
  ~Typefaces();

  // Adds the glyphs of a text without line ends.
  void shape(std::string_view text, std::vector<Letter>&);
  GlyphPicture draw(const Glyph&, float pixels, float bold, float outline, float shift);

 private:
  void read_shovel(const Files&);
  int face_for(std::span<const Character> cluster);
  void shape(std::span<const Character>, int face, std::vector<Letter>&);
  bool shape_plainly(std::string_view, std::vector<Letter>&);
  float width(uint8_t character, uint8_t next);

  FT_LibraryRec_* _library = nullptr;
  std::vector<std::unique_ptr<Typeface>> _faces;
  GlyphPicture _shovel;
  std::vector<Character> _characters;     // of the text that is being shaped
  std::array<uint32_t, 256> _plain = {};  // glyphs of the usual letters; 0: none
  std::vector<float> _widths;             // of each usual letter before each other
};

}  // namespace engine::inside
