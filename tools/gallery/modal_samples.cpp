/*
 * Stacks windows over a screen to show how the kit's parts look and work together. Each level
 * holds the next one in a Maybe, opens it with open and draws it over itself with covered; a
 * window ends itself with closed. One scene goes from a room to a purchase and on to a question,
 * driven by taps on the texts of its buttons. The other opens a list and a PIN window over a
 * battlefield by its constructors alone, and is shown with the keyboard up.
 */
#include "battlefield.h"
#include "gallery.h"
#include "kit/backdrops.h"
#include "kit/modals.h"
#include "kit/notices.h"
#include "kit/pills.h"
#include "kit/pilots.h"
#include "kit/rank_badges.h"
#include "with_keyboard.h"

// A screen, a window over it, and one over that, put together from the kit alone.
namespace {

// Either answer does no more than close this window, so no gems are spent and the purchase below
// stays open.
class Asking : public Modal {
  Part picture() override {
    return window(
        {.title = "TEM CERTEZA?", .least = {560, 260}, .panel = {.surface = RED}, .firm = true},
        part(
            {.lay = COLUMN, .gap = 12},
            part({.share = 1}, caption("Depois desta compra sobram 12 gemas.", 18)),
            part(
                {.lay = ROW, .gap = 12},
                part({.share = 1}, button(RED, "GASTAR TUDO", [this] { closed(); })),
                part({.share = 1}, back_button("PENSAR MAIS", [this] { closed(); }, BLUE)))));
  }
};

class Buying : public Modal {
 public:
  // Keeps a reference to the composer, which therefore has to outlive the window.
  Buying(PilotAvatarComposer& avatars, AvatarItemId item) : _avatars(avatars), _item(item) {}

 private:
  Part picture() override {
    // The item's rarity sets the colour of the window, the podium and the name as well as the
    // stars, so another item changes them all. Confirming leaves this window open and puts the
    // question over it; cancelling closes it.
    return covered(
        window(
            {.title = "CONFIRMAÇÃO DE COMPRA",
             .least = {560, 600},
             .panel = {.surface = surface_of(_item->rarity)}},
            part(
                {.lay = COLUMN, .gap = 10},
                part(
                    Podium{colour_of(_item->rarity)},
                    {.least = {0, 190}, .share = 1},
                    part(
                        Picture{.image = _avatars.get_item_icon_texture(_item)},
                        {.at = {0, -24}, .least = 140, .across = CENTRE, .down = END}),
                    part({.across = BEGIN, .down = BEGIN}, badge(NAVY, "CABEÇA"))),
                part({.across = CENTRE}, stars_of(_item->rarity)),
                caption(_item->name, 23, colour_of(_item->rarity).mixed(WHITE, 0.4)),
                bonuses(),
                price(),
                part(
                    {.lay = ROW, .gap = 12},
                    part(
                        {.share = 1},
                        button(GREEN, {Icon::CHECK, "CONFIRMAR COMPRA"}, [this] { open(_asking); })),
                    back_button({Icon::CROSS, "CANCELAR"}, [this] { closed(); })))),
        _asking);
  }

  Part bonuses() const {
    // Names, icons and texts are matched by their index alone, so all three need the same order,
    // and there may be no more texts than the six names here.
    constexpr const char* NAMES[] = {"ATQ", "DEF", "HP", "DELAY", "PALA", "POP"};
    const auto texts = _item->stats.texts();
    // Three columns put six bonuses into two rows, and the height follows from their number.
    return part({.lay = GRID, .columns = 3, .gap = 8}, each(texts.size(), [&](size_t i) {
                  return part(
                      Slot{},
                      {.least = {0, 36}, .across = WHOLE, .lay = ROW, .gap = 6, .inside = {8, 0, 12, 0}},
                      part(BONUS_ICONS[i], {.least = 22}),
                      part(caption_from_left(NAMES[i], 15), {.share = 1}),
                      caption(texts[i], 15, 0x4ade80));
                }));
  }

  Part price() const {
    // The currency changes only the icon; the number is the item's price either way.
    const bool gems = _item->currency() == Currency::GEMS;
    return part(
        Slot{},
        {.least = {0, 44}, .lay = ROW, .gap = 6, .inside = {14, 0, 14, 0}},
        part(caption_from_left("CUSTO DO ITEM", 15), {.share = 1}),
        part(gems ? GEM : COIN, {.least = 26}),
        caption(with_dots(_item->price), 18, 0xfde047));
  }

  PilotAvatarComposer& _avatars;
  const AvatarItemId _item;
  // Empty until the purchase is confirmed.
  Maybe<Asking> _asking;
};

// Only the shop button leads anywhere; the other buttons and the taps on seats have empty handlers
// and are there for their looks.
class Room : public Opener {
 public:
  explicit Room(const Files& resources) : _avatars(resources) {}

 private:
  Part picture() override {
    return covered(
        part(
            Sky{},
            {.lay = ROW, .gap = 16, .inside = 16},
            part({.share = 1}, team("EQUIPE AZUL", BLUE, 0)),
            part(
                {.least = {300, 0}, .lay = COLUMN, .gap = 12, .pack = END},
                icon_button(
                    BLUE, Icon::GEAR, [] {}, "OPÇÕES"),
                button(BLUE, {Icon::SWAP, "MUDAR DE TIME"}, [] {}),
                button(
                    BLUE,
                    {COIN, "LOJA"},
                    [this] { open(_buying, _avatars, AvatarItemId("head_cosmic_crown")); }),
                action(GOLD, {SWORDS, "INICIAR"}, [] {}),
                back_button("SAIR DA SALA", [] {})),
            part({.share = 1}, team("EQUIPE VERMELHA", RED, 4))),
        _buying);
  }

