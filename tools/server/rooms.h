#pragma once

#include "server/menu_chat.h"
#include "server/room.h"

// All rooms, and the way into them. The menu's chat is one more place to which sockets lead.
class Rooms : public Living {
 public:
  Rooms(Schedule&, Random&);

  static bool knows(Route);
  ServerAnswer answer(
      Route, const std::string& room_id, const Record& question, const Player&, const std::string& version);

  void came(Door::Guest, const Player&, const std::string& room_id);
  void said(const Door::Guest&, const std::string& frame);
  void left(const Door::Guest&);
  void end_session(const std::string& player_id, const Record& notice);

 private:
  Room& open(const Record& wish, const std::string& version, bool is_from_quick_match);
  bool may_open_room(const std::string& address) const;
  ServerAnswer find_seat(const Record& wish, const Player&, const std::string& version);
  ServerAnswer enter(Room*, const Record& wish, const Player&, const std::string& version);
  ServerAnswer join(const Record& wish, const Player&, const std::string& version);
  ServerAnswer list(const std::string& mode, const Player&, const std::string& version);
  ServerAnswer find_last_room(const Player&);
  using BestFirst = std::multimap<std::tuple<int, bool, int>, Room*, std::greater<>>;
  BestFirst find_matches(const Record& wish, const Player&, const std::string& version);
  Homes homes() const;
  Room* find(const std::string& target);  // by id or number
  Room* room_of(const std::string& player_id);

  Schedule& _schedule;
  Random& _random;
  const std::unique_ptr<Files> _resources = resources_of_the_game();
  MapLoader _maps{*_resources};
  Limits _limits;
  std::map<int, Own<Room>> _rooms;               // by number
  std::map<Door::Guest, std::string> _room_ids;  // where each socket leads
  Own<MenuChat> _menu_chat{_schedule};
  std::map<std::string, int64_t> _abandoned;  // the match that a player has left, until his game hears of it
  struct KeptPlace {                          // among strangers, of somebody who has parted from them soon
    std::string home;
    Seconds until;
  };
  std::vector<KeptPlace> _kept_places;
  int _last_number = 0;
};
