// Typefaces with some bytes changed, or cut short, show what they can.

#include "engine/core/files.h"
#include "engine/text/typesetter.h"

namespace {

struct Damaged : Files {
  std::string name, content;
  Found read(const std::string& asked, std::string& to) const override {
    to = asked == name ? content : "";
    return asked == name ? READ : MISSING;
  }
  bool write(const std::string&, const std::string&) override { return false; }
  bool remove(const std::string&) override { return false; }
  void keep_aside(const std::string&) override {}
};

}  // namespace

// The first byte says which typeface, the second how much of it there is; each four more change one byte.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  static const std::string NAMES[] = {
      "src/assets/fonts/Dosis-Bold.otf",
      "src/assets/fonts/DejaVuSans-Bold.ttf",
      "src/assets/fonts/NotoColorEmoji.ttf"};
  static const auto WHOLE = [] {
    std::array<std::string, 3> all;
    for (size_t i = 0; i < 3; ++i) resources_of_the_game()->read(NAMES[i], all[i]);
    return all;
  }();
  if (size < 2) return 0;
  const size_t which = data[0] % 64 == 63 ? 2 : data[0] % 2;  // the emoji take long
  Damaged files;
  files.name = NAMES[which];
  files.content = WHOLE[which].substr(0, WHOLE[which].size() * (data[1] + 1) / 256);
  for (size_t i = 2; i + 4 <= size && !files.content.empty(); i += 4) {
    // Half of the changes fall on the tables' directory and what follows it.
    const size_t at = data[i] < 128 ? data[i + 1] * 4 + data[i + 2] % 4
                                    : size_t(data[i] % 128) << 16 | size_t(data[i + 1]) << 8 | data[i + 2];
    files.content[at % files.content.size()] = char(data[i + 3]);
  }
  inside::Typesetter type(files);
  const auto paragraph = type.set(Text{.text = "Ação 10 e\u0301 ★ 🔥 👍🏽", .lines = 3}, 50);
  for (const inside::Glyph& glyph : paragraph->glyphs) type.draw(glyph, 20, 0.5, float(glyph.number % 2));
  return 0;
}
