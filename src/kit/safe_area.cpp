/*
 * Works out how much of the glass to keep free at each edge, and places content by it. The placing
 * functions start from get_safe_margins(), which also returns the size it used, so that they
 * reckon with the same glass when the base size stood in for the viewport.
 */
#include "kit/safe_area.h"

constexpr float MOST = 0.12;           // of the glass, on each side
constexpr double ABOVE_AND_BELOW = 8;  // is margin enough
constexpr float LEAST_CONTENT = 64;

Vec SafeAreaHelper::get_viewport_size(Vec viewport) {
  return viewport.x > 1 && viewport.y > 1 ? viewport : BASE_VIEWPORT_SIZE;
}

SafeMargins SafeAreaHelper::get_safe_margins(Vec viewport, Edges covered, double min_margin) {
  const Vec size = get_viewport_size(viewport);
  const float aside = float(std::max(0.0, min_margin)), above = std::min(aside, float(ABOVE_AND_BELOW));
  // The least margin beats the cap: with a least of 12, a notch of 200 on a width of 1280 gives
  // 153.6, but on a width of 80 it gives 12, not 9.6.
  const auto margin = [](float least, float notch, float length) {
    return std::max(least, std::min(notch, length * MOST));
  };
  return {
      {margin(aside, covered.left, size.x),
       margin(above, covered.top, size.y),
       margin(aside, covered.right, size.x),
       margin(above, covered.bottom, size.y)},
      size};
}

Rect SafeAreaHelper::get_safe_content_rect(Vec viewport, Edges covered, double min_margin) {
  const SafeMargins margins = get_safe_margins(viewport, covered, min_margin);
  const Vec free = margins.viewport_size - Vec(margins.left + margins.right, margins.top + margins.bottom);
  // On a tiny glass the 64 win, and the rectangle reaches into the margins.
  return {margins.left, margins.top, std::max(LEAST_CONTENT, free.x), std::max(LEAST_CONTENT, free.y)};
}

Vec SafeAreaHelper::center_control_in_viewport(Vec size, Vec viewport, Edges covered, Vec offset) {
  const SafeMargins margins = get_safe_margins(viewport, covered, ABOVE_AND_BELOW);
  const auto place = [](float length, float size, float offset, float before, float after) {
    const float middle = std::round((length - size) / 2 + offset), last = length - after - size;
    // std::clamp needs before <= last, so what is too large to fit stays in the middle. Without a
    // notch, 400 wide on 1280 and moved by 500 would start at 940, and is held at 872.
    return last < before ? middle : std::clamp(middle, before, last);
  };
  const Vec glass = margins.viewport_size;
  return {
      place(glass.x, size.x, offset.x, margins.left, margins.right),
      place(glass.y, size.y, offset.y, margins.top, margins.bottom)};
}

Place SafeAreaHelper::apply_safe_margins_to_container(
    Place container, Vec viewport, Edges covered, double extra_h, double extra_v) {
  const SafeMargins margins = get_safe_margins(viewport, covered);
  container.inside = {
      std::round(margins.left) + extra_h,
      std::round(margins.top) + extra_v,
      std::round(margins.right) + extra_h,
      std::round(margins.bottom) + extra_v};
  return container;
}
