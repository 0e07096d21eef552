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
  void expect_emoji();  // see Typesetter

 private:
  Typeface& face(int number);  // opened when it's first needed
  int face_for(std::span<const Character> cluster);
  bool shape_plainly(std::string_view, std::vector<Letter>&);
  float width(uint8_t character, uint8_t next);

  const Files& _resources;
  FT_LibraryRec_* _library = nullptr;
  std::array<std::unique_ptr<Typeface>, 3> _faces;
  std::vector<Character> _characters;     // of the text that is being shaped
  std::array<uint32_t, 256> _plain = {};  // glyphs of the usual letters; 0: none
  std::vector<float> _widths;             // of each usual letter before each other
};

}  // namespace engine::inside
