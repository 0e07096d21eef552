/*
 * Draws a vehicle with its pilot, barrel, dust, smoke, shield and shots, and moves it by offsets
 * that fade. live() asks for the state once a frame and lets move_on() bring offsets, angles and
 * timers nearer to rest; take_hit(), take_shock(), shoot() and cheer() push these values up, and
 * picture() turns them into parts. Positions are measured from the point on the ground, with y
 * growing downwards. Chassis, pilot and barrel are mirrored together, while flashes and the charge
 * lie outside and take their place from muzzle().
 */
#include "examples/mobile_look.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr Vec FRAME = {460, 340}, STANDS = {230, 314};  // its point on the ground
constexpr Seconds LAUNCH = 0.22, FLASH = 0.22;
constexpr double WOUNDED = 0.3, SMOKES = 0.35;
// Weapons and tiers count from 1 to 3, here and in KICKS, so the index is one less; another number
// would read beyond the array.
constexpr Colour WEAPONS[] = {0x38bdf8, 0xfb923c, 0xfde047};

struct Kick {
  double throws, lifts;
  float flash;
  int sparks;
};
constexpr Kick KICKS[] = {{1, 0.05, 28, 12}, {1.22, 0.09, 36, 18}, {1.55, 0.16, 48, 28}};

struct Layer {
  Picture picture;
  void paint(Painter p) const { p.draw(picture, {-STANDS.x, -STANDS.y, FRAME.x, FRAME.y}); }
};
struct ContactShadow {
  void paint(Painter p) const { p.disc({0, 2}, {34, 10}, {BLACK, 0.45}); }
};
struct MuzzleFlash {
  Colour colour;
  float size;
  void paint(Painter p) const {
    p.disc(0, size / 2, {colour, 0.5});
    p.disc(0, size / 5, WHITE);
  }
};

double approached(double value, double target, double rate) {
  // With the rate held to 1 a long frame lands on the target and doesn't shoot past it: at rate 10
  // * passed, 1/60 s covers a sixth of the way and 0.2 s all of it.
  return value + (target - value) * std::min(1.0, rate);
}
Vec approached(Vec value, Vec target, double rate) {
  return value + (target - value) * std::min(1.0, rate);
}

}  // namespace

MobileLook::MobileLook(Rig rig, std::function<MobileState()> state, Random& random)
    : _rig(std::move(rig)), _state(std::move(state)), _random(random) {
  _life = live();
}

Part MobileLook::picture() {
  const MobileState it = _state();
  Place dome = exactly({-78, -134, 156, 150});
  dome.visible = it.shield > 0 && !it.wrecked;
  dome.order = 25;
  dome.shader = "hex_shield";
  const bool dust = drives(it), smoke = it.health > 0 && it.health < SMOKES;
  return part(
      {.lay = POINT, .order = it.wrecked ? 1 : 2},
      part(ContactShadow{}, {.order = -1}),
      part(
          Particles{
              .amount = dust ? 14 : 0,
              .life = 0.42,
              .pull = {0, 90},
              .direction = it.speed.x > 0 ? -2.1 : -1.0,
              .spread = 0.96,
              .speed = {16, 38},
              .size = {2.5, 5},
              .colours = {{0xad946f, 0.72}}},
          {.at = {0, -2}, .order = -1}),
      chassis(it),
      part(
          Particles{
              .amount = smoke ? 18 : 0,
              .life = 0.85,
              .pull = {0, -45},
              .speed = {18, 42},
              .size = {3.5, 7.5},
              .colours = {{0x383840, 0.78}}},
          {.at = {0, -42}, .order = 22}),
      part(Box{}, dome),
      part(
          Particles{
              .amount = 18,
              .life = 0.32,
              .spread = PI,
              .speed = {12, 32},
              .size = {2, 4.5},
              .colours = {WEAPONS[it.weapon - 1]}},
          {.at = muzzle(it), .visible = it.charge >= 0, .order = 28, .scale = mix(0.75, 1.55, it.charge)}),
      each(_flashes, [this](const Flash& flash) {
        const Kick& kick = KICKS[flash.tier - 1];
        // Age in flash lengths: 1 is 0.22 s. The part stays until 1.5, which is 0.33 s, longer
        // than the 0.28 s that its sparks live.
        const double age = (now() - flash.since) / FLASH;
        return part(
            {.at = flash.at, .lay = POINT, .visible = age < 1.5, .order = 35},
            part(
                MuzzleFlash{WEAPONS[flash.tier - 1], kick.flash},
                {.scale = mix(1, 1.45, straight(age)), .alpha = 1 - straight(age)}),
            Particles{
                .amount = kick.sparks,
                .life = 0.28,
                .burst = 0.95,
                .again = false,
                .speed = {60, 170},
                .colours = {WEAPONS[flash.tier - 1]}});
      }));
}

