#include "avatar/pilot_avatar_composer.h"
#include "battle/effects/kill_banner.h"
#include "battle/hud/fire_control.h"
#include "catalogue/cosmetics.h"
#include "examples/item_grid.h"
#include "examples/tutorial_spotlight.h"
#include "gallery.h"
#include "vehicles/combat_text.h"
#include "vehicles/overhead_display.h"

namespace {

constexpr Fill SKY = {0x0f5ac8, 0xa8e6ff};

template <class Shown, class... Values>
std::shared_ptr<Own<Shown>> made(Values&&... values) {
  return std::make_shared<Own<Shown>>(std::forward<Values>(values)...);
}

// Hits and kills are told.
const Sample BATTLE(
    "battle_signs",
    [](App) {
      struct Battle : Widget {
        Own<KillBanners> banners;
        Own<CombatText> texts;
        Own<OverheadDisplay> overhead{[] {
          return MobileStatus{
              .name = "Capivara",
              .delay = 620,
              .health = 730,
              .most_health = 1080,
              .shield = 120,
              .most_shield = 300,
              .team = 0x38bdf8,
              .has_turn = true};
        }};

        void entered() override {
          for (const double damage : {184, 92})
            texts->add_hit(Seat{1}, {860, 330}, {.health_lost = damage, .shown = damage}, true);
          texts->tell("BACKSHOT!", {640, 300}, 0xfde047, 22);
          banners->tell({.killer = "Capivara", .victim = "Zé da Lua"}, size().x / 2);
          overhead->say("Bom tiro! 😎");
        }
        Part picture() override {
          return part(
              Box{.fill = SKY},
              {},
              part(
                  {.at = {420, 400}, .lay = POINT},
                  part(
                      {.lay = POINT, .order = 10},
                      part(
                          Picture{"src/assets/vehicles/default_composed/toy_soldier.png"},
                          exactly({-75, -104, 150, 111}))),
                  overhead),
              texts,
              banners);
        }
      };
      const auto battle = made<Battle>();
      return [battle] { return part({}, *battle); };
    },
    0.5);

struct Closet : Wardrobe {
  std::vector<Item> slots[4];
  std::vector<std::string> owned;
  AvatarLoadout worn_now;

  explicit Closet(PilotAvatarComposer& avatars) {
    for (const AvatarItemId it : AvatarItemId::all()) {
      const bool gems = it->currency() == Currency::GEMS;
      slots[int(it->slot)].push_back(
          {it->id,
           it->name,
           Worn(it->slot),
           gems ? 0 : it->price,
           gems ? it->price : 0,
           int(it->rarity) + 1,
           {.image = avatars.get_item_icon_texture(it)}});
    }
  }
  const std::vector<Item>& items(Worn slot) const override { return slots[int(slot)]; }
  bool owns(const Item& item) const override {
    return (!item.gold && !item.gems) || std::ranges::find(owned, item.id) != owned.end();
  }
  const Item& worn(Worn slot) const override {
    return *std::ranges::find(slots[int(slot)], worn_now.items()[size_t(slot)]->id, &Item::id);
  }
  Bonuses bonuses() const {
    const LoadoutStats it = Cosmetics::calculate_loadout_stats(worn_now);
    return {
        {it.attack_pct, it.defense_pct, it.delay_bonus, it.hp_bonus, it.dig_pct, it.popularity_pct},
        {int(it.attack_bar()),
         int(it.defense_bar()),
         int(it.delay_bar()),
         int(it.hp_bar()),
         int(it.dig_bar()),
         int(it.popularity_bar())}};
  }
  Bonuses of_worn() const override { return bonuses(); }
  Bonuses of_tried_on() const override { return bonuses(); }
  int gold() const override { return 20'000; }
  int gems() const override { return 500; }
  void load_preset(int) override {}
  void save_preset(int) override {}
};

const Sample SHOP("shop_items", [](App app) {
  struct Shop : Widget {
    PilotAvatarComposer avatars;
    Closet closet{avatars};
    Own<ItemGrid> grid{closet};
    explicit Shop(const Files& resources) : avatars(resources) {
      listen(grid->bought, [this](const Item& item) { closet.owned.push_back(item.id); });
      listen(
          grid->equipped, [this](const Item& item) { closet.worn_now.wear(*AvatarItemId::named(item.id)); });
    }
    Part picture() override { return part(Box{.fill = {0x173366, 0x071229}}, {}, grid); }
  };
  const auto shop = made<Shop>(app.resources);
  return [shop] { return part({}, *shop); };
});

const Sample TUTORIAL("tutorial_spotlight", [](App app) {
  struct Screen : Widget {
    Own<FireControl> fire;
    Own<TutorialSpotlight> light{[this] { return places(); }, [] { return Lesson{.step = 3}; }};
    explicit Screen(const Schedule& schedule) : fire(schedule, [] { return true; }) {}
    HudPlaces places() const { return hud_places(size(), safe(), 2); }
    Part picture() override {
      return part(Box{.fill = SKY}, {}, fire->key(at(places().fire)), fire->ruler(at(places().ruler)), light);
    }
  };
  const auto screen = made<Screen>(app.stage);
  return [screen] { return part({}, *screen); };
});

}  // namespace
