#pragma once

#include "battle/flow/arsenal.h"
#include "battle/flow/shot_resolution.h"
#include "battle/setup/rules/match_setup.h"

// A shot of this device's player, of a bot, or of another device's player.
struct ShotCommand {
  Seat seat{0};
  double angle = -45, force = 0;  // the angle is the world's, in degrees

  struct Peer {  // from another device, where it has flown already: it can't be refused any more
    Vec muzzle;
    WeaponType weapon = WeaponType::SHOT1;
    std::optional<BattleItemId> item;
    int seed = 1;
    int total_delay = 0;  // of the shooter, with this shot
  };
  std::optional<Peer> peer;
};

// A shot from the trigger to the end of its turn. It's open until everything has come to rest. People, bots
// and other devices all fire here, so the same rules hold for item, cooldown, wind, seed and delay.
class ShotFlow : public Living {
 public:
  ShotFlow(Schedule&, MatchField&, const MatchSetup&, Arsenal&);

  Signal<const Volley&> shot_fired;             // once, also of a Dual
  Signal<Seat> closing;                         // nothing flies any more, but mobiles may still fall
  Signal<const ShotResolution&> shot_resolved;  // just before the turn ends, which also shortens cooldowns

  bool fire(const ShotCommand&);
  bool may_act(Seat) const;  // it's that seat's turn, it hasn't fired yet, and nobody is waited for

  // What a shot adds to its shooter's delay, besides the time taken: of any shot, and of the seat's next one.
  // For seats that aren't steered here, the next one counts without an item, which would betray it.
  int shot_cost(Seat, WeaponType, std::optional<BattleItemId>) const;
  int next_shot_cost(Seat) const;

  bool is_shot_open() const { return _is_open; }
  int shot_number() const { return _shot; }
  std::optional<Seat> shooter() const { return _shooter; }  // of the last shot
  const Volley& last_volley() const { return _volley; }
  int safety_nets() const { return _safety_nets; }
  ShotResolution resolution(Seat of_turn) const;  // as all stands now

  // Called by the match.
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

  int _shot = 0;  // its number. Tasks that wait for a shot end when it has changed
  bool _is_open = false, _is_closing = false, _second_is_due = false;
  int _ticks_open = 0, _safety_nets = 0;
  int _seeds_drawn = 0;
  std::optional<Seat> _shooter;
  Volley _volley;
  size_t _turn_start_crater_count = 0;
  bool _fired_ss_this_turn = false;
};
