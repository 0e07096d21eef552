#pragma once

#include "gallery.h"

// Shows a picture on a phone whose on-screen keyboard is open.
class WithKeyboard : public Widget {
 public:
  WithKeyboard(Stage& stage, Sample::Opened picture) : _stage(stage), _picture(std::move(picture)) {}

 private:
  void entered() override { _stage.keyboard = 300; }
  void leaving() override { _stage.keyboard = 0; }
  Part picture() override { return _picture(); }

  Stage& _stage;
  const Sample::Opened _picture;
};
