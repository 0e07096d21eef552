#pragma once

#include "battle/flow/bot_driver.h"
#include "battle/flow/ledger.h"

// The match's own time. A base class, since all parts of the match need it from the start.
struct MatchTime {
  Schedule schedule;
};

// One match, without a picture. It depends only on its setup: the same one gives the same match at any speed,
// on any machine, whether it's shown or not.
class Match : private MatchTime, public Living, private BattleHost {
 public:
  Match(const MatchSetup&, const MapData&, const MakeBotMinds&);

  void start();             // begins the first turn: listen before
  bool think(const Pace&);  // lets a bot think on. True when it has finished, or there's none
  void step();              // 1/60 s. A bot that hasn't finished thinking does so first
  bool is_over() const { return rules.is_game_over() && !flow.is_shot_open(); }
  int safety_nets() const;  // how often something hung and had to be moved on

  // Pauses the match while its room waits for a player. A bot begins an interrupted turn again.
  void wait_for(Seat seat, bool missing);

  // The seats whose turns end on this device, and whose bots play here. Offline these are all.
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
  const Signal<Seat>& tag_swapped = _tag_swapped;                 // by command
  const Signal<Seat, Vec>& bungee_fall = _bungee_fall;            // who has fallen but will come back; where
  const Signal<Seat, Vec>& dropped_from_sky = _dropped_from_sky;  // who comes back; where to land
  // Who has lost a mobile, and plays on with the second one; the lost one.
  const Signal<Seat, MobileId>& tag_emergency = _tag_emergency;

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

  // Commands to a seat. A weapon can be chosen at any time; the others do nothing unless the seat may act.
  bool may_act(Seat seat) const { return _flow->may_act(seat); }
  Refusal choose_weapon(Seat seat, WeaponType weapon) { return _arsenal.choose_weapon(seat, weapon); }
  Refusal use_item(Seat, BattleItemId);
  Refusal swap_tag(Seat);                  // brings in the second mobile, once a turn
  void turn_cannon(Seat, double degrees);  // upwards is below 0
  void drive(Seat, int way);               // -1 or 1: until it's 0, a shot is fired, or the turn ends
  void charge(Seat, double force);         // when it begins, and each time that the force has changed
  void end_charge(Seat);                   // with or without a shot
  int shot_cost(Seat seat) const { return _flow->next_shot_cost(seat); }
  bool fire(const ShotCommand& command) { return _flow->fire(command); }

  MatchField& overrule() { return _field; }  // for what is decided elsewhere: by a room or the lesson

  const Schedule& time() const { return schedule; }  // for tasks that wait in the match's own time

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
  SeatSet _missing;  // the match waits for these
  SeatSet _died;     // in this tick
  SeatSet _decided_here = SeatSet::all();
  int _bot_timeouts = 0;
};
