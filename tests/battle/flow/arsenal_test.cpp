/*
 * Plays items and weapons through the match's commands, and compares the answers, the deck, the
 * aim and the delays. An accepted command answers with nothing, and a refused one with a text,
 * which may be empty. Where a rule stands in the way of a case, the tests write to the combatant
 * directly.
 */
#include "arena.h"

namespace {

constexpr Seat OWN{0};

TEST(Arsenal, fires_dual_once) {
  Arena arena(MatchRuleMode::SCORE);
  arena.field().combatant(OWN).deck = {"dual"};
  arena.mobile(OWN).choose_weapon(WeaponType::SHOT1);
  std::vector<Refusal> answers;
  std::vector<bool> twice;
  for (int turn = 0; turn < 2; ++turn) {
    // The deck holds a single dual, so the second turn must answer with a refusal, and its volley
    // must carry no item.
    answers.push_back(arena.match->use_item(OWN, "dual"));
    ASSERT_TRUE(arena.match->fire({.seat = OWN, .angle = -90, .force = 1000}));
    twice.push_back(arena.match->flow.last_volley().item.has_value());
    EXPECT_EQ(arena.match->use_item(OWN, "dual"), "");  // not while a shot flies
    // With so much delay the rival has to wait, and the next turn is the first seat's again.
    // Otherwise the second fire() would be refused.
    arena.mobile(Seat{4}).set_delay_authoritative(100'000);
    ASSERT_TRUE(arena.next_turn_comes(20));
  }
  EXPECT_EQ(answers, (std::vector<Refusal>{ACCEPTED, ""}));
  EXPECT_EQ(twice, (std::vector{true, false}));
}

// Teleport capsules and heal pots always fly, so the cannon is raised for them.
TEST(Arsenal, aims_below_ground_again_when_an_item_is_lost_with_the_turn) {
  MatchSetup setup = Arena::setup(MatchRuleMode::SCORE, 1);
  setup.seats[OWN].character_id = "toy_engineer";
  Arena arena(setup);
  const Aim& aim = arena.mobile(OWN).aim();
  arena.field().combatant(OWN).deck = {"teleport"};
  ASSERT_EQ(arena.match->choose_weapon(OWN, WeaponType::SHOT2), ACCEPTED);
  // Kept to see that the cannon returns to exactly this angle, and not just to some angle below
  // ground.
  const double angle = aim.current_angle();
  ASSERT_EQ(arena.match->use_item(OWN, "teleport"), ACCEPTED);
  EXPECT_FALSE(aim.is_subterranean());
  // Nobody fires, so the turn runs out with the teleport still armed.
  ASSERT_TRUE(arena.next_turn_comes(40));
  EXPECT_TRUE(aim.is_subterranean());
  EXPECT_EQ(aim.current_angle(), angle);
}

TEST(Arsenal, refuses_with_a_reason_and_takes_nothing) {
  Arena arena(MatchRuleMode::SCORE);
  CombatantState& combatant = arena.field().combatant(OWN);
  // The copy shows later that a refused item stays in the deck.
  const BattleDeck deck = combatant.deck = {"dual", "energy_kit", "bungee_guard", "wind_change"};
  EXPECT_EQ(arena.match->choose_weapon(OWN, WeaponType::SS), "⏳ SS em recarga (2 turnos)!");
  // Without the cooldown, the special shot can be chosen, and the next refusal is about dual
  // alone.
  combatant.ss_cooldown = 0;
  EXPECT_EQ(arena.match->choose_weapon(OWN, WeaponType::SS), ACCEPTED);
  EXPECT_EQ(arena.match->use_item(OWN, "dual"), "Não é permitido usar Dual com o Tiro Especial (SS)!");
  EXPECT_EQ(combatant.deck, deck);
  EXPECT_EQ(arena.match->choose_weapon(OWN, WeaponType::SHOT2), ACCEPTED);
  EXPECT_EQ(arena.match->use_item(OWN, "dual"), ACCEPTED);
  EXPECT_EQ(arena.match->choose_weapon(OWN, WeaponType::SS), "SS indisponível com Item Dual ativo!");
  // A refused choice leaves the weapon as it was.
  EXPECT_EQ(arena.mobile(OWN).aim().weapon(), WeaponType::SHOT2);
  EXPECT_EQ(arena.match->use_item(OWN, "bungee_guard"), ACCEPTED);
  // Puts a second guard into the deck, so that the refusal comes from the active guard and not
  // from a missing item.
  combatant.deck[0] = BattleItemId("bungee_guard");
  EXPECT_EQ(arena.match->use_item(OWN, "bungee_guard"), "Bungee Guard já está ativo neste turno!");
}

struct Listener : Living {
  std::vector<std::string> told;
  Listener(const Schedule& schedule, const Arsenal& arsenal) : Living(schedule) {
    listen(arsenal.item_used, [this](const Arsenal::UsedItem& it) { told.push_back(it.message()); });
  }
};

TEST(Arsenal, lets_items_take_effect_and_charges_their_delay) {
  Arena arena(MatchRuleMode::SCORE);
  const Own<Listener> listener{arena.match->time(), arena.match->arsenal};
  arena.field().combatant(OWN).deck = {"energy_kit", "wind_change", "bungee_guard", "teleport"};
  // Health is lowered first, so that all 250 points of the kit can show: 500 becomes 750.
  arena.mobile(OWN).set_health_authoritative(500);
  const int delay = arena.mobile(OWN).delay();
  for (const BattleItemId item :
       {BattleItemId("energy_kit"), BattleItemId("wind_change"), BattleItemId("bungee_guard")})
    EXPECT_EQ(arena.match->use_item(OWN, item), ACCEPTED);
  EXPECT_EQ(arena.mobile(OWN).hull().health(), 750);
  EXPECT_TRUE(arena.mobile(OWN).is_bungee_guarded());
  // The three items add up to 280, charged as they are used and not with the shot.
  EXPECT_EQ(arena.mobile(OWN).delay() - delay, 100 + 80 + 100);
  EXPECT_EQ(arena.match->use_item(OWN, "teleport"), ACCEPTED);
  EXPECT_EQ(arena.mobile(OWN).delay() - delay, 280);  // this one's comes with the shot
  // The teleport is told at its use too, although its delay is still to come.
  EXPECT_EQ(
      listener->told,
      (std::vector<std::string>{
          "+250 HP recuperados!",
          "Vento alterado!",
          "Bungee Guard ativado (50% de redução de dano)!",
          "Teleporte Ativado!"}));
}

}  // namespace
