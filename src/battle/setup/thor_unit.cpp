/*
 * Draws the satellite and decides where it hangs and which face it shows. Position and level are
 * read from the weather and the cannon whenever they're needed; what it keeps itself is its glide
 * and its mood. follow_orbit starts a glide, place() computes the current point of it, and sight()
 * adds the hovering. A shot starts strike(), which leads the mood through firing and cooling back
 * to calm, unless a new phase cuts it short.
 */
#include "battle/setup/thor_unit.h"

#include "kit/light.h"

namespace {

constexpr Seconds GLIDES = 0.65, FIRES = 0.55, COOLS = 0.65;
constexpr double HALO = 80 * 1.8;  // its radius
constexpr float NEAR = 8;          // it doesn't move for less

std::string picture_of(const char* face) {
  return format_text("src/assets/ui/satellite/satellite_{}.png", face);
}

// Drawn with a radius of 100, which is why picture() divides its scale by 100.
struct Halo {
  void paint(Painter p) const {
    shine_around(p.glowing(), 0, 100, {0xffd640, 0.2});
    shine_around(p.glowing(), 0, 62, {0x38e0ff, 0.42});
  }
};

}  // namespace

ThorUnit::ThorUnit(
    const SatelliteSystem& weather, const OrbitalCannon& cannon, Writing writing, bool saves_battery)
    : _weather(weather),
      _cannon(cannon),
      _writing(std::move(writing)),
      _is_still(saves_battery),
      _from(weather.thor_sky_position()),
      _to(_from) {
  listen(cannon.thor_strike_fired, [this](Vec) { _strike = strike(); });
  listen(weather.phase_changed, [this](WeatherPhase) {
    // A stopped task never reaches its last line, so the mood must be reset here.
    _strike.stop();
    _mood = CALM;
  });
}

Task ThorUnit::strike() {
  _mood = FIRING;
  co_await seconds(FIRES, REAL);
  _mood = COOLDOWN;
  co_await seconds(COOLS, REAL);
  _mood = CALM;
}

void ThorUnit::follow_orbit() {
  const Vec next = _weather.thor_sky_position();
  if ((next - place()).length() <= NEAR) return;
  // place() reads all three fields, so it must be called before the others change. A satellite
  // still gliding then sets out from where it is, without a jump.
  _from = place(), _to = next, _set_out = now(REAL);
  repositioned();
}

Vec ThorUnit::place() const {
  if (const auto held = _held()) return held->centre;
  return _from + (_to - _from) * sine_out((now(REAL) - _set_out) / GLIDES);
}

SatelliteSight ThorUnit::sight() const {
  // A pinned satellite takes position and scale as given, and doesn't hover.
  if (const auto held = _held()) return *held;
  return {
      place() + Vec(0, _is_still ? 0 : 5 * std::sin(3.2 * now(REAL))),
      OrbitalCannon::get_thor_visual_scale(_cannon.thor_level())};
}

std::string ThorUnit::face() const {
  const WeatherPhase phase = _weather.get_current_phase();
  const int level = _cannon.thor_level();
  const bool is_charged = _cannon.thor_charge_level() >= OrbitalCannon::THOR_MAX_CHARGE;
  // The order decides: a shot hides everything else, and the weather's faces come before those of
  // the level. Level 4 shows lv3_gyro.
  if (_mood == FIRING) return picture_of("firing");
  if (_mood == COOLDOWN) return picture_of("cooldown");
  if (phase == WeatherPhase::THOR && level == 1 && is_charged) return picture_of("pre_fire");
  if (phase == WeatherPhase::DARK_FOG) return picture_of("dark_fog");
  if (phase == WeatherPhase::SOLAR_WIND) return picture_of("solar_lens");
  return picture_of(level >= 5 ? "lv5_hyper" : level >= 3 ? "lv3_gyro" : "lv1_idle");
}

std::vector<std::string> ThorUnit::pictures() {
  // Must list every face that face() can return.
  std::vector<std::string> all;
  for (const char* face :
       {"firing", "cooldown", "pre_fire", "dark_fog", "solar_lens", "lv5_hyper", "lv3_gyro", "lv1_idle"})
    all.push_back(picture_of(face));
  return all;
}

Part ThorUnit::picture() {
  const SatelliteSight seen = sight();
  const int level = _cannon.thor_level();
  const double pulse = 0.92 + 0.12 * std::sin(4.5 * now(REAL));
  const double side = PICTURE_SIDE * seen.scale;
  // Scale 1 gives -158, which leaves 8 between the label and the picture's top edge at -128. For
  // small scales it stays at -148.
  const double label = std::min(-148.0, std::round(-128 * seen.scale - 30));
  Place name = exactly({-90, label, 180, 22});
  // Scaled from its lower edge, so a larger label grows away from the picture.
  name.scale = _writing(), name.pivot = {0.5, 1};
  return part(
      {.at = place(), .lay = POINT},
      part(Halo{}, {.lay = POINT, .scale = HALO * (1 + 0.05 * (level - 1)) * pulse / 100}),
      part(Picture{face()}, {.at = seen.centre - place(), .least = side}),
      part(
          Text{.text = format_text("THOR Lv.{}", level), .size = 14, .colour = 0xfde047, .outline = 4},
          name));
}
