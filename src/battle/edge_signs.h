#pragma once

#include "engine/widget.h"

// Points from the glass's edge at a mobile or a shot that lies beyond it.
struct EdgeSign {
  Vec at;  // beyond the edge, in the glass's units
  Colour colour;
  std::shared_ptr<const Image> portrait = nullptr;  // of a pilot; without one it's a shot
  bool has_turn = false;

  bool is_needed(Vec glass, Edges covered) const;
};

// They keep clear of the controls along the edges, and of the mobiles' names.
Part edge_signs(std::vector<EdgeSign>, Vec glass, Edges covered = {}, const std::vector<Rect>& names = {});
