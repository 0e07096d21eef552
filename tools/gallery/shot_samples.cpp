/*
 * Shows every weapon's shot in flight, at the moment of impact and along its whole way, and then
 * the warhead pictures alone. InFlight, Impacts and Ways each own a small private battlefield and
 * move their Projectiles on the stage's step. ShotLights, ShotMarks, Explosions and SkyStrikes are
 * attached to those shots and draw them. The samples keep the widgets in shared lists made on
 * opening, so each picture continues the same shots.
 */
#include "gallery.h"
#include "projectiles/explosions.h"
#include "projectiles/shot_lights.h"
#include "projectiles/shot_marks.h"

// What flies from the ten mobiles' weapons, and what it leaves where it hits.
namespace {

constexpr Fill SKY = {0x5cb4ea, 0xd6eefc}, NIGHT = {0x0d1030, 0x3b2a6c}, ROCK = {0x7c4a32, 0x5a3424};
constexpr WeaponType WEAPONS[] = {WeaponType::SHOT1, WeaponType::SHOT2, WeaponType::SS};

struct Weapon {
  MobileId mobile;
  WeaponType type;
  const WeaponDefinition& definition() const { return mobile->weapon(type); }
};
// Goes mobile by mobile, three weapons each, so a grid of six columns shows two mobiles in every
// row.
std::vector<Weapon> all_weapons() {
  std::vector<Weapon> all;
  for (const MobileId mobile : MobileId::all())
    for (const WeaponType type : WEAPONS) all.push_back({mobile, type});
  return all;
}

// Shots of one weapon, one after another. The view flies with them.
class InFlight : public Widget {
 public:
  InFlight(App app, const Weapon& weapon) : _weapon(weapon), _lights(_shots, app.stage) {
    _weather.set_phase(int(WeatherPhase::DARK_FOG));
    // The shooter stands at y -2000, far above the view and out of the way of its own shots.
    _mobiles.add({.mobile = weapon.mobile, .place = {200, -2000}});
    listen(app.stage.step, [this] { step(); });
  }

 private:
  void step() {
    // Fires on the very first tick and then every 75. What still flies is cleared first, so two
    // rounds never mix.
    if (_tick++ % 75 == 0) {
      _shots.clear_flying();
      // The surface lies at 430 and y grows downwards, so a muzzle at 560 starts a burrowing shot
      // inside the rock.
      const bool burrows = _weapon.definition().is_subterranean;
      _shots.spawn_single_projectile(
          {.mobile = _weapon.mobile,
           .weapon = _weapon.type,
           .muzzle = {600, burrows ? 560 : 200},
           .angle = burrows ? 10.0 : -25.0,
           .force = 520});
    }
    _shots.step();
    // Follows after the shots have moved, so the lights use this tick's positions.
    _lights->follow(1);
  }
  Part picture() override {
    Vec at = 0;
    // Takes the first shot whose place is not (0, 0), which stands for none found yet. picture()
    // then shifts the world by the opposite of it, which holds that shot at (150, 72) in its tile
    // while everything else moves past.
    for (const auto& shot : _shots.all())
      if (at == Vec(0)) at = _lights->place(*shot);
    return part(
        Box{_weapon.definition().is_subterranean ? ROCK
            : int(_weapon.mobile.index()) % 2    ? NIGHT
                                                 : SKY},
        {.clips = true},
        part(
            {.at = {150, 72}, .across = BEGIN, .down = BEGIN, .lay = POINT},
            part({.at = at * -1, .lay = POINT, .world = true}, _lights)));
  }

  const Weapon _weapon;
  // The order of these members matters: the shots are built from the four above them, and the
  // lights from the shots.
  DestructibleTerrain _terrain{{.terrain_points = {{20, 430}, {2820, 430}}}};
  SatelliteSystem _weather;
  OrbitalCannon _cannon;
  Mobiles _mobiles;
  Projectiles _shots{{_terrain, _weather, _cannon, _mobiles}};
  Own<ShotLights> _lights;
  int _tick = 0;
};

const Sample FLYING(
    "flying_shots",
    [](App app) {
      // The shared list lets the returned function be copied without copying widgets, and the
      // pointers keep each widget in place while the list grows.
      const auto all = std::make_shared<std::vector<std::unique_ptr<Own<InFlight>>>>();
      for (const Weapon& it : all_weapons()) all->push_back(std::make_unique<Own<InFlight>>(app, it));
      return [all] {
        return part({.lay = GRID, .columns = 6}, each(*all, [](const auto& it) {
                      return part({.least = {213, 144}}, *it);
                    }));
      };
    },
    0.75);

struct Surroundings {  // that SkyStrikes needs. One will do for all weapons
  // Comes first, because the sounds are built from it.
  Own<GlobalGame> game;
  Own<SoundManager> sounds;
  Own<BattleCamera> camera;

