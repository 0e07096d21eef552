#pragma once

#include "engine/app.h"
#include "engine/controls.h"

// Everything that the game can draw, a named sample each. One is added by standing somewhere in this folder:
//
//   const Sample DISCS("discs", [](App) { return [] { return part(Discs{}, {}); }; });
//
// The outer function runs when the sample is opened, and makes whatever it needs; the inner one is its
// picture.
struct Sample {
  using Opened = std::function<Part()>;
  std::string name;
  std::function<Opened(App)> open;
  Seconds from = 1;  // a picture made without a display shows this moment

  Sample(std::string name, std::function<Opened(App)> open, Seconds from = 1);
};

const std::vector<const Sample*>& all_samples();  // by name
