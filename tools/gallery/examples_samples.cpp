/*
 * Puts the signs of a battle on a plain sky without running a match: damage numbers, a shout, a
 * kill banner, and a mobile with its overhead display. The signs are told once, on entering, and
 * the picture then only places the widgets that hold them.
 */
#include "battle/effects/kill_banner.h"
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
        // The place is a function of the current size, so the banner stays in the middle when the
        // widget's width changes.
        Own<KillBanners> banners{[this] { return Vec(size().x / 2, 104); }};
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
          // Both hits name the same seat and point, so their numbers have to share one place.
          for (const double damage : {184, 92})
            texts->add_hit(Seat{1}, {860, 330}, {.health_lost = damage, .shown = damage}, true);
          texts->tell("BACKSHOT!", {640, 300}, 0xfde047, 22);
          banners->tell({.killer = "Capivara", .victim = "Zé da Lua"});
          overhead->say("Bom tiro! 😎");
        }
        // Picture and overhead display share the origin (420, 400). The picture reaches from -75
        // to 75 across and from -104 to 7 down, so it stands centred on that point, with its
        // lowest 7 units below it.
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

}  // namespace
