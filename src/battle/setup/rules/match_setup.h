#pragma once

#include <set>

#include "catalogue/weather_config.h"
#include "profile/next_match.h"

class GlobalGame;

// All that a match depends on. Equal setups give equal matches on every machine, shot for shot.
struct MatchSetup {
  std::string map = "mapa_01";
  MatchRuleMode mode = MatchRuleMode::SCORE;
  int team_size = 1;
  BySeat<RosterEntry> seats;
  std::optional<Seat> local_seat;  // this device's player; nothing: all seats are bots
  std::string local_nickname;      // of the player's account; may be empty
  bool is_online = false;
  int64_t kept_match = 0;  // the room's match for GlobalGame::claim_turn(), which lets each turn pay once
  bool is_lesson = false;  // a beginner's first battle, which pays nothing and costs nothing
  int rival_level = 0;     // chosen for all opponents; 0: each has its own, as always online
  WeatherConfig weather;
  std::vector<double> spawn_x_list;  // empty: the match chooses the places

  // Never 0. The first is the same on all devices of a room. The second stays on this one, or players could
  // foretell a bot's miss.
  int64_t seed = 1, private_seed = 1;

  bool plays(Seat seat) const { return place_in_team(seat) < team_size; }
  std::set<MobileId> mobiles() const;  // all that may appear, with the second ones of TAG
  int get_initial_team_score_lives() const { return mode == MatchRuleMode::SCORE ? team_size + 1 : 1; }
  int64_t seed_of_room_or(int64_t offline) const { return is_online ? seed : offline; }
};

// Reads the next match from the profile. Its list of places and its mark as a lesson are cleared by that, so
// the match after it is an ordinary one. Draws the seeds that no room has given.
MatchSetup take_match_setup(GlobalGame&, Random&);

// A match of bots, drawn from the seed: mobiles, levels and decks. What the tools play.
MatchSetup draw_match_setup(const std::string& map, MatchRuleMode, int team_size, int64_t seed);
