/*
 * Draws a mobile with its pilot, its back item and its barrel, and shows what happens to it. The
 * constructor listens to the mobile's signals, whose handlers set strengths and times; picture()
 * turns these, with the mobile's present state, into a tree of parts. What depends on the kind of
 * mobile and the worn items is gathered in the rig, which is built anew when the mobile is
 * swapped. The chassis carries facing, scale and tilt for the parts inside it, while flashes and
 * the charge glow lie outside and get their place from muzzle() or from what was stored.
 */
#include "vehicles/mobile_look.h"

#include "engine/controls.h"
#include "kit/light.h"
#include "vehicles/shield_dome.h"
#include "vehicles/weapon_fire.h"
#include "vehicles/weapon_mouth.h"

namespace {

constexpr Vec STANDS = {MOBILE_FRAME.x / 2, MOBILE_GROUND};  // its point on the ground
constexpr double SHOWN_SCALE = 2.55;                         // of the catalogue's
constexpr double SMOKES = 0.35;                              // with so little of its health

// Shifts the canvas so that STANDS falls on the origin. Layers therefore fit over each other
// without offsets, and turning or scaling them leaves the point on the ground where it is. A
// missing image draws nothing.
struct Layer {
  SharedImage image;
  void paint(Painter p) const {
    if (image) p.draw(Picture{.image = image}, {-STANDS.x, -STANDS.y, MOBILE_FRAME.x, MOBILE_FRAME.y});
  }
};
struct ContactShadow {
  void paint(Painter p) const { p.disc({0, 2}, {34, 10}, {BLACK, 0.45}); }
};

Colour flicker(Seconds now) {  // of a shocked mobile
  return int(35 * now) % 2 ? 0xd9faff : 0x73f2ff;
}

}  // namespace

// make_rig() reads the mobile, the worn items and the composer, so those members have to be
// declared before _rig: members are initialised in the order of their declaration.
MobileLook::MobileLook(
    const VehicleBase& mobile, const AvatarLoadout& worn, PilotAvatarComposer& composer, Random& random)
    : _mobile(mobile), _worn(worn), _composer(composer), _random(random), _rig(make_rig()) {
  show_face(Face::IDLE);
  listen(mobile.hit, [this](const Hit& hit) { take_hit(hit); });
  listen(mobile.shocked, [this](Seconds duration) { take_shock(duration); });
  // An empty value means that nothing is being charged; it takes away both the glow and the
  // crouch.
  listen(mobile.charging, [this](std::optional<double> charge) { _charge = charge; });
  listen(mobile.launched, [this](double angle, double force_ratio, bool with_item) {
    shoot(angle, force_ratio, with_item);
  });
  listen(mobile.healed, [this](double) { light_up(0x5dff9b); });
  listen(mobile.teleported, [this](Vec) {
    _pulse = 1;
    light_up(0x4debff);
  });
  listen(mobile.weapon_changed, [this](WeaponType weapon) { choose_weapon(weapon); });
  listen(mobile.armed, [this] {
    _item = ITEM;
    light_up(0x40f2ff, 0.55);
  });
  listen(mobile.wrecked, [this] { _wrecked_at = now(); });
  // The ids that come with the signal aren't used. make_rig() asks the mobile itself, which must
  // already give the new one by then.
  listen(mobile.tag_mobile_swapped, [this](MobileId, MobileId) {
    _rig = make_rig();
    show_face(Face::IDLE);
    _pulse = 1.4;
    light_up(0x38bdf8, 0.78);
  });
  _life = live();
}

MobileLook::Rig MobileLook::make_rig() const {
  const MobileId id = _mobile.mobile();
  const bool shines = Cosmetics::has_legendary_item(_worn);
  auto pilot_moves = ItemMotion::create_item_physics_material(_worn.head, shines);
  // The head item decides how the pilot's picture moves; the body item is asked only if the head
  // gives no motion.
  if (!pilot_moves) pilot_moves = ItemMotion::create_item_physics_material(_worn.body, shines);
  // Chassis and barrel have to match: with a barrel of its own, the mobile takes the chassis
  // picture meant for it and barrel() draws the rest. Without one, barrel() adds nothing.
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
  // Smoke needs some health left, but less than 35 percent: of 1000, it shows at 349 and not at
  // 350 or at 0.
  const bool dust = drives() || _dust > 0, smoke = health > 0 && health < SMOKES;
  // Angles in radians with y pointing down: -2.1 is up and to the left, -1.0 up and to the right,
  // each against the way it drives. While _dust is above 0, the dust goes straight up in a wider
  // fan instead.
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
      shield_dome(hull.shield_hp() > 0, _dome_hit, now() - _shield_burst_at),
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
  // A floating mobile stays between 1.9 and 2.9 above its usual place.
  const Vec hover = {0, motion == AnimType::FLOAT ? -2.4 + 0.5 * wave : 0};
  // Charging presses the mobile down as a squash does. A charge of 1 alone gives 0.45, which makes
  // it 1.063 times as wide and 0.946 times as high. An item swells both directions alike, by up to
  // 0.08.
  const double crouch = _squash + 0.45 * _charge.value_or(0);
  const double swells = 0.08 * _item / ITEM;
  const Vec squashed = {
      1 + 0.14 * crouch + 0.06 * _pulse + swells, 1 - 0.12 * crouch - 0.05 * _pulse + swells};
  // The order is from back to front: the pilot sits between the chassis and the cockpit, and the
  // barrel covers them. Facing mirrors the whole group, so the parts inside use the same angles
  // for both sides.
  return part(
      Layer{_rig.chassis},
      lit(
          {.at = _recoil + _jitter + hover,
           .lay = POINT,
           .turn = _tilt,
           .scale = (squashed * _rig.scale + Vec{breath, -breath}) * Vec(facing(), 1)}),
      pilot(),
      Layer{_rig.cockpit},
      barrel());
}

