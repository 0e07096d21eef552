/*
 * Flies one simulated shot and reports how it ends: on a body, in the ground, or nowhere. fly()
 * alternates between leaps, taken where nothing can be hit, and ordinary moves, after which the
 * hit checks run in a fixed order. Both go through advance(), which keeps the clock, the place
 * before the move and the closest approach to the target, and the checks read these. Bounces
 * change the flight and let the loop go on. What ends the flight passes through end(), which
 * stamps the clock and the beam flag on _result. y grows downwards, so higher is smaller.
 */
#include "ai/aerial_flight.h"

#include "ai/distance.h"
#include "ballistics/burrow.h"
#include "ballistics/shot_limits.h"

namespace {

constexpr int SIM_MAX_FRAMES = ticks(13);

constexpr double TARGET_RADIUS = 22;
// Before this tick neither the target nor another enemy can be hit; an enemy at the muzzle itself
// is found by hits_at_muzzle().
constexpr int OTHERS_FROM = ticks(0.032);

constexpr int STRIDE_AFTER_BOUNCE = 9;

constexpr double LEAST_RELEVANT = 235, BEYOND_SAFE = 60, TURNS_BACK = 2;  // the last: the wind's acceleration
constexpr int LONGEST_CAPSULE_LEAP = 24;  // a longer one could pass the moment at which it's lost
constexpr int LONG_LEAP = 18, SHORT_LEAP = 6;
constexpr double CLEAR_OF_BODIES = 50, CLEAR_OF_GROUND = 5, SIDE = 10;

// Serves for one shot, as flying uses up its state. Fields are initialised in the order of their
// declaration, and several are built from earlier ones: _columns from _environment, _seeks_beam
// from _is_benign, _start from _flight. Moving a field above its source would read what isn't set
// yet.
class AerialFlight {
 public:
  AerialFlight(const ShotSimulator& simulator, const SimulatedShot& shot)
      : _simulator(simulator),
        _environment(simulator.environment()),
        _columns(_environment.view.columns),
        _bot(simulator.bot().place),
        _bot_body(_bot + ShotSimulator::BODY),
        _target(shot.target),
        _target_body(shot.target + ShotSimulator::BODY),
        _safe(shot.safe),
        _is_benign(simulator.profile().is_benign()),
        _flies_past_target(shot.flies_past_target),
        _seeks_beam(!_is_benign && _environment.view.phase == WeatherPhase::FORCE),
        _flight(simulator.launch(shot.real_angle, shot.force)),
        _start(_flight.position),
        _before(_start),
        _closest(_start),
        _stride(shot.stride),
        _bounces_left(_is_benign ? 0 : shot.bounces) {
    find_bounds();
  }

  ShotSimResult fly() {
    if (hits_at_muzzle()) return _result;
    while (_ticks < SIM_MAX_FRAMES) {
      if (!skip_sky() && !skip_bands()) {
        move();
        // The first check that holds decides, so a body in the way counts before the target, and
        // the target before the ground behind it.
        if (hits_self() || hits_other_enemy() || hits_target() || hits_ground()) return _result;
      }
      // Asked after leaps, too: they rule out hits, but may still carry the shot out of bounds.
      if (is_gone()) break;
    }
    return end_of_way();
  }

 private:
  double x() const { return _flight.position.x; }
  double y() const { return _flight.position.y; }

