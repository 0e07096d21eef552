#pragma once

#include "battle/online/online_match.h"
#include "network/room_link.h"

// Lets all players see how somebody drives and aims. Nothing of it decides anything: what counts comes with
// his shot.
class AimRelay : public Living {
 public:
  AimRelay(const Schedule&, Match&, RoomLink&, const OnlineMatch&);

  void step();  // before each tick of the match

  // Somebody far away has driven on. The rules have him there at once; whoever draws him lets him glide.
  struct Move {
    Seat seat;
    Vec way;
    double turned;
  };
  Signal<const Move&> moved;

 private:
  struct Pose {  // as it was last told
    Vec place;
    bool faces_right = true;
    double angle = 0;
    std::optional<double> charge;  // 0 to 1
    WeaponType weapon = WeaponType::SHOT1;
  };
  Pose pose(Seat) const;
  void tell_move(const Pose&, Seat), tell_aim(const Pose&, Seat);
  void hear(RoomEvent, const Record&);
  void take_last_move();
  VehicleBase* mobile_of(const Record&);  // whom it tells of; null: he doesn't steer it now, or not there
  void take_aim(VehicleBase&, const Record&), take_move(VehicleBase&, const Record&);

  Match& _match;
  RoomLink& _room;
  const OnlineMatch& _online;
  BySeat<std::optional<double>> _charges;
  Pose _told;
  std::optional<Record> _last_move;  // that was heard, and not yet seen here
  int _last_move_in = 0;             // which turn
  Seconds _moved_at = 0, _aimed_at = 0;
};
