/*
 * Tests who gets the credit for a death, how kills are counted and which hits count as damage
 * dealt. The tests fire or hurt directly through an Arena, and read the outcome from the ledger or
 * the combatants. Seats 0 to 3 play against 4 to 7, and Seat 0 has the first turn. Kills are read
 * one step after the deaths.
 */
#include "arena.h"

namespace {

TEST(Ledger, credits_a_kill_to_whoever_shoots_or_dug_there) {
  struct Case {
    bool is_shot;
    Seat victim;
    std::optional<Seat> digger, killer;
  };
  // After a shot the shooter comes before the digger: if Seat 4 dies beside a hole of Seat 1, Seat
  // 0 gets the kill. Without a shot the digger gets it. Shooters earn nothing for a friend or
  // themselves, but an opponent's hole still counts against them.
  for (const Case& it : {
           Case{false, Seat{0}, Seat{4}, {}},  // nobody gets a kill for a fall in one's own turn
           Case{false, Seat{4}, Seat{1}, Seat{1}},
           Case{false, Seat{4}, Seat{5}, Seat{0}},  // an ally's hole counts for nothing
           Case{true, Seat{4}, Seat{1}, Seat{0}},
           Case{true, Seat{1}, {}, {}},
           Case{true, Seat{0}, Seat{4}, Seat{4}},
       }) {
    Arena arena(MatchRuleMode::SOLO, 2);
    ASSERT_TRUE(arena.match->rules.is_turn_of(Seat{0}));
    if (it.is_shot) arena.fire(-90, 1000);
    arena.field().combatant(it.victim).last_crater_attacker = it.digger;
    EXPECT_EQ(arena.match->ledger.resolve_combat_killer_for_victim(it.victim), it.killer);
  }
  Arena arena(MatchRuleMode::SOLO, 2);  // the victim falls after the shot, when a friend's turn has begun
  arena.fire(-90, 1000);
  // The turn alone would now point to Seat 5, a friend of the victim, so the killer has to come
  // from the earlier shot.
  arena.field().rules.apply_authoritative_remote_turn(Seat{5});
  EXPECT_EQ(arena.match->ledger.resolve_combat_killer_for_victim(Seat{4}), Seat{0});
}

TEST(Ledger, credits_kills_to_the_right_shooter_while_two_shots_fly) {
  Arena arena(MatchRuleMode::SOLO, 2);
  for (const auto& [seat, x] :
       {std::pair(Seat{0}, 400.0), {Seat{1}, 2400.0}, {Seat{4}, 1000.0}, {Seat{5}, 1800.0}})
    arena.put(seat, x);
  for (const Seat victim : {Seat{1}, Seat{4}}) arena.mobile(victim).set_health_authoritative(1, -1, 0);
  // y grows downwards, so this is 300 above the victim, and an angle of 90 drops the shot on it.
  const auto over = [&](Seat seat) { return arena.mobile(seat).place() - Vec(0, 300); };
  const auto falls_on = [&](Seat by, Seat victim) {
    return arena.match->fire(
        {.seat = by, .angle = 90, .force = 100, .peer = ShotCommand::Peer{.muzzle = over(victim)}});
  };
  ASSERT_TRUE(falls_on(Seat{0}, Seat{4}));
  ASSERT_TRUE(falls_on(Seat{5}, Seat{1}));
  ASSERT_TRUE(
      arena.until([&] { return !arena.mobile(Seat{1}).is_alive() && !arena.mobile(Seat{4}).is_alive(); }, 5));
  arena.step();
  EXPECT_EQ(arena.match->combatants[Seat{0}].kills, 1);
  EXPECT_EQ(arena.match->combatants[Seat{5}].kills, 1);
}

TEST(Ledger, remembers_who_dug_beside_whom) {
  Arena arena(MatchRuleMode::SOLO, 2);
  arena.put(Seat{4}, 1400);
  arena.put(Seat{5}, 2000);
  // The hole is 50 away from Seat 4 and 550 from Seat 5.
  arena.field().shots.dug(Seat{0}, {1450, 480}, 30);
  EXPECT_EQ(arena.match->combatants[Seat{4}].last_crater_attacker, Seat{0});
  EXPECT_FALSE(arena.match->combatants[Seat{5}].last_crater_attacker);
}

TEST(Ledger, counts_each_life_that_was_taken_once) {
  Arena arena(MatchRuleMode::SCORE);
  arena.fire(-90, 1000);
  for (const int kills : {1, 2}) {
    arena.hurt(Seat{4}, 1e6);
    arena.step();
    EXPECT_EQ(arena.match->combatants[Seat{0}].kills, kills);
  }
  EXPECT_TRUE(arena.match->rules.is_game_over());
}

// One victim falls to the shot, the other one into a friend's hole.
TEST(Ledger, counts_the_kills_of_a_shot_for_each_killer) {
  struct Kills : Living {
    std::vector<std::pair<Seat, int>> all;
    explicit Kills(const Match& match) : Living(match.time()) {
      listen(match.ledger.kill_recorded, [this](const Ledger::Kill& it) {
        all.emplace_back(it.killer, it.kills_in_shot);
      });
    }
  };
  Arena arena(MatchRuleMode::SOLO, 4);
  const Own<Kills> kills(*arena.match);
  arena.fire(-90, 1000);
  for (const int victim : {4, 5, 6}) {
    // Seat 0 kills 4 and 6, Seat 1 kills 5 in between. The counts 1, 1, 2 show that another's kill
    // neither raises nor resets one's own.
    arena.hurt(Seat(victim), 1e6, victim == 5 ? Seat{1} : Seat{0});
    arena.step();
  }
  EXPECT_EQ(kills->all, (std::vector<std::pair<Seat, int>>{{Seat{0}, 1}, {Seat{1}, 1}, {Seat{0}, 2}}));
}

TEST(Ledger, books_what_was_hit_and_nothing_else) {
  Arena arena(MatchRuleMode::SCORE, 2);
  const CombatantState& shooter = arena.match->combatants[Seat{0}];
  arena.hurt(Seat{4}, 100);
  const double once = arena.match->cannon.thor_accumulated_energy();
  EXPECT_GT(shooter.damage_dealt, 0);
  EXPECT_GT(once, 0);

  const double dealt = shooter.damage_dealt;
  arena.hurt(Seat{1}, 100);  // an ally, and then the shooter
  arena.hurt(Seat{0}, 100);
  EXPECT_EQ(shooter.damage_dealt, dealt);
  // The energy grows with each of the three hits, unlike damage_dealt, which keeps just the one on
  // the opponent.
  EXPECT_NEAR(arena.match->cannon.thor_accumulated_energy(), 3 * once, 1e-6);

  arena.field().rules.set_score_lives(3, 1);
  // Team B has one life left, so this death ends Seat 5 as well, without any hit to book.
  arena.mobile(Seat{4}).set_health_authoritative(0);
  arena.field().rules.note_death(Seat{4});
  arena.step();
  EXPECT_EQ(arena.match->combatants[Seat{5}].ended, EliminationReason::SCORE_ZERADO);
  EXPECT_EQ(shooter.damage_dealt, dealt);
}

}  // namespace
