/*
 * Answers what a shot runs into, and changes neither shot nor field. The two sweeps follow the way
 * from the previous position to the present one, so that a fast shot can't jump over a mobile, and
 * use enters() to find the earliest contact. touched_by() tells what is overlapped at the present
 * place, and may_touch() whether the rules let a mobile count. find_surface() looks for the spot
 * on the rock that belongs to the shot's place.
 */
#include "projectiles/rules/contacts.h"

#include "ballistics/hit_circles.h"

namespace {

constexpr double OWN_ROCK = 95;  // to be crossed before a shot from below meets its shooter

constexpr double BACK = 20, AHEAD = 14;  // where the surface is looked for
constexpr double STANDS_STILL = 0.03, OVER_THE_FLOOR = 24;

// Above 1, so that it fails the same test as a circle that lies beyond the end of the way.
constexpr double NEVER = 2;  // parts of the way go from 0 to 1

Vec body(const VehicleBase& mobile) {
  return mobile.place() + DIRECT_HIT_OFFSET;
}

// The part of a way after which it comes into a circle: 0 if it begins there.
double enters(Vec from, Vec to, Vec centre, double radius) {
  // Solves the quadratic for a line meeting a circle and takes the nearer root. From (0, 0) to
  // (100, 0) with a circle of 10 around (50, 0) it's (5000 - 1000) / 10000 = 0.4, a contact at x =
  // 40. The result may exceed 1, which callers have to test.
  const double way_x = double(to.x) - from.x, way_y = double(to.y) - from.y;
  const double x = double(from.x) - centre.x, y = double(from.y) - centre.y;
  const double outside = x * x + y * y - radius * radius;
  if (outside <= 0) return 0;
  const double length = way_x * way_x + way_y * way_y, nearing = -(x * way_x + y * way_y);
  const double root = nearing * nearing - length * outside;
  if (length <= 0.0001 || nearing <= 0 || root < 0) return NEVER;
  return (nearing - std::sqrt(root)) / length;
}

bool can_meet(const ProjectileBase& shot, const VehicleBase& mobile) {
  const ShotSetup& it = shot.setup();
  if (!mobile.is_alive()) return false;
  return it.kind == ShotKind::HEAL_POT ? !it.is_shooter(mobile) : !it.is_ally(mobile);
}

bool leaves_muzzle(const ProjectileBase& shot, Vec place) {
  return shot.ticks_flown() < MUZZLE_TICKS && (place - shot.spawn_position()).length() <= MUZZLE_REACH;
}
bool is_too_early_below(const ProjectileBase& shot) {
  return shot.is_burrowing() && shot.rock_crossed() < OWN_ROCK;
}

std::optional<Contact> raycast_rock(const Battlefield& field, Vec from, Vec to) {
  const Ground& ground = field.terrain.ground();
  const std::optional<Contact> hit = ground.ray(from, to);
  return hit && !ground.solid(from) ? hit : std::nullopt;  // from inside, it's the way out
}

}  // namespace

std::optional<Met> raycast_surface_impact(const ProjectileBase& shot, const Battlefield& field) {
  const Vec from = shot.previous_position(), to = shot.position();
  std::optional<Met> first;
  if (const std::optional<Contact> rock = raycast_rock(field, from, to))
    first = {.at = rock->at, .part = rock->part};
  for (VehicleBase& mobile : field.mobiles) {
    if (!can_meet(shot, mobile)) continue;
    const double part = enters(from, to, body(mobile), Chassis::RADIUS);
    // Part 0 means that the shot was already inside the circle, which is no arrival at its
    // surface. At the same distance, rock wins over a mobile.
    if (part == 0 || part > 1 || (first && part >= first->part)) continue;
    const Vec at = from + (to - from) * part;
    if (!shot.setup().is_shooter(mobile) || !leaves_muzzle(shot, at)) first = {at, &mobile, part};
  }
  return first;
}

