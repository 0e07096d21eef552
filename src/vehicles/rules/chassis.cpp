#include "vehicles/rules/chassis.h"

#include "ballistics/ground_queries.h"

namespace {

constexpr Vec TO_CENTRE = {0, -Chassis::RADIUS};
constexpr double STILL = 0.05;  // whoever comes no further in a tick stands

// Floors, by the height of their normal: the cosine of their slope.
constexpr double STEEPEST_FLOOR = 0.2079;  // 78 degrees: what a mobile can drive on
constexpr double STEEPEST_REST = 0.8746;   // 29 degrees: where it stands when nobody drives it

// Falling, in px/s and px/s². Where nothing is below, it goes faster.
constexpr double LEAST_FALL = 260, FASTEST_FALL = 800;
constexpr double LEAST_ABYSS_FALL = 380, FASTEST_ABYSS_FALL = 900, LEAST_ABYSS_GRAVITY = 420;
constexpr double SET_DOWN = 120;

constexpr double STEP_HEIGHTS[] = {10, 22, 34, 44}, LEAST_STEP = 2.4;
constexpr double BLOCKED = 0.45;  // of the way, and it tries to step up

constexpr double PUSH_STEP = 4, PUSH_ENOUGH = 8, PUSH_RISE = 1;

constexpr double WHEEL_OFFSET_X = 18;
constexpr double EASE_ON_GROUND = 15, EASE_IN_AIR = 5, SAME_TILT = 0.002;
constexpr double BESIDE_A_WALL = 0.2;  // of its tilt
constexpr double NO_GROUND_FROM = 1400;

bool is_floor(Vec normal) {
  return -normal.y >= STEEPEST_FLOOR;
}
// The way along a surface, to the right.
Vec along(Vec normal) {
  return normal.y < 0 ? Vec(-normal.y, normal.x) : Vec(normal.y, -normal.x);
}

}  // namespace

// The circle on its way through the island.
struct Chassis::Body {
  const Ground* ground;
  Vec centre;

  bool fits() const { return ground->fits(centre, RADIUS); }
  std::optional<Contact> go(Vec way) {  // until it hits something
    const std::optional<Contact> hit = ground->circle(centre, centre + way, RADIUS);
    centre += hit ? way * hit->part : way;
    return hit;
  }
};

Chassis::Body Chassis::body(const Island& island) const {
  return {&island.ground(), _place + TO_CENTRE};
}
void Chassis::take(const Body& body, const Island& island) {
  _place = body.centre - TO_CENTRE;
  if (!this->body(island).fits()) leave_rock(island);
}

Chassis::Moved Chassis::move(const Island& island, double drive, double gravity) {
  if (drive > 0 ? _place.x >= PLAYABLE_ARENA_MAX_X : _place.x <= PLAYABLE_ARENA_MIN_X) drive = 0;
  if (drive == 0 && at_rest(island)) return {};
  _settled_revision = -1;

  const Vec before = _place;
  Body body = this->body(island);
  Moved moved;
  const bool is_carried = island.columns().has_true_support_below_tank(_place.x, _place.y);
  if (!is_carried || !_on_floor) fall(body, gravity, is_carried, drive != 0 ? STEEPEST_FLOOR : STEEPEST_REST);
  if (_on_floor && (body.centre - before - TO_CENTRE).length() < STILL) {
    if (drive != 0)
      moved = this->drive(body, drive * DRIVE_SPEED * TICK);
    else if (is_carried)
      stand(body, island, gravity);
  }
  _velocity.x = float(moved.driven > 0 ? drive * DRIVE_SPEED : 0);
  take(body, island);
  _is_still = (_place - before).length() < STILL;
  if (_is_still) {
    _velocity = {};
    _on_floor = true;
  }
  return moved;
}

