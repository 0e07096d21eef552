#pragma once

#include "battle/flow/match.h"
#include "kit/services.h"
#include "kit/teams.h"
#include "vehicles/mobile_look.h"
#include "vehicles/overhead_display.h"
#include "world/battle_camera.h"

inline constexpr Vec CHEST = {0, -40};  // the pilot's, from the place of the mobile

// The mobiles of a match as they're seen: each with its pilot, name and health, gliding between two ticks.
// They lie in the world.
class Fighters : public Widget {
 public:
  Fighters(const Services&, const Match&, const BattleCamera&);

  void mark_own(Seat seat) { _own = seat; }
  // Speech keeps clear of the board at the glass's left edge, whose place in the world this gives.
  void speak_beside(std::function<Rect()> board) { _board = std::move(board); }
  void remember_places();                     // before each tick
  void glide(Seat, Vec way, double turned);   // a move of another device: drawn more smoothly than it came
  std::optional<Vec> place(Seat seat) const;  // nothing: it isn't drawn
  Vec muzzle(Seat seat) const;                // of the drawn weapon
  const std::vector<Rect>& names() const { return _names; }  // their places in the world
  SharedImage portrait(Seat seat) const;                     // of the pilot, without wings or the like

  void burst(Seat seat);                         // at the place of a tick ago: it returns elsewhere
  void say(Seat seat, const std::string& text);  // over the pilot's head, for some seconds
  void cheer(Seat seat);
  void celebrate(Seat seat);  // with a face that stays a while
  void triumph(Seat seat);    // celebrates in confetti, and doesn't stop

 private:
  struct Lag {  // from the real place to the drawn one
    Vec way;
    double turned = 0;
    Lag operator*(double part) const { return {way * part, turned * part}; }
    Lag operator+(const Lag& more) const { return {way + more.way, turned + more.turned}; }
  };
  struct Fighter {
    Maybe<MobileLook> look;
    Maybe<OverheadDisplay> overhead;
    Vec before;  // a tick ago
    double tilt_before = 0;
    Lag lag, lag_before;
    int catches_up_in = 0;  // ticks
    Seconds hit_at = -100;
    float name_lowered = 0;  // below other names
    float sign_raised = 0;   // the turn's, over the cannon's needle
    bool has_won = false;
  };

  struct Burst {
    Seat seat;
    Vec at;
    Seconds since;
  };

  Lag lag(Seat) const;
  Part picture() override;
  Part fighter(Seat seat) const, flung_hull(const Burst&) const;
  Task rejoice(Seat seat);
  MobileStatus status(Seat seat) const;
  Task keep_names_apart();
  double room_for_needle(Seat seat) const;  // below the turn's sign
  Task prepare_partners();                  // pictures of the second mobiles of a TAG match
  const VehicleBase* mobile(Seat seat) const { return _match.mobiles[seat]; }
  const AvatarLoadout& worn(Seat seat) const { return _match.setup.seats[seat].avatar_loadout; }

  const Services _services;
  const Match& _match;
  const BattleCamera& _camera;
  BySeat<Fighter> _fighters;
  std::optional<Seat> _own;
  std::vector<Burst> _bursts;
  std::vector<Rect> _names;
  std::function<Rect()> _board;
};
