#pragma once

#include "ai/bot_mind.h"
#include "battle/flow/shot_flow.h"

// Plays a bot's turn: perhaps an item, a few steps, a thought, then the cannon turns and fires. No time
// passes in the match while it thinks, so a slow phone finds the same world. One task a turn, which ends with
// it.
class BotDriver : public Living {
 public:
  BotDriver(Schedule&, MatchField&, ShotFlow&, Arsenal&, BotMinds);

  Signal<Seat, const BotShotPlan&> aiming;

  void play(Seat seat);  // from the first step, also after a pause
  void stop();
  bool think(const Pace&);  // true: nothing is left to think

  BotView view(Seat) const;  // what a bot would see there, also where somebody plays

 private:
  Task play_turn(Seat seat);
  void use_instant_item(Seat seat);
  Task walk(Seat seat, int dir, double distance);
  bool take_step(VehicleBase&, int dir, double length);
  Task aim(Seat seat, BotShotPlan);
  void fire(Seat seat, BotShotPlan);

  MatchField& _field;
  ShotFlow& _flow;
  Arsenal& _arsenal;
  const BotMinds _minds;
  bool _used_instant_item = false;
  std::unique_ptr<BotThinking> _thinking;
  Signal<> _thought;
  Task _turn;
};
