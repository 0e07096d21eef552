/*
 * Plays effects, the announcer and the music, and keeps their loudness in step with the player's
 * settings. Each sound belongs to a Player, which holds its voice and a base level; play() puts a
 * clip on one, and refresh_levels() recomputes them all when a volume or the ducking changes.
 * Wind, Thor's reposition, announcer and music have a Player each, while the pool is used in turn.
 * Clips come from _clips, which a background task fills soon after the start.
 */
#include "sound/sound_manager.h"

#include "sound/tracks.h"

constexpr double SILENCE = -80, FULL = 0;  // dB
constexpr double LEAST_HEARD = 0.01;       // percent
constexpr double DUCK = -8.5;              // dB, under the announcer's voice
constexpr Seconds DUCK_RECOVERY = 0.32;
constexpr Seconds AFTER_THE_START = 0.1;  // the first picture needs the machine for itself

// 100 gives 0 dB, 50 about -6, 10 gives -20. percent must be above 0, as the logarithm of 0 isn't
// finite; the callers see to that with LEAST_HEARD.
static double compute_volume_offset_db(double percent) {
  return 20 * std::log10(percent / 100);
}

SoundManager::SoundManager(App app, GlobalGame& game)
    : Living(app.stage),
      _app(app),
      _game(game),
      _clips(std::make_shared<EffectClips>(app.resources, app.random.bits())) {
  listen(app.device.background, [this](bool is_away) { _app.sounds.mute(is_away); });
  load_all_sfx();
}

SoundManager::~SoundManager() {
  for (const Player& player : _pool) _app.sounds.stop(player.voice);
  for (const Player* player : {&_wind, &_thor_reposition, &_announcer, &_bgm})
    _app.sounds.stop(player->voice);
  // The background task may still be loading; this waits for the clip just being read, and the
  // task loads no further ones.
  _clips->close();
}

Task SoundManager::load_all_sfx() {
  co_await seconds(AFTER_THE_START, REAL);
  // Captures the clips and not this: the shared pointer keeps them alive if the manager goes while
  // the thread is still busy.
  co_await aside<bool>([clips = _clips] {
    for (int i = 0; i < EFFECT_COUNT; ++i) clips->get(Effect(i));
    return true;
  });
  log_line(
      "SoundManager: Todos os efeitos sonoros profissionais 16-bit 44.1kHz (incluindo locutor "
      "announcer_kill_1..4.wav e pilot_soul_ascend.wav) e BGM de batalha foram carregados com sucesso.");
}

// Levels

double SoundManager::compute_effective_bgm_db(double base_db) const {
  const double percent = get_bgm_volume_percent();
  // At 50 %, with a base of 0 and full ducking, this is -6.02 - 8.5, about -14.5 dB.
  return percent <= LEAST_HEARD ? SILENCE : base_db + compute_volume_offset_db(percent) + _duck_db;
}

double SoundManager::compute_effective_sfx_db(double base_db) const {
  const double percent = get_sfx_volume_percent();
  return percent <= LEAST_HEARD ? SILENCE : base_db + compute_volume_offset_db(percent);
}

void SoundManager::set_bgm_volume_percent(double percent) {
  _game.set_volumes(percent, get_sfx_volume_percent());
  refresh_levels();
}

void SoundManager::set_sfx_volume_percent(double percent) {
  _game.set_volumes(get_bgm_volume_percent(), percent);
  refresh_levels();
}

// Tells players apart by address. The announcer isn't ducked, as the ducking makes room for that
// voice, and stays at 0 dB or below: a base of 3.2 gives 0 at 100 % and about -2.8 at 50 %.
double SoundManager::level_of(const Player& player) const {
  if (&player == &_bgm) return compute_effective_bgm_db(player.base_db);
  if (&player == &_announcer) return std::min(FULL, compute_effective_sfx_db(player.base_db));
  return compute_effective_sfx_db(player.base_db + _duck_db);
}

void SoundManager::refresh_levels() {
  const auto refresh = [this](Player& player) {
    player.volume.decibels = level_of(player);
    _app.sounds.change(player.voice, player.volume);
  };
  std::ranges::for_each(_pool, refresh);
  for (Player* player : {&_wind, &_thor_reposition, &_announcer, &_bgm}) refresh(*player);
}

void SoundManager::duck(double offset_db) {
  _duck_db = offset_db;
  refresh_levels();
}

Task SoundManager::recover_from_duck(Seconds wait) {
  co_await seconds(wait, REAL);
  co_await over(DUCK_RECOVERY, [this](double part) { duck(DUCK * (1 - sine_out(part))); }, REAL);
}

// Effects

void SoundManager::play(Player& player, const SharedClip& clip, double base_db, double pitch) {
  if (!clip) return;
  _app.sounds.stop(player.voice);
  // Has to be set before the next line, because level_of() reads it.
  player.base_db = base_db;
  player.volume = {.decibels = level_of(player), .rate = pitch};
  player.voice = _app.sounds.play(clip, player.volume);
}

void SoundManager::play_on_pool(Effect effect, double base_db, double pitch) {
  // The counter runs on and the remainder picks the player: once the pool has gone round, the
  // sound started longest ago is cut off.
  play(_pool[_next_in_pool++ % _pool.size()], _clips->get(effect), base_db, pitch);  // busy or not
}

double SoundManager::some_pitch(Effect effect) {
  const double spread = source_of(effect).pitch_spread;
  return _app.random.between(1 - spread, 1 + spread);
}

