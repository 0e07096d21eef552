#pragma once

#include "battle/online/online_match.h"
#include "network/room_link.h"

// Shows all players of a room how the one on turn drives and aims. It's only for the eye: the shot brings the
// place and the aim that count.
class AimRelay : public Living {
 public:
  AimRelay(const Schedule&, Match&, RoomLink&, const OnlineMatch&);

  void step();  // before each tick of the match

  // Another device's mobile has driven on. It's there at once; what draws it lets it glide.
  struct Move {
    Seat seat;
    Vec way;
    double turned;  // with the ground, in radians
  };
  Signal<const Move&> moved;

 private:
  struct Pose {
    Vec place;
    bool faces_right = true;
    double angle = 0;
    std::optional<double> charge;  // 0 to 1
    WeaponType weapon = WeaponType::SHOT1;
  };
  Pose pose(Seat) const;
  void send_move(const Pose&, Seat), send_aim(const Pose&, Seat);
  void hear(RoomEvent, const Record&);
  void apply_last_move();
  VehicleBase* mobile_of(const Record&);  // null unless another device steers it now
  void apply_aim(VehicleBase&, const Record&), apply_move(VehicleBase&, const Record&);

  Match& _match;
  RoomLink& _room;
  const OnlineMatch& _online;
  BySeat<std::optional<double>> _charges;
  Pose _sent;
  std::optional<Record> _last_move;  // received, and not applied yet
  int _last_move_turn = 0;
  Seconds _move_sent_at = 0, _aim_sent_at = 0;
};
