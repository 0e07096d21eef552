#pragma once

#include "engine/widget.h"

// Opens a match: "READY...", then "GO!".
class ReadyGoBanner : public Widget {
 public:
  Signal<> go;

  void show() { _course = run(); }

 private:
  Part picture() override;
  Task run();

  Text _text;
  double _alpha = 0;
  Seconds _word_since = 0;
  Task _course;
};
