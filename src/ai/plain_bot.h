#pragma once

#include "ai/bot_mind.h"

// A simple bot for quick tests. It flies some shots in its head and errs a little. Now and then it walks,
// takes another weapon or uses an item, so that all kinds of shots occur.
class PlainBot : public BotMind {
 public:
  PlainBot(const BotSeat&, uint64_t seed);

  int level() const override { return _level; }
  std::optional<BattleItemId> decide_instant_item_before_shot(const BotView&) override;
  BotMovePlan decide_tactical_movement(const BotView&, bool clean_line) override;
  std::unique_ptr<BotThinking> plan_bot_shot_turn_async(const BotView&) override;
  bool still_holds(const BotShotPlan&, const BotView&) const override;
  int consume_bot_item(BattleItemId) override;
  void remember(const BotShotPlan&) override {}

 private:
  bool has(BattleItemId item) const { return BattleItems::holds(_deck, item); }

  int _level;
  BattleDeck _deck;
  Random _random;
  struct Seen {  // when it planned
    int revision = -1;
    Vec wind, target;
  } _seen;
};

BotMinds make_plain_bots(const std::vector<BotSeat>&, int rival_level, uint64_t seed);
