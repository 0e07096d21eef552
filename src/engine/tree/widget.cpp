#include "engine/core/runtime.h"
#include "engine/tree/sketch.h"
#include "engine/tree/theatre.h"

namespace engine {

using namespace inside;

namespace {

// When it's dropped, everything in it is still alive.
void end(Widget& widget) {
  Root& root = Backstage::root(widget);
  leave(root);
  root.widget = nullptr;
  if (root.parent) unhang(*root.parent);
}

}  // namespace

Widget::Widget() : _root(std::make_shared<Root>()) {
  _root->widget = this;
  life_of(*this)->widget = this;
  life_of(*this)->leaves = end;
}

Widget::~Widget() = default;

// The widget, or the spot below, may end while everything is laid out. So `this` isn't used afterwards.
Vec Widget::size() const {
  const auto root = _root;
  if (settling_now)
    settling_now->answers.push_back({.widget = root, .told = {0, 0, root->room.x, root->room.y}});
  else if (Theatre* const theatre = theatre_of(*root))
    settle(*theatre);
  else
    settle_all();
  return root->room;
}

bool Widget::seen() const {
  return is_seen(*_root);
}

Edges Widget::safe() const {
  const Theatre* const theatre = theatre_of(*_root);
  return theatre ? theatre->stage.safe : Edges{};
}

Part Spot::operator=(Part named) {
  if (Sketch* const sketch = Backstage::sketch(named)) sketch->names = sketched<Naming>(this, sketch->names);
  return named;
}

Spot::Spot() : _name(std::make_shared<Name>()) {}

Rect Spot::on_glass() const {
  const auto name = _name;
  if (settling_now) {
    const Rect told = box_of(*name);
    settling_now->answers.push_back({.name = name, .told = told});
    return told;
  }
  if (!name->theatre.lock()) settle_all();
  if (const auto theatre = name->theatre.lock()) parts_seen(*theatre);  // with what has been scrolled
  return box_of(*name);
}

}  // namespace engine