// The pilot and all others lie in the chassis, so they go where it goes.
Part MobileLook::chassis(const MobileState& it) const {
  const double wave = std::sin(2.8 * now()),
               breath = _rig.motion == Rig::ORGANIC ? 0.005 * std::sin(2 * now()) : 0;
  const Vec hover = {0, _rig.motion == Rig::FLOAT ? -2.4 + 0.5 * wave : 0};
  // A fresh hit has _squash 1: 1.14 times as wide and 0.88 times as high, before any pulse.
  const Vec squashed = {1 + 0.14 * _squash + 0.06 * _pulse, 1 - 0.12 * _squash - 0.05 * _pulse};
  // A negative width mirrors what lies within too, so barrel() can use the aim as it is.
  const Vec mirrored = {it.faces_right ? 1 : -1, 1};
  const std::array flash = {
      float(_flash), _flash_colour.r, _flash_colour.g, _flash_colour.b, 0.f, 0.f, 0.f, 0.f};
  return part(
      Layer{_rig.chassis},
      {.at = _recoil + _jitter + hover,
       .lay = POINT,
       .turn = _tilt,
       .scale = (squashed * _rig.scale + Vec{breath, -breath}) * mirrored,
       .own_tint = _shake > 0.01 ? Colour{0xff6666} : WHITE,
       .shader = "hit_flash",
       .values = flash},
      pilot(it),
      Layer{_rig.cockpit},
      barrel(it));
}

Part MobileLook::pilot(const MobileState& it) const {
  const double flaps = drives(it) ? 1.65 : _launch > 0 ? 1.45 : 1;
  return part(
      Layer{_rig.pilot(_face)},
      {.at = _pilot_at, .lay = POINT, .visible = !it.wrecked, .turn = _lean},
      part(
          Layer{_rig.back},
          {.behind = true,
           .turn = 0.06 * flaps * std::sin(3.8 * flaps * now()),
           .shader = "item_motion",
           .values = {float(0.022 * flaps)}}));
}

Part MobileLook::barrel(const MobileState& it) const {
  if (!_rig.muzzle_length) return {};
  // The barrel slides back against its aim: when shoot() has set _launch to 0.14, by 6.5 * 0.14 /
  // 0.22, about 4.1.
  const Vec slid = at_angle(it.aim, -6.5 * _launch / LAUNCH);
  return part(
      {.at = _rig.turret - STANDS + slid, .lay = POINT, .turn = it.aim},
      part(_rig.barrel, {.at = _rig.barrel_pivot * -1, .across = BEGIN, .down = BEGIN}));
}

Task MobileLook::live() {
  Seconds until_blink = _random.between(3.5, 5);
  for (;;) {
    const Seconds passed = co_await next_frame();
    const MobileState it = _state();
    // A wreck keeps its last pose, as move_on() isn't called for it.
    if (it.wrecked) continue;
    move_on(it, passed);
    const bool calm = it.charge < 0 && std::abs(it.speed.x) < 8 && _shock <= 0 && _shake < 0.05;
    // The order matters: time is taken off until_blink just when the face is idle and all is calm,
    // so the countdown pauses otherwise.
    if (_face != Face::IDLE || !calm || (until_blink -= passed) > 0) continue;
    until_blink = _random.between(3.5, 5);
    make_face(Face::BLINK, 0.14);
  }
}