// Falls, and slides off whatever is too steep to hold it. Nothing holds it over an abyss, unless it's stuck.
void Chassis::fall(Body& body, double gravity, bool is_carried, double steepest_hold) {
  const double speed =
      is_carried ? std::min(std::max<double>(_velocity.y, LEAST_FALL) + gravity * TICK, FASTEST_FALL)
                 : std::min(
                       std::max<double>(_velocity.y, LEAST_ABYSS_FALL) +
                           std::max(gravity, LEAST_ABYSS_GRAVITY) * TICK,
                       FASTEST_ABYSS_FALL);
  const Vec before = body.centre;
  Vec way = {0, speed * TICK};
  _on_floor = false;
  for (int slide = 0; slide < 4 && way.y > 0 && !_on_floor; ++slide) {
    const std::optional<Contact> hit = body.go(way);
    if (!hit) break;
    _floor = hit->normal;
    _on_floor = is_carried && -_floor.y >= steepest_hold;
    way = way * (1 - hit->part);
    way += _floor * -(way.x * _floor.x + way.y * _floor.y);
  }
  if ((body.centre - before).length() < STILL) _on_floor = true;
  _velocity.y = float(_on_floor ? 0 : speed);
}

// Down onto whatever is near enough.
bool Chassis::snap(Body& body) {
  Body lower = body;
  const std::optional<Contact> hit = lower.go({0, FLOOR_SNAP});
  _on_floor = hit && is_floor(hit->normal);
  if (!hit) return false;
  _floor = hit->normal;
  body = lower;
  return true;
}

void Chassis::stand(Body& body, const Island& island, double gravity) {
  if (!snap(body)) return;
  if (-_floor.y < STEEPEST_REST) return fall(body, gravity, true, STEEPEST_REST);
  take(body, island);
  apply_crater_wall_depenetration(island);
  body = this->body(island);
}

// Along the floor, uphill and downhill at one speed, and up steps.
Chassis::Moved Chassis::drive(Body& body, double way) {
  const double side = way > 0 ? 1 : -1, whole = std::abs(way);
  const Body start = body;
  double left = whole;
  bool met_wall = false;
  Vec normal = _floor;
  for (int turn = 0; turn < 4 && left > STILL && !met_wall; ++turn) {
    const std::optional<Contact> hit = body.go(along(normal) * (side * left));
    left *= hit ? 1 - hit->part : 0;
    if (!hit) break;
    normal = hit->normal;
    met_wall = std::abs(normal.y) < STEEPEST_FLOOR;
  }
  if (met_wall || whole - left < BLOCKED * whole) {
    for (const double height : STEP_HEIGHTS) {
      Body climbing = body;
      if (climbing.go({0, -height}) || climbing.go({side * std::max(whole, LEAST_STEP), 0})) continue;
      const std::optional<Contact> hit = climbing.go({0, height + 4});
      if (!hit || !is_floor(hit->normal)) continue;
      body = climbing;
      _floor = hit->normal;
      return {.driven = whole};
    }
  }
  if (snap(body) && !_on_floor && body.centre.y < start.centre.y) {  // it would only slide back
    body = start;
    _on_floor = true;
    return {.is_blocked = true};
  }
  return {.driven = whole - left, .is_blocked = met_wall};
}

double Chassis::apply_crater_wall_depenetration(const Island& island) {
  const auto rock = [&](double across, double up) {
    return island.columns().is_point_solid(_place + Vec(across, -up));
  };
  const bool wall_right = rock(32, 18);
  if (wall_right == rock(-32, 18)) return 0;
  const double side = wall_right ? -1 : 1, before = _place.x;
  while (std::abs(_place.x - before) < 3 * PUSH_STEP - 1) {
    const Vec last = _place;
    Body body = this->body(island);
    body.go(along(_floor) * (side * PUSH_STEP));
    snap(body);
    take(body, island);
    const double came = (_place.x - last.x) * side;
    if (came < 1 || last.y - _place.y > PUSH_RISE || rock(side * 32, 18) || rock(side * 24, 26)) {
      _place = last;
      break;
    }
    _settled_revision = -1;
    if (std::abs(_place.x - before) >= PUSH_ENOUGH - 0.5 && !rock(-side * 34, 18)) break;
  }
  return _place.x - before;
}

// Its tilt.

