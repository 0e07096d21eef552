#pragma once

#include "network/room_list.h"
#include "world/rules/map_loader.h"

// All that an open room's card says. What others have written is masked, and stands in one line.
struct RoomCard {
  enum State : uint8_t { OPEN, PRIVATE, FULL, PLAYING } state = OPEN;
  bool asks_pin = false;
  std::string num, title, below;  // "#007", "SALA #007 • Duelo", "Host: Ana  •  Mapa: Deserto"
  std::string mode, occupancy;    // "2v2", "1/4 • ABERTA"
  MatchRuleMode rules = MatchRuleMode::SCORE;
  std::string picture;        // the map's
  std::string target, label;  // by which it's entered, and what it's called then

  bool may_enter() const { return state == OPEN || state == PRIVATE; }
};
RoomCard card_of(const ListedRoom&, MapLoader&);
