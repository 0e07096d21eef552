#pragma once

#include "battle/hud/fire_control.h"
#include "kit/modals.h"
#include "kit/services.h"

// What "Menu" opens in a battle, which goes on behind it. Giving up is punished, so it takes two presses.
class BattleOptions : public Modal {
 public:
  enum Way : uint8_t { ABANDON, END_LESSON };
  BattleOptions(const Services&, const FireControl&, Way out = ABANDON);

  Signal<> mode_pressed;  // the fire mode
  Signal<> left;

 private:
  struct Volume {
    const char* name;
    double part;  // 0 to 1
  };

  Part picture() override;
  Part volume(Volume&), ways_out();
  void set_volumes();

  const Services _services;
  const FireControl& _fire;
  const Way _out;
  Volume _music, _effects;
  bool _is_armed = false;
};
