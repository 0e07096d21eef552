/*
 * Turns the signals of a match into texts that rise or stand over the battlefield. The constructor
 * listens to the rules, the shots and the mobiles, while the player's bonuses and an online match
 * are added later through the public watch methods. Nearly all texts pass through a few small
 * helpers, which look up the mobile's place at that moment and check that the CombatText still
 * exists. Hits seen here leave their time in _hurt_at, so that the same harm told by another phone
 * isn't shown twice.
 */
#include "battle/battle_popups.h"

namespace {

constexpr Vec OVER_HEAD = {0, -128}, RISES_FROM = {0, -116};
constexpr Vec BESIDE_TURN_SIGN = {62, -116};  // health often comes back as the turn begins
constexpr double TURN_ABOVE = 196, ITEM_ABOVE = TURN_ABOVE + 36;  // a bot may use one as its turn begins
constexpr double LEAST_HARM = 2;
constexpr Seconds JUST_SEEN = 1.6;  // so long the number of a hit rises
constexpr Colour GOLD = 0xffd700, CYAN = 0x00e5ff, RED = 0xff3333, GREEN = 0x00ff66;

// What a shot did besides its damage. It's shown beside the victim, since the damage rises above.
struct BonusText {  // {} stands for the amount, if the bonus has one
  const char* text;
  Colour colour;
};
// There's no default: a new kind of bonus needs a case of its own here. A text with {} also needs
// an amount that isn't zero, see tell_bonus.
BonusText text_of(ShotBonus::Kind kind) {
  switch (kind) {
    case ShotBonus::UNSTABLE_PENALTY:
      return {"⚠️ TIRO INSTÁVEL NO AR! (-45%)", 0xef4444};
    case ShotBonus::WIND_BACKSHOT:
      return {"🌪️ BACKSHOT EÓLICO!", 0x2dd4bf};
    case ShotBonus::LIFE_STEAL:
      return {"+{:.0f} ❤️ (DRENO/CURA)", 0x00e676};
    case ShotBonus::HEAL_POT:
      return {"🧪 +{:.0f} HP (+35% CURA!)", 0x00e676};
    case ShotBonus::DELAY:
      return {"⏳ +{:.0f} DELAY TEMPORAL!", 0x38bdf8};
  }
}

}  // namespace

BattlePopups::BattlePopups(Schedule& schedule, const Match& match, CombatText& texts)
    : Living(schedule), _match(match), _texts(texts) {
  // As if the last hit were long over. With zeros, harm told by another phone while the clock is
  // still below 1.6 would be taken for one already shown.
  _hurt_at.fill(-JUST_SEEN);
  for (const VehicleBase& mobile : match.mobiles) watch(mobile);

  const GameManager& rules = match.rules;
  listen(rules.turn_started, [this](Seat seat) {
    if (_match.setup.is_lesson) return;
    const CombatantState& combatant = _match.combatants[seat];
    tell("▶ VEZ DE: " + combatant.label, seat, TURN_ABOVE, combatant.is_steered_here() ? GOLD : CYAN);
  });
  listen(rules.turn_timed_out, [this](Seat seat) {
    tell(format_text("TEMPO ESGOTADO (+{} Delay)", GameManager::TIMEOUT_DELAY), seat, 60, RED);
  });
  listen(rules.bungee_guard_rescued, [this](Seat seat) { tell("BUNGEE GUARD RESGATOU!", seat, 118, GOLD); });
  listen(match.arsenal.item_used, [this](const Arsenal::UsedItem& it) { tell_item(it); });
  // Both listeners below keep a copy, since this local function is gone when the constructor ends.
  // One serves falls told by the match, the other eliminations by a fall.
  const auto tell_fall = [this](Vec place) {
    // y grows downwards: a fall at y = 1000 is announced at 790, one at 600 stays at 600.
    announce("🕳️ BUNGEE SHOT!", {place.x, std::min(place.y, 790.f)}, 0x00ffcc);
  };
  listen(match.bungee_fall, [tell_fall](Seat, Vec place) { tell_fall(place); });
  listen(rules.participant_eliminated, [this, tell_fall](Seat seat, EliminationReason why) {
    if (why == EliminationReason::QUEDA_ABISMO) tell_fall(_match.mobiles[seat]->place());
    if (has_left(why))
      tell(
          format_text("🏳️ {} ABANDONOU A PARTIDA!", sanitize_combat_name(_match.combatants[seat].name)),
          seat,
          88,
          0xfb7185);
    if (why == EliminationReason::SCORE_ZERADO) tell("💔 EQUIPE SEM VIDAS!", seat, 125, RED);
  });
  listen(match.tag_emergency, [this](Seat seat, MobileId) {
    tell("⚡ 2º MOBILE EM CAMPO!", seat, 82, 0xffd166);
  });
  listen(match.ledger.thor_level_rose, [this](int level) {
    // The texts are held by a handle and may be gone before this object, so they are asked for
    // again at each use.
    if (CombatText* texts = _texts.get())
      texts->call_out(
          format_text("⚡ THOR LEVEL {}!", level), _match.weather.thor_sky_position() + Vec(0, 25), 0xfde047);
  });

  listen(match.flow.shot_fired, [this](const Volley& shot) { tell_shot(shot); });
  listen(match.shots.bonus, [this](const ProjectileBase&, const ShotBonus& it) { tell_bonus(it); });
  listen(match.shots.team_attacked, [this](Seat, Seat ally) {
    tell_beside(
        format_text("⚠️ TEAM ATTACK! (-{} Gold)", CombatBonuses::TEAM_ATTACK_PENALTY),
        _match.mobiles[ally]->place(),
        RED);
  });
  listen(match.shots.became_unstable, [this](const ProjectileBase& shot) {
    announce("⚠️ GIROSCÓPIO INSTÁVEL!", shot.position() + Vec(0, -34), 0xfb7185);
  });
  listen(match.shots.ended, [this](const ProjectileBase& shot, ShotEnd how) {
    if (how == ShotEnd::MISSED_TELEPORT) tell("🌀 Teleporte Perdido!", shot.setup().shooter, 78, 0x38bdf8);
  });
}

