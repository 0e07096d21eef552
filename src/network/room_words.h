#pragma once

#include "network/names.h"
#include "profile/global_game.h"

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

// What a player says of himself to rooms and their server. It all follows from his game and his ids.
namespace RoomWords {

PlayerIdentity me(const GlobalGame&, const PlayerIds&);
Record identity(const GlobalGame&, const PlayerIds&);  // with all that he brings along
Record question(const RoomWish&, const GlobalGame&, const PlayerIds&, double unix_time);
Record loadout(const GlobalGame&, const PlayerIds&);  // the host's has the room's settings
Record match_request(const Record& wish, const GlobalGame&, const PlayerIds&, int64_t chance);

Record with(Record record, const Record& newer);  // what stands in both is the newer one's

}  // namespace RoomWords
