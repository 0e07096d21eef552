#include "world/battle_camera.h"

#include "world/rules/island_shape.h"

namespace {

constexpr Vec OVERVIEW = {ARENA_CENTER_X, 455};
constexpr double WORLD_LEFT = -220, WORLD_RIGHT = 3060, WORLD_TOP = -620, WORLD_BOTTOM = 1420;
constexpr double EDGE_SAFETY_MARGIN = 8;
constexpr double ISLAND = ISLAND_SOLID_RIGHT_X - ISLAND_SOLID_LEFT_X + 120;  // and names at its ends

// Near the ground the view's centre keeps within these.
constexpr double CLOSE_UP_ZOOM = 0.82, CAM_LIMIT_TOP = -180, CAM_LIMIT_TOP_PROJECTILE = -480,
                 CAM_LIMIT_BOTTOM = 960;
constexpr double OVERVIEW_ZOOM = 0.6;  // zoomed out so far, it's the overview
constexpr double LEAST_COMBAT_ZOOM = 0.85;

// A high shot is seen from further away, so that the ground below it stays in sight: from further than this
// only if that's still behind the controls when the shot flies high on the glass.
constexpr double GROUND = 620, LEAST_SHOT_ZOOM = 0.55;

constexpr double WHEEL_STEP = 0.1;
constexpr float STILL = 3;  // a finger that moved no further moves nothing
constexpr double LEAST_APART = 10;

constexpr double LEAST_SHAKE = 5, MOST_SHAKE = 35, SHAKE_DECAY = 5;
constexpr double IMPACT_ZOOM = 1.24, SLOW_SPEED = 0.38;
constexpr Seconds SETS_OUT = 0.2;  // until it glides at full speed, so that no view is torn away
constexpr double BRAKING = 2.5;    // how much harder it brakes before the end of the world than elsewhere
constexpr Seconds IMPACT = 0.45, SLOW_MOTION = 0.22;

// Unlike for std::clamp, `low` may lie above `high`, and then it counts.
double between(double low, double value, double high) {
  return std::max(low, std::min(value, high));
}

}  // namespace

BattleCamera::BattleCamera(Stage& stage, Random& random, CameraGuide guide)
    : _stage(stage), _random(random), _guide(std::move(guide)), _position(REST), _held_at(REST) {
  _life = live();
}

Part BattleCamera::picture() {
  return part({}, on_press([this](Hold hold) { touch(hold); }), on_wheel([this](int clicks) {
                if (!_follows_shot) set_user_zoom(_user_zoom + WHEEL_STEP * clicks, true);
              }));
}

Task BattleCamera::live() {
  for (;;) update(co_await next_frame());
}

void BattleCamera::focus_on_character(CameraTarget mobile) {
  _target = std::move(mobile);
  _follows_shot = false;
  clear_manual_pan_lock();
  jump_to(_target);
}

void BattleCamera::track_projectile(CameraTarget projectile) {
  _target = std::move(projectile);
  _follows_shot = true;
  _hidden_below = covered().bottom;
  clear_manual_pan_lock();
}

void BattleCamera::hand_back_to(CameraTarget mobile) {
  _target = std::move(mobile);
  _gliding_for = 0;
  _follows_shot = false;
}

void BattleCamera::recentre(CameraTarget mobile) {
  clear_manual_pan_lock();
  if (!_follows_shot) jump_to(mobile);
}

void BattleCamera::hold_at(Vec place) {
  _follows_shot = false;
  _impact_left = 0;
  _position = place;
  hold_here();
  clamp_position();
}

void BattleCamera::trigger_cinematic_impact(Vec impact, bool is_ss_or_critical) {
  _follows_shot = false;
  _impact = impact, _impact_left = IMPACT;
  _position += (impact - _position) * 0.45;
  clamp_position();
  if (!is_ss_or_critical) return;
  _target_zoom = std::max(IMPACT_ZOOM, _user_zoom);
  if (!_slow_motion.running()) slow_down(SLOW_SPEED, SLOW_MOTION);
}

// A speed that was set elsewhere, before or meanwhile, stays.
Task BattleCamera::play_at(double speed, Seconds time) {
  if (_stage.speed != 1) co_return;
  _stage.speed = speed;
  const Finally give_back{[&stage = _stage, speed] {
    if (stage.speed == speed) stage.speed = 1;
  }};
  co_await seconds(time, REAL);
  _target_zoom = default_zoom();
}