  Part team(const char* title, Surface surface, int first) {
    // Seats are numbered through both teams: a first of 0 gives 0 to 3, a first of 4 gives 4 to 7.
    const auto seats = each(4, [&](int i) { return seat(first + i); });
    return titled(title, part({.lay = COLUMN, .gap = 10}, seats), {}, {.surface = surface});
  }

  Part seat(int number) {
    // One name for each seat, so number has to stay from 0 to 7.
    constexpr const char* NAMES[] = {
        "Capivara", "Zé da Lua", "Marília", "Tião", "Lua_Bombástica", "Dona_Morteira", "Rui", "Eva"};
    // Seats 1, 4 and 7 leave a remainder of 1 and are waiting, so both teams show both states.
    const bool ready = number % 3 != 1;
    // The number picks everything that differs between seats. Seat 0 alone is green, each seat has
    // another mobile, and the badges rise in steps of three, from 3 * 0 + 2 = 2 to 3 * 7 + 2 = 23.
    return part(
        Slab{number == 0 ? GREEN : NAVY},
        {.least = {0, 62}, .share = 1, .lay = ROW, .gap = 12, .inside = {10, 6, 12, 10}},
        who(number),
        on_tap([] {}),
        part(
            Portrait{_avatars.get_composed_vehicle_texture(
                MobileId::all()[size_t(number)], Cosmetics::get_bot_loadout_for_slot(number, 20))},
            {.least = {124, 0}}),
        part(
            {.share = 1, .lay = COLUMN, .gap = 6, .pack = CENTRE},
            part(
                {.lay = ROW, .gap = 8},
                part(yielding(caption_from_left(NAMES[number], 18)), {.share = 1}),
                badge(
                    ready ? DONE : NAVY,
                    ready ? Words{Icon::CHECK, "PRONTO"} : Words{Icon::HOURGLASS, "ESPERANDO"})),
            RankBadgeHelper::rank_badge(3 * number + 2)));
  }

  // Declared before the window that refers to it, so it's destroyed after it.
  PilotAvatarComposer _avatars;
  Maybe<Buying> _buying;
};

// Plays the taps while the sample opens, and returns the room with its windows as they then stand.
Sample::Opened room(App app, std::initializer_list<const char*> taps) {
  const auto room = std::make_shared<Own<Room>>(app.resources);
  const auto shown = [room] { return Part(*room); };
  app.stage.shows(shown);
  // A text can only be pressed once it's on the stage, so the order counts, and the half second
  // lets a window appear before the next tap looks into it.
  for (const char* text : taps) app.stage.press(text), app.stage.release(), app.stage.advance(0.5);
  return shown;
}

// The last window has a field, so the on-screen keyboard is up.
class Naming : public Modal {
  Part picture() override {
    return window(
        {.title = "SALA PRIVADA", .least = {520, 300}},
        part(
            {.lay = COLUMN, .gap = 14},
            part({.share = 1}, caption("Digite a senha desta sala", 18)),
            input(&_pin, caption("", 23), "PIN", {.least = {300, 54}, .across = CENTRE}),
            part(
                {.lay = ROW, .gap = 12},
                part({.share = 1}, button(GREEN, {Icon::CHECK, "ENTRAR"}, [this] { closed(); })),
                part({.share = 1}, back_button("CANCELAR", [this] { closed(); })))));
  }
  // Focused from the start with two digits typed, so the field is in use without a tap.
  Typing _pin = {.text = "48", .focused = true};
};

class Listing : public Modal {
 public:
  // Opens the PIN window at once, so this list is never seen without it unless that one is closed.
  Listing() { open(_naming); }

 private:
  Part picture() override {
    return covered(
        window(
            {.title = "SALAS ABERTAS", .least = {900, 560}},
            part(
                {.lay = COLUMN, .gap = 10, .pack = BEGIN},
                each(
                    6,
                    [](int i) {
                      // Rooms count from 0 here and from 1 on the screen, padded to three digits:
                      // 0 becomes SALA #001.
                      return part(
                          Slab{NAVY},
                          {.least = {0, 62}, .lay = ROW, .gap = 12, .inside = {16, 4, 12, 8}},
                          who(i),
                          part(caption_from_left(format_text("SALA #{:03}", i + 1), 18), {.share = 1}),
                          button(GREEN, "ENTRAR", [] {}));
                    }))),
        _naming);
  }
  Maybe<Naming> _naming;
};

class InBattle : public Opener {
 public:
  // One call stacks both windows, since the list opens the next one as it's built.
  explicit InBattle(App app) : _field(app, 4) { open(_listing); }

 private:
  Part picture() override { return covered(Part(_field), _listing); }

  Own<Battlefield> _field;
  Maybe<Listing> _listing;
};
const Sample TYPING("modal_while_typing", [](App app) {
  const auto scene = std::make_shared<Own<InBattle>>(app);
  // The keyboard goes around the whole scene and not just the last window, so the field and both
  // windows have to make room for it.
  const auto shown = std::make_shared<Own<WithKeyboard>>(app.stage, [scene] { return Part(*scene); });
  return [shown] { return Part(*shown); };
});

const Sample ROOM("kit_at_work", [](App app) { return room(app, {}); });
const Sample MODAL("modal", [](App app) { return room(app, {"LOJA"}); });
// The second text is found in the window that the first tap opens.
const Sample MODALS("modal_over_another", [](App app) { return room(app, {"LOJA", "CONFIRMAR COMPRA"}); });

}  // namespace
