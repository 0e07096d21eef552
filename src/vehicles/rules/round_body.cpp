#include "vehicles/rules/round_body.h"

namespace {

constexpr int MOST_SLIDES = 100;  // until it has fallen through the island

constexpr double STEP_HEIGHTS[] = {10, 22, 34, 44};
constexpr int STEPS_TO_STAND = 3;  // on the rim of a crater it finds its feet only some steps beyond

constexpr double FLOOR_NEAR = 32;
constexpr double OFF_A_WALL = 4;
constexpr double LIFT = 2;
constexpr int MOST_LIFTS = 500;  // out of the deepest rock

bool is_in_arena(double x) {
  return x >= PLAYABLE_ARENA_MIN_X && x <= PLAYABLE_ARENA_MAX_X;
}

}  // namespace

bool RoundBody::fits() const {
  return island->ground().fits(centre(), RADIUS);
}

std::optional<Contact> RoundBody::move(Vec way) {
  const std::optional<Contact> hit = island->ground().circle(centre(), centre() + way, RADIUS);
  place += hit ? way * hit->part : way;
  return hit;
}

RoundBody::Rolled RoundBody::roll(Vec floor, double way) {
  Rolled rolled = {std::abs(way)};
  const double side = way > 0 ? 1 : -1;
  for (int turn = 0; turn < 4 && rolled.left > STILL && !rolled.met_wall; ++turn) {
    const std::optional<Contact> hit = move(along(floor) * (side * rolled.left));
    if (!hit) return {0};
    rolled.left *= 1 - hit->part;
    floor = hit->normal;
    rolled.met_wall = std::abs(floor.y) < STEEPEST_FLOOR;
  }
  return rolled;
}

bool RoundBody::slide_down(double depth, double steepest_hold, Vec& floor) {
  Vec way = {0, depth};
  for (int slide = 0; slide < 4 && way.y > 0; ++slide) {
    const std::optional<Contact> hit = move(way);
    if (!hit) break;
    floor = hit->normal;
    if (-floor.y >= steepest_hold) return true;
    way = way * (1 - hit->part);
    way += floor * -(way.x * floor.x + way.y * floor.y);
  }
  return false;
}

// Where no rock lies below its middle, it tries to fall.
bool RoundBody::is_carried() const {
  RoundBody lower = *this;
  Vec floor;
  for (int slide = 0; slide < MOST_SLIDES; ++slide) {
    if (island->columns().has_true_support_below_tank(lower.place.x, lower.place.y)) return true;
    const double before = lower.place.y;
    if (!lower.move({0, MAP_ISLAND_BOTTOM_Y + RADIUS - before})) return false;
    lower.slide_down(RADIUS / 2, NOTHING_HOLDS, floor);
    if (lower.place.y - before < STILL) return true;
  }
  return true;
}

std::optional<Vec> RoundBody::ledge_ahead(double across) const {
  for (const double height : STEP_HEIGHTS) {
    RoundBody raised = *this;
    if (raised.move({0, -height})) continue;
    for (int step = 0; step < STEPS_TO_STAND && !raised.move({across, 0}); ++step) {
      RoundBody trial = raised;
      const std::optional<Contact> hit = trial.move({0, height + 4});
      if (hit && is_floor(hit->normal) && is_in_arena(trial.place.x) && trial.is_carried())
        return trial.place;
    }
  }
  return {};
}

// Rounding presses it into narrow gaps, craters cut in another order bring rock back, and it's put to where
// somebody else saw it.
void RoundBody::leave_rock(Vec before) {
  if (slip_aside()) return;
  const Vec there = std::exchange(place, before);
  if (fits()) return;
  place = there;
  if (!step_off_wall()) climb_onto_floor();
}

bool RoundBody::slip_aside() {
  for (const double reach : {0.02, 0.5, 1.0, 2.0, 4.0})
    for (int turn = 0; turn < 8; ++turn) {
      const RoundBody aside = {island, place + at_angle((turn - 2) * PI / 4, reach)};
      if (!aside.fits()) continue;
      *this = aside;
      return true;
    }
  return false;
}

// At the foot of a cliff it stays there, and isn't lifted onto it.
bool RoundBody::step_off_wall() {
  const Ground& ground = island->ground();
  if (ground.solid(centre())) return false;
  for (double reach = OFF_A_WALL; reach <= RADIUS; reach += OFF_A_WALL)
    for (const double across : {-reach, reach}) {
      const RoundBody aside = {island, place + Vec(across, 0)};
      if (!aside.fits() || ground.ray(centre(), aside.centre())) continue;
      *this = aside;
      return true;
    }
  return false;
}

// As driving finds it, or else the topmost.
void RoundBody::climb_onto_floor() {
  const Vec from = place;
  for (const double reference : {from.y - FLOOR_NEAR, ColumnTable::NO_REFERENCE}) {
    const bool is_topmost = reference == ColumnTable::NO_REFERENCE;
    const double floor = island->columns().get_surface_y_at(from.x, reference);
    if (!is_ground(floor) && !is_topmost) continue;
    place = {from.x, is_ground(floor) ? floor : from.y};
    // On a slope it stands higher than the ground below its middle. A ceiling ends the search.
    for (int lifts = 0; lifts < MOST_LIFTS && !fits(); ++lifts) {
      if (!is_topmost && island->ground().solid(centre())) break;
      place.y -= LIFT;
    }
    if (fits()) break;
  }
  move({0, LIFT});
}
