#pragma once

#include "battle/flow/match.h"
#include "kit/services.h"
#include "vehicles/mobile_look.h"
#include "vehicles/overhead_display.h"
#include "world/battle_camera.h"

inline constexpr Colour TEAM_COLOURS[] = {0x38bdf8, 0xff6b6b};
inline constexpr Vec CHEST = {0, -40};  // a pilot's, from where his mobile stands

// The mobiles of a match as they're seen: each with its pilot, name and health, gliding between two ticks.
// They lie in the world.
class Fighters : public Widget {
 public:
  Fighters(const Services&, const Match&, const BattleCamera&);

  void mark_own(int seat) { _own = seat; }
  void remember_places();                    // before each tick
  std::optional<Vec> place(int seat) const;  // nowhere: he isn't seen
  Vec muzzle(int seat) const;                // of his drawn weapon
  SharedImage portrait(int seat) const;      // without wings or whatever else he wears on his back

  void burst(int seat);  // where he was a tick ago: he comes back elsewhere
  void cheer(int seat);
  void celebrate(int seat);  // with a face that stays a while
  void triumph(int seat);    // has won: he celebrates in confetti, and doesn't stop

 private:
  struct Fighter {
    Maybe<MobileLook> look;
    Maybe<OverheadDisplay> overhead;
    Vec before;  // a tick ago
    double tilt_before = 0;
    bool has_won = false;
  };

  struct Burst {
    int seat;
    Vec at;
    Seconds since;
  };

  Part picture() override;
  Part fighter(int seat) const, flung_hull(const Burst&) const;
  Task rejoice(int seat);
  MobileStatus status(int seat) const;
  int names_here(int seat) const;  // of those before him
  Task prepare_partners();         // who may come in later, in a TAG match
  const VehicleBase* mobile(int seat) const { return _match.mobiles[size_t(seat)].get(); }
  const AvatarLoadout& worn(int seat) const { return _match.setup.seats[size_t(seat)].avatar_loadout; }

  const Services _services;
  const Match& _match;
  const BattleCamera& _camera;
  std::array<Fighter, SEATS> _fighters;
  std::optional<int> _own;
  std::vector<Burst> _bursts;
};
