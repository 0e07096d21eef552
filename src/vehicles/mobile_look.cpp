#include "vehicles/mobile_look.h"

#include "engine/controls.h"
#include "kit/light.h"
#include "vehicles/shield_dome.h"
#include "vehicles/weapon_fire.h"
#include "vehicles/weapon_mouth.h"

namespace {

constexpr Vec FRAME = {460, 340}, STANDS = {230, 314};  // its point on the ground
constexpr double SHOWN_SCALE = 2.55;                    // of the catalogue's
constexpr Seconds LAUNCH = 0.22;
constexpr double FELT_FALL = 130, HARD_FALL = 520;  // pixels a second
constexpr Seconds DUST = 0.25;
constexpr Seconds DOME_LIT = 0.35;
constexpr Seconds TOSSED = 0.55;
constexpr double LEAST_TOSS = 9, MOST_TOSS = 42, TOSS_A_POINT = 0.12;
constexpr double BRACES = 0.1;  // leaning back, before it fires
constexpr double WOUNDED = 0.3, SMOKES = 0.35;
constexpr double FURTHEST_RECOIL = 26;  // beyond that it seems to jump

struct Kick {
  double throws, lifts;
};
constexpr Kick KICKS[] = {{1, 0.05}, {1.22, 0.09}, {1.55, 0.16}};  // by weapon

struct Layer {
  SharedImage image;
  void paint(Painter p) const {
    if (image) p.draw(Picture{.image = image}, {-STANDS.x, -STANDS.y, FRAME.x, FRAME.y});
  }
};
struct ContactShadow {
  void paint(Painter p) const { p.disc({0, 2}, {34, 10}, {BLACK, 0.45}); }
};
double approached(double value, double target, double rate) {
  return value + (target - value) * std::min(1.0, rate);
}
Vec approached(Vec value, Vec target, double rate) {
  return value + (target - value) * std::min(1.0, rate);
}

}  // namespace

MobileLook::MobileLook(
    const VehicleBase& mobile, const AvatarLoadout& worn, PilotAvatarComposer& composer, Random& random)
    : _mobile(mobile), _worn(worn), _composer(composer), _random(random), _rig(make_rig()) {
  show_face(Face::IDLE);
  listen(mobile.hit, [this](const Hit& hit) { take_hit(hit); });
  listen(mobile.shocked, [this](Seconds duration) { take_shock(duration); });
  listen(mobile.charging, [this](std::optional<double> charge) { _charge = charge; });
  listen(mobile.launched, [this](double angle, double force_ratio) { shoot(angle, force_ratio); });
  listen(mobile.healed, [this](double) { light_up(0x5dff9b); });
  listen(mobile.teleported, [this](Vec) {
    _pulse = 1;
    light_up(0x4debff);
  });
  listen(mobile.weapon_changed, [this](WeaponType) { _pulse = 1; });
  listen(mobile.tag_mobile_swapped, [this](MobileId, MobileId) {
    _rig = make_rig();
    show_face(Face::IDLE);
    _pulse = 1;
  });
  _life = live();
}

MobileLook::Rig MobileLook::make_rig() const {
  const MobileId id = _mobile.mobile();
  const bool shines = Cosmetics::has_legendary_item(_worn);
  auto pilot_moves = ItemMotion::create_item_physics_material(_worn.head, shines);
  if (!pilot_moves) pilot_moves = ItemMotion::create_item_physics_material(_worn.body, shines);
  const auto barrel = _composer.get_articulable_barrel_spec(id);
  return {
      .mobile = id,
      .chassis = barrel ? _composer.get_articulable_chassis_canvas_texture(id)
                        : _composer.get_chassis_only_canvas_texture(id),
      .back = _composer.get_pilot_mounted_back_layer_texture(id, _worn),
      .cockpit = _composer.get_cockpit_foreground_layer_texture(id),
      .barrel = barrel,
      .pilot_moves = pilot_moves,
      .back_moves = ItemMotion::create_item_physics_material(_worn.back, shines),
      .scale = id->scale * SHOWN_SCALE};
}

// What is seen

