#pragma once

#include "battle/flow/match.h"

// A new player's first battle, in six steps. Each waits until the player has done what it asks, whatever else
// happens: the battle can't be lost or won too early, and the target never fires. It has no picture: it
// watches the match, and prepares it for each step.
class BeginnerTutorial : public Living {
 public:
  enum Step : uint8_t { MOVE = 1, ANGLE, SHOOT, WEAPON, ITEM, WEATHER, COMPLETED };
  static constexpr Seat PLAYER{0}, TARGET{TEAM_SEATS};

  explicit BeginnerTutorial(Match&);  // which hasn't started

  Signal<Step> step_changed;       // the match is prepared for it already
  Signal<double> force_suggested;  // before the first shot: a little less than it needs

  Step current_step() const { return _step; }
  bool was_dual_armed() const { return _step == ITEM && _was_dual_armed; }
  double ideal_force();  // as a part of the greatest, for the current aim

  void show_completion_card();  // after the player has read about the weather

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
  void keep_target_behind();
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
  std::optional<AimSeen> _first_aim;  // when the mobile has stopped after driving
  bool _has_fired = false;            // in any step
  bool _awaits_shot = false;          // the step ends with the shot that is under way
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
