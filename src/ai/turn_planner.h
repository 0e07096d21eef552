#pragma once

#include "ai/ballistic_memory.h"
#include "ai/bot_targets.h"

// What a bot brings to a turn, beside what it sees.
struct BotKnowledge {
  int level = 1;
  BattleDeck deck;
  BotBallisticMemory memory;
  Random weapon_rolls, aiming_errors;
};

// What a bot does with its shot. It heals an ally or escapes first, if there's need. Otherwise it takes the
// first worthwhile enemy that it can hit, and errs like a person. If nothing works, it fires what is safest:
// there is always a shot while an enemy lives, since a buried bot must dig itself out.
class TurnPlanner {
 public:
  TurnPlanner(const BotView&, const BotKnowledge&);  // the view outlives it

  Thought<BotShotPlan> plan(Breath&);

 private:
  struct Attack {
    const RankedEnemyEntry* entry = nullptr;  // whom it's aimed at
    WeaponType weapon = WeaponType::SHOT1;
    AimedShot best;
    double dist_to_target = 0;
  };
  Thought<std::optional<Attack>> find_attack(Breath&);
  Thought<std::optional<Attack>> find_attack_on(Breath&, const RankedEnemyEntry&, int& searches);
  std::vector<Vec> aim_points(const RankedEnemyEntry&) const;
  BallisticSolveParams solve_params(
      const BotView::Mobile& enemy, Vec aim, const WeaponBallisticProfile&) const;
  Thought<BotShotPlan> aim(Breath&, Attack);
  bool wants_dual(const Attack&) const;
  Thought<BotShotPlan> strike_beside(Breath&);  // not valid if there's nobody, or it can't
  Thought<BotShotPlan> find_guaranteed_safe_relief_shot(Breath&, const BotView::Mobile& enemy);
  bool prefers_right(const BotView::Mobile& enemy) const;
  bool may_use(BattleItemId) const;

  const BotView& _view;
  const BotView::Mobile& _bot;
  BotKnowledge _knowledge;
  const BotSimEnvironment _environment;
  const BotAI::WeaponProfiles _weapons;
  const bool _ss_available;
  std::vector<RankedEnemyEntry> _ranked;
  std::optional<Attack> _closest;  // of those that reach nobody, but clear the way
  double _least_miss = 1e9;
};
