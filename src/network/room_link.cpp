#include "network/room_link.h"

namespace {

constexpr Seconds BETWEEN_TRIES = 3.5, LONGEST_PAUSE = 60;
constexpr Seconds BETWEEN_FIRST_TRIES = 0.5, NOT_MISSED_YET = 3;
constexpr Seconds MATCH_IS_TOLD_WITHIN = 3;  // after the player has joined its room
constexpr Seconds LAST_ROOM_IS_SOUGHT = 6, BETWEEN_QUESTIONS = 1;

}  // namespace

RoomLink::RoomLink(const Surroundings& around)
    : Living(around.schedule), _around(around), _desk(around), _row(new_row(false)) {
  listen(around.account.leaves, [this] { leave(); });
  listen(around.device.background, [this](bool is_away) {
    if (!is_away && !_is_open && !_room_id.empty() && !_pending_seat) _reconnecting = reconnect();
  });
  listen(around.game.inventory_or_loadout_changed, [this] { tell_if_changed(); });
  listen(around.game.profile_stats_changed, [this](int, int, int, int) { tell_if_changed(); });
}

void RoomLink::move_to(Where where) {
  if (where == NOWHERE || where == WITH_BOTS) close_socket(), _chosen = {};
  _where = where;
  changed();
}

// Into a room

inside::Later<RoomAnswer> RoomLink::enter(RoomWish wish) {
  return inside::Later<RoomAnswer>([this, wish](Answering answer) { set_wish(wish, std::move(answer)); });
}

void RoomLink::stay() {
  set_wish({}, nullptr);
}

// A new wish, or none, ends what is under way for the one before, even if its seat has just been granted.
void RoomLink::set_wish(const std::optional<RoomWish>& wish, Answering answer) {
  const Answering before = std::exchange(_answer, std::move(answer));
  _fulfilling.stop(), _wish_timeout.stop();
  _desk->forget_question();
  if (const auto seat = std::exchange(_pending_seat, {})) {
    if (!seat->is_his_anyway) _desk->give_back(seat->room_id);
    move_to(NOWHERE);
  }
  if (wish) _fulfilling = fulfil(*wish);
  if (before) before({});
}

void RoomLink::answer(const RoomAnswer& it) {
  _wish_timeout.stop();
  std::exchange(_answer, nullptr)(it);
}

// A phone that wakes up needs a moment for its network, so the last room is asked for again and again. After
// a while the player stays where he is; the seat in his last room is still kept for him.
Task RoomLink::fulfil(RoomWish wish) {
  const bool is_last = wish.kind == RoomWish::LAST_ROOM, is_quick = wish.kind == RoomWish::QUICK_MATCH;
  const std::string old_room = _where == IN_ROOM ? _room_id : "";
  if (is_last) _wish_timeout = after(LAST_ROOM_IS_SOUGHT, [this] { stay(); }, REAL);
  Grant seat = co_await _desk->ask(wish);
  for (; is_last && !seat.refusal.empty(); seat = co_await _desk->ask(wish))
    co_await seconds(BETWEEN_QUESTIONS, REAL);
  if (is_quick && !old_room.empty() && (seat.room_id.empty() || seat.room_id == old_room))
    co_return answer({.entered = true});  // there's no better one
  if (!seat.room_id.empty()) {
    co_await sit_down(seat);
    _is_by_quick_match = is_quick;
    // Its match may have begun or ended since he was given the seat.
    if (_where != NOWHERE) co_return answer({.entered = true, .is_playing = is_match_known()});
    if (!seat.is_his_anyway) _desk->give_back(seat.room_id);
    seat.refusal = is_quick ? "" : NO_CONNECTION;
    move_to(NOWHERE);
  }
  if (is_quick) move_to(WITH_BOTS);
  answer({.refusal = seat.refusal});
}

