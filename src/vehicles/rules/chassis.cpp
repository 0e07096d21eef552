/*
 * Moves a mobile's circle over the island, one tick at a time. move either lets it fall or slide,
 * or, if it's held, drives it or lets it stand; align_to_terrain has to follow, since it eases the
 * tilt and decides whether the mobile has settled. The steps work on a RoundBody, a trial copy,
 * and adopt makes its place the real one. A settled mobile remembers the ground's revision, and
 * until that changes or something moves it, a tick without drive costs almost nothing.
 */
#include "vehicles/rules/chassis.h"

#include "ballistics/ground_queries.h"

namespace {

struct Falling {  // in px/s and px/s²
  double least, fastest, least_gravity;
};
constexpr Falling ONTO_GROUND = {260, 800, 0}, INTO_ABYSS = {380, 900, 420};
constexpr double SET_DOWN = 120, STAND_SNAP = 4;

constexpr double LEAST_STEP = 2.4;
constexpr double CLIMB_PACE = 2.5;  // upwards, of driving
constexpr double BLOCKED = 0.45;    // coming no further across than this part of the way, it tries to step up

constexpr double PUSH_STEP = 4, PUSH_RISE = 1;
constexpr int STEPS_FROM_A_WALL = 3;  // at once, when it's set down

constexpr double WHEEL_OFFSET_X = 18, WHEEL_WIDTH = 12;
constexpr double EASE_ON_GROUND = 15, EASE_IN_AIR = 5, SAME_TILT = 0.002;
constexpr double BESIDE_A_WALL = 0.2, OVER_AN_ABYSS = 0.3;  // parts of the ground's tilt that it takes there

}  // namespace

void Chassis::adopt(RoundBody body) {
  // The old place serves as the start for finding a way out of the rock.
  if (!body.fits()) body.leave_rock(_place);
  _place = body.place;
}

Chassis::Moved Chassis::move(const Island& island, double drive, double gravity) {
  // A changed island has another revision, so at_rest fails and the mobile looks for its footing
  // anew.
  if (drive == 0 && at_rest(island)) return {};
  _settled_revision = -1;
  if (drive == 0) _ledge.reset();

  const Vec before = _place;
  RoundBody body = {&island, _place};
  Moved moved;
  // The normal leans away from rising ground: driving right, up a slope, its x is below 0 and the
  // product negative.
  const bool climbs = _on_floor && is_floor(_floor) && drive * _floor.x < 0;  // the ground lies ahead
  const bool is_carried = _ledge || climbs || body.is_carried();
  if (!is_carried || !_on_floor) fall(body, gravity, is_carried, drive != 0 ? STEEPEST_FLOOR : STEEPEST_REST);
  // A tick that was spent falling or sliding has no driving in it. Only a body that is held and
  // hasn't moved yet may go on.
  if (_on_floor && (body.place - before).length() < RoundBody::STILL) {
    if (drive != 0)
      moved = this->drive(body, drive * DRIVE_SPEED * TICK);
    else if (is_carried)
      stand(body, gravity);
  }
  _velocity.x = float(moved.driven > 0 ? drive * DRIVE_SPEED : 0);
  adopt(body);
  // Measured over the whole tick. A body that is wedged in counts as standing, even where no floor
  // holds it, or it would gather speed on the spot.
  _is_still = (_place - before).length() < RoundBody::STILL;
  if (_is_still) {
    _velocity = {};
    _on_floor = true;
    moved.driven = 0;
  }
  _is_still &= drive == 0;  // after driving against a wall it may slide back
  return moved;
}

// Falls, and slides off whatever is too steep to hold it. Nothing holds it over an abyss, unless it's stuck.
void Chassis::fall(RoundBody& body, double gravity, bool is_carried, double steepest_hold) {
  const Falling falling = is_carried ? ONTO_GROUND : INTO_ABYSS;
  // A fall starts at the least speed at once and never exceeds the fastest. Over an abyss the
  // least gravity keeps it accelerating even if the match has less.
  const double speed = std::min(
      std::max<double>(_velocity.y, falling.least) + std::max(gravity, falling.least_gravity) * TICK,
      falling.fastest);
  const Vec before = body.place;
  _on_floor = body.slide_down(speed * TICK, is_carried ? steepest_hold : NOTHING_HOLDS, _floor);
  if ((body.place - before).length() < RoundBody::STILL) _on_floor = true;
  _velocity.y = float(_on_floor ? 0 : speed);
}

