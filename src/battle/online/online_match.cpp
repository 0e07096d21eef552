#include "battle/online/online_match.h"

#include "battle/online/battle_records.h"

OnlineMatch::OnlineMatch(Match& match, MatchRow& row, Seat me)
    : Living(match.time()), _match(match), _row(row), _me(me) {
  _decides.add(me);
  _match.decide_for(_decides);
  _match.overrule().rules.obey_room(true);
  listen(match.flow.shot_fired, [this](const Volley& it) {
    if (_repeats) return;
    const ResolvedTankState his = resolved_state(_match.field, it.shooter);
    const bool is_moving = !_match.mobiles[it.shooter]->at_rest(_match.field.island());
    if (is_moving) go_on_alike(his);
    say(RoomEvent::SHOT_FIRED,
        written(it, his)
            .set("is_moving", is_moving)
            .set("thor_energy", _match.cannon.thor_accumulated_energy())
            .set("thor_level", _match.cannon.thor_level()));
  });
  listen(match.arsenal.item_used, [this](const Arsenal::UsedItem& it) { tell_item(it); });
  listen(match.tag_swapped, [this](Seat seat) {
    say(RoomEvent::TAG_SWAP, written(resolved_state(_match.field, seat)));
  });
}

void OnlineMatch::say(RoomEvent event, Record record) {
  write_air(record, _match.field);
  _row.say(event, record, int64_t(now() * 1000));
}

// A new wind travels rounded, so it's rounded here, too.
void OnlineMatch::tell_item(const Arsenal::UsedItem& it) {
  const Record its =
      written(resolved_state(_match.field, it.seat)).set("item_id", it.item->id).set("message", it.message());
  if (it.item == "wind_change") {
    Record air = its;
    write_air(air, _match.field);
    take_air(_match.overrule(), air);
  }
  say(RoomEvent::ITEM_USED, its);
}

void OnlineMatch::step() {
  if (_match.rules.is_game_over()) return;
  if (!_is_alone && !_match.rules.obeys_room()) play_alone();  // it has waited too long for a turn
  if (_match.flow.is_shot_open() || _match.field.is_anything_moving()) return;
  if (!_settled) remember_settled();  // all have found their first place
  if (const std::optional<MatchEvent> event = _row.next_event()) return take(*event);
  if (_is_alone) return;

  _decides = decided_here();
  _match.decide_for(_decides);
  if (!_turn || _has_told || !_decides.has(*_turn) || _match.rules.is_turn_active()) return;
  _has_told = true;
  say(RoomEvent::SHOT_RESOLUTION, written(_match.flow.resolution(*_turn)));
  turn_told(*_turn);
}

// His own seat; and if he's the host, all for which nobody else can.
SeatSet OnlineMatch::decided_here() const {
  SeatSet seats;
  seats.add(_me);
  if (_attendance.host != _me) return seats;
  const SeatSet absent = _attendance.missing.without(_attendance.awaited);
  for (const Seat seat : ALL_SEATS)
    if (_match.combatants[seat].is_bot || _attendance.gone.has(seat) || absent.has(seat)) seats.add(seat);
  return seats;
}

