#include <gtest/gtest.h>

#include "engine/stage.h"
#include "examples/item_grid.h"
#include "examples/tutorial_spotlight.h"

struct Screens : testing::Test {
  Stage stage;
  void tap(const char* text) {
    stage.press(text);
    stage.release();
  }
};

struct Closet : Wardrobe {
  std::vector<Item> all[4] = {
      {{"cap", "Boné"}, {"crown", "Coroa", Worn::HEAD, 0, 500, 4}, {"hat", "Chapéu", Worn::HEAD, 12000}},
      {{"suit", "Uniforme", Worn::BODY}},
      {{"bare", "Nada", Worn::FACE}},
      {{"none", "Nada", Worn::BACK}}};
  std::vector<std::string> owned;
  std::string head = "cap";
  int money = 9000;
  const std::vector<Item>& items(Worn slot) const override { return all[int(slot)]; }
  bool owns(const Item& item) const override {
    return (!item.gold && !item.gems) || std::ranges::count(owned, item.id);
  }
  const Item& worn(Worn slot) const override {
    for (const Item& item : all[int(slot)])
      if (item.id == head) return item;
    return all[int(slot)][0];
  }
  Bonuses of_worn() const override { return {{0, 5, 0, 120}, {0, 40, 0, 60}}; }
  Bonuses of_tried_on() const override { return {{0, 0, 0, 120}, {0, 0, 0, 60}}; }
  int gold() const override { return money; }
  int gems() const override { return 0; }
  void load_preset(int) override { head = "hat"; }
  void save_preset(int) override {}
};

TEST_F(Screens, the_shop_follows_its_wardrobe_without_being_told) {
  Closet closet;
  Own<ItemGrid> grid(closet);
  stage.shows([&] { return part({}, grid); });
  stage.listen(grid->bought, [&](const Item& item) { closet.owned.push_back(item.id); });
  stage.listen(grid->equipped, [&](const Item& item) { closet.head = item.id; });
  EXPECT_TRUE(stage.sees("12.000"));
  EXPECT_TRUE(stage.sees("+0% (-5% ▼)"));
  EXPECT_TRUE(stage.sees("+120 (+18% ▲)"));
  EXPECT_TRUE(stage.sees("1/3"));
  tap("12.000");
  EXPECT_TRUE(stage.sees("2/3"));
  EXPECT_FALSE(stage.sees("12.000"));
  tap("EQUIPAR");
  EXPECT_EQ(closet.head, "hat");
  tap("GEMAS");
  EXPECT_TRUE(stage.sees("Coroa"));
  EXPECT_FALSE(stage.sees("Boné"));
}

TEST_F(Screens, the_spotlight_follows_controls_that_move_and_hide) {
  Spot fire;
  bool hidden = false;
  Lesson lesson = {.step = 3};
  Own<TutorialSpotlight> light([&] { return HudPlaces{.fire = fire.on_glass()}; }, [&] { return lesson; });
  stage.shows([&] {
    return part({}, hidden ? Part() : fire = part(Slab{}, {.least = 100, .across = END, .down = END}), light);
  });
  EXPECT_TRUE(stage.sees("SEGURE AQUI!"));
  EXPECT_EQ(fire.on_glass(), (Rect{1180, 620, 100, 100}));
  stage.resize({1600, 720});
  EXPECT_EQ(fire.on_glass(), (Rect{1500, 620, 100, 100}));
  hidden = true;
  EXPECT_FALSE(stage.sees("SEGURE AQUI!"));
  EXPECT_TRUE(fire.on_glass().empty());
}
