#include "battle/hud/battle_hud.h"

#include "../flow/arena.h"

namespace {

constexpr Seat OWN{0}, RIVAL{4};

// A match with nothing but its controls. Nobody plays the others.
struct Glass {
  Stage stage;
  Random random{1};
  Arena arena{MatchRuleMode::TAG};
  Match& match = *arena.match;
  Own<MatchRecord> record{match};
  Own<BattleCamera> camera{stage, random, [] { return CameraTarget(); }};
  Own<BattleHud> hud{
      stage,
      match,
      *camera,
      BattleHud::Around{.satellite = [] { return ""; }, .below_banners = [] { return 104; }}};

  Glass() {
    match.decide_for(SeatSet::all().without(bots()));
    arena.put(OWN, 1000);
    stage.shows([this] { return part({}, camera, hud); });
    stage.listen(stage.step, [this] { match.step(); });
    stage.advance(0.1);
  }
  SeatSet bots() const {
    SeatSet bots;
    for (const Seat seat : ALL_SEATS)
      if (match.combatants[seat].is_bot) bots.add(seat);
    return bots;
  }
  void press(Rect where, int finger) { stage.press(where.centre(), finger); }
  void tap(Rect where, Seconds time = 0.05) {
    press(where, 1);
    stage.advance(time);
    stage.release(1);
    stage.advance(0.05);
  }
  const Aim& aim() const { return match.mobiles[OWN]->aim(); }
};

enum Situation { OWN_TURN, CHARGING, OTHERS_TURN, SHOT_IN_AIR };

void bring_about(Glass& glass, Situation situation) {
  if (situation == CHARGING) glass.press(glass.hud->places().fire, 0), glass.stage.advance(0.3);
  if (situation == OTHERS_TURN) glass.match.overrule().rules.apply_authoritative_remote_turn(RIVAL);
  if (situation == SHOT_IN_AIR) glass.match.fire({.seat = OWN, .angle = -90, .force = 1000});
  glass.stage.advance(0.05);
}

TEST(BattleHud, lets_each_finger_do_what_may_be_done_now) {
  const struct {
    const char* what;
    std::function<Rect(const HudPlaces&)> where;
    Seconds time;
    std::function<double(const Glass&)> sees;  // what it changes
    bool in_turn, while_charging, otherwise;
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
       false}};
  for (const auto& it : DEEDS)
    for (const Situation situation : {OWN_TURN, CHARGING, OTHERS_TURN, SHOT_IN_AIR}) {
      SCOPED_TRACE(std::string(it.what) + " " + std::to_string(situation));
      Glass glass;
      bring_about(glass, situation);
      const double before = it.sees(glass);
      glass.tap(it.where(glass.hud->places()), it.time);
      const bool may = situation == OWN_TURN   ? it.in_turn
                       : situation == CHARGING ? it.while_charging
                                               : it.otherwise;
      EXPECT_EQ(it.sees(glass) != before, may);
    }
}

TEST(BattleHud, turns_by_one_degree_and_drives_by_the_last_key) {
  Glass glass;
  const HudPlaces places = glass.hud->places();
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
  Glass glass;
  std::vector<std::string> why;
  glass.stage.listen(glass.hud->refused, [&](Seat, const std::string& it) { why.push_back(it); });
  glass.stage.press(KEY_3), glass.stage.release(KEY_3);
  EXPECT_EQ(why, std::vector<std::string>{"⏳ SS em recarga (2 turnos)!"});

  glass.match.overrule().its(OWN).ss_cooldown = 0;
  glass.stage.press(KEY_3), glass.stage.release(KEY_3);
  ASSERT_EQ(glass.match.combatants[OWN].deck[0], BattleItemId("dual"));
  glass.stage.advance(0.1);
  glass.tap(glass.hud->places().item1);
  EXPECT_EQ(why.size(), 2u);
  EXPECT_EQ(glass.match.combatants[OWN].deck[0], BattleItemId("dual"));
}

// A match hears nothing of the glass but its commands: whoever gives it the same ones has the same match.
TEST(BattleHud, plays_a_match_that_its_commands_alone_repeat) {
  struct Noted {
    int tick;
    std::function<void(Match&)> command;
  };
  std::vector<Noted> all;
  int tick = 0;
  Glass glass;
  const auto note = [&](std::function<void(Match&)> command) { all.push_back({tick, std::move(command)}); };
  const FireControl& fire = glass.hud->fire();
  glass.stage.listen(glass.stage.step, [&] { ++tick; });
  glass.stage.listen(fire.began, [&] { note([](Match& it) { it.charge(OWN, 0); }); });
  glass.stage.listen(fire.ended, [&] { note([](Match& it) { it.end_charge(OWN); }); });
  glass.stage.listen(fire.fired, [&](double force) {
    note([force](Match& it) {
      it.fire({.seat = OWN, .angle = it.mobiles[OWN]->get_real_shoot_angle(), .force = force});
    });
  });
  glass.stage.listen(
      glass.hud->pad().turned, [&](double by) { note([by](Match& it) { it.turn_cannon(OWN, by); }); });
  glass.stage.listen(
      glass.hud->pad().driven, [&](int way) { note([way](Match& it) { it.drive(OWN, way); }); });
  glass.match.decide_for(SeatSet::all());

  Random random(4);
  const HudPlaces places = glass.hud->places();
  while (glass.match.rules.turns_started() < 8) {
    const Rect keys[] = {places.up, places.down, places.left, places.right, places.fire};
    glass.tap(keys[random.pick(5)], random.between(0.02, 0.9));
  }

  Glass other;  // whose own glass nobody touches
  other.match.decide_for(SeatSet::all());
  size_t next = 0;
  for (int now = 0; now < tick; ++now) {
    for (; next < all.size() && all[next].tick == now; ++next) all[next].command(other.match);
    other.match.step();
  }
  for (Glass* it : {&glass, &other}) it->record->end();
  EXPECT_GT(all.size(), 50u);
  EXPECT_EQ(glass.record->line(0), other.record->line(0));
}

}  // namespace
