#pragma once

#include "ai/ballistic_memory.h"
#include "ai/bot_level.h"

// A bot worth beating. What it does follows from what it sees, its level and its seed. Chance is drawn anew
// for each turn and each purpose, so that a turn that needed fewer numbers changes no other.
class BotTacticalBrain : public BotMind {
 public:
  BotTacticalBrain(const BotSeat&, int rival_level, uint64_t seed);

  std::optional<BattleItemId> decide_instant_item_before_shot(const BotView&) override;
  BotMovePlan decide_tactical_movement(const BotView&, bool clean_line) override;
  std::unique_ptr<BotThinking> plan_bot_shot_turn_async(const BotView&) override;
  BotShotPlan plan_bot_shot_turn(const BotView&);  // at once
  bool still_holds(const BotShotPlan&, const BotView&) const override;
  void remember(const BotShotPlan&) override;

 private:
  enum Purpose : uint8_t { WALKING, WEAPON_ROLLS, AIMING_ERRORS, PURPOSES };
  Random chance(const BotView&, Purpose) const;

  struct Seen {  // when it planned
    int revision = -1;
    WeatherPhase phase = WeatherPhase::THOR;
    Vec wind;
    BySeat<std::optional<Vec>> places;
  };
  static Seen see(const BotView&);

  BotLevel _level;
  BotBallisticMemory _memory;
  const uint64_t _seed;
  Seen _seen;
};

BotMinds initialize_all_match_bots(const std::vector<BotSeat>&, int rival_level, uint64_t seed);
