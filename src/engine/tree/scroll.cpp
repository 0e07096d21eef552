#include "engine/tree/touch.h"

// Lists that scroll: by finger, by wheel, by themselves after a flick, and as their field says.
namespace engine::inside {

namespace {

constexpr double SLOWS_DOWN = 2.8;  // a second: a flick keeps 1/e of its speed after a third of one
constexpr float STANDS = 14;        // slower than this isn't seen to move
constexpr float CREEPS = 80;        // a tap on a list that is slower than this counts
constexpr float FASTEST = 7000;
constexpr Seconds MEASURED_OVER = 0.04;  // a finger that rests before it leaves doesn't flick
constexpr float CLICK = 72;              // of the wheel
constexpr float BESIDE_BAR = 4;          // so far from a bar a mouse still grabs it

bool down(int way) {
  return way == DOWN || way == BOTH || way == NEWEST;
}
bool across(int way) {
  return way == ACROSS || way == BOTH;
}

// How much further the content reaches than the part, where it scrolls.
Vec most_scrolled(const Node& node) {
  const int way = node.on->scroll;
  const Vec more = node.content_need - node.size;
  return {across(way) ? std::max(0.f, more.x) : 0, down(way) ? std::max(0.f, more.y) : 0};
}

Vec held_within(Vec place, Vec most) {  // a place that is no number is the beginning
  return {place.x > 0 ? std::min(place.x, most.x) : 0, place.y > 0 ? std::min(place.y, most.y) : 0};
}

bool is_list(const Node& node) {
  return node.on && node.on->scroll >= 0;
}

// A finger on what floats above everything scrolls no list in which that hangs.
Node* around(const Node& node) {
  return node.on && (node.on->floats || node.on->everywhere) ? nullptr : node.parent;
}

// Moves the content by as much as there is; false when there was nothing.
bool slide(Theatre& theatre, Node& list, Vec by) {
  Vec& place = list.on->scrolled_to ? *list.on->scrolled_to : list.scrolled;
  const Vec before = place, most = most_scrolled(list);
  place = held_within(place + by, most);
  list.scrolled = place;
  list.at_newest = place.y >= most.y;
  if (place == before) return false;
  theatre.parts_stale = theatre.pictures_stale = true;
  return true;
}

// The innermost list around the node that can go that way, or at least has more than it shows.
Node* list_that_goes(Node& from, Vec way, bool along_x) {
  Node* at_its_end = nullptr;
  for (Node* it = &from; it; it = around(*it)) {
    if (!is_list(*it)) continue;
    const Vec most = most_scrolled(*it), place = it->scrolled;
    const float room = along_x ? most.x : most.y, at = along_x ? place.x : place.y;
    if (room <= 0) continue;
    const float by = along_x ? way.x : way.y;
    if (by < 0 ? at > 0 : at < room) return it;
    if (!at_its_end) at_its_end = it;
  }
  return at_its_end;
}

Node* list_for(Node& from, Vec moved) {
  Vec way = within(from, moved);
  way = way * (-moved.length() / std::max(1e-6f, way.length()));
  const bool across_first = std::abs(way.x) > std::abs(way.y);
  for (const bool along_x : {across_first, !across_first}) {
    if (std::abs(along_x ? way.x : way.y) < DEAD_ZONE) continue;
    if (Node* const list = list_that_goes(from, way, along_x)) return list;
  }
  return nullptr;
}

struct Thumb {  // along a bar
  float begin = 0, length = 0;
  float content = 0;  // that passes by when it moves by a unit
};

Thumb thumb_of(const Bars& bars, float whole, float place, float most) {
  const float width = float(bars.width), groove = whole - 2 * width;
  const float length = std::min(groove, std::max(5 * width, groove * whole / (whole + most)));
  const float room = groove - length;
  return {width + room * place / most, length, room > 0 ? most / room : 0};
}

struct Thumbs {  // which part of a list is seen, along its edges
  Bars bars = {};
  Vec place = {}, most = {};

  void paint(Painter p) const {
    if (most.y > 0) thumb(p, true);
    if (most.x > 0) thumb(p, false);
  }

