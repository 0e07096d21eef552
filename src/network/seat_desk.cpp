/*
 * Asks the server for a seat, hands the answer on as a Grant, and tells the server when the player
 * leaves. Questions are numbered and only the newest is answered. It first waits until nothing
 * that changes a seat is under way, then repeats the departures that the server hasn't heard. The
 * coroutines share these counters and lists and pause at each co_await, so what was checked before
 * one has to be checked again after it.
 */
#include "network/seat_desk.h"

#include "network/events.h"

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
  // An empty refusal means that there's just no room, so a quick match gives no reason. For the
  // others, status 0 is a lost connection, and a 2xx that gets here brought no room id.
  if (kind == RoomWish::QUICK_MATCH) return "";
  if (!reply.status) return NO_CONNECTION;
  if (kind == RoomWish::LAST_ROOM) return "";
  if (reply.status / 100 == 2) return reply.reason("Resposta inválida da VPS: room_id ausente.");
  return reply.reason(
      kind == RoomWish::NEW_ROOM ? "Falha ao criar sala na VPS." : "Sala não encontrada ou senha incorreta.");
}

static int64_t match_in(const Record& record) {
  return int64_t(record.number("match_seed", 0, 0, 9e15));
}

static Grant read_grant(RoomWish::Kind kind, const Answer& reply) {
  const Record& data = reply.data;
  // The room may lie in a record of its own or be the reply itself.
  Grant grant = {.room = data.kind("room") == Record::RECORD ? data.record("room") : data};
  const std::string status = upper_case(trimmed(data.text("room_status", grant.room.text("status").c_str())));
  grant.is_playing = status == "IN_PROGRESS" || status == "PLAYING";
  grant.is_his_anyway = kind == RoomWish::LAST_ROOM;
  bool is_granted = reply.ok;
  // For the last room an ok isn't enough: one of the three flags, a room and a status of waiting
  // or playing are needed too. Otherwise the id stays empty, which means no seat.
  if (kind == RoomWish::LAST_ROOM) {
    bool is_found = false;
    for (const char* key : {"found", "has_active_room", "can_reconnect"}) is_found |= data.flag(key, false);
    is_granted &= is_found && data.has("room") && (grant.is_playing || status == "WAITING");
  }
  if (is_granted) grant.room_id = trimmed(data.text("room_id", grant.room.text("room_id").c_str()));
  if (grant.room_id.empty()) grant.refusal = refusal_of(kind, reply);
  // These stand beside the room in the reply. They're put into it because only the room goes on
  // with the grant.
  for (const char* key : {"assigned_slot_idx", "match_snapshot"})
    if (data.has(key)) grant.room.set(key, data.value(key));
  return grant;
}

SeatDesk::SeatDesk(const Surroundings& around) : Living(around.schedule), _around(around) {
  // Both lists belong to the play before the sign-in and mustn't count for the account that comes
  // now.
  listen(around.account.signed_in, [this] { _left_rooms.clear(), _untold_departures.clear(); });
}

inside::Later<RoomList> SeatDesk::list_open_rooms() {
  return inside::Later<RoomList>([this](auto answer) { ask_for_rooms(answer); });
}

