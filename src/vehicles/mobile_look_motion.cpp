// How a mobile moves beyond what the rules know: what shakes it, and how it and its pilot come to rest.
#include "vehicles/mobile_look.h"

namespace {

constexpr double FELT_FALL = 130, HARD_FALL = 520;  // pixels a second
constexpr Seconds DUST = 0.25;
constexpr Seconds DOME_LIT = 0.35;
constexpr Seconds TOSSED = 0.55;
constexpr double LEAST_TOSS = 9, MOST_TOSS = 42, TOSS_A_POINT = 0.12;
constexpr double BRACES = 0.1;          // leaning back, before it fires
constexpr double FURTHEST_RECOIL = 26;  // beyond that it seems to jump

struct Kick {
  double throws, lifts;
};
// The index is the weapon's number less one, so the order has to follow WeaponType. The first
// number scales how far the recoil goes, the second is the pitch in radians.
constexpr Kick KICKS[] = {{1, 0.05}, {1.22, 0.09}, {1.55, 0.16}};  // by weapon
constexpr Kick ITEM_KICK = {1.35, 0.12};

// Covers a share of what is left, so it slows down towards the target. Without the limit of 1 a
// long frame would overshoot: 0.3 s at 10 a second gives 3, which would throw a value of 1 to -2.
void approach(auto& value, const auto& target, double rate) {
  value += (target - value) * std::min(1.0, rate);
}

}  // namespace

Task MobileLook::live() {
  Seconds until_blink = _random.between(3.5, 5);
  for (;;) {
    const Seconds passed = co_await next_frame();
    // A wreck skips animate, so its timers and offsets stay as they were.
    if (_mobile.is_defeated_wreck()) continue;
    animate(passed);
    const bool calm =
        !_charge && std::abs(_mobile.chassis().velocity().x) < 8 && _shock <= 0 && _shake < 0.05;
    // The order of the conditions matters: the wait for a blink runs down only while the face is
    // idle and the mobile calm.
    if (_face != Face::IDLE || !calm || (until_blink -= passed) > 0) continue;
    until_blink = _random.between(3.5, 5);
    make_face(Face::BLINK, 0.14);
  }
}

void MobileLook::animate(Seconds passed) {
  // Taken before the timers run down, so the first frame after a shot still has a launch of 1.
  const double launch = _launch / LAUNCH, charge = _charge.value_or(0),
               speed = _mobile.chassis().velocity().x;
  const bool wounded = _mobile.hull().is_wounded_critical_state() && !drives();
  track_fall();
  for (Seconds* timer : {&_launch, &_shock, &_cheer, &_dust, &_item}) *timer = std::max(0.0, *timer - passed);
  for (double* value : {&_squash, &_pulse}) approach(*value, 0, 10 * passed);
  approach(_pitch, 0, 8 * passed);
  approach(_shake, 0, 8 * passed);
  _flash = std::max(0.0, _flash - 5 * passed);
  _dome_hit = std::max(0.0, _dome_hit - passed / DOME_LIT);
  approach(_recoil, 0, 10 * passed);

  // A shock replaces the random shaking with a fast, regular tremble. Charge and launch are added
  // to either.
  _jitter = _shock > 0 ? Vec{3.5 * std::sin(95 * now()), 2.2 * std::cos(110 * now())}
                       : Vec{_random.between(-1, 1), _random.between(-1, 1)} * _shake;
  _jitter += Vec{_random.between(-2.4, 2.4), _random.between(-1.28, 1.28)} * charge;
  _jitter += at_angle(aim(), 5.5 * launch) * Vec{facing(), 1};
  // This timer isn't in the list above because it runs down here, where its end has to be noticed.
  // The path is a parabola: a hit of 200 gives a height of 24, reached halfway, where 4 * 24 * 0.5
  // * 0.5 is 24.
  if (_tossed > 0) {
    const double flown = 1 - std::max(0.0, _tossed -= passed) / TOSSED;
    _jitter.y -= float(4 * _toss_height * flown * (1 - flown));
    if (_tossed <= 0) _squash = std::max(_squash, 0.6);  // it lands
  }
  if (drives()) _jitter.y -= 3 * std::abs(std::sin(18 * now()));

  const double rocks = wounded ? 0.035 * std::sin(4.2 * now()) : 0;
  const double drift =
      _rig.mobile->anim_style == AnimType::WHEELS ? std::clamp(speed * 0.002, -0.15, 0.15) : 0;
  // A negative tilt lifts the right side, so the sign follows the facing, and the front rises on
  // either side.
  const double braced = -BRACES * charge * facing();
  approach(_tilt, drift + _pitch + rocks + braced, 8 * passed);

  approach(_airstream, drives() ? 1.65 : _launch > 0 ? 1.45 : 1, 8 * passed);
  // Adds up the phase instead of multiplying the time, so a change of airstream alters the pace
  // without a jump.
  _sway += 3.8 * _airstream * passed;

  const double hop = _cheer > 0 ? -9 * std::abs(std::sin(16 * now())) : 0;
  const double breath = wounded ? 2.5 + 2.2 * std::sin(5.2 * now()) : 3.5 * std::sin(3.2 * now()) + hop;
  const double raised = _item / ITEM;
  // Takes the speed without its sign, since backwards is always to the left in a frame that faces
  // right.
  const Vec drag = {-std::clamp(std::abs(speed) * 0.08, 0.0, 10.0), breath - 4.5 * raised};
  approach(_pilot_at, drag + Vec{5, -2} * launch, 10 * passed);
  // Upright at 45 degrees. An aim of 85 degrees is 40 more and leans him by -0.14, which is also
  // the limit.
  const double leans = std::clamp((std::abs(aim()) * 180 / PI - 45) * -0.0035, -0.14, 0.14);
  const double thrown = _charge   ? -0.08 * charge
                        : wounded ? -0.06
                                  : 0.12 * launch + 0.09 * raised * std::sin(20 * now());
  approach(_lean, leans + thrown, 8 * passed);
}