  void find_bounds() {
    double left = _bot.x, right = _bot.x;
    double highest_body = _bot_body.y;
    const auto include = [&](Vec place) {
      left = std::min<double>(left, place.x), right = std::max<double>(right, place.x);
    };
    if (!_flies_past_target) {
      include(_target);
      highest_body = std::min<double>(highest_body, _target_body.y);
    }
    if (!_is_benign) {
      for (const Vec ally : _environment.allies) include(ally);
      for (const Vec enemy : _environment.enemy_bodies) {
        highest_body = std::min<double>(highest_body, enemy.y);
        // An enemy within 4 pixels of the target's body is the target itself, which hits_target()
        // handles. It still counts for the sky line above, but not for the box around the others.
        if (std::max(std::abs(enemy.x - _target_body.x), std::abs(enemy.y - _target_body.y)) <= 4) continue;
        _others_left = std::min<double>(_others_left, enemy.x - 80);
        _others_right = std::max<double>(_others_right, enemy.x + 80);
        _others_top = std::min<double>(_others_top, enemy.y - 56);
      }
    }
    // With radii of 200 for the bot and 150 for its allies, the margin is max(235, 200 + 60) = 260
    // pixels.
    const double margin = std::max(LEAST_RELEVANT, std::max(_safe.self, _safe.allies) + BEYOND_SAFE);
    _left = std::max(left - margin, ShotLimits::MIN_X), _right = std::min(right + margin, ShotLimits::MAX_X);
    _sky = std::min(_environment.highest_ground - 18, highest_body - 38);
  }

  // Over all mobiles and all ground, until it comes down again.
  bool skip_sky() {
    const double acceleration = _flight.acceleration.y, speed = _flight.velocity.y;
    // The root below needs a real downward pull to divide by, and a shot that hardly rises gains
    // little from it.
    if (y() >= _sky || speed >= -12 || acceleration <= 10) return false;
    // Models the height after n ticks as y + b * n + a * n * n. Above the sky line the constant
    // term is negative, so the root with the plus is the positive one. With a = 1, b = -9 and 10
    // pixels above the line it gives (9 + sqrt(81 + 40)) / 2 = 10 ticks.
    const double a = acceleration * Flight::STEP * Flight::STEP / 2, b = speed * Flight::STEP + a;
    const double until_back = (-b + std::sqrt(b * b - 4 * a * (y() - _sky))) / (2 * a);
    // Rounding down ends the leap before the line is crossed, and the 1 leaves a tick for an
    // ordinary move.
    int leap = int(std::min<double>(until_back, SIM_MAX_FRAMES - _ticks - 1));
    if (_is_benign) leap = std::min(leap, LONGEST_CAPSULE_LEAP);
    if (leap <= _stride) return false;
    // The last tick on which it still rises is the one on which it may be lost.
    const int rising = std::min(leap, int(-speed / (acceleration * Flight::STEP)));
    Flight highest = _flight;
    highest.steps(rising);
    // If it would be lost at its peak, it goes just that far, so that is_gone() sees it there. The
    // local leap hides the method, hence this->.
    this->leap(is_lost_at(highest, _ticks + rising) ? rising : leap);
    return true;
  }

  // Over ground that lies far below, with nobody near.
  bool skip_bands() {
    // The first move has to be an ordinary one, because hits_ground() makes its exception for the
    // muzzle there. is_clear() relies on the pull downwards.
    if (_moves == 0 || _ticks < _no_leap_before || _flight.acceleration.y <= 5) return false;
    const int left = SIM_MAX_FRAMES - _ticks;
    if (left >= LONG_LEAP && is_clear(LONG_LEAP)) {
      leap(LONG_LEAP);
      return true;
    }
    if (_stride == 1 && left >= SHORT_LEAP && is_clear(SHORT_LEAP)) {
      leap(SHORT_LEAP);
      return true;
    }
    // A failed try isn't repeated for 6 ticks, since looking ahead costs more than a few plain
    // moves would save.
    _no_leap_before = _ticks + SHORT_LEAP;
    return false;
  }
  bool is_clear(int leap) const {
    Flight there = _flight;
    there.steps(leap);
    const double speed = _flight.velocity.y;
    // Pulled downwards, the path bends like a bowl turned over, so its lowest place is one of its
    // two ends.
    const double bottom = std::max(_flight.position.y, there.position.y);
    if (bottom + CLEAR_OF_GROUND >= ShotLimits::MAX_Y) return false;
    const double left = std::min(_flight.position.x, there.position.x) - SIDE;
    const double right = std::max(_flight.position.x, there.position.x) + SIDE;
    if (bottom + CLEAR_OF_GROUND >= _environment.highest_ground_between(left, right)) return false;
    double top = std::min(_flight.position.y, there.position.y);
    // If it turns on the way, the peak lies above both ends: at a speed of -100 and an
    // acceleration of 200 it is 10000 / 400 = 25 pixels higher than now.
    if (speed < 0 && there.velocity.y > 0) top = y() - speed * speed / (2 * _flight.acceleration.y);
    const auto is_near = [&](Vec body) {
      return body.x > left - CLEAR_OF_BODIES && body.x < right + CLEAR_OF_BODIES &&
             body.y > top - CLEAR_OF_BODIES && body.y < bottom + CLEAR_OF_BODIES;
    };
    if (is_near(_target_body)) return false;
    // The bot and the enemies don't stop a benign shot, so it needn't keep clear of them.
    return _is_benign || (!is_near(_bot_body) && std::ranges::none_of(_environment.enemy_bodies, is_near));
  }

