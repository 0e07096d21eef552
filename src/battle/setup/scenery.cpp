/*
 * Builds the parts that surround the island, from the map's colours, its theme, the weather and
 * the wind. The clouds are the only state that changes here: the constructor creates them, drift
 * moves them frame by frame, and sky draws them where they are. behind and before keep nothing
 * between calls, and work out their parts anew from what they're given. Saving battery means fewer
 * clouds that stand still, no shafts or motes, and fewer particles in the wind.
 */
#include "battle/setup/scenery.h"

#include "engine/controls.h"
#include "kit/backdrops.h"
#include "kit/light.h"
#include "world/battle_camera.h"
#include "world/rules/island_shape.h"
#include "world/rules/themes.h"

namespace {

// Where the clouds start. Only the first two are used when saving battery.
constexpr Vec CLOUDS[] = {{110, 74}, {470, 136}, {830, 62}, {1140, 168}};
constexpr double CLOUD_HEIGHT = 0.58;  // of its width
constexpr double CLOUD_FOLLOWS = 0.08;
constexpr double SHAFTS[] = {260, 960, 1780, 2480};

constexpr Vec MIST = {1510, 243};  // its reach from the middle
constexpr Vec MOTES = {3160, 920}, WINDS = {3360, 1240};

// Limits the opacity alone, so that a map's own colour is neither lost nor too strong.
Colour clamped(Colour colour, float least, float most) {
  colour.a = std::clamp(colour.a, least, most);
  return colour;
}

// Light that falls through the clouds, slanting, without an edge.
struct Shaft {
  Colour colour;
  double width;
  void paint(Painter p) const {
    // Two mirrored halves share the middle line from top to foot. Each has two triangles, and each
    // ink belongs to the corner with the same index: colour in the middle, clear at the outer
    // edges. A width of 130 puts the foot 262 to the right and makes each half 325 wide there.
    const Vec top = {0, -640}, foot = {0.4 * width + 210, 980};
    const double slant = 2.5;  // it widens on its way
    const Vec side = {width, 0};
    std::vector<Vec> corners;
    std::vector<Colour> colours;
    for (const Vec out : {side, side * -1}) {
      const Vec mesh[] = {top, top + out, foot + out * slant, top, foot + out * slant, foot};
      const Colour inks[] = {colour, CLEAR, CLEAR, colour, CLEAR, colour.faded(0.15)};
      corners.insert(corners.end(), std::begin(mesh), std::end(mesh));
      colours.insert(colours.end(), std::begin(inks), std::end(inks));
    }
    p.glowing().mesh(corners, colours, {}, {});
  }
};

// The deep into which mobiles fall. It darkens slowly, through haze: there's no floor.
struct Abyss {
  Colour haze, deep;
  void paint(Painter p) const {
    // Neighbouring bands share their edge and the colour at it, so no seam shows at 1220 or 1440.
    const auto band = [&](double top, double bottom, Fill fill) {
      p.fill({{-1160, top}, {4000, top}, {4000, bottom}, {-1160, bottom}}, fill);
    };
    band(1020, 1220, {haze.faded(0), haze});
    band(1220, 1440, {haze, deep});
    band(1440, 2135, deep);
  }
};

// A column of light from below the abyss into the sky.
struct ForceBeam {
  void paint(Painter p) const {
    // Measured from the part's own corner, which behind() puts at FORCE_X_MIN and -900, so the
    // column ends at 1500 in the world.
    constexpr double WIDTH = SatelliteSystem::FORCE_X_MAX - SatelliteSystem::FORCE_X_MIN, HEIGHT = 2400;
    const auto column = [&](const Painter& on, double width, Colour colour) {
      shine(on, {WIDTH / 2, 0}, {WIDTH / 2, HEIGHT}, width, colour, colour);
    };
    p.fill({{0, 0}, {WIDTH, 0}, {WIDTH, HEIGHT}, {0, HEIGHT}}, {0x00e6ff, 0.14});
    for (const double x : {0.0, WIDTH})
      p.line({{x, 0}, {x, HEIGHT}}, {.colour = {0x9ff6ff, 0.55}, .width = 3});
    column(p, WIDTH, {0x66faff, 0.4});
    column(p.glowing(), 0.4 * WIDTH, {0xbffcff, 0.35});
  }
};

}  // namespace

Scenery::Scenery(Stage& stage, Random& random, const MapData& map, bool saves_battery)
    : Living(stage), _stage(stage), _random(random), _map(map), _saves_battery(saves_battery) {
  // Both the map and its theme must allow clouds. Without them drift isn't started either.
  if (!map.has_sky_clouds || !find_theme(map.theme).has_sky_clouds()) return;
  for (const Vec at : std::span(CLOUDS).first(saves_battery ? 2 : std::size(CLOUDS))) {
    const double width = random.between(120, 180);
    _clouds.push_back({at, width, random.between(7, 14)});
  }
  if (!saves_battery) drift();
}

