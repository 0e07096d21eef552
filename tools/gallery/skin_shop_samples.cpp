/*
 * Registers gallery samples of the shop, the purchase dialog, the reveal of a bought item, the
 * garage and the shot cards. Samples that need a game build their own Orvalis, some of them after
 * a set-up function has changed its coins, gems and items. The result of a sample is a closure
 * that builds the picture and shares ownership of what it draws, so game and window live as long
 * as the closure does. Windows that need taps are first put on the stage and run for some frames.
 */
#include "app/orvalis.h"
#include "engine/core/runtime.h"
#include "gallery.h"
#include "shop/avatar_shop_modal.h"
#include "shop/garage_modal.h"

namespace {

using SetUp = void (*)(GlobalGame&);

// A window of the shop, after some taps.
template <class Window>
Sample::Opened shown(App app, SetUp set_up, std::initializer_list<const char*> taps, auto... more) {
  // The set-up runs before the window is constructed, so the window starts from the prepared game.
  // Any further arguments go to the window's constructor after the services.
  const auto game = std::make_shared<Own<Orvalis>>(app);
  set_up((*game)->services().game);
  const auto window = std::make_shared<Own<Window>>((*game)->services(), more...);
  const auto picture = [game, window] { return Part(*window); };
  app.stage.shows(picture);
  const auto wait = [&](int frames) {
    // Waiting for the workers after each frame keeps background work from finishing at a different
    // frame on each run.
    for (int i = 0; i < frames; ++i) app.stage.advance(1 / 60.0), inside::wait_for_workers();
  };
  // Half a second at 60 frames per second passes before the first tap, and a third of a second
  // after each one, so a tap can rely on what the previous one opened. Taps find their target by
  // its visible text, so changing a label in the shop means changing it here too.
  wait(30);
  for (const char* text : taps) app.stage.press(text), app.stage.release(), wait(20);
  return picture;
}

void be_new(GlobalGame&) {}
// Coins and gems are added before the items are bought, so the purchases start with a filled
// purse.
void be_rich(GlobalGame& game) {
  game.add_coins(60'000);
  game.add_gems(2'000);
  for (const AvatarItemId item :
       {AvatarItemId("head_viking"), AvatarItemId("back_cape"), AvatarItemId("back_phoenix_fire")})
    game.buy_avatar_item(item);
}

const Sample SHOP("skin_shop", [](App app) { return shown<AvatarShopModal>(app, be_new, {}, "main_menu"); });
const Sample GAIN("skin_shop_gain", [](App app) {
  return shown<AvatarShopModal>(app, be_new, {"Coroa Imperial"}, "main_menu");
});
const Sample LOSS("skin_shop_loss", [](App app) {
  return shown<AvatarShopModal>(app, be_rich, {"COSTAS", "Sem"}, "main_menu");
});
const Sample TOO_DEAR_TOLD("skin_shop_toast", [](App app) {
  return shown<AvatarShopModal>(app, be_new, {"6.100", "CONFIRMAR COMPRA"}, "main_menu");
});
const Sample OWNED("skin_shop_owned", [](App app) {
  return shown<AvatarShopModal>(app, be_new, {"ADQUIRIDOS"}, "main_menu");
});

// Unlike shown, this neither stages the dialog nor advances time: the dialog is drawn over a
// gradient as it was constructed.
Sample::Opened asked(App app, AvatarItemId item, SetUp set_up) {
  const auto game = std::make_shared<Own<Orvalis>>(app);
  set_up((*game)->services().game);
  const auto dialog = std::make_shared<Own<PurchaseConfirmDialog>>((*game)->services(), item);
  return [game, dialog] { return part(Box{.fill = {0x0f5ac8, 0xa8e6ff}}, {}, *dialog); };
}
const Sample ASK_RARE("purchase_rare", [](App app) { return asked(app, "head_general", be_rich); });
const Sample ASK_EPIC("purchase_epic", [](App app) { return asked(app, "back_jetpack", be_rich); });
const Sample ASK_LEGENDARY("purchase_legendary", [](App app) {
  return asked(app, "back_seraph_wings", be_rich);
});
const Sample TOO_DEAR("purchase_too_dear", [](App app) { return asked(app, "back_jetpack", be_new); });

// Each tier at five moments.
const Sample REVEALS("reveals", [](App app) {
  const auto avatars = std::make_shared<PilotAvatarComposer>(app.resources);
  return [avatars, &app = app.stage] {
    // Twenty cards in five columns make four rows, so a cell is a fifth of the glass wide and a
    // quarter of it high. The glass is read on each build, so the cells follow its size.
    const Vec cell = app.glass() * Vec(0.2, 0.25);
    // Fits a 450 by 600 space into the cell: a cell of 400 by 225 gives min(0.89, 0.375) = 0.375.
    const double scale = std::min(cell.x / 450, cell.y / 600);
    return part(Box{.fill = 0x040610}, {.lay = GRID, .columns = 5}, each(20, [&](int i) {
                  constexpr AvatarItemId ITEMS[] = {
                      "head_default", "head_viking", "body_archmage_robe", "back_phoenix_fire"};
                  constexpr Seconds TIMES[] = {0.05, 0.15, 0.3, 0.6, 1.6};
                  // The row picks the item and the column the moment: i = 13 gives ITEMS[2] at
                  // TIMES[3], the robe at 0.6 seconds.
                  const AvatarItemId item = ITEMS[i / 5];
                  const Picture icon = {.image = avatars->get_item_icon_texture(item)};
                  // The 440 by 590 box is centred on the cell at full size, so its corner may lie
                  // outside: a cell of 400 by 225 puts it at (-20, -182.5). The scale then shrinks
                  // the card.
                  return part(
                      {.least = cell},
                      part(
                          {.across = BEGIN, .down = BEGIN, .lay = POINT},
                          part(
                              exactly({cell.x / 2 - 220, cell.y / 2 - 295, 440, 590}),
                              part({.scale = scale}, reveal_card(item, icon, TIMES[i % 5], [] {})))));
                }));
  };
});
// RARITY is only an index into ITEMS and must be 0 to 3. As a template argument it leaves a plain
// function of App, which a Sample can take directly.
template <int RARITY>
Sample::Opened unwrapped(App app) {
  constexpr AvatarItemId ITEMS[] = {"head_default", "head_viking", "body_archmage_robe", "back_phoenix_fire"};
  const auto game = std::make_shared<Own<Orvalis>>(app);
  const auto stage = std::make_shared<Own<SkinPurchaseSpotlightStage>>((*game)->services(), ITEMS[RARITY]);
  return [game, stage] { return part(Box{.fill = {0x0f5ac8, 0xa8e6ff}}, {}, *stage); };
}
const Sample REVEAL_EPIC("reveal_epic", unwrapped<2>);
const Sample REVEAL_LEGENDARY("reveal_legendary", unwrapped<3>);

const Sample GARAGE("garage", [](App app) { return shown<GarageModal>(app, be_new, {}); });
const Sample GARAGE_SHIELD("garage_shield", [](App app) {
  return shown<GarageModal>(app, be_new, {"Dançarina"});
});
const Sample GARAGE_BIONIC("garage_bionic", [](App app) {
  return shown<GarageModal>(app, be_rich, {"Biólogo"});
});
const Sample SHOTS("shot_cards", [](App) {
  return [] {
    const auto column = [](WeaponType weapon) {
      return part({.share = 1, .lay = COLUMN, .gap = 6}, each(MobileId::all(), [weapon](MobileId mobile) {
                    return shot_card(mobile, weapon);
                  }));
    };
    Place sheet = exactly({0, 0, 2030, 1130});
    sheet.lay = ROW, sheet.gap = 6, sheet.inside = 6;
    // The sheet is laid out at 2030 by 1130 and shrunk to about 1279 by 712.
    sheet.scale = 0.63, sheet.pivot = 0;
    return part(
        Box{.fill = 0x0f2a66},
        {.clips = true},
        part(
            {.across = BEGIN, .down = BEGIN, .lay = POINT},
            part(sheet, column(WeaponType::SHOT1), column(WeaponType::SHOT2), column(WeaponType::SS))));
  };
});

}  // namespace
