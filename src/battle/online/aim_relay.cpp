#include "battle/online/aim_relay.h"

#include "battle/online/battle_records.h"

namespace {

struct Spacing {
  Seconds moves, aims;
};
constexpr Spacing PEOPLE = {0.045, 0.06}, BOTS = {0.075, 0.085};
constexpr double LEAST_ANGLE = 0.5, LEAST_CHARGE = 0.02;

}  // namespace

AimRelay::AimRelay(const Schedule& schedule, Match& match, RoomLink& room, const OnlineMatch& online)
    : Living(schedule), _match(match), _room(room), _online(online) {
  for (const VehicleBase& mobile : match.mobiles)
    listen(
        mobile.charging, [this, seat = mobile.seat()](std::optional<double> part) { _charges[seat] = part; });
  listen(match.rules.turn_started, [this](Seat seat) { _told = pose(seat); });
  listen(room.heard, [this](RoomEvent event, const Record& its) { hear(event, its); });
}

AimRelay::Pose AimRelay::pose(Seat seat) const {
  const VehicleBase& it = *_match.mobiles[seat];
  const Aim& aim = it.aim();
  return {it.place(), aim.faces_right(), aim.current_angle(), _charges[seat], aim.weapon()};
}

// Saying

void AimRelay::step() {
  take_last_move();
  const std::optional<Seat> seat = _match.rules.current_player();
  if (!seat || !_match.may_act(*seat) || !_online.decides(*seat)) return;
  const Pose its = pose(*seat);
  const Spacing& spacing = _match.combatants[*seat].is_bot ? BOTS : PEOPLE;
  const bool is_elsewhere = its.place != _told.place || its.faces_right != _told.faces_right;
  if (is_elsewhere && now(REAL) - _moved_at >= spacing.moves) tell_move(its, *seat);

  // A new weapon alone is nothing to see. With the next change all hear of it at once.
  const double turned = std::abs(its.angle - _told.angle);
  const double charged = std::abs(its.charge.value_or(0) - _told.charge.value_or(0));
  const bool is_another = its.charge.has_value() != _told.charge.has_value() ||
                          (its.weapon != _told.weapon && turned + charged > 0);
  const bool is_due = now(REAL) - _aimed_at >= spacing.aims;
  if (is_another || (is_due && (turned >= LEAST_ANGLE || charged >= LEAST_CHARGE))) tell_aim(its, *seat);
}

void AimRelay::tell_move(const Pose& its, Seat seat) {
  const VehicleBase& mobile = *_match.mobiles[seat];
  _moved_at = now(REAL);
  _told.place = its.place, _told.faces_right = its.faces_right;
  _room.send(
      RoomEvent::MOVE_UPDATE,
      Record()
          .set("slot_idx", int(seat))
          .set("x", double(its.place.x))
          .set("y", double(its.place.y))
          .set("rot", mobile.chassis().tilt())
          .set("facing_right", its.faces_right)
          .set("angle_deg", its.angle)
          .set("fuel", mobile.fuel()));
}

void AimRelay::tell_aim(const Pose& its, Seat seat) {
  _aimed_at = now(REAL);
  _told.angle = its.angle, _told.charge = its.charge, _told.weapon = its.weapon;
  _room.send(
      RoomEvent::AIM_UPDATE,
      Record()
          .set("slot_idx", int(seat))
          .set("angle_deg", its.angle)
          .set("power_ratio", its.charge.value_or(0))
          .set("weapon_type", int(its.weapon))
          .set("is_charging", its.charge.has_value()));
}

// Hearing

void AimRelay::hear(RoomEvent event, const Record& its) {
  if (event == RoomEvent::MOVE_UPDATE) _last_move = its, _last_move_in = _room.row().newest_turn();
  if (event != RoomEvent::AIM_UPDATE) return;
  if (VehicleBase* const his = mobile_of(its)) take_aim(*his, its);
}

// What waits in the row is older: an item that he has used before would put him back. And a slow phone hears
// of his way before his turn has begun there. Where he was a turn ago, his own shot may have taken him away.
void AimRelay::take_last_move() {
  if (!_last_move || !_room.row().is_empty()) return;
  const Record its = *std::exchange(_last_move, {});
  if (_last_move_in != _room.row().turn_number()) return;
  if (VehicleBase* const his = mobile_of(its)) take_move(*his, its);
}

VehicleBase* AimRelay::mobile_of(const Record& its) {
  const std::optional<Seat> seat = read_seat(its, "slot_idx");
  const bool is_steered_there = seat && !_online.decides(*seat) && _match.may_act(*seat);
  return is_steered_there && !_room.row().is_behind() ? _match.overrule().mobile(*seat) : nullptr;
}

void AimRelay::take_aim(VehicleBase& mobile, const Record& its) {
  const std::optional<BattleItemId> item = BattleItems::find_item(its.text("modifier"));
  const bool is_aerial = item == BattleItemId("teleport") || item == BattleItemId("dual_plus");
  mobile.choose_weapon(WeaponType(int(its.number("weapon_type", 1, 1, 3))), is_aerial);
  mobile.set_current_angle(its.number("angle_deg", 45, -360, 360));
  const bool is_charging = its.flag("is_charging", false);
  mobile.set_charging_power(is_charging, is_charging ? its.number("power_ratio", 0, 0, 1) : 0);
}

void AimRelay::take_move(VehicleBase& mobile, const Record& its) {
  const Vec before = mobile.place();
  const double tilt = mobile.chassis().tilt();
  const ResolvedTankState there = read_state(its, resolved_state(_match.field, mobile.seat()));
  mobile.set_place_authoritative({there.x, there.y}, there.rot, there.facing_right);
  mobile.set_current_angle(its.number("angle_deg", mobile.aim().current_angle(), -360, 360));
  mobile.set_fuel_authoritative(its.number("fuel", mobile.fuel(), 0, 1e6));
  moved({mobile.seat(), mobile.place() - before, mobile.chassis().tilt() - tilt});
}