std::optional<Met> find_swept_direct_hit_vehicle(const ProjectileBase& shot, const Battlefield& field) {
  if (shot.setup().kind == ShotKind::TELEPORT) return {};
  const Vec from = shot.previous_position(), to = shot.position();
  const double radius = shot.is_burrowing() ? UNDERGROUND_DIRECT_HIT_RADIUS : DIRECT_HIT_RADIUS;
  // Any one of the three is enough to spare the shooter, whereas leaves_muzzle() wants both few
  // ticks and a short distance.
  const bool spares_shooter = shot.ticks_flown() < OWN_TICKS ||
                              (to - shot.spawn_position()).length() <= OWN_REACH || is_too_early_below(shot);
  std::optional<Met> first;
  for (VehicleBase& mobile : field.mobiles) {
    if (!can_meet(shot, mobile) || (spares_shooter && shot.setup().is_shooter(mobile))) continue;
    const double part = enters(from, to, body(mobile), radius);
    // Part 0 counts here, so a mobile whose circle the shot is already in is hit at once.
    if (part <= 1 && (!first || part < first->part)) first = {from + (to - from) * part, &mobile, part};
  }
  return first;
}

unsigned touched_by(const ProjectileBase& shot, const Battlefield& field) {
  const double radius = shot.setup().body_radius();
  // Inside rock counts as well, or every shot would explode when it comes out of a cliff.
  const bool rock = shot.is_burrowing() || !field.terrain.ground().fits(shot.position(), radius);
  unsigned touched = rock ? TOUCHES_ROCK : 0;
  // One bit for each seat: seat 2 sets 4. Dead mobiles and allies are included, as can_meet()
  // isn't asked; may_touch() does that.
  for (VehicleBase& mobile : field.mobiles)
    if ((shot.position() - body(mobile)).length() <= Chassis::RADIUS + radius)
      touched |= 1u << int(mobile.seat());
  return touched;
}

bool may_touch(const ProjectileBase& shot, const VehicleBase& mobile) {
  if (!can_meet(shot, mobile)) return false;
  if (!shot.setup().is_shooter(mobile)) return true;
  return shot.is_burrowing() ? shot.ticks_flown() >= OWN_TICKS && !is_too_early_below(shot)
                             : !leaves_muzzle(shot, shot.position());
}

VehicleBase* find_living_vehicle_near(const ProjectileBase& shot, const Battlefield& field) {
  VehicleBase* nearest = nullptr;
  double least = DIRECT_HIT_RADIUS;
  for (VehicleBase& mobile : field.mobiles) {
    if (!mobile.is_alive() || shot.setup().is_shooter(mobile)) continue;
    const Vec here = shot.position();
    const double distance = std::min((here - body(mobile)).length(), (here - mobile.place()).length());
    // The search starts from the hit radius, so nullptr means that nobody is within it. At equal
    // distance the later mobile wins.
    if (distance <= least) least = distance, nearest = &mobile;
  }
  return nearest;
}

Vec find_surface(const ProjectileBase& shot, const Battlefield& field) {
  const Vec from = shot.previous_position(), here = shot.position();
  if (const std::optional<Contact> rock = raycast_rock(field, from, here)) return rock->at;

  // A shot that hardly moved has no direction of its own, so its velocity gives one, and failing
  // that it's straight down. This also keeps the division away from a length near 0.
  const Vec step = here - from, course = step.length() > STANDS_STILL ? step : shot.velocity();
  const double length = course.length();
  const Vec way = length > STANDS_STILL ? course * (1 / length) : Vec(0, 1);
  if (const std::optional<Contact> rock = raycast_rock(field, from - way * BACK, here + way * AHEAD))
    return rock->at;

  // The last resort is the column at the shot's x. y grows downwards, so the reference lies 24
  // above the higher of both positions: 300 and 310 give 276. The place is only ever moved up to
  // the surface; a shot above it, or without ground there, keeps its own.
  const double reference_y = std::min(from.y, here.y) - OVER_THE_FLOOR;
  const double surface = field.columns().get_surface_y_at(here.x, reference_y);
  return is_ground(surface) && here.y > surface ? Vec(here.x, surface) : here;
}
