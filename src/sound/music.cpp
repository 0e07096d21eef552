/*
 * Chooses and starts the background music. A menu context or a map id is turned into a path and a
 * base level, and play_track() starts it; where a map's track can't be played, the battle loop
 * takes its place. _bgm and _bgm_path remember what was started last, so that asking again for the
 * same menu track or the battle loop changes just its level, and refresh_levels() can work out the
 * loudness anew from base_db.
 */
#include "sound/sound_manager.h"
#include "sound/tracks.h"

// The music of the SoundManager.

static void complain(const std::string& what) {
  log_line("SoundManager [ERRO]: " + what);
}

bool SoundManager::play_track(const std::string& path, double base_db) {
  const Volume volume = {.decibels = compute_effective_bgm_db(base_db), .loops = true};
  // Starts before the old music stops: if the new file fails, the old goes on and _bgm stays as it
  // was.
  const Voice voice = _app.sounds.play(path, volume);
  if (!_app.sounds.playing(voice)) return false;
  _app.sounds.stop(_bgm.voice);
  _bgm = {voice, volume, base_db};
  _bgm_path = path;
  return true;
}

bool SoundManager::play_menu_bgm(const std::string& context_key, double base_db) {
  const std::string context = lower_case(trimmed(context_key));
  const Track* const track = find_menu_track(context);
  if (!track) {
    complain(format_text("Contexto de menu inválido '{}'.", context_key));
    return false;
  }
  const std::string path(track->path);
  // The path alone isn't enough: stop_bgm() leaves it in place, so a stopped track has to be
  // started again.
  if (path == _bgm_path && _app.sounds.playing(_bgm.voice)) {
    _bgm.base_db = base_db;
    refresh_levels();
  } else if (!play_track(path, base_db)) {
    complain(format_text(
        "Não foi possível carregar o arquivo OGG/MP3 de BGM de menu '{}' em '{}'.", context, path));
    complain(format_text("Falha ao carregar BGM de menu '{}' em '{}'.", context, path));
    return false;
  }
  _bgm_context = context;
  log_line(format_text(
      "SoundManager: Reproduzindo BGM de menu '{}' ({} | {:.2f}s)",
      context,
      path,
      _app.sounds.length(_bgm.voice)));
  return true;
}

bool SoundManager::play_map_bgm(const std::string& map_id, const std::string& custom_path, double volume_db) {
  const std::string id = _bgm_context = normalize_map_id(map_id);
  const std::string path = resolve_map_bgm_path(_app.resources, id, custom_path);
  const Track* const track = find_map_track(id);
  const double base_db = volume_db + (track ? track->gain_db : 0);
  if (path.empty() || !play_track(path, base_db)) {
    complain(
        path.empty()
            ? format_text("Caminho de BGM vazio para o mapa '{}' (custom_path='{}').", map_id, custom_path)
            : format_text(
                  "Não foi possível carregar o arquivo OGG/MP3 de BGM do mapa '{}' em '{}'.", id, path));
    complain(format_text(
        "Falha ao carregar BGM do mapa '{}' no caminho '{}'; acionando fallback bgm_battle", id, path));
    // False tells the caller that the map's own music isn't on, not that there is silence: the
    // loop has been asked for by then.
    play_battle_loop(base_db);
    return false;
  }
  log_line(format_text(
      "SoundManager: Reproduzindo BGM oficial do mapa '{}' ({} | {:.2f}s | base_db={:.1f})",
      id,
      path,
      _app.sounds.length(_bgm.voice),
      base_db));
  return true;
}

void SoundManager::play_battle_bgm(
    double volume_db, const std::string& map_id, const std::string& custom_path) {
  const bool is_named = !trimmed(map_id).empty() || !trimmed(custom_path).empty();
  const std::string& map = is_named ? map_id : _game.next_match.selected_map;
  // After a failure play_map_bgm() has already started the loop, at a level that includes the
  // track's gain. While it plays, this second call doesn't restart it, but sets the base level to
  // volume_db alone.
  if (!play_map_bgm(map, custom_path, volume_db)) play_battle_loop(volume_db);
}

void SoundManager::play_battle_loop(double base_db) {
  const std::string path = path_of(Effect::BATTLE_BGM);
  if (path != _bgm_path || !_app.sounds.playing(_bgm.voice)) {
    _app.sounds.stop(_bgm.voice);
    _bgm.voice = _app.sounds.play(
        _clips->get(Effect::BATTLE_BGM), {.decibels = compute_effective_bgm_db(base_db), .loops = true});
    _bgm_path = path;
  }
  // decibels stays unset here; refresh_levels() fills it in, whether the loop was just started or
  // has been running.
  _bgm.volume = {.loops = true};
  _bgm.base_db = base_db;
  refresh_levels();
}

void SoundManager::stop_bgm() {
  _app.sounds.stop(_bgm.voice);
}
