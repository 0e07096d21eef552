#pragma once

#include "engine/canvas/affine.h"
#include "engine/controls.h"

namespace engine::inside {

struct Spark {
  Vec at;
  float size = 0, turn = 0;
  Colour colour;
};

// The particles that fly for one part. What they're like may change while they fly: those under way go on,
// new ones follow the new description.
class Swarm {
 public:
  void follow(const Particles&);
  // `part` is the part's frame within the world, in which staying particles live on; `size` its size.
  void advance(Seconds, const Affine& part, Vec size);
  bool burning() const;                               // something flies, or is still to come
  std::span<const Spark> sparks(const Affine& part);  // in the part's frame

 private:
  // whoever builds it decides
};

}  // namespace engine::inside
