#pragma once

#include <gtest/gtest.h>

#include "ballistics/flight.h"
#include "engine/rehearsal.h"
#include "engine/tree/theatre.h"

// Touches and reads the screen, and presses keys, as a player does. The test says how time passes meanwhile.
class Fingers {
 public:
  Fingers(Stage& glass, std::function<void(Seconds)> plays_on)
      : _glass(glass), _plays_on(std::move(plays_on)) {}

  bool reads(const char* text) { return _glass.sees(text); }
  void waits_for(const char* text) {
    for (Seconds waited = 0; !reads(text); waited += 0.1) {
      ASSERT_LT(waited, PATIENCE) << text;
      plays_on(0.1);
    }
  }
  void taps(const char* text) {
    waits_for(text);
    plays_on(0.3);  // the curtain may still be lifting
    _glass.press(text), _glass.release();
    plays_on(0.1);
  }
  void clicks(const char* text) {  // with a mouse
    using namespace engine::inside;
    waits_for(text);
    Theatre& theatre = Backstage::theatre(_glass);
    _glass.press(seen_of(theatre, *part_that_says(theatre, text)).centre(), 0, MOUSE), _glass.release();
    plays_on(0.1);
  }
  void writes(const char* text) {  // on a keyboard, whose space bar fires in battle
    for (const char* at = text; *at; ++at) {
      if (*at == ' ') holds(KEY_SPACE, 0.3);
      _glass.type({at, 1});
    }
    plays_on(0.1);
  }
  void taps_beside(const char* text) {  // the key at the end of its line
    using namespace engine::inside;
    waits_for(text);
    Theatre& theatre = Backstage::theatre(_glass);
    const SeenPart* const line = part_that_says(theatre, text);
    ASSERT_TRUE(line);
    const Rect seen = seen_of(theatre, *line);
    _glass.press(Vec(seen.x + seen.w + 70, seen.centre().y)), _glass.release();
    plays_on(0.1);
  }
  void fills(const char* field, const char* text) {  // a field is found by the text in it, which is replaced
    taps(field);
    for (int i = 0; i < 40; ++i) _glass.type("\b");
    _glass.type(text);
    plays_on(0.1);
  }
  void holds(Key key, Seconds time) {
    _glass.press(key);
    plays_on(time);
    _glass.release(key);
    plays_on(TICK);
  }

 protected:
  static constexpr Seconds PATIENCE = 50;
  void plays_on(Seconds time) { _plays_on(time); }

 private:
  Stage& _glass;
  const std::function<void(Seconds)> _plays_on;
};
