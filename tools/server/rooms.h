#pragma once

#include "network/events.h"
#include "profile/rosters.h"
#include "server/accounts.h"
#include "server/door.h"

// The rooms in which players gather, with everybody's seat. Whoever sits there is told of each change, so all
// see the same room. A lost connection keeps its seat for a while; then a bot has it.
class Rooms : public Living {
 public:
  Rooms(Schedule&, Random&);

  ServerAnswer answer(
      Route, const std::string& room_id, const Record& question, const Player&, const std::string& version);

  void came(Door::Guest, const Player&, const std::string& room_id);
  void said(const Door::Guest&, const std::string& frame);
  void left(const Door::Guest&);
  void end_session(const std::string& player_id, const Record& notice);  // he plays on another phone now

 private:
  struct Member {
    Player player;
    Door::Guest line = {};  // null: he's cut off, or not here yet
    int lines = 0;          // how many he has had
    bool is_missing = false;
    std::vector<double> chatted = {};  // when
  };
  struct Room {
    std::string id, name, pin, version;
    int number = 0;
    NextMatch match;  // as everybody sees it: nobody in it is the local player
    std::vector<Member> members;
  };

  ServerAnswer enter(Room*, const Record& wish, const Player&, const std::string& version);
  Room& open(const Record& wish, const Player&, const std::string& version);
  Room* find_match(const Record& wish, const std::string& version);
  Room* find(const std::string& target);
  Room* room_of(const std::string& player_id);
  ServerAnswer list(const std::string& mode, const std::string& version) const;

  bool is_right_pin(const Room&, const std::string& pin, const Player&);
  bool take_seat(Room&, const Record& wish, const Player&);
  void give_up_seat(Room&, const std::string& player_id);
  Task wait_for(std::string room_id, std::string player_id, int line);
  void choose_host(Room&);

  void take(Room&, Member&, const RoomNews&);
  void change_loadout(Room&, const Member&, Record);
  void chat(Room&, Member&, const Record&);
  ServerAnswer kick(Room&, const Player& asker, const std::string& target);

  Record record_of(const Room&, const std::string& for_player) const;
  void tell(const Door::Guest&, const Room&, RoomEvent, Record) const;
  void tell_all(const Room&, RoomEvent, const Record& = {}) const;  // with the room as it is now

  struct Chatter {
    Player player;
    Door::Guest line;
    std::vector<double> chatted = {};
  };
  Random& _random;
  std::vector<std::unique_ptr<Room>> _rooms;
  std::vector<Chatter> _lobby;                             // who talks in the menu
  std::map<std::string, std::vector<double>> _wrong_pins;  // when, by player
  int _numbers = 0;
};
