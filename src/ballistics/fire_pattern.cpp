/*
 * Tells into how many projectiles a shot divides, and how each departs from the aimed angle,
 * force, damage and radius. An item that replaces the weapon decides first, then burrowing, then
 * the weapon's effect, and last its type. The patterns refer to the constant arrays below, so a
 * copied pattern stays valid.
 */
#include "ballistics/fire_pattern.h"

#include "ballistics/flight.h"

namespace {

using P = FirePattern::Projectile;

// Each list begins with the projectile that flies exactly as aimed.
constexpr P ONE[] = {{0, 1}};
constexpr P PAIR[] = {{0, 1}, {0.8, 0.99}};
constexpr P WIDER_PAIR[] = {{0, 1}, {0.85, 0.99}};
// The steeper one is a little weaker and the flatter one stronger: at force 300 they leave with
// 295.5 and 304.5.
constexpr P BURST[] = {{0, 1}, {-0.9, 0.985}, {0.9, 1.015}};
constexpr P BARRAGE[] = {{0, 1}, {-1, 0.99}, {1, 1.01}};
constexpr P PALM[] = {{0, 1}, {-0.9, 0.99}, {0.9, 1.01}, {-1.8, 0.985}, {1.8, 1.015}};

// Parts of the weapon's damage and radius for each projectile, and the same again as bots estimate them.
constexpr FirePattern HEAL_POT = {ONE, 0, 0.65, 0, 0.65};
// The estimates are 0 damage, so bots expect none from it.
constexpr FirePattern TELEPORT = {ONE, 1, 1, 0, 0.25};
constexpr FirePattern BURROWING = {ONE, 1, 1, 1, 1}, BURROWING_SS = {ONE, 1, 1.12, 1, 1.15};
constexpr FirePattern SHOT1 = {ONE, 1, 1, 1, 1};
constexpr FirePattern SHOT2 = {PAIR, 0.5, 0.82, 0.5, 0.82};
constexpr FirePattern SS = {ONE, 1, 1.15, 1, 1.15};

// Weapons with a pattern of their own.
constexpr std::pair<ShotEffect, FirePattern> OWN[] = {
    {ShotEffect::TOMMY_BURST, {BURST, 0.34, 0.82, 0.34, 0.8}},
    {ShotEffect::CHRONO_GEARS, {PAIR, 0.5, 0.84, 0.5, 0.84}},
    {ShotEffect::WIND_DOUBLE, {WIDER_PAIR, 0.5, 0.84, 0.5, 0.84}},
    {ShotEffect::PRISM_SPLIT, {ONE, 1, 0.95, 1, 0.86}},  // it splits on its way
    {ShotEffect::ELYSAR_STRIKE, {PALM, 0.21, 0.85, 0.2, 0.85}},
    {ShotEffect::MISSILE_BARRAGE, {BARRAGE, 0.35, 0.9, 0.34, 0.9}},
};

int bounces_of(ShotEffect effect) {
  return effect == ShotEffect::COSMIC_BALL ? 1 : effect == ShotEffect::COSMIC_BOUNCE ? 2 : 0;
}

// Burrowing goes before the table, so an effect listed there changes nothing for such a weapon.
const FirePattern& pattern_of(const WeaponDefinition& weapon, WeaponType type) {
  if (weapon.is_subterranean) return type == WeaponType::SS ? BURROWING_SS : BURROWING;
  const auto* own = std::ranges::find(OWN, weapon.effect, &std::pair<ShotEffect, FirePattern>::first);
  if (own != std::end(OWN)) return own->second;
  return type == WeaponType::SHOT1 ? SHOT1 : type == WeaponType::SHOT2 ? SHOT2 : SS;
}

}  // namespace

ShotKind shot_kind(std::optional<BattleItemId> armed) {
  if (!armed) return ShotKind::WEAPON;
  const BattleItemType type = (*armed)->type;
  return type == BattleItemType::TELEPORT   ? ShotKind::TELEPORT
         : type == BattleItemType::HEAL_POT ? ShotKind::HEAL_POT
                                            : ShotKind::WEAPON;
}

// With an offset of 0.9, -60 becomes -59.1 and -120 becomes -120.9: both are flatter. The index
// isn't checked.
double FirePattern::angle(int projectile, double aimed) const {
  const double offset = projectiles[size_t(projectile)].angle_offset;
  return at_degrees(aimed, 1).x >= 0 ? aimed + offset : aimed - offset;
}

FirePattern get_fire_pattern(MobileId mobile, WeaponType type, ShotKind kind) {
  // This returns before the bounces are set, so an item's shot has none even from a weapon that
  // bounces.
  if (kind != ShotKind::WEAPON) return kind == ShotKind::TELEPORT ? TELEPORT : HEAL_POT;
  const WeaponDefinition& weapon = mobile->weapon(type);
  FirePattern pattern = pattern_of(weapon, type);
  // The pattern is a copy, which leaves the shared table untouched.
  pattern.bounces = bounces_of(weapon.effect);
  return pattern;
}
