#include "network/room_link.h"

constexpr const char* GLOBAL_CHAT = "global_lobby";
constexpr const char* NO_CONNECTION =
    "Sem conexão com o servidor Orvalis. Verifique sua internet e tente novamente.";
constexpr Seconds FIRST_PAUSE = 3.5, LONGEST_PAUSE = 60;

enum Goodbye { NO_SESSION = 4401, NO_SEAT = 4404, TOO_OLD = 4426 };  // after which nobody tries again

RoomLink::RoomLink(Surroundings around) : Living(around.schedule), _around(around) {
  listen(around.account.leaves, [this] { leave(); });
  listen(around.device.background, [this](bool is_away) {
    if (!is_away && _where == CUT_OFF) _coming_back = come_back();
  });
}

void RoomLink::be(Where where) {
  _where = where;
  changed();
}

// What the player says of himself

PlayerIdentity RoomLink::me() const {
  const Session::Holder& holder = _around.account.holder();
  const bool is_known = _around.account.is_signed_in();
  return {_around.api.ids().account, _around.game.player_nickname, is_known ? holder.email : ""};
}

Record RoomLink::identity() const {
  const PlayerIdentity me = this->me();
  const GlobalGame& game = _around.game;
  const Profile& profile = game.profile();
  const std::string nickname = !me.nickname.empty() ? me.nickname : me.email.substr(0, me.email.find('@'));
  const char* second = profile.get_secondary_character()->id;
  const auto deck = BattleItems::texts_of(profile.equipped_battle_items);
  Record outfit = Cosmetics::write_loadout(game.get_equipped_avatar());
  outfit.set("secondary_vehicle_id", second).set("battle_items", deck);
  return Record()
      .set("display_name", nickname.empty() ? SOMEBODY : nickname)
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
  const int size = std::clamp(wish.team_size.value_or(match.match_team_size), 1, TEAM_SEATS);
  Record record = identity();
  if (wish.kind == RoomWish::BY_NUMBER) {
    std::string target = trimmed(wish.target);
    if (target.starts_with('#')) target.erase(0, 1);
    const bool is_number = !target.empty() && target.find_first_not_of("0123456789") == target.npos;
    if (is_number) record.set("room_number", std::strtod(target.c_str(), nullptr));
    return record.set("room_target", target).set("password", wish.pin);
  }
  record.set("team_size", size).set("mode", format_text("{}v{}", size, size));
  record.set("map_id", match.selected_map);
  record.set("rule_mode", name_of(wish.rules.value_or(match.match_rule_mode)));
  if (wish.kind == RoomWish::NEW_ROOM) {
    if (!trimmed(wish.name).empty()) record.set("name", trimmed(wish.name));
    record.set("is_private", !trimmed(wish.pin).empty());
    if (!trimmed(wish.pin).empty()) record.set("pin", trimmed(wish.pin));
  } else if (
      !profile.active_online_room_id.empty() &&
      _around.device.wall_clock() - double(profile.active_online_room_ts) <= IS_RECENT) {
    record.set("force_new", false).set("preferred_room_id", profile.active_online_room_id);
  }
  return record;
}

// Into a room

inside::Later<RoomList> RoomLink::list_open_rooms() {
  return inside::Later<RoomList>([this](auto answer) { ask_for_rooms(answer); });
}

Task RoomLink::ask_for_rooms(std::function<void(RoomList)> answer) {
  if (!_around.settings.plays_online()) co_return answer({.refusal = NO_CONNECTION});
  const Answer reply = co_await _around.api.ask(Route::LIST_ROOMS);
  if (!reply.ok)
    co_return answer({.refusal = reply.status ? reply.reason("Falha ao consultar salas.") : NO_CONNECTION});
  RoomList list;
  for (const Record& room : reply.data.list("rooms", 200))
    if (room.kind(nullptr) == Record::RECORD)
      list.rooms.push_back(read_listed_room(room, int(list.rooms.size())));
  answer(std::move(list));
}

inside::Later<RoomAnswer> RoomLink::enter(RoomWish wish) {
  return inside::Later<RoomAnswer>([this, wish](Answering answer) { ask_for_room(wish, ++_wishes, answer); });
}

