/*
 * Runs a small piece of the battle world with four standing mobiles and no match. Presses are
 * collected while the picture is shown and dealt with in the next step: taps blow holes first,
 * then the mobiles settle on what ground is left, then the terrain ends its step. Terrain, weather
 * and camera are shared by the steps, the strikes and the drawing.
 */
#include "battlefield.h"

namespace {

constexpr double MOBILE = 0.4;  // of its picture's size
constexpr Vec FRAME = {460, 340}, FEET = {230, 314};
constexpr double PLACES[] = {560, 1130, 1690, 2240};

MapData map_of(const Files& resources, int number) {
  MapLoader loader(resources);
  return *loader.load_map(format_text("mapa_{:02}", number));
}

std::shared_ptr<Battlefield::Sound> shared_sound(App app) {
  // A weak_ptr lets the sound die with its last battlefield. While one lives, later calls get the
  // same sound and their own app isn't used.
  static std::weak_ptr<Battlefield::Sound> last;
  auto sound = last.lock();
  if (!sound) last = sound = std::make_shared<Battlefield::Sound>(app);
  return sound;
}

struct MobilePicture {
  SharedImage image;
  void paint(Painter p) const {
    // Puts FEET at the origin: the box starts at (-92, -125.6) and measures 184 by 136. Turning
    // and mirroring therefore happen about the feet.
    const Rect box = {-FEET.x * MOBILE, -FEET.y * MOBILE, FRAME.x * MOBILE, FRAME.y * MOBILE};
    p.disc({0, 1}, {34, 7}, {BLACK, 0.4});
    p.draw(Picture{.fit = Picture::STRETCH, .image = image}, box);
  }
};

}  // namespace

// Members are made in the order of the header, so camera and sound exist before strikes, and _map
// before _view. The camera's function reads _mobiles[0], which exists only once the loop below has
// run.
Battlefield::Battlefield(App app, int map)
    : terrain(map_of(app.resources, map)),
      sound(shared_sound(app)),
      camera(app.stage, app.random, [this] { return [this] { return std::optional(_mobiles[0].at); }; }),
      strikes(
          cannon, [this] { return cannon.sight(weather); }, *camera, *sound->manager, app.random),
      _map(map_of(app.resources, map)),
      _climate(app.stage, weather),
      _view(terrain, design_island(_map).look) {
  PilotAvatarComposer avatars(app.resources);
  for (int i = 0; i < 4; ++i) {
    const int row = (map * 3 + i * 7) % MobileId::COUNT;
    const auto worn = Cosmetics::get_bot_loadout_for_slot(1 + (map + i) % 8, 12);
    _mobiles.push_back(
        {avatars.get_composed_vehicle_texture(MobileId::all()[size_t(row)], worn),
         ground(PLACES[i]),
         0,
         i > 1});
  }
  camera->focus_on_character([this] { return std::optional(_mobiles[1].at); });
  listen(app.stage.step, [this] { step(); });
}

void Battlefield::step() {
  blow_where_tapped();
  const ColumnTable& columns = terrain.columns();
  for (Standing& it : _mobiles) {
    const double near = it.at.y - 20, left = columns.get_surface_y_at(it.at.x - 20, near),
                 right = columns.get_surface_y_at(it.at.x + 20, near);
    // y grows downwards, so min() limits a fall to 6 a step but lifts a mobile at once. From 500
    // to ground at 550 takes nine steps.
    it.at.y = std::min(float(columns.get_surface_y_at(it.at.x, near)), it.at.y + 6);
    // 40 is the distance between the two probes. Ground that is 10 lower on the right gives a tilt
    // of about 0.245.
    it.tilt = std::clamp(std::atan2(right - left, 40), -0.55, 0.55);
  }
  terrain.end_step();
}

// What was pressed and hardly moved was a tap.
void Battlefield::blow_where_tapped() {
  for (const Hold& it : _touches) {
    if (it.on() || !it.released() || it.moved().length() > 8) continue;
    terrain.destroy_area(camera->view().in_world(it.at(), size()), 55);
    camera->add_shake(12);
  }
  // Ended touches are dropped whether or not they were taps, so one tap blows one hole.
  std::erase_if(_touches, [](const Hold& it) { return !it.on(); });
}

Part Battlefield::picture() {
  const Vec glass = size();
  return part(
      {.clips = true},
      backdrop(_map, camera->view(), glass),
      _climate->sky(glass),
      part({}, on_any_press([this](Hold hold) { _touches.push_back(hold); }), camera),
      part(
          camera->world(),
          _view,
          each(
              _mobiles,
              [](const Standing& it) {
                return part(
                    MobilePicture{it.picture},
                    {.at = it.at, .lay = POINT, .turn = it.tilt, .scale = {it.to_left ? -1 : 1, 1}});
              }),
          strikes),
      _climate->air(glass, weather.get_effective_wind({40, 6})));
}
