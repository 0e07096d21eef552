// A match that is played by random touches and keys. They are others in each run with --gtest_shuffle, and go
// on for longer with --gtest_repeat.
#include <map>

#include "battle_phone.h"

namespace {

constexpr Seat OWN = BattlePhone::OWN;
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

// Notes what the controls tell the match to do, tick by tick.
class Commands {
 public:
  // The noted commands take a match as their argument instead of keeping the phone's, so that
  // repeat_on() can give them to another one.
  explicit Commands(BattlePhone& phone) : _phone(phone), _weapon(weapon()), _mobile(mobile()) {
    const FireControl& fire = phone.hud->fire();
    Stage& stage = phone.stage;
    stage.listen(stage.step, [this] {
      ++_tick;
      // Without this, note_changes() would take such a change for the player's own, and the
      // repeated match would go through it twice.
      _weapon = weapon(), _mobile = mobile();  // a special shot and a death change them too
    });
    stage.listen(fire.began, [this] { note([](Match& it) { it.charge(OWN, 0); }); });
    stage.listen(fire.ended, [this] { note([](Match& it) { it.end_charge(OWN); }); });
    stage.listen(fire.fired, [this](double force) {
      note([force](Match& it) {
        // The angle isn't noted but asked of the match that repeats the shot. Had its cannon been
        // turned differently, the shot would differ too.
        it.fire({.seat = OWN, .angle = it.mobiles[OWN]->get_real_shoot_angle(), .force = force});
      });
    });
    stage.listen(
        phone.hud->pad().turned, [this](double by) { note([by](Match& it) { it.turn_cannon(OWN, by); }); });
    stage.listen(
        phone.hud->pad().driven, [this](int way) { note([way](Match& it) { it.drive(OWN, way); }); });
    stage.listen(phone.match.arsenal.item_used, [this](const Arsenal::UsedItem& it) {
      // Items of other seats are left out, as no touch has used them.
      if (it.seat == OWN) note([item = it.item](Match& match) { match.use_item(OWN, item); });
    });
  }
  // To be called after each touch. No signal tells of a new weapon or mobile.
  void note_changes() {
    // A swap is noted before a weapon, so that the repetition chooses the weapon with the right
    // mobile in place.
    if (std::exchange(_mobile, mobile()) != mobile()) note([](Match& it) { it.swap_tag(OWN); });
    if (std::exchange(_weapon, weapon()) != weapon())
      note([now = _weapon](Match& it) { it.choose_weapon(OWN, now); });
  }
  // The other match must stand where the phone's stood when the noting began. A command noted
  // after three steps has tick 3 and is given before the fourth step. Those noted after the last
  // step are left out, as no step would follow to show their effect.
  void repeat_on(Match& other) const {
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
  // Ticks only grow, so _all is in order, and repeat_on() can go through it once.
  void note(std::function<void(Match&)> command) { _all.push_back({_tick, std::move(command)}); }
  WeaponType weapon() const { return _phone.aim().weapon(); }
  MobileId mobile() const { return _phone.match.mobiles[OWN]->mobile(); }

  BattlePhone& _phone;
  int _tick = 0;
  WeaponType _weapon;
  MobileId _mobile;
  std::vector<Noted> _all;
};

TEST(RandomFingers, play_a_match_that_their_commands_alone_repeat) {
  // Without shuffling the seed is 0, and each run makes the same touches.
  const int seed = testing::UnitTest::GetInstance()->random_seed();
  SCOPED_TRACE(seed);
  BattlePhone phone;
  Commands commands(phone);
  Stage& stage = phone.stage;
  const Match& match = phone.match;
  Random random(uint64_t(seed) + 4);

  // Both are negative, so they can't be mistaken for a finger in is_down.
  enum { NOBODY = -2, SPACE = -1 };  // or a finger's number
  int last_pressed = NOBODY, charger = NOBODY, shots = 0;
  std::map<int, bool> is_down;
  stage.listen(phone.hud->fire().began, [&] { charger = last_pressed; });
  stage.listen(match.flow.shot_fired, [&](const Volley& shot) {
    if (shot.shooter != OWN) return;
    ++shots;
    EXPECT_NE(charger, NOBODY);
    // A shot is fired by letting go, so whoever began the charge must be up by now.
    EXPECT_FALSE(is_down[charger]) << "only who began the charge lets it go";
  });
  size_t items = 0;
  const auto left = [&] {
    return size_t(std::ranges::count_if(match.combatants[OWN].deck, [](auto& it) { return it.has_value(); }));
  };
  const size_t had = left();
  stage.listen(match.arsenal.item_used, [&](const Arsenal::UsedItem& it) { items += it.seat == OWN; });

  const auto press = [&](int finger) {
    const HudPlaces places = phone.places();
    // The fire key is listed twice to be touched twice as often, and the last entry is the whole
    // glass, for touches that may hit anything or nothing.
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
    // Noted before the touch, because the listeners above read it and may be called while the
    // stage still handles the press.
    last_pressed = finger, is_down[finger] = true;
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
        // For the same reason the finger counts as up before the stage hears of it.
        if (std::exchange(is_down[finger], false))
          stage.release(finger);
        else
          press(finger);
        break;
      case 2:
        if (is_down[finger])
          stage.drag({float(random.between(-300, 300)), float(random.between(-90, 90))}, finger);
        break;
      case 3:
        if (key == KEY_SPACE) last_pressed = SPACE, is_down[SPACE] = true;
        stage.press(key);
        break;
      case 4:
        if (key == KEY_SPACE) is_down[SPACE] = false;
        stage.release(key);
        // Now and then all fingers and keys are lost at once, so none may count as down any
        // longer.
        if (random.pick(200) == 0) stage.cancel_all(), is_down.clear();
        break;
    }
    // Before time goes on: the next step would take over the new weapon or mobile silently, and
    // the command would be missing. The second call finds what changed after the last step.
    commands.note_changes();
    EXPECT_EQ(left() + items, had) << "only an item that was used has gone";
    stage.advance(random.between(0, 0.05));
    commands.note_changes();
  }
  stage.cancel_all(), stage.advance(0.1);
  // The touches must be enough to finish the match; one that is cut short fails here.
  EXPECT_TRUE(match.is_over());
  // Guards against a match that others have decided alone.
  EXPECT_GT(shots, 0);

  BattlePhone other;  // nobody touches this one
  commands.repeat_on(other.match);
  // Both records are closed before their lines are compared.
  for (BattlePhone* it : {&phone, &other}) it->record->end();
  EXPECT_EQ(phone.record->line(0), other.record->line(0));
}

}  // namespace
