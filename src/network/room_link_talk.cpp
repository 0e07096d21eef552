#include "network/room_link.h"

// What the player says in his room, and what he hears there.

using enum RoomEvent;

constexpr Seconds CHOICES_ARE_KNOWN_AFTER = 3;  // to the room, even on a slow network
constexpr size_t MOST_WAITING = 2 << 20;        // bytes in a match's row: honest servers send a hundredth

// What he chooses

void RoomLink::choose(const RoomChoices& newer) {
  _chosen.add(newer);
  _chosen.apply_to(_around.game.next_match);
  _around.game.sync_bots_to_human_average_level();
  if (_where == IN_ROOM && !_around.game.is_in_match()) tell_loadout();
  changed();
}

void RoomLink::tell_loadout() {
  const PlayerIds ids = _around.api.ids();
  _introduction = RoomWords::with(_introduction, RoomWords::identity(_around.game, ids));
  say(LOADOUT_UPDATE, RoomWords::loadout(_around.game, ids));
  _forgetting_choices = after(CHOICES_ARE_KNOWN_AFTER, [this] { _chosen = {}; }, REAL);
}

// A new mobile or hat is told to the room, wherever it was chosen. What the room itself decides isn't: if the
// phone repeated that, older news would never end.
void RoomLink::tell_if_changed() {
  if (_where != IN_ROOM || _around.game.is_in_match()) return;
  const Record now = RoomWords::with(_introduction, RoomWords::identity(_around.game, _around.api.ids()));
  if (now.written() != _introduction.written()) tell_loadout();
}

// Saying

void RoomLink::send(RoomEvent event, const Record& record) {
  switch (event) {
    case START_MATCH: {
      const auto chance = int64_t(_around.device.wall_clock() * 1000);
      const Record request = RoomWords::match_request(record, _around.game, _around.api.ids(), chance);
      _around.game.next_match.online_spawn_x_list = request.numbers("spawn_x_list", SEATS);
      return say(event, request);
    }
    case SWITCH_TEAM:
      return say(event, Record().set("room_id", _room_id));
    case KICK_PLAYER:
      if (trimmed(record.text("target_player_id")).empty())
        return refused("Sala ou jogador alvo inválido para expulsão.");
      say(event, record);
      return (void)ask_too(Route::KICK_PLAYER, record, "Não foi possível expulsar o jogador.");
    case RETURN_TO_LOBBY:
      // Otherwise the next news of his outfit would say that he's still ready. A host can't choose that, so
      // it's set here, too: he may only stand in for the room's owner.
      _around.game.next_match.local_player().is_ready = false;
      choose({.is_ready = false});
      say(event, Record().set("room_id", _room_id));
      return (void)ask_too(Route::REMATCH, {}, "Falha ao reiniciar sala.");
    case MATCH_OVER:
      say(event, Record(record).set("room_id", _room_id));
      return (void)ask_too(Route::FINISH_MATCH, record, "");
    default:
      return row_of(event).waits ? _row.say(event, record, int64_t(now(REAL) * 1000)) : say(event, record);
  }
}

void RoomLink::say(RoomEvent event, const Record& record) {
  if (!_is_open) return;
  _latest_ms = std::max(_latest_ms + 1, int64_t(now(REAL) * 1000));
  _socket->send(
      written(event, _room_id, signed_by(row_of(event).asker, _around.api.ids(), record), _latest_ms));
}

// What was said by the socket holds, whatever comes of the request. If the room has told of its seats since,
// the answer's record of it is older, and doesn't count.
Task RoomLink::ask_too(Route route, Record question, std::string trouble) {
  if (_where != IN_ROOM && _where != CUT_OFF) co_return;
  const std::string id = _room_id;
  const bool was_said = _is_open;
  const int updates = _room_updates;
  const Answer reply = co_await _around.api.ask(route, question.set("room_id", id));
  if (id != _room_id) co_return;
  const bool has_room = reply.data.kind("room") == Record::RECORD;
  if (has_room && updates == _room_updates) merge(reply.data.record("room"));
  if (reply.ok && route == Route::REMATCH) rematch_ready();
  if (!reply.ok && !was_said && !trouble.empty()) refused(reply.reason(trouble));
}

MatchRow RoomLink::new_row(bool server_keeps_it) {
  return {
      _around.api.ids().account,
      [this](const MatchEvent& event) {
        if (_is_open) _socket->send(written(event, _room_id));
      },
      server_keeps_it};
}

// Hearing

