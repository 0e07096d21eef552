// A match that is played by whatever touches the glass. Each run has other fingers with --gtest_shuffle, and
// --gtest_repeat lets them play for as long as one likes.
#include <map>

#include "glass.h"

namespace {

constexpr Seat OWN = Glass::OWN;
constexpr int FINGERS = 3;
constexpr Key KEYS[] = {
    KEY_SPACE,
    KEY_UP,
    KEY_DOWN,
    KEY_LEFT,
    KEY_RIGHT,
    KEY_1,
    KEY_2,
    KEY_3,
    KEY_TAB,
    KEY_F1,
    KEY_F2,
    KEY_F3,
    KEY_F4};

// What the glass tells a match to do, tick by tick.
class Commands {
 public:
  explicit Commands(Glass& glass) : _glass(glass), _weapon(weapon()), _mobile(mobile()) {
    const FireControl& fire = glass.hud->fire();
    Stage& stage = glass.stage;
    stage.listen(stage.step, [this] {
      ++_tick;
      _weapon = weapon(), _mobile = mobile();  // a special shot and a death change them too
    });
    stage.listen(fire.began, [this] { note([](Match& it) { it.charge(OWN, 0); }); });
    stage.listen(fire.ended, [this] { note([](Match& it) { it.end_charge(OWN); }); });
    stage.listen(fire.fired, [this](double force) {
      note([force](Match& it) {
        it.fire({.seat = OWN, .angle = it.mobiles[OWN]->get_real_shoot_angle(), .force = force});
      });
    });
    stage.listen(
        glass.hud->pad().turned, [this](double by) { note([by](Match& it) { it.turn_cannon(OWN, by); }); });
    stage.listen(
        glass.hud->pad().driven, [this](int way) { note([way](Match& it) { it.drive(OWN, way); }); });
    stage.listen(glass.match.arsenal.item_used, [this](const Arsenal::UsedItem& it) {
      if (it.seat == OWN) note([item = it.item](Match& match) { match.use_item(OWN, item); });
    });
  }
  // After each touch: who has changed weapon or mobile did so by it.
  void look() {
    if (std::exchange(_mobile, mobile()) != mobile()) note([](Match& it) { it.swap_tag(OWN); });
    if (std::exchange(_weapon, weapon()) != weapon())
      note([now = _weapon](Match& it) { it.choose_weapon(OWN, now); });
  }
  void give(Match& other) const {
    size_t next = 0;
    for (int now = 0; now < _tick; ++now) {
      for (; next < _all.size() && _all[next].tick == now; ++next) _all[next].command(other);
      other.step();
    }
  }

 private:
  struct Noted {
    int tick;
    std::function<void(Match&)> command;
  };
  void note(std::function<void(Match&)> command) { _all.push_back({_tick, std::move(command)}); }
  WeaponType weapon() const { return _glass.aim().weapon(); }
  MobileId mobile() const { return _glass.match.mobiles[OWN]->mobile(); }

  Glass& _glass;
  int _tick = 0;
  WeaponType _weapon;
  MobileId _mobile;
  std::vector<Noted> _all;
};

TEST(RandomFingers, play_a_match_that_their_commands_alone_repeat) {
  const int seed = testing::UnitTest::GetInstance()->random_seed();
  SCOPED_TRACE(seed);
  Glass glass;
  Commands commands(glass);
  Stage& stage = glass.stage;
  const Match& match = glass.match;
  Random random(uint64_t(seed) + 4);

  enum { NOBODY = -2, SPACE = -1 };  // else a finger
  int presses = NOBODY, charger = NOBODY, shots = 0;
  std::map<int, bool> lies;
  stage.listen(glass.hud->fire().began, [&] { charger = presses; });
  stage.listen(match.flow.shot_fired, [&](const Volley& shot) {
    if (shot.shooter != OWN) return;
    ++shots;
    EXPECT_NE(charger, NOBODY);
    EXPECT_FALSE(lies[charger]) << "only who began the charge lets it go";
  });
  size_t items = 0;
  const auto left = [&] {
    return size_t(std::ranges::count_if(match.combatants[OWN].deck, [](auto& it) { return it.has_value(); }));
  };
  const size_t had = left();
  stage.listen(match.arsenal.item_used, [&](const Arsenal::UsedItem& it) { items += it.seat == OWN; });

  const auto press = [&](int finger) {
    const HudPlaces places = glass.places();
    const Rect controls[] = {
        places.fire,
        places.fire,
        places.ruler,
        places.up,
        places.down,
        places.left,
        places.right,
        places.shot1,
        places.shot2,
        places.special,
        places.fire_mode,
        places.item1,
        places.item2,
        places.item3,
        places.item4,
        places.tag,
        places.angle,
        {0, 0, 1280, 720}};
    const Rect where = controls[random.pick(int(std::size(controls)))];
    presses = finger, lies[finger] = true;
    stage.press(
        Vec(where.x + where.w * random.between(0, 1), where.y + where.h * random.between(0, 1)), finger);
  };
  stage.speed = 4;  // fewer pictures
  for (int touches = 0; touches < 9000 && !match.is_over(); ++touches) {
    const int finger = random.pick(FINGERS);
    const Key key = KEYS[random.pick(int(std::size(KEYS)))];
    switch (random.pick(5)) {
      case 0:
      case 1:
        if (std::exchange(lies[finger], false))
          stage.release(finger);
        else
          press(finger);
        break;
      case 2:
        if (lies[finger])
          stage.drag({float(random.between(-300, 300)), float(random.between(-90, 90))}, finger);
        break;
      case 3:
        if (key == KEY_SPACE) presses = SPACE, lies[SPACE] = true;
        stage.press(key);
        break;
      case 4:
        if (key == KEY_SPACE) lies[SPACE] = false;
        stage.release(key);
        if (random.pick(200) == 0) stage.cancel_all(), lies.clear();
        break;
    }
    commands.look();
    EXPECT_EQ(left() + items, had) << "only an item that was used has gone";
    stage.advance(random.between(0, 0.05));
    commands.look();
  }
  stage.cancel_all(), stage.advance(0.1);
  EXPECT_TRUE(match.is_over());
  EXPECT_GT(shots, 0);

  Glass other;  // whose own glass nobody touches
  commands.give(other.match);
  for (Glass* it : {&glass, &other}) it->record->end();
  EXPECT_EQ(glass.record->line(0), other.record->line(0));
}

}  // namespace
