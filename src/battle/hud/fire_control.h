#pragma once

#include "ballistics/flight.h"
#include "engine/widget.h"

// Turns holding and dragging into the force of a shot. A charge follows only the finger that began it. This
// class knows no match, and the caller says where its key and its ruler lie. When they're disabled, as at the
// turn's end, the hold ends, and the charge with it.
class FireControl : public Living {
 public:
  static const std::string PICTURE;      // on its key
  static constexpr float RULER_RIM = 4;  // around its scale
  enum Mode : uint8_t { SLICE, DRAG };   // hold while the force rises, or drag it

  // While that's false, as during a pause, the force doesn't grow, and a release fires nothing.
  FireControl(const Schedule&, std::function<bool()> may_charge);

  Part key(Place);    // "DISPARAR"
  Part ruler(Place);  // the scale, with a rim. What `inside` keeps free around it can be pressed, too

  void toggle_fire_mode();  // ends a charge
  void update_last_shot_power_marker(double force) { _last = force; }

  Mode mode() const { return _mode; }
  double force() const { return _force; }
  std::optional<double> last_force() const { return _last; }  // or one that the player has marked
  bool is_charging() const { return _charge.running(); }

  Signal<> began;          // a charge
  Signal<double> charged;  // so far
  Signal<double> fired;
  Signal<> ended;   // the charge, with or without a shot
  Signal<> marked;  // a force on the ruler, to remember

 private:
  enum Steering : uint8_t { KEY, RULER };

  void press(Hold, Steering);
  Task charge(Hold, Steering);
  Task mark(Hold);

  const std::function<bool()> _may_charge;
  Mode _mode = SLICE;
  double _force = 0;
  std::optional<double> _last;  // the force to remember
  Task _charge;
};

struct LastMark {  // a pin in the ruler, as high as its scale, with its name on the upper edge
  static double clamped(double share) { return std::clamp(share, 0.01, 0.99); }  // off the scale's ends
  void paint(Painter) const;
};
