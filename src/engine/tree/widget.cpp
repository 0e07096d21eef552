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

Vec Widget::size() const {
  if (settling_now)
    settling_now->answers.push_back({.widget = _root, .told = {0, 0, _root->room.x, _root->room.y}});
  else if (Theatre* const theatre = theatre_of(*_root))
    settle(*theatre);
  else
    settle_all();
  return _root->room;
}

bool Widget::seen() const {
  return is_seen(*_root);
}

Edges Widget::safe() const {
  const Theatre* const theatre = theatre_of(*_root);
  return theatre ? theatre->stage.safe : Edges{};
}

Part Spot::operator=(Part named) {
  if (Sketch* const sketch = Backstage::sketch(named))
    sketch->names = new (room(sizeof(Naming), nullptr)) Naming{this, sketch->names};
  return named;
}

Spot::Spot() : _name(std::make_shared<Name>()) {}

Rect Spot::on_glass() const {
  if (settling_now) {
    settling_now->answers.push_back({.name = _name, .told = box_of(*_name)});
    return settling_now->answers.back().told;
  }
  if (!_name->theatre.lock()) settle_all();
  if (const auto theatre = _name->theatre.lock()) parts_seen(*theatre);  // with what has been scrolled
  return box_of(*_name);
}

}  // namespace engine
