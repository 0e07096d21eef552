/*
 * Moves a shot through the ground along a U, one tick at a time, until something ends the dive.
 * The constructor turns the entry speed, slope and weapon into span, depth, pace and exit height.
 * Each tick, step() comes first and then look(), once each: look() reads the column, the progress
 * and the two positions that step() left, and adds the distance to its counters. When the shot
 * erupts or leaves a cliff, look() also draws the position back to the edge of the rock.
 */
#include "ballistics/burrow.h"

namespace {

constexpr double LEAST_THICKNESS = 24;  // a column counts as so thick at least

// How deep each weapon goes, entering as slowly and as fast as shots do.
struct Depth {
  double slow, fast;
};
Depth depth_of(TrajStyle style) {
  switch (style) {
    case TrajStyle::SUB_SHALLOW:
      return {108, 130};
    case TrajStyle::SUB_DEEP:
      return {136, 168};
    case TrajStyle::SUB_ERUPTION:
      return {156, 188};
    default:
      return {118, 145};
  }
}

// The way under the ground.
constexpr double FARTHEST_U = 1.45;
constexpr double MAX_DIP = 110;                              // into a valley
constexpr double CEILING_OVER_IT = 10, FLOOR_UNDER_IT = 16;  // of rock, if there is so much
constexpr double FOLLOWING_SPEED = 600;                      // of the ground: no cliff throws it down
constexpr double CLIMB_SPEED = 460, CLIMB_PACE = 0.28;       // when the U is done

// When it is out again.
constexpr double ROCK_TO_ERUPT = 28, ABOVE_GROUND = 22, BELOW_GROUND = 18, U_TO_ERUPT_ANYWHERE = 0.65;
constexpr double OVER_A_CLIFF = 6, MAX_CHASM = 24, UNDER_THE_ROCK = 14, LEAST_FALL = 195;

}  // namespace

ColumnBounds query_terrain_column_bounds(const ColumnTable& columns, double x) {
  constexpr ColumnBounds NONE = {NO_GROUND_Y, NO_GROUND_Y};
  const double top = columns.get_surface_y_at(x);
  const int nearest = ColumnTable::nearest_column(x);
  // The nearest column must have a span of its own, or back() below would have nothing to read.
  if (!is_ground(top) || columns.lut_span_pairs[size_t(nearest)] == 0) return NONE;
  // Caves between the spans lie within these bounds. A crust from 500 to 510 counts as reaching
  // down to 524.
  return {top, std::max<double>(top + LEAST_THICKNESS, columns.spans(nearest).back().bottom)};
}

RockEdge find_rock_edge(const ColumnTable& columns, RockEdge between, int halvings) {
  for (; halvings > 0; --halvings) {
    // Neither end is tested here, so the caller must know which is solid. Six halvings bring a gap
    // of 9.6 pixels down to 0.15.
    const Vec middle = (between.open + between.solid) * 0.5;
    (columns.is_point_solid(middle) ? between.solid : between.open) = middle;
  }
  return between;
}

// 0 at both ends and 1 in the middle; a quarter of the way along it is already about 0.76.
double eval_subterranean_u_profile(double u) {
  if (!(u > 0 && u < 1)) return 0;
  const double from_middle = std::abs(2 * u - 1);
  return 0.55 * (1 - exact::pow(from_middle, 1.65)) + 0.45 * (1 - exact::pow(from_middle, 2.8));
}

Burrow::Burrow(const ColumnTable& columns, Vec entry, Vec velocity, TrajStyle style)
    : _entry(entry), _position(entry), _position_before(entry) {
  const double speed = velocity.length(), side = velocity.x >= 0 ? 1 : -1;
  const double down = exact::atan2(velocity.y, std::max(1.0, std::abs(double(velocity.x)))) * 180 / PI;
  const double steepness = std::clamp(down / 45, 0.0, 1.0);
  const double force = std::clamp((speed - MIN_SHOOT_FORCE) / (MAX_SHOOT_FORCE - MIN_SHOOT_FORCE), 0.0, 1.0);
  const Depth depth = depth_of(style);
  // A steep entry shortens the U: at speed 400 it spans 712 pixels when level, but 413 from 45
  // degrees downwards. The outer limit matters for slow, steep shots, which would get only 127.6.
  _span = std::max(135.0, std::clamp(speed * 1.78, 220.0, 2150.0) * (1 - 0.42 * steepness));
  _depth = depth.slow + (depth.fast - depth.slow) * force;
  _speed_x = side * std::clamp(speed * 0.54, 185.0, 540.0);
  const ColumnBounds exit = query_terrain_column_bounds(columns, entry.x + side * _span);
  // The far end is looked up once, on entry. The limit keeps a tall cliff or a deep pit there from
  // tilting the whole U.
  _exit_y = exit.has_ground() ? std::clamp(exit.top, entry.y - 260.0, entry.y + 260.0) : entry.y;

  // Only the velocity is taken from the trial, so the real shot still starts with no way behind
  // it.
  Burrow trial = *this;  // it turns as it goes in
  trial.move(columns, 0.005);
  _velocity = trial._velocity;
}

