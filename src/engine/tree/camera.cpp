#include "engine/stage.h"

namespace engine {

namespace {

// Right and down of the world, as they lie on the glass.
Vec seen(Vec in_world, double zoom, double turn) {
  return (turn == 0 ? in_world : in_world.turned(turn)) * zoom;
}

}  // namespace

Place Camera::place(Vec glass, double follows) const {
  const double scale = mix(1, zoom, follows);
  Place place;
  place.lay = POINT;
  place.at = glass * 0.5 - seen(centre * follows, scale, turn);
  place.scale = scale;
  place.turn = turn;
  place.world = true;
  return place;
}

Vec Camera::on_glass(Vec in_world, Vec glass) const {
  return glass * 0.5 + seen(in_world - centre, zoom, turn);
}

Vec Camera::in_world(Vec on_glass, Vec glass) const {
  return centre + seen(on_glass - glass * 0.5, 1 / zoom, -turn);
}

}  // namespace engine
