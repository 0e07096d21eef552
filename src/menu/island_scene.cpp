/*
 * Runs a small battle without a match: terrain, mobiles and shots from the game itself, moved by
 * whoever owns the scene. The owner gives orders such as drive() or fire() and then calls step(),
 * which advances everything by one tick. Drawing falls between ticks, so place() blends the
 * position kept before the tick with the present one. The camera comes from a function of the
 * owner's, asked at each tick and each drawing.
 */
#include "menu/island_scene.h"

#include "ballistics/muzzle.h"
#include "world/backdrop.h"

constexpr double GRAVITY = 400;
constexpr Vec BREEZE = {40, 0};  // which carries leaves along, and no shot

std::vector<std::string> IslandScene::pictures(const MapData& map, const std::vector<Actor>& actors) {
  std::vector<std::string> all = pictures_of(map);
  for (const Actor& it : actors)
    for (const std::string& picture : ShotLights::pictures(it.mobile)) all.push_back(picture);
  return all;
}

std::vector<std::string> IslandScene::pictures_of_hit(MobileId shooter, WeaponType weapon, MobileId victim) {
  std::vector<std::string> all = MobileLook::pictures(victim);
  // The damage type serves as the index, so the list of explosions has to keep the order of that
  // enum.
  all.push_back(Explosions::pictures()[size_t(shooter->weapon(weapon).damage_type)]);
  return all;
}

std::vector<PilotAvatarComposer::Seat> IslandScene::pilots(const std::vector<Actor>& actors) {
  std::vector<PilotAvatarComposer::Seat> all;
  for (const Actor& it : actors) all.push_back({it.mobile, it.worn, PilotAvatarComposer::BATTLE});
  return all;
}

// Actors beyond MOST_ACTORS are dropped. The shots are built from the terrain, weather, cannon and
// mobiles, so those have to stay declared before them.
IslandScene::IslandScene(
    const Services& services,
    const MapData& map,
    const std::vector<Actor>& actors,
    std::function<Camera()> view)
    : _services(services),
      _map(map),
      _count(std::min(int(actors.size()), MOST_ACTORS)),
      _terrain(map),
      _shots({_terrain, _weather, _cannon, _mobiles}),
      _ground(_terrain, design_island(map).look),
      _scenery(services.stage, services.random, map, services.game.profile().battery_saver_mode),
      _lights(_shots, services.stage),
      _explosions(_shots, design_island(map).look.terrain_color),
      _view(std::move(view)) {
  _weather.set_phase(int(WeatherPhase::DARK_FOG));  // in which no weather touches a shot
  for (int i = 0; i < _count; ++i) {
    const Actor& it = actors[size_t(i)];
    const Seat seat = SEATS_OF_ACTORS[i];
    VehicleBase& mobile = _mobiles.add({.seat = seat, .team = team_of(seat), .mobile = it.mobile});
    // Needs the mobile to be in _mobiles already, as actor() looks it up by its seat.
    put(i, it.x);
    mobile.set_facing(it.faces_right);
    mobile.set_health_authoritative(it.mobile->health, -1, 0);  // a shield's dome would hide him
    _looks[i].look.make(mobile, it.worn, services.avatars, services.random);
  }
  listen(_shots.blasted, [this](const ProjectileBase&, const Blast&) { _services.sound.play_explosion(); });
}

// The old places are kept before anything moves. Mobiles move before the shots, and whoever a shot
// has killed becomes a wreck in the same tick.
void IslandScene::step() {
  for (int i = 0; i < _count; ++i) _looks[i].before = actor(i).place();
  for (VehicleBase& it : _mobiles) it.step(_terrain.island(), GRAVITY);
  _shots.step();
  for (VehicleBase& it : _mobiles)
    if (!it.is_alive()) it.enter_defeated_wreck_state();
  _terrain.end_step();
  _lights->follow(_view().zoom);
}

// From 100 to 104, a quarter of the way between two ticks, he's seen at 101.
Vec IslandScene::place(int number) const {
  const Vec before = _looks[number].before;
  return before + (actor(number).place() - before) * _services.stage.between_steps();
}

void IslandScene::cheer(int number) {
  if (MobileLook* look = _looks[number].look.get()) look->cheer();
}

// Sets him on the surface at x. The earlier place is overwritten too, or he'd be seen gliding
// there from the old one.
void IslandScene::put(int number, double x) {
  actor(number).set_down({x, _terrain.columns().get_surface_y_at(x)}, _terrain.island());
  _looks[number].before = actor(number).place();
}

void IslandScene::drive(int number, double direction) {
  actor(number).move_vehicle(_terrain.island(), direction, GRAVITY);
}

// The angle is meant against the world, so the mobile's tilt is taken out before its barrel is
// set, while the shot gets it as it is. Force is absolute; only the launch effect takes it as a
// share of the greatest.
void IslandScene::fire(int number, WeaponType weapon, double angle, double force) {
  VehicleBase& it = actor(number);
  it.choose_weapon(weapon);
  it.set_current_angle(it.aim().to_local(angle, it.chassis().tilt()));
  it.set_charging_power(false);
  it.trigger_energy_out_launch(angle, force / MAX_SHOOT_FORCE);
  _shots.spawn_single_projectile(
      {.shooter = it.seat(),
       .mobile = it.mobile(),
       .weapon = weapon,
       .muzzle = muzzle(it.place(), it.chassis().tilt()),
       .angle = angle,
       .force = force,
       .gravity = GRAVITY});
  // The shot flies from the muzzle of the rules, but its light starts at the mouth that's drawn,
  // so it seems to leave the barrel.
  const Vec mouth = it.place() + _looks[number].look.get()->muzzle().turned(it.chassis().tilt());
  for (const auto& shot : _shots.all())
    if (shot->setup().shooter == it.seat()) _lights->start_from(*shot, mouth);
  _services.sound.play_shoot();
}

// Gives the place of its light rather than of the projectile, so a camera that follows it agrees
// with what is seen.
std::optional<Vec> IslandScene::shot() const {
  for (const auto& it : _shots.all())
    if (!it->has_ended()) return _lights->place(*it);
  return {};
}

// The backdrop and sky get the view and place themselves; all the rest lies in the island's own
// coordinates, which view.place() maps to the glass.
Part IslandScene::picture() {
  const Camera view = _view();
  return part(
      {.clips = true},
      backdrop(_map, view, size()),
      _scenery->sky(view),
      part(
          view.place(size()),
          _scenery->behind(_weather),
          _ground,
          each(_count, [this](int number) { return seen(number); }),
          part({.lay = POINT, .order = 30}, _lights),
          part({.lay = POINT, .order = 45}, _explosions),
          part({.lay = POINT, .order = 5}, _scenery->before(BREEZE))));
}

// Only the inner part turns with the slope, about the point where he stands.
Part IslandScene::seen(int number) const {
  return part(
      {.at = place(number), .lay = POINT},
      part({.lay = POINT, .order = 2, .turn = actor(number).chassis().tilt()}, _looks[number].look));
}
