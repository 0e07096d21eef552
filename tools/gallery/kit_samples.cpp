/*
 * Shows the building blocks of the interface side by side in their variants and states. Most of it
 * is plain layout, rebuilt for each frame. Where something must last between frames, such as a
 * switch, a toast or composed avatars, a local widget holds it behind a shared pointer. The sample
 * of buttons also presses some of its own keys through the stage while it is being opened, so that
 * the held state is in the picture.
 */
#include "gallery.h"
#include "kit/backdrops.h"
#include "kit/notices.h"
#include "kit/pills.h"
#include "kit/pilots.h"

namespace {

// Takes any number of parts and passes them on as they came, so temporaries are moved and not
// copied.
Part backdrop(auto&&... content) {
  return part(
      Box{.fill = {0x0f5ac8, 0xa8e6ff}},
      {.lay = COLUMN, .gap = 22, .inside = 40, .pack = CENTRE},
      std::forward<decltype(content)>(content)...);
}

Part row(auto&&... content) {
  return part({.lay = ROW, .gap = 14, .pack = CENTRE}, std::forward<decltype(content)>(content)...);
}

struct Named {
  const char* name;
  Surface surface;
};
// Written out by hand: a new surface appears in the sample only once it has a line here. The 14
// entries fill two rows of the seven columns below.
constexpr Named SURFACES[] = {
    {"GOLD", GOLD},
    {"SILVER", SILVER},
    {"BRONZE", BRONZE},
    {"GREEN", GREEN},
    {"DONE", DONE},
    {"BLUE", BLUE},
    {"NAVY", NAVY},
    {"GREY", GREY},
    {"RED", RED},
    {"RUBY", RUBY},
    {"FIRE", FIRE},
    {"MAGENTA", MAGENTA},
    {"PURPLE", PURPLE},
    {"BROWN", BROWN}};

const Sample ALL_SURFACES("surfaces", [](App) {
  return [] {
    // The inset of 5 at the bottom lifts the caption off the middle, towards the slab's upper
    // face. The caption also takes the surface's own ink, so each pair of colours is seen
    // together.
    const auto slab = [](const Named& it) {
      return part(
          Slab{it.surface},
          {.least = {150, 50}, .inside = {0, 0, 0, 5}},
          caption(it.name, 18, WHITE, it.surface.ink));
    };
    // The title is a part of its own, 44 high and set at the beginning, so it stays at the top of
    // a panel that is 230 high.
    const auto panel = [](const char* title, Surface surface) {
      return part(
          Panel{.surface = surface},
          {.least = {280, 230}, .inside = 7},
          part(caption(title, 23, WHITE, surface.ink), {.least = {0, 44}, .down = BEGIN}));
    };
    // Below the grid, the rows vary one thing at a time: a rim, a glow, a larger radius and lip,
    // or other colours for a card.
    return backdrop(
        part({.lay = GRID, .columns = 7, .gap = 14}, each(SURFACES, slab)),
        row(part(Plate{}, {.least = {190, 48}}, caption(with_dots(65'430), 22, 0xffdb47)),
            part(Plate{.rim = 0xfff3a0, .glow = 0xffe45a}, {.least = 84}, caption("DUAL", 14)),
            part(Slot{}, {.least = {200, 42}}, caption("Titã Solar Carmesim", 16)),
            part(Slab{.surface = BLUE, .glow = 0xffe45a}, {.least = {200, 62}}, caption("ESCOLHIDO", 18)),
            part(
                Slab{.surface = FIRE, .radius = 20, .lip = 7, .precious = true},
                {.least = {146, 100}, .inside = {0, 0, 0, 8}},
                caption("DISPARAR", 23, WHITE, FIRE.ink))),
        row(panel("EQUIPE AZUL", BLUE),
            panel("EQUIPE VERMELHA", RED),
            part(Card{}, {.least = {190, 230}}, banner(MAGENTA, "NOVO"), caption("Baú Real", 20)),
            part(
                Card{0xfacc15, 0x6e4910, 0x261704, 0xfacc15},
                {.least = {190, 230}},
                banner(RED, "MAIS POPULAR"),
                caption("Cofre Imperial", 20))));
  };
});

// One row a control: at rest, pointed at, held, chosen, off.
const Sample KEYS("buttons", [](App app) {
  struct Keys : Widget {
    // Each of these is shown twice, as a choice and as a check box further down. Both change the
    // same variable, so switching one switches the other. One starts on and one off, so both
    // states are visible at once.
    bool sound = true, music = false;
    Part picture() override {
      // Does nothing, but makes a key live: it can be pointed at and pressed.
      const auto nothing = [] {};
      // The same action under a condition that is false, which shows the key as off.
      const auto off = when(false, nothing);
      const auto line = [](auto&&... keys) {
        return part({.lay = ROW, .gap = 18, .pack = CENTRE}, std::forward<decltype(keys)>(keys)...);
      };
      // The labels of the keys to be held are looked up by text below, so a change to one of them
      // has to be made in both places.
      return backdrop(
          line(
              action(GOLD, {SWORDS, "JOGAR"}, nothing),
              action(BLUE, {GLOBE, "SALAS", "12 abertas"}, nothing),
              action(GOLD, {SWORDS, "AFUNDA"}, nothing),
              action(GOLD, {SWORDS, "JOGAR"}, off)),
          line(
              button(GREEN, "COMPRAR", nothing),
              button(GREEN, {Icon::CHECK, "CONFIRMAR"}, nothing),
              button(GREEN, {COIN, "1.200"}, nothing),
              button(GREEN, {Icon::CHECK, "SEGURADO"}, nothing),
              button(GREEN, "⏳ CONFIRMANDO…", off),
              back_button("VOLTAR", nothing),
              back_button({Icon::CROSS}, nothing)),
          line(
              choice(GOLD, {TROPHY, "RANKING"}, true, nothing),
              choice(GOLD, {Icon::SEAL, "PUNIÇÕES"}, false, nothing),
              choice(GOLD, {"CABEÇA", "5/30"}, true, nothing),
              choice(GOLD, {"TRAJES", "2/30"}, false, nothing),
              choice(GREEN, "SOM", sound, [this] { sound = !sound; }),
              choice(GREEN, "MÚSICA", music, [this] { music = !music; }),
              choice(GOLD, "BLOQUEADA", false, off)),
          line(
              icon_button(BLUE, TROPHY, nothing, "RANKING"),
              icon_button(BLUE, Icon::GEAR, nothing, "OPÇÕES"),
              icon_button(BLUE, Icon::GEAR, off, "OPÇÕES"),
              icon_button(BLUE, Icon::LEFT, nothing),
              icon_button(BLUE, Icon::RIGHT, nothing),
              icon_button(GREEN, Icon::PLUS, nothing),
              icon_button(NAVY, Icon::EYE, nothing),
              icon_button(RED, Icon::CROSS, nothing),
              icon_button(BLUE, Icon::AGAIN, off)),
          line(
              part({.least = {230, 0}}, check_box(&sound, "Manter logado")),
              part(
                  {.least = {460, 0}},
                  check_box(
                      &music,
                      "Declaro ter +13 anos e li e aceito os Termos de Uso (EULA) e a Política de "
                      "Privacidade"))),
          part(
              Slab{NAVY},
              {.least = {860, 62}, .across = CENTRE, .lay = ROW, .gap = 12, .inside = {10, 5, 14, 9}},
              on_tap(nothing),
              badge(GOLD, "#1"),
              part(caption_from_left("Uma linha afunda com tudo que está nela", 18), {.share = 1}),
              badge(GREEN, {Icon::CHECK, "PRONTO"}),
              badge(RED, "+250")));
    }
  };
  // The widget lives in this pointer, and the check boxes point into it, so it must outlast the
  // pictures. The inner function keeps it.
  const auto keys = std::make_shared<Own<Keys>>();
  const auto shown = [keys] { return Part(*keys); };
  // The stage has to know the picture before anything is pressed: keys are found by their text,
  // and this function has not yet returned the picture to the gallery.
  app.stage.shows(shown);
  // Each press uses a finger of its own, 1, 2 and 3, and none is released, so the three stay held
  // together. With a single finger they could not be.
  int finger = 0;
  for (const char* text : {"AFUNDA", "SEGURADO", "Uma linha"}) app.stage.press(text, ++finger);
  // A fixed position, unlike the presses: if rows are added or resized above it, the mouse points
  // at something else.
  app.stage.point({216, 250});  // a mouse, on the first of the second row
  return shown;
});

const Sample ORNAMENTS("ornaments", [](App) {
  return [] {
    const auto gauge = [](Gauge it) { return part(it, {.least = {260, 16}}); };
    // Takes any kind of sign, an icon or a caption, and gives it 46 of the medallion's 84, which
    // leaves a rim of 19 around it.
    const auto medal = [](Surface surface, auto sign) {
      return part(Medallion{surface}, {.least = 84}, part(std::move(sign), {.least = 46}));
    };
    // The gauges include an empty one, and the stars go through the rarities 0 to 3 beside a
    // larger set with 2 of 3 lit.
    return backdrop(
        row(part(
            Panel{.head = 0},
            {.least = {560, 120}},
            banner(GOLD, "RANKING GLOBAL", 23),
            caption("Quem venceu mais nesta temporada", 16))),
        row(medal(GOLD, TROPHY),
            medal(SILVER, Icon{Icon::CROWN}),
            medal(BRONZE, caption("3", 34)),
            part(
                {.lay = COLUMN, .gap = 8, .pack = CENTRE},
                each(4, [](int rarity) { return stars_of(Rarity(rarity)); })),
            Stars{.lit = 2, .all = 3, .size = 30}),
        row(gauge({0.7}), gauge({0.4, 0xfbbf24, 8}), gauge({0.5, 0x38bdf8, 8, 0.2}), gauge({0, 0xf87171})),
        row(badge(RED, "+250"),
            badge(BLUE, "+80"),
            badge(GOLD, "#1"),
            badge(NAVY, {Icon::LOCK, "PRIVADA"}),
            badge(GREEN, {Icon::CHECK, "PRONTO"}),
            badge(FIRE, "9")),
        row(coins_pill(65'430, [] {}), gems_pill(25)));
  };
});

// One toast is shared by the opening message and both keys, so that a new message can be seen
// taking over from the one on show.
const Sample NOTICES("notices", [](App) {
  struct Window : Widget {
    Own<Toast> toast;
    // Said on entering, so the toast is already there when the picture is taken, at the default of
    // one second.
    void entered() override { toast->say(Tone::DONE, "🎉 +25.000 Gold adicionados ao seu saldo!"); }
    Part picture() override {
      // Makes a key that says its own label. The text is kept as a pointer, which holds because
      // the callers pass literals.
      const auto say = [this](Tone tone, const char* text) {
        return button(NAVY, text, [this, tone, text] { toast->say(tone, text); });
      };
      // The long failure text shows how a status wraps. The toast comes last, on layer 1 and 24
      // from the bottom edge, so that it lies over the rest and takes no place in the column.
      return backdrop(
          status(Tone::DONE, "Conta criada. Boa sorte!"),
          status(Tone::UNDER_WAY, "⏳ Confirmando sua compra..."),
          status(Tone::MIND_THIS, "🔒 Complete os 7 dias da semana para abrir o Baú 7/7!"),
          status(
              Tone::FAILED,
              "⚠️ Compra cancelada. A loja não respondeu a tempo, e nada foi cobrado: tente de novo "
              "daqui "
              "a pouco, "
              "ou escolha outro pacote."),
          row(say(Tone::DONE, "Uma linha"), say(Tone::FAILED, "toma o lugar da outra")),
          part(
              Slot{},
              {.least = {560, 190}, .across = CENTRE},
              empty_list(Icon::RADAR, "Nenhuma sala aberta agora. Crie a primeira!")),
          part({.at = {0, 24}, .across = CENTRE, .down = END, .layer = 1}, toast));
    }
  };
  const auto window = std::make_shared<Own<Window>>();
  return [window] { return Part(*window); };
});

// Ten portraits stand under two podiums, one with a pilot in a mobile and one with a trophy. Pilot
// and portraits are composed by the same composer.
const Sample PODIUMS("pilots_in_mobiles", [](App app) {
  struct Stages : Widget {
    // Must come before the pilot, which is built with it. The constructor sets only this one; the
    // pilot follows from its own initialiser.
    PilotAvatarComposer avatars;
    Own<PilotInMobile> pilot{
        avatars,
        [] { return PilotInMobile::Rider{"sky_diver", Cosmetics::get_bot_loadout_for_slot(3, 20)}; }};
    explicit Stages(const Files& resources) : avatars(resources) {}
    Part picture() override {
      // Numbers run from 0 to 9 and index the list of mobiles, which therefore needs at least ten.
      // Badges count from 1: the chosen number 7 glows and carries a golden #8.
      const auto seat = [this](int number) {
        const MobileId mobile = MobileId::all()[size_t(number)];
        const bool chosen = number == 7;
        return part(
            Portrait{
                avatars.get_composed_vehicle_texture(mobile, Cosmetics::get_bot_loadout_for_slot(number, 20)),
                {.glow = chosen ? Colour(0xffe45a) : CLEAR}},
            {.least = {112, 92}},
            on_tap([] {}),
            part(
                {.at = {-4, -6}, .across = BEGIN, .down = BEGIN},
                badge(chosen ? GOLD : NAVY, format_text("#{}", number + 1))));
      };
      // The pilot is set against the podium's lower edge and raised by 22, so that it stands on
      // the podium's top and not at its foot.
      return part(
          Box{.fill = {0x1c4a9c, 0x0b1f52}},
          {.lay = COLUMN, .gap = 20, .inside = 30, .pack = CENTRE},
          row(part(
                  Podium{},
                  {.least = {560, 420}},
                  part({.at = {0, -22}, .least = PilotInMobile::SIZE, .across = CENTRE, .down = END}, pilot)),
              part(
                  Podium{colour_of(Rarity::LEGENDARY)}, {.least = {300, 420}}, part(TROPHY, {.least = 190}))),
          part({.lay = ROW, .gap = 8, .pack = CENTRE}, each(10, seat)));
    }
  };
  // The resources are passed on to the composer, which is why this widget, unlike the others here,
  // has a constructor with an argument.
  const auto stages = std::make_shared<Own<Stages>>(app.resources);
  return [stages] { return Part(*stages); };
});

}  // namespace
