/*
 * Keeps fixed tables of music for menus and maps and finds entries in them by key.
 * resolve_map_bgm_path decides what a map plays: a custom path that isn't blank wins, otherwise
 * the raw map id is normalised and looked up. The tables last as long as the program, so the
 * pointers handed out stay valid.
 */
#include "sound/tracks.h"

// A macro, since only literals are joined with the file names at compile time; a constant couldn't
// be.
#define FOLDER "MUSICAS_MAPAS_ANDROID/"

constexpr Track MENU_BGM_TRACKS[] = {
    {"main_menu", FOLDER "MENU LOBBY/menu_01_Menu_Principal_Hangar.ogg"},
    {"lobby", FOLDER "MENU LOBBY/menu_02_Sala_Lobby_Matchmaking.ogg"},
    {"avatar_shop", FOLDER "MENU LOBBY/menu_03_Loja_de_Avatar_e_Gemas.ogg"},
    {"victory", FOLDER "MENU LOBBY/menu_04_Vitoria_e_Recompensas.ogg"}};

constexpr Track MAP_BGM_TRACKS[] = {
    {"mapa_01", FOLDER "mapa_01_Arena_Estelar_de_Saturno.ogg"},
    {"mapa_02", FOLDER "mapa_02_Floresta_de_Tolvane.ogg"},
    {"mapa_03", FOLDER "mapa_03_Deserto_de_Dunas_Douradas.ogg"},
    {"mapa_04", FOLDER "mapa_04_Glaciar_da_Aurora_Artica.ogg"},
    {"mapa_05", FOLDER "mapa_05_Cratera_Vulcanica_de_Magma.ogg"},
    {"mapa_06", FOLDER "mapa_06_Templo_Celestial_de_Elysar.ogg", 1.8},
    {"mapa_07", FOLDER "mapa_07_Mina_Mecanica_de_Brasquel.ogg"},
    {"mapa_08", FOLDER "mapa_08_Mar_dos_Herois_Ilha_Pirata.ogg", 1.8},
    {"mapa_09", FOLDER "mapa_09_Caverna_de_Cristais_Abissais.ogg"},
    {"mapa_10", FOLDER "mapa_10_Raizes_de_Orlend_Santuario_Noturno.ogg"}};

// Searches from the front and tells capitals from small letters. Null means that no entry has the
// key.
static const Track* find(std::span<const Track> tracks, std::string_view key) {
  const auto it = std::ranges::find(tracks, key, &Track::key);
  return it == tracks.end() ? nullptr : &*it;
}

const Track* find_menu_track(std::string_view context) {
  return find(MENU_BGM_TRACKS, context);
}
const Track* find_map_track(std::string_view map_id) {
  return find(MAP_BGM_TRACKS, map_id);
}

std::string normalize_map_id(const std::string& raw_map_id) {
  // Blanks go first, or one behind ".json" would hide the ending from the test below.
  std::string id = trimmed(raw_map_id);
  id.erase(0, id.rfind('/') + 1);  // or nothing: npos + 1 is 0
  if (id.ends_with(".json")) id.resize(id.size() - 5);
  return id;
}

std::string resolve_map_bgm_path(
    const Files& resources, const std::string& map_id, const std::string& custom_path) {
  const std::string custom = trimmed(custom_path);
  if (custom.empty()) {
    const Track* const track = find_map_track(normalize_map_id(map_id));
    return track ? std::string(track->path) : "";
  }
  // Compared in lower case, so "Song.MP3" is caught too and becomes "Song.ogg". Other endings are
  // returned without a look at the files.
  if (!lower_case(custom).ends_with(".mp3")) return custom;
  const std::string ogg = custom.substr(0, custom.size() - 4) + ".ogg";
  const auto exists = [&](const std::string& path) { return bool(resources.mapped(path)); };
  // With neither file there, the custom path is still what comes back.
  return !exists(custom) && exists(ogg) ? ogg : custom;
}
