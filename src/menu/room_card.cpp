/*
 * Turns a room from the server's list into the finished card that the browser draws. card_of()
 * settles the state, title, map and picture in one go, with shown() applied to the names and
 * titles that others wrote. The game's own maps decide which map ids and pictures are accepted.
 */
#include "menu/room_card.h"

#include "social/word_filter.h"
#include "world/backdrop.h"

namespace {

// Where a room that names no known map seems to be.
constexpr const char* BY_NUMBER[] = {
    "mapa_09",
    "mapa_02",
    "mapa_05",
    "mapa_04",
    "mapa_01",
    "mapa_06",
    "mapa_08",
    "mapa_03",
    "mapa_07",
    "mapa_10"};

std::string shown(const std::string& written) {
  return sanitize_text(in_one_line(written));
}

// With the label "SALA #007", the name "Duelo" gives "SALA #007 • Duelo", while an empty name or
// "sala #007" gives the label alone.
std::string title_of(const ListedRoom& room) {
  if (!room.full_title.empty()) return room.full_title;
  const std::string name = upper_case(room.name);
  if (name.empty() || name == upper_case(room.room_label)) return room.room_label;
  return name.starts_with("SALA #") ? room.name : room.room_label + " • " + room.name;
}

// The first match wins: a running match hides that the room is full, and full hides private.
// card_of() therefore takes asks_pin from is_private, not from the state.
RoomCard::State state_of(const ListedRoom& room) {
  for (const char* playing : {"PLAYING", "IN_PROGRESS", "EM JOGO"})
    if (room.status == playing) return RoomCard::PLAYING;
  if (room.player_count >= room.max_players) return RoomCard::FULL;
  return room.is_private ? RoomCard::PRIVATE : RoomCard::OPEN;
}

std::string id_of(std::string map) {  // "MAPAS/mapa_03.json" names one too
  // Without a slash rfind() gives npos, and npos + 1 is 0, so the whole text is kept.
  map = map.substr(map.rfind('/') + 1);
  return map.ends_with(".json") ? map.substr(0, map.size() - 5) : map;
}

// Only the game's own pictures: what comes from outside opens no file.
std::string picture_of(const ListedRoom& room, const MapData& map, MapLoader& maps) {
  for (const std::string& known : maps.get_available_map_files())
    if (const MapData* it = maps.load_map(known); it && background_of(*it) == room.map_tex)
      return room.map_tex;
  return background_of(map);
}

}  // namespace

RoomCard card_of(const ListedRoom& room, MapLoader& maps) {
  // In the order of RoomCard::State, which is the index.
  constexpr const char* STATES[] = {"ABERTA", "PRIVADA", "LOTADA", "EM JOGO"};
  const auto& known = maps.get_available_map_files();
  const std::string map_id = id_of(room.map_id);
  const bool is_known = std::ranges::count(known, map_id) > 0;
  // An unknown id falls back on the room's number, so a room keeps the same map at each refresh:
  // 12 gives (12 - 1) % 10 = 1, "mapa_02".
  const MapData* const map =
      maps.load_map(is_known ? map_id : BY_NUMBER[(room.room_number - 1) % int(std::size(BY_NUMBER))]);

  RoomCard card;
  card.state = state_of(room);
  card.asks_pin = room.is_private;
  card.num = shown(room.num);
  card.title = shown(title_of(room));
  card.below = format_text(
      "Host: {}  •  Mapa: {}",
      shown(room.host_nickname),
      !room.map_name.empty() ? shown(room.map_name)
      : map                  ? map->name
                             : map_id);
  card.mode = shown(room.mode);
  card.rules = room.rule_mode;
  card.occupancy = format_text("{}/{} • {}", room.player_count, room.max_players, STATES[card.state]);
  card.picture = map ? picture_of(room, *map, maps) : "";
  card.target = room.room_id.empty() ? std::to_string(room.room_number) : room.room_id;
  card.label = shown(room.room_label);
  return card;
}