Part MobileLook::picture() {
  if (_mobile.is_defeated_wreck()) return wreck();
  const Hull& hull = _mobile.hull();
  const double health = hull.health() / hull.max_health();
  const bool dust = drives() || _dust > 0, smoke = health > 0 && health < SMOKES;
  const double backwards = _mobile.chassis().velocity().x > 0 ? -2.1 : -1.0;
  return part(
      {.lay = POINT},
      part(ContactShadow{}, {.visible = _mobile.chassis().is_on_floor(), .order = -1}),
      part(
          Particles{
              .amount = dust ? 14 : 0,
              .life = 0.42,
              .pull = {0, 90},
              .direction = _dust > 0 ? -PI / 2 : backwards,
              .spread = _dust > 0 ? 1.4 : 0.96,
              .speed = {16, 38},
              .size = {8, 16},
              .colours = {{0xad946f, 0.72}, {0xad946f, 0.0}},
              .picture = puff()},
          {.at = {0, -2}, .order = -1}),
      chassis(),
      part(
          Particles{
              .amount = smoke ? 18 : 0,
              .life = 0.85,
              .pull = {0, -45},
              .direction = -PI / 2,
              .spread = 0.56,
              .speed = {18, 42},
              .size = {11, 24},
              .colours = {{0x383840, 0.78}, {0x383840, 0.0}},
              .picture = puff()},
          {.at = {0, -42}, .order = 22}),
      shield_dome(hull.shield_hp() > 0, _dome_hit, now() - _shield_burst),
      _charge ? part({.at = muzzle(), .lay = POINT}, charge_glow(_mobile.aim().weapon(), *_charge, now()))
              : Part(),
      each(_flashes, [this](const Flash& it) {
        return part({.at = it.at, .lay = POINT}, muzzle_flash(it.weapon, it.direction, now() - it.since));
      }));
}

// The pilot and all others lie in the chassis, so they go where it goes.
Part MobileLook::chassis() const {
  const AnimType motion = _rig.mobile->anim_style;
  const double wave = std::sin(2.8 * now()),
               breath = motion == AnimType::ORGANIC ? 0.005 * std::sin(2 * now()) : 0;
  const Vec hover = {0, motion == AnimType::FLOAT ? -2.4 + 0.5 * wave : 0};
  const double crouch = _squash + 0.45 * _charge.value_or(0);
  const Vec squashed = {1 + 0.14 * crouch + 0.06 * _pulse, 1 - 0.12 * crouch - 0.05 * _pulse};
  const std::array flash = {
      float(_flash), _flash_colour.r, _flash_colour.g, _flash_colour.b, 0.f, 0.f, 0.f, 0.f};
  return part(
      Layer{_rig.chassis},
      {.at = _recoil + _jitter + hover,
       .lay = POINT,
       .turn = _tilt,
       .scale = (squashed * _rig.scale + Vec{breath, -breath}) * Vec(way(), 1),
       .own_tint = _shake > 0.01 ? Colour{0xff6666} : WHITE,
       .shader = "hit_flash",
       .values = flash},
      pilot(),
      Layer{_rig.cockpit},
      barrel());
}

Part MobileLook::burnt_hull() const {
  return part(
      Layer{_rig.chassis},
      {.lay = POINT, .scale = Vec(1.02 * way(), 0.92) * _rig.scale, .tint = 0x4a4450},
      Layer{_rig.cockpit},
      barrel());
}

// A dead mobile's hull leans on the ground, scorched and empty.
Part MobileLook::wreck() const {
  return part(
      {.lay = POINT},
      part({.at = {0, 3.5}, .lay = POINT, .turn = 0.166 * way()}, burnt_hull()),
      part(
          Particles{
              .amount = 14,
              .life = 1.9,
              .pull = {0, -30},
              .direction = -PI / 2,
              .spread = 0.4,
              .speed = {14, 34},
              .size = {16, 40},
              .colours = {{0x2b2730, 0.0}, {0x2b2730, 0.75}, {0x4a4450, 0.4}, {0x4a4450, 0.0}},
              .picture = puff()},
          {.at = {0, -34}}));
}