void BattleCamera::add_shake(double intensity) {
  _shake = between(LEAST_SHAKE, _shake + intensity, MOST_SHAKE);
}

void BattleCamera::pan_by_delta(Vec on_glass) {
  if (_follows_shot) return;
  _position += on_glass * (1 / _zoom);
  clamp_position();
  hold_here();
}

void BattleCamera::set_user_zoom(double zoom, bool smooth_transition) {
  aim_zoom(between(least_zoom(), zoom, std::max(MAX_USER_ZOOM, least_zoom())));
  _overview = _user_zoom <= OVERVIEW_ZOOM;
  if (!_overview && _user_zoom >= 0.8) _combat_zoom = _user_zoom;
  if (!smooth_transition) _zoom = _user_zoom;
  clamp_position();
}

bool BattleCamera::toggle_panoramic_overview() {
  set_panoramic_overview(!_overview);
  return _overview;
}

void BattleCamera::set_panoramic_overview(bool enabled) {
  if (_follows_shot) return;
  _covered = covered();
  if (enabled && _user_zoom > 0.65) _combat_zoom = between(LEAST_COMBAT_ZOOM, _user_zoom, MAX_USER_ZOOM);
  _overview = enabled;
  aim_zoom(enabled ? std::min(least_zoom(), MAX_USER_ZOOM) : combat_zoom());
  _zoom = _user_zoom;  // before it goes anywhere: the view's centre is kept where that zoom lets it be
  if (enabled) {
    _position = OVERVIEW + Vec(_covered.right - _covered.left, 0) * (0.5 / _zoom);
    hold_here();
    clamp_position();
  } else {
    clear_manual_pan_lock();
    jump_to(_target);
  }
}

void BattleCamera::clear_manual_pan_lock() {
  _held = false;
  _fingers.clear();
  _offset = {};
  if (std::exchange(_overview, false)) aim_zoom(combat_zoom());
}

// To which it returns after a shot or an impact.
double BattleCamera::default_zoom() const {
  return std::max(_user_zoom, least_zoom());
}

double BattleCamera::combat_zoom() const {
  return between(std::max(LEAST_COMBAT_ZOOM, least_zoom()), _combat_zoom, MAX_USER_ZOOM);
}

void BattleCamera::jump_to(const CameraTarget& target) {
  if (const auto place = target ? target() : std::nullopt) _position = *place;
  clamp_position();
}

// Fingers

void BattleCamera::touch(Hold hold) {
  if (_follows_shot) return;
  _fingers.push_back(hold);
  _grip = grip();
}

BattleCamera::Grip BattleCamera::grip() const {
  if (_fingers.empty()) return {};
  const Vec first = _fingers[0].at(), second = _fingers.size() > 1 ? _fingers[1].at() : first;
  const double apart = std::max(LEAST_APART, double((first - second).length()));
  return {(first + second) * 0.5, apart, _user_zoom, _position};
}

void BattleCamera::follow_fingers() {
  if (std::erase_if(_fingers, [](const Hold& hold) { return !hold.on(); })) _grip = grip();
  if (_fingers.size() == 1) drag();
  if (_fingers.size() > 1) pinch();
}

void BattleCamera::drag() {
  const Vec way = _grip.at - _fingers[0].at();
  _grip.moved |= way.length() > STILL;
  if (!_grip.moved) return;
  _position = _grip.centre + way * (1 / _zoom);
  clamp_position();
  hold_here();
}

void BattleCamera::pinch() {
  const Grip now = grip();
  const Vec way = _grip.at - now.at;
  if (way.length() > 0.5) {
    _position += way * (1 / _zoom);
    _grip.at = now.at;
    hold_here();
  }
  set_user_zoom(_grip.zoom * now.apart / _grip.apart, true);
}

// Time

void BattleCamera::update(Seconds passed) {
  if (_stage.glass() != _whole_glass) look_at_glass();
  if (_follows_shot && !(_target && _target())) hand_back_to(_guide());
  follow_fingers();
  glide(passed);
  _target_zoom = std::max(_target_zoom, least_zoom());
  _zoom = mix(_zoom, _target_zoom, std::min(1.0, 8 * passed));
  _offset = {};
  if (_shake > 0.01) {
    _shake -= _shake * std::min(1.0, SHAKE_DECAY * passed);
    _offset = Vec(_random.between(-1, 1), _random.between(-1, 1)) * _shake;
  }
  clamp_position();
}

