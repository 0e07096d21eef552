/*
 * Shows a mobile on a rehearsed stage, lets things happen to it and looks at what is drawn. The
 * first test reads the flash shader's values off the chassis piece; the second compares rendered
 * pixels with those of a calm twin 600 to the right. The fixture first has to load the pilot's
 * avatar, which needs ticks of the rehearsal, before the look can be made.
 */
#include "vehicles/mobile_look.h"

#include <gtest/gtest.h>

#include "engine/rehearsal.h"
#include "engine/tree/show.h"

namespace {

struct MobileLookTest : testing::Test {
  Rehearsal rehearsal;
  const App app = rehearsal.app();
  PilotAvatarComposer avatars{app.resources};
  VehicleBase mobile{{.mobile = "light_dancer"}};
  Maybe<MobileLook> look;

  MobileLookTest() {
    bool is_ready = false;
    avatars.prepare({{mobile.mobile(), {}, PilotAvatarComposer::BATTLE}}).start([&](bool) {
      is_ready = true;
    });
    while (!is_ready) rehearsal.play(TICK);
    // Gives perform_tag_swap() a second mobile to bring in.
    mobile.set_tag_partner(TagPartner{"toy_engineer"});
    look.make(mobile, AvatarLoadout(), avatars, app.random);
    app.stage.shows([this] { return part({.lay = POINT}, look); });
    rehearsal.play(0.1);
  }
  inside::Piece chassis() {  // the only thing that flashes, without a barrel that turns
    for (const inside::Piece& it : inside::show_now(app.stage).pieces)
      if (it.shader && std::string_view(it.shader) == "hit_flash") return it;
    ADD_FAILURE() << "no mobile is seen";
    return {};
  }
};

}  // namespace

TEST_F(MobileLookTest, shines_for_a_moment_in_the_colour_of_what_has_happened) {
  const struct {
    const char* what;
    std::function<void()> happens;
    Colour colour;
    // Counted from the tick after the event; by then the light must be out, as the cases share one
    // mobile.
    Seconds lasts;
  } CASES[] = {
      {"the shield is hit", [this] { mobile.take_damage(10); }, 0x33f2ff, 1},
      {"an item is armed", [this] { mobile.trigger_item_fire_state(); }, 0x40f2ff, 0.6},
      {"the second mobile comes in", [this] { mobile.perform_tag_swap(); }, 0x38bdf8, 0.3},
      {"a shock", [this] { mobile.trigger_electric_shock(0.5); }, 0x4debff, 0.5}};
  for (const auto& [what, happens, colour, lasts] : CASES) {
    SCOPED_TRACE(what);
    happens();
    rehearsal.play(TICK);
    // values[0] is the strength of the light, the next three are its colour.
    const auto lit = chassis().values;
    EXPECT_GT(lit[0], 0.4);
    EXPECT_GT(chassis().tint.g, 0.8) << "a colour over it would darken the light";
    EXPECT_EQ((std::array{lit[1], lit[2], lit[3]}), (std::array{colour.r, colour.g, colour.b}));
    rehearsal.play(lasts);
    EXPECT_EQ(chassis().values[0], 0);
    EXPECT_EQ(chassis().tint, WHITE);
  }
}

// Compared with the same mobile beside it, to which nothing happens.
TEST_F(MobileLookTest, has_a_pilot_whose_face_shows_what_happens) {
  VehicleBase calm{{.mobile = mobile.mobile()}};
  const Own<MobileLook> other(calm, AvatarLoadout(), avatars, app.random);
  app.stage.shows([&] {
    return part(
        {},
        part({.at = {300, 400}, .lay = POINT, .scale = 2}, look),
        part({.at = {900, 400}, .lay = POINT, .scale = 2}, other));
  });
  const auto differs = [&] {
    const Image seen = rehearsal.picture();
    int count = 0;
    for (int y = 0; y < seen.height(); ++y)
      for (int x = 0; x < 600; ++x) {
        // x + 600 is the same spot on the twin, since both stand at y 400 and 600 apart. Blue is
        // not compared.
        const Colour one = seen.pixel(x, y), another = seen.pixel(x + 600, y);
        count += std::abs(one.r - another.r) + std::abs(one.g - another.g) > 1;
      }
    return count > 200;  // pilots who only lean differently change fewer
  };
  rehearsal.play(0.5);
  EXPECT_FALSE(differs());
  mobile.take_damage(10);
  rehearsal.play(1.2);
  EXPECT_TRUE(differs()) << "hurt";
  rehearsal.play(0.3);
  EXPECT_FALSE(differs());
  // Both pass through the special shot and the twin goes back, so just `mobile` has it chosen.
  for (VehicleBase* it : {&mobile, &calm}) it->choose_weapon(WeaponType::SS);
  calm.choose_weapon(WeaponType::SHOT1);
  rehearsal.play(1);
  EXPECT_TRUE(differs()) << "grim, as long as the special shot is chosen";
  mobile.trigger_energy_out_launch(-45, 0.2);
  mobile.choose_weapon(WeaponType::SHOT1);  // it's used up
  // The grim face outlasts the change of weapon: still there after 1 s, gone after 1.5 s.
  rehearsal.play(1);
  EXPECT_TRUE(differs()) << "and while it flies";
  rehearsal.play(0.5);
  EXPECT_FALSE(differs());
}
