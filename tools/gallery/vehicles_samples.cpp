/*
 * Shows mobiles on a test drive, in still pictures, with riders, as wrecks and with speech above
 * them. The drive is simulated to its end on opening and only the finished sketches are kept,
 * whereas the riders go on in a task, tick by tick, while they are shown. What the pictures need
 * is held by the function that returns them, so it lives as long as that function.
 */
#include "skirmish.h"
#include "vehicles/mobile_look.h"
#include "vehicles/overhead_display.h"
#include "vehicles/weapon_mouth.h"

namespace {

// A mobile on its way over a carved island and back, with its body and its tilt each fifth of a second.
Sketch drive(double from, int side) {
  // Declared before the skirmish that is built with it, and so destroyed after it.
  Schedule schedule;
  std::vector<CraterEntry> craters = {
      {500, 420, 40},
      {760, 440, 80},
      {1100, 420, 60},
      {1240, 330, 110},
      {1600, 340, 60},
      {1800, 480, 55},
      {2050, 540, 40},
      {2200, 380, 110}};
  // Each gap is made of 52 circles of radius 20, set 10 apart from y 380 to 890. They overlap and
  // together cut a slot at most 40 wide.
  for (const double gap : {1400, 2400})  // through the island, but too narrow to fall through
    for (int y = 380; y < 900; y += 10) craters.emplace_back(gap, y, 20);
  Own<Skirmish> skirmish(
      schedule,
      std::vector<Vec>{{20, 520}, {400, 420}, {900, 540}, {1300, 400}, {1700, 380}, {1706, 540}, {2820, 440}},
      craters);
  VehicleBase& mobile = skirmish->add(Seat{0}, "sky_diver", from);
  Sketch::Line path = {{}, 0xfde047};
  Sketch sketch;
  for (int tick = 0; tick < ticks(30); ++tick) {
    // Fuel is reset before each move, so the drive can last all 30 seconds instead of ending with
    // one turn's fuel.
    mobile.reset_turn_fuel();
    mobile.move_vehicle(skirmish->terrain.island(), side, Skirmish::GRAVITY);
    skirmish->step();
    path.points.push_back(mobile.place());
    // The path gets a point at each tick, the circle and the tilt line only at ticks 0, 12, 24 and
    // so on.
    if (tick % 12) continue;
    // The circle has a radius of 26 and is lifted by 26, so its lowest point touches the mobile's
    // place.
    sketch.marks.push_back({mobile.place() + Vec(0, -26), 26, {WHITE, 0.4}});
    const Vec half = at_angle(mobile.chassis().tilt(), 18);
    sketch.lines.push_back({{mobile.place() - half, mobile.place() + half}, 0xf87171, 2});
  }
  sketch.rock = skirmish->terrain.island().active_polygons();
  sketch.lines.push_back(std::move(path));
  sketch.view = {100, 300, 2500, 600};
  sketch.title = side > 0 ? "To the right" : "To the left";
  return sketch;
}

const Sample DRIVING("driving", [](App) {
  const std::vector<Sketch> all = {drive(200, 1), drive(1650, -1)};
  return [all] {
    return part(Box{{0x10243f, 0x3b6c8f}}, {.lay = COLUMN}, each(all, [](const Sketch& it) {
                  return part(it, {.least = {1280, 330}});
                }));
  };
});

// A mobile's picture, with a cross where its weapon ends.
struct Portrait {
  MobileId mobile;
  double scale;

  void paint(Painter p) const {
    // The mouth is measured on the picture of 460 by 340, so both take the same scale. The arms of
    // the cross don't, and it stays 14 wide at any scale.
    const Vec size = Vec(460, 340) * scale, mouth = weapon_mouth(mobile) * scale;
    const std::string path = std::string("src/assets/vehicles/chassis/") + mobile->id + ".png";
    p.draw(Picture{.path = path, .fit = Picture::STRETCH}, {0, 0, size.x, size.y});
    for (const Vec arm : {Vec(7, 0), Vec(0, 7)})
      p.line({mouth - arm, mouth + arm}, {.colour = 0xef4444, .width = 1.5});
  }
  Vec least(Painter) const { return Vec(460, 340) * scale; }
};

// Large, and as battles show them.
const Sample MOBILES("mobiles", [](App) {
  return [] {
    return part(
        Box{{0x8fd0f4, 0xe0f2fe}}, {.lay = GRID, .columns = 5}, each(MobileId::all(), [](MobileId mobile) {
          return part(
              {.least = {256, 360}, .lay = COLUMN},
              part(Portrait{mobile, 0.55}, {.across = CENTRE}),
              part(Portrait{mobile, mobile->scale * 2.55}, {.across = CENTRE}));
        }));
  };
});

// Eight pilots who drive there and back, as battles show them.
class Riders : public Widget {
 public:
  explicit Riders(App app)
      : _avatars(app.resources), _skirmish(app.stage, std::vector<Vec>{{0, 300}, {3000, 300}}) {
    // The array must be full before drive() is called, since the task goes through all of it
    // without asking for null. Seat 0 starts at 300 and each further seat 300 to the right of the
    // last.
    for (int seat = 0; seat < SEATS; ++seat) {
      _mobiles[size_t(seat)] = &_skirmish->add(Seat(seat), MobileId::all()[size_t(seat)], 300 + 300 * seat);
      _looks[size_t(seat)].make(
          *_mobiles[size_t(seat)], Cosmetics::get_bot_loadout_for_slot(seat + 1, 40), _avatars, app.random);
    }
    _drive = drive();
  }

