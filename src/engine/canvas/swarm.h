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
  bool burning() const { return !_flying.empty() || emits(); }  // something flies, or is still to come
  std::span<const Spark> sparks(const Affine& part);            // in the part's frame, the oldest first

 private:
  struct Flying {
    Vec at, speed, pull;
    float age = 0, life = 1, size = 0, turn = 0, spin = 0;
    uint16_t course = 0;  // of colours
    bool stays = false;   // in the world's frame
  };
  struct Course {
    std::vector<Colour> colours;
    int flying = 0;  // how many have it
  };

  bool emits() const { return _like.amount > 0 && _like.life > 0 && (_like.again || !_done); }
  void begin(const Affine& part), move(float passed);
  static void move_one(Flying&, float passed);
  void emit(Seconds passed, const Affine& part, Vec size);
  void emit_one(float age, const Affine& part, Vec size);
  void choose_course();
  float chance();  // 0 to 1
  float between(double from, double to) { return float(from + (to - from) * chance()); }

  Particles _like = {.amount = 0};
  std::vector<Flying> _flying;
  std::vector<Course> _courses;
  std::vector<Spark> _sparks;
  uint16_t _course = 0;  // of what is emitted now
  uint32_t _random_state = 0;
  double _round = 0;  // how much of this one has passed: each lasts for a life, and emits the whole amount
  double _owed = 0;   // particles; below 0 when the last one was emitted a bit early
  bool _begun = false, _done = false;
  Vec _last_origin;  // of the part, a frame ago
};

}  // namespace engine::inside
