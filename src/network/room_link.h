#pragma once

#include "network/account.h"
#include "network/match_row.h"
#include "network/room_list.h"

struct RoomWish {
  enum Kind : uint8_t {
    QUICK_MATCH,  // by the size, map and rules of the next match
    NEW_ROOM,
    BY_NUMBER,
    LAST_ROOM,  // in which the server still has a seat for him
    CHAT,       // with everybody
  } kind = QUICK_MATCH;
  std::string target = {};                  // "#007", its number or its id
  std::string name = {}, pin = {};          // of a new room; a room's PIN
  std::optional<int> team_size = {};        // of a new room
  std::optional<MatchRuleMode> rules = {};  // likewise
};

struct RoomAnswer {
  bool entered = false;
  bool is_playing = false;    // its match has begun: what waits in the row leads into it
  bool gave_up_seat = false;  // he stayed away from his last match for too long, and has paid for it
  std::string refusal = {};   // in words for the player; empty: there is just no such room
};

// What he chooses in a room: its host the first three, anybody else the last.
struct RoomChoices {
  std::optional<int> team_size = {};
  std::optional<MatchRuleMode> rule_mode = {};
  std::optional<std::string> map = {};  // or "random"
  std::optional<bool> is_ready = {};
};

struct RoomList {
  std::vector<ListedRoom> rooms;
  std::string refusal = {};
};

// The player's place in a room; without a server, among bots. GlobalGame::next_match has followed before
// anything here tells of a change.
//
// What he wants is kept here alone: where he wants to be, and what he has chosen in his room, until that has
// heard it.
//
// A room counts as entered when its socket is open. If that never happens, the seat is given back, or others
// would wait for somebody who hears nothing. When the line breaks, he goes back to wherever he was.
class RoomLink : public Living {
 public:
  struct Surroundings {  // which outlive it
    Schedule& schedule;
    Device& device;
    const NetworkSettings& settings;
    Api& api;
    Account& account;
    GlobalGame& game;
    NetworkLog& log;
  };
  explicit RoomLink(Surroundings);

  inside::Later<RoomList> list_open_rooms();
  inside::Later<RoomAnswer> enter(RoomWish);  // the newest wish counts
  void stay();                                // where he is: no wish counts any more
  void leave(bool match_already_finished = false);
  void abandon();

  // He sees it at once, and no older news of his room takes it back. One that is still being looked for hears
  // it later. What he may not choose stays as it is.
  void choose(const RoomChoices&);

  // Asks by request, too, where that is wanted. What the room knows anyway may be left out: of a start, all
  // that follows from the profile and the next match.
  void send(RoomEvent, const Record& = {});

  enum Where : uint8_t { NOWHERE, WITH_BOTS, IN_CHAT, IN_ROOM, CUT_OFF };
  Where where() const { return _where; }
  // Neither in a room nor on his way into one: the line can be used for the chat.
  bool is_free() const { return _unanswered == 0 && (_where == NOWHERE || _where == WITH_BOTS); }
  const std::string& room_id() const { return _room_id; }
  Seconds cut_off_for() const { return _where == CUT_OFF ? now(REAL) - _cut_off_at : 0; }

  Signal<> changed, match_started, kicked, rematch_ready;
  Signal<std::string> refused;             // in words for the player
  Signal<RoomEvent, const Record&> heard;  // what doesn't wait: aim, moves, chat, departures

  // The room's match, for the battle alone. Departures come both ways: he is gone at once, and his mobile
  // goes when the row says so.
  std::optional<MatchEvent> next_event() { return _row.next_event(); }  // whenever it has come to rest
  MatchRow& row() { return _row; }
  Attendance attendance() const;                              // follows at once, with `changed`
  const Record& match_start() const { return _match_start; }  // who is first, and in which air
  void stop_trying();  // to come back: the match has ended without the room
  void come_anew();    // by a new line: the match has gone on without this phone, though nothing has broken

 private:
  using Answering = std::function<void(RoomAnswer)>;
  Task ask_for_rooms(std::function<void(RoomList)>);
  Task ask_for_last_room(int number, Answering);
  Task ask_for_room(RoomWish, int number, Answering);
  Task come_back();
  Task give_back(std::string room_id, bool match_already_finished);
  Task ask_too(Route, Record question, std::string trouble);
  bool may_ask(RoomWish::Kind) const;
  Record wish_record(const RoomWish&) const;
  PlayerIdentity me() const;

  // What the player says of himself
  std::string nickname() const;
  Record identity() const;
  Record loadout() const;
  Record match_request(const Record& wish) const;
  void choose_again();
  void tell_loadout();
  void tell_what_is_new();

  void open_socket();
  void lose_socket(int code);
  void say(RoomEvent, const Record&);
  void take(const std::string& frame);
  void log_unknown(const std::string& frame) const;
  void take_news(const RoomNews&);
  void take_match(const RoomNews&);
  void take_departure(RoomNews);
  void begin_match(const Record& start);
  bool is_match_known() const { return !_match_start.keys().empty(); }
  bool is_echo(const RoomNews&) const;
  MatchRow new_row(bool server_keeps_it);
  void merge(const Record& room);
  bool apply(const Record& room);

  void be(Where);
  void hang_up();
  void play_with_bots();
  void depart(RoomEvent, const Record&, bool match_already_finished);

  const Surroundings _around;
  Where _where = NOWHERE;
  Seconds _cut_off_at = 0;
  std::string _room_id;
  Record _joined_as;
  std::unique_ptr<Socket> _socket;
  bool _is_open = false;
  Signal<> _socket_settled;  // it's open, or it never will be
  Task _coming_back;

  int _wishes = 0, _unanswered = 0, _leaving = 0;
  bool _is_asking = false;
  std::set<std::string> _left;                        // in this run; none of them takes him back by itself
  std::vector<std::pair<std::string, bool>> _untold;  // rooms that he left without anybody hearing it

  int64_t _latest_ms = 0;
  RoomChoices _chosen;  // which the room may not have heard
  Task _being_heard;    // until this ends, its news may be older
  Record _match_start;
  bool _keeps_row = false;
  MatchRow _row;
};
