#pragma once

#include "engine/widget.h"

// Keeps what fills the glass clear of a phone's notch and round corners. A widget passes its own size() and
// safe().

struct SafeMargins : Edges {  // to be kept free, in units of the glass
  Vec viewport_size;
};

namespace SafeAreaHelper {

inline constexpr Vec BASE_VIEWPORT_SIZE = {1280, 720};
Vec get_viewport_size(Vec viewport);  // the base one as long as there is none

// To the sides at least `min_margin`; above and below a little less will do. No notch takes more than an
// eighth of the glass.
SafeMargins get_safe_margins(Vec viewport, Edges covered, double min_margin = 12);
Rect get_safe_content_rect(Vec viewport, Edges covered, double min_margin = 12);

// Where a dialog of that size lies: in the middle, moved by the offset, and within the safe area if it fits.
Vec center_control_in_viewport(Vec size, Vec viewport, Edges covered, Vec offset = {});

// The place of a container whose content keeps clear of the margins, and of so much more.
Place apply_safe_margins_to_container(
    Place container, Vec viewport, Edges covered, double extra_h = 0, double extra_v = 0);

}  // namespace SafeAreaHelper