// What somebody no longer decides, he leaves at once. What he gains waits until he has heard all.
// A turn that wasn't his to end when he did may be his now.
void OnlineMatch::hear(const Attendance& now) {
  _attendance = now;
  _has_told = false;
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

void OnlineMatch::take(const MatchEvent& event) {
  const Record& its = event.payload;
  GameManager& rules = _match.overrule().rules;
  switch (event.event) {
    case RoomEvent::TURN_CHANGED:
      return begin_turn(read_seat(its, "next_slot_idx"), its);
    case RoomEvent::ITEM_USED:
    case RoomEvent::TAG_SWAP:
      return take_command(its);
    case RoomEvent::SHOT_FIRED:
      return repeat_shot(its);
    case RoomEvent::SHOT_RESOLUTION:
      return take_result(its);
    case RoomEvent::MATCH_SNAPSHOT:
      return take_snapshot(its);
    case RoomEvent::PLAYER_ABANDONED:
    case RoomEvent::PARTICIPANT_LEFT:
      if (const std::optional<Seat> seat = read_seat(its, "slot_idx"))
        rules.eliminate_disconnected_participant(*seat);
      return;
    case RoomEvent::MATCH_OVER:
      if (const auto verdict = read_winner(its)) rules.end_by_result(verdict->winner);
      return;
    default:
      return;  // nothing else waits
  }
}

void OnlineMatch::remember_settled() {
  _settled = _match.flow.resolution(_me);
  _settled->craters = _match.terrain.export_craters_snapshot();
}

// Another server may tell twice whose turn it is. Ours knows only from results who still lives: somebody dead
// gets no turn here, but his phone at once tells how he stands.
void OnlineMatch::begin_turn(std::optional<Seat> next, const Record& air) {
  GameManager& rules = _match.overrule().rules;
  const bool begins = next && _match.combatants[*next].plays && !(_turn == next && rules.is_turn_of(*next));
  if (begins) remember_settled();
  take_air(_match.overrule(), air);
  if (!begins) return;
  _turn = next;
  _has_told = false;
  rules.apply_authoritative_remote_turn(*next);
}

void OnlineMatch::take_command(const Record& its) {
  const std::optional<Seat> seat = read_seat(its, "slot_idx");
  if (!seat || !_match.field.lives(*seat)) return;
  ResolvedTankState his = read_state(its, resolved_state(_match.field, *seat));
  const std::optional<BattleItemId> item = BattleItems::find_item(its.text("item_id"));
  if (item) BattleItems::consume_item(his.deck, *item);
  take_state(_match.overrule(), his);
  take_air(_match.overrule(), its);
  if (!item) return;
  if (!(*item)->is_instant()) _match.overrule().mobile(*seat)->trigger_item_fire_state();
  item_shown({*seat, *item});
}

// Whoever is far behind only takes over what each shot has brought. Somebody may let bots play faster than
// anybody can watch, and his own turn would be over before he came to it.
void OnlineMatch::repeat_shot(const Record& its) {
  if (_row.may_skip_shots()) return _match.overrule().rules.end_current_turn();
  const std::optional<Seat> seat = read_seat(its, "slot_idx");
  if (!seat || !_match.field.lives(*seat)) return;
  ResolvedTankState shooter = read_state(its, resolved_state(_match.field, *seat));
  shooter.ss_cooldown = _match.combatants[*seat].ss_cooldown;  // the shot itself begins it anew
  take_state(_match.overrule(), shooter);
  if (its.flag("is_moving", false)) go_on_alike(shooter);
  take_air(_match.overrule(), its);
  _repeats = true;
  _match.fire(read_shot(its, shooter));
  _repeats = false;
}

// Who fires while he drives or slides comes to rest only later. He loses his speed, which others don't know.
void OnlineMatch::go_on_alike(const ResolvedTankState& his) {
  _match.overrule().mobile(his.slot_idx)->go_on_from({his.x, his.y}, his.rot, his.facing_right);
}

void OnlineMatch::take_result(const Record& its) {
  MatchField& field = _match.overrule();
  field.rules.end_remote_turn();
  const ShotResolution result = read_result(its, _match.flow.resolution(_me));
  const auto strength = [&](Seat seat) {
    const Hull& hull = field.mobile(seat)->hull();
    return field.lives(seat) ? hull.health() + hull.shield_hp() : 0;
  };
  BySeat<double> before = {};
  for (const ResolvedTankState& his : result.players) before[his.slot_idx] = strength(his.slot_idx);
  std::vector<CraterEntry> craters = _settled->craters;
  craters.insert(craters.end(), result.craters.begin(), result.craters.end());
  result_taken(::take_result(field, result, craters));
  for (const ResolvedTankState& his : result.players)
    if (const double lost = before[his.slot_idx] - strength(his.slot_idx); lost > 0)
      harmed(his.slot_idx, lost);
  _turn.reset();
  // A server that doesn't know our verdicts leaves it to what the result has left. Ours says itself when its
  // match is over, or its players couldn't begin another.
  const std::optional<GameManager::Verdict> verdict =
      result.verdict || _row.is_kept_by_server() ? result.verdict : field.rules.judge();
  if (verdict) field.rules.end_by_result(verdict->winner);
}

void OnlineMatch::take_snapshot(const Record& its) {
  MatchField& field = _match.overrule();
  _is_alone = false;
  field.rules.obey_room(true);
  field.rules.end_current_turn();
  const ShotResolution last = read_result(its, *_settled);
  ::take_result(field, last, last.craters);
  _turn.reset();
  hear(_attendance);  // which may have changed while he played alone
  begin_turn(read_seat(its, "active_turn_slot"), its);
}
