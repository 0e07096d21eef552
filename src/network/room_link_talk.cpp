#include "network/room_link.h"
#include "profile/seat_names.h"
#include "world/rules/spawn_list.h"

// What the player says in his room, and what he hears there.

using enum RoomEvent;

constexpr Seconds HEARS_WITHIN = 3;  // what he says, the room

static Record with_defaults(Record defaults, const Record& record) {
  for (const std::string& key : record.keys()) defaults.set(key.c_str(), record.value(key.c_str()));
  return defaults;
}

// Of himself

PlayerIdentity RoomLink::me() const {
  const PlayerIds ids = _around.api.ids();
  return {ids.account, nickname(), ids.email};
}

std::string RoomLink::nickname() const {
  const std::string name = trimmed(_around.game.player_nickname), email = _around.api.ids().email;
  if (!is_nobodys_name(name) && name != SOMEBODY && name != "Jogador") return name;
  return email.empty() ? SOMEBODY : email.substr(0, email.find('@'));
}

Record RoomLink::identity() const {
  const GlobalGame& game = _around.game;
  const Profile& profile = game.profile();
  const char* second = profile.get_secondary_character()->id;
  const auto deck = BattleItems::texts_of(profile.equipped_battle_items);
  Record outfit = Cosmetics::write_loadout(game.get_equipped_avatar());
  outfit.set("secondary_vehicle_id", second).set("battle_items", deck);
  return Record()
      .set("display_name", nickname())
      .set("player_level", game.player_level())
      .set("selected_character", profile.selected_character->id)
      .set("secondary_vehicle_id", second)
      .set("battle_items", deck)
      .set("avatar_loadout", outfit);
}

Record RoomLink::wish_record(const RoomWish& wish) const {
  constexpr double IS_RECENT = 50;
  const NextMatch& match = _around.game.next_match;
  const Profile& profile = _around.game.profile();
  if (wish.kind == RoomWish::LAST_ROOM) return Record().set("nickname", nickname());
  Record record = identity();
  if (wish.kind == RoomWish::CHAT) return record;
  record.set("map_id", match.selected_map);
  if (wish.kind == RoomWish::BY_NUMBER) {
    std::string target = trimmed(wish.target);
    if (target.starts_with('#')) target.erase(0, 1);
    const bool is_number = !target.empty() && target.find_first_not_of("0123456789") == target.npos;
    if (is_number) record.set("room_number", std::strtod(target.c_str(), nullptr));
    return record.set("room_target", target).set("password", wish.pin);
  }
  const int size = std::clamp(wish.team_size.value_or(match.match_team_size), 1, TEAM_SEATS);
  record.set("team_size", size).set("mode", format_text("{}v{}", size, size));
  record.set("rule_mode", name_of(wish.rules.value_or(match.match_rule_mode)));
  const std::string name = trimmed(wish.name), pin = trimmed(wish.pin);
  const bool was_there = !profile.active_online_room_id.empty() &&
                         _around.device.wall_clock() - double(profile.active_online_room_ts) <= IS_RECENT;
  if (wish.kind == RoomWish::NEW_ROOM) {
    record.set("is_private", !pin.empty());
    if (!name.empty()) record.set("name", name);
    if (!pin.empty()) record.set("pin", pin);
  } else if (was_there) {
    record.set("force_new", false).set("preferred_room_id", profile.active_online_room_id);
  }
  return record;
}

Record RoomLink::loadout() const {
  const NextMatch& match = _around.game.next_match;
  const Record me = identity();
  Record record = Record()
                      .set("slot_idx", int(match.local_player_slot_idx))
                      .set("character_id", me.text("selected_character"))
                      .set("is_ready", match.local_player().is_ready)
                      .set("player_level", me.value("player_level"))
                      .set("avatar_loadout", me.record("avatar_loadout"));
  if (match.is_local_player_room_host())
    record.set("team_size", match.match_team_size)
        .set("map_id", match.selected_map)
        .set("rule_mode", name_of(match.match_rule_mode));
  return record;
}

void RoomLink::tell_loadout() {
  _joined_as = with_defaults(_joined_as, identity());
  say(LOADOUT_UPDATE, loadout());
  _being_heard = after(HEARS_WITHIN, [] {}, REAL);
}

// A new mobile or hat is everybody's news, wherever it was chosen. What the room decides is none of his: told
// back to it, its own older news would never end.
void RoomLink::tell_what_is_new() {
  if (_where != IN_ROOM || _around.game.is_in_match()) return;
  if (with_defaults(_joined_as, identity()).written() != _joined_as.written()) tell_loadout();
}

void RoomLink::choose(const RoomChoices& newer) {
  if (newer.team_size) _chosen.team_size = newer.team_size;
  if (newer.rule_mode) _chosen.rule_mode = newer.rule_mode;
  if (newer.map) _chosen.map = newer.map;
  if (newer.is_ready) _chosen.is_ready = newer.is_ready;
  choose_again();
  _around.game.sync_bots_to_human_average_level();
  if (_where == IN_ROOM && !_around.game.is_in_match()) tell_loadout();
  changed();
}

// Over what the room says, and by its rules: what he may not choose, or can't any more, is forgotten.
void RoomLink::choose_again() {
  NextMatch& match = _around.game.next_match;
  const auto by = [&](auto rule, auto& choice) {
    if (choice && !rule(match, match.local_player_slot_idx, *choice)) choice = {};
  };
  by(Rosters::set_team_size, _chosen.team_size);
  by(Rosters::set_rule_mode, _chosen.rule_mode);
  by(Rosters::select_map, _chosen.map);
  by(Rosters::set_ready, _chosen.is_ready);
}

