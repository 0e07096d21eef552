/*
 * Sends the pose of the mobile that this device steers and applies the poses it hears from other
 * devices. Each step applies a waiting move first, then compares the present pose with _sent, the
 * last one told, and sends a move or an aim if they differ enough. An aim that is heard is applied
 * at once, while a move is kept until the row is empty. Both pass through mobile_of, which refuses
 * seats that this device decides, so these messages don't touch a mobile steered here.
 */
#include "battle/online/aim_relay.h"

#include "battle/online/battle_records.h"

namespace {

struct Spacing {  // the least time between two messages
  Seconds moves, aims;
};
// The spacing alone allows people about 22 moves and 17 aims a second (1 / 0.045 and 1 / 0.06),
// and bots about 13 and 12.
constexpr Spacing PEOPLE = {0.045, 0.06}, BOTS = {0.075, 0.085};
// Smaller changes aren't sent.
constexpr double LEAST_ANGLE = 0.5;    // degrees
constexpr double LEAST_CHARGE = 0.02;  // of the greatest force

}  // namespace

AimRelay::AimRelay(const Schedule& schedule, Match& match, RoomLink& room, const OnlineMatch& online)
    : Living(schedule), _match(match), _room(room), _online(online) {
  for (const VehicleBase& mobile : match.mobiles)
    listen(
        mobile.charging, [this, seat = mobile.seat()](std::optional<double> part) { _charges[seat] = part; });
  // Starts the comparison afresh. Otherwise the first step of a turn would measure this mobile
  // against the pose of the one before it.
  listen(match.rules.turn_started, [this](Seat seat) { _sent = pose(seat); });
  listen(room.heard, [this](RoomEvent event, const Record& record) { hear(event, record); });
}

AimRelay::Pose AimRelay::pose(Seat seat) const {
  const VehicleBase& it = *_match.mobiles[seat];
  const Aim& aim = it.aim();
  return {it.place(), aim.faces_right(), aim.current_angle(), _charges[seat], aim.weapon()};
}

// Sending

void AimRelay::step() {
  apply_last_move();
  const std::optional<Seat> seat = _match.rules.current_player();
  if (!seat || !_match.may_act(*seat) || !_online.decides(*seat)) return;
  const Pose shown = pose(*seat);
  const Spacing& spacing = _match.combatants[*seat].is_bot ? BOTS : PEOPLE;
  const bool has_moved = shown.place != _sent.place || shown.faces_right != _sent.faces_right;
  // A move that comes too early isn't lost: _sent stays as it was, so the difference is still
  // there at a later step.
  if (has_moved && now(REAL) - _move_sent_at >= spacing.moves) send_move(shown, *seat);

  // Others don't see which weapon is chosen until the cannon or the charge changes, too.
  const double turned = std::abs(shown.angle - _sent.angle);
  const double charged = std::abs(shown.charge.value_or(0) - _sent.charge.value_or(0));
  // The start and the end of charging go out without waiting for the spacing. They need their own
  // test, since no charge and a charge of 0 look alike in the difference above.
  const bool must_be_seen = shown.charge.has_value() != _sent.charge.has_value() ||
                            (shown.weapon != _sent.weapon && turned + charged > 0);
  const bool is_due = now(REAL) - _aim_sent_at >= spacing.aims;
  // Small changes add up, because _sent.angle changes only when an aim is sent: three turns of 0.2
  // degrees make 0.6, which passes 0.5.
  if (must_be_seen || (is_due && (turned >= LEAST_ANGLE || charged >= LEAST_CHARGE))) send_aim(shown, *seat);
}

void AimRelay::send_move(const Pose& pose, Seat seat) {
  const VehicleBase& mobile = *_match.mobiles[seat];
  _move_sent_at = now(REAL);
  // The message carries the angle, too, but _sent.angle is left alone, so an aim that is due still
  // goes out.
  _sent.place = pose.place, _sent.faces_right = pose.faces_right;
  _room.send(
      RoomEvent::MOVE_UPDATE,
      Record()
          .set("slot_idx", int(seat))
          .set("x", double(pose.place.x))
          .set("y", double(pose.place.y))
          .set("rot", mobile.chassis().tilt())
          .set("facing_right", pose.faces_right)
          .set("angle_deg", pose.angle)
          .set("fuel", mobile.fuel()));
}

void AimRelay::send_aim(const Pose& pose, Seat seat) {
  _aim_sent_at = now(REAL);
  _sent.angle = pose.angle, _sent.charge = pose.charge, _sent.weapon = pose.weapon;
  _room.send(
      RoomEvent::AIM_UPDATE,
      Record()
          .set("slot_idx", int(seat))
          .set("angle_deg", pose.angle)
          .set("power_ratio", pose.charge.value_or(0))
          .set("weapon_type", int(pose.weapon))
          .set("is_charging", pose.charge.has_value()));
}

// Receiving

void AimRelay::hear(RoomEvent event, const Record& record) {
  if (event == RoomEvent::MOVE_UPDATE) _last_move = record, _last_move_turn = _room.row().newest_turn();
  if (event != RoomEvent::AIM_UPDATE) return;
  if (VehicleBase* const mobile = mobile_of(record)) apply_aim(*mobile, record);
}

// Moves arrive outside the row, so one is applied only when nothing older waits there: an item that was used
// before it would put the mobile back. A slow phone may also receive it before the player's turn has begun
// here. One from an earlier turn is dropped, since the shot after it may have moved the mobile.
void AimRelay::apply_last_move() {
  if (!_last_move || !_room.row().is_empty()) return;
  // Emptied before the turn is compared, so a move from another turn is dropped for good and not
  // tried again at each step.
  const Record record = *std::exchange(_last_move, {});
  if (_last_move_turn != _room.row().turn_number()) return;
  if (VehicleBase* const mobile = mobile_of(record)) apply_move(*mobile, record);
}

VehicleBase* AimRelay::mobile_of(const Record& record) {
  const std::optional<Seat> seat = read_seat(record, "slot_idx");
  const bool is_steered_elsewhere = seat && !_online.decides(*seat) && _match.may_act(*seat);
  return is_steered_elsewhere && !_room.row().is_behind() ? _match.overrule().mobile(*seat) : nullptr;
}

void AimRelay::apply_aim(VehicleBase& mobile, const Record& record) {
  const std::optional<BattleItemId> item = BattleItems::find_item(record.text("modifier"));
  const bool is_aerial = item == BattleItemId("teleport") || item == BattleItemId("dual_plus");
  mobile.choose_weapon(WeaponType(int(record.number("weapon_type", 1, 1, 3))), is_aerial);
  mobile.set_current_angle(record.number("angle_deg", 45, -360, 360));
  const bool is_charging = record.flag("is_charging", false);
  mobile.set_charging_power(is_charging, is_charging ? record.number("power_ratio", 0, 0, 1) : 0);
}

void AimRelay::apply_move(VehicleBase& mobile, const Record& record) {
  const Vec before = mobile.place();
  const double tilt = mobile.chassis().tilt();
  const ResolvedTankState state = read_state(record, resolved_state(_match.field, mobile.seat()));
  mobile.set_place_authoritative({state.x, state.y}, state.rot, state.facing_right);
  mobile.set_current_angle(record.number("angle_deg", mobile.aim().current_angle(), -360, 360));
  mobile.set_fuel_authoritative(record.number("fuel", mobile.fuel(), 0, 1e6));
  // Measured from the mobile after the change, not from the message, so listeners get the way it
  // really went.
  moved({mobile.seat(), mobile.place() - before, mobile.chassis().tilt() - tilt});
}
