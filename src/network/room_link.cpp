#include "network/room_link.h"

namespace {

constexpr const char* GLOBAL_CHAT = "global_lobby";
constexpr Seconds BETWEEN_TRIES = 3.5, LONGEST_PAUSE = 60;
constexpr Seconds BETWEEN_FIRST_TRIES = 0.5, NOT_MISSED_YET = 3;  // in a match
constexpr Seconds MATCH_IS_TOLD_WITHIN = 3;                       // of joining it
constexpr Seconds LAST_ROOM_IS_SOUGHT = 6, BETWEEN_QUESTIONS = 1;

enum Goodbye { NO_SESSION = 4401, NO_SEAT = 4404, TOO_OLD = 4426 };  // after which nobody tries again

Route route_of(RoomWish::Kind kind) {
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

std::string refusal_of(RoomWish::Kind kind, const Answer& reply) {
  if (kind == RoomWish::QUICK_MATCH) return "";
  if (!reply.status) return NO_CONNECTION;
  if (kind == RoomWish::LAST_ROOM) return "";
  if (reply.status / 100 == 2) return reply.reason("Resposta inválida da VPS: room_id ausente.");
  return reply.reason(
      kind == RoomWish::NEW_ROOM ? "Falha ao criar sala na VPS." : "Sala não encontrada ou senha incorreta.");
}

int64_t match_in(const Record& record) {
  return int64_t(record.number("match_seed", 0, 0, 9e15));
}

struct Grant {
  std::string id;  // empty: none
  Record room;
  bool is_playing = false;
};

Grant read_grant(RoomWish::Kind kind, const Answer& reply) {
  const Record& data = reply.data;
  Grant grant = {.room = data.kind("room") == Record::RECORD ? data.record("room") : data};
  const std::string status = upper_case(trimmed(data.text("room_status", grant.room.text("status").c_str())));
  grant.is_playing = status == "IN_PROGRESS" || status == "PLAYING";
  bool is_granted = reply.ok;
  if (kind == RoomWish::LAST_ROOM) {
    bool is_found = false;
    for (const char* key : {"found", "has_active_room", "can_reconnect"}) is_found |= data.flag(key, false);
    is_granted &= is_found && data.has("room") && (grant.is_playing || status == "WAITING");
  }
  if (is_granted) grant.id = trimmed(data.text("room_id", grant.room.text("room_id").c_str()));
  for (const char* key : {"assigned_slot_idx", "match_snapshot"})
    if (data.has(key)) grant.room.set(key, data.value(key));
  return grant;
}

}  // namespace

RoomLink::RoomLink(Surroundings around) : Living(around.schedule), _around(around), _row(new_row(false)) {
  listen(around.account.leaves, [this] { leave(); });
  listen(around.account.signed_in, [this] { _left.clear(), _untold.clear(); });
  listen(around.device.background, [this](bool is_away) {
    if (!is_away && !_is_open && !_room_id.empty() && !_is_asking) _coming_back = come_back();
  });
  listen(around.game.inventory_or_loadout_changed, [this] { tell_what_is_new(); });
  listen(around.game.profile_stats_changed, [this](int, int, int, int) { tell_what_is_new(); });
}

void RoomLink::be(Where where) {
  _where = where;
  changed();
}

// Into a room

// Without a server, or a place on it, there are only bots.
bool RoomLink::may_ask(RoomWish::Kind kind) const {
  const bool is_certain_room = kind == RoomWish::BY_NUMBER || kind == RoomWish::LAST_ROOM;
  return _around.account.is_known_to_server() &&
         (is_certain_room ? _around.settings.knows_server() : _around.settings.plays_online());
}

inside::Later<RoomList> RoomLink::list_open_rooms() {
  return inside::Later<RoomList>([this](auto answer) { ask_for_rooms(answer); });
}

Task RoomLink::ask_for_rooms(std::function<void(RoomList)> answer) {
  if (!_around.settings.plays_online()) co_return answer({.refusal = "Cloud sync desativado."});
  const Answer reply = co_await _around.api.ask(Route::LIST_ROOMS);
  if (!reply.ok)
    co_return answer({.refusal = reply.status ? reply.reason("Falha ao consultar salas.") : NO_CONNECTION});
  RoomList list;
  for (const Record& room : reply.data.list("rooms", 10'000))
    if (room.kind(nullptr) == Record::RECORD)
      list.rooms.push_back(read_listed_room(room, int(list.rooms.size())));
  answer(std::move(list));
}

inside::Later<RoomAnswer> RoomLink::enter(RoomWish wish) {
  return inside::Later<RoomAnswer>([this, wish](Answering answer) {
    stay();
    wish.kind == RoomWish::LAST_ROOM ? ask_for_last_room(_wishes, answer)
                                     : ask_for_room(wish, _wishes, answer);
  });
}

void RoomLink::stay() {
  ++_wishes;
  if (_is_asking) _socket_settled();  // whoever is about to enter another room turns back
}

// A phone that wakes up needs a moment for its network. After a while he stays where he is, but nobody takes
// his seat.
Task RoomLink::ask_for_last_room(int number, Answering answer) {
  ++_unanswered;
  const Finally answered([this] { --_unanswered; });
  const auto give_up = [this, number] {
    if (number == _wishes && _where != IN_ROOM) stay();
  };
  const Task patience = after(LAST_ROOM_IS_SOUGHT, give_up, REAL);
  RoomAnswer got;
  do {
    got = co_await inside::Later<RoomAnswer>(
        [this, number](Answering bring) { ask_for_room({RoomWish::LAST_ROOM}, number, bring); });
    if (!got.refusal.empty()) co_await seconds(BETWEEN_QUESTIONS, REAL);
  } while (!got.refusal.empty() && number == _wishes);
  answer(got);
}

// One wish after the other, and each waits until he has left where he was: or the server would lead him back
// there, or give him a seat that nobody takes.
Task RoomLink::ask_for_room(RoomWish wish, int number, Answering answer) {
  ++_unanswered;
  const Finally answered([this] { --_unanswered; });
  const bool is_chat = wish.kind == RoomWish::CHAT, is_quick = wish.kind == RoomWish::QUICK_MATCH;
  const bool is_his_anyway = is_chat || wish.kind == RoomWish::LAST_ROOM;
  const auto fail = [this, answer, is_quick](RoomAnswer why) {
    if (is_quick) play_with_bots();
    answer(std::move(why));
  };
  if (wish.kind == RoomWish::BY_NUMBER && trimmed(wish.target).empty())
    co_return answer({.refusal = "Informe o código ou número da sala para entrar."});
  if (!may_ask(wish.kind)) co_return fail({.refusal = refusal_of(wish.kind, {})});

  while (number == _wishes && (_is_asking || _leaving)) co_await next_frame(REAL);
  if (number != _wishes) co_return answer({});
  _is_asking = true;
  const Finally done([this] { _is_asking = false; });
  for (const auto& [id, was_finished] : std::exchange(_untold, {})) co_await give_back(id, was_finished);
  if (!_untold.empty()) co_return fail({.refusal = refusal_of(wish.kind, {})});  // the server is still away

  const Record question = wish_record(wish);
  _chosen = {};  // it stands in there
  Grant grant = {.id = GLOBAL_CHAT};
  if (!is_chat) {
    const Answer reply = co_await _around.api.ask(route_of(wish.kind), question);
    grant = read_grant(wish.kind, reply);
    const bool gave_up_seat = reply.data.flag("abandoned", false) &&
                              _around.game.claim_turn(match_in(reply.data), GlobalGame::MATCH_END);
    if (gave_up_seat) _around.game.apply_match_abandon_penalty();
    const bool has_given_up = grant.is_playing && _around.game.has_ended(match_in(grant.room));
    const bool has_left = wish.kind == RoomWish::LAST_ROOM && (_left.contains(grant.id) || has_given_up);
    if (!grant.id.empty() && (has_left || (number != _wishes && !is_his_anyway))) give_back(grant.id, false);
    if (number != _wishes || has_left) co_return answer({.gave_up_seat = gave_up_seat});
    if (grant.id.empty())
      co_return fail({.gave_up_seat = gave_up_seat, .refusal = refusal_of(wish.kind, reply)});
  }

  if (is_chat && (_where == IN_ROOM || _where == CUT_OFF)) depart(RoomEvent::LEAVE_ROOM, {}, false);
  hang_up();
  _where = NOWHERE;
  _room_id = grant.id;
  _joined_as = question;
  _match_start = Record();
  open_socket();
  co_await _socket_settled;
  if (number != _wishes || !_is_open) {
    if (_room_id == grant.id) hang_up();
    if (!is_his_anyway) give_back(grant.id, false);
    if (number != _wishes) co_return answer({});
    be(NOWHERE);
    co_return fail({.refusal = is_quick ? "" : NO_CONNECTION});
  }
  if (is_chat) {
    be(IN_CHAT);
    co_return answer({.entered = true});
  }

  _left.erase(grant.id);
  _around.game.next_match.is_tutorial_match = false;
  _around.game.set_active_online_room(grant.id);
  _around.game.apply_vps_room_participants(grant.room, me());
  _where = IN_ROOM;
  choose({});  // again, what he has chosen meanwhile
  // The room tells of its match in a moment. Another server's may not: then it's as the reply says.
  const auto waits = [&] { return grant.is_playing && number == _wishes && !is_match_known(); };
  for (Seconds waited = 0; waits() && waited < MATCH_IS_TOLD_WITHIN;) waited += co_await next_frame(REAL);
  if (number != _wishes) {  // he has turned back at the last moment
    if (_room_id == grant.id) hang_up(), be(NOWHERE);
    co_return answer({});
  }
  if (waits() && _where == IN_ROOM) begin_match(grant.room);
  answer({.entered = true, .is_playing = grant.is_playing});
}

// The socket

void RoomLink::open_socket() {
  _is_open = false;
  _around.log.info(
      "/ws/room/" + _room_id,
      _where == CUT_OFF ? "Iniciando reconexão automática de WebSocket" : "Conectando ao WebSocket da sala",
      Record().set("room_id", _room_id).set("player_id", _around.api.ids().in_rooms));
  _socket = _around.api.open_room(_room_id);
  listen(_socket->opened, [this] {
    _is_open = true;
    const bool was_cut_off = _where == CUT_OFF;
    if (was_cut_off) _row.come_back();
    say(RoomEvent::JOIN_ROOM, _joined_as);
    if (was_cut_off) _where = IN_ROOM, choose({});  // again: it may not have heard that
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
  const bool was_open = std::exchange(_is_open, false), had_place = _where != NOWHERE && _where != WITH_BOTS;
  if (code == NO_SESSION) _around.game.sync_local_progress_to_cloud(true);  // whose reply says what's wrong
  if (!had_place) return _socket_settled();  // whoever wished for it gives the seat back
  if (code == NO_SESSION || code == NO_SEAT || code == TOO_OLD) {
    hang_up();
    _around.game.clear_active_online_room();
    if (code == TOO_OLD) _around.api.update_required({});
    return be(NOWHERE);
  }
  _socket_settled();
  if (!was_open) return;  // and somebody is trying
  _coming_back = come_back();
  if (_where != IN_ROOM) return;
  _cut_off_at = now(REAL);
  be(CUT_OFF);
}

// In a match somebody waits for him, and at first nobody has noticed; anywhere else it's tried ever more
// rarely. Who is out of a tunnel is sooner back by a new try than by an old one, but a slow line needs some
// time for each.
Task RoomLink::come_back() {
  for (Seconds pause = BETWEEN_TRIES; !_is_open; pause = std::min(1.5 * pause, LONGEST_PAUSE)) {
    const Seconds began = now(REAL);
    open_socket();
    Task limit = after(pause, [this] { _socket_settled(); }, REAL);
    co_await _socket_settled;
    limit.stop();
    const Seconds in_match = cut_off_for() < NOT_MISSED_YET ? BETWEEN_FIRST_TRIES : BETWEEN_TRIES;
    const Seconds rest = (_around.game.is_in_match() ? in_match : pause) - (now(REAL) - began);
    if (!_is_open && rest > 0) co_await seconds(rest, REAL);
  }
}

// Out of it

void RoomLink::hang_up() {
  _coming_back.stop();
  _socket = nullptr;  // which first sends what it was given
  _is_open = false;
  _room_id.clear();
}

void RoomLink::play_with_bots() {
  hang_up();
  be(WITH_BOTS);
}

void RoomLink::stop_trying() {
  if (_where != CUT_OFF) return;
  hang_up();
  be(NOWHERE);
}

void RoomLink::come_anew() {
  if (_where == IN_ROOM) lose_socket(0);
}

void RoomLink::leave(bool match_already_finished) {
  ++_wishes;
  Record notice;
  if (match_already_finished) notice.set("match_already_finished", true);
  depart(RoomEvent::LEAVE_ROOM, notice, match_already_finished);
}

void RoomLink::abandon() {
  ++_wishes;
  const int seat = int(_around.game.next_match.local_player_slot_idx);
  depart(
      RoomEvent::ABANDON_MATCH,
      Record().set("slot_idx", seat).set("reason", "voluntary_abandon").set("penalty_applied_client", true),
      false);
}

// By the socket and by request: a line that seems to stand may be dead, and then nobody would hear it.
void RoomLink::depart(RoomEvent event, const Record& notice, bool match_already_finished) {
  const std::string id = _room_id;
  if (_where == IN_ROOM || _where == CUT_OFF) {
    say(event, Record(notice).set("room_id", id));
    _left.insert(id);
    give_back(id, match_already_finished);
    _around.game.clear_active_online_room();
  }
  hang_up();
  _socket_settled();
  be(NOWHERE);
}

Task RoomLink::give_back(std::string room_id, bool match_already_finished) {
  ++_leaving;
  const Finally done([this] { --_leaving; });
  const Answer reply = co_await _around.api.ask(
      Route::LEAVE_ROOM,
      Record().set("room_id", room_id).set("match_already_finished", match_already_finished));
  if (!reply.ok && reply.status / 100 != 4) _untold.push_back({room_id, match_already_finished});
}
