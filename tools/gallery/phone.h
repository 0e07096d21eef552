#pragma once

#include "gallery.h"

// A phone's glass, as long as it's seen: with a notch, or with the keyboard up.
class Phone : public Widget {
 public:
  Phone(Stage& stage, Edges notch, double keyboard, Sample::Opened shown)
      : _stage(stage), _notch(notch), _keyboard(keyboard), _shown(std::move(shown)) {}

 private:
  void entered() override { _stage.safe = _notch, _stage.keyboard = _keyboard; }
  void leaving() override { _stage.safe = {}, _stage.keyboard = 0; }
  Part picture() override { return _shown(); }

  Stage& _stage;
  const Edges _notch;
  const double _keyboard;
  const Sample::Opened _shown;
};
