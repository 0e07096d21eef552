#pragma once

#include "gallery.h"

// A phone whose keyboard is up, as long as it's seen.
class Phone : public Widget {
 public:
  Phone(Stage& stage, Sample::Opened shown) : _stage(stage), _shown(std::move(shown)) {}

 private:
  void entered() override { _stage.keyboard = 300; }
  void leaving() override { _stage.keyboard = 0; }
  Part picture() override { return _shown(); }

  Stage& _stage;
  const Sample::Opened _shown;
};
