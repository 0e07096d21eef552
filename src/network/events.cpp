#include "network/events.h"

#include <sstream>

using enum Message;

constexpr bool WAITS = true;

// clang-format off
static constexpr EventRow ROWS[] = {
    {RoomEvent::JOIN_ROOM, "join_room", "", ROOM_WISH},
    {RoomEvent::ROOM_JOINED, "room_joined", "global_lobby_connected"},
    {RoomEvent::ROOM_UPDATED, "room_updated", "room_state"},
    {RoomEvent::LOADOUT_UPDATE, "loadout_update", "loadout_updated", LOADOUT},
    {RoomEvent::SWITCH_TEAM, "switch_team"},
    {RoomEvent::TEAM_SWITCHED, "team_switched", "switch_team_ok"},
    {RoomEvent::TEAM_SWITCH_DENIED, "team_switch_denied", "switch_team_denied", REFUSAL},
    {RoomEvent::CHAT_MESSAGE, "chat_message", "chat_received", CHAT_LINE},
    {RoomEvent::KICK_PLAYER, "kick_player", "", KICK},
    {RoomEvent::PLAYER_KICKED, "player_kicked", "kicked_from_room", KICKED},
    {RoomEvent::LEAVE_ROOM, "leave_room"},
    {RoomEvent::ABANDON_MATCH, "abandon_match"},
    {RoomEvent::RETURN_TO_LOBBY, "return_to_lobby"},
    {RoomEvent::ROOM_RETURNED_TO_LOBBY, "room_returned_to_lobby", "rematch_ready room_rematch_ready"},
    {RoomEvent::START_MATCH, "start_match"},
    {RoomEvent::MATCH_START_REJECTED, "match_start_rejected", "", REFUSAL},
    {RoomEvent::MATCH_STARTED, "match_started", "", PLAIN, WAITS},
    {RoomEvent::AIM_UPDATE, "aim_update", "remote_aim_updated"},
    {RoomEvent::MOVE_UPDATE, "move_update", "remote_player_moved player_moved"},
    {RoomEvent::ITEM_USED, "item_used", "remote_item_used", PLAIN, WAITS},
    {RoomEvent::TAG_SWAP, "tag_swap", "remote_tag_swap", PLAIN, WAITS},
    {RoomEvent::SHOT_FIRED, "shot_fired", "remote_shot_fired", PLAIN, WAITS},
    {RoomEvent::SHOT_RESOLUTION, "shot_resolution", "remote_shot_resolution", PLAIN, WAITS},
    {RoomEvent::TURN_END, "turn_end"},
    {RoomEvent::TURN_CHANGED, "turn_changed", "remote_turn_ended", PLAIN, WAITS},
    {RoomEvent::MATCH_SNAPSHOT, "match_snapshot", "battle_snapshot state_snapshot", PLAIN, WAITS},
    {RoomEvent::MATCH_OVER, "match_over", "match_ended match_finished", PLAIN, WAITS},
    {RoomEvent::PLAYER_DISCONNECTED, "player_disconnected", "", DEPARTURE},
    {RoomEvent::PLAYER_RECONNECTED, "player_reconnected", "", DEPARTURE},
    {RoomEvent::PLAYER_ABANDONED, "player_abandoned", "", DEPARTURE, WAITS},
    {RoomEvent::PARTICIPANT_LEFT, "participant_left", "", DEPARTURE, WAITS},
    {RoomEvent::SESSION_KICKED_OTHER_DEVICE, "session_kicked_other_device", "account_security_locked", TAKEOVER},
    {RoomEvent::FORCE_UPDATE_REQUIRED, "force_update_required", "", VERSION_POLICY},
    {RoomEvent::ERROR, "error", "", REFUSAL},
    {RoomEvent::PONG, "pong", "heartbeat_ack"},
};
// clang-format on

static consteval bool is_in_order() {
  for (int i = 0; i < ROOM_EVENTS; ++i)
    if (int(ROWS[i].event) != i) return false;
  return std::size(ROWS) == ROOM_EVENTS;
}
static_assert(is_in_order());

const EventRow& row_of(RoomEvent event) {
  return ROWS[int(event)];
}

static const EventRow* find_event(const std::string& name) {
  for (const EventRow& row : ROWS) {
    if (name == row.name) return &row;
    std::istringstream others(row.also_read);
    for (std::string other; others >> other;)
      if (name == other) return &row;
  }
  return nullptr;
}

std::string written(RoomEvent event, const std::string& room_id, const Record& record, double timestamp_ms) {
  return Record()
      .set("event", row_of(event).name)
      .set("room_id", room_id)
      .set("payload", outwards(row_of(event).message, record))
      .set("timestamp_ms", timestamp_ms)
      .written();
}

// What stands beside the payload counts too, where that lacks it.
static Record merged(const Record& frame) {
  if (!frame.has("payload")) return frame;
  Record all = frame.record("payload");
  for (const std::string& key : frame.keys())
    if (key != "payload" && !all.has(key.c_str())) all.set(key.c_str(), frame.value(key.c_str()));
  return all;
}

std::optional<RoomNews> read_news(const std::string& text) {
  const auto frame = Record::read(text);
  if (!frame || frame->kind(nullptr) != Record::RECORD) return {};
  const EventRow* row = find_event(trimmed(frame->text(frame->has("event") ? "event" : "type")));
  if (!row) return {};
  const Record record = inwards(row->message, merged(*frame));
  return RoomNews{
      .event = row->event,
      .room_id = trimmed(record.text("room_id")),
      .timestamp_ms = record.number("timestamp_ms", 0, 0, 9e15),
      .record = record};
}
