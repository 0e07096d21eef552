/*
 * Finds the clip for an effect. A table gives each effect its file, its synthesiser and how it's
 * played; get() takes the clip from its place, or has it read from the file and, failing that,
 * synthesised. Each place has its own lock, so threads can load different clips at the same time,
 * and close() uses the same locks to wait for them.
 */
#include "sound/effects.h"

#include "engine/core/files.h"

constexpr EffectSource SOURCES[] = {  // in the effects' order
    {"shoot.wav", synthesize_shoot, -1.5, 0.05},
    {"explosion.wav", synthesize_explosion, 0.5, 0.08},
    {"thor.wav", synthesize_thor, 2},
    {"tick.wav", synthesize_tick, -2.5},
    {"heal.wav", synthesize_heal},
    {"teleport.wav", synthesize_teleport, -6},
    {"click.wav", synthesize_click, -5, 0.03},
    {nullptr, synthesize_turn_start, -3.5},
    {"bungee.wav", synthesize_bungee, 1},
    {"victory.wav", synthesize_victory, 2.5},
    {"wind_change.wav", synthesize_wind_change, -6},
    {"pilot_soul_ascend.wav", generate_pilot_death_sfx, -0.5},
    {nullptr, synthesize_thor_reposition, -8, 0.02},
    {nullptr, synthesize_weather_solar_wind, 0.8},
    {nullptr, synthesize_weather_mirror, 0.8},
    {nullptr, synthesize_weather_double_death, 0.8},
    {"bgm_battle.wav", synthesize_battle_bgm},
    {"announcer_kill_1.wav", nullptr, 3.2},
    {"announcer_kill_2.wav", nullptr, 3.2},
    {"announcer_kill_3.wav", nullptr, 3.2},
    {"announcer_kill_4.wav", nullptr, 3.2}};
// Counts the rows only; two rows swapped would still compile and give each effect the other's
// sound.
static_assert(std::size(SOURCES) == EFFECT_COUNT, "each effect has a row");

const EffectSource& source_of(Effect effect) {
  return SOURCES[int(effect)];
}

std::string path_of(Effect effect) {
  const char* const file = source_of(effect).file;
  return file ? std::string("src/assets/audio/") + file : "";
}

std::shared_ptr<const Clip> EffectClips::get(Effect effect) {
  Place& place = _places[int(effect)];
  const std::lock_guard lock(place.mutex);
  if (!place.clip && !_closed) place.clip = load_or_create_sfx(effect);
  return place.clip;
}

void EffectClips::close() {
  // The flag comes first: whoever takes a lock after the loop has passed it sees the flag and
  // loads nothing. Taking each lock once waits for a load already under way.
  _closed = true;
  for (Place& place : _places) const std::lock_guard lock(place.mutex);
}

std::shared_ptr<const Clip> EffectClips::load_or_create_sfx(Effect effect) const {
  const EffectSource& source = source_of(effect);
  std::string file;
  if (source.file && _resources.read(path_of(effect), file) == READ)
    if (auto clip = Clip::read(std::move(file))) return clip;
  // A seed for each effect makes its sound independent of which clips were asked for before.
  Random random(_seed + uint64_t(effect));
  return source.synthesise ? std::make_shared<Clip>(source.synthesise(random)) : nullptr;
}
