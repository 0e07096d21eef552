/*
 * Moves a single shot and keeps its record, without knowing whom it meets. In the air `fly`
 * integrates the flight; under the ground a `Burrow` leads, and its position and velocity are
 * copied back into `_flight`, so readers find them in one place. `enter_underground_phase` and
 * `transition_subterranean_to_aerial_flight` switch between the two. Upwards is negative y
 * throughout.
 */
#include "projectiles/rules/projectile_base.h"

namespace {

constexpr double UNSTABLE_WIND = 2.6;
constexpr double BACKWARDS = -5, HEAD_WIND = -30;
constexpr int HEAD_WIND_COUNTS_FROM = ticks(0.9);
constexpr double EXIT_WALL_REACH = 32;
constexpr int LEFT_TURN_SEED = 15401, RIGHT_TURN_SEED = 30809;

}  // namespace

// `_initial_dir_x` reads `_flight`, which must therefore stay declared before it. A shot fired
// straight up counts as going right.
ProjectileBase::ProjectileBase(const ShotSetup& setup)
    : _setup(setup),
      _flight(setup.launch),
      _previous(setup.launch.from),
      _initial_dir_x(_flight.velocity.x >= 0 ? 1 : -1),
      _min_y_reached(setup.launch.from.y) {}

double ProjectileBase::heading() const {
  const double x = _flight.velocity.x;
  return std::abs(x) > 0.0001 ? std::copysign(1, x) : _initial_dir_x;
}

void ProjectileBase::fly() {
  _previous = _flight.position;
  double pace = 1;
  if (_setup.is_weapon() &&
      (_setup.effect == ShotEffect::CHRONO_GEARS || _setup.traj_style == TrajStyle::CHRONO_PAUSE))
    pace = _chrono_pause.pace(_ticks, _flight.velocity.y);
  // Built anew from the launch values each tick, so the turbulence of one tick doesn't add to the
  // next.
  if (_tumble)
    _flight.acceleration =
        Flight::acceleration_by(_setup.launch.gravity, _setup.launch.wind * UNSTABLE_WIND) + turbulence();
  _flight.step(pace);
  _min_y_reached = std::min<double>(_min_y_reached, _flight.position.y);
  // Once true it stays true. A shot fired to the right earns it by flying left faster than 5, or
  // by a wind below -30 once enough ticks have passed.
  _wind_curved_backshot |=
      _flight.velocity.x * _initial_dir_x < BACKWARDS ||
      (_ticks >= HEAD_WIND_COUNTS_FROM && _setup.launch.wind.x * _initial_dir_x < HEAD_WIND);
}

Vec ProjectileBase::turbulence() const {
  const Vec velocity = _flight.velocity;
  const double time = _ticks * TICK, side = heading(), speed = velocity.length();
  // At right angles to the flight, and turned by `side` so that it points up for level flight
  // either way. Below a speed of 1 there is no usable direction, so a fixed one stands in.
  const Vec across = speed > 1 ? Vec(velocity.y, -velocity.x) * (side / speed) : Vec(0, 1);
  const auto swing = [&](double pace) { return exact::sin(pace * time + _tumble->phase); };
  const double sideways = exact::cos(13 * time + _tumble->phase) * 95 * side;
  return across * (swing(19) * _tumble->turbulence) + Vec(sideways, swing(23) * 115);
}

// All chance comes from the shot's seed, so the same seed gives the same tumble, as long as the
// draws keep their order.
void ProjectileBase::activate_aerial_instability() {
  Random random{uint64_t(_setup.seed)};
  const double up = std::clamp((0.15 - at_degrees(_setup.launch.angle, 1).y) / 0.95, 0.0, 1.0);
  const double kick = std::clamp(9.5 + 7 * up + random.between(-1, 1), 9.5, 16.5);
  const double side = random.pick(2) == 0 ? heading() : -heading();
  double pace = random.between(0.78, 1.14);
  // Keeps the change of speed noticeable: 0.97 becomes 0.84, and 1.02 becomes 1.1.
  if (std::abs(pace - 1) <= 0.06) pace = pace < 1 ? 0.84 : 1.1;
  const double phase = random.between(0, 2 * PI), turbulence = random.between(210, 320);
  _tumble = {phase, turbulence};
  _flight.velocity = _flight.velocity.turned(kick * side * PI / 180) * pace;
}

void ProjectileBase::enter_underground_phase(const ColumnTable& columns, Vec entry) {
  _burrow.emplace(columns, entry, _flight.velocity, _setup.traj_style);
  _flight.position = _previous = entry;
  _flight.velocity = _burrow->velocity();
  // Never cleared, so a shot enters rock at most once.
  _has_entered_rock = true;
}

// Velocity is still that of the tick before until `look_around` fetches it.
void ProjectileBase::burrow(const ColumnTable& columns) {
  _previous = _flight.position;
  _burrow->step(columns);
  _flight.position = _burrow->position();
  _min_y_reached = std::min<double>(_min_y_reached, _flight.position.y);
}

Burrow::Stage ProjectileBase::look_around(const ColumnTable& columns) {
  const Burrow::Stage stage = _burrow->look(columns);
  _flight.position = _burrow->position();
  _flight.velocity = _burrow->velocity();
  return stage;
}

void ProjectileBase::transition_subterranean_to_aerial_flight(bool through_cliff) {
  _burrow.reset();
  if (through_cliff) _canyon_wall_exit = _flight.position;
}

bool ProjectileBase::is_clearing_canyon_exit_wall(const ColumnTable& columns) const {
  return _canyon_wall_exit && (_flight.position - *_canyon_wall_exit).length() <= EXIT_WALL_REACH &&
         !columns.is_point_solid(_flight.position);
}

// The copy keeps ticks, damage and `_has_split`, so a child doesn't split again. Each side shifts
// the seed differently, which gives siblings different chances.
ProjectileBase ProjectileBase::split_child(double turn, double pace) const {
  ProjectileBase child = *this;
  child._flight.velocity = _flight.velocity.turned(turn * PI / 180) * pace;
  child._setup.is_split_child = true;
  child._setup.seed += turn < 0 ? LEFT_TURN_SEED : RIGHT_TURN_SEED;
  child._initial_dir_x = child._flight.velocity.x >= 0 ? 1 : -1;
  child._min_y_reached = _flight.position.y;
  child._wind_curved_backshot = false;
  return child;
}

LastShotReport ProjectileBase::report() const {
  return {
      .flight_time = _ticks * TICK,
      .backshot = _wind_curved_backshot,
      .peak_drop = std::max(0.0, _flight.position.y - _min_y_reached),
      .true_elevation = _setup.true_elevation,
  };
}