// Remembers the greatest speed while in the air, because the chassis has already cleared its own
// when it stands. Landing at 390 squashes it by 390 / 520 = 0.75; up to 130 nothing shows.
void MobileLook::track_fall() {
  if (!_mobile.chassis().is_on_floor()) {
    _fall_speed = std::max(_fall_speed, double(_mobile.chassis().velocity().y));
    return;
  }
  if (_fall_speed > FELT_FALL) {
    _squash = std::max(_squash, std::min(1.0, _fall_speed / HARD_FALL));
    _dust = DUST;
  }
  _fall_speed = 0;
}

void MobileLook::take_hit(const Hit& hit) {
  if (hit.met_shield) _dome_hit = 1;
  if (hit.shield_lost > 0 && _mobile.hull().shield_hp() <= 0) _shield_burst_at = now();
  // A hit that shows no damage can light the dome, but neither shakes the mobile nor changes the
  // face.
  if (hit.shown <= 0) return;
  _shake = std::clamp(_shake + hit.shown * 0.1, 10.0, 30.0);
  _squash = 1;
  _toss_height = std::clamp(hit.shown * TOSS_A_POINT, LEAST_TOSS, MOST_TOSS);
  _tossed = TOSSED;
  _flash = 0.92;
  _flash_colour = hit.is_shield_only() ? 0x33f2ff : WHITE;
  make_face(Face::HURT, 1.35);
}

void MobileLook::take_shock(Seconds duration) {
  _shock = duration;
  light_up(0x4debff);
}

void MobileLook::light_up(Colour colour, double part) {
  _flash = part;
  _flash_colour = colour;
}

void MobileLook::shoot(double angle, double force_ratio, bool with_item) {
  const WeaponType weapon = _mobile.aim().weapon();
  const bool is_ss = weapon == WeaponType::SS;
  const Kick& kick = with_item && !is_ss ? ITEM_KICK : KICKS[size_t(weapon) - 1];
  // The angle comes in degrees and in the world. Without the chassis' tilt it fits the picture,
  // which tilts along with it.
  const double direction = angle * PI / 180 - _mobile.chassis().tilt();
  const double thrown = std::min(FURTHEST_RECOIL, force_ratio * MAX_SHOOT_FORCE * 0.08 * kick.throws);
  _recoil = at_angle(direction, -thrown);
  _pitch = -kick.lifts * facing();
  _launch = LAUNCH;
  // Old flashes are dropped only here, at the next shot, so whoever draws them has to look at
  // their age.
  std::erase_if(_flashes, [this](const Flash& flash) { return now() - flash.since > 1; });
  _flashes.push_back({muzzle(), direction, weapon, now()});
  if (with_item) _item = ITEM;
  if (is_ss || with_item) _cheer = 0.65;
  // A hurt or victorious face stays. Setting FURY_SS again gives it an end, which it doesn't have
  // while the weapon is merely chosen.
  if (is_ss && (_face == Face::IDLE || _face == Face::BLINK || _face == Face::FURY_SS))
    make_face(Face::FURY_SS, 1.25);
}

// He looks grim while his special shot is chosen, and for a moment after it has left.
void MobileLook::choose_weapon(WeaponType weapon) {
  _pulse = 1;
  // A running _face_ends means that the shot has left and the grim face will end by itself.
  // Without one it would last, so it's ended here.
  if (weapon == WeaponType::SS)
    make_face(Face::FURY_SS);
  else if (_face == Face::FURY_SS && !_face_ends.running())
    make_face(Face::IDLE);
}

void MobileLook::make_face(Face face, Seconds duration) {
  // A blink may only interrupt the idle face, or it would cut a longer one short and leave him
  // idle.
  if (face == Face::BLINK && _face != Face::IDLE) return;
  if (face != Face::IDLE && !OcclusionRules::can_display_facial_expression(_worn.head, _worn.face)) return;
  show_face(face);
  // The end of the face before must not cut this one short. With no duration nothing replaces it,
  // and the face stays.
  _face_ends.stop();
  if (duration > 0) _face_ends = after(duration, [this] { show_face(Face::IDLE); });
}

void MobileLook::show_face(Face face) {
  _face = face;
  _pilot = _composer.get_pilot_mounted_fg_layer_texture(_rig.mobile, _worn, face);
}

void MobileLook::cheer() {
  _cheer = 0.65;
  make_face(Face::VICTORY, 1.6);
}
