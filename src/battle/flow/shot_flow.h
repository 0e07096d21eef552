#pragma once

#include "battle/flow/arsenal.h"
#include "battle/flow/shot_resolution.h"
#include "battle/setup/rules/match_setup.h"

// Somebody pulls the trigger: a person, a bot, or a player far away.
struct ShotCommand {
  Seat seat{0};
  double angle = -45, force = 0;  // in the world, in degrees

  struct Peer {  // his shot has flown already, so nothing here can refuse it
    Vec muzzle;
    WeaponType weapon = WeaponType::SHOT1;
    std::optional<BattleItemId> item;
    int seed = 1;
    int total_delay = 0;  // his, with this shot
  };
  std::optional<Peer> peer;
};

// A shot from the trigger to the end of its turn. It's open until everything has come to rest, and closed
// once. This is the only way to shoot, and all are settled alike: item, cooldown, wind, seed and delay.
class ShotFlow : public Living {
 public:
  ShotFlow(Schedule&, MatchField&, const MatchSetup&, Arsenal&);

  Signal<const Volley&> shot_fired;             // once, also of a Dual
  Signal<Seat> closing;                         // whose shot; everything still moves
  Signal<const ShotResolution&> shot_resolved;  // before the turn ends, and with it a cooldown's turn

  bool fire(const ShotCommand&);
  bool may_act(Seat) const;  // whoever steers that seat: its turn, and no shot yet

  // What a shot adds to its shooter's delay beside the time that he takes: once it's fired, and foretold for
  // his next one. What others have armed nobody knows.
  int shot_cost(Seat, WeaponType, std::optional<BattleItemId>) const;
  int next_shot_cost(Seat) const;

  bool is_shot_open() const { return _is_open; }
  int shot_number() const { return _shot; }
  std::optional<Seat> shooter() const { return _shooter; }  // of the last shot
  const Volley& last_volley() const { return _volley; }
  int safety_nets() const { return _safety_nets; }
  ShotResolution resolution(Seat of_turn) const;  // as all stands now

  // The match calls these.
  void begin_turn();
  void end_turn(Seat seat);
  void step();  // after the shots' own
  void clear_orphan_shots();

 private:
  bool may_fire(const ShotCommand&) const;
  int generate_next_shot_seed(Seat shooter);
  void charge_delay(const ShotCommand&);
  void launch(const Volley&);
  Task fire_again(int shot, int life);
  Task close_shot(int shot);
  void forget_shot();

  MatchField& _field;
  const uint64_t _seed_base;
  Random _private;
  Arsenal& _arsenal;

  int _shot = 0;  // its number: what was meant for another finds it changed
  bool _is_open = false, _is_closing = false, _second_is_due = false;
  int _ticks_open = 0, _safety_nets = 0;
  int _seeds_drawn = 0;
  std::optional<Seat> _shooter;
  Volley _volley;
  size_t _turn_start_crater_count = 0;
  bool _fired_ss_this_turn = false;
};
