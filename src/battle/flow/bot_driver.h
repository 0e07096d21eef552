#pragma once

#include "ai/bot_mind.h"
#include "battle/flow/shot_flow.h"

// Plays a bot's turn: it may use an item and drive a little, then it thinks, aims and fires. The match stands
// still while it thinks, so that a slow phone's bots decide the same. Each turn is one task.
class BotDriver : public Living {
 public:
  BotDriver(Schedule&, MatchField&, ShotFlow&, Arsenal&, BotMinds);

  Signal<Seat, const BotShotPlan&> aiming;

  void play(Seat seat);  // always from the turn's beginning, also after a pause
  void stop();
  bool think(const Pace&);  // true: no thought is left unfinished

  BotView view(Seat) const;  // what a bot in that seat would see; the seat may be a person's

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
