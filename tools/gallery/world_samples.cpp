/*
 * Puts islands and whole battlefields into states that a match takes long to reach: worn ground,
 * chosen weather, a salvo, strikes, camera moves, and 48 turns of weather as a table. A sample
 * builds its world only when it is opened, and the function returned then keeps it alive. Random
 * numbers start from fixed seeds, so each opening draws the same ones. The looping samples are
 * coroutines that change the fields between frames, while picture() shows what it finds.
 */
#include "battlefield.h"

// The ten islands after a hundred craters each, and over them the columns that answer for the ground.
namespace {

constexpr double SMALL = 640 / 2880.0;

// Each span adds its top and then its bottom, so a column with a hollow in it gives two pairs.
// paint() counts on that order and on an even number of ends. Only every third column is taken.
struct Columns {
  std::vector<Vec> ends;  // two each

  explicit Columns(const ColumnTable& table) {
    for (int i = 0; i < ColumnTable::LUT_COLUMN_COUNT; i += 3)
      for (const auto& [top, bottom] : table.spans(i))
        for (const float y : {top, bottom}) ends.emplace_back(ColumnTable::sample_x(i), y);
  }
  bool operator==(const Columns&) const = default;
  void paint(Painter p) const {
    for (size_t i = 0; i < ends.size(); i += 2)
      p.line({ends[i], ends[i + 1]}, {.colour = {WHITE, 0.8}, .width = 3});
  }
};

struct Battered {
  DestructibleTerrain terrain;
  Own<TerrainView> view;

  explicit Battered(const MapData& map) : terrain(map), view(terrain, design_island(map).look) {
    // The same seed gives each island the same hundred craters. The braces below also fix the
    // order in which x, y and radius are drawn, which the arguments of an ordinary call would not.
    Random random(4);
    std::vector<CraterEntry> craters;
    while (craters.size() < 100)
      craters.push_back({random.between(0, 2840), random.between(360, 900), random.between(18, 66)});
    terrain.apply_craters_snapshot(craters);
    terrain.end_step();
  }
};

const Sample ISLANDS("islands", [](App app) {
  MapLoader loader(app.resources);
  // Pointers keep each terrain at its address while the vector grows, as the view beside it is
  // built on it.
  const auto all = std::make_shared<std::vector<std::unique_ptr<Battered>>>();
  for (const std::string& id : loader.get_available_map_files())
    all->push_back(std::make_unique<Battered>(*loader.load_map(id)));
  return [all] {
    return part(
        Box{{0x5b8fb8, 0xa8d4e8}}, {.lay = GRID, .columns = 2}, each(*all, [](const auto& it) {
          // At this scale a cell of 640 by 144 holds 2880 by 648 units of the world. Moved by 20
          // and -300, they run from -20 to 2860 across and from 300 to 948 down.
          const Place world = {
              .at = Vec(20, -300) * SMALL, .across = BEGIN, .down = BEGIN, .lay = POINT, .scale = SMALL};
          return part(
              {.least = {640, 144}},
              part(world, it->view, part(Columns{it->terrain.columns()}, {.lay = POINT})));
        }));
  };
});

// Shots hit whatever lies on top.
void shoot_at(Battlefield& field, int times) {
  Random random(3);
  std::vector<CraterEntry> craters;
  // Only shots that find ground count, and a bare x is tried again elsewhere, so some ground
  // between 60 and 2780 must be left. With times at 0, nothing but end_step() runs.
  while (int(craters.size()) < times) {
    const Vec hit = field.ground(random.between(60, 2780));
    if (hit.y < NO_GROUND_Y)
      craters.push_back({hit.x, hit.y + random.between(0, 16), random.between(28, 62)});
    // Done inside the loop, with the whole list so far, so that the next field.ground() sees this
    // hole and can hit its floor.
    field.terrain.append_remote_craters_incremental(craters);
  }
  field.terrain.end_step();
}

// Each world as a player sees it, and whole; at first, in the middle of a match, and after a long one.
struct World {
  Sample near, whole, mid_match, after_all;

  explicit World(int map)
      : near(format_text("world_{:02}", map), opening(map, 0, false)),
        whole(format_text("world_{:02}_whole", map), opening(map, 0, true)),
        mid_match(format_text("world_{:02}_shot_at", map), opening(map, 20, false)),
        after_all(format_text("world_{:02}_worn", map), opening(map, 100, true)) {}

