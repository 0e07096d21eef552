/*
 * Packs each thing a part can react to, with a small function, into a Trait, which writes it into
 * a Reactions when told. Callbacks pass through KeptClosure, which takes them over into memory of
 * its own, so they outlast the picture that described them. begin_anew empties a Reactions, so
 * traits told after it start from nothing.
 */
#include <cstring>

#include "engine/tree/node.h"

namespace engine {

namespace inside {

// The buffer only grows: after a closure of 40 bytes, one of 24 needs no allocation. The kind is
// set last, so it never names a closure that isn't in the buffer yet.
void KeptClosure::keep(Closure closure) {
  forget();
  if (!closure.kind) return;
  if (_room < closure.kind->size) {
    _memory.reset(new std::byte[closure.kind->size]);
    _room = closure.kind->size;
  }
  if (closure.kind->move)
    closure.kind->move(_memory.get(), closure.it);
  else
    std::memcpy(_memory.get(), closure.it, closure.kind->size);
  _kind = closure.kind;
}

// Wipes the closure but keeps the buffer for the next one.
void KeptClosure::forget() {
  const Closure::Kind* const old = std::exchange(_kind, nullptr);
  if (old && old->wipe) old->wipe(_memory.get());
}

void Reactions::begin_anew() {
  for (KeptClosure* it :
       std::initializer_list<KeptClosure*>{&tap, &press, &any_press, &follows, &wheel, &entered})
    if (*it) it->forget();
  // -1 means no list, as is_list asks for 0 or more. The bars may stay as they were: they are read
  // for lists only, and scrolls sets both together.
  key = scroll = -1;
  scrolled_to = nullptr;
  typing = nullptr;
  floats = everywhere = false;
  tip.clear();
}

Trait follows(Reaction<Hold> moved) {
  return trait<Closure>([](Reactions& on, Closure& it) { on.follows.keep(it); }, Backstage::closure(moved));
}

Trait floats() {
  return trait<int>([](Reactions& on, int&) { on.floats = true; }, 0);
}

Trait everywhere() {
  return trait<int>([](Reactions& on, int&) { on.everywhere = true; }, 0);
}

}  // namespace inside

using inside::Backstage;
using inside::Closure;
using inside::Reactions;
using inside::Trait;
using inside::trait;

Trait on_tap(Reaction<> tapped) {
  return trait<Closure>([](Reactions& on, Closure& it) { on.tap.keep(it); }, Backstage::closure(tapped));
}

Trait on_press(Reaction<Hold> pressed) {
  return trait<Closure>([](Reactions& on, Closure& it) { on.press.keep(it); }, Backstage::closure(pressed));
}

Trait on_any_press(Reaction<Hold> pressed) {
  return trait<Closure>(
      [](Reactions& on, Closure& it) { on.any_press.keep(it); }, Backstage::closure(pressed));
}

Trait on_wheel(Reaction<int> turned) {
  return trait<Closure>([](Reactions& on, Closure& it) { on.wheel.keep(it); }, Backstage::closure(turned));
}

Trait key(Key key) {
  return trait<Key>([](Reactions& on, Key& it) { on.key = it; }, key);
}

Trait tip(std::string text) {
  return trait<std::string>([](Reactions& on, std::string& it) { on.tip = it; }, std::move(text));
}

// Keeps the pointer, not the value: scrolling writes through it, so the field must live as long as
// the part reacts. With null the node keeps its place itself.
Trait scrolls(Scroll way, Vec* place, Bars bars) {
  struct Scrolling {
    Scroll way;
    Vec* place;
    Bars bars;
  };
  return trait<Scrolling>(
      [](Reactions& on, Scrolling& it) { on.scroll = it.way, on.scrolled_to = it.place, on.bars = it.bars; },
      {way, place, bars});
}

}  // namespace engine