  void leap(int ticks) {
    advance(ticks);
    note_beam((_before.x + _flight.position.x) / 2);
    note_beam(_flight.position.x);
  }
  void move() {
    // Noted before advancing, while _before and the position still span the last move. Before the
    // first move there is no such span.
    note_beam(_flight.position.x);
    if (_stride > 1 && _moves > 0) note_beam((_before.x + _flight.position.x) / 2);
    advance(std::min(_stride, SIM_MAX_FRAMES - _ticks));
  }
  void advance(int ticks) {
    _before = _flight.position;
    ticks == 1 ? _flight.step() : _flight.steps(ticks);
    _last_move = ticks;
    _ticks += ticks;
    ++_moves;
    // Measured along the straight way between both places, not at its end, so that a fast shot
    // can't jump past the target between two ticks.
    _near_target = nearest_on_way(_before, _flight.position, _target_body);
    _near_target_square = square_distance(_near_target, _target_body);
    if (_near_target_square >= _closest_square) return;
    _closest_square = _near_target_square;
    _closest = _near_target;
  }
  void note_beam(double x) { _passed_beam |= _seeks_beam && SatelliteSystem::is_in_force_column(x); }

  // An enemy right at the muzzle stops every shot.
  bool hits_at_muzzle() {
    if (_is_benign) return false;
    for (const Vec body : _environment.enemy_bodies) {
      if (square_distance(body, _start) > square(ShotSimulator::BODY_RADIUS)) continue;
      end_at(_start, {.hit_terrain = true, .dist_to_target = distance(_start, _target_body)});
      return true;
    }
    return false;
  }

  bool hits_self() {
    if (_is_benign || _ticks < MUZZLE_TICKS) return false;
    if (std::abs(x() - _bot_body.x) > 75 || square_distance(_flight.position, _bot_body) > square(80))
      return false;
    const double from_start = square_distance(_flight.position, _start);
    // While it is still leaving the muzzle, its own body doesn't count. A little later the radius
    // of the chassis applies, and after that the full body's.
    if (from_start < square(MUZZLE_REACH)) return false;
    const bool is_early = _ticks < OWN_TICKS || from_start <= square(OWN_REACH);
    const double radius = is_early ? Chassis::RADIUS : ShotSimulator::BODY_RADIUS;
    if (distance(nearest_on_way(_before, _flight.position, _bot_body), _bot_body) > radius) return false;
    // Uses end() and not end_at(), since nothing needs measuring: the bot's distance is 0, and the
    // allies' is what earlier bounces have left in _least.
    end(
        {.hit_pos = _flight.position,
         .out_of_bounds = true,
         .safe_allies = true,
         .dist_to_target = ShotSimulator::SELF_HIT,
         .min_self_dist = 0,
         .min_ally_dist = _least.allies});
    return true;
  }