 private:
  Task drive() {
    for (int tick = 1;; ++tick) {
      co_await seconds(TICK);
      for (VehicleBase* mobile : _mobiles) {
        mobile->reset_turn_fuel();
        // Ticks 1 to 119 go right, 120 to 239 left, then right again.
        mobile->move_vehicle(_skirmish->terrain.island(), tick / 120 % 2 ? -1 : 1, Skirmish::GRAVITY);
      }
      _skirmish->step();
    }
  }
  Part picture() override {
    return part(
        Box{{0x8fd0f4, 0xe0f2fe}}, {.lay = GRID, .columns = 4}, each(_looks, [](const auto& look) {
          return part(
              {.least = {320, 350}},
              part({.at = {0, -50}, .across = CENTRE, .down = END, .lay = POINT, .scale = 1.6}, look));
        }));
  }

  // The order of these members matters: the last is destroyed first, so the task ends before the
  // looks, the skirmish and the avatars go. _mobiles only points at mobiles that belong to
  // _skirmish.
  PilotAvatarComposer _avatars;
  Own<Skirmish> _skirmish;
  std::array<VehicleBase*, SEATS> _mobiles = {};
  std::array<Maybe<MobileLook>, SEATS> _looks;
  Task _drive;
};

const Sample RIDERS("riders", [](App app) {
  const auto riders = std::make_shared<Own<Riders>>(app);
  return [riders] { return Part(*riders); };
});

// Those that have fallen, as battles show them.
struct Fallen {
  PilotAvatarComposer avatars;
  // Held by pointer, so that a mobile keeps its address while the vector grows; its look is made
  // from a reference to it.
  std::vector<std::unique_ptr<VehicleBase>> mobiles;
  std::array<Maybe<MobileLook>, MobileId::COUNT> looks;

  explicit Fallen(App app) : avatars(app.resources) {
    for (const MobileId mobile : MobileId::all()) {
      const VehicleBase::Setup setup = {
          .team = mobile.index() % 3 == 2 ? Team::B : Team::A, .mobile = mobile};
      VehicleBase& it = *mobiles.emplace_back(std::make_unique<VehicleBase>(setup));
      looks[size_t(mobile.index())].make(it, AvatarLoadout(), avatars, app.random);
      it.enter_defeated_wreck_state();
    }
  }
};

const Sample WRECKS(
    "wrecks",
    [](App app) {
      const auto fallen = std::make_shared<Fallen>(app);
      return [fallen] {
        return part(
            Box{{0x8fd0f4, 0xe0f2fe}}, {.lay = GRID, .columns = 5}, each(fallen->looks, [](const auto& look) {
              return part(
                  {.least = {256, 360}},
                  part({.at = {0, -70}, .across = CENTRE, .down = END, .lay = POINT, .scale = 1.25}, look));
            }));
      };
    },
    0.25);

const Sample SPEECH("speech", [](App) {
  struct Speaker {
    const char* text;
    float writing;
    bool has_turn;
  };
  const auto all = std::make_shared<std::vector<std::unique_ptr<Own<OverheadDisplay>>>>();
  // The loop takes the type of the list from the first entry, which is why that one names Speaker
  // and the others can do with braces.
  for (const Speaker it :
       {Speaker{"Boa!", 1, false},
        {"Esse vento está de brincadeira comigo, vou ter que mirar de novo!", 1, true},
        {"Uma frase que não acaba nunca, porque quem fala tanto assim devia mesmo era atirar, e não contar a "
         "vida inteira no meio da batalha",
         1.5,
         true}}) {
    // Takes a copy of the speaker, because the display may ask for its status long after the loop
    // has ended. The text is a literal and outlives both.
    all->push_back(std::make_unique<Own<OverheadDisplay>>([it] {
      return MobileStatus{
          .name = "Ana",
          .health = 700,
          .most_health = 1000,
          .team = 0x38bdf8,
          .has_turn = it.has_turn,
          .writing = it.writing};
    }));
    (*all->back())->say(it.text, 60);
  }
  return [all] {
    return part(Box{{0x8fd0f4, 0xe0f2fe}}, {.lay = GRID, .columns = 3}, each(*all, [](const auto& it) {
                  return part(
                      {.least = {426, 700}},
                      part({.at = {0, 120}, .across = CENTRE, .down = CENTRE, .lay = POINT}, *it));
                }));
  };
});

}  // namespace
