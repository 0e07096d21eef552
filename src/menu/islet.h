#pragma once

#include "engine/widget.h"

struct Islet {  // a piece of a battlefield, on which a mobile stands
  Fill turf = {0xa6ec52, 0x3f9f22}, rock = {0xb4744a, 0x4b2b4a};

  static constexpr Vec SIZE = {430, 120};
  void paint(Painter p) const;
};

// A mobile on its islet. Its wheels touch the ground at `foot`, and it looks to the left when it's mirrored.
Part on_islet(const Islet&, Part mobile, Vec foot, double scale, bool mirrored = false);
