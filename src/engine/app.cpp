/*
 * Hands what a coming screen needs to the stage's palette: pictures go off to be decoded, while
 * shaders join a queue that Canvas::show() works off, one a frame.
 */
#include "engine/app.h"

#include "engine/core/system/system.h"
#include "engine/tree/show.h"

namespace engine {

inside::Later<bool> App::load(std::vector<std::string> names) const {
  inside::Palette& palette = inside::palette_of(stage);
  palette.type.expect_emoji();
  const auto is_picture = [](const std::string& name) { return !name.ends_with(".glsl"); };
  // This is the range of shaders at the end of `names`, so it must be copied before erase() takes
  // it away.
  const auto shaders = std::ranges::stable_partition(names, is_picture);
  palette.shaders.insert(palette.shaders.end(), shaders.begin(), shaders.end());
  names.erase(shaders.begin(), shaders.end());
  return inside::Later<bool>(
      [&decoded = palette.pictures, names](auto ready) { decoded.load(names, std::move(ready)); });
}

void App::forget_all_but(const std::vector<std::string>& pictures) const {
  inside::palette_of(stage).pictures.forget_pixels(pictures);
}

void App::give_back_memory() const {
  system::give_back_memory();
}

}  // namespace engine