  bool hits_other_enemy() {
    if (_is_benign || _ticks < OTHERS_FROM || y() < _others_top || x() < _others_left || x() > _others_right)
      return false;
    for (const Vec body : _environment.enemy_bodies) {
      if (std::abs(_flight.position.x - body.x) > 85 || std::abs(_flight.position.y - body.y) > 85) continue;
      if (std::abs(body.x - _target_body.x) <= 4 && std::abs(body.y - _target_body.y) <= 4) continue;
      const Vec at = nearest_on_way(_before, _flight.position, body);
      if (square_distance(at, body) > square(ShotSimulator::BODY_RADIUS)) continue;
      end_at(at, {.hit_terrain = true, .dist_to_target = distance(at, _target_body)});
      return true;
    }
    return false;
  }

  bool hits_target() {
    if (_flies_past_target || _ticks < OTHERS_FROM || _near_target_square > square(TARGET_RADIUS))
      return false;
    // The distance is scaled instead of set to zero, so that direct hits can still be compared.
    end_at(
        _near_target,
        {.hit_target_direct = true,
         .dist_to_target = ShotSimulator::DIRECT_HIT * std::sqrt(_near_target_square)});
    return true;
  }

  // Nearly all places lie in the air, which is told at once by the two columns beside them.
  bool is_solid(Vec place) const {
    // Written as a negation so that a place that isn't a number leaves here, too, and never
    // reaches the conversion to int.
    if (!(place.x >= MAP_ISLAND_MIN_X && place.x <= MAP_ISLAND_MAX_X) || place.y > MAP_ISLAND_BOTTOM_Y)
      return false;
    // Stops at the last column but one, because tops[1] is read as well.
    const int column = std::min(
        int((place.x - MAP_ISLAND_MIN_X) * ColumnTable::LUT_INV_STEP), ColumnTable::LUT_COLUMN_COUNT - 2);
    const float* tops = &_columns.lut_single_top_y[size_t(column)];
    const float top = std::min(tops[0], tops[1]);
    return place.y >= top - 1.5 && _columns.is_point_solid(place);
  }

  bool hits_ground() {
    // If even the lower end stays above the highest ground, no place between needs a look.
    if (std::max(_before.y, _flight.position.y) < _environment.highest_ground - 3) return false;
    // However long its stride, it leaps over no ridge.
    Vec open = _before;
    for (int tick = 1; tick <= _last_move; ++tick) {
      // A move of 3 ticks is tested at a third, at two thirds and at its end.
      const Vec place = tick == _last_move
                            ? _flight.position
                            : _before + (_flight.position - _before) * (double(tick) / _last_move);
      // The muzzle may touch the ground, so the first tick of the flight isn't tested.
      const bool leaves_muzzle = _moves == 1 && tick == 1;
      if (!leaves_muzzle && is_solid(place)) return strike(find_rock_edge(_columns, {open, place}, 3).solid);
      open = place;
    }
    return false;
  }

  // Each bounce explodes, too: one that endangers the bot's own side decides the verdict at once.
  bool may_bounce_at(Vec impact) {
    if (_bounces_left == 0) return false;
    // Noted even if the shot goes on, so that the result reports the nearest of all its
    // explosions.
    const BotSimEnvironment::Nearness near = note_distances(impact);
    return near.self >= _safe.self && near.allies >= _safe.allies;
  }
  // False if it bounces and goes on.
  bool strike(Vec impact) {
    // The best of all impacts counts: one 90 pixels away followed by a last one at 140 gives 90.
    _best_impact = std::min({_best_impact, distance(impact, _target_body), distance(impact, _target)});
    if (!may_bounce_at(impact)) {
      end_at(impact, {.hit_terrain = true, .dist_to_target = _best_impact});
      return true;
    }
    --_bounces_left;
    _has_bounced = true;
    if (_stride > 1) _stride = STRIDE_AFTER_BOUNCE;
    const Vec lifted = impact - Vec(0, Flight::BOUNCE_LIFT);
    _flight.velocity = Flight::bounced(_flight.velocity);
    // Lifted off the ground, so that the next move doesn't start in rock. Under an overhang the
    // lifted place may be solid, and then it returns to where the move began.
    _flight.position = _columns.is_point_solid(lifted) ? _before : lifted;
    return false;
  }