  // Only copies its numbers into a function. The field is made when a sample is opened, so the
  // forty samples below don't build forty battlefields at the start.
  static std::function<Sample::Opened(App)> opening(int map, int shots, bool all_of_it) {
    return [=](App app) {
      const auto field = std::make_shared<Own<Battlefield>>(app, map);
      shoot_at(**field, shots);
      if (all_of_it) (*field)->camera->set_panoramic_overview(true);
      return [field] { return Part(*field); };
    };
  }
};
const World WORLDS[] = {
    World(1), World(2), World(3), World(4), World(5), World(6), World(7), World(8), World(9), World(10)};

// What the weather does to a world.
struct Weather {
  Sample sample;
  Weather(const char* name, WeatherPhase phase, int map)
      : sample(
            name,
            [=](App app) {
              const auto field = std::make_shared<Own<Battlefield>>(app, map);
              (*field)->weather.set_phase(int(phase));
              return [field] { return Part(*field); };
            },
            3.52) {}
};
const Weather CLIMATES[] = {
    {"climate_moon", WeatherPhase::MOON, 3},
    {"climate_solar_wind", WeatherPhase::SOLAR_WIND, 4},
    {"climate_lightning", WeatherPhase::LIGHTNING, 8},
    {"climate_dark_fog", WeatherPhase::DARK_FOG, 2},
    {"climate_mirror", WeatherPhase::MIRROR, 7},
    {"climate_double_death", WeatherPhase::DOUBLE_DEATH, 6},
};

// A salvo just now, on an island that had seen others.
const Sample CRATERS(
    "craters",
    [](App app) {
      const auto field = std::make_shared<Own<Battlefield>>(app, 2);
      DestructibleTerrain& terrain = (*field)->terrain;
      Random random(3);
      std::vector<CraterEntry> old;
      for (int i = 0; i < 30; ++i)
        old.push_back({random.between(100, 2740), random.between(380, 800), random.between(25, 60)});
      terrain.apply_craters_snapshot(old);
      terrain.end_step();
      for (const double x : {1020, 1250, 1330, 1600})
        terrain.destroy_area((*field)->ground(x) + Vec(0, 10), x == 1250 ? 75 : 50);
      // Neighbouring centres are 110 apart, less than twice 70, so the holes join into a ring. Its
      // middle, (925, 615), is about 78 from each centre and stays uncut.
      for (const Vec at : {Vec(870, 560), Vec(980, 560), Vec(870, 670), Vec(980, 670)})
        terrain.destroy_area(at, 70);  // between them a crumb breaks off
      return [field] { return Part(*field); };
    },
    0.35);

// One beam of each level, again and again.
class Strikes : public Widget {
 public:
  explicit Strikes(App app) : _field(app, 7) {
    _field->camera->set_panoramic_overview(true);
    _rain = rain();
  }

 private:
  static double x(int level) { return 20 + level * 400; }

  Task rain() {
    for (;;) {
      // Nothing waits inside this loop, so the beams of all levels start together. Satellite and
      // level are set before each trigger, because one cannon serves them all.
      for (int level = 1; level <= OrbitalCannon::LEVELS; ++level) {
        _field->weather.place_satellite({x(level) + (level % 2 ? -150 : 150), 90});
        _field->cannon.set_authoritative(0, level);
        _field->cannon.trigger_thor_strike(_field->ground(x(level)), _field->terrain, {}, Seat{0});
      }
      _field->camera->calm_shake(6);
      co_await seconds(1.5);
      _field->cannon.trigger_random_lightning(_field->ground(300), {});
      _field->strikes->spawn_celestial_sky_pillar(_field->ground(1420));
      _field->strikes->spawn_celestial_sky_pillar(_field->ground(2000), {.colours = {0xff9900, 0xffee55}});
      co_await seconds(1.5);
      // An empty snapshot stands for no craters, so the next round starts on whole ground. A round
      // takes 1.5 + 1.5 + 0.5 = 3.5 seconds.
      _field->terrain.apply_craters_snapshot({});
      co_await seconds(0.5);
    }
  }

  Part picture() override {
    // These numbers have to match OrbitalCannon::LEVELS, which sets how many beams fall. The
    // camera's view turns world places into places on the glass, so the labels keep to their
    // beams.
    return part({}, _field, each(std::array{1, 2, 3, 4, 5, 6}, [this](int level) {
                  const Vec at = _field->camera->view().on_glass({x(level), 800}, size());
                  return part(
                      Text{.text = format_text("{}", level), .size = 26, .outline = 4},
                      {.at = at, .across = BEGIN, .down = BEGIN});
                }));
  }