Part MobileLook::burnt_hull() const {
  return part(
      {.lay = POINT, .scale = Vec(1.02 * facing(), 0.92) * _rig.scale}, burnt_hull_of(_rig.mobile, now()));
}

// By what happens to the mobile. Its pilot shows it in his own way, and the rim before him stays as it is.
Place MobileLook::lit(Place place) const {
  // The first that applies wins: shock, then item, then shaking. The item's tint swings between
  // none and 0.45 of its colour. The barrel takes its place from here as well, so it changes
  // together with the chassis.
  const Colour tint = _shock > 0      ? flicker(now())
                      : _item > 0     ? Colour(WHITE).mixed(0x59f2ff, 0.225 + 0.225 * std::sin(28 * now()))
                      : _shake > 0.01 ? Colour(0xff6666)
                                      : WHITE;
  place.own_tint = tint.mixed(WHITE, _flash);  // or it would darken the flash, too
  place.shader = "hit_flash";
  place.values = {float(_flash), _flash_colour.r, _flash_colour.g, _flash_colour.b};
  return place;
}

// A dead mobile's hull leans on the ground.
Part MobileLook::wreck() const {
  // Recoil, hover and the other movements of a living mobile are left out. The wreckage gets its
  // age, counted from the signal that set _wrecked_at.
  return part(
      {.lay = POINT},
      part(ContactShadow{}, {.order = -1}),
      part({.at = {0, -3}, .lay = POINT, .turn = 0.166 * facing()}, burnt_hull()),
      wreckage(facing() > 0, now() - _wrecked_at));
}

Part MobileLook::pilot() const {
  // Set on the part that holds both the pilot and his back item. Shock comes before an item here
  // too, but shaking leaves him as he is.
  const Colour tint = _shock > 0 ? flicker(now()) : _item > 0 ? Colour(0xfff5a6) : WHITE;
  return part(
      {.at = _pilot_at, .lay = POINT, .turn = _lean, .tint = tint},
      back_item(),
      part(Layer{_pilot}, _rig.pilot_moves ? _rig.pilot_moves->on({}) : Place{}));
}

// It sways about his shoulders, the more the faster he goes.
Part MobileLook::back_item() const {
  if (!_rig.back_moves) return {};  // he wears none
  // A copy, because the amplitude is changed for this picture only. Changing the rig's own would
  // multiply it again with every picture.
  ItemMaterial moving = *_rig.back_moves;
  moving.motion.wave_amplitude *= _airstream;
  // The pivot is a fraction of the frame and becomes a distance from STANDS. The outer part turns
  // there, and the inner one moves the picture back by the same distance, so at rest it lies where
  // the other layers do.
  const Vec shoulders = MOBILE_FRAME * moving.motion.pivot_uv - STANDS;
  return part(
      {.at = shoulders, .lay = POINT, .turn = 0.06 * _airstream * std::sin(_sway)},
      part(Layer{_rig.back}, moving.on({.at = shoulders * -1})));
}

Part MobileLook::barrel() const {
  if (!_rig.barrel) return {};
  // The shot pushes the barrel back along its own direction, by 6.5 when _launch equals LAUNCH and
  // by 3.25 at half of it. The turret's pivot is where it turns; the inner place lays the barrel's
  // own pivot on that point.
  const Vec slid = at_angle(aim(), -6.5 * _launch / LAUNCH);
  return part(
      {.at = _rig.barrel->turret_pivot_460 - STANDS + slid, .lay = POINT, .turn = aim()},
      part(
          Picture{.image = _rig.barrel->texture},
          lit({.at = _rig.barrel->barrel_pivot * -1, .across = BEGIN, .down = BEGIN})));
}

bool MobileLook::drives() const {
  const Vec speed = _mobile.chassis().velocity();
  // Off the floor it still counts as driving while it hardly rises or falls, so a brief loss of
  // contact doesn't stop the dust.
  return (_mobile.chassis().is_on_floor() || std::abs(speed.y) < 35) && std::abs(speed.x) > 8;
}

double MobileLook::aim() const {
  return _mobile.aim().current_angle() * PI / 180;
}

// From a point on the canvas to one beside the mobile's point on the ground, mirrored and scaled
// as the chassis is. Tilt, hover and crouch aren't part of it.
Vec MobileLook::in_frame(Vec point) const {
  return (point - STANDS) * Vec{facing(), 1} * _rig.scale;
}

Vec MobileLook::muzzle() const {
  // Mirrored here by hand, since the result is used outside the chassis. Facing left with an aim
  // of 0, it points to the left; a barrel 40 long at a scale of 0.5 then ends 20 to the left of
  // its pivot. Without a barrel, the place is 6 ahead of the weapon's mouth, whatever the scale.
  const Vec aimed = at_angle(aim(), 1) * Vec{facing(), 1};
  if (_rig.barrel)
    return _recoil + in_frame(_rig.barrel->turret_pivot_460) +
           aimed * (_rig.barrel->muzzle_length_px * _rig.scale);
  return _recoil + in_frame(weapon_mouth(_rig.mobile)) + aimed * 6;
}
