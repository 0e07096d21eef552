/*
 * Keeps the cannon's angle within the limits of the chosen weapon and converts it to and from the
 * world. The stored angle ignores side and tilt; both come in only on conversion, so turning
 * around or driving over a slope leaves it alone. A change of weapon or mobile renews the limits
 * first and then clamps the angle to them.
 */
#include "vehicles/rules/aim.h"

namespace {

constexpr double FIRST_AERIAL_ANGLE = -45, FIRST_SUB_ANGLE = 18;
constexpr double LOWEST_SHOWN = -65, HIGHEST_SHOWN = 90;

double clamped(double angle, AngleLimits limits) {
  return std::clamp(angle, limits.min, limits.max);
}
double degrees(double radians) {
  return radians * 180 / PI;
}

}  // namespace

void Aim::change_to(MobileId mobile) {
  _mobile = mobile;
  _last_aerial_angle = FIRST_AERIAL_ANGLE;
  _last_sub_angle = FIRST_SUB_ANGLE;
  _is_subterranean = mobile->weapon(_weapon).is_subterranean;
  _limits = VehicleDefinitions::get_weapon_angle_limits(mobile, _weapon);
  // A flying angle that doesn't fit a burrowing weapon starts at 18 instead of at the nearest
  // limit.
  if (_is_subterranean && _current_angle != clamped(_current_angle, _limits))
    _current_angle = _last_sub_angle;
  _current_angle = clamped(_current_angle, _limits);
}

// The old angle has to be stored before the kind and limits change. From -60 in the air, burrowing
// starts at 18, and the way back finds -60 again.
void Aim::choose_weapon(WeaponType weapon, bool force_aerial) {
  (_is_subterranean ? _last_sub_angle : _last_aerial_angle) = clamped(_current_angle, _limits);
  const bool was_subterranean = _is_subterranean;
  _weapon = weapon;
  _is_subterranean = _mobile->weapon(weapon).is_subterranean && !force_aerial;
  _limits = VehicleDefinitions::get_weapon_angle_limits(_mobile, weapon, force_aerial);
  if (_is_subterranean != was_subterranean)
    _current_angle = _is_subterranean ? _last_sub_angle : _last_aerial_angle;
  _current_angle = clamped(_current_angle, _limits);
}

void Aim::set_current_angle(double angle) {
  // std::clamp would let a NaN through, and it would then stay in every later angle.
  if (std::isfinite(angle)) _current_angle = clamped(angle, _limits);
}

double Aim::to_world(double angle, bool faces_right, double tilt) {
  return (faces_right ? angle : -180 - angle) + degrees(tilt);
}
double Aim::elevation(double angle, bool faces_right, double tilt) {
  // A right side that hangs lower takes from the elevation facing right and adds to it facing
  // left: -45 on a tilt of 10 degrees reads 35 or 55.
  return std::clamp(-angle + (faces_right ? -degrees(tilt) : degrees(tilt)), LOWEST_SHOWN, HIGHEST_SHOWN);
}
double Aim::get_real_shoot_angle(double tilt) const {
  return to_world(_current_angle, _faces_right, tilt);
}
int Aim::get_true_elevation_angle(double tilt) const {
  return int(std::round(elevation(_current_angle, _faces_right, tilt)));
}

double Aim::to_local(double real_angle, double tilt) const {
  const double level = real_angle - degrees(tilt), angle = _faces_right ? level : -180 - level;
  const double middle = (_limits.min + _limits.max) / 2;  // the nearer limit may lie beyond a full turn
  return clamped(middle + std::remainder(angle - middle, 360), _limits);
}
