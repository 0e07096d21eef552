// Any bytes, in any width, are set and drawn.

#include "engine/core/files.h"
#include "engine/text/typesetter.h"

// The first four bytes choose style, room and split, the rest is the text; shorter input is passed
// over.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  static const auto RESOURCES = resources_of_the_game();
  static inside::Typesetter type(*RESOURCES);
  if (size < 4) return 0;
  const std::string text(reinterpret_cast<const char*>(data) + 4, size - 4);
  const Text style{
      .text = text,
      .size = double(1 + data[0] % 60),
      .across = Side(data[1] % 5),
      .lines = data[1] / 5,
      .yields = data[2] % 2 == 1,
      .line_gap = double(data[2] / 8)};
  // The split is counted in bytes, at most 15, so it can fall inside a character and leave both
  // runs with broken UTF-8.
  const size_t middle = std::min<size_t>(text.size(), data[3] % 16);
  const RichText::Run runs[] = {{text.substr(0, middle)}, {text.substr(middle), WHITE, 0.5}};

  const auto paragraph = type.set(runs, style, data[3]);
  for (size_t i = 0; i < std::min<size_t>(8, paragraph->glyphs.size()); ++i)
    type.draw(paragraph->glyphs[i], float(style.size), 0.5, i % 3, 0.25);
  const std::vector<float> carets = type.carets(style);
  // Both lists count the text's end too, so a text of five characters has six entries in each.
  if (carets.size() != inside::characters_in(text).size()) __builtin_trap();
  return 0;
}
