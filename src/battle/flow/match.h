#pragma once

#include "battle/flow/bot_driver.h"
#include "battle/flow/ledger.h"

// The match's own time, which its parts need before they exist.
struct MatchTime {
  Schedule schedule;
};

// One match, without a picture. It depends on its set-up and on nothing else: the same one gives the same
// match at any speed, on any machine, with or without somebody watching.
class Match : private MatchTime, public Living, private BattleHost {
 public:
  Match(const MatchSetup&, const MapData&, const MakeBotMinds&);

  Signal<int, Vec> bungee_fall;         // who fell, and comes back; where
  Signal<int, Vec> dropped_from_sky;    // who, and where he'll land
  Signal<int, MobileId> tag_emergency;  // whose second mobile took over, and from which

  void start();             // the first turn begins. Whoever wants to hear of it listens before
  bool think(const Pace&);  // a bot, if one does. No tick can come before it's done: then it's true
  void step();              // 1/60 s. Whatever a bot hasn't thought through yet, it thinks now
  bool is_over() const { return rules.is_game_over() && !flow->is_shot_open(); }
  int safety_nets() const;  // how often something hung and had to be moved on

  // Its room waits for somebody, and the match with it. Bots then begin their turn anew.
  void wait_for(int seat, bool missing);
  void drive_bots(bool here);  // or another device of the room does

  const MatchSetup setup;
  const MapData map;
  DestructibleTerrain terrain;
  SatelliteSystem weather;
  OrbitalCannon cannon;
  Mobiles mobiles;
  Combatants combatants;
  Projectiles shots;
  GameManager rules;
  const MatchField field;
  Own<ShotFlow> flow;
  Own<Ledger> ledger;
  Own<BotDriver> bots;

  Schedule& time() { return schedule; }  // for whoever counts the match's own seconds

 private:
  void begin_turn();
  void play_for_bot();
  void advance_weather();
  void settle_deaths();
  bool try_handle_tag_emergency_swap(VehicleBase&);

  bool is_shot_open() const override { return flow->is_shot_open(); }
  bool is_anything_moving() const override { return field.is_anything_moving(); }
  void clear_orphan_shots() override { flow->clear_orphan_shots(); }
  bool is_paused() const override { return _missing != 0; }
  bool is_waiting_for(int seat) const override { return _missing >> seat & 1; }
  void notify_score_bungee_fall_at(int seat, Vec place) override { bungee_fall(seat, place); }
  void respawn_vehicle_from_sky(int seat, int lives_left) override;

  unsigned _missing = 0, _died = 0;  // bits by seat; the latter in this tick
  bool _drives_bots = true;
  int _bot_timeouts = 0;
};