void BattlePopups::watch(const VehicleBase& mobile) {
  // Copied into the listeners below. It holds the mobile by reference and asks for its place when
  // a text rises, so the text starts where the mobile is then, not where it was when the watching
  // began.
  const auto rise = [this, &mobile](
                        const std::string& text, Colour colour, double size, Vec from = RISES_FROM) {
    if (CombatText* texts = _texts.get()) texts->tell(text, mobile.place() + from, colour, size);
  };
  listen(mobile.hit, [this, &mobile](const Hit& hit) {
    // Noted even if there are no texts to show the hit. The listener for online harm compares its
    // own time with this one.
    _hurt_at[mobile.seat()] = now(REAL);
    if (CombatText* texts = _texts.get())
      texts->add_hit(
          mobile.seat(),
          mobile.place() + OVER_HEAD,
          hit,
          hit.is_strong || _match.weather.is_double_death_active());
  });
  listen(mobile.healed, [rise](double amount) {
    rise(format_text("+{:.0f} ❤️", amount), GREEN, 19, BESIDE_TURN_SIGN);
  });
  listen(mobile.regained, [rise](const Hull::Regained& it) {
    // Rounded down, as the format alone would round to the nearest: 1.9 gives +1, not +2, and 0.9
    // gives no text at all.
    if (it.shield >= 1) rise(format_text("+{:.0f} 🛡️", std::floor(it.shield)), 0x00ffff, 15, BESIDE_TURN_SIGN);
    if (it.health >= 1) rise(format_text("+{:.0f} ❤️", std::floor(it.health)), GREEN, 15, BESIDE_TURN_SIGN);
  });
  listen(mobile.guarded, [rise] { rise("BUNGEE GUARD!", GOLD, 16); });
  listen(mobile.tag_mobile_swapped, [this, &mobile](MobileId now, MobileId) {
    tell_beside(format_text("🔄 TAG: {}!", upper_case(now->name)), mobile.place(), 0x38bdf8);
  });
}

void BattlePopups::watch(const CombatBonuses& bonuses) {
  listen(bonuses.praised, [this](const CombatBonuses::Praise& it) {
    tell_beside(it.text, _match.mobiles[it.victim]->place(), it.colour);
  });
}

// Called from outside, for a match played over the net. Items used on other phones get the same
// text as those used here.
void BattlePopups::watch(const OnlineMatch& online) {
  listen(online.item_used_elsewhere, [this](const Arsenal::UsedItem& it) { tell_item(it); });
  listen(online.harmed, [this](Seat seat, double amount) {
    // Harm is skipped if it's below 2, or if a hit on that seat was shown a moment ago. After a
    // hit at 10.0, harm told at 11.2 stays silent, but at 12.0 it's shown.
    if (amount < LEAST_HARM || now(REAL) - _hurt_at[seat] <= JUST_SEEN) return;
    // tell() takes a height above the mobile, so the sign is turned: -(-128) = 128, the height at
    // which local hits appear too.
    tell(format_text("-{:.0f}", amount), seat, -OVER_HEAD.y, RED);
  });
}

void BattlePopups::tell_item(const Arsenal::UsedItem& it) {
  const bool is_instant = it.item->is_instant();
  tell(it.message(), it.seat, ITEM_ABOVE, is_instant ? Colour(0x00ffcc) : GOLD);
}

// The lives are read from the score now, so a life that has been lost must be booked before this
// is called.
void BattlePopups::tell_return(Seat seat) {
  const Team team = _match.mobiles[seat]->team();
  const std::string text = format_text("🪂 RENASCEU! ({} ❤️ RESTANTES)", _match.rules.score_lives(team));
  tell_beside(text, _match.mobiles[seat]->place(), team == Team::A ? 0x38bdf8 : 0xfbbf24);
}

void BattlePopups::tell(const std::string& text, Seat seat, double above, Colour colour) {
  // Up means a smaller y: a mobile at y = 500 with 196 above gets its text at 304.
  announce(text, _match.mobiles[seat]->place() - Vec(0, above), colour);
}
void BattlePopups::announce(const std::string& text, Vec at, Colour colour) {
  if (CombatText* texts = _texts.get()) texts->announce(text, at, colour);
}

void BattlePopups::tell_beside(const std::string& text, Vec mobile, Colour colour) {
  if (CombatText* texts = _texts.get()) texts->announce_beside(text, mobile, colour);
}

void BattlePopups::tell_shot(const Volley& shot) {
  if (shot.is_ss_special()) tell("⚡ SUPER SHOT SS!", shot.shooter, TURN_ABOVE, 0xfacc15);
}

void BattlePopups::tell_bonus(const ShotBonus& bonus) {
  const BonusText shown = text_of(bonus.kind);
  // An amount of zero counts as none, and the text then goes out as it stands, without being
  // formatted.
  tell_beside(bonus.amount ? format_all(shown.text, {bonus.amount}) : shown.text, bonus.place, shown.colour);
}
