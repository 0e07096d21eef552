/*
 * Shows the weather's current phase as three layers, for sky, air and aura, and fades from one
 * phase to the next. A change of phase only swaps two slots and notes the time; each layer then
 * blends the looks of both slots by the same clock, so they change together.
 */
#include "world/climate.h"

#include "world/climate_looks.h"

namespace {

constexpr Seconds FADES = 0.9;

Part nothing(const Moment&) {
  return {};
}

// What a phase looks like. Its veil colours the sky, and leaves island and mobiles as they are.
struct PhaseLook {
  // Layers left out fall back to an empty part, never to null, so they are called unchecked.
  Fill veil = CLEAR;
  Part (*sky)(const Moment&) = nothing;
  Part (*air)(const Moment&) = nothing;
  Part (*aura)(const Moment&) = nothing;
};
// Indexed by the phase's number, so the rows must keep the order of the enum.
const PhaseLook LOOKS[WEATHER_PHASES] = {
    {},  // THOR: the satellite itself shows it
    {},  // FORCE: so does its beam
    {.veil = {{0x141c4e, 0.66}, {0x5a68b8, 0.3}}, .sky = moon, .air = floating_dust},
    {.veil = {{0xff7a14, 0.42}, {0xffb52e, 0.14}}, .air = ribbons, .aura = corona},
    {.veil = {{0x0c1636, 0.72}, {0x1c2c5a, 0.2}}, .sky = distant_bolts},
    {.veil = {{0x5c6478, 0.74}, {0x8a92a6, 0.7}}, .air = fog_banks},
    {.veil = {{0x6a2ee0, 0.4}, {0x38d8ff, 0.12}}, .air = prisms, .aura = looking_glass},
    {.veil = {{0x6a0418, 0.55}, {0xd8202e, 0.16}}, .air = ruby_edge, .aura = embers},
};

}  // namespace

Climate::Climate(Schedule& schedule, const SatelliteSystem& weather) : Living(schedule) {
  _phases.fill(weather.get_current_phase());
  listen(weather.phase_changed, [this](WeatherPhase phase) {
    // A repeated phase would otherwise start the fade again.
    if (phase == _phases[_latest]) return;
    // Overwrites the older slot, so the look shown last becomes the one that leaves.
    _latest = 1 - _latest;
    _phases[_latest] = phase;
    _since = now();
  });
}

template <class Show>
Part Climate::both(const Place& place, Show show) const {
  const double come = straight((now() - _since) / FADES);
  return part(place, each(_phases.size(), [&](size_t i) {
                // After 0.45 s both stand at 0.5; after 0.9 s the old one is hidden.
                const double alpha = i == _latest ? come : 1 - come;
                Place faded = place;
                faded.visible = alpha > 0, faded.alpha = alpha;
                return part(faded, show(LOOKS[int(_phases[i])]));
              }));
}

Part Climate::sky(Vec glass) const {
  return both({}, [&](const PhaseLook& look) {
    // Judged by the top colour alone: a veil that is clear at the top isn't drawn.
    const bool veiled = look.veil.top.a > 0;
    return part({}, part(Box{.fill = look.veil}, {.visible = veiled}), look.sky({now(), glass}));
  });
}

Part Climate::air(Vec glass, Vec effective_wind) const {
  return both({}, [&](const PhaseLook& look) { return look.air({now(), glass, effective_wind}); });
}

Part Climate::aura() const {
  // Only the time is given here, so an aura can't go by glass or wind.
  return both({.lay = POINT}, [&](const PhaseLook& look) { return look.aura({now()}); });
}