Task Scenery::drift() {
  // Runs without end, one step per frame, and scales each step by the time passed, so the speed
  // doesn't depend on the frame rate.
  for (;;) {
    const Seconds passed = co_await next_frame();
    for (Cloud& it : _clouds) {
      it.at.x += float(it.speed * passed);
      // A cloud's x is its left edge, so it has left the glass completely before it starts again,
      // just beyond the left edge and at a new height. A glass 2000 wide moves the limit to 2220;
      // one of 1600 keeps 1920.
      if (it.at.x > std::max(1920.f, _stage.glass().x + 220)) it.at = {-it.width, _random.between(40, 200)};
    }
  }
}

Part Scenery::sky(const Camera& camera) const {
  // Against the camera's movement, but only a little, so the clouds seem far away: a camera 100 to
  // the right of its rest shifts them 8 to the left.
  const Vec moved = (BattleCamera::REST - camera.centre) * CLOUD_FOLLOWS;
  return part({.at = moved, .across = BEGIN, .down = BEGIN}, each(_clouds, [&](const Cloud& it) {
                Place place = exactly({it.at.x, it.at.y, it.width, it.width * CLOUD_HEIGHT});
                place.tint = find_theme(_map.theme).clouds;
                return part(Picture{.path = Sky::CLOUD, .fit = Picture::STRETCH}, place);
              }));
}

Part Scenery::behind(const SatelliteSystem& weather) const {
  // A map may leave out any of these three colours; then the default applies.
  const Colour ray = _map.ray_color.value_or(Colour(0xfff5d1, 0.09));
  const Colour mist = _map.mist_color.value_or(Colour(0x38d1ff, 0.24));
  const Colour mote = _map.particle_color.value_or(Colour(0xd1f2ff, 0.5));
  int shaft = 0;
  return part(
      {.lay = POINT},
      part(
          Abyss{{_map.bg_color.mixed(mist, 0.35), 0.4}, {_map.bg_color.mixed(BLACK, 0.3), 0.88}},
          {.lay = POINT}),
      each(
          SHAFTS,
          [&](double x) {
            // The counter makes widths alternate: 130, 175, 130, 175. Visibility below is tested
            // on the map's own ray, since the clamped one has an opacity of at least 0.04 and
            // would show even where the map wants none.
            const double width = 130 + shaft++ % 2 * 45;
            return part(
                Shaft{clamped(ray, 0.04, 0.14), width},
                {.at = {x, 0}, .lay = POINT, .visible = !_saves_battery && ray.a > 0.01});
          }),
      part(Glow{MIST, clamped(mist, 0.14, 0.36)}, {.at = {ARENA_CENTER_X, 875}, .lay = POINT}),
      part(
          Particles{
              .amount = _saves_battery ? 0 : 24,
              .life = 5.4,
              .already = 5,
              .area = MOTES,
              .pull = {0, find_theme(_map.theme).motes_rise ? -9.5 : 6},
              .spread = PI,
              .speed = {4, 16},
              .size = {4, 10},
              .colours = {mote.faded(0), mote, mote, mote.faded(0)},
              .picture = puff()},
          {.at = {ARENA_CENTER_X, 480}}),
      part(
          ForceBeam{},
          {.at = {SatelliteSystem::FORCE_X_MIN, -900},
           .lay = POINT,
           .visible = weather.get_current_phase() == WeatherPhase::FORCE}));
}

Part Scenery::before(Vec wind) const {
  // Even still air carries particles at a base speed of 25. A strength of 5 would give 14 and is
  // raised to 25; a strength of 10 gives 28.
  const double strength = wind.length(), speed = std::max(25.0, 2.8 * strength);
  // Below a strength of 0.5 the wind's angle means little, so the particles get a fixed direction.
  const Colour colour = {0xd9f5ff, 0.42};
  return part(
      Particles{
          .amount = _saves_battery ? 16 : 36,
          .life = 3.4,
          .already = 3,
          .area = WINDS,
          .pull = {1.5 * wind.x, 18 + wind.y},
          .direction = strength > 0.5 ? wind.angle() : 0,
          .spread = 12 * PI / 180,
          .speed = {0.75 * speed, 1.35 * speed},
          .size = {2, 4.2},
          .colours = {colour.faded(0), colour, colour, colour.faded(0)}},
      {.at = {ARENA_CENTER_X, 300}});
}