void BattleCamera::glide(Seconds passed) {
  if (_impact_left > 0) {
    _impact_left = std::max(0.0, _impact_left - passed);
    return approach(_impact, 10 * passed);
  }
  if (!_slow_motion.running()) _target_zoom = default_zoom();
  if (!_fingers.empty()) return;
  const auto target = _target ? _target() : std::nullopt;
  if (_follows_shot) {
    const double height = std::max(1.0, GROUND - target->y), half = _glass.y / 2,
                 below = half - _hidden_below;
    const double least = between(MIN_USER_ZOOM, half / height, LEAST_SHOT_ZOOM);
    _target_zoom = std::min(default_zoom(), std::max(least, below / height));
    const double lowered = std::clamp(height - below / _target_zoom, 0.0, _hidden_below / _target_zoom);
    approach(*target + Vec(0, lowered), 8.5 * passed);
  } else if (_held)
    approach(_held_at, 10 * passed);
  else if (target)
    approach(
        *target + Vec(0, _raises ? _raises() / _zoom : 0),
        4.5 * passed * straight((_gliding_for += passed) / SETS_OUT));
  else
    approach(REST, 2.5 * passed);
}

// The world's end slows the view down, or it would run against it.
void BattleCamera::approach(Vec place, double part) {
  const Vec way = (place - _position) * std::min(1.0, part),
            room = (bounds().clamped(place) - _position) * std::min(1.0, BRAKING * part);
  const auto shorter = [](float one, float other) { return std::abs(one) < std::abs(other) ? one : other; };
  _position += {shorter(way.x, room.x), shorter(way.y, room.y)};
}

// Bounds

// Outside a picture, size() lays out the whole stage, so it isn't asked in each frame.
void BattleCamera::look_at_glass() {
  _whole_glass = _stage.glass();
  const Vec room = size();
  if (room.x > 1 && room.y > 1) _glass = room;
  _covered = covered();
}

double BattleCamera::overview_zoom(Vec glass) {
  const double wide = WORLD_RIGHT - WORLD_LEFT - 2 * EDGE_SAFETY_MARGIN,
               high = WORLD_BOTTOM - WORLD_TOP - 2 * EDGE_SAFETY_MARGIN;
  return std::max({MIN_USER_ZOOM, glass.x / wide, glass.y / high});
}

// All of the island has room beside the controls.
double BattleCamera::least_zoom() const {
  return std::min(overview_zoom(_glass), (_glass.x - _covered.left - _covered.right) / ISLAND);
}

Vec BattleCamera::Bounds::clamped(Vec at) const {
  return {between(low.x, at.x, high.x), between(low.y, at.y, high.y)};
}

BattleCamera::Bounds BattleCamera::bounds() const {
  const Vec half = _glass * (0.5 / _zoom) + Vec(EDGE_SAFETY_MARGIN);
  double left = WORLD_LEFT + half.x - _covered.left / _zoom,  // behind the controls there may be nothing
      right = WORLD_RIGHT - half.x + _covered.right / _zoom;
  double top = WORLD_TOP + half.y, bottom = WORLD_BOTTOM - half.y;
  if (_zoom >= CLOSE_UP_ZOOM && !_overview) {
    top = std::max(top, _follows_shot ? CAM_LIMIT_TOP_PROJECTILE : CAM_LIMIT_TOP);
    bottom = std::min(bottom, CAM_LIMIT_BOTTOM);
  }
  if (left > right) left = right = ARENA_CENTER_X;
  if (top > bottom) top = bottom = (WORLD_TOP + WORLD_BOTTOM) / 2;
  return {{left, top}, {right, bottom}};
}

void BattleCamera::clamp_position() {
  for (double* zoom : {&_zoom, &_target_zoom}) *zoom = std::max(*zoom, least_zoom());
  const Bounds limits = bounds();
  _position = limits.clamped(_position);
  if (_held) _held_at = limits.clamped(_held_at);

  // Shaking shows what lies beyond the bounds only as far as the zoom makes it small.
  const double by = std::min(1.0, _zoom);
  const auto shaken = [&](double offset, double to_low, double to_high) {
    return between(std::max(to_low, to_low * by), offset, std::min(to_high, to_high * by));
  };
  _offset = {
      shaken(_offset.x, limits.low.x - _position.x, limits.high.x - _position.x),
      shaken(_offset.y, limits.low.y - _position.y, limits.high.y - _position.y)};
}
