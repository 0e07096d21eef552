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

struct EventRow {
  RoomEvent event;
  const char* name;
  const char* also_read = "";  // as other servers call it
  Message message = Message::PLAIN;
  bool waits = false;  // in a row, until the battle has come to rest
};
const EventRow& row_of(RoomEvent);

struct RoomNews {
  RoomEvent event;
  std::string room_id;  // empty: it isn't said
  double timestamp_ms = 0;
  Record record;  // with the leading names
};
std::string written(RoomEvent, const std::string& room_id, const Record&, double timestamp_ms);
std::optional<RoomNews> read_news(const std::string& frame);  // nothing: nobody knows what it means
