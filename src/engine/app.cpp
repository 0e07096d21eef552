#include "engine/app.h"

#include "engine/tree/show.h"

namespace engine {

inside::Later<bool> App::load(std::vector<std::string> pictures) const {
  inside::palette_of(stage).type.expect_emoji();
  return inside::Later<bool>([&decoded = inside::palette_of(stage).pictures, pictures](auto ready) {
    decoded.load(pictures, std::move(ready));
  });
}

}  // namespace engine