 private:
  void thumb(Painter p, bool upright) const {
    const double width = bars.width, whole = upright ? p.size().y : p.size().x;
    const Thumb thumb =
        upright ? thumb_of(bars, p.size().y, place.y, most.y) : thumb_of(bars, p.size().x, place.x, most.x);
    const auto box = [&](double from, double long_, Fill fill) {
      const Rect along = upright ? Rect(p.size().x - width - bars.gap, from, width, long_)
                                 : Rect(from, p.size().y - width - bars.gap, long_, width);
      p.draw(Box{.fill = fill, .corners = width / 2}, along);
    };
    if (bars.track.a > 0) box(width, whole - 2 * width, bars.track);
    box(thumb.begin, thumb.length, bars.thumb);
  }
};

}  // namespace

Vec scrolled(Node& node) {
  if (!is_list(node)) return {};
  Vec& place = node.on->scrolled_to ? *node.on->scrolled_to : node.scrolled;
  const Vec most = most_scrolled(node);
  if (node.on->scroll == NEWEST && node.at_newest && place == node.scrolled) place.y = most.y;
  place = held_within(place, most);
  node.scrolled = place;
  node.at_newest = place.y >= most.y;
  return place;
}

// The pictures may have shown these fields, and are asked again then.
bool clamp_lists(Theatre& theatre) {
  bool were_within = true;
  for (const auto& it : hands_of(theatre).lists) {
    const auto list = it.lock();
    if (!list || !is_list(*list) || !is_seen(*list)) continue;
    const Vec* const field = list->on->scrolled_to;
    const Vec told = field ? *field : Vec(), now = scrolled(*list);
    were_within &= !field || now == told;
  }
  return were_within;
}

// A mouse drags the bar itself, which moves against the content. A press beside the thumb fetches that.
bool grab_bar(Theatre& theatre, Finger& finger, Node& below_pointer) {
  for (Node* it = &below_pointer; it; it = around(*it)) {
    if (!is_list(*it) || !bars_of(*it)) continue;
    const Bars& bars = it->on->bars;
    const Vec at = place_of(*it).inverse()(finger.now), most = most_scrolled(*it), size = it->size;
    const float reach = float(bars.width + bars.gap) + BESIDE_BAR;
    const bool upright = most.y > 0 && at.x > size.x - reach;
    if (!upright && (most.x <= 0 || at.y <= size.y - reach)) continue;
    const Thumb thumb = upright ? thumb_of(bars, size.y, it->scrolled.y, most.y)
                                : thumb_of(bars, size.x, it->scrolled.x, most.x);
    const float along = (upright ? at.y : at.x) - thumb.begin;
    const float off = along < 0 || along > thumb.length ? along - thumb.length / 2 : 0;
    finger.bar = upright ? Vec(0, thumb.content) : Vec(thumb.content, 0);
    finger.list = it->weak_from_this();
    finger.scrolls = true;
    slide(theatre, *it, finger.bar * off);
    return true;
  }
  return false;
}

bool scroll_with(Theatre& theatre, Finger& finger, Vec by) {
  const auto part = finger.taker ? finger.taker->part.lock() : nullptr;
  if (!finger.scrolls && part) {
    if (Node* const list = list_for(*part, finger.now - finger.start)) {
      finger.list = list->weak_from_this();
      finger.scrolls = true;
      finger.before = finger.now - by;
    }
  }
  if (!finger.scrolls) return false;
  const auto list = finger.list.lock();
  if (list && is_list(*list))
    slide(theatre, *list, within(*list, by) * (finger.bar == Vec() ? Vec(-1) : finger.bar));
  return true;
}

void let_glide(Theatre& theatre, const Finger& finger) {
  const auto list = finger.list.lock();
  if (!list || finger.bar != Vec() || finger.speed.length() < 4 * STANDS) return;
  const double slower = std::min(1.f, FASTEST / finger.speed.length());
  hands_of(theatre).glides.push_back({list, within(*list, finger.speed) * -slower, list->scrolled});
}

std::shared_ptr<Node> stop_gliding(Theatre& theatre, const Node& below_finger) {
  std::vector<Glide>& glides = hands_of(theatre).glides;
  for (const Node* it = &below_finger; it; it = around(*it))
    for (size_t i = 0; i < glides.size(); ++i) {
      const auto list = glides[i].list.lock();
      if (!list || list.get() != it) continue;
      const bool creeps = glides[i].speed.length() < CREEPS;
      glides.erase(glides.begin() + ptrdiff_t(i));
      return creeps ? nullptr : list;
    }
  return nullptr;
}

void glide(Theatre& theatre, Seconds real) {
  if (real <= 0) return;
  Hands& hands = hands_of(theatre);
  for (const auto& finger : hands.fingers) {
    const Vec speed = (finger->now - finger->before) * (1 / real);
    finger->speed = finger->speed + (speed - finger->speed) * (1 - std::exp(-real / MEASURED_OVER));
    finger->before = finger->now;
  }
  if (hands.glides.empty()) return;
  settle(theatre);  // the lists' fields may have moved
  const double left = std::exp(-SLOWS_DOWN * real);
  std::erase_if(hands.glides, [&](Glide& it) {
    const auto list = it.list.lock();
    if (!list || !is_list(*list) || !is_seen(*list) || list->scrolled != it.place) return true;
    const bool moves = slide(theatre, *list, it.speed * ((1 - left) / SLOWS_DOWN));
    it.speed = it.speed * left;
    it.place = list->scrolled;
    return !moves || it.speed.length() < STANDS;
  });
}

void turn_wheel(Theatre& theatre, Node& below_pointer, int clicks) {
  for (Node* it = &below_pointer; it; it = around(*it)) {
    if (!it->on) continue;
    if (const auto turned = it->on->wheel.copy()) return turned(clicks);
    if (!is_list(*it)) continue;
    const Vec by = down(it->on->scroll) ? Vec(0, -CLICK * clicks) : Vec(-CLICK * clicks, 0);
    if (slide(theatre, *it, by)) return;
  }
}

// They are no part of the picture, so they follow in the same frame.
Node* bars_of(Node& list) {
  if (!is_list(list)) return nullptr;
  const Vec most = most_scrolled(list);
  if ((most.x <= 0 && most.y <= 0) || list.on->bars.thumb.a <= 0 || list.size.x <= 0 || list.size.y <= 0)
    return nullptr;
  std::shared_ptr<Node>& thumbs = list.on->thumbs;
  if (!thumbs) thumbs = std::make_shared<Node>(), thumbs->shown = std::make_unique<Shown>();
  thumbs->size = list.size;
  LookOf<Thumbs> look({list.on->bars, list.scrolled, most});
  if (thumbs->look && thumbs->look->same(look)) return thumbs.get();
  thumbs->look.reset(look.kept());
  thumbs->shown->current = false;
  return thumbs.get();
}

}  // namespace engine::inside
