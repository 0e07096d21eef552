#include "battle/effects/climate_banner.h"

namespace {

constexpr Seconds ENTRY = 0.2, FADE_FROM = 2.45, LIFE = 2.8;

struct Announcement {
  WeatherPhase phase;
  const char *key, *emblem, *text;
  double width, size;
  Colour fill, border, hairline, ink;
};
const Announcement ANNOUNCEMENTS[] = {
    {WeatherPhase::SOLAR_WIND,
     "solar_wind",
     "☀️",
     "TEMPESTADE SOLAR  •  VENTO 1.8X!",
     428,
     15,
     0x241004,
     0xf97316,
     0xfde047,
     0xfef08a},
    {WeatherPhase::MIRROR,
     "mirror",
     "🪞",
     "ESPELHO DE VENTO  •  DIREÇÃO INVERTIDA (L ↔ O)!",
     524,
     14,
     0x1b0834,
     0xc084fc,
     0x38e0ff,
     0xf3e8ff},
    {WeatherPhase::DOUBLE_DEATH,
     "double_death",
     "☠️",
     "MORTE 2X  •  DANO DOS TIROS EM DOBRO!",
     486,
     15,
     0x2a060e,
     0xf43f5e,
     0xfbbf24,
     0xffe4e6},
};
const Announcement* find(WeatherPhase phase) {
  const auto* found = std::ranges::find(ANNOUNCEMENTS, phase, &Announcement::phase);
  return found == std::end(ANNOUNCEMENTS) ? nullptr : found;
}

struct Plate {
  Colour fill, border, hairline;
  void paint(Painter p) const {
    p.draw(
        Box{.fill = {fill, 0.94},
            .corners = 9,
            .border = 2.5,
            .border_colour = border,
            .shadow = {{BLACK, 0.5}, {0, 4}, 8}});
    p.draw(
        Box{.fill = CLEAR, .corners = 6, .border = 1, .border_colour = {hairline, 0.6}}, p.all().grown(-4.5));
  }
};

}  // namespace

ClimateBanner::ClimateBanner(const SatelliteSystem& weather) : _phase(weather.get_current_phase()) {
  listen(weather.phase_changed, [this](WeatherPhase phase) {
    if (std::exchange(_phase, phase) == phase) return;
    const Announcement* const it = find(phase);
    _told_at = it ? now() : -LIFE;
    if (it) announced(it->key);
  });
}

bool ClimateBanner::is_telling() const {
  return find(_phase) && now() - _told_at < LIFE;
}

Part ClimateBanner::picture() {
  const Announcement* const it = find(_phase);
  if (!it) return {};
  const Seconds age = now() - _told_at;
  const double entered = 1 - std::pow(1 - straight(age / ENTRY), 2.2);
  return part(
      Plate{it->fill, it->border, it->hairline},
      {.least = {it->width, 38},
       .down = BEGIN,
       .lay = ROW,
       .gap = 8,
       .inside = {14, 0, 14, 0},
       .pack = CENTRE,
       .visible = age < LIFE,
       .alpha = 1 - straight((age - FADE_FROM) / (LIFE - FADE_FROM)),
       .scale = mix(0.72, 1, entered)},
      Text{.text = it->emblem, .size = 21},
      Text{.text = it->text, .size = it->size, .colour = it->ink, .outline = 4, .bold = 0.5});
}
