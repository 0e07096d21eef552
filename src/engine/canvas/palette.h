#pragma once

#include "engine/text/typesetter.h"

namespace engine::inside {

// The game's pictures by their paths: sizes at once, from a file's first bytes, and pixels when they are
// decoded.
class Pictures {
 public:
  explicit Pictures(const Files& resources);
  ~Pictures();

  Vec size(const std::string& path);  // empty: missing or unreadable, said once in the log
  // Decoded here and now when no worker has done it.
  std::shared_ptr<const Image> image(const std::string& path);
  void load(std::vector<std::string> paths, std::function<void(bool all)> ready);  // on workers
  bool is_decoded(const std::string& path) const;
  // Lets go of the pixels, for a texture has them now. As long as the caller keeps what this returns, load()
  // doesn't decode the file again.
  std::shared_ptr<void> moved_to_texture(const std::string& path);
  // Lets go of all others' pixels, and returns their paths. They're decoded again when they're needed.
  std::vector<std::string> forget_pixels(const std::vector<std::string>& but = {});

 private:
  struct Insides;
  std::shared_ptr<Insides> _insides;
};

// What a painter takes its letters and pictures from. Every stage has one.
struct Palette {
  const Files& resources;
  Typesetter type;
  Pictures pictures;
  std::vector<std::string> shaders;  // by their paths: a screen will soon show them
  explicit Palette(const Files& resources) : resources(resources), type(resources), pictures(resources) {}
};

}  // namespace engine::inside