void MobileLook::move_on(const MobileState& it, Seconds passed) {
  // The launch is read before the timers run down, so this frame still moves by the value it began
  // with.
  const double way = it.faces_right ? 1 : -1, launch = _launch / LAUNCH;
  const bool wounded = it.health <= WOUNDED && !drives(it);
  for (Seconds* timer : {&_launch, &_shock, &_cheer}) *timer = std::max(0.0, *timer - passed);
  for (double* value : {&_squash, &_pulse}) *value = approached(*value, 0, 10 * passed);
  _pitch = approached(_pitch, 0, 8 * passed);
  _shake = approached(_shake, 0, 8 * passed);
  _flash = std::max(0.0, _flash - 5 * passed);
  _recoil = approached(_recoil, 0, 10 * passed);

  // A shock shakes in a regular way and replaces the random shake; charge, launch and driving are
  // added on top.
  _jitter = _shock > 0 ? Vec{3.5 * std::sin(95 * now()), 2.2 * std::cos(110 * now())}
                       : Vec{_random.between(-1, 1), _random.between(-1, 1)} * _shake;
  if (it.charge >= 0) _jitter += Vec{_random.between(-2.4, 2.4), _random.between(-1.28, 1.28)} * it.charge;
  _jitter += at_angle(it.aim, 5.5 * launch) * Vec{way, 1};
  if (drives(it)) _jitter.y -= 3 * std::abs(std::sin(18 * now()));

  const double rocks = wounded ? 0.035 * std::sin(4.2 * now()) : 0;
  const double drift = _rig.motion == Rig::WHEELS ? std::clamp(it.speed.x * 0.002, -0.15, 0.15) : 0;
  _tilt = approached(_tilt, drift + _pitch + rocks, 8 * passed);

  const double hop = _cheer > 0 ? -9 * std::abs(std::sin(16 * now())) : 0;
  const double breath = wounded ? 2.5 + 2.2 * std::sin(5.2 * now()) : 3.5 * std::sin(3.2 * now()) + hop;
  const Vec drag = {-std::clamp(it.speed.x * 0.08, -10.0, 10.0), breath};
  _pilot_at = approached(_pilot_at, drag + _recoil * 1.4 + Vec{5 * way, -2} * launch, 10 * passed);
  // This is 0 at 45 degrees and reaches its limits at 5 and 85: a level aim gives 0.1575, cut to
  // 0.14.
  const double leans = std::clamp((std::abs(it.aim) * 180 / PI - 45) * -0.0035, -0.14, 0.14);
  const double thrown = it.charge >= 0 ? -0.08 * it.charge : wounded ? -0.06 : 0.12 * launch;
  _lean = approached(_lean, leans + thrown * way, 8 * passed);
}

void MobileLook::take_hit(double damage, bool shield_only) {
  // Even a light hit shakes by 10, and hits in a row add up to 30 at most: 50 damage from rest
  // gives 5, raised to 10, and the same again at once gives 15.
  _shake = std::clamp(_shake + damage * 0.1, 10.0, 30.0);
  _squash = 1;
  _flash = 0.92;
  _flash_colour = shield_only ? 0x33f2ff : WHITE;
  make_face(Face::HURT, 1.35);
}

void MobileLook::take_shock(Seconds duration) {
  _shock = duration;
  _flash = 0.95;
  _flash_colour = 0x4debff;
}

void MobileLook::shoot(double angle, double force, int tier) {
  const MobileState it = _state();
  const Kick& kick = KICKS[tier - 1];
  // Backwards along the angle: force 100 at tier 3 gives 100 * 0.08 * 1.55 = 12.4. The angle isn't
  // mirrored here, unlike the aim of the state.
  _recoil = at_angle(angle, -force * 0.08 * kick.throws);
  _pitch = it.faces_right ? -kick.lifts : kick.lifts;
  _launch = std::max(_launch, 0.14);
  std::erase_if(_flashes, [this](const Flash& flash) { return now() - flash.since > 1; });
  // Comes after _recoil is set, as muzzle() adds it. The place is stored, so the flash stays put
  // while the chassis comes back.
  _flashes.push_back({muzzle(it), tier, now()});
  if (tier < 3) return;
  _cheer = 0.65;
  if (_face == Face::IDLE || _face == Face::BLINK) make_face(Face::FURY, 1.25);
}

void MobileLook::make_face(Face face, Seconds duration) {
  if (face == Face::BLINK && _face != Face::IDLE) return;
  _face = face;
  // Or the end of the earlier face would cut this one short: VICTORY 1 s after HURT would last
  // 0.35 s and not 1.6.
  _face_ends.stop();
  if (duration > 0) _face_ends = after(duration, [this] { _face = Face::IDLE; });
}

void MobileLook::cheer() {
  _cheer = 0.65;
  make_face(Face::VICTORY, 1.6);
}

bool MobileLook::drives(const MobileState& it) const {
  // Off the floor it still drives while it rises or falls by less than 35, so small bumps don't
  // stop the dust.
  return (it.on_floor || std::abs(it.speed.y) < 35) && std::abs(it.speed.x) > 8;
}

Vec MobileLook::in_frame(const MobileState& it, Vec point) const {
  // At scale 1 the point 330, 214 gives 100, -100, and -100, -100 when it faces left.
  return (point - STANDS) * Vec{it.faces_right ? 1 : -1, 1} * _rig.scale;
}

Vec MobileLook::muzzle(const MobileState& it) const {
  // Flashes and charge lie outside the mirrored chassis, so the aim is mirrored by hand here.
  const Vec aim = at_angle(it.aim, 1) * Vec{it.faces_right ? 1 : -1, 1};
  if (_rig.muzzle_length) return _recoil + in_frame(it, _rig.turret) + aim * _rig.muzzle_length * _rig.scale;
  return _recoil + in_frame(it, _rig.muzzle) + aim * 6;
}
