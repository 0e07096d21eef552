/*
 * Shows the aiming help around the mobile on turn: the gauge, the start of the predicted shot, a
 * glow while a special weapon is chosen, and a flash when a special shot leaves. Each picture
 * first finds out who aims, then reads the match and the fire control and builds its parts about
 * the muzzle. The predicted line is cached by its inputs. Listeners keep what can't be read later:
 * the cannons' angles at their last shots, the line as a charge begins, and the flash.
 */
#include "battle/hud/aim_sight.h"

#include "ballistics/muzzle.h"
#include "ballistics/physics_calculator.h"
#include "engine/controls.h"
#include "kit/light.h"
#include "kit/surfaces.h"

namespace {

constexpr int ON_SHADOW = 2, LINE = 20, GAUGE = 21;  // the first still behind the mobile
constexpr double IDLE_FORCE = 250, SOME_FORCE = 5;
constexpr int POINTS_IN_AIR = 35, POINTS_BELOW = 120;
constexpr float LINE_WIDTH = 5;
constexpr Seconds FLASH = 0.34;

struct Overcharge {  // below a mobile that has a special shot loaded
  void paint(Painter p) const {
    shine_around(p.glowing(), 0, {104, 44}, {0xfde047, 0.7});
    p.ring(0, {78, 22}, {.colour = 0xfde047, .width = 5});
    p.ring(0, {60, 15}, {.colour = 0x38bdf8, .width = 3.2});
  }
};

Part overcharge(Vec place, double tilt) {
  return part(
      {.at = place + Vec(0, -8), .lay = POINT, .order = ON_SHADOW, .turn = tilt},
      Overcharge{},
      part(
          Particles{
              .amount = 20,
              .life = 0.55,
              .area = {70, 14},
              .pull = {0, -95},
              .direction = -PI / 2,
              .spread = 0.38,
              .speed = {24, 58},
              .size = {2.5, 5},
              .colours = {0xfde047, {0xfde047, 0.0}},
              .glowing = true},
          {.lay = POINT}));
}

// A hybrid's kind follows its present aim, so the gauge changes as soon as the aim switches
// between air and ground.
AimGauge::Kind gauge_kind(const VehicleBase& it) {
  return it.mobile()->firing_domain != FiringDomain::HYBRID ? AimGauge::PLAIN
         : it.aim().is_subterranean()                       ? AimGauge::BELOW_GROUND
                                                            : AimGauge::ABOVE_GROUND;
}

struct LaunchFlash {
  double part = 0;  // of its time
  void paint(Painter p) const {
    // The flash goes from size 1 and full light to size 2.6 and none, so nothing visible is cut
    // off when launch_flash drops it.
    const double grown = mix(1, 2.6, quad_out(part)), light = 1 - part;
    p.glowing().fill(
        {{0, -10}, {170 * grown, -46}, {170 * grown, 46}, {0, 10}}, Colour(0xfff3b0, 0.35 * light));
    p.ring(0, Vec(14, 24) * grown, {.colour = {0xfde047, light}, .width = 5});
  }
};

}  // namespace

// Match, fire control and camera are held by reference and must outlive this widget.
AimSight::AimSight(const Match& match, const FireControl& fire, const BattleCamera& camera, PlaceOf place_of)
    : _match(match), _fire(fire), _camera(camera), _place_of(std::move(place_of)) {
  // Copied as a charge begins, because the cached line itself goes on changing with the force.
  listen(fire.began, [this] {
    if (const auto it = aimed()) _line_before_charge = line(*it);
  });
  listen(match.flow.shot_fired, [this](const Volley& shot) {
    // This is the cannon's own angle, not the world's. The gauge turns it by the mobile's present
    // tilt, so the old needle moves along when the mobile tilts.
    _last_angles[shot.shooter] = shot.cannon;
    if (shot.is_ss_special()) _flash = {shot.muzzle, shot.angle * PI / 180, now()};
  });
}

