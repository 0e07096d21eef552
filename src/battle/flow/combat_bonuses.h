#pragma once

#include "battle/flow/match.h"
#include "profile/global_game.h"

struct BonusPayout {
  int gold = 0, gp = 0;
};

// Small rewards during the match, for this device's player: for the player's hits on opponents, and for each
// opponent whom anybody of the team makes fall. Offline they go into the profile at once. In a room they wait
// for the turn's result, or the player would be paid for shots that the room doesn't know, and twice after a
// reconnect.
class CombatBonuses : public Living {
 public:
  static constexpr int TEAM_ATTACK_PENALTY = 50;  // gold

  CombatBonuses(Schedule&, const Match&, GlobalGame&);

  struct Award {
    BonusPayout payout;
    std::string feed_text, banner_text;  // only skill shots have a banner
    Colour colour;
  };
  struct Praise {  // shown beside the victim
    Seat victim;
    std::string text;
    Colour colour;
  };
  Signal<const Award&> awarded;
  Signal<const Praise&> praised;

  void book(int turn = 0);  // pays the turn's rewards. In a room, with its number there
  int match_gold() const { return _total.gold + _owed.gold - _turn_penalty; }
  int match_gp() const { return _total.gp + _owed.gp; }

  BonusPayout compute_effective_bonus_payout(int gold, int gp) const;

 private:
  struct SkillShot;
  static const SkillShot SKILL_SHOTS[];
  void on_fall(Seat seat);
  void evaluate_damage_bonuses(Seat victim, double damage, double health_left);
  void award_skills(Seat victim);
  void award_unified_skill_shot(int skill, Seat victim);
  void tell_total();
  void award_combat_bonus(const char* name, int gold, int gp, Colour);
  BonusPayout pay(int gold, int gp, int skill_shots = 0);

  const Match& _match;
  GlobalGame& _game;
  const Seat _local_seat;
  BonusPayout _total, _owed;  // paid in this match, and waiting for this turn's result
  int _owed_skill_shots = 0;
  int _turn_penalty = 0;  // for team attacks. It lowers what is shown, not what is paid
  double _turn_accumulated_damage = 0;
  int _turn_hit_count = 0;
  Seat _last_victim{0};
  bool _turn_ultra_combo_awarded = false;
  unsigned _turn_awarded_skills = 0;  // a bit for each of SKILL_SHOTS
};