bool RoomLink::apply(const Record& room) {
  const std::string id = trimmed(room.text("room_id"));
  if (_where != IN_ROOM || room.keys().empty() || (!id.empty() && id != _room_id)) return false;
  ++_room_updates;
  _around.game.apply_vps_room_participants(room, me());
  _chosen.apply_to(_around.game.next_match);
  return true;
}

void RoomLink::merge(const Record& room) {
  if (apply(room)) changed();
}

// Only its length is logged, since it may hold a secret.
void RoomLink::log_unknown(const std::string& frame) const {
  const auto packet = Record::read(frame);
  const bool is_packet = packet && packet->kind(nullptr) == Record::RECORD;
  const std::string event = is_packet ? packet->text(packet->has("event") ? "event" : "type", "", 40) : "";
  _around.log.failure(
      "/ws/room/" + _room_id,
      Record().set("length", int(frame.size())),
      is_packet ? format_text("Evento WebSocket desconhecido recebido: '{}'", event)
                : "Pacote WebSocket JSON malformado: " + NetworkLog::fault_in(frame));
}

void RoomLink::receive(const std::string& frame) {
  const auto news = read_news(frame, TO_GAME);
  if (!news) return log_unknown(frame);
  _latest_ms = std::max(_latest_ms, news->timestamp_ms);
  const bool is_elsewhere = !news->room_id.empty() && news->room_id != _room_id;
  if (is_elsewhere && news->event != SESSION_KICKED_OTHER_DEVICE) return;
  if (_row.is_empty()) _waiting_bytes = 0;
  if (row_of(news->event).waits) _waiting_bytes += frame.size();
  handle(*news);
  if (_waiting_bytes <= MOST_WAITING) return;
  // A hostile server would fill the phone's memory. From ours, a new connection gets a snapshot, and the
  // match goes on.
  _row.play_alone();
  renew_connection();
}

static std::optional<Seat> seat_of(const NextMatch& match, const std::string& id) {
  for (const Seat seat : ALL_SEATS)
    if (is_same_device(id, match.seats[seat].device_id)) return seat;
  return {};
}

static std::string why_switch_was_denied(const Record& record) {
  const std::string reason = trimmed(record.text("reason")), word = lower_case(reason);
  for (const char* full : {"", "opposite_team_full", "team_full", "full", "time_cheio", "no_free_slot"})
    if (word == full) return "⚠️ Time oposto já está completo!";
  return reason.find("⚠️") == reason.npos ? "⚠️ " + reason : reason;
}

void RoomLink::handle(const RoomNews& news) {
  const Record& record = news.record;
  const Record room = record.kind("room") == Record::RECORD ? record.record("room") : Record();
  switch (news.event) {
    case ROOM_JOINED:
    case ROOM_UPDATED:
    case TEAM_SWITCHED:
      return merge(room.keys().empty() ? record : room);
    case ROOM_RETURNED_TO_LOBBY:
      forget_match();  // what still waits in the row is heard to its end
      if (_pending_seat) _pending_seat->is_playing = false;
      merge(room.keys().empty() ? record : room);
      return rematch_ready();
    case LOADOUT_UPDATE: {
      if (!room.keys().empty()) return merge(room);
      const std::string id = trimmed(record.text(record.has("player_id") ? "player_id" : "device_id"));
      if (is_same_device(id, _around.api.ids().account)) return;  // some return to him what he has said
      NextMatch& match = _around.game.next_match;
      auto sender = seat_of(match, id);
      if (!sender) sender = read_seat(record, "slot_idx");
      if (sender) merge_loadout(match, record, *sender, match.local_player_slot_idx);
      return changed();
    }
    case PLAYER_KICKED: {
      const std::string target = trimmed(record.text("target_player_id"));
      const bool is_me = record.flag("is_self", false) || is_same_device(target, _around.api.ids().in_rooms);
      if (!is_me) return merge(room);
      stay();
      _around.game.clear_active_online_room();
      move_to(NOWHERE);
      _farewell = "⚠️ O líder da sala expulsou você.";
      return kicked();
    }
    case TEAM_SWITCH_DENIED:
      return refused(why_switch_was_denied(record));
    case MATCH_START_REJECTED: {
      merge(room);
      const std::string reason = trimmed(record.text("reason"));
      return refused("⚠️ " + (reason.empty() ? "Partida recusada pelo servidor." : reason));
    }
    case MATCH_STARTED:
      merge(room);
      return begin_match(record);
    case SESSION_KICKED_OTHER_DEVICE:
      return _around.account.session_kicked_other_device(record);
    case FORCE_UPDATE_REQUIRED:
      return _around.api.update_required(record);
    case ERROR:
      return _around.log.failure(
          "/ws/room/" + _room_id, {}, trimmed(record.text("reason", "Erro WebSocket do servidor")));
    case PONG:
      return;
    default:
      return handle_match_news(news);
  }
}

