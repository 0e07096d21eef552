#include "engine/tree/touch.h"

namespace engine {

namespace inside {

namespace {

constexpr float DEAD_ZONE = 8;  // so far a finger may tremble on a list before it scrolls

void hold(Theatre& theatre, const std::weak_ptr<Node>& part, int fingers) {
  if (const auto node = part.lock()) node->held += fingers;
  theatre.moved = true;
}

void follow(Theatre& theatre, Touch& touch) {
  const auto node = touch.part.lock();
  if (!node) return;
  const SeenPart* const it = find(parts_seen(theatre), node.get());
  if (!it) return;
  const Vec size = node->size;
  touch.in_part = it->place.back()(touch.now);
  touch.share = {
      std::clamp(touch.in_part.x / std::max(1.f, size.x), 0.f, 1.f),
      std::clamp(touch.in_part.y / std::max(1.f, size.y), 0.f, 1.f)};
}

bool hits(const Theatre& theatre, const SeenPart& part, Vec at) {
  if (part.clip >= 0 && !theatre.frame.clips[size_t(part.clip)].holds(at)) return false;
  return Rect(0, 0, part.node->size.x, part.node->size.y).holds(part.place.back()(at));
}

// Those under the finger that could take it, from the uppermost down to the one that lets nothing through.
std::vector<std::shared_ptr<Node>> takers(Theatre& theatre, const Touch& touch) {
  std::vector<std::shared_ptr<Node>> takers;
  for (const SeenPart& it : parts_seen(theatre) | std::views::reverse) {
    const Reactions* const on = it.node->on.get();
    const bool takes = on && (on->tap || on->press || on->scroll >= 0);
    if (touch.key >= 0) {
      if (takes && on->key == touch.key && it.enabled) takers.push_back(it.node->shared_from_this());
    } else if ((takes || it.node->place.solid) && hits(theatre, it, touch.now)) {
      if (!takes || !it.enabled) break;
      takers.push_back(it.node->shared_from_this());
    }
  }
  return takers;
}

void press(Theatre& theatre, const std::shared_ptr<Touch>& touch) {
  const Call call;
  theatre.touched = true;
  theatre.touches.push_back(touch);
  std::vector<std::function<void(Hold)>> watchers;
  for (const SeenPart& it : parts_seen(theatre))
    if (it.node->on && it.node->on->any_press) watchers.push_back(it.node->on->any_press.copy());
  for (const auto& watch : watchers) watch(Backstage::hold(touch));

  for (const auto& node : takers(theatre, *touch)) {
    if (!is_seen(*node)) continue;
    touch->part = node;
    touch->taken = true;
    touch->passed_on = false;
    touch->tap = node->on->tap.copy();
    follow(theatre, *touch);
    hold(theatre, touch->part, 1);
    if (const auto pressed = node->on->press.copy()) pressed(Backstage::hold(touch));
    if (!touch->passed_on) return;
    hold(theatre, touch->part, -1);
    touch->taken = false;
    touch->part.reset();
    touch->tap = nullptr;
  }
}

void end(Theatre& theatre, const std::shared_ptr<Touch>& touch, bool released) {
  const Call call;
  theatre.touched = true;
  std::erase(theatre.touches, touch);
  if (!touch->on) return;
  touch->on = false;
  touch->released = released;
  hold(theatre, touch->part, -1);
  const auto node = touch->part.lock();
  if (!node || !released || !touch->tap) return;
  const SeenPart* const it = find(parts_seen(theatre), node.get());
  if (it && it->enabled && (touch->key >= 0 || hits(theatre, *it, touch->now))) touch->tap();
}

void cancel(Theatre& theatre, Touch& touch) {
  if (!std::exchange(touch.on, false)) return;
  hold(theatre, touch.part, -1);
}

std::shared_ptr<Touch> touch_of(Theatre& theatre, int finger, int key = -1) {
  for (const auto& touch : theatre.touches)
    if (touch->key == key && (key >= 0 || touch->finger == finger)) return touch;
  return nullptr;
}

Node* list_around(Node& node) {
  for (Node* it = &node; it; it = it->parent)
    if (it->on && it->on->scroll >= 0) return it;
  return nullptr;
}

// True when a list scrolls by it.
bool scroll(Theatre& theatre, Touch& touch, Vec by) {
  const auto node = touch.part.lock();
  Node* const list = node ? list_around(*node) : nullptr;
  if (!list) return false;
  const int way = list->on->scroll;
  const Vec moved = touch.now - touch.start;
  const float far =
      std::max(way == ACROSS || way == BOTH ? std::abs(moved.x) : 0, way != ACROSS ? std::abs(moved.y) : 0);
  if (!touch.scrolls && far < DEAD_ZONE) return false;
  if (!std::exchange(touch.scrolls, true)) {
    if (list != node.get()) cancel(theatre, touch);
    touch.part = std::static_pointer_cast<Node>(list->shared_from_this());
  }
  Vec& place = list->on->scrolled_to ? *list->on->scrolled_to : list->scrolled;
  place = place - by;
  theatre.moved = true;
  return true;
}

}  // namespace

void cancel_lost_touches(Theatre& theatre) {
  for (const auto& touch : std::vector(theatre.touches)) {
    if (!touch->on || !touch->taken) continue;
    const auto node = touch->part.lock();
    bool usable = node && theatre_of(*node);
    for (const Node* it = node.get(); usable && it; it = it->parent) usable = it->place.enabled;
    if (!usable) cancel(theatre, *touch);
  }
}

}  // namespace inside

using namespace inside;

bool Hold::on() const {
  return _touch->on;
}

bool Hold::released() const {
  return _touch->released;
}

PressedBy Hold::by() const {
  return _touch->by;
}

Vec Hold::at() const {
  return _touch->in_part;
}

Vec Hold::share() const {
  return _touch->share;
}

Vec Hold::moved() const {
  return _touch->now - _touch->start;
}

void Hold::pass_on() {
  _touch->passed_on = true;
}

void Stage::press(Vec at, int finger, PressedBy by) {
  inside::press(
      *_theatre, std::make_shared<Touch>(Touch{.finger = finger, .by = by, .start = at, .now = at}));
}

void Stage::press(Key key) {
  inside::press(*_theatre, std::make_shared<Touch>(Touch{.key = key, .by = KEYBOARD}));
}

void Stage::drag(Vec by, int finger) {
  const Call call;
  const auto touch = touch_of(*_theatre, finger);
  if (!touch) return;
  _theatre->touched = true;
  touch->now += by;
  if (!scroll(*_theatre, *touch, by) && touch->on) follow(*_theatre, *touch);
}

void Stage::release(int finger) {
  if (const auto touch = touch_of(*_theatre, finger)) end(*_theatre, touch, true);
}

void Stage::release(Key key) {
  if (const auto touch = touch_of(*_theatre, -1, key)) end(*_theatre, touch, true);
}

void Stage::cancel_all() {
  for (const auto& touch : std::vector(_theatre->touches)) end(*_theatre, touch, false);
}

void Stage::point(Vec) {}

void Stage::wheel(int clicks, Vec at) {
  const Call call;
  _theatre->touched = true;
  for (const SeenPart& it : parts_seen(*_theatre) | std::views::reverse)
    if (it.node->on && it.node->on->wheel && hits(*_theatre, it, at))
      return it.node->on->wheel.copy()(clicks);
}

void Stage::type(std::string_view text) {
  const Call call;
  _theatre->touched = true;
  for (const SeenPart& it : parts_seen(*_theatre)) {
    Typing* const field = it.node->on ? it.node->on->typing : nullptr;
    if (!field || !field->focused) continue;
    if (text != "\n")
      field->text += text;
    else if (const auto entered = it.node->on->typed.copy())
      entered();
    return;
  }
}

Part input(Typing* field, Text look, std::string hint, Place place, std::function<void()> entered) {
  struct Typed {
    Typing* field;
    Closure entered;
  };
  look.text = field->text.empty() && !field->focused ? hint : field->text;
  return part(
      std::move(look),
      place,
      on_tap([field] { field->focused = true; }),
      trait<Typed>(
          [](Reactions& on, Typed& it) { on.typing = it.field, on.typed.keep(it.entered); },
          {field, Backstage::closure(Reaction<>(std::move(entered)))}));
}

void Stage::press(std::string_view text, int finger) {
  if (const SeenPart* const it = part_that_says(*_theatre, text))
    press(it->place(it->node->size * 0.5), finger);
  else
    log_line("No part shows: " + std::string(text));
}

}  // namespace engine
