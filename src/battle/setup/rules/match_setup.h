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
  std::optional<Seat> local_seat;  // nothing: nobody plays here, and all seats are bots
  std::string local_nickname;      // of his account; may be empty
  bool is_online = false;
  int64_t kept_match = 0;  // by which its turns are paid once: see GlobalGame::claim_turn()
  bool is_lesson = false;  // a beginner's first battle, which pays nothing and changes nothing of his
  int rival_level = 0;     // chosen for all opponents; 0: each has his own, as always online
  WeatherConfig weather;
  std::vector<double> spawn_x_list;  // empty: the match chooses the places

  // Never 0. The first is the room's, and all of its players know it. The second stays on this device, or
  // they could foretell a bot's miss.
  int64_t seed = 1, private_seed = 1;

  bool plays(Seat seat) const { return place_in_team(seat) < team_size; }
  std::set<MobileId> mobiles() const;  // all that may come in
  int get_initial_team_score_lives() const { return mode == MatchRuleMode::SCORE ? team_size + 1 : 1; }
  int64_t seed_of_room_or(int64_t offline) const { return is_online ? seed : offline; }
};

// The only place where a match reads the profile. The list of places is used once, and so is the word that
// it's a lesson: whatever becomes of that, the next match is an ordinary one. Draws what no room gave.
MatchSetup take_match_setup(GlobalGame&, Random&);

// A match of bots, drawn from the seed: mobiles, levels and decks. What the tools play.
MatchSetup draw_match_setup(const std::string& map, MatchRuleMode, int team_size, int64_t seed);