void SoundManager::play_thor_reposition() {
  constexpr Effect IT = Effect::THOR_REPOSITION;
  play(_thor_reposition, _clips->get(IT), source_of(IT).base_db, some_pitch(IT));
}

// The clip moves from left to right. Below -0.15 a copy with swapped channels is played, made once
// and then kept in _wind_to_left; the clip itself is shared and stays as it is.
void SoundManager::play_wind_change(double pan_dir) {
  constexpr Effect IT = Effect::WIND_CHANGE;
  const SharedClip to_right = _clips->get(IT);
  const bool is_turned = pan_dir < -0.15 && to_right->channels == 2;
  if (is_turned && !_wind_to_left) {
    Clip turned = *to_right;
    for (size_t i = 0; i + 1 < turned.samples.size(); i += 2)
      std::swap(turned.samples[i], turned.samples[i + 1]);
    _wind_to_left = std::make_shared<Clip>(std::move(turned));
  }
  play(_wind, is_turned ? _wind_to_left : to_right, source_of(IT).base_db);
}

// An unknown key is silent, unlike in play_sfx().
void SoundManager::play_weather_special_sfx(const std::string& phase_key) {
  constexpr struct {
    std::string_view key;
    Effect cue;
  } CUES[] = {
      {"solar", Effect::SOLAR_WIND},
      {"solar_wind", Effect::SOLAR_WIND},
      {"mirror", Effect::MIRROR},
      {"mirror_wind", Effect::MIRROR},
      {"double_death", Effect::DOUBLE_DEATH},
      {"death2x", Effect::DOUBLE_DEATH},
      {"morte_2x", Effect::DOUBLE_DEATH}};
  const std::string key = lower_case(trimmed(phase_key));
  for (const auto& it : CUES)
    if (it.key == key) play(it.cue);
}

Seconds SoundManager::play_kill_announcer(int kill_tier) {
  constexpr Seconds KILL_ANNOUNCER_DURATIONS[] = {0.95, 1.2, 1.35, 1.65};
  const int tier = std::clamp(kill_tier, 1, 4);
  // Needs KILL_1 to KILL_4 to follow one another in the enum. The clamp above makes a tier of 7
  // count as 4 and 0 as 1.
  const Effect effect = Effect(int(Effect::KILL_1) + tier - 1);
  const SharedClip voice = _clips->get(effect);
  Seconds duration = KILL_ANNOUNCER_DURATIONS[tier - 1];
  if (!voice) {
    log_line(
        format_text("SoundManager [ERRO]: Falha ao carregar locutor '{}' (tier={}).", path_of(effect), tier));
    return duration;
  }
  if (voice->length() > 0.1) duration = std::round(voice->length() * 100) / 100;
  play(_announcer, voice, source_of(effect).base_db);
  // With effects muted nobody hears the voice, so nothing is ducked. Otherwise recovery starts
  // 0.18 s before the voice ends: one of 1.35 s is ducked for 1.17 s, and the level is back at
  // about 1.49 s.
  if (get_sfx_volume_percent() > LEAST_HEARD) {
    _duck_recovery = recover_from_duck(std::max(0.15, duration - 0.18));
    duck(DUCK);
  }
  return duration;
}

void SoundManager::play_sfx(const std::string& sfx_name) {
  // Built at the first call and kept. Names must be in lower case here, as the one asked for is
  // lowered before comparing; the first row that has it wins, and an unknown name clicks.
  static const struct {
    std::vector<std::string_view> names;
    void (*play)(SoundManager&);
  } SFX[] = {
      {{"powerup", "purchase", "buy", "coin", "gem", "equip", "reward"},
       [](SoundManager& it) { it.play_on_pool(Effect::HEAL, -1, 1.12); }},
      {{"error", "cancel", "locked", "deny", "insufficient"},
       [](SoundManager& it) { it.play_on_pool(Effect::TICK, -1, 0.68); }},
      {{"heal"}, [](SoundManager& it) { it.play_heal(); }},
      {{"teleport"}, [](SoundManager& it) { it.play_teleport(); }},
      {{"victory", "win"}, [](SoundManager& it) { it.play_victory(); }},
      {{"turn_start", "ready"}, [](SoundManager& it) { it.play_turn_start(); }},
      {{"wind_change", "wind"}, [](SoundManager& it) { it.play_wind_change(); }},
      {{"thor_reposition", "thor_move"}, [](SoundManager& it) { it.play_thor_reposition(); }},
      {{"bungee"}, [](SoundManager& it) { it.play_bungee(); }},
      {{"thor"}, [](SoundManager& it) { it.play_thor(); }},
      {{"shoot", "fire"}, [](SoundManager& it) { it.play_shoot(); }},
      {{"explosion", "boom"}, [](SoundManager& it) { it.play_explosion(); }},
      {{"pilot_death", "soul_ascend", "pilot_soul_ascend"}, [](SoundManager& it) { it.play_pilot_death(); }},
      {{"tick"}, [](SoundManager& it) { it.play_tick(); }}};
  const std::string name = lower_case(trimmed(sfx_name));
  for (const auto& it : SFX)
    if (std::ranges::count(it.names, name)) return it.play(*this);
  play_click();
}

void SoundManager::trigger_haptic(int duration_ms) {
  // Dividing by 1000.0 keeps the fraction of a second that an int division would lose: 10 to 500
  // ms become 0.01 to 0.5 s.
  if (_game.profile().haptics_enabled) _app.device.vibrate(std::clamp(duration_ms, 10, 500) / 1000.0);
}
