/*
 * Turns the local player's hits, and the falls of opponents, into gold and GP, with texts for the
 * feed, a banner and the victim's side. A hit comes in through damage_done and is judged for
 * skill, strength, combo and kill; each reward goes through pay(), which scales it and adds it to
 * _owed. book() then moves _owed into the match total and the profile. Offline that happens with
 * each reward, but in a room somebody must call book() before the next turn starts, because
 * turn_started clears whatever is still owed.
 */
#include "battle/flow/combat_bonuses.h"

// What a shot can be praised for. Each is paid once a turn, except that every fall pays.
struct CombatBonuses::SkillShot {
  const char *feed_prefix, *banner_prefix;
  int gold, gp;
  Colour colour;
  const char* praise = nullptr;
  bool once_a_turn = true;
};

namespace {

// The places in SKILL_SHOTS.
enum Skill { ULTRA_HIGH_ANGLE, HIGH_ANGLE, SNIPER, WIND_MASTER, SUPER_SS, BOOMERANG, BUNGEE };

// Angles are in degrees. RATHER_HIGH counts only together with LONG_FLIGHT, while HIGH is enough
// by itself.
constexpr double ULTRA_ANGLE = 78, HIGH = 60, RATHER_HIGH = 58;
constexpr Seconds ULTRA_FLIGHT = 1.8, LONG_FLIGHT = 2.2;
constexpr double FAR = 550;
constexpr int STRONG_WIND = 12;

constexpr double COMBO_DAMAGE = 280, ULTRA_COMBO_DAMAGE = 350;

struct DamageBonus {  // the strongest first
  double least;
  const char* name;
  int gold, gp;
  Colour colour;
};
// The search takes the first row that fits and uses it without checking that one was found, so the
// rows must fall in order and the last must stay at 0. A damage of 200 misses 260 and gets the row
// of 180.
const DamageBonus DAMAGE_BONUSES[] = {
    {260, "Critical Hit!", 100, 2, 0xff9900},
    {180, "Great Shot!", 80, 2, 0xffd700},
    {0, "Good Shot!", 30, 1, 0x00ff88},
};

}  // namespace

// Skill is both the index here and the bit number in _turn_awarded_skills, so a new row needs the
// same place in the enum.
const CombatBonuses::SkillShot CombatBonuses::SKILL_SHOTS[] = {
    {"Ultra High Angle Bonus!", "🚀 ULTRA HIGH ANGLE!", 90, 2, 0x00ffcc, "🚀 ULTRA HIGH ANGLE!"},
    {"High Angle Bonus!", "🎯 HIGH ANGLE SHOT!", 50, 1, 0x00e5ff, "🎯 HIGH ANGLE!"},
    {"Sniper Long Shot Bonus!", "🔭 SNIPER LONG SHOT!", 50, 1, 0xfde047},
    {"Wind Master Shot Bonus!", "🌬️ WIND MASTER SHOT!", 60, 1, 0x38bdf8},
    {"Super SS Impact Bonus!", "💥 SUPER SS IMPACT!", 70, 2, 0xfacc15},
    {"Boomerang Shot Bonus!", "🪃 BOOMERANG SHOT!", 100, 2, 0x38bdf8, "🪃 BOOMERANG SHOT!"},
    {"Bungee Shot Bonus!", "🕳️ BUNGEE SHOT!", 100, 2, 0x00ffcc, nullptr, false},
};