// That of the ground under its wheels, but flatter over a ledge and before a wall.
double Chassis::target_tilt(const Island& island, bool faces_right) const {
  const ColumnTable& columns = island.columns();
  const auto ground = [&](double x) { return Vec(x, columns.get_surface_y_at(x, _place.y - FLOOR_SNAP)); };
  const Vec left = ground(_place.x - WHEEL_OFFSET_X), right = ground(_place.x + WHEEL_OFFSET_X);
  if (std::max(left.y, right.y) >= NO_GROUND_FROM) return 0;
  const bool wall_ahead = columns.is_point_solid(_place + Vec(faces_right ? RADIUS : -RADIUS, -22));
  return GroundQueries::tilt_between(left, right, wall_ahead ? BESIDE_A_WALL : 1);
}

void Chassis::align_to_terrain(const Island& island, bool faces_right) {
  const double target = _on_floor ? target_tilt(island, faces_right) : 0;
  _tilt += (target - _tilt) * TICK * (_on_floor ? EASE_ON_GROUND : EASE_IN_AIR);
  if (std::abs(target - _tilt) >= SAME_TILT) return;
  _tilt = target;
  if (_on_floor && _is_still) _settled_revision = island.columns().revision;
}

// Other places.

void Chassis::recalculate_slope(const Island& island, bool faces_right) {
  put(_place, _tilt);
  take(body(island), island);
  if (island.columns().get_surface_y_at(_place.x, _place.y - FLOOR_SNAP) < _place.y + SET_DOWN) {
    Body body = this->body(island);
    if (const std::optional<Contact> hit = body.go({0, SET_DOWN})) {
      take(body, island);
      _floor = hit->normal;
      _on_floor = is_floor(_floor);
    }
  }
  if (_on_floor) apply_crater_wall_depenetration(island);
  _tilt = target_tilt(island, faces_right);
}

void Chassis::push(const Island& island, double by) {
  const double side = by > 0 ? 1 : -1;
  const double target = std::clamp(_place.x + by, PLAYABLE_ARENA_MIN_X, PLAYABLE_ARENA_MAX_X);
  _settled_revision = -1;
  Body body = this->body(island);
  double left = (target - _place.x) * side;
  while (left > 0) {
    const double before = body.centre.x, way = std::min(left, PUSH_STEP) * side;
    if (_on_floor)
      drive(body, way);
    else
      body.go({way, 0});
    const double came = (body.centre.x - before) * side;
    if (came < PUSH_STEP / 2) break;  // it isn't thrown up a cliff
    left -= came;
  }
  take(body, island);
}

void Chassis::put(Vec place, double tilt) {
  _place = place;
  _tilt = tilt;
  _velocity = {};
  _on_floor = false;
  _settled_revision = -1;
}

// A little aside, if that is enough. Or else onto the floor that is near, as driving finds it, or the
// topmost.
void Chassis::leave_rock(const Island& island) {
  const Vec centre = _place + TO_CENTRE;
  Body body = {&island.ground(), centre};
  for (const double reach : {0.02, 0.5, 4.0})
    for (int turn = 0; turn < 8; ++turn) {
      body.centre = centre + at_angle((turn - 2) * PI / 4, reach);
      if (body.fits()) {
        _place = body.centre - TO_CENTRE;
        return;
      }
    }
  const ColumnTable& columns = island.columns();
  for (const double reference : {_place.y - FLOOR_SNAP, ColumnTable::NO_REFERENCE}) {
    const bool is_topmost = reference == ColumnTable::NO_REFERENCE;
    const double floor = columns.get_surface_y_at(_place.x, reference);
    if (floor >= NO_GROUND_FROM && !is_topmost) continue;
    body.centre = Vec(_place.x, floor < NO_GROUND_FROM ? floor : _place.y) + TO_CENTRE;
    // On a slope it stands higher than the ground below its middle. A ceiling ends the search.
    while (!body.fits() && (is_topmost || !body.ground->solid(body.centre))) body.centre.y -= 2;
    if (body.fits()) break;
  }
  body.go({0, 2});
  _place = body.centre - TO_CENTRE;
}