// Down onto whatever is near enough.
bool Chassis::snap(RoundBody& body, double reach) {
  RoundBody lower = body;
  const std::optional<Contact> hit = lower.move({0, reach});
  _on_floor = hit && is_floor(hit->normal);
  if (!hit) return false;
  _floor = hit->normal;
  body = lower;
  return true;
}

void Chassis::stand(RoundBody& body, double gravity) {
  // The normal's y is -1 on level ground and nears 0 as it gets steeper, so a smaller value than
  // STEEPEST_REST is too steep to rest on.
  if (!snap(body, STAND_SNAP) || -_floor.y < STEEPEST_REST) fall(body, gravity, true, STEEPEST_REST);
  if (!_on_floor || -_floor.y < STEEPEST_REST) return;
  // leave_wall works on _place and not on the body, so the body is handed over first and fetched
  // back afterwards.
  adopt(body);
  leave_wall(*body.island);
  body.place = _place;
}

Chassis::Moved Chassis::drive(RoundBody& body, double way) {
  const double side = way > 0 ? 1 : -1;
  const double room = way > 0 ? PLAYABLE_ARENA_MAX_X - body.place.x : body.place.x - PLAYABLE_ARENA_MIN_X;
  const double whole = std::min(std::abs(way), room);
  if (whole <= 0) return {.is_blocked = true};
  // Taking the ledge also forgets it: climb sets it again if it isn't up yet, and turning round
  // gives it up.
  std::optional<Vec> ledge = std::exchange(_ledge, std::nullopt);
  if (ledge && (ledge->x - body.place.x) * side > 0) return climb(body, *ledge, std::abs(way));

  const RoundBody start = body;
  const auto [left, met_wall] = body.roll(_floor, side * whole);
  // Of a way of 2 px it has to come at least 0.9 across; with less it looks for a ledge.
  if (met_wall || (double(body.place.x) - start.place.x) * side < BLOCKED * whole) {
    ledge = body.ledge_ahead(side * std::max(whole, LEAST_STEP));
    if (ledge) return climb(body, *ledge, std::abs(way));
  }
  // The snap keeps it on ground that falls away. If it finds none, _on_floor is false and the next
  // tick falls.
  if (snap(body, FLOOR_SNAP) && !_on_floor && body.place.y < start.place.y) {  // it would only slide back
    body = start;
    _on_floor = true;
    return {.is_blocked = true};
  }
  return {.driven = whole - left, .is_blocked = met_wall};
}

// It takes some ticks: up there in one go would be a hop.
Chassis::Moved Chassis::climb(RoundBody& body, Vec ledge, double way) {
  // With a way of 2 it rises 5 px a tick. A ledge 12 px up takes two such ticks; the last 2 px are
  // made up while it goes across.
  const double rise = way * CLIMB_PACE, across = double(ledge.x) - body.place.x;
  _floor = {0, -1};
  if (body.place.y - ledge.y > rise) {
    body.move({0, -rise});
    _ledge = ledge;
  } else if (std::abs(across) > way) {
    body.place.y = ledge.y;
    // Meeting something on the way across drops the ledge, so the next tick judges the place
    // afresh.
    if (!body.move({std::copysign(way, across), 0})) _ledge = ledge;
  } else {
    body.place = ledge;
  }
  return {.driven = way};
}

