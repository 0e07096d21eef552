#include "vehicles/rules/chassis.h"

#include "ballistics/ground_queries.h"

namespace {

constexpr Vec TO_CENTRE = {0, -Chassis::RADIUS};
constexpr double STILL = 0.05;  // whoever comes no further in a tick stands

// Floors, by the height of their normal: the cosine of their slope.
constexpr double STEEPEST_FLOOR = 0.2079;  // 78 degrees: what a mobile can drive on
constexpr double STEEPEST_REST = 0.8746;   // 29 degrees: where it stands when nobody drives it

struct Falling {  // in px/s and px/s²
  double least, fastest, least_gravity;
};
constexpr Falling ONTO_GROUND = {260, 800, 0}, INTO_ABYSS = {380, 900, 420};
constexpr double SET_DOWN = 120, STAND_SNAP = 4;

constexpr double STEP_HEIGHTS[] = {10, 22, 34, 44}, LEAST_STEP = 2.4;
constexpr int STEPS_TO_STAND = 3;
constexpr double CLIMB_PACE = 2.5;  // of driving
constexpr double BLOCKED = 0.45;    // who gets no further across than this part of the way tries to step up

constexpr double LIFT = 2;
constexpr int MOST_LIFTS = 500;  // out of the deepest rock

constexpr double PUSH_STEP = 4, PUSH_RISE = 1;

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

  // Along floors, uphill and downhill at one speed, until a wall. Says how much of the way is left.
  struct Rolled {
    double left;
    bool met_wall = false;
  };
  Rolled roll(Vec floor, double way) {
    Rolled rolled = {std::abs(way)};
    const double side = way > 0 ? 1 : -1;
    for (int turn = 0; turn < 4 && rolled.left > STILL && !rolled.met_wall; ++turn) {
      const std::optional<Contact> hit = go(along(floor) * (side * rolled.left));
      if (!hit) return {0};
      rolled.left *= 1 - hit->part;
      floor = hit->normal;
      rolled.met_wall = std::abs(floor.y) < STEEPEST_FLOOR;
    }
    return rolled;
  }

  // Where it would stand, a little further on, after a step up. On the rim of a crater it finds its feet only
  // some steps beyond.
  std::optional<Vec> ledge_ahead(double across) const {
    for (const double height : STEP_HEIGHTS) {
      Body raised = *this;
      if (raised.go({0, -height})) continue;
      for (int step = 0; step < STEPS_TO_STAND && !raised.go({across, 0}); ++step) {
        Body trial = raised;
        const std::optional<Contact> hit = trial.go({0, height + 4});
        if (hit && is_floor(hit->normal)) return trial.centre;
      }
    }
    return {};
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
  if (drive == 0) _ledge.reset();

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
  const Falling its = is_carried ? ONTO_GROUND : INTO_ABYSS;
  const double speed = std::min(
      std::max<double>(_velocity.y, its.least) + std::max(gravity, its.least_gravity) * TICK, its.fastest);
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
bool Chassis::snap(Body& body, double reach) {
  Body lower = body;
  const std::optional<Contact> hit = lower.go({0, reach});
  _on_floor = hit && is_floor(hit->normal);
  if (!hit) return false;
  _floor = hit->normal;
  body = lower;
  return true;
}

void Chassis::stand(Body& body, const Island& island, double gravity) {
  if (!snap(body, STAND_SNAP)) return;
  if (-_floor.y < STEEPEST_REST) return fall(body, gravity, true, STEEPEST_REST);
  take(body, island);
  leave_wall(island);
  body = this->body(island);
}

Chassis::Moved Chassis::drive(Body& body, double way) {
  const double side = way > 0 ? 1 : -1, whole = std::abs(way);
  std::optional<Vec> ledge = std::exchange(_ledge, std::nullopt);
  if (ledge && (ledge->x - body.centre.x) * side > 0) return climb(body, *ledge, whole);

  const Body start = body;
  const auto [left, met_wall] = body.roll(_floor, way);
  if (met_wall || (double(body.centre.x) - start.centre.x) * side < BLOCKED * whole) {
    ledge = body.ledge_ahead(side * std::max(whole, LEAST_STEP));
    if (ledge) return climb(body, *ledge, whole);
  }
  if (snap(body, FLOOR_SNAP) && !_on_floor && body.centre.y < start.centre.y) {  // it would only slide back
    body = start;
    _on_floor = true;
    return {.is_blocked = true};
  }
  return {.driven = whole - left, .is_blocked = met_wall};
}

// It takes some ticks: up there in one go would be a hop.
Chassis::Moved Chassis::climb(Body& body, Vec ledge, double way) {
  const double most = way * CLIMB_PACE, across = double(ledge.x) - body.centre.x;
  _floor = {0, -1};
  if (body.centre.y - ledge.y > most) {
    body.go({0, -most});
    _ledge = ledge;
  } else if (std::abs(across) > most) {
    body.centre.y = ledge.y;
    if (!body.go({std::copysign(most, across), 0})) _ledge = ledge;
  } else {
    body.centre = ledge;
  }
  return {.driven = way};
}

double Chassis::apply_crater_wall_depenetration(const Island& island) {
  const double before = _place.x;
  for (int step = 0; step < 3 && leave_wall(island); ++step) {
  }
  return _place.x - before;
}

// One step away from a wall on one side, but not up a slope and not over an edge.
bool Chassis::leave_wall(const Island& island) {
  const ColumnTable& columns = island.columns();
  const auto rock = [&](double across, double up) {
    return columns.is_point_solid(_place + Vec(across, -up));
  };
  const bool wall_right = rock(32, 18);
  if (wall_right == rock(-32, 18)) return false;

  const double side = wall_right ? -1 : 1;
  const Chassis before = *this;
  Body body = this->body(island);
  body.go(along(_floor) * (side * PUSH_STEP));
  const bool is_on_floor = snap(body, FLOOR_SNAP) && _on_floor;
  take(body, island);
  if (is_on_floor && (_place.x - before._place.x) * side > 1 && before._place.y - _place.y < PUSH_RISE &&
      !rock(side * 32, 18) && !rock(side * 24, 26) &&
      columns.has_true_support_below_tank(_place.x, _place.y)) {
    _settled_revision = -1;
    return true;
  }
  *this = before;
  return false;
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
  _ledge.reset();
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
    for (int lifts = 0; lifts < MOST_LIFTS && !body.fits(); ++lifts) {
      if (!is_topmost && body.ground->solid(body.centre)) break;
      body.centre.y -= LIFT;
    }
    if (body.fits()) break;
  }
  body.go({0, LIFT});
  _place = body.centre - TO_CENTRE;
}
