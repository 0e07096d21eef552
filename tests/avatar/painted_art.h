/*
 * Keeps painted pictures in memory and serves them as PNG files, so that avatar code can load them
 * as it would the game's art.
 */
#pragma once

#include "avatar/picture_cache.h"

inline constexpr Colour RED = 0xff0000, GREEN = 0x00ff00, BLUE = 0x0000ff, YELLOW = 0xffff00;

// The far edges are left out: a box {0, 0, 4, 4} fills 0 to 3 each way.
inline Image box_on(Vec size, Rect box, Colour colour) {
  Image image(int(size.x), int(size.y));
  for (int y = int(box.y); y < int(box.y + box.h); ++y)
    for (int x = int(box.x); x < int(box.x + box.w); ++x) image.set(x, y, colour);
  return image;
}

// Simple art painted for one test, so that the game's own may change.
struct PaintedArt : Files {
  std::map<std::string, std::string> files;

  void add(const std::string& name, const Image& image) {
    // A test gives "hat" and the game asks for "src/assets/hat.png". Adding a name again replaces
    // its picture.
    files["src/assets/" + name + ".png"] = image.png();
  }
  void add(const std::string& name, Rect box, Colour colour, Vec size = 440) {
    add(name, box_on(size, box, colour));
  }

  // A missing file leaves content as it was.
  Found read(const std::string& name, std::string& content) const override {
    const auto it = files.find(name);
    if (it != files.end()) content = it->second;
    return it != files.end() ? READ : MISSING;
  }
  bool write(const std::string&, const std::string&) override { return false; }
  bool remove(const std::string&) override { return false; }
  void keep_aside(const std::string&) override {}
};
