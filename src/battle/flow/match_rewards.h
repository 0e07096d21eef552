#pragma once

#include "battle/flow/match.h"
#include "profile/global_game.h"

struct ParticipantMatchStats {
  std::string player_name;
  MobileId vehicle_id = "toy_soldier";
  Team team = Team::A;
  bool is_winner_team = false, is_local_player = false;
  Seat slot_idx{0};
  int damage_dealt = 0, kills = 0;
  int rank_lvl = 1, pop_pct = 0;
  AvatarLoadout loadout;
};

// What the result screen shows.
struct PostMatchConfig {
  enum Result : uint8_t { VICTORY, DEFEAT, DRAW } result = DRAW;
  std::string title_text, subtitle_text;
  int reward_coins = 0, base_coins = 0, pop_pct = 0, pop_gold_bonus = 0, total_coins = 0;
  int reward_trophies = 0, total_trophies = 0;
  int xp_delta = 0, xp_popularity_bonus = 0, new_lvl = 1, cur_xp = 0, req_xp = 1;
  std::string rank_title;
  bool leveled_up = false, leveled_down = false;
  bool is_online_rematch_available = false;        // the players can return to their room
  std::vector<ParticipantMatchStats> match_stats;  // by seat
  int team_size = 1;
};

// Pays this device's player when the match is won, lost or drawn: once, and not after giving it up, which the
// profile knows. An online match that ends without its room pays nothing, or players would gain by cutting
// their connection.
class MatchRewards : public Living {
 public:
  MatchRewards(Schedule&, const Match&, GlobalGame&);
  Signal<const PostMatchConfig&> paid;  // after the profile has it

 private:
  void on_game_won(std::optional<Team> winner);
  void pay(PostMatchConfig&, bool won);
  void pay_coins_and_trophies(PostMatchConfig&, int coins, int trophies);
  void pay_xp(PostMatchConfig&, bool won);
  int compute_opposing_team_average_level() const;
  std::vector<ParticipantMatchStats> stats(std::optional<Team> winner, const PostMatchConfig&) const;

  const Match& _match;
  GlobalGame& _game;
  const Seat _local_seat;
};
