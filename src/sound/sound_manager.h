#pragma once

#include "engine/app.h"
#include "profile/global_game.h"
#include "sound/effects.h"

// All that is heard: one piece of music, effects by name, and the announcer, under whose voice everything
// else is lowered. The volumes are the profile's, and only the setters here change them. The game's start
// waits for no sound: another thread reads the effects.
class SoundManager : public Living {
 public:
  SoundManager(App, GlobalGame&);  // which outlive it
  ~SoundManager() override;        // leaves silence

  // Volumes, in percent
  double get_bgm_volume_percent() const { return _game.profile().bgm_volume_percent; }
  double get_sfx_volume_percent() const { return _game.profile().sfx_volume_percent; }
  void set_bgm_volume_percent(double), set_sfx_volume_percent(double);
  double compute_effective_bgm_db(double base_db) const;  // for music that somebody else plays

  // Music goes round until something else is played. True when the track itself plays: a menu without one
  // leaves the music as it was, a map without one gets the battle loop.
  bool play_menu_bgm(const std::string& context_key, double base_db = -7);  // one that plays goes on
  bool play_map_bgm(                                                        // from its start
      const std::string& map_id,
      const std::string& custom_path = "",
      double volume_db = -6);
  void play_battle_bgm(
      double volume_db = -9, const std::string& map_id = "", const std::string& custom_path = "");
  void stop_bgm();
  // Of the last music, also when it has been stopped
  const std::string& get_active_bgm_context() const { return _bgm_context; }
  const std::string& get_active_bgm_track_path() const { return _bgm_path; }

  // Effects
  void play_sfx(const std::string& sfx_name);  // "button", "powerup", "error" …; any other name clicks
  void play_shoot(double pitch_mod = 1) { play(Effect::SHOOT, pitch_mod); }
  void play_explosion(double pitch_mod = 1) { play(Effect::EXPLOSION, pitch_mod); }
  void play_thor() { play(Effect::THOR); }
  void play_tick() { play(Effect::TICK); }
  void play_heal() { play(Effect::HEAL); }
  void play_teleport() { play(Effect::TELEPORT); }
  void play_click() { play(Effect::CLICK); }
  void play_turn_start() { play(Effect::TURN_START); }
  void play_bungee() { play(Effect::BUNGEE); }
  void play_victory() { play(Effect::VICTORY); }
  void play_pilot_death() { play(Effect::PILOT_DEATH); }
  void play_wind_change(double pan_dir = 0);  // -1 blows to the left, 1 to the right
  void play_thor_reposition();
  void play_weather_special_sfx(const std::string& phase_key);  // "solar_wind", "mirror", "double_death"
  Seconds play_kill_announcer(int kill_tier);  // 1 to 4. Gives how long the voice takes, even if it's missing

  void trigger_haptic(int duration_ms = 40);

 private:
  struct Player {  // plays one sound at a time
    Voice voice = {};
    Volume volume = {};
    double base_db = 0;
  };
  using SharedClip = std::shared_ptr<const Clip>;

  Task load_all_sfx();
  void play(Effect effect, double pitch = 1) {
    play_on_pool(effect, source_of(effect).base_db, some_pitch(effect) * pitch);
  }
  void play_on_pool(Effect, double base_db, double pitch);
  void play(Player&, const SharedClip&, double base_db, double pitch = 1);
  double some_pitch(Effect);

  double compute_effective_sfx_db(double base_db) const;
  double level_of(const Player&) const;
  void refresh_levels();
  void duck(double offset_db);
  Task recover_from_duck(Seconds wait);

  bool play_track(const std::string& path, double base_db);
  void play_battle_loop(double base_db);

  const App _app;
  GlobalGame& _game;

  const std::shared_ptr<EffectClips> _clips;  // another thread fills them
  SharedClip _wind_to_left;

  std::array<Player, 8> _pool;
  size_t _next_in_pool = 0;
  Player _wind, _thor_reposition, _announcer, _bgm;
  std::string _bgm_context, _bgm_path;

  double _duck_db = 0;
  Task _duck_recovery;
};
