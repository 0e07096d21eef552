/*
 * Plays shots on a small battlefield and records what happens for a Sketch. The constructor
 * prepares the terrain and listens for launches and blasts; add places mobiles and listens for
 * their hits. A call of fire spawns one projectile and steps the world until it has settled, while
 * the listeners and step fill the lists of paths, aim lines, blasts and notes. These lists only
 * grow, so sketch shows all shots fired so far.
 */
#include "skirmish.h"

#include "ballistics/muzzle.h"
#include "ballistics/physics_calculator.h"

Skirmish::Skirmish(Schedule& schedule, std::vector<Vec> ground, const std::vector<CraterEntry>& craters)
    : Living(schedule), terrain({.terrain_points = std::move(ground)}) {
  terrain.apply_craters_snapshot(craters);
  _weather.set_phase(int(WeatherPhase::DARK_FOG));  // changes nothing in the air
  listen(_shots.launched, [this](const ProjectileBase& shot) { watch(shot); });
  listen(_shots.blasted, [this](const ProjectileBase& shot, const Blast&) {
    _blasts.push_back({shot.position(), shot.setup().explosion_radius, 0xfca5a5});
  });
}

VehicleBase& Skirmish::add(Seat seat, MobileId mobile, double x) {
  VehicleBase& it = _mobiles.add({.seat = seat, .team = team_of(seat), .mobile = mobile});
  it.set_down({x, terrain.columns().get_surface_y_at(x)}, terrain.island());
  // The height of a note cycles with the number of notes so far, to keep neighbours apart: 70, 115
  // and 160 above the mobile, then 70 again. The listener keeps a reference to the mobile, so its
  // address must stay the same while others are added.
  listen(it.hit, [this, &it](const Hit& hit) {
    _notes.push_back(
        {it.place() + Vec(0, -70 - 45 * int(_notes.size() % 3)),
         format_text("-{:.0f}", hit.shown),
         0xfca5a5});
  });
  return it;
}

void Skirmish::watch(const ProjectileBase& shot) {
  const ShotSetup& it = shot.setup();
  _seen.push_back({&shot, {{shot.position()}, 0x93c5fd}});
  // Split children get a flown path but no predicted aim line.
  if (it.is_split_child) return;
  // The buffer's size is the most points the prediction may fill; the resize then cuts it to the
  // number returned, so unused zero points are not drawn.
  std::vector<Vec> points(it.is_subterranean ? 120 : 35);
  points.resize((it.is_subterranean
                     ? PhysicsCalculator::get_subterranean_trajectory_points(
                           it.launch, it.traj_style, terrain.columns(), points)
                     : PhysicsCalculator::get_trajectory_points(it.launch, it.traj_style, points))
                    .size());
  _aim_lines.push_back({points, 0xfde047, 1.5, true});
}

void Skirmish::step() {
  for (VehicleBase& mobile : _mobiles) mobile.step(terrain.island(), GRAVITY);
  _shots.step();
  // A shot's position is recorded before the check for its end, so the path includes its last
  // place. The pointer is then cleared and the shot is not read again.
  for (Seen& seen : _seen)
    if (seen.shot) {
      seen.path.points.push_back(seen.shot->position());
      if (seen.shot->has_ended()) seen.shot = nullptr;
    }
  terrain.end_step();
}

// The seat must have been added before, since its mobile is dereferenced without a check.
void Skirmish::fire(Seat seat, WeaponType weapon, double angle, double force) {
  const VehicleBase& shooter = *_mobiles[seat];
  _shots.spawn_single_projectile(
      {.shooter = seat,
       .mobile = shooter.mobile(),
       .weapon = weapon,
       .muzzle = muzzle(shooter.place(), shooter.chassis().tilt()),
       .angle = angle,
       .force = force,
       .gravity = GRAVITY});
  while (_shots.in_flight() > 0) step();
  for (int tick = 0; tick < ticks(2); ++tick) step();  // mobiles without ground fall
}

// Predicted lines follow the flown paths, so their dots are painted on top. A mobile's ring has
// radius 26 and its centre 26 above the mobile's place, so it touches that place from above.
Sketch Skirmish::sketch() const {
  Sketch sketch = {.rock = terrain.island().active_polygons(), .marks = _blasts, .notes = _notes};
  for (const Seen& seen : _seen) sketch.lines.push_back(seen.path);
  for (const Sketch::Line& line : _aim_lines) sketch.lines.push_back(line);
  for (const VehicleBase& mobile : _mobiles)
    sketch.marks.push_back({mobile.place() + Vec(0, -26), 26, mobile.is_alive() ? WHITE : BLACK});
  return sketch;
}