Task SeatDesk::ask_for_rooms(std::function<void(RoomList)> answer) {
  if (!_around.settings.plays_online()) co_return answer({.refusal = "Cloud sync desativado."});
  const Answer reply = co_await _around.api.ask(Route::LIST_ROOMS);
  if (!reply.ok)
    co_return answer({.refusal = reply.status ? reply.reason("Falha ao consultar salas.") : NO_CONNECTION});
  RoomList list;
  // Entries that aren't records are skipped, and the place counts only the rooms kept so far, so
  // numbers made from it have no gaps.
  for (const Record& room : reply.data.list("rooms", 10'000))
    if (room.kind(nullptr) == Record::RECORD)
      list.rooms.push_back(read_listed_room(room, int(list.rooms.size())));
  answer(std::move(list));
}

inside::Later<Grant> SeatDesk::ask(RoomWish wish) {
  return inside::Later<Grant>(
      [this, wish](Granting grant) { answer(wish, ++_newest_question, std::move(grant)); });
}

void SeatDesk::forget_question() {
  // No question has this new number, so whichever is still running finds itself out of date.
  ++_newest_question;
}

// Without a server, or an account on it, there are only bots.
bool SeatDesk::may_ask(RoomWish::Kind kind) const {
  const bool is_certain_room = kind == RoomWish::BY_NUMBER || kind == RoomWish::LAST_ROOM;
  return _around.account.is_known_to_server() &&
         (is_certain_room ? _around.settings.knows_server() : _around.settings.plays_online());
}

Task SeatDesk::answer(RoomWish wish, int number, Granting grant) {
  const bool is_last = wish.kind == RoomWish::LAST_ROOM;
  if (wish.kind == RoomWish::BY_NUMBER && trimmed(wish.target).empty())
    co_return grant({.refusal = "Informe o código ou número da sala para entrar."});
  if (!may_ask(wish.kind)) {
    // Nothing is sent here. An answer is made up instead, with 401 if nobody is signed in and 0
    // otherwise, so that refusal_of() picks the words as it would for a real one.
    const bool is_nobody = _around.settings.knows_server() && !_around.account.is_signed_in();
    const Answer expected = {.status = is_nobody ? 401 : 0, .server_message = NOT_SIGNED_IN};
    co_return grant({.refusal = refusal_of(wish.kind, expected)});
  }

  while (_under_way && number == _newest_question) co_await next_frame(REAL);
  // The list is emptied first, because tell_of_leaving() puts back what fails again, and a list
  // mustn't grow while it's walked through.
  for (const auto& [id, was_finished] : std::exchange(_untold_departures, {}))
    co_await tell_of_leaving(id, was_finished);
  if (number != _newest_question) co_return;
  if (!_untold_departures.empty())
    co_return grant({.refusal = refusal_of(wish.kind, {})});  // the server is still away

  // Taken after the waiting, so the question shows the present state. The ids are kept to tell
  // below whether the account changed during the request.
  const PlayerIds ids = _around.api.ids();
  const Record question = RoomWords::question(wish, _around.game, ids, _around.device.wall_clock());
  if (wish.kind == RoomWish::CHAT)
    co_return grant({.room_id = GLOBAL_CHAT, .is_his_anyway = true, .question = question});
  _under_way += !is_last;
  const Answer reply = co_await _around.api.ask(route_of(wish.kind), question);
  _under_way -= !is_last;
  if (_around.api.ids().account != ids.account) co_return;  // somebody else plays here now
  // This comes before the check for the newest question, so the penalty counts even if nobody
  // waits for the answer any more.
  if (reply.data.flag("abandoned", false) &&
      _around.game.claim_turn(match_in(reply.data), GlobalGame::MATCH_END)) {
    _around.game.apply_match_abandon_penalty();
    penalty();
  }
  Grant got = read_grant(wish.kind, reply);
  got.question = question;
  const bool has_given_up = got.is_playing && _around.game.has_ended(match_in(got.room));
  const bool has_left = is_last && (_left_rooms.contains(got.room_id) || has_given_up);
  // A seat goes back if he left that room in this run, if its match has ended for him, or if the
  // question is out of date. An outdated question about the last room gives nothing back by
  // itself.
  if (!got.room_id.empty() && (has_left || (number != _newest_question && !is_last))) give_back(got.room_id);
  if (number != _newest_question) co_return;
  if (has_left) co_return grant({});
  // He has a seat there again, so a later question about his last room may lead him back.
  _left_rooms.erase(got.room_id);
  grant(std::move(got));
}

void SeatDesk::give_back(const std::string& room_id, bool match_already_finished) {
  // Noted before the server is told, so an answer about the last room that arrives meanwhile
  // already finds it.
  _left_rooms.insert(room_id);
  tell_of_leaving(room_id, match_already_finished);
}

// The id comes by value, since the caller's string may be gone before the reply is there.
Task SeatDesk::tell_of_leaving(std::string room_id, bool match_already_finished) {
  ++_under_way;
  const Answer reply = co_await _around.api.ask(
      Route::LEAVE_ROOM,
      Record().set("room_id", room_id).set("match_already_finished", match_already_finished));
  --_under_way;
  // A 4xx counts as heard, since the server did answer: 404 / 100 is 4. Status 0 or 503 puts the
  // departure back for the next question.
  if (!reply.ok && reply.status / 100 != 4) _untold_departures.push_back({room_id, match_already_finished});
}
