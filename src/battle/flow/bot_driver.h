#pragma once

#include "ai/bot_mind.h"
#include "battle/flow/shot_flow.h"

// Plays a bot's turn: perhaps an item, a few steps, a thought, then the cannon turns and fires. No time
// passes in the match while it thinks, so a slow phone finds the same world. One task a turn, which ends with
// it.
class BotDriver : public Living {
 public:
  BotDriver(Schedule&, const MatchField&, ShotFlow&, BotMinds);

  struct UsedItem {
    int seat;
    BattleItemId item;
    std::string message;
  };
  Signal<const UsedItem&> item_used;  // before the shot
  Signal<int, const BotShotPlan&> aiming;

  void play(int seat);  // from the first step, also after a pause
  void stop();
  bool think(const Pace&);  // true: nothing is left to think

  const BotMind* mind(int seat) const { return _minds[size_t(seat)].get(); }
  bool take_item(int seat, BattleItemId item) { return _minds[size_t(seat)]->consume_bot_item(item) >= 0; }

 private:
  Task play_turn(int seat);
  void use_instant_item(int seat);
  Task walk(int seat, int dir, double distance);
  bool take_step(VehicleBase&, int dir, double length);
  Task aim(int seat, BotShotPlan);
  void fire(int seat, BotShotPlan);

  BotView view(int seat) const;
  std::optional<int> select_target_for_bot(int seat) const;

  const MatchField _field;
  ShotFlow& _flow;
  const BotMinds _minds;
  bool _used_instant_item = false;
  std::unique_ptr<BotThinking> _thinking;
  Signal<> _thought;
  Task _turn;
};
