#pragma once

#include "engine/stage.h"

namespace engine::inside {

// What the tree's own sources may do with widgets, parts and the stage, and nobody else.
struct Backstage {
  static Root& root(const Widget& widget) { return *widget._root; }
  static Root* root(const Keeper& keeper);  // null: it keeps no widget now
  static Part picture(Widget& widget) { return widget.picture(); }
  static void enter(Widget& widget) { widget.entered(); }
  static void leave(Widget& widget) { widget.leaving(); }

  static Sketch* sketch(const Part& part) { return part._sketch; }
  static unsigned picture(const Part& part) { return part._picture; }
  static const std::shared_ptr<Name>& name(const Spot& spot) { return spot._name; }
  template <class... Values>
  static Closure closure(const Reaction<Values...>& reaction) {
    return reaction._closure;
  }

  static Theatre& theatre(const Stage& stage) { return *stage._theatre; }
  static Hold hold(std::shared_ptr<Touch> touch) {
    Hold hold;
    hold._touch = std::move(touch);
    return hold;
  }
  static Touch& touch(const Hold& hold) { return *hold._touch; }
};

}  // namespace engine::inside