CombatBonuses::CombatBonuses(Schedule& schedule, const Match& match, GlobalGame& game)
    : Living(schedule), _match(match), _game(game), _local_seat(*match.setup.local_seat) {
  listen(match.rules.turn_started, [this](Seat) {
    _owed = {};
    _owed_skill_shots = 0;
    _turn_penalty = 0;
    _turn_accumulated_damage = 0;
    _turn_hit_count = 0;
    _turn_ultra_combo_awarded = false;
    _turn_awarded_skills = 0;
  });
  // Damage to the shield and to the hull count as two hits.
  listen(match.ledger.damage_done, [this](const Ledger::Damage& it) {
    // An attacker is set only for hits on opponents, so an empty one never equals the local seat
    // and ends here too.
    if (it.attacker != _local_seat || !_match.rules.is_turn_of(_local_seat)) return;
    // The shield's part is judged with the health from before the hull was hit. If a hit takes 40
    // from the shield and the last 100 from the hull, the first call sees 100 left and the second
    // 0, so the kill is paid once.
    if (it.hit.shield_lost > 0)
      evaluate_damage_bonuses(it.victim, it.hit.shield_lost, it.health_left + it.hit.health_lost);
    if (it.hit.health_lost > 0) evaluate_damage_bonuses(it.victim, it.hit.health_lost, it.health_left);
  });
  listen(match.flow.closing, [this](Seat) { tell_total(); });
  listen(match.bungee_fall, [this](Seat seat, Vec) { on_fall(seat); });
  // A fall that costs the last life comes this way, one after which the seat returns comes as
  // bungee_fall.
  listen(match.rules.participant_eliminated, [this](Seat seat, EliminationReason why) {
    if (why == EliminationReason::QUEDA_ABISMO) on_fall(seat);
  });
  listen(match.shots.team_attacked, [this](Seat shooter, Seat) {
    if (shooter != _local_seat) return;
    // Capped by the gold of this match, so that the penalty can't push the shown sum below 0: with
    // 30 gold it takes 30, not 50.
    _turn_penalty += std::min(match_gold(), TEAM_ATTACK_PENALTY);
    if (!_match.setup.is_online) book();
  });
}

void CombatBonuses::on_fall(Seat seat) {
  const bool is_opponent = _match.field.are_opponents(seat, _local_seat);
  // It's enough that a killer is found. It needn't be the local player, since falls are also paid
  // for the team's work.
  if (is_opponent && _match.ledger.resolve_combat_killer_for_victim(seat))
    award_unified_skill_shot(BUNGEE, seat);
}

void CombatBonuses::evaluate_damage_bonuses(Seat victim, double damage, double health_left) {
  _turn_accumulated_damage += damage;
  ++_turn_hit_count;
  _last_victim = victim;
  award_skills(victim);
  const DamageBonus& bonus =
      *std::ranges::find_if(DAMAGE_BONUSES, [&](const DamageBonus& it) { return damage >= it.least; });
  award_combat_bonus(bonus.name, bonus.gold, bonus.gp, bonus.colour);
  // The flag is only touched once the limit is reached, so the combo is paid by the hit that
  // crosses 350 and not by later ones in the turn.
  if (_turn_accumulated_damage >= ULTRA_COMBO_DAMAGE && !std::exchange(_turn_ultra_combo_awarded, true))
    award_combat_bonus("Ultra Combo Damage!", 120, 3, 0xff00ff);
  if (health_left <= 0) award_combat_bonus("Kill Bonus!", 200, 5, 0xff3366);
}

// All hits of a salvo together, when it's over.
void CombatBonuses::tell_total() {
  // One hit is told only from 280 damage, two or more always. Without a hit both tests hold and it
  // returns, so _last_victim is never read before it belongs to this turn.
  if (_turn_hit_count < 2 && _turn_accumulated_damage < COMBO_DAMAGE) return;
  praised(
      {_last_victim,
       format_text("💥 TOTAL COMBO: {:.0f} DMG! ({} HITS)", _turn_accumulated_damage, _turn_hit_count),
       0xffae00});
}

void CombatBonuses::award_skills(Seat victim) {
  const VehicleBase& own = *_match.field.mobile(_local_seat);
  const Volley& shot = _match.flow.last_volley();
  const LastShotReport& flight = own.last_shot;
  // The cannon's angle is below 0 when it points upwards, hence the absolute value.
  const double angle = std::max(std::abs(shot.cannon), flight.true_elevation);
  // Only one of the two angle skills is given for a hit. 80 degrees with 1.5 s of flight is too
  // short for the first and falls through to the second; 59 degrees needs 2.2 s to get that one.
  if (angle >= ULTRA_ANGLE && flight.flight_time >= ULTRA_FLIGHT)
    award_unified_skill_shot(ULTRA_HIGH_ANGLE, victim);
  else if (angle >= HIGH || (flight.flight_time >= LONG_FLIGHT && angle >= RATHER_HIGH))
    award_unified_skill_shot(HIGH_ANGLE, victim);
  if ((own.place() - _match.field.mobile(victim)->place()).length() >= FAR)
    award_unified_skill_shot(SNIPER, victim);
  if (_match.rules.wind().get_classic_wind_display_value() >= STRONG_WIND)
    award_unified_skill_shot(WIND_MASTER, victim);
  if (shot.weapon == WeaponType::SS) award_unified_skill_shot(SUPER_SS, victim);
  if (flight.backshot) award_unified_skill_shot(BOOMERANG, victim);
}