static Route route_of(RoomWish::Kind kind) {
  switch (kind) {
    case RoomWish::NEW_ROOM:
      return Route::CREATE_ROOM;
    case RoomWish::BY_NUMBER:
      return Route::JOIN_ROOM;
    case RoomWish::LAST_ROOM:
      return Route::LAST_ROOM;
    default:
      return Route::MATCHMAKE;
  }
}

static std::string refusal_of(RoomWish::Kind kind, const Answer& reply) {
  if (kind == RoomWish::QUICK_MATCH || kind == RoomWish::LAST_ROOM) return "";
  if (!reply.status) return NO_CONNECTION;
  return reply.reason(
      kind == RoomWish::NEW_ROOM ? "Falha ao criar sala na VPS." : "Sala não encontrada ou senha incorreta.");
}

static bool is_found(const Record& last_room) {
  return last_room.flag("found", false) || last_room.flag("has_active_room", false) ||
         last_room.flag("can_reconnect", false);
}

Task RoomLink::ask_for_room(RoomWish wish, int number, Answering answer) {
  const bool is_any = wish.kind == RoomWish::QUICK_MATCH || wish.kind == RoomWish::NEW_ROOM;
  if (wish.kind == RoomWish::BY_NUMBER && trimmed(wish.target).empty())
    co_return answer({.refusal = "Informe o código ou número da sala para entrar."});
  if (!_around.settings.knows_server() || (!_around.settings.plays_online() && is_any)) {
    if (is_any) be(WITH_BOTS);
    co_return answer({.refusal = wish.kind == RoomWish::QUICK_MATCH ? "" : NO_CONNECTION});
  }
  while (_leaving) co_await next_frame(REAL);  // or the room that he leaves would be found again

  std::string id = GLOBAL_CHAT;
  Record room, question = identity();
  if (wish.kind != RoomWish::CHAT) {
    question = wish.kind == RoomWish::LAST_ROOM ? Record().set("nickname", question.text("display_name"))
                                                : wish_record(wish);
    const Answer reply = co_await _around.api.ask(route_of(wish.kind), question);
    room = reply.data.has("room") ? reply.data.record("room") : reply.data;
    id = trimmed(reply.data.text("room_id", room.text("room_id").c_str()));
    const bool is_granted =
        reply.ok && !id.empty() && (wish.kind != RoomWish::LAST_ROOM || is_found(reply.data));
    if (!is_granted) {
      if (number == _wishes && wish.kind == RoomWish::QUICK_MATCH) be(WITH_BOTS);
      co_return answer(
          {.gave_up_seat = reply.data.flag("abandoned", false), .refusal = refusal_of(wish.kind, reply)});
    }
    if (reply.data.has("assigned_slot_idx"))
      room.set("assigned_slot_idx", reply.data.value("assigned_slot_idx"));
  }
  if (number != _wishes) {  // he has wished for something else meanwhile
    if (wish.kind != RoomWish::CHAT) give_back(id, false);
    co_return answer({});
  }

  if (_where == IN_ROOM || _where == CUT_OFF) forget_room();
  _where = NOWHERE;
  _coming_back.stop();
  _room_id = id;
  _joined_as = wish.kind == RoomWish::LAST_ROOM ? identity() : question;
  open_socket();
  co_await _socket_settled;
  if (number != _wishes) {
    if (wish.kind != RoomWish::CHAT && id != _room_id) give_back(id, false);
    co_return answer({});
  }
  if (!_is_open) {
    if (wish.kind != RoomWish::CHAT) give_back(id, false);
    _room_id.clear();
    be(wish.kind == RoomWish::QUICK_MATCH ? WITH_BOTS : NOWHERE);
    co_return answer({.refusal = wish.kind == RoomWish::QUICK_MATCH ? "" : NO_CONNECTION});
  }
  if (wish.kind == RoomWish::CHAT) {
    be(IN_CHAT);
    co_return answer({.entered = true});
  }
  _around.game.next_match.is_tutorial_match = false;
  _around.game.set_active_online_room(id);
  _where = IN_ROOM;
  room.keys().empty() ? changed() : merge(room);
  const std::string status = upper_case(trimmed(room.text("status")));
  answer({.entered = true, .is_playing = status == "IN_PROGRESS" || status == "PLAYING"});
}