Task RoomLink::sit_down(Grant seat) {
  const bool is_chat = seat.room_id == GLOBAL_CHAT;
  if (is_chat) depart(RoomEvent::LEAVE_ROOM, {}, false);
  close_socket();
  _where = NOWHERE;
  _room_id = seat.room_id;
  _is_private = seat.room.flag("is_private", false);
  _introduction = seat.question;
  forget_match();
  _pending_seat = seat;
  open_socket();
  co_await _socket_settled;
  if (is_chat || !_is_open) {
    _pending_seat.reset();
    co_return _is_open ? move_to(IN_CHAT) : void();
  }

  _wish_timeout.stop();
  _around.game.next_match.is_tutorial_match = false;
  _around.game.set_active_online_room(seat.room_id);
  _around.game.apply_vps_room_participants(seat.room, me());
  _where = IN_ROOM;
  choose({});  // again, what he has chosen meanwhile
  // The room tells of its match in a moment. Another server's may not: then it's as the reply says.
  const auto waits = [&] { return _pending_seat && _pending_seat->is_playing && !is_match_known(); };
  for (Seconds waited = 0; waits() && waited < MATCH_IS_TOLD_WITHIN;) waited += co_await next_frame(REAL);
  const bool is_untold = waits();
  _pending_seat.reset();
  if (is_untold && _where == IN_ROOM) begin_match(seat.room);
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
    say(RoomEvent::JOIN_ROOM, _introduction);
    if (was_cut_off) _where = IN_ROOM, choose({});  // again: it may not have heard that
    _socket_settled();
  });
  listen(_socket->received, [this](const std::string& frame) { receive(frame); });
  listen(_socket->closed, [this](int code, const std::string& reason) {
    if (code != Goodbye::NORMAL)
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
  // The reply to this question tells what is wrong with the session.
  if (code == Goodbye::NO_SESSION) _around.game.sync_local_progress_to_cloud(true);
  if (!had_place) return _socket_settled();  // and fulfil() gives the seat back
  const auto final = {Goodbye::NO_SESSION, Goodbye::NO_SEAT, Goodbye::IDLE, Goodbye::TOO_OLD};
  if (std::ranges::count(final, code)) {
    // The server has been started anew, or the player was away for long. Among bots he plays on.
    if (code == Goodbye::NO_SEAT && _around.game.is_in_match() &&
        _around.game.next_match.is_online_room_match)
      _farewell = "⚠️ Sua partida não existe mais no servidor e terminou sem resultado.";
    _around.game.clear_active_online_room();
    if (code == Goodbye::IDLE) _farewell = WAS_IDLE;
    if (code == Goodbye::TOO_OLD) _around.api.update_required({});
    return move_to(NOWHERE);
  }
  _socket_settled();
  if (!was_open) return;  // reconnect() is trying already
  _reconnecting = reconnect(code == Goodbye::TOO_MUCH ? BETWEEN_TRIES : 0);
  if (_where != IN_ROOM) return;
  _forgetting_choices.stop();  // what hasn't been heard stands until he's back
  _cut_off_at = now(REAL);
  move_to(CUT_OFF);
}

// In the first seconds nobody in the room has noticed, and a host is still its host: so tries follow each
// other quickly. Later, others wait for the player in a match; anywhere else the tries grow ever rarer. After
// a tunnel, a new try succeeds sooner than an old one, but a slow network needs some time for each. So does a
// server that has sent the player away: `later`.
Task RoomLink::reconnect(Seconds later) {
  if (later > 0) co_await seconds(later, REAL);
  for (Seconds pause = BETWEEN_TRIES; !_is_open;) {
    const Seconds began = now(REAL);
    open_socket();
    Task limit = after(pause, [this] { _socket_settled(); }, REAL);
    co_await _socket_settled;
    limit.stop();
    const bool is_missed = _where != CUT_OFF || cut_off_for() >= NOT_MISSED_YET;
    const Seconds least = _around.game.is_in_match() ? BETWEEN_TRIES : pause;
    const Seconds rest = (is_missed ? least : BETWEEN_FIRST_TRIES) - (now(REAL) - began);
    if (!_is_open && rest > 0) co_await seconds(rest, REAL);
    if (is_missed) pause = std::min(1.5 * pause, LONGEST_PAUSE);
  }
}

// Out of it

void RoomLink::close_socket() {
  _reconnecting.stop(), _forgetting_choices.stop();
  _socket = nullptr;  // which first sends what it was given
  _is_open = _is_missed = false;
  _room_id.clear();
}

void RoomLink::stop_reconnecting() {
  if (_where == CUT_OFF) move_to(NOWHERE);
}

void RoomLink::renew_connection() {
  if (_where == IN_ROOM) lose_socket(0);
}

void RoomLink::leave(bool match_already_finished) {
  Record notice;
  if (match_already_finished) notice.set("match_already_finished", true);
  depart(RoomEvent::LEAVE_ROOM, notice, match_already_finished);
  stay();
  move_to(NOWHERE);
}

void RoomLink::abandon() {
  const int seat = int(_around.game.next_match.local_player_slot_idx);
  depart(
      RoomEvent::ABANDON_MATCH,
      Record().set("slot_idx", seat).set("reason", "voluntary_abandon").set("penalty_applied_client", true),
      false);
  stay();
  move_to(NOWHERE);
}

// By the socket and by request: a connection that seems to stand may be dead, and then nobody would hear it.
void RoomLink::depart(RoomEvent event, Record notice, bool match_already_finished) {
  if (_where != IN_ROOM && _where != CUT_OFF) return;
  say(event, notice.set("room_id", _room_id));
  _desk->give_back(_room_id, match_already_finished);
  _pending_seat.reset();
  _around.game.clear_active_online_room();
}