// The mobile on turn, if it's steered here and hasn't fired yet.
std::optional<AimSight::Aimed> AimSight::aimed() const {
  // The seat is tested first, as the later conditions use it. The place is asked for only if all
  // of them hold, and may itself be absent; without it nobody counts as aiming.
  const std::optional<Seat> seat = _match.rules.current_player();
  const bool aims = seat && _match.rules.is_turn_of(*seat) && !_match.flow.is_shot_open() &&
                    _match.combatants[*seat].is_steered_here() && _match.field.lives(*seat);
  const std::optional<Vec> place = aims ? _place_of(*seat) : std::nullopt;
  return place ? std::optional(Aimed{*seat, *place}) : std::nullopt;
}

// The muzzle is computed from the origin, so the result is an offset that a caller adds to the
// mobile's place. The shooting angle is in degrees here.
Vec AimSight::needle_tip(const VehicleBase& it) {
  return muzzle({}, it.chassis().tilt()) +
         at_degrees(it.get_real_shoot_angle(), AimGauge::reach(gauge_kind(it)));
}

AimGauge AimSight::gauge(const Aimed& it) const {
  const VehicleBase& mobile = *_match.mobiles[it.seat];
  const Aim& aim = mobile.aim();
  const double tilt = mobile.chassis().tilt();
  // From the cannon's own degrees to the world's radians, with facing and tilt reckoned in.
  const auto in_world = [&](double angle) {
    return Aim::to_world(angle, aim.faces_right(), tilt) * PI / 180;
  };
  const std::optional<double> last = _last_angles[it.seat];
  // Facing left mirrors the angles and thereby reverses their order, so the limits are swapped:
  // from then takes the greater one.
  return {
      .kind = gauge_kind(mobile),
      .from = in_world(aim.faces_right() ? aim.limits().min : aim.limits().max),
      .to = in_world(aim.faces_right() ? aim.limits().max : aim.limits().min),
      .now = in_world(aim.current_angle()),
      .last = last ? std::optional(in_world(*last)) : std::nullopt,
      .elevation = mobile.get_true_elevation_angle(),
      .faces_right = aim.faces_right(),
      .writing = _camera.writing()};
}

// In the air, the line leaves the wind out: reckoning with that is the player's art.
AimSight::LineInput AimSight::line_input(const Aimed& it) const {
  const VehicleBase& mobile = *_match.mobiles[it.seat];
  const MatchField& field = _match.field;
  const WeaponType type = _match.arsenal.loaded(it.seat, mobile.aim().weapon());
  const WeaponDefinition& weapon = mobile.mobile()->weapon(type);
  // If something armed replaces the weapon's own shot, the line doesn't burrow, leaves out the
  // mobile's gravity factor and takes the plain arc.
  const bool is_weapon = shot_kind(_match.arsenal.armed(it.seat, type)) == ShotKind::WEAPON;
  const bool burrows = is_weapon && weapon.is_subterranean;
  // A force of 5 or less counts as not set outside DRAG mode, and the line is drawn for 250
  // instead. Otherwise the real force is used, raised to MIN_SHOOT_FORCE if it's below that.
  const bool is_set = _fire.mode() == FireControl::DRAG || _fire.force() > SOME_FORCE;
  const double angle = mobile.get_real_shoot_angle();
  const Vec from = muzzle(it.place, mobile.chassis().tilt());
  // The ground's revision is among the inputs so that changed terrain leads to a new line even if
  // the mobile and its aim stay as they are.
  return {
      .from = start_of_shot(field.columns(), from, it.place, angle, burrows),
      .wind = burrows ? field.effective_wind() * weapon.wind : Vec(),
      .angle = angle,
      .force = is_set ? std::max(_fire.force(), MIN_SHOOT_FORCE) : IDLE_FORCE,
      .gravity = field.effective_gravity() * (is_weapon ? mobile.mobile()->gravity_factor : 1),
      .style = is_weapon ? weapon.traj_style : TrajStyle::ARC_CLEAN,
      .burrows = burrows,
      .ground = field.columns().revision};
}