Part MobileLook::pilot() const {
  return part(
      {.at = _pilot_at, .lay = POINT, .turn = _lean},
      back_item(),
      part(Layer{_pilot}, _rig.pilot_moves ? _rig.pilot_moves->on({}) : Place{}));
}

// It sways about his shoulders, the more the faster he goes.
Part MobileLook::back_item() const {
  if (!_rig.back_moves) return {};  // he wears none
  ItemMaterial moving = *_rig.back_moves;
  moving.motion.wave_amplitude *= _airstream;
  const Vec shoulders = FRAME * moving.motion.pivot_uv - STANDS;
  return part(
      {.at = shoulders, .lay = POINT, .turn = 0.06 * _airstream * std::sin(_sway)},
      part(Layer{_rig.back}, moving.on({.at = shoulders * -1})));
}

Part MobileLook::barrel() const {
  if (!_rig.barrel) return {};
  const Vec slid = at_angle(aim(), -6.5 * _launch / LAUNCH);
  return part(
      {.at = _rig.barrel->turret_pivot_460 - STANDS + slid, .lay = POINT, .turn = aim()},
      part(
          Picture{.image = _rig.barrel->texture},
          {.at = _rig.barrel->barrel_pivot * -1, .across = BEGIN, .down = BEGIN}));
}

// Time

Task MobileLook::live() {
  Seconds until_blink = _random.between(3.5, 5);
  for (;;) {
    const Seconds passed = co_await next_frame();
    if (_mobile.is_defeated_wreck()) continue;
    move_on(passed);
    const bool calm =
        !_charge && std::abs(_mobile.chassis().velocity().x) < 8 && _shock <= 0 && _shake < 0.05;
    if (_face != Face::IDLE || !calm || (until_blink -= passed) > 0) continue;
    until_blink = _random.between(3.5, 5);
    make_face(Face::BLINK, 0.14);
  }
}

void MobileLook::move_on(Seconds passed) {
  const double launch = _launch / LAUNCH, charge = _charge.value_or(0),
               speed = _mobile.chassis().velocity().x;
  const bool wounded = _mobile.hull().health() <= WOUNDED * _mobile.hull().max_health() && !drives();
  land();
  for (Seconds* timer : {&_launch, &_shock, &_cheer, &_dust}) *timer = std::max(0.0, *timer - passed);
  for (double* value : {&_squash, &_pulse}) *value = approached(*value, 0, 10 * passed);
  _pitch = approached(_pitch, 0, 8 * passed);
  _shake = approached(_shake, 0, 8 * passed);
  _flash = std::max(0.0, _flash - 5 * passed);
  _dome_hit = std::max(0.0, _dome_hit - passed / DOME_LIT);
  _recoil = approached(_recoil, 0, 10 * passed);

  _jitter = _shock > 0 ? Vec{3.5 * std::sin(95 * now()), 2.2 * std::cos(110 * now())}
                       : Vec{_random.between(-1, 1), _random.between(-1, 1)} * _shake;
  _jitter += Vec{_random.between(-2.4, 2.4), _random.between(-1.28, 1.28)} * charge;
  _jitter += at_angle(aim(), 5.5 * launch) * Vec{way(), 1};
  if (_tossed > 0) {
    const double flown = 1 - std::max(0.0, _tossed -= passed) / TOSSED;
    _jitter.y -= float(4 * _toss * flown * (1 - flown));
    if (_tossed <= 0) _squash = std::max(_squash, 0.6);  // it lands
  }
  if (drives()) _jitter.y -= 3 * std::abs(std::sin(18 * now()));

  const double rocks = wounded ? 0.035 * std::sin(4.2 * now()) : 0;
  const double drift =
      _rig.mobile->anim_style == AnimType::WHEELS ? std::clamp(speed * 0.002, -0.15, 0.15) : 0;
  const double braced = -BRACES * charge * way();
  _tilt = approached(_tilt, drift + _pitch + rocks + braced, 8 * passed);

  _airstream = approached(_airstream, drives() ? 1.65 : _launch > 0 ? 1.45 : 1, 8 * passed);
  _sway += 3.8 * _airstream * passed;

  const double hop = _cheer > 0 ? -9 * std::abs(std::sin(16 * now())) : 0;
  const double breath = wounded ? 2.5 + 2.2 * std::sin(5.2 * now()) : 3.5 * std::sin(3.2 * now()) + hop;
  const Vec drag = {-std::clamp(std::abs(speed) * 0.08, 0.0, 10.0), breath};
  _pilot_at = approached(_pilot_at, drag + Vec{5, -2} * launch, 10 * passed);
  const double leans = std::clamp((std::abs(aim()) * 180 / PI - 45) * -0.0035, -0.14, 0.14);
  const double thrown = _charge ? -0.08 * charge : wounded ? -0.06 : 0.12 * launch;
  _lean = approached(_lean, leans + thrown, 8 * passed);
}

