#pragma once

#include "battle/flow/match.h"
#include "battle/hud/aim_gauge.h"
#include "battle/hud/fire_control.h"
#include "world/battle_camera.h"

// What a player sees around the own mobile while aiming: how far the cannon can turn, how its shot would
// begin, and that a special one is loaded. It lies in the world, where the mobiles are drawn.
class AimSight : public Widget {
 public:
  using PlaceOf = std::function<std::optional<Vec>(Seat)>;  // as it's drawn, between two ticks
  AimSight(const Match&, const FireControl&, const BattleCamera&, PlaceOf);

  static Vec needle_tip(const VehicleBase&);  // from where the mobile stands

 private:
  struct Aimed {
    Seat seat;
    Vec place;
  };
  struct LineInput {
    Vec from, wind;
    double angle = 0, force = 0, gravity = 0;
    TrajStyle style = TrajStyle::ARC_CLEAN;
    bool burrows = false;
    int ground = -1;  // its revision
    bool operator==(const LineInput&) const = default;
  };
  struct Line {
    std::vector<Vec> points;
    Colour dashes = WHITE, below = WHITE;
    bool warns = false;

    Part picture() const;
  };
  struct Flash {
    Vec at;
    double angle = 0;
    Seconds since = -10;
  };

  Part picture() override;
  Part launch_flash() const;
  std::optional<Aimed> aimed() const;
  AimGauge gauge(const Aimed&) const;
  LineInput line_input(const Aimed&) const;
  Line compute(const LineInput&) const;
  const Line& line(const Aimed&) const;

  const Match& _match;
  const FireControl& _fire;
  const BattleCamera& _camera;
  const PlaceOf _place_of;
  BySeat<std::optional<double>> _last_angles;  // of the cannons, at their last shots
  mutable LineInput _line_input;               // of _line, which is computed again only when that changes
  mutable Line _line;
  Line _line_before_charge;  // shown while the force rises, which would give the distance away
  Flash _flash;
};