void CombatBonuses::award_unified_skill_shot(int skill, Seat victim) {
  const SkillShot& shot = SKILL_SHOTS[skill];
  // Shifts the skill's bit down to the lowest place: SNIPER is 2, so its bit has the value 4. A
  // skill without once_a_turn sets its bit as well, but is never stopped by it.
  if (shot.once_a_turn && _turn_awarded_skills >> skill & 1) return;
  _turn_awarded_skills |= 1u << skill;
  const BonusPayout payout = pay(shot.gold, shot.gp, 1);
  std::string feed = format_text("{} +{} Gold", shot.feed_prefix, payout.gold);
  // The bracket stays open for the GP and is closed when the award is sent.
  std::string banner = format_text("{} (+{} 🪙 Gold", shot.banner_prefix, payout.gold);
  if (payout.gp > 0) {
    feed += format_text(" +{} GP", payout.gp);
    banner += format_text(" +{} ⭐ GP", payout.gp);
  }
  awarded({payout, feed, banner + ")", shot.colour});
  if (shot.praise) praised({victim, shot.praise, shot.colour});
}

void CombatBonuses::award_combat_bonus(const char* name, int gold, int gp, Colour colour) {
  const BonusPayout payout = pay(gold, gp);
  awarded({payout, format_text("{} +{} Gold +{} GP", name, payout.gold, payout.gp), "", colour});
}

// Returns the scaled amounts, so that the texts name what is really owed and not the table's
// values.
BonusPayout CombatBonuses::pay(int gold, int gp, int skill_shots) {
  const BonusPayout payout = compute_effective_bonus_payout(gold, gp);
  _owed.gold += payout.gold;
  _owed.gp += payout.gp;
  _owed_skill_shots += skill_shots;
  if (!_match.setup.is_online) book();
  return payout;
}

// Empties what is owed before anything else, so a second call adds nothing. The penalty lowers
// only the match total: 130 owed with a penalty of 50 adds 80 there, but 130 coins to the profile.
void CombatBonuses::book(int turn) {
  const BonusPayout owed = std::exchange(_owed, {});
  const int skill_shots = std::exchange(_owed_skill_shots, 0);
  _total.gold += owed.gold - std::exchange(_turn_penalty, 0);
  _total.gp += owed.gp;
  const bool is_owed = owed.gold > 0 || owed.gp > 0 || skill_shots > 0;
  // A turn with nothing owed isn't claimed. If the claim is refused, the profile gets nothing,
  // though the match total has already grown.
  if (!is_owed || !_game.claim_turn(_match.setup.kept_match, turn)) return;
  if (owed.gold > 0) _game.add_coins(owed.gold);
  if (owed.gp > 0) _game.add_trophies(owed.gp);
  if (skill_shots > 0) _game.record_mission_progress("mission_skill_shots", skill_shots);
}

// Rounded after each factor.
BonusPayout CombatBonuses::compute_effective_bonus_payout(int gold, int gp) const {
  const double popularity = _match.field.mobile(_local_seat)->pilot().popularity_multiplier;
  const auto popular = [&](int amount) { return int(std::round(std::max(0, amount) * popularity)); };
  // Only gold gets the set bonus. Rounding can swallow a small factor: 1 GP at 1.2 stays 1, at 1.5
  // it becomes 2.
  return {Cosmetics::with_set_bonus(popular(gold), _game.get_equipped_avatar()), popular(gp)};
}
