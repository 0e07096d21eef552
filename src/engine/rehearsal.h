#pragma once

#include "engine/app.h"

namespace engine {

// The whole app without window, loudspeaker and network, for tests, tools and pictures. Time passes when it's
// told to, files lie in memory, and chance is always the same.
class Rehearsal {
 public:
  explicit Rehearsal(Vec pixels = {1280, 720});
  ~Rehearsal();

  App app();
  void play(Seconds);  // moves the stage on. What other threads do for it takes no longer than a frame
  Image picture();     // what a player would see now

 private:
  struct Insides;
  std::unique_ptr<Insides> _insides;
};

}  // namespace engine
