#include "battle/online/online_match.h"

#include "battle/online/battle_records.h"

OnlineMatch::OnlineMatch(Match& match, MatchRow& row, Seat me)
    : Living(match.time()), _match(match), _row(row), _me(me) {
  _decides.add(me);
  _match.decide_for(_decides);
  _match.overrule().rules.obey_room(true);
  listen(match.flow.shot_fired, [this](const Volley& volley) {
    if (_is_repeating_shot) return;
    const ResolvedTankState state = resolved_state(_match.field, volley.shooter);
    const bool is_moving = !_match.mobiles[volley.shooter]->at_rest(_match.field.island());
    if (is_moving) restart_movement(state);
    say(RoomEvent::SHOT_FIRED,
        written(volley, state)
            .set("is_moving", is_moving)
            .set("thor_energy", _match.cannon.thor_accumulated_energy())
            .set("thor_level", _match.cannon.thor_level()));
  });
  listen(match.arsenal.item_used, [this](const Arsenal::UsedItem& it) { send_item(it); });
  listen(match.tag_swapped, [this](Seat seat) {
    say(RoomEvent::TAG_SWAP, written(resolved_state(_match.field, seat)));
  });
}

void OnlineMatch::say(RoomEvent event, Record record) {
  write_air(record, _match.field);
  _row.say(event, record, int64_t(now() * 1000));
}

// The new wind is sent in rounded steps, so this device's is rounded, too.
void OnlineMatch::send_item(const Arsenal::UsedItem& used) {
  const Record record = written(resolved_state(_match.field, used.seat))
                            .set("item_id", used.item->id)
                            .set("message", used.message());
  if (used.item == "wind_change") {
    Record with_air = record;
    write_air(with_air, _match.field);
    apply_air(_match.overrule(), with_air);
  }
  say(RoomEvent::ITEM_USED, record);
}

void OnlineMatch::step() {
  if (_match.rules.is_game_over()) return;
  if (!_is_alone && !_match.rules.obeys_room()) play_alone();  // it has waited too long for a turn
  if (_match.flow.is_shot_open() || _match.field.is_anything_moving()) return;
  if (!_turn_start) remember_turn_start();  // the first: all mobiles have just come to rest where they start
  if (const std::optional<MatchEvent> event = _row.next_event()) return apply(*event);
  if (_is_alone) return;

  _decides = decided_here();
  _match.decide_for(_decides);
  if (!_turn || _has_sent_result || !_decides.has(*_turn) || _match.rules.is_turn_active()) return;
  _has_sent_result = true;
  say(RoomEvent::SHOT_RESOLUTION, written(_match.flow.resolution(*_turn)));
  result_sent(*_turn);
}

// The player's own seat. The host's device also decides for bots and for players who are gone or cut off,
// unless the match waits for them.
SeatSet OnlineMatch::decided_here() const {
  SeatSet seats;
  seats.add(_me);
  if (_attendance.host != _me) return seats;
  const SeatSet absent = _attendance.missing.without(_attendance.awaited);
  for (const Seat seat : ALL_SEATS)
    if (_match.combatants[seat].is_bot || _attendance.gone.has(seat) || absent.has(seat)) seats.add(seat);
  return seats;
}

// This device stops deciding for a seat at once, but begins only when all that waits in the row is applied.
void OnlineMatch::hear(const Attendance& now) {
  _attendance = now;
  _has_sent_result = false;  // the server may have refused it from this device, and would take it now
  if (_is_alone) return;
  for (const Seat seat : ALL_SEATS) _match.wait_for(seat, now.awaited.has(seat));
  _decides = _decides.within(decided_here());
  _match.decide_for(_decides);
}

void OnlineMatch::play_alone() {
  _is_alone = true;
  _turn.reset();
  _row.play_alone();
  for (const Seat seat : ALL_SEATS) _match.wait_for(seat, false);
  _match.decide_for(SeatSet::all());
  _match.overrule().rules.obey_room(false);
}

void OnlineMatch::apply(const MatchEvent& event) {
  const Record& payload = event.payload;
  GameManager& rules = _match.overrule().rules;
  switch (event.event) {
    case RoomEvent::TURN_CHANGED:
      return begin_turn(read_seat(payload, "next_slot_idx"), payload);
    case RoomEvent::ITEM_USED:
    case RoomEvent::TAG_SWAP:
      return apply_command(payload);
    case RoomEvent::SHOT_FIRED:
      return repeat_shot(payload);
    case RoomEvent::SHOT_RESOLUTION:
      return apply_result(payload);
    case RoomEvent::MATCH_SNAPSHOT:
      return apply_snapshot(payload);
    case RoomEvent::PLAYER_ABANDONED:
    case RoomEvent::PARTICIPANT_LEFT:
      if (const std::optional<Seat> seat = read_seat(payload, "slot_idx"))
        rules.eliminate_disconnected_participant(*seat);
      return;
    case RoomEvent::MATCH_OVER:
      if (const auto verdict = read_winner(payload)) rules.end_by_result(verdict->winner);
      return;
    default:
      return;  // nothing else waits
  }
}