// The socket

void RoomLink::open_socket() {
  _is_open = false;
  _socket = _around.api.open_room(_room_id);
  listen(_socket->opened, [this] {
    _is_open = true;
    send(RoomEvent::JOIN_ROOM, _joined_as);
    _socket_settled();
  });
  listen(_socket->received, [this](const std::string& frame) { take(frame); });
  listen(_socket->closed, [this](int code, const std::string& reason) {
    if (code != 1000)
      _around.log.failure(
          "/ws/room/" + _room_id,
          {},
          format_text("WebSocket encerrado (code={}, reason={})", code, reason),
          code);
    lose_socket(code);
  });
}

void RoomLink::lose_socket(int code) {
  const bool was_open = std::exchange(_is_open, false);
  _socket_settled();
  if (!was_open && !_coming_back.running()) return;  // whoever wished for it gives the seat back
  if (code == NO_SESSION || code == NO_SEAT || code == TOO_OLD) {
    _coming_back.stop();
    forget_room();
    be(NOWHERE);
  } else if (was_open) {
    if (_where == IN_ROOM) be(CUT_OFF);
    _coming_back = come_back();
  }
}

Task RoomLink::come_back() {
  for (Seconds pause = FIRST_PAUSE; !_room_id.empty(); pause = std::min(1.5 * pause, LONGEST_PAUSE)) {
    open_socket();
    co_await _socket_settled;
    if (_is_open) {
      if (_where == CUT_OFF) be(IN_ROOM);
      co_return;
    }
    co_await seconds(pause, REAL);
  }
}

// Out of it

void RoomLink::forget_room() {
  _room_id.clear();
  _row.clear();
  _socket = nullptr;  // which first sends what it was given
  _is_open = false;
  _around.game.clear_active_online_room();
}

void RoomLink::leave(bool match_already_finished) {
  ++_wishes;
  _coming_back.stop();
  const std::string id = _room_id;
  const bool was_in_room = _where == IN_ROOM || _where == CUT_OFF;
  if (_is_open && was_in_room)
    send(
        RoomEvent::LEAVE_ROOM,
        Record().set("room_id", id).set("match_already_finished", match_already_finished));
  if (was_in_room) give_back(id, match_already_finished);
  if (was_in_room)
    forget_room();
  else
    _room_id.clear(), _socket = nullptr, _is_open = false;
  _socket_settled();
  be(NOWHERE);
}

Task RoomLink::give_back(std::string room_id, bool match_already_finished) {
  ++_leaving;
  const Finally done([this] { --_leaving; });
  co_await _around.api.ask(
      Route::LEAVE_ROOM,
      Record().set("room_id", room_id).set("match_already_finished", match_already_finished));
}

// Without a socket the request alone tells it; in a running match, too, that means he has given up.
void RoomLink::abandon() {
  if (_is_open && _where == IN_ROOM)
    send(
        RoomEvent::ABANDON_MATCH,
        Record()
            .set("slot_idx", int(_around.game.next_match.local_player_slot_idx))
            .set("reason", "voluntary_abandon")
            .set("penalty_applied_client", true));
  leave();
}

// Saying

void RoomLink::send(RoomEvent event, const Record& record) {
  if (event == RoomEvent::KICK_PLAYER) ask_too(Route::KICK_PLAYER, record);
  if (event == RoomEvent::RETURN_TO_LOBBY) ask_too(Route::REMATCH, record);
  if (event == RoomEvent::MATCH_OVER) ask_too(Route::FINISH_MATCH, record);
  if (!_is_open) return;
  _stamp = std::max(_stamp + 1, int64_t(now(REAL) * 1000));
  _socket->send(written(event, _room_id, signed_by(row_of(event).asker, _around.api.ids(), record), _stamp));
}

