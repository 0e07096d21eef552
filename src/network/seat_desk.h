#pragma once

#include <set>

#include "network/account.h"
#include "network/room_list.h"
#include "network/room_words.h"

struct RoomList {
  std::vector<ListedRoom> rooms;
  std::string refusal = {};
};

// A seat that the server has given him.
struct Grant {
  std::string room_id = {};  // empty: none
  Record room = {};
  bool is_playing = false;     // its match has begun
  bool is_his_anyway = false;  // it waits for him, whether he comes or not
  Record question = {};        // for which he got it
  std::string refusal = {};    // in words for the player; empty: there is just no such room
};

// Where the player gets his seats in the server's rooms, and gives them back. One thing after the other: or
// the server would lead him back to where he was, or give him a seat that nobody takes. Questions about his
// last room change nothing there, and hold nobody up.
class SeatDesk : public Living {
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
  explicit SeatDesk(const Surroundings&);

  inside::Later<RoomList> list_open_rooms();
  inside::Later<Grant> ask(RoomWish);  // instead of what was asked before
  void forget();                       // what was asked: a seat that still comes is given back
  // Until the server has heard it, it's told again before each question.
  void give_back(const std::string& room_id, bool match_already_finished = false);

  Signal<> penalty;  // he stayed away from his last match for too long, and has paid for it

 private:
  using Granting = std::function<void(Grant)>;
  Task ask_for_rooms(std::function<void(RoomList)>);
  Task answer(RoomWish, int number, Granting);
  Task tell_of_leaving(std::string room_id, bool match_already_finished);
  bool may_ask(RoomWish::Kind) const;

  const Surroundings _around;
  int _questions = 0, _under_way = 0;                 // the latter: that change something at the server
  std::set<std::string> _left;                        // in this run; none of them takes him back by itself
  std::vector<std::pair<std::string, bool>> _untold;  // rooms that he left without anybody hearing it
};