void OnlineMatch::remember_turn_start() {
  _turn_start = _match.flow.resolution(_me);
  _turn_start->craters = _match.terrain.export_craters_snapshot();
}

// Foreign servers may announce a turn twice. Ours learns only from results who is alive, and may give a turn
// to a dead player: the rules don't begin it, and so the player's device sends a result at once.
void OnlineMatch::begin_turn(std::optional<Seat> next, const Record& air) {
  GameManager& rules = _match.overrule().rules;
  const bool begins = next && _match.combatants[*next].plays && !(_turn == next && rules.is_turn_of(*next));
  if (begins) remember_turn_start();
  apply_air(_match.overrule(), air);
  if (!begins) return;
  _turn = next;
  _has_sent_result = false;
  rules.apply_authoritative_remote_turn(*next);
}

void OnlineMatch::apply_command(const Record& record) {
  const std::optional<Seat> seat = read_seat(record, "slot_idx");
  if (!seat || !_match.field.lives(*seat)) return;
  ResolvedTankState state = read_state(record, resolved_state(_match.field, *seat));
  const std::optional<BattleItemId> item = BattleItems::find_item(record.text("item_id"));
  if (item) BattleItems::consume_item(state.deck, *item);
  apply_state(_match.overrule(), state);
  apply_air(_match.overrule(), record);
  if (!item) return;
  if (!(*item)->is_instant()) _match.overrule().mobile(*seat)->trigger_item_fire_state();
  item_used_elsewhere({*seat, *item});
}

// A device that is far behind skips the shots and only applies their results. A host may let bots play faster
// than anybody can watch, and this player's own turn would be over before the device gets there.
void OnlineMatch::repeat_shot(const Record& record) {
  if (_row.may_skip_shots()) return _match.overrule().rules.end_current_turn();
  const std::optional<Seat> seat = read_seat(record, "slot_idx");
  if (!seat || !_match.field.lives(*seat)) return;
  ResolvedTankState shooter = read_state(record, resolved_state(_match.field, *seat));
  shooter.ss_cooldown = _match.combatants[*seat].ss_cooldown;  // the shot itself begins it anew
  apply_state(_match.overrule(), shooter);
  if (record.flag("is_moving", false)) restart_movement(shooter);
  apply_air(_match.overrule(), record);
  _is_repeating_shot = true;
  _match.fire(read_shot(record, shooter));
  _is_repeating_shot = false;
}

// A mobile that drives or slides while it fires comes to rest only after the shot. Its speed isn't sent, so
// it loses that on all devices, and moves on from a standstill.
void OnlineMatch::restart_movement(const ResolvedTankState& state) {
  _match.overrule().mobile(state.slot_idx)->go_on_from({state.x, state.y}, state.rot, state.facing_right);
}

void OnlineMatch::apply_result(const Record& record) {
  MatchField& field = _match.overrule();
  field.rules.end_remote_turn();
  const ShotResolution result = read_result(record, _match.flow.resolution(_me));
  const auto strength = [&](Seat seat) {
    const Hull& hull = field.mobile(seat)->hull();
    return field.lives(seat) ? hull.health() + hull.shield_hp() : 0;
  };
  BySeat<double> before = {};
  for (const ResolvedTankState& state : result.players) before[state.slot_idx] = strength(state.slot_idx);
  std::vector<CraterEntry> craters = _turn_start->craters;
  craters.insert(craters.end(), result.craters.begin(), result.craters.end());
  result_applied(apply_resolution(field, result, craters));
  for (const ResolvedTankState& state : result.players)
    if (const double lost = before[state.slot_idx] - strength(state.slot_idx); lost > 0)
      harmed(state.slot_idx, lost);
  _turn.reset();
  // Foreign servers drop verdicts from results, so the rules judge by what is left. Ours passes them on, and
  // without one it says itself when the match is over: its room couldn't play another before that.
  const std::optional<GameManager::Verdict> verdict =
      result.verdict || _row.is_kept_by_server() ? result.verdict : field.rules.judge();
  if (verdict) field.rules.end_by_result(verdict->winner);
}

void OnlineMatch::apply_snapshot(const Record& record) {
  MatchField& field = _match.overrule();
  _is_alone = false;
  field.rules.obey_room(true);
  field.rules.end_current_turn();
  const ShotResolution last = read_result(record, *_turn_start);
  apply_resolution(field, last, last.craters);
  _turn.reset();
  hear(_attendance);  // it may have changed while this device played alone
  begin_turn(read_seat(record, "active_turn_slot"), record);
}