// A phone that knows this match already goes on with it. Any other begins a new row.
void RoomLink::begin_match(const Record& start) {
  const auto seed = [](const Record& match) { return match.number("match_seed", 0, -9e15, 9e15); };
  if (is_match_known() && seed(_match_start) == seed(start)) return;
  _match_start = start;
  _is_missed = true;
  _chosen = {};
  const bool keeps_row = start.flag("keeps_row", false);
  _row = new_row(keeps_row);
  merge_match_start(_around.game.next_match, start);
  _around.game.next_match.kept_match = keeps_row ? int64_t(seed(start)) : 0;
  // Our server tells of the first turn as of any other. Other servers may tell of it only here.
  MatchEvent first = {.payload = start, .force_local = true};
  first.payload.set("next_slot_idx", start.value("active_slot_idx"));
  if (!keeps_row && start.kind("match_snapshot") == Record::RECORD) {
    first.event = MATCH_SNAPSHOT;
    first.payload = inwards(Message::SNAPSHOT, start.record("match_snapshot"));
    _row.hear(first);
  } else if (!keeps_row && start.has("active_slot_idx")) {
    _row.hear(first);
  }
  match_started();
}

// Some servers return to a player what he has said. Ours does so only with what waits in the row, which knows
// its own.
bool RoomLink::is_echo(const RoomNews& news) const {
  const Record& record = news.record;
  if (record.flag("force_local", false) || !(row_of(news.event).way & TO_SERVER)) return false;
  if (news.event == CHAT_MESSAGE) {
    const std::string sender = trimmed(record.text("sender_id"));
    const bool is_from_no_player = sender == "SYSTEM" || record.flag("is_system_broadcast", false);
    return !is_from_no_player && is_same_device(sender, _around.api.ids().in_rooms);
  }
  if (row_of(news.event).waits && _row.is_kept_by_server()) return false;
  const NextMatch& match = _around.game.next_match;
  const char* key = record.has("shooter_slot") ? "shooter_slot" : "slot_idx";
  const auto seat = read_seat(record, key);
  return seat && (seat == match.local_player_slot_idx ||
                  (match.is_local_player_room_host() && match.seats[*seat].is_bot));
}

void RoomLink::handle_match_news(const RoomNews& news) {
  if (is_echo(news)) return;
  if (row_of(news.event).message == Message::DEPARTURE) return handle_departure(news);
  const Record& record = news.record;
  const bool has_changed = record.kind("room") == Record::RECORD && apply(record.record("room"));
  if (row_of(news.event).waits)
    _row.hear(match_event(news));
  else
    heard(news.event, record);
  if (has_changed) changed();
}

// Who came or went

static std::optional<Seat> find_player(const NextMatch& match, const Record& record) {
  if (const auto seat = read_seat(record, "slot_idx")) return seat;
  if (const auto seat = seat_of(match, trimmed(record.text("device_id")))) return seat;
  const std::string name = trimmed(record.text("nickname"));
  for (const Seat seat : ALL_SEATS)
    if (!match.seats[seat].is_bot && match.seats[seat].nickname == name) return seat;
  return {};
}

void RoomLink::handle_departure(RoomNews news) {
  NextMatch& match = _around.game.next_match;
  Record& record = news.record;
  const std::optional<Seat> seat = find_player(match, record);
  if (seat && !record.has("nickname")) record.set("nickname", match.seats[*seat].nickname);
  const bool has_room = record.kind("room") == Record::RECORD && apply(record.record("room"));
  if (!seat) return has_room ? changed() : void();  // that could be anybody
  record.set("slot_idx", int(*seat));

  const bool is_cut_off = news.event == PLAYER_DISCONNECTED, is_back = news.event == PLAYER_RECONNECTED;
  if (!has_room) {
    match.seats[*seat].is_connected = is_back;
    match.seats[*seat].abandoned |= is_match_known() && !is_cut_off && !is_back;
    if (const auto host = read_seat(record, "new_host_slot_idx")) match.room_host_slot_idx = *host;
  }
  heard(news.event, record);
  if (row_of(news.event).waits) _row.hear(match_event(news));
  changed();
}

Attendance RoomLink::attendance() const {
  const NextMatch& match = _around.game.next_match;
  Attendance now = {.host = match.room_host_slot_idx};
  for (const Seat seat : ALL_SEATS) {
    const RosterEntry& entry = match.seats[seat];
    if (entry.abandoned)
      now.gone.add(seat);
    else if (!entry.is_bot && !entry.is_connected)
      now.missing.add(seat);
  }
  return now;
}
