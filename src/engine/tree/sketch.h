#pragma once

#include "engine/widget.h"

// What a picture has just described. It lies in memory that every picture uses again: what stays the same is
// compared and forgotten, and costs no allocation.
namespace engine::inside {

struct Naming {  // _ruler = part(…)
  Spot* spot = nullptr;
  Naming* next = nullptr;
};

struct Sketch {
  Place place = {};
  AnyLook* look = nullptr;
  Trait* traits = nullptr;
  Naming* names = nullptr;
  Root* guest = nullptr;  // of the widget that is shown here
  Sketch *first = nullptr, *last = nullptr, *next = nullptr;
  size_t who = 0;       // see Node
  bool list = false;    // from each(): its parts lie directly in what it lies in
  bool placed = false;  // it's in another one already
};

// While one exists, parts can be made; afterwards all that they took is free again. They may be nested.
class Picturing {
 public:
  Picturing();
  ~Picturing();
  Picturing(const Picturing&) = delete;

  const Sketch* picture(const Part&) const;  // null: nothing is seen

 private:
  size_t _block, _used, _wipes;
  unsigned _outer;
};

// Says what is wrong with a picture, but not sixty times a second.
void complain(const char* what);

}  // namespace engine::inside