AimSight::Line AimSight::compute(const LineInput& it) const {
  const ColumnTable& columns = _match.field.columns();
  const Launch launch = {it.from, it.angle, it.force, it.gravity, it.wind};
  // Room for the longest line; one in the air uses the first 35 points. Since this array ends with
  // the call, the points are copied into the result.
  std::array<Vec, POINTS_BELOW> room;
  const auto made = [](std::span<Vec> points, Colour dashes, Colour below) {
    return Line{{points.begin(), points.end()}, dashes, below};
  };
  using namespace PhysicsCalculator;
  if (!it.burrows) {
    const std::span buffer = std::span(room).first(POINTS_IN_AIR);
    return made(get_trajectory_points(launch, it.style, buffer), 0xffe026, {0x1af2ff, 0.45});
  }
  if (will_subterranean_shot_enter_ground_cleanly(launch, columns))
    return made(
        get_subterranean_trajectory_points(launch, it.style, columns, room), 0xfa9e14, {0xeb590d, 0.5});
  // Only a burrowing shot that wouldn't enter the ground cleanly gets here. The mark makes
  // picture() draw it above the gauge, without moving dashes.
  Line warning = made(get_unstable_aerial_warning_points(launch, room), 0xf04545, {0xfc7326, 0.7});
  warning.warns = true;
  return warning;
}

const AimSight::Line& AimSight::line(const Aimed& it) const {
  const LineInput now = line_input(it);
  // The exchange stores the new input and hands back the old one, so comparing and remembering are
  // one step. Whoever wants to keep the line must copy it, as a later call may overwrite it.
  if (std::exchange(_line_input, now) != now) _line = compute(now);
  return _line;
}

Part AimSight::Line::picture() const {
  if (warns)  // so short that the gauge's needle would hide it
    return part(
        {.lay = POINT, .order = GAUGE + 1},
        AimLine{points, {INK, 0.9}, LINE_WIDTH + 4, 1},
        AimLine{points, dashes, LINE_WIDTH + 1, 1});
  return part(
      {.lay = POINT, .order = LINE},
      AimLine{points, {INK, 0.45}, LINE_WIDTH + 3},  // on snow, too
      AimLine{points, below, LINE_WIDTH - 1},
      part(
          AimLine{points, dashes, LINE_WIDTH},
          {.lay = POINT, .shader = "marching_dashes", .values = {4, 1.5}}));
}

Part AimSight::launch_flash() const {
  // The initial time of -10 counts as long past: at time 0 this gives 10 / 0.34, about 29, so no
  // flash is shown before the first special shot.
  const double part_of_it = (now() - _flash.since) / FLASH;
  if (part_of_it >= 1) return {};
  return part(LaunchFlash{part_of_it}, {.at = _flash.at, .lay = POINT, .order = GAUGE, .turn = _flash.angle});
}

Part AimSight::picture() {
  const std::optional<Aimed> it = aimed();
  // A fired shot ends the aiming at once, but its flash has to be seen after that.
  if (!it) return part({.lay = POINT}, launch_flash());
  const VehicleBase& mobile = *_match.mobiles[it->seat];
  const bool rises = _fire.is_charging() && _fire.mode() == FireControl::SLICE;
  const bool is_foggy = _match.weather.apply_environment_effects(1, {}).hide_aim_line;
  // Fog comes first and leaves a line without points. In SLICE mode the line stands still during a
  // charge, while in DRAG mode it follows the force.
  const Line way = is_foggy ? Line() : rises ? _line_before_charge : line(*it);
  const Vec from = muzzle(it->place, mobile.chassis().tilt());
  const AimGauge its_gauge = gauge(*it);
  // The ring's pulse is a sine shifted into 0 to 1, and repeats about every 1.26 seconds.
  return part(
      {.lay = POINT},
      launch_flash(),
      mobile.aim().weapon() == WeaponType::SS ? overcharge(it->place, mobile.chassis().tilt()) : Part(),
      way.picture(),
      part({.lay = POINT, .order = ON_SHADOW}, aim_bands(from, its_gauge)),
      part({.lay = POINT, .order = GAUGE}, aim_gauge(from, its_gauge, 0.5 + 0.5 * std::sin(5 * now()))));
}
