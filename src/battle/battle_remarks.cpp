/*
 * Gathers what a shot does and hands events to the bots as occasions for a remark. Firing clears
 * the notes, damage and kills fill them, and once the shot is resolved it's judged as a whole;
 * kills and missed turns are told at once.
 */
#include "battle/battle_remarks.h"

constexpr double BIG_HIT = 220;

BattleRemarks::BattleRemarks(const Schedule& schedule, const Match& match, BotChatter& bots)
    : Living(schedule), _match(match), _bots(bots) {
  if (match.setup.is_lesson) return;  // its target has no opinions
  listen(match.flow.shot_fired, [this](const Volley&) {
    _damage = 0;
    _hurt = {};
    _has_killed = false;
  });
  listen(match.ledger.damage_done, [this](const Ledger::Damage& it) { book(it); });
  listen(match.ledger.kill_recorded, [this](const Ledger::Kill& it) {
    _has_killed = true;
    const bool has_fallen = it.place.y >= ABYSS_Y;
    tell(has_fallen ? MatchEventType::BUNGEE_KILL : MatchEventType::KILL, it.killer, it.victim);
  });
  listen(match.flow.shot_resolved, [this](const ShotResolution&) {
    if (const auto shooter = _match.flow.shooter()) judge_shot(*shooter);
  });
  listen(match.rules.turn_timed_out, [this](Seat seat) { tell(MatchEventType::TIMEOUT, seat); });
}

void BattleRemarks::book(const Ledger::Damage& it) {
  // Damage that isn't from the current shooter must not count towards his shot.
  if (it.hit.by != _match.flow.shooter()) return;
  _hurt.add(it.victim);
  // Every victim of the shot is noted above, but the loss counts only if the damage names an
  // attacker.
  if (it.attacker) _damage += it.hit.shield_lost + it.hit.health_lost;
}

// Heal pots and teleports can't miss anybody. Nor has a shot missed that has made somebody fall.
void BattleRemarks::judge_shot(Seat shooter) {
  if (shot_kind(_match.flow.last_volley().item) != ShotKind::WEAPON) return;
  SeatSet only_himself;
  only_himself.add(shooter);
  // The order decides: someone who deals 250 and also hurts himself gets BIG_HIT, not SELF_HIT. A
  // weaker shot that hurts others, or kills without hurting, gets no remark here.
  if (_damage >= BIG_HIT)
    tell(MatchEventType::BIG_HIT, shooter);
  else if (_hurt == only_himself)
    tell(MatchEventType::SELF_HIT, shooter);
  else if (_hurt.empty() && !_has_killed)
    tell(MatchEventType::MISSED_SHOT, shooter);
}

void BattleRemarks::tell(MatchEventType type, Seat actor, std::optional<Seat> victim) {
  BotChatter::Event event = {.type = type, .actor = actor, .victim = victim};
  // The witnesses are those living in the field at this moment, not when the shot was fired.
  for (const Seat seat : ALL_SEATS)
    if (_match.field.lives(seat)) event.witnesses.add(seat);
  _bots.remark(event);
}
