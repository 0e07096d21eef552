#pragma once

#include "network/names.h"

// All that is said in a room, at either end.
enum class RoomEvent : uint8_t {
  JOIN_ROOM,
  ROOM_JOINED,
  ROOM_UPDATED,
  LOADOUT_UPDATE,
  SWITCH_TEAM,
  TEAM_SWITCHED,
  TEAM_SWITCH_DENIED,
  CHAT_MESSAGE,
  KICK_PLAYER,
  PLAYER_KICKED,
  LEAVE_ROOM,
  ABANDON_MATCH,
  RETURN_TO_LOBBY,
  ROOM_RETURNED_TO_LOBBY,
  START_MATCH,
  MATCH_START_REJECTED,
  MATCH_STARTED,
  AIM_UPDATE,
  MOVE_UPDATE,
  ITEM_USED,
  TAG_SWAP,
  SHOT_FIRED,
  SHOT_RESOLUTION,
  TURN_END,
  TURN_CHANGED,
  MATCH_SNAPSHOT,
  MATCH_OVER,
  PLAYER_DISCONNECTED,
  PLAYER_RECONNECTED,
  PLAYER_ABANDONED,
  PARTICIPANT_LEFT,
  SESSION_KICKED_OTHER_DEVICE,
  FORCE_UPDATE_REQUIRED,
  ERROR,
  PONG,
};
inline constexpr int ROOM_EVENTS = int(RoomEvent::PONG) + 1;

enum Way : uint8_t { TO_SERVER = 1, TO_GAME = 2, BOTH_WAYS = TO_SERVER | TO_GAME };

struct EventRow {
  RoomEvent event;
  const char* name;
  const char* also_read = "";  // as other servers call it
  Way way = TO_GAME;
  Message message = Message::PLAIN;
  Asker asker = Asker::NOBODY;  // on the way to the server
  bool waits = false;           // in a row, until the battle has come to rest (match_row.h)
};
const EventRow& row_of(RoomEvent);

// Why the server closes a room's socket. After the last four, a phone doesn't try again.
namespace Goodbye {
enum Code { NORMAL = 1000, TOO_MUCH = 1008, NO_SESSION = 4401, NO_SEAT = 4404, IDLE = 4408, TOO_OLD = 4426 };
}

// How long a room keeps the seat of a player who is cut off. The owner of a private one may be telling
// friends its PIN.
inline constexpr Seconds SEAT_IS_KEPT = 45, PRIVATE_ROOM_IS_KEPT = 600;

inline constexpr const char* GLOBAL_CHAT = "global_lobby";  // a room without seats

struct RoomNews {
  RoomEvent event;
  std::string room_id;  // empty: it isn't said
  int64_t timestamp_ms = 0;
  Record record;  // with the leading names
};
std::string written(RoomEvent, const std::string& room_id, const Record&, int64_t timestamp_ms);

// A frame that came this way. Nothing: it's damaged, or holds no event that goes this way.
std::optional<RoomNews> read_news(const std::string& frame, Way);