  // Takes the flight and its time as arguments because skip_sky() asks about a peak not reached
  // yet.
  bool is_lost_at(const Flight& flight, int ticks) const {
    const Vec place = flight.position;
    const bool is_over_island = place.x > 0 && place.x < 2840 && place.y > -900 && place.y < 1100;
    if (is_over_island && !_is_benign) return false;
    return ShotLimits::is_lost(place, flight.velocity, ticks) ||
           (_simulator.profile().kind == ShotKind::TELEPORT &&
            ShotLimits::is_teleport_lost(place, flight.velocity, _environment.view.wind, ticks));
  }
  // Beyond a side it must also be moving away, with no wind to bring it back. Left of _left at a
  // speed of -40, a wind of 1 means it's gone, while with 5 it flies on.
  bool is_gone() const {
    const double speed = _flight.velocity.x, wind = _flight.acceleration.x;
    return (x() < _left && speed <= 0 && wind <= TURNS_BACK) ||
           (x() > _right && speed >= 0 && wind >= -TURNS_BACK) || is_lost_at(_flight, _ticks);
  }

  BotSimEnvironment::Nearness note_distances(Vec impact) {
    const BotSimEnvironment::Nearness near = _environment.measure(impact);
    _least = {std::min(_least.self, near.self), std::min(_least.allies, near.allies)};
    return near;
  }

  void end(ShotSimResult result) {
    result.passed_force_beam = _passed_beam;
    result.ticks = _ticks;
    _result = result;
  }
  void end_at(Vec place, ShotSimResult result) {
    result.hit_pos = place;
    result.safe_self = result.safe_allies = true;
    if (!_is_benign) {
      const BotSimEnvironment::Nearness near = note_distances(place);
      // Judged by this explosion alone: an earlier one too near would have ended the flight
      // instead of bouncing. The reported distances are the least of all.
      result.safe_self = near.self >= _safe.self;
      result.safe_allies = near.allies >= _safe.allies;
      result.min_self_dist = _least.self, result.min_ally_dist = _least.allies;
    }
    end(result);
  }

  ShotSimResult end_of_way() {
    // It exploded at its bounces, and each passed may_bounce_at(), so both sides are unhurt and
    // nothing is left to measure.
    if (_has_bounced) {
      end(
          {.hit_pos = _flight.position,
           .hit_terrain = true,
           .safe_self = true,
           .safe_allies = true,
           .dist_to_target = _best_impact,
           .min_self_dist = _least.self,
           .min_ally_dist = _least.allies});
      return _result;
    }
    end_at(
        _closest,
        {.out_of_bounds = true, .dist_to_target = std::sqrt(_closest_square) + ShotSimulator::MISS});
    // Must follow end_at(), which has measured at the closest place and put that into hit_pos.
    _result.hit_pos = _flight.position;
    return _result;
  }

  const ShotSimulator& _simulator;
  const BotSimEnvironment& _environment;
  const ColumnTable& _columns;
  const Vec _bot, _bot_body, _target, _target_body;
  const SafeRadii _safe;
  const bool _is_benign, _flies_past_target, _seeks_beam;
  double _left, _right, _sky;  // beyond the first two nothing matters; above the last nothing is
  // Limits the wrong way round: without other enemies no place lies between them, and
  // hits_other_enemy() returns at once.
  double _others_left = 1e9, _others_right = -1e9, _others_top = 1e9;  // where the other enemies are

  Flight _flight;
  const Vec _start;
  Vec _before;
  int _ticks = 0, _moves = 0, _last_move = 0, _no_leap_before = 0;
  Vec _near_target, _closest;  // of the last move, and of all
  double _near_target_square = 1e18, _closest_square = 1e18, _best_impact = 1e9;
  BotSimEnvironment::Nearness _least = {9999, 9999};
  int _stride, _bounces_left;
  bool _has_bounced = false, _passed_beam = false;
  ShotSimResult _result;
};

}  // namespace

ShotSimResult fly_through_air(const ShotSimulator& simulator, const SimulatedShot& shot) {
  return AerialFlight(simulator, shot).fly();
}
