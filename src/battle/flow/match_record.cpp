/*
 * Folds the state of a running match into one 64-bit hash and prints it with setup, result and
 * timings as a JSON object. Each turn_ended signal adds a state, and end() adds the last one, so
 * end() has to come before line() for the hash to cover the finish. All values go through the two
 * add() overloads, and their order is part of the hash: moving, adding or dropping one makes old
 * and new hashes incomparable.
 */
#include "battle/flow/match_record.h"

#include <bit>
#include <cstdio>

// Escapes nothing, so it suits only text without quotes, backslashes or control characters.
static std::string quoted(const std::string& text) {
  return '"' + text + '"';
}

static std::string in_hex(uint64_t number) {
  // Sixteen digits and the closing null. Leading zeros are kept, so all hashes have the same
  // length.
  char text[17];
  std::snprintf(text, sizeof text, "%016llx", static_cast<unsigned long long>(number));
  return text;
}

MatchRecord::MatchRecord(const Match& match) : Living(match.time()), _match(match) {
  listen(match.rules.turn_ended, [this](Seat) { add_state(); });
}

void MatchRecord::end() {
  add_state();
}

void MatchRecord::add(uint64_t word) {
  _hash = (_hash ^ word) * 0x100000001b3;
  // A multiplication carries differences only towards the higher bits. This shift brings them down
  // again, so that the next word meets them in the low bits too.
  _hash ^= _hash >> 29;
}
void MatchRecord::add(double number) {
  // Takes the bits, not a rounded value: a difference in the last binary digit changes the hash,
  // and so does 0.0 against -0.0.
  add(std::bit_cast<uint64_t>(number));
}

void MatchRecord::add_state() {
  const MatchField& field = _match.field;
  for (const Seat seat : ALL_SEATS) {
    const CombatantState& combatant = field.combatant(seat);
    // Skips only seats that don't play. The dead stay in, with their last place and health.
    if (!combatant.plays) continue;
    const VehicleBase& mobile = *field.mobile(seat);
    for (const double number :
         {double(mobile.place().x),
          double(mobile.place().y),
          mobile.chassis().tilt(),
          mobile.hull().health(),
          mobile.hull().shield_hp(),
          mobile.fuel(),
          mobile.aim().current_angle(),
          combatant.damage_dealt})
      add(number);
    for (const int number :
         {mobile.delay(),
          mobile.life(),
          mobile.mobile().index(),
          combatant.ss_cooldown,
          combatant.kills,
          int(combatant.ended.has_value())})
      add(uint64_t(number));
  }
  const Vec wind = field.rules.wind().current_wind();
  for (const double number : {double(wind.x), double(wind.y), field.cannon.thor_accumulated_energy()})
    add(number);
  add(uint64_t(field.weather.get_current_phase()));
  // Packs both counts into one word: 3 and 2 give 3 * 8 + 2 = 26. Different pairs stay apart as
  // long as B's count is between 0 and 7.
  add(uint64_t(field.rules.score_lives(Team::A) * 8 + field.rules.score_lives(Team::B)));
  const auto& craters = field.island().carved_craters_history();
  // _craters stays where the last call stopped, so a turn adds just the craters that are new since
  // then.
  for (; _craters < craters.size(); ++_craters)
    for (const double number : {craters[_craters].x, craters[_craters].y, craters[_craters].radius})
      add(number);
}

bool MatchRecord::ended_cleanly() const {
  return _match.is_over() && _match.safety_nets() == 0;
}

std::string MatchRecord::line(double cpu_ms) const {
  const GameManager& rules = _match.rules;
  // A match without an end gets a bare null, one that ended without a winner the string "draw".
  const std::string winner = !rules.is_game_over() ? "null"
                             : rules.winner()      ? quoted(name_of(*rules.winner()))
                                                   : quoted("draw");
  std::string line;
  const auto column = [&](const char* name, const std::string& value) {
    line += (line.empty() ? "" : ",") + quoted(name) + ":" + value;
  };
  column("map", quoted(_match.setup.map));
  column("mode", quoted(name_of(_match.setup.mode)));
  column("team_size", std::to_string(_match.setup.team_size));
  column("seed", std::to_string(_match.setup.seed));
  column("winner", winner);
  column("turns", std::to_string(rules.turns_started()));
  column("game_seconds", format_text("{:.1f}", _match.now()));
  column("cpu_ms", format_text("{:.1f}", cpu_ms));
  column("watchdogs", std::to_string(_match.safety_nets()));
  // Goes out as a string, since many JSON readers keep numbers as doubles, which are exact only up
  // to 2^53.
  column("hash", quoted(in_hex(_hash)));
  return "{" + line + "}";
}
