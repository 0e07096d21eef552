/*
 * Shows a plate with an emblem and a line of text when a weather listed in its table begins. The
 * phase signal keeps _phase current, tell() stamps the moment and sends out the sound's key, and
 * picture() works out size and fade from the time since then. No timer runs: is_telling() and
 * picture() compare the same stamp with LIFE, so a new weather just moves the stamp.
 */
#include "battle/effects/climate_banner.h"

#include "kit/captions.h"
#include "kit/marks.h"
#include "kit/notices.h"

namespace {

constexpr Seconds ENTRY = 0.2, FADE_FROM = 2.45, LIFE = 2.8;

// clang-format off
constexpr Marks
    SUN = {{"S0 0 104 12 66", 0, 0xfb923c}, {"O0 0 54 0 360", 0, 0xfde047, Mark::NONE},
           {"O-16 -18 16 0 360", 0, {WHITE, 0.8}, Mark::NONE}},
    PRISM = {{"M0 -100 L78 -18 L46 88 L-46 88 L-78 -18", 0, 0x67e8f9},
             {"M0 -76 L58 -14 L34 68 L0 68", 0, 0xe879f9, Mark::NONE},
             {"M-44 -10 L-10 -44", 14, {WHITE, 0.9}, Mark::NONE}};
// clang-format on

struct Sun {
  void paint(Painter p) const { draw(p, SUN); }
};
struct Prism {
  void paint(Painter p) const { draw(p, PRISM); }
};

struct Announcement {
  WeatherPhase phase;
  const char* key;
  Part (*emblem)();
  const char* text;
  Surface surface;  // its top colour is the text's
};
const Announcement ANNOUNCEMENTS[] = {
    {WeatherPhase::SOLAR_WIND,
     "solar_wind",
     [] { return Part(Sun{}); },
     "TEMPESTADE SOLAR  •  VENTO 1.8X!",
     {0xfef08a, 0xfde047, 0x241004, 0xf97316}},
    {WeatherPhase::MIRROR,
     "mirror",
     [] { return Part(Prism{}); },
     "ESPELHO DE VENTO  •  DIREÇÃO INVERTIDA (L ↔ O)!",
     {0xf3e8ff, 0x38e0ff, 0x1b0834, 0xc084fc}},
    {WeatherPhase::DOUBLE_DEATH,
     "double_death",
     [] { return Part(Icon{Icon::SKULL}); },
     "MORTE 2X  •  DANO DOS TIROS EM DOBRO!",
     {0xffe4e6, 0xfbbf24, 0x2a060e, 0xf43f5e}},
};
const Announcement* find(WeatherPhase phase) {
  const auto* found = std::ranges::find(ANNOUNCEMENTS, phase, &Announcement::phase);
  return found == std::end(ANNOUNCEMENTS) ? nullptr : found;
}

}  // namespace

// Takes the current phase without telling it; entered() in the header does that once the widget is
// in place.
ClimateBanner::ClimateBanner(const SatelliteSystem& weather) : _phase(weather.get_current_phase()) {
  listen(weather.phase_changed, [this](WeatherPhase phase) {
    // exchange() returns the phase held before, so a signal that repeats the same phase doesn't
    // start the banner or its sound again.
    if (std::exchange(_phase, phase) != phase) tell();
  });
}

void ClimateBanner::tell() {
  const Announcement* const it = find(_phase);
  // -LIFE puts the stamp a whole life back, so a weather without an entry counts as told already.
  // The stamp is set before the signal, so a listener that asks is_telling() gets true.
  _told_at = it ? now() : -LIFE;
  if (it) announced(it->key);
}

bool ClimateBanner::is_telling() const {
  return find(_phase) && now() - _told_at < LIFE;
}

Part ClimateBanner::picture() {
  const Announcement* const it = find(_phase);
  if (!it) return {};
  const Seconds age = now() - _told_at;
  // Fast at first, then slow: half-way through ENTRY, 1 - 0.5^2.2 is about 0.78, so the scale has
  // already reached 0.94.
  const double entered = 1 - std::pow(1 - straight(age / ENTRY), 2.2);
  return part(
      Plate{.rim = it->surface.rim, .body = it->surface.lip, .border = it->surface.bottom, .radius = 12},
      {.least = {0, 40},
       .across = CENTRE,
       .down = BEGIN,
       .lay = ROW,
       .gap = 10,
       .inside = {14, 4, 20, 6},
       .pack = CENTRE,
       .visible = age < LIFE,
       .alpha = 1 - straight((age - FADE_FROM) / (LIFE - FADE_FROM)),
       .scale = mix(0.72, 1, entered)},
      part({.least = 26, .down = CENTRE}, it->emblem()),
      caption(it->text, 15, it->surface.top, it->surface.lip));
}
