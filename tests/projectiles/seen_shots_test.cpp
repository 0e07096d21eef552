/*
 * Checks how shots are shown, partly by counting drawn pieces and partly by asking the lights
 * where they stand. The fixture puts lights, marks and explosions on one stage that shares the
 * shots of a shooting range, and its tests advance time and compare. The last two tests need no
 * fixture: one reads the weapon pictures from the resources, the other calls pillar_of directly.
 */
#include <gtest/gtest.h>

#include "engine/rehearsal.h"
#include "engine/tree/show.h"
#include "projectiles/explosions.h"
#include "projectiles/shot_lights.h"
#include "projectiles/shot_marks.h"
#include "rules/shooting_range.h"

// How many things are drawn tells whether something is seen.
struct SeenShots : testing::Test {
  Rehearsal rehearsal;
  Stage& stage = rehearsal.app().stage;
  ShootingRange range{"shadow_hunter"};
  Own<ShotLights> lights{range.shots, stage};
  Own<ShotMarks> marks{range.shots};
  Own<Explosions> explosions{range.shots, 0xb4744a};

  SeenShots() {
    stage.shows([this] { return part({}, lights, marks, explosions); });
    // The shots step before the lights follow, so that the lights go by the positions of this tick
    // and not of the last one.
    stage.listen(stage.step, [this] {
      range.shots.step();
      lights->follow(1);
    });
    rehearsal.play(0.1);
  }
  size_t seen() { return inside::show_now(stage).pieces.size(); }
};

TEST_F(SeenShots, leave_nothing_behind_on_the_screen) {
  const size_t before = seen();
  for (const WeaponType weapon : {WeaponType::SHOT1, WeaponType::SHOT2, WeaponType::SS}) {
    range.shots.spawn_single_projectile(range.above({1000, 300}, weapon));
    rehearsal.play(0.1);
    EXPECT_GT(seen(), before);
    while (range.shots.in_flight() > 0) rehearsal.play(0.1);
    // Nothing flies any more, but what the shot left must still be drawn. Two seconds later the
    // count has to be exactly the old one, which also keeps `before` valid for the next weapon.
    EXPECT_GT(seen(), before);
    rehearsal.play(2);
    EXPECT_EQ(seen(), before);
  }
}

TEST_F(SeenShots, glide_from_the_drawn_muzzle_to_their_way) {
  const Vec mouth = {1030, 280};
  range.shots.spawn_single_projectile(range.above({1000, 300}));
  const ProjectileBase& shot = *range.shots.all().back();
  lights->start_from(shot, mouth);
  EXPECT_EQ(lights->place(shot), mouth);
  Vec before = mouth;
  for (int tick = 0; tick < 11; ++tick) {
    rehearsal.play(TICK);
    // A light that jumped 20 or more in a single tick would fail here. After eleven ticks it must
    // have all but reached the shot's own x.
    EXPECT_LT((lights->place(shot) - before).length(), 20);
    before = lights->place(shot);
  }
  EXPECT_LT(std::abs(before.x - shot.position().x), 0.5);
}

TEST(ShotLights, know_a_picture_for_every_weapon) {
  Rehearsal rehearsal;
  for (const MobileId mobile : MobileId::all())
    for (const std::string& path : ShotLights::pictures(mobile)) {
      std::string content;
      EXPECT_EQ(rehearsal.app().resources.read(path, content), READ) << path;
    }
}

TEST(PillarOfLight, has_the_colours_of_its_weapon_and_stands_where_a_special_shot_ends) {
  const auto light = [](ShotEffect effect, WeaponType weapon, DamageType damage, Blast blast) {
    return pillar_of({.weapon = weapon, .effect = effect, .damage_type = damage}, blast);
  };
  const Blast sky = {.has_sky_pillar = true}, ground = {},
              bounce = {.is_bounce = true, .has_sky_pillar = true};
  const auto warm = light(ShotEffect::PRISM_BLAST, WeaponType::SS, DamageType::LASER, sky);
  const auto cold = light(ShotEffect::CASE_CLOSED, WeaponType::SS, DamageType::EXPLOSION, sky);
  const auto low = light(ShotEffect::SUB_ABYSS_ECLIPSE, WeaponType::SS, DamageType::EXPLOSION, ground);
  ASSERT_TRUE(warm && cold && low);
  EXPECT_GT(warm->colours[0].r, warm->colours[0].b);
  EXPECT_LT(cold->colours[0].r, cold->colours[0].b);
  EXPECT_EQ(warm->height, 0);  // up to the sky
  EXPECT_GT(low->height, 0);
  // A bounce gets no pillar although has_sky_pillar is set, and this SHOT1 gets none either.
  EXPECT_FALSE(light(ShotEffect::PRISM_BLAST, WeaponType::SS, DamageType::LASER, bounce));
  EXPECT_FALSE(light(ShotEffect::SPRING_BULLET, WeaponType::SHOT1, DamageType::IMPACT, ground));
}
