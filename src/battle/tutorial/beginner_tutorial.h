#pragma once

#include "battle/flow/match.h"

// A new player's first battle, in six steps. Each waits until he has done what it asks, whatever else he does
// meanwhile: he can neither lose the battle nor end it too early, and the target never fires. It needs no
// display: it watches the match, and prepares it for each step.
class BeginnerTutorial : public Living {
 public:
  enum Step : uint8_t { MOVE = 1, ANGLE, SHOOT, WEAPON, ITEM, WEATHER, COMPLETED };
  static constexpr Seat PLAYER{0}, TARGET{TEAM_SEATS};

  explicit BeginnerTutorial(Match&);  // which hasn't started

  Signal<Step> step_changed;       // what it needs is ready
  Signal<double> force_suggested;  // for who has never fired: a little less than he'll need

  Step current_step() const { return _step; }
  bool was_dual_armed() const { return _step == ITEM && _was_dual_armed; }
  double ideal_force();  // as a part of the greatest, for the shot that he aims now

  void show_completion_card();  // he has read about the weather

 private:
  void begin_turn(Seat);
  Task pass_turn();
  Task follow();

  void look();
  void look_at_aim();
  void end_shot();

  void advance_to_step(Step);
  void prepare_shot(), prepare_weapon(), prepare_item(), prepare_weather();
  void take_aim(), lower_hopeless_aim(), aim_at(double elevation);
  void let_him_play_again();
  void ensure_dual_slot_ready();

  MatchField& field() { return _match.overrule(); }
  const VehicleBase& own() const { return *_match.mobiles[PLAYER]; }
  const VehicleBase& target() const { return *_match.mobiles[TARGET]; }

  Match& _match;
  Step _step = MOVE;
  const double _start_x;
  struct AimSeen {
    double angle;
    int elevation;
  };
  std::optional<AimSeen> _first_aim;  // once he has let go of the wheels, and stands
  bool _has_fired = false;            // at all
  bool _awaits_shot = false;          // which ends the step
  bool _was_dual_armed = false;

  struct AimedShot {
    WeaponType weapon;
    double angle;
    Vec from, to, wind;
    int ground;
    bool operator==(const AimedShot&) const = default;
  };
  std::optional<AimedShot> _searched;
  double _ideal_force = 0;
};