void Burrow::step(const ColumnTable& columns) {
  _position_before = _position;
  _velocity_before = _velocity;
  move(columns, Flight::STEP);
}

// Deeper under a valley, and within the rock if that is thick enough.
double Burrow::way_for_ground(double chord, double plain) const {
  // Without ground the bend stays as it is, so the path doesn't jump over a gap.
  if (!_column.has_ground()) return plain + _bent;
  const double y = plain + std::clamp(_column.top - chord, 0.0, MAX_DIP) * exact::sin(PI * _u);
  // This only limits the depth. In a column 24 thick the floor would allow 8 pixels below the top,
  // so the ceiling's 10 wins.
  return std::min(y, std::max(_column.top + CEILING_OVER_IT, _column.bottom - FLOOR_UNDER_IT));
}

void Burrow::move(const ColumnTable& columns, Seconds time) {
  const Vec from = _position;
  const double across = _speed_x * (_across < _span ? 1 : CLIMB_PACE) * time;
  const double x = from.x + across;
  _across += std::abs(across);
  _u = std::clamp(_across / _span, 0.0, FARTHEST_U);
  _column = query_terrain_column_bounds(columns, x);

  // Past the end of the U it climbs straight up at this speed, about 7.5 pixels a tick, while
  // drifting on at a reduced pace.
  double y = from.y - CLIMB_SPEED * time;
  if (_u <= 1) {
    const double chord = _entry.y + (_exit_y - _entry.y) * _u;
    const double plain = chord + _depth * eval_subterranean_u_profile(_u);
    const double most = FOLLOWING_SPEED * time;
    // The bend is the only part carried from tick to tick, and it changes by at most 9.84 pixels
    // in each. The plain U is worked out afresh from the progress.
    _bent += std::clamp(way_for_ground(chord, plain) - plain - _bent, -most, most);
    y = plain + _bent;
  }
  _position = {x, y};
  _velocity = {(x - from.x) / time, (y - from.y) / time};
}

Burrow::Stage Burrow::look(const ColumnTable& columns) {
  const double way = (_position - _position_before).length(), y = _position.y;
  if (columns.is_point_solid(_position)) {
    _rock += way;
    _cavity = _chasm = 0;
    return GOES_ON;
  }
  if (!_column.has_ground()) {
    _chasm += way;
    return _chasm >= MAX_CHASM ? leak(_speed_x * 0.62) : GOES_ON;
  }
  const bool near_surface = y <= _column.top + BELOW_GROUND || _u >= U_TO_ERUPT_ANYWHERE;
  // Rising out of thin rock isn't enough: 28 pixels of it must have been crossed. Late in the U it
  // may also come out into a cave far below the surface.
  if (_velocity.y <= 0 && _rock >= ROCK_TO_ERUPT && y >= _column.top - ABOVE_GROUND && near_surface) {
    _position = find_rock_edge(columns, {_position, _position_before}, 6).open;
    return ERUPTS;
  }
  if (y < _column.top - OVER_A_CLIFF) {
    // The ground beyond lies so much lower that the step went down with it. It flies on as it came.
    _position = find_rock_edge(columns, {_position, _position_before}, 6).open;
    _velocity = _velocity_before;
    return LEAVES_CLIFF;
  }
  if (y > _column.bottom + UNDER_THE_ROCK || y > MAP_ISLAND_BOTTOM_Y) return leak(_velocity.x * 0.72);
  if (y > _column.top) _cavity += way;
  // Only rock sets the count back to 0, so several hollows without rock between them add up.
  return _cavity > UNDERGROUND_MAX_CAVITY_CROSS_PX ? LOST_IN_CAVE : GOES_ON;
}

Burrow::Stage Burrow::leak(double speed_x) {
  _velocity = {speed_x, std::max<double>(_velocity.y, LEAST_FALL)};
  return LEAKS;
}