Record RoomLink::match_request(const Record& wish) const {
  const NextMatch& match = _around.game.next_match;
  const Record me = identity();
  const Record ours = Record()
                          .set("slot_idx", int(match.local_player_slot_idx))
                          .set("map_id", match.selected_map)
                          .set("team_size", match.match_team_size)
                          .set("rule_mode", name_of(match.match_rule_mode))
                          .set("match_seed", double(match.online_match_seed))
                          .set("secondary_vehicle_id", me.value("secondary_vehicle_id"))
                          .set("battle_items", me.value("battle_items"));
  Record request = with_defaults(ours, inwards(Message::MATCH_START, wish));
  if (request.list("spawn_x_list").size() >= 2) return request;
  const auto seed = int64_t(request.number("match_seed", 0, -9e15, 9e15));
  const auto chance = int64_t(_around.device.wall_clock() * 1000);
  const int people = 2 * int(request.number("team_size", 1, 1, TEAM_SEATS));
  return request.set("spawn_x_list", generate_spawn_x_list(people, seed ? seed : chance));
}

// Saying

void RoomLink::send(RoomEvent event, const Record& record) {
  switch (event) {
    case START_MATCH: {
      const Record request = match_request(record);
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

// What the socket has said is done, whatever comes of the request.
Task RoomLink::ask_too(Route route, Record question, std::string trouble) {
  if (_where != IN_ROOM && _where != CUT_OFF) co_return;
  const std::string id = _room_id;
  const bool was_said = _is_open;
  const Answer reply = co_await _around.api.ask(route, question.set("room_id", id));
  if (id != _room_id) co_return;
  const bool has_room = reply.data.kind("room") == Record::RECORD;
  if (has_room) merge(reply.data.record("room"));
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
  _around.game.apply_vps_room_participants(room, me());
  if (!_being_heard.running()) _chosen = {};
  choose_again();
  return true;
}

void RoomLink::merge(const Record& room) {
  if (apply(room)) changed();
}

// Whatever it is, it may hold a secret.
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

void RoomLink::take(const std::string& frame) {
  const auto news = read_news(frame, TO_GAME);
  if (!news) return log_unknown(frame);
  _latest_ms = std::max(_latest_ms, news->timestamp_ms);
  const bool is_elsewhere = !news->room_id.empty() && news->room_id != _room_id;
  if (is_elsewhere && news->event != SESSION_KICKED_OTHER_DEVICE) return;
  take_news(*news);
}

static std::optional<Seat> seat_of(const NextMatch& match, const std::string& id) {
  for (const Seat seat : ALL_SEATS)
    if (is_same_device(id, match.seats[seat].device_id)) return seat;
  return {};
}

static std::string why_not_over_there(const Record& record) {
  const std::string reason = trimmed(record.text("reason")), word = lower_case(reason);
  for (const char* full : {"", "opposite_team_full", "team_full", "full", "time_cheio", "no_free_slot"})
    if (word == full) return "⚠️ Time oposto já está completo!";
  return reason.find("⚠️") == reason.npos ? "⚠️ " + reason : reason;
}

void RoomLink::take_news(const RoomNews& news) {
  const Record& record = news.record;
  const Record room = record.kind("room") == Record::RECORD ? record.record("room") : Record();
  switch (news.event) {
    case ROOM_JOINED:
    case ROOM_UPDATED:
    case TEAM_SWITCHED:
      return merge(room.keys().empty() ? record : room);
    case ROOM_RETURNED_TO_LOBBY:
      _match_start = Record();  // what still waits in the row is heard to its end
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
      ++_wishes;
      hang_up();
      _around.game.clear_active_online_room();
      be(NOWHERE);
      return kicked();
    }
    case TEAM_SWITCH_DENIED:
      return refused(why_not_over_there(record));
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
      return take_match(news);
  }
}

// Who has heard of this match goes on with it. Anybody else begins a new row.
void RoomLink::begin_match(const Record& start) {
  const auto seed = [](const Record& match) { return match.number("match_seed", 0, -9e15, 9e15); };
  if (is_match_known() && seed(_match_start) == seed(start)) return;
  _match_start = start;
  _chosen = {};
  _keeps_row = start.flag("keeps_row", false);
  _row = new_row(_keeps_row);
  merge_match_start(_around.game.next_match, start);
  _around.game.next_match.kept_match = _keeps_row ? int64_t(seed(start)) : 0;
  // Ours tells of the first turn as of any other.
  MatchEvent first = {.payload = start, .force_local = true};
  first.payload.set("next_slot_idx", start.value("active_slot_idx"));
  if (!_keeps_row && start.kind("match_snapshot") == Record::RECORD) {
    first.event = MATCH_SNAPSHOT;
    first.payload = inwards(Message::SNAPSHOT, start.record("match_snapshot"));
    _row.hear(first);
  } else if (!_keeps_row && start.has("active_slot_idx")) {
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
    const bool is_nobodys = sender == "SYSTEM" || record.flag("is_system_broadcast", false);
    return !is_nobodys && is_same_device(sender, _around.api.ids().in_rooms);
  }
  if (row_of(news.event).waits && _keeps_row) return false;
  const NextMatch& match = _around.game.next_match;
  const char* key = record.has("shooter_slot") ? "shooter_slot" : "slot_idx";
  const auto seat = read_seat(record, key);
  return seat && (seat == match.local_player_slot_idx ||
                  (match.is_local_player_room_host() && match.seats[*seat].is_bot));
}

void RoomLink::take_match(const RoomNews& news) {
  if (is_echo(news)) return;
  if (row_of(news.event).message == Message::DEPARTURE) return take_departure(news);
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

void RoomLink::take_departure(RoomNews news) {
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
