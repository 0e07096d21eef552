#pragma once

#include "engine/widget.h"

// Whatever matters and lies beyond the glass: its edge shows where.
struct EdgeSign {
  Vec at;  // on the glass, if that were larger
  Colour colour;
  std::shared_ptr<const Image> portrait = nullptr;  // of a pilot; without one it's a shot
  bool has_turn = false;

  bool is_needed(Vec glass, Edges covered) const;
};

// They keep clear of what covers the glass's sides, and of names.
Part edge_signs(std::vector<EdgeSign>, Vec glass, Edges covered = {}, const std::vector<Rect>& names = {});
