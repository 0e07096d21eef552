/*
 * Turns what fingers, mouse buttons and keys do on a stage into calls of the parts' reactions. A
 * press is offered from the uppermost candidate down until one takes it; moves and the end then go
 * to that taker, while watchers have touches of their own. A lift, a lost part or a list that
 * begins to scroll ends the taker's touch. Reactions may change pictures and fingers, so lists and
 * functions are copied, and questions about the parts settled, before the calls.
 */
#include "engine/tree/touch.h"

#include "engine/tree/show.h"

namespace engine {

namespace inside {

namespace {

// When the part has gone, only `now` still follows the finger. A side shorter than 1 counts as 1,
// so nothing is divided by zero. In a part 200 wide, x = 50 gives a share of 0.25, and x = -10
// gives 0.
void move_to(Touch& touch, Vec at) {
  touch.now = at;
  const auto node = touch.part.lock();
  if (!node) return;
  const Vec size = node->size;
  touch.in_part = place_of(*node).inverse()(at);
  touch.share = {
      std::clamp(touch.in_part.x / std::max(1.f, size.x), 0.f, 1.f),
      std::clamp(touch.in_part.y / std::max(1.f, size.y), 0.f, 1.f)};
}

std::shared_ptr<Touch> touch_on(const std::shared_ptr<Node>& node, const Finger& finger) {
  auto touch = std::make_shared<Touch>();
  touch->by = finger.by;
  touch->part = node;
  touch->start = finger.start;
  move_to(*touch, finger.now);
  return touch;
}

// By what its picture says now, not what it said at the press: the field that it changes may have moved.
void tell_follower(Node& node, const std::shared_ptr<Touch>& touch) {
  if (const auto follows = node.on ? node.on->follows.copy() : nullptr) follows(Backstage::hold(touch));
}

// Everything has to be missing: a hidden part that still has a look, content, a guest or a
// reaction to presses counts as a part.
bool is_nothing(const Node& node) {
  return !node.place.visible && !node.look && node.content.empty() && !node.guest &&
         !(node.on && node.on->takes_presses());
}

// It went, another part stands in its place, or it was disabled. A part that is only hidden isn't lost.
bool lost(const Touch& touch) {
  const auto node = touch.part.lock();
  return !node || !theatre_of(*node) || is_nothing(*node) || !is_enabled(*node);
}

// The first end decides: a watcher cancelled because its part went stays cancelled, even if the
// finger is released later.
void end(Touch& touch, bool released) {
  if (!touch.on) return;
  touch.on = false;
  touch.released = released;
}

void end_taker(Theatre& theatre, Finger& finger, bool released) {
  // Taken out before the follower is called, so a reaction that ends this finger again finds no
  // taker.
  const auto touch = std::exchange(finger.taker, nullptr);
  if (!touch || !touch->on) return;
  end(*touch, released);
  theatre.parts_stale = theatre.pictures_stale = true;
  const auto node = touch->part.lock();
  if (!node) return;
  // Undoes the count of press_part. A touch that has ended already returned above, so it isn't
  // counted down twice.
  --node->held;
  if (theatre_of(*node)) tell_follower(*node, touch);
}

void cancel_lost(Theatre& theatre) {
  if (hands_of(theatre).fingers.empty()) return;
  // Over a copy, since end_taker calls a follower, and that may change the list of fingers.
  for (const auto& finger : std::vector(hands_of(theatre).fingers)) {
    if (finger->taker && lost(*finger->taker)) end_taker(theatre, *finger, false);
    for (const auto& watcher : std::vector(finger->watchers))
      if (lost(*watcher)) end(*watcher, false);
  }
}

// Those under the finger that could take it, from the uppermost down to the one that lets nothing through.
std::vector<std::shared_ptr<Node>> takers(Theatre& theatre, const Finger& finger) {
  std::vector<std::shared_ptr<Node>> takers;
  for (const SeenPart& it : parts_seen(theatre) | std::views::reverse) {
    if (it.ghost) continue;
    const Reactions* const on = it.node->on.get();
    const bool takes = on && on->takes_presses();
    // A key has no place to hit: each enabled part that names it is a candidate, and a disabled
    // one doesn't end the search.
    if (finger.key >= 0) {
      if (on && on->key == finger.key && it.enabled) takers.push_back(it.node->shared_from_this());
    } else if ((takes || it.node->place.solid) && hits(theatre, it, finger.now)) {
      // A disabled part, or one that is only solid, swallows the press. Below an enabled taker the
      // search goes on, in case that one passes the press on.
      if (!takes || !it.enabled) break;
      takers.push_back(it.node->shared_from_this());
    }
  }
  return takers;
}

void tell_watchers(Theatre& theatre, Finger& finger) {
  // Gathered first and called afterwards, because a watcher may change a field, and then the list
  // of parts is no longer good.
  std::vector<std::function<void()>> calls;
  for (const SeenPart& it : parts_seen(theatre)) {
    if (!it.node->on || !it.node->on->any_press) continue;
    finger.watchers.push_back(touch_on(it.node->shared_from_this(), finger));
    calls.push_back([watch = it.node->on->any_press.copy(), touch = finger.watchers.back()] {
      if (touch->on) watch(Backstage::hold(touch));
    });
  }
  for (const auto& call : calls) call();
}

// The second tap of a hasty player is meant for the part that the first one hit. When that has gone, it must
// hit neither what lay below it nor what has come in its place.
bool is_meant_for_gone_part(Theatre& theatre, const Finger& finger) {
  // A tap closes a button; another 0.2 seconds later and 20 units away is dropped, but after 0.4
  // seconds it counts. If the first part is still seen and enabled, the second tap is an ordinary
  // press.
  constexpr Seconds HASTE = 0.3;
  constexpr float NEAR = 60;
  const auto& last = hands_of(theatre).last;
  if (!last || finger.key >= 0 || last->since > HASTE || (finger.now - last->at).length() > NEAR)
    return false;
  const auto node = last->part.lock();
  const SeenPart* const it = node ? find(parts_seen(theatre), node.get()) : nullptr;
  return !it || it->ghost || !it->enabled;
}

// False when the part passes the press on to what lies below.
bool press_part(Theatre& theatre, Finger& finger, const std::shared_ptr<Node>& node) {
  const auto touch = touch_on(node, finger);
  finger.taker = touch;
  finger.tap = node->on->tap.copy();
  if (finger.key < 0) hands_of(theatre).last = {node, finger.now};
  ++node->held;
  theatre.parts_stale = true;
  // Copied before the follower is called, which may change what the node holds.
  const auto pressed = node->on->press.copy();
  tell_follower(*node, touch);
  if (pressed) pressed(Backstage::hold(touch));
  if (!touch->passed_on) return true;
  end_taker(theatre, finger, false);
  finger.tap = nullptr;
  return false;
}

// A key is found by itself alone, whatever the number; a finger needs its number and no key.
std::shared_ptr<Finger> find_finger(Theatre& theatre, int number, int key = -1) {
  for (const auto& it : hands_of(theatre).fingers)
    if (it->key == key && (key >= 0 || it->number == number)) return it;
  return nullptr;
}

// Only the part that took the press gets the release.
void lift(Theatre& theatre, const std::shared_ptr<Finger>& finger, bool released) {
  const Call call;
  theatre.pictures_stale = true;
  // Out of the list before anything is called, so that no reaction can lift it a second time.
  std::erase(hands_of(theatre).fingers, finger);
  const std::vector<SeenPart>& parts = parts_seen(theatre);
  for (const auto& watcher : finger->watchers) end(*watcher, released && !lost(*watcher));
  if (finger->scrolls) {
    if (released) let_glide(theatre, *finger);
    return;
  }
  const auto node = finger->taker ? finger->taker->part.lock() : nullptr;
  const SeenPart* const it = node ? find(parts, node.get()) : nullptr;
  // Decided before end_taker, which empties `taker` and calls a follower that may make `parts`
  // outdated.
  const bool taps = released && it && it->enabled && finger->taker->on && !lost(*finger->taker) &&
                    (finger->key >= 0 || hits(theatre, *it, finger->now));
  if (finger->taker) end_taker(theatre, *finger, released && !lost(*finger->taker));
  if (released && finger->key < 0) {
    // A field gets the caret instead of a tap. A release anywhere else ends typing, but that of a
    // key or a scrolling finger doesn't.
    if (taps && node->on->typing) return type_here(theatre, *node, finger->now);
    stop_typing(theatre);
  }
  if (!taps || !finger->tap) return;
  finger->tap();
  theatre.stage.tapped();
}

void press(Theatre& theatre, Finger fresh) {
  const Call call;
  theatre.pictures_stale = true;
  // A second press without a release in between cancels the first.
  if (const auto before = find_finger(theatre, fresh.number, fresh.key)) lift(theatre, before, false);
  if (is_meant_for_gone_part(theatre, fresh)) return;
  const auto finger = std::make_shared<Finger>(std::move(fresh));
  finger->before = finger->start = finger->now;
  const auto may_take = takers(theatre, *finger);  // before a watcher hides one of them
  hands_of(theatre).fingers.push_back(finger);
  if (finger->key < 0 && !may_take.empty()) {
    if (const auto list = stop_gliding(theatre, *may_take.front())) {  // and nothing in it is pressed
      finger->list = list;
      finger->scrolls = true;
    }
  }
  const bool on_bar =
      finger->by == MOUSE && !may_take.empty() && grab_bar(theatre, *finger, *may_take.front());
  tell_watchers(theatre, *finger);
  if (finger->scrolls || on_bar) return;
  for (const auto& node : may_take) {
    // A reaction may have ended the finger or hidden the next candidate. Either ends the press; it
    // doesn't fall through to a lower part.
    const bool still_down = std::ranges::count(hands_of(theatre).fingers, finger);
    if (!still_down || !is_seen(*node) || press_part(theatre, *finger, node)) return;
  }
}

void move(Theatre& theatre, const std::shared_ptr<Finger>& finger, Vec by) {
  const Call call;
  theatre.pictures_stale = true;
  // Whether a part is lost, and where it lies, is judged by up-to-date pictures.
  settle(theatre);
  cancel_lost(theatre);
  finger->now += by;
  for (const auto& watcher : finger->watchers)
    if (watcher->on) move_to(*watcher, finger->now);
  if (const auto touch = finger->taker; touch && !finger->scrolls) {
    move_to(*touch, finger->now);
    if (const auto node = touch->part.lock()) tell_follower(*node, touch);
  }
  // Asked after the follower was told, since it may call keep() during this very move.
  const bool kept = finger->taker && finger->taker->kept;
  if (finger->key >= 0 || kept || !scroll_with(theatre, *finger, by)) return;
  end_taker(theatre, *finger, false);
  finger->tap = nullptr;
  hands_of(theatre).last.reset();  // it was no tap
}

}  // namespace

// Holds that the game still keeps say from now on that they are off. No reaction is called.
Hands::~Hands() {
  for (const auto& finger : fingers) {
    if (finger->taker) end(*finger->taker, false);
    for (const auto& watcher : finger->watchers) end(*watcher, false);
  }
}

void advance_hands(Theatre& theatre, Seconds real) {
  cancel_lost(theatre);
  Hands& hands = hands_of(theatre);
  hands.pointing += real;
  if (hands.last) hands.last->since += real;
  close_lost_choices(theatre);
  glide(theatre, real);
  blink_caret(theatre, real);
  lift_above_keyboard(theatre, real);
}

bool hits(const Theatre& theatre, const SeenPart& part, Vec at) {
  if (part.node->on && part.node->on->everywhere) return true;
  if (part.clip >= 0 && !theatre.frame.clips[size_t(part.clip)].holds(at)) return false;
  // The scale is tested first, so the place of a part shrunk to nothing is never inverted.
  return part.place.scale() > 0 &&
         Rect(0, 0, part.node->size.x, part.node->size.y).holds(part.place.inverse()(at));
}

Vec within(const Node& node, Vec way) {
  // A way has no place, so the shift is taken off again. For a part at (100, 50) in double size,
  // the way (10, 0) becomes (-45, -25) - (-50, -25) = (5, 0).
  const Affine back = place_of(node).inverse();
  return back(way) - back.origin;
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
  // Read once, right after the press reaction; later calls change nothing.
  _touch->passed_on = true;
}

void Hold::keep() {
  _touch->kept = true;
}

void Stage::press(Vec at, int finger, PressedBy by) {
  used();
  if (by == FINGER) hands_of(*_theatre).has_mouse = false;
  hands_of(*_theatre).pointing = 0;
  inside::press(*_theatre, {.number = finger, .by = by, .now = at});
}

void Stage::press(Key key) {
  used();
  if (type_key(*_theatre, key)) return;
  inside::press(*_theatre, {.key = key, .by = KEYBOARD, .now = hands_of(*_theatre).pointer});
}

void Stage::press(std::string_view text, int finger) {
  if (const SeenPart* const it = part_that_says(*_theatre, text))
    press(seen_of(*_theatre, *it).centre(), finger);
  else
    log_line("No part shows: " + std::string(text));
}

void Stage::drag(Vec by, int finger) {
  used();
  if (const auto it = find_finger(*_theatre, finger)) move(*_theatre, it, by);
}

void Stage::release(int finger) {
  if (const auto it = find_finger(*_theatre, finger)) lift(*_theatre, it, true);
}

void Stage::release(Key key) {
  if (const auto it = find_finger(*_theatre, -1, key)) lift(*_theatre, it, true);
}

void Stage::cancel_all() {
  // The copy also keeps each finger alive while lift erases it from the list.
  for (const auto& it : std::vector(hands_of(*_theatre).fingers)) lift(*_theatre, it, false);
}

// A key that is held has the place of the pointer.
void Stage::point(Vec at) {
  used();
  Hands& hands = hands_of(*_theatre);
  const Vec by = at - hands.pointer;
  if (by.length() > 0) hands.pointing = 0;
  hands.pointer = at;
  hands.has_mouse = true;
  settle(*_theatre);
  look_below_pointer(*_theatre);
  // Held keys are dragged along: pressed at (100, 100), with the pointer now at (130, 100), a key
  // has moved by (30, 0).
  for (const auto& it : std::vector(hands.fingers))
    if (it->key >= 0) move(*_theatre, it, by);
}

}  // namespace engine
