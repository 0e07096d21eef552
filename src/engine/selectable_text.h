#pragma once

#include "engine/controls.h"
#include "engine/core/device.h"

namespace engine {

// A text that the player can take along. With a mouse he marks a part of it and presses Ctrl+C. A finger that
// rests on a word copies that; its drag scrolls the list in which the text lies.
class SelectableText : public Widget {
 public:
  SelectableText(Device&, RichText);
  Signal<> copied;

 private:
  void press(const Hold&), drag(Hold);
  Task rest(Hold);
  void copy();
  size_t below(const Hold&) const;
  Part picture() override;

  Device& _device;
  const RichText _text;
  const std::string _letters;                 // of all its runs
  size_t _pressed = 0, _from = 0, _till = 0;  // in them
  Task _rests;
};

}  // namespace engine
