#pragma once

#include "battle/flow/shot_resolution.h"
#include "battle/setup/rules/match_setup.h"

// Somebody pulls the trigger: a person, a bot, or a player far away.
struct ShotCommand {
  int seat = 0;
  double angle = -45, force = 0;  // in the world, in degrees
  WeaponType weapon = WeaponType::SHOT1;
  std::optional<BattleItemId> item;

  struct Peer {  // his shot has flown already, so nothing here can refuse it
    Vec muzzle;
    int seed = 1;
    int total_delay = 0;  // his, with this shot
  };
  std::optional<Peer> peer;
};

// A shot from the trigger to the end of its turn. It's open until everything has come to rest, and closed
// once. This is the only way to shoot, and all are settled alike: item, cooldown, wind, seed and delay.
class ShotFlow : public Living {
 public:
  using TakeItem = std::function<bool(int seat, BattleItemId)>;  // out of a bot's deck; false: it has none
  ShotFlow(Schedule&, const MatchField&, const MatchSetup&, TakeItem);

  Signal<const Volley&> shot_fired;             // once, also of a Dual
  Signal<int> closing;                          // whose shot; everything still moves
  Signal<const ShotResolution&> shot_resolved;  // before the turn ends

  bool fire(const ShotCommand&);
  void arm_item(int seat, std::optional<BattleItemId>);  // for a person's next shot

  bool is_shot_open() const { return _is_open; }
  int shot_number() const { return _shot; }
  std::optional<int> shooter() const { return _shooter; }  // of the last shot
  const Volley& last_volley() const { return _volley; }
  int safety_nets() const { return _safety_nets; }

  // The match calls these.
  void begin_turn();
  void end_turn(int seat);
  void step();  // after the shots' own
  void clear_orphan_shots();

 private:
  bool may_fire(const ShotCommand&) const;
  std::optional<BattleItemId> settle_item(const ShotCommand&, WeaponType);
  int generate_next_shot_seed(int shooter);
  void charge_delay(const ShotCommand&);
  Task fire_again(int shot, int life);
  Task close_shot(int shot);
  void forget_shot();
  void hand_over_turn();
  ShotResolution resolution() const;

  const MatchField _field;
  const uint64_t _seed_base;
  Random _private;
  const TakeItem _take_item;

  int _shot = 0;  // its number: what was meant for another finds it changed
  bool _is_open = false, _is_closing = false, _second_is_due = false;
  int _ticks_open = 0, _safety_nets = 0;
  int _seeds_drawn = 0;
  std::optional<int> _shooter;
  Volley _volley;
  size_t _turn_start_crater_count = 0;
  bool _fired_ss_this_turn = false;
};
