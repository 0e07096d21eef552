#pragma once

#include "engine/app.h"
#include "engine/controls.h"

// Everything that the game can draw, as named samples. A constant in any file of this folder adds one:
//
//   const Sample DISCS("discs", [](App) { return [] { return part(Discs{}, {}); }; });
//
// The outer function runs once, when the sample is opened, and makes what it needs. The inner one is asked
// for the picture of each frame.
struct Sample {
  using Opened = std::function<Part()>;
  std::string name;
  std::function<Opened(App)> open;
  Seconds drawn_at;  // the moment after opening that a picture file shows

  Sample(std::string name, std::function<Opened(App)> open, Seconds drawn_at = 1);
};

const std::vector<const Sample*>& all_samples();  // by name
