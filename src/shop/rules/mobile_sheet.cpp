/*
 * Turns a mobile's catalogue values and the outfit's bonuses into the garage's texts and gauge
 * shares. The constructor fills every field once, so another mobile or outfit needs a new sheet.
 * Texts and shares are worked out separately: a gauge may be clamped while its text gives the
 * rounded value.
 */
#include "shop/rules/mobile_sheet.h"

#include "kit/captions.h"

namespace {

struct Armour {
  const char *name, *beats, *fears;
};
// The rows form a ring: whatever one beats must name that one as what it fears.
constexpr Armour ARMOURS[] = {  // by ArmorCategory
    {"MECÂNICA", "BIÔNICA", "ESCUDO"},
    {"ESCUDO", "MECÂNICA", "BIÔNICA"},
    {"BIÔNICA", "ESCUDO", "MECÂNICA"}};

constexpr const char* SCALES[] = {  // by mobile. They give a taste of it; no rule of a battle knows them
    "+10% Estabilidade",
    "+18% Escavação",
    "+15% Controle Delay",
    "+15% Precisão Crítica",
    "+15% Escudo Orbital",
    "+18% Poder de Chi",
    "+22% Penetração",
    "+25% Dano",
    "+18% Bio-Regen",
    "+18% Dreno Umbral"};
// Checks the number of lines, not their order: a new mobile's line belongs at its index.
static_assert(std::size(SCALES) == MobileId::COUNT);

const char* difficulty_of(MobileId mobile) {
  if (mobile == "light_dancer") return "ALTO DANO";  // easier to drive than others that hit as hard
  constexpr const char* WORDS[] = {"DIRETO", "TÉCNICO", "ALTO DANO"};
  // Needs 1 to 3 stars; any other number reads outside the array.
  return WORDS[mobile->difficulty_stars - 1];
}

int whole(double number) {
  return int(std::lround(number));
}

std::string replaced(std::string text, std::string_view what, std::string_view by) {
  // Each search starts again at the front, so the new text must not contain the old one, or this
  // never ends.
  for (size_t at; (at = text.find(what)) != std::string::npos;) text.replace(at, what.size(), by);
  return text;
}

// Each says whether it flies: "SS BARRAGEM 3X" becomes "SS AÉREO BARRAGEM 3X".
std::string way_of(const WeaponDefinition& weapon) {
  const std::string badge = replaced(replaced(weapon.traj_badge, "➜", "->"), "•", "|");
  // Shots that go underground don't fly, and a badge that already says so isn't marked twice.
  if (weapon.is_subterranean || badge.find("AÉREO") != std::string::npos) return badge;
  return badge.starts_with("SS ") ? "SS AÉREO " + badge.substr(3) : "AÉREO " + badge;
}

MobileSheet::Shot shot_of(const WeaponDefinition& weapon) {
  const int count = weapon.projectile_count;
  const std::string delay = format_text("Delay +{}", weapon.delay);
  // The damage covers all projectiles together: 300 with 3 of them gives "300 DMG" and "3x 100"
  // before the delay.
  return {
      .name = weapon.weapon_name,
      .way = way_of(weapon),
      .damage = format_text("{} DMG", whole(weapon.damage)),
      .delay = count > 1 ? format_text("{}x {}  |  {}", count, whole(weapon.damage / count), delay) : delay};
}

MobileSheet::Measure health_of(const MobileDefinition& mobile, int bonus) {
  constexpr double MOST = 1850;
  const std::string total = with_dots(whole(mobile.health) + bonus);
  // The text's total includes the bonus, the first share doesn't. With 925 health and a bonus of
  // 185, the shares are 0.5 and 0.1. A bonus takes the place of the shield in the text.
  return {
      bonus > 0               ? format_text("HP: {} (+{} Skin)", total, with_dots(bonus))
      : mobile.max_shield > 0 ? format_text("HP: {} (+{} Escudo)", total, whole(mobile.max_shield))
                              : "HP: " + total,
      mobile.health / MOST,
      bonus / MOST};
}

MobileSheet::Measure protection_of(const MobileDefinition& mobile) {
  // A shield goes before regeneration, and a mobile with neither gets a fixed line. A shield of
  // 210 fills 0.5 of the gauge; one of 42 would fill 0.1 and is raised to 0.2, so that it stays
  // visible.
  if (mobile.max_shield > 0)
    return {
        format_text("Escudo: {} Max (+{} / turno)", whole(mobile.max_shield), whole(mobile.shield_regen)),
        std::clamp(mobile.max_shield / 420, 0.2, 0.95)};
  if (mobile.hp_regen > 0)
    return {
        format_text("Regen: +{} HP / turno", whole(mobile.hp_regen)),
        std::clamp(mobile.hp_regen / 65, 0.25, 0.92)};
  return {"Blindagem: -15% Dano Laser", 0.58};
}

}  // namespace

MobileSheet::MobileSheet(MobileId mobile, const AvatarLoadout& outfit) {
  const LoadoutStats stats = Cosmetics::calculate_loadout_stats(outfit);
  const Armour& own = ARMOURS[size_t(mobile->category)];
  const int number = mobile.index() + 1, all = MobileId::COUNT, stars = mobile->difficulty_stars;

  place = format_text("{} VEÍCULOS TERRESTRES  |  SELECIONADO: {} / {}", all, number, all);
  armour = format_text("CLASSE {}  |  DIFICULDADE {}/3 ({})", own.name, stars, difficulty_of(mobile));
  name = format_text("#{}  {}", number, mobile == "sky_diver" ? "AERO-BUGGY 4x4" : upper_case(mobile->name));
  role = upper_case(mobile->role_subtitle);
  triangle = format_text(
      "TRIÂNGULO TÁTICO (+15% DANO): {} VENCE {}  |  FRACO CONTRA {}", own.name, own.beats, own.fears);

  health = health_of(*mobile, stats.hp_bonus);
  fuel = {format_text("Combustível: {}", whole(mobile->fuel)), mobile->fuel / 145};
  protection = protection_of(*mobile);
  // Three stars fill 0.94 of the gauge, one star about 0.31. The words beside it go by mobile, not
  // by stars.
  difficulty = {
      format_text("Escala Dificuldade ({}/3): {}", stars, SCALES[mobile.index()]), stars / 3.0 * 0.94};

  bonuses = {
      format_text("ATQ +{}%", stats.attack_pct),
      format_text("DEF +{}%", stats.defense_pct),
      format_text("HP +{}", stats.hp_bonus),
      format_text("ESCAV +{}%", stats.dig_pct),
      format_text("POP +{}%", stats.popularity_pct),
      format_text("DELAY +{}%", stats.delay_bonus)};
  // Needs at least three weapons for each mobile.
  for (size_t i = 0; i < shots.size(); ++i) shots[i] = shot_of(mobile->weapons[i]);
}