void MobileLook::land() {
  if (!_mobile.chassis().is_on_floor()) {
    _falls = std::max(_falls, double(_mobile.chassis().velocity().y));
    return;
  }
  if (_falls > FELT_FALL) {
    _squash = std::max(_squash, std::min(1.0, _falls / HARD_FALL));
    _dust = DUST;
  }
  _falls = 0;
}

void MobileLook::take_hit(const Hit& hit) {
  if (hit.met_shield) _dome_hit = 1;
  if (hit.shield_lost > 0 && _mobile.hull().shield_hp() <= 0) _shield_burst = now();
  if (hit.shown <= 0) return;
  _shake = std::clamp(_shake + hit.shown * 0.1, 10.0, 30.0);
  _squash = 1;
  _toss = std::clamp(hit.shown * TOSS_A_POINT, LEAST_TOSS, MOST_TOSS);
  _tossed = TOSSED;
  _flash = 0.92;
  _flash_colour = hit.is_shield_only() ? 0x33f2ff : WHITE;
  make_face(Face::HURT, 1.35);
}

void MobileLook::take_shock(Seconds duration) {
  _shock = duration;
  light_up(0x4debff);
}

void MobileLook::light_up(Colour colour) {
  _flash = 0.95;
  _flash_colour = colour;
}

void MobileLook::shoot(double angle, double force_ratio) {
  const WeaponType weapon = _mobile.aim().weapon();
  const Kick& kick = KICKS[size_t(weapon) - 1];
  const double direction = angle * PI / 180 - _mobile.chassis().tilt();
  const double thrown = std::min(FURTHEST_RECOIL, force_ratio * MAX_SHOOT_FORCE * 0.08 * kick.throws);
  _recoil = at_angle(direction, -thrown);
  _pitch = -kick.lifts * way();
  _launch = std::max(_launch, 0.14);
  std::erase_if(_flashes, [this](const Flash& flash) { return now() - flash.since > 1; });
  _flashes.push_back({muzzle(), direction, weapon, now()});
  if (weapon != WeaponType::SS) return;
  _cheer = 0.65;
  if (_face == Face::IDLE || _face == Face::BLINK) make_face(Face::FURY_SS, 1.25);
}

void MobileLook::make_face(Face face, Seconds duration) {
  if (face == Face::BLINK && _face != Face::IDLE) return;
  if (face != Face::IDLE && !OcclusionRules::can_display_facial_expression(_worn.head, _worn.face)) return;
  show_face(face);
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

bool MobileLook::drives() const {
  const Vec speed = _mobile.chassis().velocity();
  return (_mobile.chassis().is_on_floor() || std::abs(speed.y) < 35) && std::abs(speed.x) > 8;
}

double MobileLook::aim() const {
  return _mobile.aim().current_angle() * PI / 180;
}

Vec MobileLook::in_frame(Vec point) const {
  return (point - STANDS) * Vec{way(), 1} * _rig.scale;
}

Vec MobileLook::muzzle() const {
  const Vec aimed = at_angle(aim(), 1) * Vec{way(), 1};
  if (_rig.barrel)
    return _recoil + in_frame(_rig.barrel->turret_pivot_460) +
           aimed * (_rig.barrel->muzzle_length_px * _rig.scale);
  return _recoil + in_frame(weapon_mouth(_rig.mobile)) + aimed * 6;
}
