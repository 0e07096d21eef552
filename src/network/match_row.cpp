#include "network/match_row.h"

constexpr size_t MOST_KNOWN = 10'000;  // events. No match has as many, but a hostile server may never stop

MatchEvent match_event(const RoomNews& news) {
  const Record& record = news.record;
  return {
      .event = news.event,
      .payload = record,
      .turn_number = int(record.number("turn_number", 0, 0, 1'000'000)),
      .player_id = trimmed(record.text("player_id")),
      .timestamp_ms = news.timestamp_ms,
      .force_local = record.flag("force_local", false)};
}

std::string written(const MatchEvent& event, const std::string& room_id) {
  Record payload = event.payload;
  payload.set("turn_number", event.turn_number);
  if (!event.player_id.empty()) payload.set("player_id", event.player_id);
  if (event.force_local) payload.set("force_local", true);
  return written(event.event, room_id, payload, event.timestamp_ms);
}

MatchRow::MatchRow(std::string player_id, Send send, bool server_keeps_row)
    : _player_id(std::move(player_id)), _send(std::move(send)), _server_keeps_row(server_keeps_row) {}

void MatchRow::say(RoomEvent event, const Record& payload, int64_t now_ms) {
  if (_is_alone) return;
  _latest_ms = std::max(now_ms, _latest_ms + 1);
  const MatchEvent said = {
      .event = event,
      .payload = payload,
      .turn_number = _turn,
      .player_id = _player_id,
      .timestamp_ms = _latest_ms};
  _said.push_back(said);
  if (event == RoomEvent::SHOT_FIRED) _last_shot_turn = _turn;
  // A result holds for its sender, too, when it comes back in the row. All else has happened here already.
  if (event != RoomEvent::SHOT_RESOLUTION)
    _known.insert(said.stamp());
  else if (!_server_keeps_row)
    hear(said);
  if (!_must_resend) _send(said);  // or a result would overtake a shot that was lost
}

// Another server may count no turns, tell twice whose turn it is, and name neither sender nor time.
void MatchRow::hear(const MatchEvent& said) {
  MatchEvent event = said;
  if (!_server_keeps_row && event.turn_number == 0) {
    const int seat = int(event.payload.number("next_slot_idx", -1, -1, SEATS));
    const bool is_new = event.event == RoomEvent::TURN_CHANGED && std::exchange(_on_turn, seat) != seat;
    event.turn_number = _newest_turn + is_new;
    event.force_local |= event.event == RoomEvent::MATCH_SNAPSHOT;
  }
  if (event.event == RoomEvent::SHOT_RESOLUTION) _on_turn = -1;
  _latest_ms = std::max(_latest_ms, event.timestamp_ms);
  if (event.event == RoomEvent::MATCH_SNAPSHOT) return hear_snapshot(event);
  if (_known.size() >= MOST_KNOWN) _known.clear();
  const bool has_stamp = _server_keeps_row || !event.player_id.empty();
  if (has_stamp && !_known.insert(event.stamp()).second) return;
  // A turn has one shot. If two phones have fired for the same seat, each sees its own: the result or a
  // snapshot will say which one counts.
  if (event.event == RoomEvent::SHOT_FIRED &&
      std::exchange(_last_shot_turn, event.turn_number) == event.turn_number)
    return;
  if (event.event == RoomEvent::TURN_CHANGED) {
    _newest_turn = std::max(_newest_turn, event.turn_number);
    _said.clear();
  }
  _waiting.push_back(std::move(event));
}

// A phone that knows this turn already needs no snapshot, unless it has played alone or was refused.
void MatchRow::hear_snapshot(const MatchEvent& event) {
  const bool is_known = event.turn_number == _newest_turn;
  if (event.force_local || !is_known) _said.clear();
  if (event.force_local || !is_known || _is_alone) {
    _waiting = {event};
    _known.clear();
    _last_shot_turn = 0;
    _newest_turn = event.turn_number;
  }
  if (!std::exchange(_must_resend, false)) return;
  for (const MatchEvent& said : std::vector(_said)) _send(said);
}

std::optional<MatchEvent> MatchRow::next_event() {
  if (_waiting.empty()) return {};
  const MatchEvent event = _waiting.front();
  _waiting.pop_front();
  if (event.event == RoomEvent::MATCH_SNAPSHOT) _is_alone = false;
  if (event.event == RoomEvent::MATCH_SNAPSHOT || event.event == RoomEvent::TURN_CHANGED)
    _turn = event.turn_number;
  return event;
}

void MatchRow::come_back() {
  _must_resend = _server_keeps_row;
}

void MatchRow::play_alone() {
  _is_alone = true;
  _waiting.clear();
}