  Own<Battlefield> _field;
  // Comes after the field, so that the task is destroyed before what it works on.
  Task _rain;
};
const auto open_strikes = [](App app) {
  const auto strikes = std::make_shared<Own<Strikes>>(app);
  return [strikes] { return Part(*strikes); };
};
const Sample STRIKES("strikes", open_strikes, 0.1), LIGHTNING("strikes_lightning", open_strikes, 1.6);

// What the camera does by itself and under fingers, each again and again.
class CameraTour : public Widget {
 public:
  explicit CameraTour(App app) : _stage(app.stage) {
    // The fields exist before any tour starts and the vector doesn't grow later, so a reference
    // held across a wait stays valid. One index ties things together: tour 4 works on field 4
    // under NAMES[4].
    for (int i = 0; i < 6; ++i) _fields.emplace_back(app, 3);
    _tours[0] = drag(), _tours[1] = pinch(), _tours[2] = look_around();
    _tours[3] = shake(), _tours[4] = hit(), _tours[5] = shoot();
  }

 private:
  static constexpr double HALF = 0.5;
  static constexpr const char* NAMES[] = {
      "um dedo arrasta", "dois dedos aproximam", "visão geral", "tremor", "impacto crítico", "segue o tiro"};
  BattleCamera& camera(int field) { return *_fields[size_t(field)]->camera; }
  Vec cell() const { return size() * Vec(1 / 3.0, HALF); }

  // With fingers of its own, so that a player can touch the glass meanwhile.
  Task drag() {
    co_await seconds(0.1);  // until there's something to touch
    for (;; co_await seconds(1)) {
      // Begins at 0.7 of the first cell and goes 120 left and 18 down in 60 frames. Finger 7 is
      // released before the next round presses it again.
      _stage.press(cell() * 0.7, 7);
      for (int i = 0; i < 60; ++i) {
        _stage.drag({-2, 0.3}, 7);
        co_await next_frame();
      }
      _stage.release(7);
    }
  }
  Task pinch() {
    co_await seconds(0.1);
    for (;; co_await seconds(1)) {
      const Vec middle = cell() * Vec(1.5, 0.5);
      // The fingers start 60 apart and each goes 32 outwards, so they end 124 apart, about twice
      // as far.
      _stage.press(middle - Vec(30, 0), 8);
      _stage.press(middle + Vec(30, 0), 9);
      for (int i = 0; i < 40; ++i) {
        _stage.drag({-0.8, 0}, 8);
        _stage.drag({0.8, 0}, 9);
        co_await next_frame();
      }
      _stage.release(8), _stage.release(9);
    }
  }
  Task look_around() {
    for (;; co_await seconds(1.5)) camera(2).toggle_panoramic_overview();
  }
  Task shake() {
    for (;; co_await seconds(0.8)) camera(3).add_shake(26);
  }
  Task hit() {
    for (;; co_await seconds(2)) {
      Battlefield& field = *_fields[4];
      const Vec impact = field.ground(1690);
      field.terrain.apply_craters_snapshot({});
      co_await next_frame();
      field.terrain.destroy_area(impact, 65);
      field.camera->add_shake(26);
      field.camera->trigger_cinematic_impact(impact, true);
    }
  }
  Task shoot() {
    for (;; co_await seconds(1)) {
      _shot = Vec(1130, 420);
      camera(5).track_projectile([this] { return _shot; });
      // With y pointing down, the shot climbs from 420 to about 47 and passes 500 after some 174
      // frames, about 1040 further right. The reset below then tells picture() that nothing flies.
      for (Vec speed = {6, -9}; _shot->y < 500; speed.y += 0.11f) {
        *_shot += speed;
        co_await next_frame();
      }
      _shot.reset();
    }
  }