Task RoomLink::ask_too(Route route, Record record) {
  if (_where != IN_ROOM && _where != CUT_OFF) co_return;
  const std::string id = _room_id;
  const Answer reply = co_await _around.api.ask(route, record.set("room_id", id));
  if (reply.ok && reply.data.kind("room") == Record::RECORD && id == _room_id)
    merge(reply.data.record("room"));
}

// Hearing

void RoomLink::merge(const Record& room) {
  const std::string id = trimmed(room.text("room_id"));
  if (_where != IN_ROOM || room.keys().empty() || (!id.empty() && id != _room_id)) return;
  _around.game.apply_vps_room_participants(room, me());
  changed();
}

void RoomLink::take(const std::string& frame) {
  const auto news = read_news(frame, TO_GAME);
  if (!news) {  // whatever it is, it may hold a secret
    _around.log.failure(
        "/ws/room/" + _room_id, Record().set("length", int(frame.size())), "Pacote WebSocket desconhecido");
    return;
  }
  _stamp = std::max(_stamp, news->timestamp_ms);
  const bool is_elsewhere = !news->room_id.empty() && news->room_id != _room_id;
  if (is_elsewhere && news->event != RoomEvent::SESSION_KICKED_OTHER_DEVICE) return;
  take_news(*news);
}

static std::optional<Seat> seat_of(const NextMatch& match, const std::string& id) {
  for (const Seat seat : ALL_SEATS)
    if (is_same_device(id, match.seats[seat].device_id)) return seat;
  return {};
}

void RoomLink::take_news(const RoomNews& news) {
  const Record& record = news.record;
  const Record room = record.kind("room") == Record::RECORD ? record.record("room") : Record();
  const std::string mine = _around.api.ids().account;
  switch (news.event) {
    case RoomEvent::ROOM_JOINED:
    case RoomEvent::ROOM_UPDATED:
    case RoomEvent::TEAM_SWITCHED:
      return merge(room.keys().empty() ? record : room);
    case RoomEvent::ROOM_RETURNED_TO_LOBBY:
      _row.clear();
      merge(room.keys().empty() ? record : room);
      return rematch_ready();
    case RoomEvent::LOADOUT_UPDATE: {
      if (!room.keys().empty()) return merge(room);
      NextMatch& match = _around.game.next_match;
      auto sender = seat_of(match, trimmed(record.text("player_id")));
      if (!sender) sender = find_seat(int(record.number("slot_idx", -1, -1, SEATS)));
      if (sender) merge_loadout(match, record, *sender, match.local_player_slot_idx);
      return changed();
    }
    case RoomEvent::PLAYER_KICKED:
      if (!record.flag("is_self", false) && !is_same_device(trimmed(record.text("target_player_id")), mine))
        return merge(room);
      ++_wishes;
      forget_room();
      be(NOWHERE);
      return kicked();
    case RoomEvent::TEAM_SWITCH_DENIED: {
      const std::string reason = trimmed(record.text("reason"));
      const bool is_full = reason.empty() || reason.find(' ') == reason.npos;  // a word for machines
      return refused(is_full ? "⚠️ Time oposto já está completo!" : "⚠️ " + reason);
    }
    case RoomEvent::MATCH_START_REJECTED:
      merge(room);
      return refused("⚠️ " + trimmed(record.text("reason", "Partida recusada pelo servidor.")));
    case RoomEvent::SESSION_KICKED_OTHER_DEVICE:
      return _around.account.session_kicked_other_device(record);
    case RoomEvent::FORCE_UPDATE_REQUIRED:
      return _around.api.update_required(record);
    case RoomEvent::ERROR:
      return _around.log.failure("/ws/room/" + _room_id, {}, trimmed(record.text("reason")));
    case RoomEvent::PONG:
      return;
    default:
      break;
  }
  merge(room);
  if (!row_of(news.event).waits) return heard(news.event, record);
  _row.push_back(news);
  const bool returns = _around.game.is_in_match();  // then it's the match that he is in
  if (news.event == RoomEvent::MATCH_STARTED && !returns) match_started();
}

std::optional<RoomNews> RoomLink::next_event() {
  if (_row.empty()) return {};
  const RoomNews next = std::move(_row.front());
  _row.pop_front();
  return next;
}
