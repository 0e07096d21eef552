/*
 * Shows a newly bought item on a card that pops, shakes and then floats, over a darkened screen.
 * Every movement is worked out from the time since the stage was entered, so no state but that
 * moment is kept, and the card can be drawn for any given time. The item's rarity picks the
 * colours, captions and strength of the effects. The key closes the stage at any time, a press
 * elsewhere only after a short wait.
 */
#include "shop/skin_purchase_spotlight_stage.h"

#include "kit/buttons.h"
#include "kit/safe_area.h"
#include "shop/reveal_arena.h"
#include "shop/rules/rarity_spotlight.h"

namespace {

constexpr Vec CARD = {440, 590};
constexpr Seconds TOO_EARLY = 0.25;  // for a press outside the key: it may still be meant for the shop

// Stays at `from` before `begin` and at `to` after `end`, which must differ, as their distance is
// divided by. From 0.68 to 1.12 over 0.18 seconds, 0.09 seconds give 0.9.
double from_to(double from, double to, Seconds begin, Seconds end, Seconds time) {
  return mix(from, to, std::clamp((time - begin) / (end - begin), 0.0, 1.0));
}

// Each star comes in larger than it is, one after the other. Its place is kept.
double size_of_star(int number, Seconds time) {
  // Each star takes 0.2 seconds and starts 0.11 after the one before: number 0 at 0.08, number 3
  // at 0.41, to be done at 0.61.
  const double part = (time - 0.08 - 0.11 * number) / 0.2;
  if (part <= 0) return 0;
  return part < 0.6 ? from_to(2.15, 0.9, 0, 0.6, part) : from_to(0.9, 1, 0.6, 1, part);
}

// The pieces meet at 1.12 and at 1, and the sine begins at 0, so the size never jumps. Afterwards
// it swings by 0.024 around 1.
double size_of_item(Seconds time) {
  if (time < 0.18) return from_to(0.68, 1.12, 0, 0.18, time);
  if (time < 0.36) return from_to(1.12, 1, 0.18, 0.36, time);
  return 1 + 0.024 * std::sin(3.2 * (time - 0.36));
}

// Fades evenly to nothing at 0.48 seconds: a strength of 9.5 is down to 4.75 at 0.24. Without the
// lower bound of 0 it would grow again afterwards.
Vec shaken(double strength, Seconds time) {
  const double left = std::max(0.0, 1 - time / 0.48) * strength;
  return {left * std::sin(62 * time), 0.65 * left * std::cos(51 * time)};
}

}  // namespace

Part reveal_card(AvatarItemId item, const Picture& icon, Seconds time, Reaction<> close) {
  constexpr double ITEM = 168, ARENA = 314;
  const RaritySpotlight& spotlight = spotlight_of(item->rarity);
  const bool is_legendary = item->rarity == Rarity::LEGENDARY;
  // The item rests 15.7 units above the middle of the arena, and bobs 5.5 up and down from there.
  const Place floats = {
      .at = {0, -0.05 * ARENA + 5.5 * std::sin(3.4 * time)},
      .least = ITEM,
      .across = CENTRE,
      .down = CENTRE,
      .scale = size_of_item(time),
      .shader = is_legendary ? "legendary_sheen" : nullptr};
  return part(
      Box{.fill = {spotlight.body.mixed(spotlight.light, 0.12), spotlight.body},
          .corners = 18,
          .border = 4,
          .border_colour = spotlight.light,
          .shadow = {.colour = {spotlight.light, 0.5}, .blur = 22}},
      {.at = shaken(spotlight.shake, time),
       .least = CARD,
       .across = CENTRE,
       .down = CENTRE,
       .lay = COLUMN,
       .gap = 7,
       .inside = {22, 16, 22, 14}},
      part(
          {.least = {0, 26}, .lay = ROW, .gap = 3, .pack = CENTRE},
          each(
              1 + int(item->rarity),
              [&](int number) {
                // There is one star more than the rarity's value, so the lowest tier shows one and
                // the fourth shows four.
                return part(
                    Icon{Icon::STAR, spotlight.light}, {.least = 26, .scale = size_of_star(number, time)});
              })),
      caption(spotlight.header, 18, spotlight.light.mixed(WHITE, 0.3)),
      part(RevealArena{item->rarity, time}, {.least = {396, 0}, .share = 1}, part(icon, floats)),
      part(
          Box{.fill = spotlight.body.mixed(spotlight.light, 0.2),
              .corners = 10,
              .border = 2,
              .border_colour = spotlight.light},
          {.least = {296, 34}, .across = CENTRE, .inside = {18, 0, 18, 0}},
          caption(spotlight.banner, 16, spotlight.light.mixed(WHITE, 0.5))),
      part(Shrinking{caption(item->name, 23), 15}, {.least = {0, 28}}),
      part(
          {.across = CENTRE},
          back_button({Icon::CHECK, "EQUIPADO! CONTINUAR"}, close, is_legendary ? GOLD : GREEN)),
      caption("Toque em qualquer lugar para continuar", 13, 0x94a3b8));
}

SkinPurchaseSpotlightStage::SkinPurchaseSpotlightStage(const Services& services, AvatarItemId item)
    : _services(services), _item(item) {}

// The clock starts here and not in the constructor, so time spent before the stage is entered
// doesn't shorten the movements.
void SkinPurchaseSpotlightStage::entered() {
  Modal::entered();
  _began = now();
  _services.sound.play_sfx("powerup");
  _services.sound.trigger_haptic(35);
}

Part SkinPurchaseSpotlightStage::picture() {
  const Seconds time = now() - _began;
  const Rect free = SafeAreaHelper::get_safe_content_rect(size(), safe());
  // The card is only ever made smaller: a free area of 400 by 590 gives 400 / 440, about 0.91, and
  // a larger one gives 1.
  const double fits = std::min({1.0, free.w / CARD.x * 1.0, free.h / CARD.y * 1.0});
  return part(
      Box{.fill = {Colour(0x03050f), spotlight_of(_item->rarity).darkness}},
      {.solid = true},
      on_press([this](Hold) {
        // Reads the clock anew, since the press comes later than the picture, whose `time` is old
        // by then.
        if (now() - _began >= TOO_EARLY) closed();
      }),
      part(
          exactly(free),
          part(
              {.scale = fits},
              reveal_card(_item, {.image = _services.avatars.get_item_icon_texture(_item)}, time, [this] {
                closed();
              }))));
}
