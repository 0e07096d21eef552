#pragma once

#include "network/match_row.h"
#include "network/room_choices.h"
#include "network/seat_desk.h"

// Told to a player who has lost his seat in a match by doing nothing.
inline constexpr const char* WAS_IDLE = "⚠️ Você ficou muito tempo sem atirar e saiu da partida.";

struct RoomAnswer {
  bool entered = false;
  bool is_playing = false;   // its match has begun: what waits in the row leads into it
  std::string refusal = {};  // in words for the player; empty: there is just no such room, or he turned back
};

// The player's place in a room; without a server, among bots. When a signal here tells of a change,
// GlobalGame::next_match has changed already.
//
// What the player wants is kept here alone: the room that he looks for, and what he has chosen in his room,
// until the room has heard of it.
//
// A room counts as entered when its socket is open. If that never happens, the seat is given back, or others
// would wait for somebody who hears nothing. When the connection breaks, the player is led back there.
class RoomLink : public Living {
 public:
  using Surroundings = SeatDesk::Surroundings;
  explicit RoomLink(const Surroundings&);

  inside::Later<RoomList> list_open_rooms() { return _desk->list_open_rooms(); }
  inside::Later<RoomAnswer> enter(RoomWish);  // the newest wish counts
  void stay();                                // where he is: his last wish doesn't count any more
  void leave(bool match_already_finished = false);
  void abandon();

  // The player sees it at once, and no older news of his room takes it back. A room that is still being
  // looked for hears of it later. What he may not choose stays as it is.
  void choose(const RoomChoices&);

  // By the socket, and some events by request, too. What the room knows anyway may be left out: of
  // START_MATCH, all that follows from the profile and the next match.
  void send(RoomEvent, const Record& = {});

  enum Where : uint8_t { NOWHERE, WITH_BOTS, IN_CHAT, IN_ROOM, CUT_OFF };
  Where where() const { return _where; }
  // Neither in a room nor on his way into one: the socket can be used for the chat.
  bool is_free() const { return !_answer && (_where == NOWHERE || _where == WITH_BOTS); }
  const std::string& room_id() const { return _room_id; }
  bool is_private() const { return _is_private; }  // his room: whoever is alone there waits for friends
  bool is_by_quick_match() const { return _is_by_quick_match; }  // then another room would do as well
  // Why his room or match is gone, in words for him. Told once.
  std::string take_farewell() { return std::exchange(_farewell, {}); }
  Seconds cut_off_for() const { return _where == CUT_OFF ? now(REAL) - _cut_off_at : 0; }

  Signal<> changed, match_started, kicked, rematch_ready;
  Signal<std::string> refused;             // in words for the player
  Signal<RoomEvent, const Record&> heard;  // what doesn't wait: aim, moves, chat, departures
  const Signal<>& penalty() const { return _desk->penalty; }

  // The room's match, for the battle alone. A departure is told twice: by `heard`, as the player goes, and by
  // the row, when his mobile goes.
  MatchRow& row() { return _row; }
  Attendance attendance() const;                              // follows at once, with `changed`
  const Record& match_start() const { return _match_start; }  // who is first, and in which air
  void join_match() { _is_missed = false; }
  bool is_missed() const { return _is_missed; }  // a match has begun, and the player hasn't joined it
  void stop_reconnecting();                      // the match has ended without the room
  void renew_connection();  // nothing has broken, but the match has gone on without this phone

 private:
  using Answering = std::function<void(RoomAnswer)>;
  void set_wish(const std::optional<RoomWish>&, Answering);
  Task fulfil(RoomWish);
  Task sit_down(Grant);
  void answer(const RoomAnswer&);
  Task reconnect(Seconds later = 0);
  void depart(RoomEvent, Record notice, bool match_already_finished);
  void close_socket();
  void move_to(Where);

  void open_socket();
  void lose_socket(int code);
  void say(RoomEvent, const Record&);
  Task ask_too(Route, Record question, std::string trouble);
  void tell_loadout();
  void tell_if_changed();

  void receive(const std::string& frame);
  void log_unknown(const std::string& frame) const;
  void handle(const RoomNews&);
  void handle_match_news(const RoomNews&);
  void handle_departure(RoomNews);
  void begin_match(const Record& start);
  void forget_match() { _match_start = Record(), _is_missed = false; }
  bool is_match_known() const { return !_match_start.keys().empty(); }
  bool is_echo(const RoomNews&) const;
  MatchRow new_row(bool server_keeps_it);
  PlayerIdentity me() const { return RoomWords::me(_around.game, _around.api.ids()); }
  void merge(const Record& room);
  bool apply(const Record& room);

  const Surroundings _around;
  Own<SeatDesk> _desk;
  Where _where = NOWHERE;
  Seconds _cut_off_at = 0;
  std::string _room_id, _farewell;
  bool _is_private = false, _is_by_quick_match = false;
  Record _introduction;  // what the room has last been told of the player
  std::unique_ptr<Socket> _socket;
  bool _is_open = false;
  Signal<> _socket_settled;  // it's open, or it never will be
  Task _reconnecting;

  Answering _answer;  // to the player's wish; null: he has none
  Task _fulfilling, _wish_timeout;
  std::optional<Grant> _pending_seat;  // to which the wish has led, until the player sits there

  int64_t _latest_ms = 0;
  int _room_updates = 0;     // how often the room has told of all its seats
  RoomChoices _chosen;       // of which the room may not have heard yet
  Task _forgetting_choices;  // once it must have heard of them
  Record _match_start;
  bool _is_missed = false;
  MatchRow _row;
  size_t _waiting_bytes = 0;  // of all that has come since the row was empty
};
