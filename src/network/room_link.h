#pragma once

#include <deque>

#include "network/account.h"
#include "network/events.h"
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
  bool gave_up_seat = false;  // he stayed away from his last match for too long
  std::string refusal = {};   // in words for the player; empty: there is just no such room
};

struct RoomList {
  std::vector<ListedRoom> rooms;
  std::string refusal = {};
};

// The player's place in a room; without a server, among bots. GlobalGame::next_match has followed before
// anything here tells of a change.
//
// A room counts as entered when its socket is open. If that never happens, the seat is given back, or others
// would wait for somebody who hears nothing.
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
  void leave(bool match_already_finished = false);
  void abandon();
  void send(RoomEvent, const Record& = {});  // and asks by request, too, where that is wanted

  enum Where : uint8_t { NOWHERE, WITH_BOTS, IN_CHAT, IN_ROOM, CUT_OFF };
  Where where() const { return _where; }
  const std::string& room_id() const { return _room_id; }

  Signal<> changed, match_started, kicked, rematch_ready;
  Signal<std::string> refused;             // in words for the player
  Signal<RoomEvent, const Record&> heard;  // what doesn't wait: aim, moves, chat, departures
  std::optional<RoomNews> next_event();    // what does: the battle takes one whenever it has come to rest

 private:
  using Answering = std::function<void(RoomAnswer)>;
  Task ask_for_rooms(std::function<void(RoomList)>);
  Task ask_for_room(RoomWish, int number, Answering);
  Task come_back();
  Task give_back(std::string room_id, bool match_already_finished);
  Task ask_too(Route, Record);
  Record wish_record(const RoomWish&) const;
  Record identity() const;
  PlayerIdentity me() const;

  void open_socket();
  void lose_socket(int code);
  void take(const std::string& frame);
  void take_news(const RoomNews&);
  void merge(const Record& room);
  void be(Where);
  void forget_room();

  const Surroundings _around;
  Where _where = NOWHERE;
  std::string _room_id;
  Record _joined_as;
  std::unique_ptr<Socket> _socket;
  bool _is_open = false;
  Signal<> _socket_settled;  // it's open, or it never will be
  Task _coming_back;
  int _wishes = 0, _leaving = 0;
  int64_t _stamp = 0;
  std::deque<RoomNews> _row;
};
