/*
 * Plays short scenes on a phone whose screen holds the battle controls alone, and checks what a
 * touch changes in the match and which texts can be seen. A scene builds a phone, brings the match
 * to a situation by touches or by overruling its rules, and advances the stage. That one call
 * moves everything on: the match steps with the stage, and the controls follow the match. Nearly
 * every check therefore comes after some time has passed, and values to compare with are read
 * before the touch. Fingers have numbers, so that one can hold a key while another taps.
 */
#include "battle_phone.h"

namespace {

constexpr Seat OWN = BattlePhone::OWN, RIVAL = BattlePhone::RIVAL;

// The set given to decide_for() starts with all seats and loses those of bots, so no bot can
// shoot, end a turn or change somebody's health in the middle of a scene. The base has advanced
// the stage by 0.1 s before this takes effect.
struct PhoneWithIdleBots : BattlePhone {
  explicit PhoneWithIdleBots(MatchSetup setup = Arena::setup(MatchRuleMode::TAG, 1))
      : BattlePhone(std::move(setup)) {
    SeatSet people = SeatSet::all();
    for (const Seat seat : ALL_SEATS)
      if (match.combatants[seat].is_bot) people.remove(seat);
    match.decide_for(people);
  }
};

// The values index SITUATIONS, so both lists must keep the same order.
enum Situation { OWN_TURN, CHARGING, OTHERS_TURN, SHOT_IN_AIR };
constexpr const char* SITUATIONS[] = {"own turn", "while charging", "another's turn", "a shot flies"};

void bring_about(BattlePhone& phone, Situation situation) {
  // Finger 0 isn't lifted again: the charge must still be held when finger 1 does its deed.
  if (situation == CHARGING) phone.press(phone.places().fire, 0), phone.stage.advance(0.3);
  if (situation == OTHERS_TURN) phone.match.overrule().rules.apply_authoritative_remote_turn(RIVAL);
  // This goes past the fire key, so no charge is held while the shot flies.
  if (situation == SHOT_IN_AIR) phone.match.fire({.seat = OWN, .angle = -90, .force = 1000});
  phone.stage.advance(0.05);
}

// One finger rests on the battlefield, and while a charge is held there's a third one.
TEST(BattleHud, lets_each_finger_do_what_may_be_done_now) {
  // The last of the three permissions covers both another's turn and a flying shot. A deed marked
  // ends_charge puts an end to a charge that finger 0 holds, and one marked drags needs the other
  // fire mode first.
  const struct {
    const char* what;
    std::function<Rect(const HudPlaces&)> where;
    Seconds time;
    std::function<double(const BattlePhone&)> value;  // that it changes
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
  // Eight deeds in four situations make 32 scenes, each on a new phone, since a deed uses up
  // things like an item, fuel or the one TAG of a turn.
  for (const auto& it : DEEDS)
    for (const Situation situation : {OWN_TURN, CHARGING, OTHERS_TURN, SHOT_IN_AIR}) {
      SCOPED_TRACE(std::string(it.what) + ", " + SITUATIONS[situation]);
      PhoneWithIdleBots phone;
      if (it.drags) phone.hud->toggle_fire_mode();
      phone.press({600, 200, 80, 80}, 2);
      bring_about(phone, situation);
      // Read only now, or a shot that bring_about() has fired would count as an effect of the
      // touch.
      const double before = it.value(phone);
      phone.tap(it.where(phone.places()), it.time);
      const bool may = situation == OWN_TURN   ? it.in_turn
                       : situation == CHARGING ? it.while_charging
                                               : it.otherwise;
      EXPECT_EQ(it.value(phone) != before, may);
      // For example, choosing a weapon while charging leaves the charge alone, but changing the
      // fire mode ends it. In the other three situations there must be no charge left after the
      // tap.
      EXPECT_EQ(phone.hud->fire().is_charging(), situation == CHARGING && !it.ends_charge);
    }
}

TEST(BattleHud, aims_at_no_rival_who_has_left) {
  // With two on each side, one rival is left when the other goes.
  PhoneWithIdleBots phone(Arena::setup(MatchRuleMode::SOLO, 2));
  const std::string name = phone.match.combatants[RIVAL].name;
  EXPECT_TRUE(phone.stage.sees(name));
  phone.match.overrule().rules.eliminate_disconnected_participant(RIVAL);
  phone.stage.advance(0.1);
  EXPECT_FALSE(phone.stage.sees(name));
}

TEST(BattleHud, says_at_first_how_many_lives_there_are) {
  constexpr std::pair<MatchRuleMode, const char*> MODES[] = {
      {MatchRuleMode::SCORE, "🏆 SCORE: ALIADOS 3 ❤️ vs 3 ❤️ INIMIGOS"},
      {MatchRuleMode::SOLO, "💀 MODO SOLO (1 VIDA)"},
      {MatchRuleMode::TAG, "🔄 MODO TAG (2 MOBILES / PILOTO)"}};
  for (const auto& [mode, text] : MODES) {
    PhoneWithIdleBots phone(Arena::setup(mode, 2));
    phone.match.overrule().rules.turn_started(OWN);  // in a battle the controls are there before
    phone.stage.advance(0.1);
    EXPECT_TRUE(phone.stage.sees(text)) << text;
    // The text must go by itself, without a touch or a new turn.
    phone.stage.advance(5);
    EXPECT_FALSE(phone.stage.sees(text)) << text;
  }
}

// The lives are told at a turn's start only if they differ from what was told before: 3 is news, 3
// again isn't, and 2 is news once more.
TEST(BattleHud, says_again_how_many_lives_there_are_once_one_is_lost) {
  PhoneWithIdleBots phone(Arena::setup(MatchRuleMode::SCORE, 2));
  GameManager& rules = phone.match.overrule().rules;
  // The five seconds let the text disappear before the next call. Otherwise a leftover from the
  // last turn would be taken for a new one.
  const auto is_told = [&](const char* text) {
    rules.turn_started(OWN);
    phone.stage.advance(0.1);
    const bool is_seen = phone.stage.sees(text);
    phone.stage.advance(5);
    return is_seen;
  };
  EXPECT_TRUE(is_told("ALIADOS 3 ❤️"));
  EXPECT_FALSE(is_told("ALIADOS 3 ❤️"));
  rules.set_score_lives(2, 3);
  EXPECT_TRUE(is_told("ALIADOS 2 ❤️"));
}

// Health is rounded, 99.6 to 100, but 0.3 would become 0 and a living mobile would look dead. So
// it shows 1, and 0 is kept for a health of exactly 0.
TEST(BattleHud, shows_at_least_one_point_of_health_of_the_living) {
  PhoneWithIdleBots phone;
  // The first element has to name std::pair, as the bare braces after it give the compiler no type
  // to deduce.
  for (const auto& [health, text] : {std::pair{99.6, "100 HP"}, {0.3, "1 HP"}, {0.0, "0 HP"}}) {
    phone.match.overrule().mobile(RIVAL)->set_health_authoritative(health);
    phone.stage.advance(TICK);
    EXPECT_TRUE(phone.stage.sees(text)) << health;
  }
}

// In the ally's turn, console and gauge are the ally's.
TEST(BattleHud, steers_an_ally_who_plays_by_hand) {
  constexpr Seat ALLY{1};
  MatchSetup setup = Arena::setup(MatchRuleMode::SCORE, 2);
  // A seat without a bot stays in the set that PhoneWithIdleBots hands to the match.
  setup.seats[ALLY].is_bot = false;
  setup.seats[ALLY].display_name = "Zeca";
  setup.seats[ALLY].character_id = "toy_engineer";
  PhoneWithIdleBots phone(setup);
  EXPECT_FALSE(phone.stage.sees("Zeca • Engenheiro"));
  phone.match.overrule().rules.apply_authoritative_remote_turn(ALLY);
  phone.stage.advance(0.1);
  EXPECT_TRUE(phone.stage.sees("Zeca • Engenheiro"));
  EXPECT_TRUE(phone.stage.sees("▶ SEU TURNO!"));

  const double angle = phone.match.mobiles[ALLY]->aim().current_angle();
  phone.tap(phone.places().up);
  // Up makes the angle smaller, by one degree for a short tap.
  EXPECT_EQ(phone.match.mobiles[ALLY]->aim().current_angle(), angle - 1);
  phone.tap(phone.places().item1);
  EXPECT_FALSE(phone.match.combatants[ALLY].deck[0]);
  // Both seats have an item in the first place, so this would fail if the tap had gone to the
  // phone's own deck.
  EXPECT_TRUE(phone.match.combatants[OWN].deck[0]);
  phone.tap(phone.places().fire);
  EXPECT_EQ(phone.match.flow.shooter(), ALLY);
}

TEST(BattleHud, shows_the_rival_who_was_hit_last) {
  PhoneWithIdleBots phone(Arena::setup(MatchRuleMode::SCORE, 4));
  for (const Seat victim : {Seat{6}, Seat{1}, Seat{5}}) {
    // Damages of 600, 100 and 500 keep the health texts apart. The ally is hit between the two
    // rivals, and the board has to stay with seat 6 meanwhile.
    phone.arena.hurt(victim, 100 * int(victim));
    phone.stage.advance(0.1);
    const Seat shown = victim == Seat{1} ? Seat{6} : victim;  // an ally is no rival
    EXPECT_TRUE(phone.stage.sees(format_text("{:.0f} HP", phone.match.mobiles[shown]->hull().health())));
  }
}

// A room can give a player two turns in a row, and the second begins as soon as the first ends.
TEST(BattleHud, carries_no_charge_into_the_next_turn) {
  PhoneWithIdleBots phone;
  phone.press(phone.places().fire, 0);
  phone.stage.advance(0.5);
  // The turn goes to the same seat again, so asking whose turn it is wouldn't reveal that a new
  // one has begun.
  phone.match.overrule().rules.apply_authoritative_remote_turn(OWN);
  phone.stage.advance(0.1);
  EXPECT_FALSE(phone.hud->fire().is_charging());
  // The finger has been down since the last turn, and lifting it now must not fire.
  phone.stage.release(0);
  phone.stage.advance(0.1);
  EXPECT_FALSE(phone.match.flow.shooter());
}

TEST(BattleHud, shows_the_whole_island_beside_the_controls_and_leads_home_again) {
  BattlePhone phone;
  const HudPlaces places = phone.places();
  // The controls only send signals. The camera is connected to them here, and is told which part
  // of the glass they cover.
  phone.camera->covered_by([&] { return places.covered; });
  phone.stage.listen(phone.hud->looks_around, [&] { phone.camera->toggle_panoramic_overview(); });
  phone.stage.listen(phone.hud->looks_home, [&](Seat) { phone.camera->clear_manual_pan_lock(); });
  // Where a point of the island, given by its x at a height of 500, appears on the glass.
  const auto seen = [&](double x) { return phone.camera->view().on_glass({x, 500}, phone.stage.glass()).x; };
  phone.tap(places.angle);
  EXPECT_GT(seen(PLAYABLE_ARENA_MIN_X), places.pad.x + places.pad.w);
  EXPECT_LT(seen(PLAYABLE_ARENA_MAX_X), phone.stage.glass().x);
  // The same gauge leads back: the second tap must release the camera, not just move it.
  phone.tap(places.angle);
  EXPECT_FALSE(phone.camera->is_manually_panned());
}

TEST(BattleHud, turns_by_one_degree_and_drives_by_the_last_key) {
  PhoneWithIdleBots phone;
  const HudPlaces places = phone.places();
  const double angle = phone.aim().current_angle();
  for (int i = 0; i < 3; ++i) phone.tap(places.up);
  EXPECT_DOUBLE_EQ(phone.aim().current_angle(), angle - 3);

  const auto x = [&] { return phone.match.mobiles[OWN]->place().x; };
  phone.press(places.right, 0);
  phone.stage.advance(0.2);
  // Right is still held by finger 0, but the key pressed last decides.
  phone.press(places.left, 2);
  // Time for the mobile to turn round before its place is noted; the same pause follows each later
  // change.
  phone.stage.advance(0.1);
  const float turned = x();
  phone.stage.advance(0.2);
  EXPECT_LT(x(), turned);
  phone.stage.release(2);  // the other one is still held
  phone.stage.advance(0.1);
  const float again = x();
  phone.stage.advance(0.2);
  EXPECT_GT(x(), again);
  phone.stage.release(0);
  phone.stage.advance(0.1);
  const float rests = x();
  phone.stage.advance(0.2);
  EXPECT_NEAR(x(), rests, 0.5);
}

TEST(BattleHud, tells_why_a_weapon_cant_be_had_and_keeps_the_item) {
  PhoneWithIdleBots phone;
  std::vector<std::string> why;
  phone.stage.listen(phone.hud->refused, [&](Seat, const std::string& it) { why.push_back(it); });
  phone.tap(phone.places().shot2);
  phone.tap(phone.places().special);
  EXPECT_EQ(why, std::vector<std::string>{"⏳ SS em recarga (2 turnos)!"});
  EXPECT_EQ(phone.aim().weapon(), WeaponType::SHOT2);
  // The key differs from the touch: while the special shot is recharging it leads from SHOT2 back
  // to SHOT1.
  phone.stage.press(KEY_3), phone.stage.release(KEY_3);
  EXPECT_EQ(phone.aim().weapon(), WeaponType::SHOT1);
  // Whatever the key has added is dropped, so that the count below starts from one.
  why.resize(1);

  phone.match.overrule().combatant(OWN).ss_cooldown = 0;
  phone.stage.press(KEY_3), phone.stage.release(KEY_3);
  ASSERT_EQ(phone.match.combatants[OWN].deck[0], BattleItemId("dual"));
  phone.stage.advance(0.1);
  phone.tap(phone.places().item1);
  // From the key press to here exactly one refusal is added, and the item named in it must still
  // be in the deck.
  EXPECT_EQ(why.size(), 2u);
  EXPECT_EQ(phone.match.combatants[OWN].deck[0], BattleItemId("dual"));

  // The first tap swaps the mobiles, and the second is refused with a reason.
  for (int i = 0; i < 2; ++i) phone.tap(phone.places().tag);
  EXPECT_EQ(why.back(), "TAG já usado neste turno!");
}

TEST(BattleHud, has_the_pictures_of_second_mobiles_ready) {
  const MatchSetup setup = Arena::setup(MatchRuleMode::TAG, 1);
  PhoneWithIdleBots phone(setup);
  phone.tap(phone.places().tag);
  const MobileId second = phone.match.mobiles[OWN]->mobile();
  // Without a real swap the last check would prove nothing about the second mobile.
  ASSERT_NE(second, setup.seats[OWN].character_id);
  // The list is made from the setup alone, so it must name the second mobile before anybody swaps.
  EXPECT_THAT(BattleHud::pictures(setup), testing::Contains(TurnBoard::picture_of(second)));
}

}  // namespace
