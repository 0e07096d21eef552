#include "engine/tree/theatre.h"

namespace engine::inside {

namespace {

// How much further the content reaches than the part, where it scrolls.
Vec most_scrolled(const Node& node) {
  const int way = node.on->scroll;
  const Vec more = node.content_need - node.size;
  return {
      way == ACROSS || way == BOTH ? std::max(0.f, more.x) : 0, way != ACROSS ? std::max(0.f, more.y) : 0};
}

}  // namespace

Vec scrolled(Node& node) {
  if (!node.on || node.on->scroll < 0) return {};
  Vec& place = node.on->scrolled_to ? *node.on->scrolled_to : node.scrolled;
  const Vec most = most_scrolled(node);
  if (node.on->scroll == NEWEST && node.at_newest && place == node.scrolled) place.y = most.y;
  place = {std::clamp(place.x, 0.f, most.x), std::clamp(place.y, 0.f, most.y)};
  node.scrolled = place;
  node.at_newest = place.y >= most.y;
  return place;
}

}  // namespace engine::inside
