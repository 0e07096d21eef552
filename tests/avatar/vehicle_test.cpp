/*
 * Has vehicles composed from painted rectangles and compares the results: the whole picture, its
 * separate layers, and the icons of items. The requests go through a PilotAvatarComposer that
 * keeps what it has made, so tests that replace art call clear_cache() before they ask again. The
 * last tests let workers or plain threads do the composing, and there the order in which objects
 * are destroyed and threads are joined matters.
 */
#include <gtest/gtest.h>

#include <thread>

#include "avatar/pilot_avatar_composer.h"
#include "painted_art.h"

namespace {

struct VehicleTest : testing::Test {
  PaintedArt art;
  PilotAvatarComposer avatars{art};
  const MobileId mobile = "sky_diver";
  const AvatarLoadout winged = {.back = "back_cape"};

  void paint(Vec size, Rect chassis, Rect cockpit) {
    art.add("vehicles/chassis/sky_diver", chassis, RED, size);
    art.add("vehicles/chassis/sky_diver_fg", cockpit, YELLOW, size);
    art.add("avatars/items/body_default", {150, 100, 150, 300}, GREEN);
    art.add("avatars/items/back_cape", {20, 60, 400, 200}, BLUE);
  }
};

// Compares colours multiplied by their alpha, so the colour of a transparent pixel does not count.
// For example, 200 at alpha 128 and 100 at alpha 255 give 25600 and 25500, and their difference of
// 100 / 255 rounds down to 0. The alpha itself is weighted with 255, which leaves it as it is.
void expect_alike(Image a, Image b, int tolerance) {
  // Returns from this helper when the sizes differ, so the loop cannot read past the end of the
  // smaller image.
  ASSERT_EQ(Vec(a.width(), a.height()), Vec(b.width(), b.height()));
  int worst = 0;
  for (size_t i = 0; i < a.bytes().size(); i += 4)
    for (size_t part = 0; part < 4; ++part) {
      const int alpha_a = part < 3 ? a.bytes()[i + 3] : 255, alpha_b = part < 3 ? b.bytes()[i + 3] : 255;
      worst = std::max(worst, std::abs(a.bytes()[i + part] * alpha_a - b.bytes()[i + part] * alpha_b) / 255);
    }
  EXPECT_LE(worst, tolerance);
}

TEST_F(VehicleTest, layers_stacked_look_like_the_whole_picture) {
  const std::pair<Vec, int> cases[] = {
      {{460, 340}, 3}, {{600, 500}, 30}};  // edges scaled apart mix differently
  for (const auto& [size, tolerance] : cases) {
    paint(size, {60, 180, 340, 130}, {60, 220, 340, 90});
    avatars.clear_cache();
    for (const AvatarLoadout& worn : {AvatarLoadout(), winged}) {
      // A copy, since blend() draws into it and the composer's own image is shared. The layers
      // must go on in this order, the pilot with the cockpit last.
      Image menu = *avatars.get_normalized_vehicle_chassis_ui_texture(mobile, worn);
      const SharedImage back = avatars.get_normalized_vehicle_back_ui_texture(mobile, worn);
      EXPECT_EQ(back != nullptr, worn == winged);
      if (back) menu.blend(*back, 0, 0);
      menu.blend(*avatars.get_normalized_vehicle_pilot_fg_ui_texture(mobile, worn), 0, 0);
      expect_alike(menu, *avatars.get_composed_vehicle_texture(mobile, worn), tolerance);
    }
  }
}

TEST_F(VehicleTest, the_cockpit_hides_the_pilots_lower_half) {
  paint({460, 340}, {60, 180, 340, 130}, {60, 220, 340, 90});
  const SharedImage whole = avatars.get_composed_vehicle_texture(mobile, winged);
  EXPECT_EQ(whole->pixel(200, 130), GREEN);
  EXPECT_EQ(whole->pixel(200, 230), YELLOW);
  EXPECT_EQ(whole->pixel(100, 80), BLUE);
  EXPECT_EQ(whole->pixel(100, 200), RED);
}

TEST_F(VehicleTest, a_chassis_of_another_size_is_brought_into_the_frame) {
  art.add("vehicles/chassis/sky_diver", {100, 200, 600, 400}, RED, {920, 680});
  const SharedImage whole = avatars.get_composed_vehicle_texture(mobile, {});
  EXPECT_EQ(Vec(whole->width(), whole->height()), Vec(460, 340));
  // The chassis is scaled by 0.6, from 600 by 400 to 360 by 240. It is centred, as 50 + 360 / 2 =
  // 230 is half of the frame's 460, and its lower edge comes to 74 + 240 = 314.
  EXPECT_TRUE(whole->visible() == Rect(50, 74, 360, 240));

  art.add("vehicles/chassis/sky_diver", {0, 0, 9, 9}, RED, {920, 680});
  avatars.clear_cache();
  EXPECT_EQ(avatars.get_composed_vehicle_texture(mobile, {})->width(), 920);  // too little is seen of it
}

TEST_F(VehicleTest, falls_back_to_what_art_there_is) {
  EXPECT_FALSE(avatars.get_composed_vehicle_texture(mobile, winged));
  EXPECT_FALSE(avatars.get_normalized_vehicle_pilot_fg_ui_texture(mobile, winged));
  EXPECT_FALSE(avatars.get_pilot_mounted_back_layer_texture(mobile, winged));
  // The pilot and the cockpit layer still come as pictures, if empty ones, while the requests
  // above that lack their art give null. Callers have to expect both.
  EXPECT_EQ(avatars.get_pilot_mounted_layer_texture(mobile, winged)->width(), 460);
  EXPECT_TRUE(avatars.get_cockpit_foreground_layer_texture(mobile)->visible().empty());
  art.add("vehicles/sky_diver", {0, 0, 9, 9}, RED, 50);
  avatars.clear_cache();
  for (const SharedImage& old :
       {avatars.get_composed_vehicle_texture(mobile, winged),
        avatars.get_normalized_vehicle_chassis_ui_texture(mobile, winged),
        avatars.get_articulable_chassis_canvas_texture(mobile)})
    EXPECT_EQ(old->width(), 50);
}

TEST_F(VehicleTest, only_the_soldiers_barrel_turns) {
  art.add("vehicles/chassis/toy_soldier", {0, 0, 9, 9}, RED, {460, 340});
  EXPECT_FALSE(avatars.get_articulable_barrel_spec("toy_soldier"));
  EXPECT_EQ(avatars.get_articulable_chassis_canvas_texture("toy_soldier")->pixel(0, 0), RED);
  // With separate pictures for hull and barrel the articulable canvas changes to the hull, while
  // the chassis-only canvas goes on showing the undivided picture.
  art.add("vehicles/chassis/toy_soldier_chassis", {0, 0, 9, 9}, BLUE, {460, 340});
  art.add("vehicles/chassis/toy_soldier_barrel", {0, 0, 9, 9}, BLUE, 88);
  avatars.clear_cache();
  EXPECT_TRUE(avatars.get_articulable_barrel_spec("toy_soldier"));
  EXPECT_FALSE(avatars.get_articulable_barrel_spec("sky_diver"));
  EXPECT_EQ(avatars.get_articulable_chassis_canvas_texture("toy_soldier")->pixel(0, 0), BLUE);
  EXPECT_EQ(avatars.get_chassis_only_canvas_texture("toy_soldier")->pixel(0, 0), RED);
}

TEST_F(VehicleTest, icons_show_the_item_in_the_middle_of_a_square) {
  art.add("avatars/items/face_optrix", {30, 40, 100, 50}, RED);
  art.add("avatars/items/face_eyepatch", {30, 40, 4, 4}, RED);
  art.add("avatars/icons_hd/face_none", {0, 0, 64, 64}, RED, 64);
  const SharedImage icon = avatars.get_item_icon_texture("face_optrix");
  // The square is the item's width of 100 plus 12 on either side, and its height of 50 leaves 37
  // above and below. Scaled by 256 / 124, the item starts near (25, 76), so (30, 82) is inside it
  // while (30, 70) and (18, 82) are not.
  EXPECT_EQ(icon->width(), 256);  // 124 pixels of the item, which begins at (12, 37)
  EXPECT_EQ(icon->pixel(30, 82), RED);
  EXPECT_LT(icon->pixel(30, 70).a + icon->pixel(18, 82).a, 0.1);
  EXPECT_EQ(avatars.get_item_icon_texture("face_eyepatch")->width(), 440);  // a speck
  EXPECT_EQ(avatars.get_item_icon_texture("face_none")->width(), 256);
  EXPECT_FALSE(avatars.get_item_icon_texture("back_none"));
  EXPECT_TRUE(avatars.has_item_icons());
  EXPECT_FALSE(avatars.has_composed_pilots());
}

struct Lobby : Living {
  Lobby(Schedule& schedule, PilotAvatarComposer& avatars) : Living(schedule), avatars(avatars) {}
  PilotAvatarComposer& avatars;
  bool ready = false;
  // The seats are taken by value, so they live in the coroutine's frame while it waits for the
  // workers. The last step, an empty list, must come to an end as well.
  Task open(std::vector<PilotAvatarComposer::Seat> seats) {
    co_await avatars.prepare(seats);
    co_await avatars.prepare_icons({"back_cape"});
    co_await avatars.prepare({});
    ready = true;
  }
};

TEST_F(VehicleTest, workers_prepare_what_screens_then_show) {
  paint({460, 340}, {60, 180, 340, 130}, {60, 220, 340, 90});
  using enum PilotAvatarComposer::Use;
  Schedule schedule;
  Own<Lobby> lobby(schedule, avatars);
  lobby->open(
      {{mobile, winged, BATTLE}, {mobile, winged, MENU}, {mobile, {}, MENU}, {mobile, winged, SHOP_STAGE}});
  while (!lobby->ready) schedule.advance(1 / 60.0);

  // The cache is left alone here, so whatever is still found was made by the workers. That
  // includes the VICTORY expression, which no seat asked for by name.
  art.files.clear();  // so nothing could be composed any more
  EXPECT_TRUE(avatars.get_composed_vehicle_texture(mobile, {}));
  EXPECT_TRUE(avatars.get_normalized_vehicle_chassis_ui_texture(mobile, winged));
  EXPECT_EQ(
      avatars.get_pilot_mounted_fg_layer_texture(mobile, winged, PilotExpressionState::VICTORY)
          ->pixel(200, 130),
      GREEN);
  EXPECT_EQ(avatars.get_item_icon_texture("back_cape")->width(), 256);
  EXPECT_TRUE(avatars.has_composed_pilots());
}

TEST_F(VehicleTest, eight_threads_compose_the_same_as_one) {
  paint({460, 340}, {60, 180, 340, 130}, {60, 220, 340, 90});
  Image alone = *avatars.get_composed_vehicle_texture(mobile, winged);
  avatars.clear_cache();
  std::array<SharedImage, 8> got;
  std::vector<std::thread> threads;
  // Each thread writes to its own element of the array, so no lock is needed, and the results are
  // read after the joins.
  for (SharedImage& image : got)
    threads.emplace_back([&] { image = avatars.get_composed_vehicle_texture(mobile, winged); });
  for (std::thread& it : threads) it.join();
  for (const SharedImage& image : got) EXPECT_TRUE(std::ranges::equal(Image(*image).bytes(), alone.bytes()));
}

TEST_F(VehicleTest, may_end_while_workers_are_busy) {
  paint({460, 340}, {60, 180, 340, 130}, {60, 220, 340, 90});
  Schedule schedule;
  // Destruction runs backwards: the lobby goes first, with its coroutine still waiting, then the
  // composer with work left to do. Nothing is asserted, as the test is about ending without a
  // crash or a hang.
  const auto brief = std::make_unique<PilotAvatarComposer>(art);
  Own<Lobby> lobby(schedule, *brief);
  lobby->open(std::vector<PilotAvatarComposer::Seat>(20, {mobile, winged, PilotAvatarComposer::BATTLE}));
}

}  // namespace
