#include "glass.h"

namespace {

constexpr Seat OWN = Glass::OWN, RIVAL = Glass::RIVAL;

struct Alone : Glass {  // nobody plays the others
  explicit Alone(MatchSetup setup = Arena::setup(MatchRuleMode::TAG, 1)) : Glass(std::move(setup)) {
    nobody_plays_the_others();
  }
};

enum Situation { OWN_TURN, CHARGING, OTHERS_TURN, SHOT_IN_AIR };
constexpr const char* SITUATIONS[] = {"own turn", "while charging", "another's turn", "a shot flies"};

void bring_about(Glass& glass, Situation situation) {
  if (situation == CHARGING) glass.press(glass.places().fire, 0), glass.stage.advance(0.3);
  if (situation == OTHERS_TURN) glass.match.overrule().rules.apply_authoritative_remote_turn(RIVAL);
  if (situation == SHOT_IN_AIR) glass.match.fire({.seat = OWN, .angle = -90, .force = 1000});
  glass.stage.advance(0.05);
}

// One finger rests on the battlefield, and while a charge is held there's a third one.
TEST(BattleHud, lets_each_finger_do_what_may_be_done_now) {
  const struct {
    const char* what;
    std::function<Rect(const HudPlaces&)> where;
    Seconds time;
    std::function<double(const Glass&)> sees;  // what it changes
    bool in_turn, while_charging, otherwise;
    bool ends_charge = false, drags = false;
  } DEEDS[] = {
      {"weapon",
       [](auto& it) { return it.shot2; },
       0.05,
       [](auto& it) { return int(it.aim().weapon()); },
       true,
       true,
       true},
      {"fire mode",
       [](auto& it) { return it.fire_mode; },
       0.05,
       [](auto& it) { return it.hud->fire().mode(); },
       true,
       true,
       true,
       true},
      {"angle",
       [](auto& it) { return it.up; },
       0.05,
       [](auto& it) { return it.aim().current_angle(); },
       true,
       true,
       false},
      {"driving",
       [](auto& it) { return it.right; },
       0.4,
       [](auto& it) { return it.match.mobiles[OWN]->fuel(); },
       true,
       true,
       false},
      {"item",
       [](auto& it) { return it.item1; },
       0.05,
       [](auto& it) { return it.match.combatants[OWN].deck[0].has_value(); },
       true,
       true,
       false},
      {"TAG",
       [](auto& it) { return it.tag; },
       0.05,
       [](auto& it) { return it.match.mobiles[OWN]->tag_swapped_this_turn(); },
       true,
       false,
       false},
      {"fire key",
       [](auto& it) { return it.fire; },
       0.05,
       [](auto& it) { return it.match.flow.shot_number(); },
       true,
       true,
       false,
       true},
      {"ruler, in DRAG",
       [](auto& it) { return it.ruler; },
       0.05,
       [](auto& it) { return it.match.flow.shot_number(); },
       true,
       true,
       false,
       true,
       true}};
  for (const auto& it : DEEDS)
    for (const Situation situation : {OWN_TURN, CHARGING, OTHERS_TURN, SHOT_IN_AIR}) {
      SCOPED_TRACE(std::string(it.what) + ", " + SITUATIONS[situation]);
      Alone glass;
      if (it.drags) glass.hud->toggle_fire_mode();
      glass.press({600, 200, 80, 80}, 2);
      bring_about(glass, situation);
      const double before = it.sees(glass);
      glass.tap(it.where(glass.places()), it.time);
      const bool may = situation == OWN_TURN   ? it.in_turn
                       : situation == CHARGING ? it.while_charging
                                               : it.otherwise;
      EXPECT_EQ(it.sees(glass) != before, may);
      EXPECT_EQ(glass.hud->fire().is_charging(), situation == CHARGING && !it.ends_charge);
    }
}

TEST(BattleHud, aims_at_no_rival_who_has_left) {
  Alone glass(Arena::setup(MatchRuleMode::SOLO, 2));
  const std::string name = glass.match.combatants[RIVAL].name;
  EXPECT_TRUE(glass.stage.sees(name));
  glass.match.overrule().rules.eliminate_disconnected_participant(RIVAL);
  glass.stage.advance(0.1);
  EXPECT_FALSE(glass.stage.sees(name));
}

TEST(BattleHud, says_at_first_how_many_lives_there_are) {
  constexpr std::pair<MatchRuleMode, const char*> MODES[] = {
      {MatchRuleMode::SCORE, "🏆 SCORE: ALIADOS 3 ❤️ vs 3 ❤️ INIMIGOS"},
      {MatchRuleMode::SOLO, "💀 MODO SOLO (1 VIDA)"},
      {MatchRuleMode::TAG, "🔄 MODO TAG (2 MOBILES / PILOTO)"}};
  for (const auto& [mode, text] : MODES) {
    Alone glass(Arena::setup(mode, 2));
    glass.match.overrule().rules.turn_started(OWN);  // in a battle the controls are there before
    glass.stage.advance(0.1);
    EXPECT_TRUE(glass.stage.sees(text)) << text;
    glass.stage.advance(5);
    EXPECT_FALSE(glass.stage.sees(text)) << text;
  }
}

TEST(BattleHud, says_again_how_many_lives_there_are_once_one_is_lost) {
  Alone glass(Arena::setup(MatchRuleMode::SCORE, 2));
  GameManager& rules = glass.match.overrule().rules;
  const auto is_told = [&](const char* text) {
    rules.turn_started(OWN);
    glass.stage.advance(0.1);
    const bool is_seen = glass.stage.sees(text);
    glass.stage.advance(5);
    return is_seen;
  };
  EXPECT_TRUE(is_told("ALIADOS 3 ❤️"));
  EXPECT_FALSE(is_told("ALIADOS 3 ❤️"));
  rules.set_score_lives(2, 3);
  EXPECT_TRUE(is_told("ALIADOS 2 ❤️"));
}

TEST(BattleHud, leaves_whoever_lives_a_point_of_health) {
  Alone glass;
  for (const auto& [health, text] : {std::pair{99.6, "100 HP"}, {0.3, "1 HP"}, {0.0, "0 HP"}}) {
    glass.match.overrule().mobile(RIVAL)->set_health_authoritative(health);
    glass.stage.advance(TICK);
    EXPECT_TRUE(glass.stage.sees(text)) << health;
  }
}

// He shows himself on console and gauge, and his own turn is his.
TEST(BattleHud, steers_an_ally_who_plays_by_hand) {
  constexpr Seat ALLY{1};
  MatchSetup setup = Arena::setup(MatchRuleMode::SCORE, 2);
  setup.seats[ALLY].is_bot = false;
  setup.seats[ALLY].display_name = "Zeca";
  setup.seats[ALLY].character_id = "toy_engineer";
  Alone glass(setup);
  EXPECT_FALSE(glass.stage.sees("Zeca • Engenheiro"));
  glass.match.overrule().rules.apply_authoritative_remote_turn(ALLY);
  glass.stage.advance(0.1);
  EXPECT_TRUE(glass.stage.sees("Zeca • Engenheiro"));
  EXPECT_TRUE(glass.stage.sees("▶ SEU TURNO!"));

  const double angle = glass.match.mobiles[ALLY]->aim().current_angle();
  glass.tap(glass.places().up);
  EXPECT_EQ(glass.match.mobiles[ALLY]->aim().current_angle(), angle - 1);
  glass.tap(glass.places().item1);
  EXPECT_FALSE(glass.match.combatants[ALLY].deck[0]);
  EXPECT_TRUE(glass.match.combatants[OWN].deck[0]);
  glass.tap(glass.places().fire);
  EXPECT_EQ(glass.match.flow.shooter(), ALLY);
}

TEST(BattleHud, shows_the_rival_who_was_hit_last) {
  Alone glass(Arena::setup(MatchRuleMode::SCORE, 4));
  for (const Seat victim : {Seat{6}, Seat{1}, Seat{5}}) {
    glass.arena.hurt(victim, 100 * int(victim));
    glass.stage.advance(0.1);
    const Seat shown = victim == Seat{1} ? Seat{6} : victim;  // an ally is no rival
    EXPECT_TRUE(glass.stage.sees(format_text("{:.0f} HP", glass.match.mobiles[shown]->hull().health())));
  }
}

// A room can give him two turns in a row, and the second begins as the first ends.
TEST(BattleHud, carries_no_charge_into_the_next_turn) {
  Alone glass;
  glass.press(glass.places().fire, 0);
  glass.stage.advance(0.5);
  glass.match.overrule().rules.apply_authoritative_remote_turn(OWN);
  glass.stage.advance(0.1);
  EXPECT_FALSE(glass.hud->fire().is_charging());
  glass.stage.release(0);
  glass.stage.advance(0.1);
  EXPECT_FALSE(glass.match.flow.shooter());
}

TEST(BattleHud, shows_the_whole_island_beside_the_controls_and_leads_home_again) {
  Glass glass;
  const HudPlaces places = glass.places();
  glass.camera->covered_by([&] { return places.covered; });
  glass.stage.listen(glass.hud->looks_around, [&] { glass.camera->toggle_panoramic_overview(); });
  glass.stage.listen(glass.hud->looks_home, [&](Seat) { glass.camera->clear_manual_pan_lock(); });
  const auto seen = [&](double x) { return glass.camera->view().on_glass({x, 500}, glass.stage.glass()).x; };
  glass.tap(places.angle);
  EXPECT_GT(seen(PLAYABLE_ARENA_MIN_X), places.pad.x + places.pad.w);
  EXPECT_LT(seen(PLAYABLE_ARENA_MAX_X), glass.stage.glass().x);
  glass.tap(places.angle);
  EXPECT_FALSE(glass.camera->is_manually_panned());
}

TEST(BattleHud, turns_by_one_degree_and_drives_by_the_last_key) {
  Alone glass;
  const HudPlaces places = glass.places();
  const double angle = glass.aim().current_angle();
  for (int i = 0; i < 3; ++i) glass.tap(places.up);
  EXPECT_DOUBLE_EQ(glass.aim().current_angle(), angle - 3);

  const auto x = [&] { return glass.match.mobiles[OWN]->place().x; };
  glass.press(places.right, 0);
  glass.stage.advance(0.2);
  glass.press(places.left, 2);
  glass.stage.advance(0.1);
  const float turned = x();
  glass.stage.advance(0.2);
  EXPECT_LT(x(), turned);
  glass.stage.release(2);  // the other one is still held
  glass.stage.advance(0.1);
  const float again = x();
  glass.stage.advance(0.2);
  EXPECT_GT(x(), again);
  glass.stage.release(0);
  glass.stage.advance(0.1);
  const float rests = x();
  glass.stage.advance(0.2);
  EXPECT_NEAR(x(), rests, 0.5);
}

TEST(BattleHud, tells_why_a_weapon_cant_be_had_and_keeps_the_item) {
  Alone glass;
  std::vector<std::string> why;
  glass.stage.listen(glass.hud->refused, [&](Seat, const std::string& it) { why.push_back(it); });
  glass.tap(glass.places().shot2);
  glass.tap(glass.places().special);
  EXPECT_EQ(why, std::vector<std::string>{"⏳ SS em recarga (2 turnos)!"});
  EXPECT_EQ(glass.aim().weapon(), WeaponType::SHOT2);
  glass.stage.press(KEY_3), glass.stage.release(KEY_3);
  EXPECT_EQ(glass.aim().weapon(), WeaponType::SHOT1);
  why.resize(1);

  glass.match.overrule().combatant(OWN).ss_cooldown = 0;
  glass.stage.press(KEY_3), glass.stage.release(KEY_3);
  ASSERT_EQ(glass.match.combatants[OWN].deck[0], BattleItemId("dual"));
  glass.stage.advance(0.1);
  glass.tap(glass.places().item1);
  EXPECT_EQ(why.size(), 2u);
  EXPECT_EQ(glass.match.combatants[OWN].deck[0], BattleItemId("dual"));

  for (int i = 0; i < 2; ++i) glass.tap(glass.places().tag);
  EXPECT_EQ(why.back(), "TAG já usado neste turno!");
}

TEST(BattleHud, has_the_pictures_of_second_mobiles_ready) {
  const MatchSetup setup = Arena::setup(MatchRuleMode::TAG, 1);
  Alone glass(setup);
  glass.tap(glass.places().tag);
  const MobileId second = glass.match.mobiles[OWN]->mobile();
  ASSERT_NE(second, setup.seats[OWN].character_id);
  EXPECT_THAT(BattleHud::pictures(setup), testing::Contains(TurnBoard::picture_of(second)));
}

}  // namespace
