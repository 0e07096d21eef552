#include "gallery.h"
#include "kit/buttons.h"

namespace {

Part backdrop(auto&&... content) {
  return part(
      Box{.fill = {0x0f5ac8, 0xa8e6ff}},
      {.lay = COLUMN, .gap = 22, .inside = 40, .pack = CENTRE},
      std::forward<decltype(content)>(content)...);
}

const Sample SURFACES("surfaces", [](App) {
  return [] {
    const auto slab = [](Surface surface, const char* name) {
      return part(
          Slab{surface}, {.least = {150, 56}, .inside = {0, 0, 0, 5}}, caption(name, 18, WHITE, surface.ink));
    };
    return backdrop(
        part(
            {.lay = ROW, .gap = 14, .pack = CENTRE},
            slab(GOLD, "dourado"),
            slab(GREEN, "verde"),
            slab(BLUE, "azul"),
            slab(FIRE, "fogo"),
            slab(RED, "vermelho"),
            slab(NAVY, "marinho"),
            slab(GREY, "cinza")),
        part(
            {.lay = ROW, .gap = 14, .pack = CENTRE},
            part(Plate{}, {.least = {190, 48}}, caption(with_dots(65'430), 22, 0xffdb47)),
            part(
                Plate{.rim = 0xffc94a, .body = 0x1c2c6c, .border = 0x4a78d8, .radius = 24},
                {.least = {260, 52}},
                caption("Nv. 17/24 • Insígnia de Rubi", 17, 0xfda4af)),
            part(Plate{.rim = 0xfff3a0, .glow = 0xffe45a}, {.least = 84}, caption("DUAL", 14)),
            part(Slot{}, {.least = {200, 42}}, caption("Titã Solar Carmesim", 16)),
            part(
                Slab{.surface = FIRE, .radius = 20, .lip = 7, .precious = true},
                {.least = {146, 100}, .inside = {0, 0, 0, 8}},
                caption("DISPARAR", 23, WHITE, FIRE.ink))),
        part(
            {.lay = ROW, .gap = 18, .pack = CENTRE},
            part(
                Panel{},
                {.least = {620, 300}, .inside = {7, 7, 7, 7}},
                part(caption("RANKING GLOBAL", 23), {.least = {0, 44}, .down = BEGIN})),
            part(Card{}, {.least = {228, 300}}, caption("Baú Real de Ouro", 20)),
            part(
                Card{0xfacc15, 0x6e4910, 0x261704, 0xfacc15},
                {.least = {228, 300}},
                caption("Cofre Imperial", 20))));
  };
});

const Sample BUTTONS("buttons", [](App) {
  const auto chosen = std::make_shared<int>(0);
  return [chosen] {
    return backdrop(
        part(
            {.lay = ROW, .gap = 14, .pack = CENTRE},
            button(GREEN, "COMPRAR", [] {}),
            button(BLUE, "SALAS ONLINE", [] {}),
            button(RED, "VOLTAR AO MENU", [] {}),
            part({.enabled = false}, button(GREY, "BLOQUEADO", [] {}))),
        part(
            {.lay = ROW, .gap = 10, .pack = CENTRE},
            each(
                4,
                [chosen](int i) {
                  constexpr const char* NAMES[] = {"TODOS", "GOLD", "GEMAS", "ADQUIRIDOS"};
                  return choice(GOLD, NAMES[i], *chosen == i, [chosen, i] { *chosen = i; });
                })),
        part(
            {.lay = ROW, .gap = 14, .pack = CENTRE},
            action(GOLD, {"src/assets/ui/menu_korva/icon_cta_swords.png"}, "JOGAR", [] {}),
            action(BLUE, {"src/assets/ui/menu_korva/icon_cta_globe.png"}, "SALAS ONLINE", [] {})));
  };
});

}  // namespace
