#pragma once

#include "engine/widget.h"

// A picture in a column, in a frame with round corners. With something to do it's a key as a whole.
Part framed(Part picture, Reaction<> tapped = nullptr);

// Things that lie by their places in a picture, and make it no larger.
template <inside::Content... Things>
Part scenery(Things&&... things) {
  return part({.across = BEGIN, .down = BEGIN, .lay = POINT}, std::forward<Things>(things)...);
}
