/*
 * Builds one line of text per turn from the match's signals and prints it when the turn ends or
 * the game is won. begin() starts the line and notes the place of the bot and the health of all
 * seats; the listeners and aim() append to it in the order of events; end() adds what changed
 * since begin(). So the middle of a line reads as the course of the turn.
 */
#include "turn_log.h"

#include <cstdio>

static const char* name_of(ShotEnd end) {
  using enum ShotEnd;
  switch (end) {
    case EXPLODED:
      return "strikes";
    case TELEPORTED:
      return "arrives";
    case HEALED:
      return "heals";
    case RESTS:
      return "rests";
    case MISSED_TELEPORT:
      return "lost its capsule";
    case ABYSS:
      return "lost below";
    case LOST:
      return "lost";
    case CLEARED:
      return "cleared";
  }
}

TurnLog::TurnLog(const Match& match) : Living(match.time()), _match(match) {
  listen(match.rules.turn_started, [this](Seat seat) { begin(seat); });
  listen(match.arsenal.item_used, [this](const Arsenal::UsedItem& it) { add(", uses {}", it.item->id); });
  listen(match.bots.aiming, [this](Seat, const BotShotPlan& plan) { aim(plan); });
  listen(match.flow.shot_fired, [this](const Volley&) { add(", at {:.1f} s", _match.now()); });
  listen(match.shots.ended, [this](const ProjectileBase& shot, ShotEnd end) {
    add(", {} at {:.0f} {:.0f}", name_of(end), shot.position().x, shot.position().y);
  });
  listen(match.bungee_fall, [this](Seat seat, Vec) { add(", {}P falls", number_of(seat)); });
  listen(match.rules.participant_eliminated, [this](Seat seat, EliminationReason why) {
    add(", {}P is out ({})", number_of(seat), ::name_of(why));
  });
  listen(match.rules.turn_ended, [this](Seat) { end(); });
  listen(match.rules.game_won, [this](std::optional<Team>) { end(); });
}

// An empty seat has 0, so begin() and end() can go through all seats without asking who plays. The
// shield is included, so damage that only it takes shows up too.
double TurnLog::health(Seat seat) const {
  const auto& mobile = _match.mobiles[seat];
  return mobile ? mobile->hull().health() + mobile->hull().shield_hp() : 0;
}

void TurnLog::begin(Seat seat) {
  _seat = seat;
  const VehicleBase& mobile = *_match.mobiles[seat];
  _start = mobile.place();
  // Noted for all seats and not only for the one whose turn it is, since a shot can change
  // anyone's health.
  for (const Seat other : ALL_SEATS) _health_before[other] = health(other);
  const Vec wind = _match.field.effective_wind();
  // Assigns where everything else appends, and so drops the text of the turn before.
  _line = format_text("{} {}P {}", _match.rules.turns_started(), number_of(seat), mobile.mobile()->id);
  add(" of level {} at {:.0f} {:.0f}", _match.combatants[seat].level, _start.x, _start.y);
  add(" with {:.0f}, wind {:.0f} {:.0f}", health(seat), wind.x, wind.y);
}

void TurnLog::aim(const BotShotPlan& plan) {
  const Vec place = _match.mobiles[_seat]->place();
  // Compares with the place noted in begin(). Moves of less than a pixel are left out, and the
  // sign tells the direction along x.
  if (std::abs(place.x - _start.x) >= 1) add(", walks {:+.0f}", place.x - _start.x);
  add(", fires {}{}{}", int(plan.weapon), plan.item ? "+" : "", plan.item ? (*plan.item)->id : "");
  add(" {:.0f}° {:.0f}", plan.angle, plan.force);
  if (!plan.target) return;
  const Vec target = _match.mobiles[*plan.target]->place();
  add(" at {}P ({:.0f} {:.0f})", number_of(*plan.target), target.x, target.y);
  // The number tells which shot at this target it is; a plan without an aimed part is shown as
  // blind.
  plan.aimed ? add(" #{}", plan.aimed->shots_at_target) : add(" blindly");
}

void TurnLog::end() {
  // The change over the whole turn: from 800 health and 100 shield to 750 and none gives -150.
  // Changes below 1 are left out, as they would round to next to nothing.
  for (const Seat seat : ALL_SEATS)
    if (const double change = health(seat) - _health_before[seat]; std::abs(change) >= 1)
      add("; {}P {:+.0f}", number_of(seat), change);
  std::puts(_line.c_str());
}
