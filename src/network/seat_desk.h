#pragma once

#include <set>

#include "network/account.h"
#include "network/room_list.h"
#include "network/room_words.h"

struct RoomList {
  std::vector<ListedRoom> rooms;
  std::string refusal = {};
};

// A seat that the server has given the player.
struct Grant {
  std::string room_id = {};  // empty: none
  Record room = {};
  bool is_playing = false;     // its match has begun
  bool is_his_anyway = false;  // it's kept for him, whether he comes or not
  Record question = {};        // for which he got it
  std::string refusal = {};    // in words for the player; empty: there is just no such room
};

// Asks the server for the player's seats in its rooms, and gives them back, one after the other: otherwise
// the server would lead him back into the room that he leaves, or keep a seat that nobody takes. A question
// about his last room changes nothing there, so nothing else waits for it.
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
  void forget_question();              // a seat that it still brings is given back
  // If the server doesn't hear it, it's told again before the next question.
  void give_back(const std::string& room_id, bool match_already_finished = false);

  Signal<> penalty;  // he stayed away from his last match for too long, and has paid for it

 private:
  using Granting = std::function<void(Grant)>;
  Task ask_for_rooms(std::function<void(RoomList)>);
  Task answer(RoomWish, int number, Granting);
  Task tell_of_leaving(std::string room_id, bool match_already_finished);
  bool may_ask(RoomWish::Kind) const;

  const Surroundings _around;
  int _newest_question = 0;           // its number. Answers to older ones don't count
  int _under_way = 0;                 // questions and departures that change something at the server
  std::set<std::string> _left_rooms;  // in this run. None of them takes the player back by itself
  // Of which the server hasn't heard: the room, and whether its match had finished.
  std::vector<std::pair<std::string, bool>> _untold_departures;
};
