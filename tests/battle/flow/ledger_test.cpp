#include "arena.h"

namespace {

TEST(Ledger, credits_a_kill_to_whoever_shoots_or_dug_there) {
  struct Case {
    bool is_shot;
    int victim;
    std::optional<int> digger, killer;
  };
  for (const Case& it : {
           Case{false, 0, 4, {}},  // he walked into his own hole
           Case{false, 4, 1, 1},
           Case{false, 4, 5, 0},  // an ally's hole counts for nothing
           Case{true, 4, 1, 0},
           Case{true, 1, {}, {}},
           Case{true, 0, 4, 4},
       }) {
    Arena arena(MatchRuleMode::SOLO, 2);
    ASSERT_TRUE(arena.match->rules.is_turn_of(0));
    if (it.is_shot) arena.fire(-90, 1000);
    arena.match->combatants[size_t(it.victim)].last_crater_attacker = it.digger;
    EXPECT_EQ(arena.match->ledger->resolve_combat_killer_for_victim(it.victim), it.killer);
  }
  Arena arena(MatchRuleMode::SOLO, 2);  // he falls in his friend's turn, after the player's shot
  arena.fire(-90, 1000);
  arena.match->rules.apply_authoritative_remote_turn(5);
  EXPECT_EQ(arena.match->ledger->resolve_combat_killer_for_victim(4), 0);
}

TEST(Ledger, remembers_who_dug_beside_whom) {
  Arena arena(MatchRuleMode::SOLO, 2);
  arena.put(4, 1400);
  arena.put(5, 2000);
  arena.match->terrain.destroy_area({1400, 900}, 30);  // no shot did that
  arena.step();
  EXPECT_FALSE(arena.match->combatants[4].last_crater_attacker);
  arena.fire(-90, 1000);
  arena.match->terrain.destroy_area({1450, 480}, 30);
  arena.step();
  EXPECT_EQ(arena.match->combatants[4].last_crater_attacker, 0);
  EXPECT_FALSE(arena.match->combatants[5].last_crater_attacker);
}

TEST(Ledger, counts_each_life_that_was_taken_once) {
  Arena arena(MatchRuleMode::SCORE);
  arena.fire(-90, 1000);
  for (const int kills : {1, 2}) {
    const int life = arena.mobile(4).life();
    arena.mobile(4).take_damage(1e6);
    arena.step();
    EXPECT_EQ(arena.match->combatants[0].kills, kills);
    arena.match->ledger->record_participant_kill(4, life, false);  // a peer tells of it, too
    EXPECT_EQ(arena.match->combatants[0].kills, kills);
  }
  EXPECT_TRUE(arena.match->rules.is_game_over());
}

TEST(Ledger, books_what_was_hit_and_nothing_else) {
  Arena arena(MatchRuleMode::SCORE, 2);
  const CombatantState& shooter = arena.match->combatants[0];
  arena.mobile(4).take_damage(100, DamageType::IMPACT);
  const double once = arena.match->cannon.thor_accumulated_energy();
  EXPECT_GT(shooter.damage_dealt, 0);
  EXPECT_GT(once, 0);

  const double dealt = shooter.damage_dealt;
  arena.mobile(1).take_damage(100, DamageType::IMPACT);  // an ally, and then himself
  arena.mobile(0).take_damage(100, DamageType::IMPACT);
  EXPECT_EQ(shooter.damage_dealt, dealt);
  EXPECT_NEAR(arena.match->cannon.thor_accumulated_energy(), 3 * once, 1e-6);

  arena.match->rules.set_score_lives(3, 1);
  arena.mobile(4).set_health_authoritative(0);
  arena.match->rules.note_death(4);
  arena.step();
  EXPECT_EQ(arena.match->combatants[5].ended, EliminationReason::SCORE_ZERADO);
  EXPECT_EQ(shooter.damage_dealt, dealt);
}

}  // namespace