  Part picture() override {
    const Vec room = cell();
    return part(
        {}, each(6, [&](int i) {
          // Each field is laid out at twice its cell and then halved. On a glass of 1200 by 800,
          // field 4 starts at (400, 400), is laid out as 800 by 800 and covers 400 by 400.
          // Clipping keeps it out of its neighbours.
          Place place = exactly({i % 3 * room.x, i / 3 * room.y, room.x / HALF, room.y / HALF});
          place.scale = HALF, place.pivot = 0, place.clips = true;
          const Battlefield& field = *_fields[size_t(i)];
          const bool flies = i == 5 && _shot;
          // The marker lies inside the halved part, so its place is worked out for the full layout
          // size, the cell divided by HALF.
          const Vec shot = flies ? field.camera->view().on_glass(*_shot, room * (1 / HALF)) : Vec();
          return part(
              place,
              _fields[size_t(i)],
              part(
                  Box{.fill = 0xffd54a, .corners = 9, .border = 3, .border_colour = 0x1d1033},
                  {.at = shot - Vec(9), .least = 18, .across = BEGIN, .down = BEGIN, .visible = flies}),
              part(
                  Text{.text = NAMES[i], .size = 36, .outline = 5},
                  {.at = {0, 14}, .across = CENTRE, .down = BEGIN}));
        }));
  }

  Stage& _stage;
  std::vector<Own<Battlefield>> _fields;
  std::optional<Vec> _shot;
  std::array<Task, 6> _tours;
};
const Sample CAMERA(
    "camera",
    [](App app) {
      const auto tour = std::make_shared<Own<CameraTour>>(app);
      return [tour] { return Part(*tour); };
    },
    0.55);

// The sky of a long match, turn by turn, with everything switched on.
struct Turn {
  int number;
  // Being a reference, it needs an info that outlives the turns, and it lets a Turn be copied but
  // not assigned.
  const WeatherPhaseInfo& phase;
  bool fresh;
  EnvironmentEffects effects;
  Vec satellite;
};

// Names damage only when the multiplier isn't 1, and the aim only when it is hidden. Gravity 400,
// wind 50 and a multiplier of 2 give "g 400  vento +50  dano ×2".
Part turn_card(const Turn& it) {
  const EnvironmentEffects& effects = it.effects;
  std::string does = format_text("g {:.0f}  vento {:+.0f}", effects.gravity, effects.wind.x);
  if (effects.damage_multiplier != 1) does += format_text("  dano ×{:.0f}", effects.damage_multiplier);
  if (effects.hide_aim_line) does += "  sem mira";
  return part(
      Box{.fill = {Colour(it.phase.color).mixed(0x0b1530, it.fresh ? 0.45 : 0.75), 0x0b1530}, .corners = 8},
      {.least = {152, 84}, .lay = COLUMN, .inside = 5, .pack = CENTRE},
      Text{.text = format_text("{}  {}", it.number, it.phase.icon), .size = 22, .outline = 3},
      Text{.text = it.phase.id, .size = 14, .colour = it.phase.color, .outline = 2},
      Text{.text = does, .size = 12, .outline = 2});
}

struct Orbit {
  std::vector<Vec> places;
  void paint(Painter p) const {
    // Fits a width of 2840 into the strip, so x 1420 lands in its middle, while y shrinks to a
    // fifth whatever the width.
    const double scale = p.size().x / 2840;
    for (size_t i = 0; i < places.size(); ++i) {
      p.disc(places[i] * Vec(scale, 0.2), 7, {0xffcc00, 0.5});
      p.write(
          {.text = format_text("{}", i + 1), .size = 11, .outline = 2},
          places[i] * Vec(scale, 0.2) + Vec(0, 4));
    }
  }
};

const Sample WEATHER("weather", [](App) {
  SatelliteSystem weather;
  weather.apply_live_weather_config(
      {.solar_wind_enabled = true,
       .solar_wind_cycle_mult = 1,
       .mirror_enabled = true,
       .double_death_enabled = true});
  std::vector<Turn> turns;
  std::vector<Vec> orbit;
  for (int i = 1; i <= 48; ++i) {
    // The turn advances before anything is read, so phase, effects and satellite in one entry
    // belong to the same turn. The orbit takes only the first 12 places.
    weather.advance_turn();
    turns.push_back(
        {i,
         info(weather.get_current_phase()),
         weather.did_weather_slot_rotate(),
         weather.apply_environment_effects(400, {50, 0}),
         weather.thor_sky_position()});
    if (i <= 12) orbit.push_back(weather.thor_sky_position());
  }
  return [turns, orbit] {
    return part(
        Box{{0x14213d, 0x0a1530}},
        {.lay = COLUMN, .gap = 8, .inside = 10},
        part(Orbit{orbit}, {.least = {1260, 46}}),
        part({.lay = GRID, .columns = 8, .gap = 6}, each(turns, turn_card)));
  };
});

}  // namespace
