#pragma once

#include "catalogue/vehicle_definitions.h"

// Where a mobile's cannon points. It keeps the cannon's own angle, as if the mobile stood level and faced
// right: in degrees, upwards below 0. Weapons that fly and weapons that burrow have other limits, and each
// kind finds the angle that it had last.
class Aim {
 public:
  explicit Aim(MobileId mobile) { change_to(mobile); }

  double current_angle() const { return _current_angle; }
  AngleLimits limits() const { return _limits; }
  WeaponType weapon() const { return _weapon; }
  bool is_subterranean() const { return _is_subterranean; }
  bool faces_right() const { return _faces_right; }

  // Sets the limits, too. Teleport and heal pot force the aerial ones: they fly, whatever weapon is chosen.
  void choose_weapon(WeaponType, bool force_aerial = false);
  void set_current_angle(double);  // as far as the limits let it
  void set_facing(bool right) { _faces_right = right; }
  void change_to(MobileId);  // keeps weapon and side, and forgets the last angles

  // In the world, where the chassis' tilt (in radians) counts. A shot leaves at the first, players read the
  // second: it's above 0 upwards, and within -65 and 90.
  double get_real_shoot_angle(double tilt) const;
  int get_true_elevation_angle(double tilt) const;
  static double to_world(double angle, bool faces_right, double tilt);  // the same for any angle
  static double elevation(double angle, bool faces_right, double tilt);
  double to_local(double real_angle, double tilt) const;  // the nearest that the cannon can do

 private:
  MobileId _mobile = "toy_soldier";
  WeaponType _weapon = WeaponType::SHOT1;
  AngleLimits _limits = {-85, -5};
  double _current_angle = -45, _last_aerial_angle = -45, _last_sub_angle = 18;
  bool _is_subterranean = false, _faces_right = true;
};