// One step away from a wall on one side, but not up a slope and not over an edge.
bool Chassis::leave_wall(const Island& island) {
  const ColumnTable& columns = island.columns();
  const auto rock = [&](double across, double up) {
    return columns.is_point_solid(_place + Vec(across, -up));
  };
  const bool wall_right = rock(32, 18);
  // Rock on both sides or on neither gives no direction to go.
  if (wall_right == rock(-32, 18)) return false;

  const double side = wall_right ? -1 : 1;
  // The whole state is saved, because snap and adopt change floor and place before it's known
  // whether the step is any good.
  const Chassis before = *this;
  RoundBody body = {&island, _place};
  body.move(along(_floor) * (side * PUSH_STEP));
  const bool is_on_floor = snap(body, FLOOR_SNAP) && _on_floor;
  adopt(body);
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

// That of the ground under its wheels, but flatter over a ledge, before a wall and half over an abyss.
double Chassis::target_tilt(const Island& island, bool faces_right) const {
  const ColumnTable& columns = island.columns();
  const auto ground = [&](double x) { return Vec(x, columns.get_surface_y_at(x, _place.y - FLOOR_SNAP)); };
  Vec left = ground(_place.x - WHEEL_OFFSET_X), right = ground(_place.x + WHEEL_OFFSET_X);
  const bool wall_ahead = columns.is_point_solid(_place + Vec(faces_right ? RADIUS : -RADIUS, -22));
  double part = wall_ahead ? BESIDE_A_WALL : 1;
  // The larger y is the lower wheel. If it has no ground, the slope is taken 6 px to each side of
  // the higher wheel instead.
  if (!is_ground(std::max(left.y, right.y))) {
    const double on_ground = left.y < right.y ? left.x : right.x;
    left = ground(on_ground - WHEEL_WIDTH / 2), right = ground(on_ground + WHEEL_WIDTH / 2);
    part *= OVER_AN_ABYSS;
    if (!is_ground(std::max(left.y, right.y))) return 0;
  }
  return GroundQueries::tilt_between(left, right, part);
}

void Chassis::align_to_terrain(const Island& island, bool faces_right) {
  const double target = _on_floor ? target_tilt(island, faces_right) : 0;
  _tilt += (target - _tilt) * TICK * (_on_floor ? EASE_ON_GROUND : EASE_IN_AIR);
  // Easing alone would never quite arrive. The mobile settles only once the tilt has, since a
  // settled one is no longer moved.
  if (std::abs(target - _tilt) >= SAME_TILT) return;
  _tilt = target;
  if (_on_floor && _is_still) _settled_revision = island.columns().revision;
}

// Other places.

void Chassis::recalculate_slope(const Island& island, bool faces_right) {
  put(_place, _tilt);
  adopt({&island, _place});
  // The search starts above the mobile, so ground that has risen a little counts too. Over a
  // deeper drop it stays in the air, and move lets it fall.
  if (island.columns().get_surface_y_at(_place.x, _place.y - FLOOR_SNAP) < _place.y + SET_DOWN) {
    RoundBody body = {&island, _place};
    if (const std::optional<Contact> hit = body.move({0, SET_DOWN})) {
      adopt(body);
      _floor = hit->normal;
      _on_floor = is_floor(_floor);
    }
  }
  // The condition does the work: up to three steps of 4 px, until one fails.
  for (int step = 0; step < STEPS_FROM_A_WALL && _on_floor && leave_wall(island); ++step) {
  }
  _tilt = target_tilt(island, faces_right);
}

void Chassis::push(const Island& island, double by) {
  const double side = by > 0 ? 1 : -1;
  const double target = std::clamp(_place.x + by, PLAYABLE_ARENA_MIN_X, PLAYABLE_ARENA_MAX_X);
  _settled_revision = -1;
  RoundBody body = {&island, _place};
  double left = (target - _place.x) * side;
  while (left > 0) {
    const RoundBody before = body;
    const double way = std::min(left, PUSH_STEP);
    if (_on_floor)
      drive(body, way * side);
    else
      body.move({way * side, 0});
    const double came = (body.place.x - before.place.x) * side;
    // climb rises at most 10 px in a step of 4. Below a higher ledge it gains nothing across, so
    // the step is undone and the push ends.
    if (came < way / 2) {  // it isn't thrown up a cliff
      body = before;
      break;
    }
    left -= came;
  }
  // A climb that was broken off must not go on in the next tick.
  _ledge.reset();
  adopt(body);
}

void Chassis::rest_at(Vec place, double tilt, const Island& island) {
  if (place == _place && tilt == _tilt && at_rest(island)) return;
  put(place, tilt);
  RoundBody body = {&island, place};
  // This only looks for the floor's normal. The place stays exactly as given, without adopt, so
  // that both matches agree.
  if (const std::optional<Contact> ground = body.move({0, STAND_SNAP})) _floor = ground->normal;
  _on_floor = _is_still = true;
  _settled_revision = island.columns().revision;
}

void Chassis::put(Vec place, double tilt) {
  _place = place;
  _tilt = tilt;
  _velocity = {};
  _on_floor = false;
  _ledge.reset();
  // Otherwise move would take it for settled and leave it hanging where it was put.
  _settled_revision = -1;
}
