#pragma once

#include "network/names.h"
#include "profile/next_match.h"

// An open room, as the server lists it. What it leaves out is filled in here, so a card shows no holes.
struct ListedRoom {
  std::string room_id;  // empty: it's joined by its number
  int room_number = 1;
  std::string num, room_label, name;  // "#007", "SALA #007", and what its host calls it
  int team_size = 1;
  std::string mode;  // "2v2"
  MatchRuleMode rule_mode = MatchRuleMode::SCORE;
  int player_count = 1, max_players = 2;
  std::string status = "WAITING";
  bool is_private = false;
  std::string host_nickname, host_device_id;
  std::string map_id, map_name, map_tex;  // what they say needn't exist here
  std::string full_title;                 // instead of the one that a card makes of all this
};
ListedRoom read_listed_room(const Record&, int place_in_list);
