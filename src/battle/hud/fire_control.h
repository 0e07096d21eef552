#pragma once

#include "ballistics/flight.h"
#include "engine/widget.h"

// Turns holding and dragging into the force of a shot. A charge belongs to the finger that began it, and to
// no other. This knows no match and has no place of its own: whoever shows its key and its ruler says where
// they lie. A hold ends when they're disabled, with the turn; so does the charge.
class FireControl : public Living {
 public:
  static const std::string PICTURE;      // on its key
  static constexpr float RULER_RIM = 4;  // around its scale
  enum Mode : uint8_t { SLICE, DRAG };   // hold while the force rises, or drag it

  // While he may not, as when somebody is waited for, the force waits too, and a release fires nothing.
  FireControl(const Schedule&, std::function<bool()> may_charge);

  Part key(Place);    // "DISPARAR"
  Part ruler(Place);  // its scale, with a rim around it. Also pressed in what is kept free inside the place

  void toggle_fire_mode();  // ends a charge
  void update_last_shot_power_marker(double force) { _last = force; }

  Mode mode() const { return _mode; }
  double force() const { return _force; }
  std::optional<double> last_force() const { return _last; }  // or the one that he marked
  bool is_charging() const { return _charge.running(); }

  Signal<> began;          // a charge
  Signal<double> charged;  // so far
  Signal<double> fired;
  Signal<> ended;   // the charge, however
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
  static double held(double share) { return std::clamp(share, 0.01, 0.99); }  // off the scale's ends
  void paint(Painter) const;
};
