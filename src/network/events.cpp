/*
 * Translates between room events and the frames of the socket, guided by one table with a row for
 * each event. `written` wraps a record into a frame under the row's own name. `read_news` finds
 * the row by a frame's name and the way it travels, and brings the record back under the leading
 * names. The way matters, since one name can mean different events in each direction.
 */
#include "network/events.h"

#include "catalogue/id.h"

using enum Message;
using enum Asker;

// Gives the last column of the table a name; rows without it keep the default, false.
constexpr bool WAITS = true;

// clang-format off
static constexpr EventRow ROWS[] = {
    {RoomEvent::JOIN_ROOM, "join_room", "", TO_SERVER, ROOM_WISH, GUEST},
    {RoomEvent::ROOM_JOINED, "room_joined", "global_lobby_connected"},
    {RoomEvent::ROOM_UPDATED, "room_updated", "room_state"},
    {RoomEvent::LOADOUT_UPDATE, "loadout_update", "loadout_updated", BOTH_WAYS, LOADOUT, ACCOUNT},
    {RoomEvent::SWITCH_TEAM, "switch_team", "", TO_SERVER, PLAIN, SEATED},
    {RoomEvent::TEAM_SWITCHED, "team_switched", "switch_team_ok"},
    {RoomEvent::TEAM_SWITCH_DENIED, "team_switch_denied", "switch_team_denied", TO_GAME, REFUSAL},
    {RoomEvent::CHAT_MESSAGE, "chat_message", "chat_received", BOTH_WAYS, CHAT_LINE, SPEAKING},
    {RoomEvent::KICK_PLAYER, "kick_player", "", TO_SERVER, KICK, SEATED},
    {RoomEvent::PLAYER_KICKED, "player_kicked", "kicked_from_room", TO_GAME, KICKED},
    {RoomEvent::LEAVE_ROOM, "leave_room", "", TO_SERVER, PLAIN, LEAVING},
    {RoomEvent::ABANDON_MATCH, "abandon_match", "", TO_SERVER, PLAIN, LEAVING},
    {RoomEvent::RETURN_TO_LOBBY, "return_to_lobby", "", TO_SERVER, PLAIN, ACCOUNT},
    {RoomEvent::ROOM_RETURNED_TO_LOBBY, "room_returned_to_lobby", "return_to_lobby rematch_ready room_rematch_ready"},
    {RoomEvent::START_MATCH, "start_match", "", TO_SERVER, MATCH_START, ACCOUNT},
    {RoomEvent::MATCH_START_REJECTED, "match_start_rejected", "", TO_GAME, REFUSAL},
    {RoomEvent::MATCH_STARTED, "match_started", "", TO_GAME, MATCH_START},
    {RoomEvent::AIM_UPDATE, "aim_update", "remote_aim_updated", BOTH_WAYS, AIM},
    {RoomEvent::MOVE_UPDATE, "move_update", "remote_player_moved player_moved", BOTH_WAYS, MOVE},
    {RoomEvent::ITEM_USED, "item_used", "remote_item_used", BOTH_WAYS, ITEM, NOBODY, WAITS},
    {RoomEvent::TAG_SWAP, "tag_swap", "remote_tag_swap", BOTH_WAYS, SWAP, NOBODY, WAITS},
    {RoomEvent::SHOT_FIRED, "shot_fired", "remote_shot_fired", BOTH_WAYS, SHOT, NOBODY, WAITS},
    {RoomEvent::SHOT_RESOLUTION, "shot_resolution", "remote_shot_resolution", BOTH_WAYS, PLAIN, NOBODY, WAITS},
    {RoomEvent::TURN_END, "turn_end", "", TO_SERVER},
    {RoomEvent::TURN_CHANGED, "turn_changed", "turn_end remote_turn_ended", TO_GAME, TURN, NOBODY, WAITS},
    {RoomEvent::MATCH_SNAPSHOT, "match_snapshot", "battle_snapshot state_snapshot", TO_GAME, SNAPSHOT, NOBODY, WAITS},
    {RoomEvent::MATCH_OVER, "match_over", "match_ended match_finished", BOTH_WAYS, MATCH_END, PLAYING, WAITS},
    {RoomEvent::PLAYER_DISCONNECTED, "player_disconnected", "", TO_GAME, DEPARTURE},
    {RoomEvent::PLAYER_RECONNECTED, "player_reconnected", "", TO_GAME, DEPARTURE},
    {RoomEvent::PLAYER_ABANDONED, "player_abandoned", "", TO_GAME, DEPARTURE, NOBODY, WAITS},
    {RoomEvent::PARTICIPANT_LEFT, "participant_left", "", TO_GAME, DEPARTURE, NOBODY, WAITS},
    {RoomEvent::SESSION_KICKED_OTHER_DEVICE, "session_kicked_other_device", "account_security_locked", TO_GAME, TAKEOVER},
    {RoomEvent::FORCE_UPDATE_REQUIRED, "force_update_required", "", TO_GAME, VERSION_POLICY},
    {RoomEvent::ERROR, "error", "", TO_GAME, REFUSAL},
    {RoomEvent::PONG, "pong", "heartbeat_ack"},
};
// clang-format on

