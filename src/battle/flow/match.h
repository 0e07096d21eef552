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

  void start();             // the first turn begins. Whoever wants to hear of it listens before
  bool think(const Pace&);  // a bot, if one does. No tick can come before it's done: then it's true
  void step();              // 1/60 s. Whatever a bot hasn't thought through yet, it thinks now
  bool is_over() const { return rules.is_game_over() && !flow.is_shot_open(); }
  int safety_nets() const;  // how often something hung and had to be moved on

  // Its room waits for somebody, and the match with it. Bots then begin their turn anew.
  void wait_for(Seat seat, bool missing);

  // Whose turns end on this device, and whose bots play here: all, unless a room shares them out.
  void decide_for(SeatSet);

  const MatchSetup setup;
  const MapData map;

 private:
  MatchField _field;
  Arsenal _arsenal{_field};
  Own<ShotFlow> _flow;
  Own<Ledger> _ledger;
  Own<BotDriver> _bots;
  Signal<Seat> _tag_swapped;
  Signal<Seat, Vec> _bungee_fall, _dropped_from_sky;
  Signal<Seat, MobileId> _tag_emergency;

 public:
  const Signal<Seat>& tag_swapped = _tag_swapped;                 // by whoever steers it
  const Signal<Seat, Vec>& bungee_fall = _bungee_fall;            // who fell, and comes back; where
  const Signal<Seat, Vec>& dropped_from_sky = _dropped_from_sky;  // who, and where he'll land
  const Signal<Seat, MobileId>& tag_emergency =
      _tag_emergency;  // whose second mobile took over, and from which

  const MatchField& field = _field;
  const DestructibleTerrain& terrain = _field.terrain;
  const SatelliteSystem& weather = _field.weather;
  const OrbitalCannon& cannon = _field.cannon;
  const Mobiles& mobiles = _field.mobiles;
  const Combatants& combatants = _field.combatants;
  const Projectiles& shots = _field.shots;
  const GameManager& rules = _field.rules;
  const Arsenal& arsenal = _arsenal;
  const ShotFlow& flow = *_flow;
  const Ledger& ledger = *_ledger;
  const BotDriver& bots = *_bots;

  // Whoever steers a seat. A weapon can be chosen at any time; all else changes nothing unless he may act.
  bool may_act(Seat seat) const { return _flow->may_act(seat); }
  Refusal choose_weapon(Seat seat, WeaponType weapon) { return _arsenal.choose_weapon(seat, weapon); }
  Refusal use_item(Seat, BattleItemId);
  Refusal swap_tag(Seat);                  // his second mobile comes in, once a turn
  void turn_cannon(Seat, double degrees);  // upwards is below 0
  void drive(Seat, int way);               // -1 or 1, and on and on until it's 0, he fires, or his turn ends
  void charge(Seat, double force);         // also each time that it has grown
  void end_charge(Seat);                   // however it ended
  int shot_cost(Seat seat) const { return _flow->next_shot_cost(seat); }
  bool fire(const ShotCommand& command) { return _flow->fire(command); }

  MatchField& overrule() { return _field; }  // for whatever others decide: a room, the lesson

  const Schedule& time() const { return schedule; }  // for whoever counts the match's own seconds

 private:
  void begin_turn();
  void drive_on();
  void play_for_bot();
  void advance_weather();
  void settle_deaths();
  bool try_handle_tag_emergency_swap(VehicleBase&);

  bool is_shot_open() const override { return _flow->is_shot_open(); }
  bool is_anything_moving() const override { return field.is_anything_moving(); }
  void clear_orphan_shots() override { _flow->clear_orphan_shots(); }
  bool is_paused() const override { return !_missing.empty(); }
  bool decides_for(Seat seat) const override { return _decided_here.has(seat); }
  void notify_score_bungee_fall_at(Seat seat, Vec place) override { _bungee_fall(seat, place); }
  void respawn_vehicle_from_sky(Seat seat, int lives_left) override;

  struct Drive {
    Seat seat{0};
    int way = 0;
  } _drive;
  SeatSet _missing, _died;  // the latter in this tick
  SeatSet _decided_here = SeatSet::all();
  int _bot_timeouts = 0;
};