  explicit Surroundings(App app)
      : game(GlobalGame::Surroundings{app.stage, app.player_files, app.device, app.random}),
        sounds(app, *game),
        camera(app.stage, app.random, [] { return CameraTarget(); }) {}
};

// A shot hits the ground, again and again. The picture is to show it `age` ticks after the blast.
class Impacts : public Widget {
 public:
  // Keeps references into the surroundings, so these must live at least as long as the widget.
  Impacts(App app, Surroundings& around, const Weapon& weapon, int age)
      : _weapon(weapon),
        _age(age),
        _explosions(_shots, 0xb4744a),
        _marks(_shots),
        _strikes(
            _cannon, [this] { return _cannon.sight(_weather); }, *around.camera, *around.sounds, app.random) {
    _weather.set_phase(int(WeatherPhase::DARK_FOG));
    _mobiles.add({.mobile = weapon.mobile, .place = {200, -2000}});
    // The target has a billion health, so the repeated hits do not wear it out.
    if (weapon.definition().is_subterranean)  // it explodes here only if it meets a mobile
      _mobiles.add({.seat = Seat{4}, .team = Team::B, .place = {600, _ground + 20}})
          .set_health_authoritative(1e9, 1e9);
    // Not every blast brings a pillar: pillar_of() decides from the shot and its blast, and an
    // empty answer adds nothing.
    listen(_shots.blasted, [this](const ProjectileBase& shot, const Blast& blast) {
      if (const auto light = pillar_of(shot.setup(), blast))
        _strikes->spawn_celestial_sky_pillar(shot.position(), *light);
    });
    listen(app.stage.step, [this] { step(); });
  }

 private:
  void step() {
    // Fires so that the blast is _age ticks old at tick 60, and again every 90: an age of 13 fires
    // at tick 47, then 137. The age must stay between 0 and 60, as a negative remainder to wait
    // for would never come.
    if (_tick++ % 90 != 60 - _age) return;
    _shots.spawn_single_projectile(
        {.mobile = _weapon.mobile,
         .weapon = _weapon.type,
         .muzzle = {600, _ground - 30},
         .angle = 90,
         .force = 300});
    // Runs the whole flight within one tick of the stage, so the age counts from the blast and not
    // from the muzzle. The limit ends the loop for a shot that is still flying after ticks(5).
    for (int tick = 0; tick < ticks(5) && _shots.in_flight() > 0; ++tick) _shots.step();
  }
  // Places the world so that the point of impact, (600, _ground), lands at (106, 92) in the tile:
  // 600 * 0.62 = 372, and 106 - 372 + 372 = 106. This holds only while the pivot is 0, so that
  // scaling leaves the origin where it is.
  Part picture() override {
    return part(
        Box{_weapon.mobile.index() % 2 ? NIGHT : SKY},
        {.clips = true},
        part(
            {.at = {106 - 600 * SCALE, 92 - _ground * SCALE},
             .across = BEGIN,
             .down = BEGIN,
             .lay = POINT,
             .scale = SCALE,
             .pivot = 0,
             .world = true},
            _explosions,
            _marks,
            _strikes));
  }

  static constexpr double SCALE = 0.62;
  const Weapon _weapon;
  const int _age;
  DestructibleTerrain _terrain{{.terrain_points = {{20, 430}, {2820, 430}}}};
  // Measured from the terrain, so it must stay below it. The constructor and step() place the
  // target and the muzzle by it.
  const double _ground = _terrain.columns().get_surface_y_at(600);
  SatelliteSystem _weather;
  OrbitalCannon _cannon;
  Mobiles _mobiles;
  Projectiles _shots{{_terrain, _weather, _cannon, _mobiles}};
  Own<Explosions> _explosions;
  Own<ShotMarks> _marks;
  Own<SkyStrikes> _strikes;
  int _tick = 0;
};

// A shot's whole way, seen from one place: into the ground and out again for one that burrows, or with an
// item.
class Ways : public Widget {
 public:
  // The defaults describe a burrowing shot aimed 30 degrees down, so a scene may name just its
  // mobile. The others give their values in this order, with {} for no item.
  struct Scene {
    MobileId mobile;
    WeaponType type = WeaponType::SHOT2;
    std::optional<BattleItemId> item = {};
    double angle = 30, force = 560;
    double above = 30;  // the muzzle, above the ground
  };
  // Fires once, here, and never again, so what the picture shows depends on how long the sample
  // has run.
  Ways(App app, const Scene& scene)
      : _lights(_shots, app.stage), _marks(_shots), _explosions(_shots, 0xb4744a) {
    _weather.set_phase(int(WeatherPhase::DARK_FOG));
    _mobiles.add({.mobile = scene.mobile, .place = {100, -2000}});
    _shots.spawn_single_projectile(
        {.mobile = scene.mobile,
         .weapon = scene.type,
         .item = scene.item,
         .muzzle = {1040, _ground - scene.above},
         .angle = scene.angle,
         .force = scene.force});
    listen(app.stage.step, [this] {
      _shots.step();
      _lights->follow(1);
    });
  }

