/*
 * Compares the texts that a MobileSheet makes of a mobile and an outfit with tables of what the
 * player should read. The comparison is exact, down to spaces and separators, so a changed value
 * or wording has to be changed here too.
 */
#include "shop/rules/mobile_sheet.h"

#include <gtest/gtest.h>

namespace {

TEST(MobileSheet, says_what_each_kind_of_mobile_can_take) {
  struct Row {
    MobileId mobile;
    const char *name, *armour, *health, *protection, *difficulty;
  };
  // One row each for less damage taken, regeneration and a shield, which between them also cover
  // the difficulties 1, 2 and 3.
  const Row rows[] = {
      {"toy_soldier",
       "#1  SOLDADO DE BRINQUEDO",
       "CLASSE MECÂNICA  |  DIFICULDADE 1/3 (DIRETO)",
       "HP: 1.200",
       "Blindagem: -15% Dano Laser",
       "Escala Dificuldade (1/3): +10% Estabilidade"},
      {"sky_diver",
       "#8  AERO-BUGGY 4x4",
       "CLASSE BIÔNICA  |  DIFICULDADE 3/3 (ALTO DANO)",
       "HP: 940",
       "Regen: +35 HP / turno",
       "Escala Dificuldade (3/3): +25% Dano"},
      {"light_dancer",
       "#7  DANÇARINA DA LUZ",
       "CLASSE ESCUDO  |  DIFICULDADE 2/3 (ALTO DANO)",
       "HP: 900 (+300 Escudo)",
       "Escudo: 300 Max (+50 / turno)",
       "Escala Dificuldade (2/3): +22% Penetração"}};
  for (const Row& row : rows) {
    // The empty outfit keeps bonuses out of the numbers.
    const MobileSheet sheet(row.mobile, {});
    EXPECT_EQ(sheet.name, row.name);
    EXPECT_EQ(sheet.armour, row.armour);
    EXPECT_EQ(sheet.health.text, row.health);
    EXPECT_EQ(sheet.protection.text, row.protection);
    EXPECT_EQ(sheet.difficulty.text, row.difficulty);
  }
}

TEST(MobileSheet, names_the_health_of_an_outfit_before_a_shield) {
  const MobileSheet sheet("cosmic_goalie", {.head = "head_crown"});
  // The total already contains the outfit's share: 1.135 less 135 leaves 1.000 for the mobile.
  EXPECT_EQ(sheet.health.text, "HP: 1.135 (+135 Skin)");
  EXPECT_GT(sheet.health.more, 0);
}

TEST(MobileSheet, says_of_each_shot_how_it_travels_and_what_each_projectile_does) {
  struct Row {
    MobileId mobile;
    size_t shot;
    const char *way, *delay;
  };
  // Shots count from 0. Where several projectiles fly, their number and the value of each come
  // before the delay, as in "2x 168".
  const Row rows[] = {
      {"toy_soldier", 0, "AÉREO DIRETO", "Delay +245"},
      {"toy_soldier", 1, "AÉREO SALVA DUPLA 2X", "2x 168  |  Delay +355"},
      {"toy_soldier", 2, "SS AÉREO BARRAGEM 3X", "3x 190  |  Delay +600"},
      {"toy_engineer", 1, "SUBTERRÂNEO", "Delay +370"},
      {"light_dancer", 1, "AÉREO DIVISÃO 1->3 ÁPICE", "3x 125  |  Delay +355"},
      {"cosmic_goalie", 1, "AÉREO 2X | 2 QUIQUES", "2x 185  |  Delay +360"}};
  for (const Row& row : rows) {
    // The sheet dies at the end of this line, so the shot is copied out of it.
    const MobileSheet::Shot shot = MobileSheet(row.mobile, {}).shots[row.shot];
    EXPECT_EQ(shot.way, row.way);
    EXPECT_EQ(shot.delay, row.delay);
  }
}

}  // namespace