static_assert(in_order(ROWS, &EventRow::event, ROOM_EVENTS));

// Uses the event as an index, which holds only while the rows stand in the order of the enum. The
// assertion above guards that.
const EventRow& row_of(RoomEvent event) {
  return ROWS[int(event)];
}

// Compares whole words between spaces: "player_moved" is found in "remote_player_moved
// player_moved", but "moved" isn't.
static bool is_one_of(std::string_view names, std::string_view name) {
  return std::ranges::any_of(
      names | std::views::split(' '), [&](const auto& each) { return std::ranges::equal(each, name); });
}

// The way is checked before the name, and the first fitting row wins. "turn_end" on its way to the
// server is TURN_END; on its way to the game that row is passed over, and TURN_CHANGED takes it by
// its other name. A name added to `also_read` must therefore not be in use by another row that
// goes the same way.
static const EventRow* find_event(const std::string& name, Way way) {
  for (const EventRow& row : ROWS)
    if ((row.way & way) && (name == row.name || is_one_of(row.also_read, name))) return &row;
  return nullptr;
}

// Writes the row's first name only; the others are understood when reading but never sent.
std::string written(RoomEvent event, const std::string& room_id, const Record& record, int64_t timestamp_ms) {
  Record payload = outwards(row_of(event).message, record);
  Record frame;
  // Copies from the payload after `outwards`, so these keys carry the same values in both places.
  // It has to be done before the payload is moved into the frame below.
  if (event == RoomEvent::ABANDON_MATCH)  // some look for them here
    for (const char* key : {"device_id", "slot_idx", "penalty_applied_client"})
      frame.set(key, payload.value(key));
  // The time goes as a double, which holds whole numbers exactly up to 2^53, about 9.007e15.
  return frame.set("event", row_of(event).name)
      .set("room_id", room_id)
      .set("payload", std::move(payload))
      .set("timestamp_ms", double(timestamp_ms))
      .written();
}

// Gives nothing for a text that can't be parsed, for one that isn't a record, and for a name that
// no row knows on this way.
std::optional<RoomNews> read_news(const std::string& text, Way way) {
  const auto frame = Record::read(text);
  if (!frame || frame->kind(nullptr) != Record::RECORD) return {};
  // "event" goes first; "type" is looked at only when that key is missing.
  const EventRow* row = find_event(trimmed(frame->text(frame->has("event") ? "event" : "type")), way);
  if (!row) return {};
  // Without a payload the frame itself is taken as the record, so flat frames are understood too.
  Record record = inwards(row->message, frame->has("payload") ? frame->record("payload") : *frame);
  // The payload has its leading names by now, so `has` compares with those and the payload wins
  // over the frame. Keys taken from the frame may still bear other names, which is why `inwards`
  // runs a second time; it has to bear its own output.
  if (frame->has("payload")) {  // what stands beside it counts too, where it lacks that
    for (const std::string& key : frame->keys())
      if (key != "payload" && !record.has(key.c_str())) record.set(key.c_str(), frame->value(key.c_str()));
    record = inwards(row->message, record);
  }
  // The room is read from the merged record, so a "room_id" is found in the payload or beside it.
  return RoomNews{
      .event = row->event,
      .room_id = trimmed(record.text("room_id")),
      .timestamp_ms = int64_t(frame->number("timestamp_ms", 0, 0, 9e15)),
      .record = record};
}