 private:
  // Draws the rock from 90 below the top. picture() shifts the world by 90 - _ground to put the
  // real surface at that same height, so the two numbers must change together.
  struct Ground {
    void paint(Painter p) const {
      p.draw(Box{SKY});
      p.draw(Box{ROCK}, {0, 90, p.size().x, p.size().y - 90});
    }
  };

  Part picture() override {
    return part(
        Ground{},
        {.clips = true},
        part(
            {.at = {-900, 90 - _ground}, .across = BEGIN, .down = BEGIN, .lay = POINT, .world = true},
            part({.lay = POINT, .order = 30}, _lights),
            part({.lay = POINT, .order = 45}, _explosions, _marks)));
  }

  DestructibleTerrain _terrain{{.terrain_points = {{20, 430}, {2820, 430}}}};
  // Taken at x 1040, where the muzzle stands, so a scene's height above the ground is exact there.
  const double _ground = _terrain.columns().get_surface_y_at(1040);
  SatelliteSystem _weather;
  OrbitalCannon _cannon;
  Mobiles _mobiles;
  Projectiles _shots{{_terrain, _weather, _cannon, _mobiles}};
  Own<ShotLights> _lights;
  Own<ShotMarks> _marks;
  Own<Explosions> _explosions;
};

const Sample WAYS(
    "shot_ways",
    [](App app) {
      const auto all = std::make_shared<std::vector<std::unique_ptr<Own<Ways>>>>();
      // Positive angles aim down and negative ones up. The middle row goes in steeply with little
      // force, and the last row starts 60 above the ground and is aimed upwards.
      for (const Ways::Scene& it : std::initializer_list<Ways::Scene>{
               {"toy_engineer"},
               {"plant_biologist"},
               {"shadow_hunter", WeaponType::SS},
               {"toy_engineer", WeaponType::SS, {}, 60, 130, 30},
               {"plant_biologist", WeaponType::SS, {}, 60, 130, 30},
               {"shadow_hunter", WeaponType::SHOT2, {}, 60, 130, 30},
               {"toy_engineer", WeaponType::SHOT2, {}, -40, 300, 60},
               {"sky_diver", WeaponType::SHOT1, "dual_plus", -30, 200, 60},
               {"sky_diver", WeaponType::SHOT1, "teleport", -30, 200, 60}})
        all->push_back(std::make_unique<Own<Ways>>(app, it));
      return [all] {
        return part({.lay = GRID, .columns = 3}, each(*all, [](const auto& it) {
                      return part({.least = {426, 240}}, *it);
                    }));
      };
    },
    1.1);

Sample marks_after(int age, const char* name) {
  return Sample(
      name,
      [age](App app) {
        // One set serves all the widgets of a sample. The returned function captures it too,
        // because the widgets refer to it and would otherwise outlive it.
        const auto around = std::make_shared<Surroundings>(app);
        const auto all = std::make_shared<std::vector<std::unique_ptr<Own<Impacts>>>>();
        for (const Weapon& it : all_weapons())
          all->push_back(std::make_unique<Own<Impacts>>(app, *around, it, age));
        return [around, all] {
          return part({.lay = GRID, .columns = 6}, each(*all, [](const auto& it) {
                        return part({.least = {213, 144}}, *it);
                      }));
        };
      },
      1);
}
// The same impacts at 5, 13 and 24 ticks after the blast.
const Sample MARKS[] = {
    marks_after(5, "shot_marks_begin"), marks_after(13, "shot_marks"), marks_after(24, "shot_marks_end")};

struct Warhead {
  std::string name;
  double side;
  Colour tint = WHITE;
};

const Sample WARHEADS("warheads", [](App) {
  std::vector<Warhead> all;
  // One side for each weapon type, indexed by the type's number less one, so SHOT1 must be 1 and
  // SS 3.
  constexpr double SIDES[] = {51.2, 57.6, 86.4};
  for (const Weapon& it : all_weapons())
    all.push_back({look_of(it.definition().effect).warhead, SIDES[int(it.type) - 1]});
  // Four more pictures, added by name with a tint, while those of the weapons stay white.
  for (const char* name : {"meteor_skull", "blade_chakram", "bio_crystal_seed", "origami_star_wing"})
    all.push_back({name, 51.2, 0x7cd8ff});
  return [all] {
    return part(Box{SKY}, {.lay = GRID, .columns = 9}, each(all, [](const Warhead& it) {
                  // Draws the warhead at full and at half size. The widest pair takes 86.4 + 43.2
                  // = 129.6 and so fits the tile's 142.
                  const auto shown = [&](double scale) {
                    return part(
                        Picture{.path = warhead_picture(it.name.c_str())},
                        {.least = it.side * scale, .across = CENTRE, .down = CENTRE, .own_tint = it.tint});
                  };
                  return part({.least = {142, 178}, .lay = ROW}, shown(1), shown(0.5));
                }));
  };
});

}  // namespace
