/*
 * Lets the player try on pieces for his pilot, then buy or wear them. _slot says which kind is
 * listed and _tried which piece is on trial; the pilot on the stage, the cards and the counter all
 * follow these two. A tap on a card changes only _tried, while take() goes to the game to buy or
 * equip. Icons load slot by slot in the background, and the cards do without them until they are
 * ready.
 */
#include "menu/pilot_closet.h"

#include "kit/backdrops.h"
#include "kit/pills.h"

// The slot's number is the index, so items() must keep the order of AvatarSlot.
static AvatarItemId worn_in(const AvatarLoadout& outfit, AvatarSlot slot) {
  return outfit.items()[size_t(slot)];
}

// The pilot gets a function and not a finished outfit, so that each call sees the piece on trial
// at that moment. At first that is the piece already worn on the head, which changes nothing in
// his looks.
PilotCloset::PilotCloset(const Services& services)
    : _services(services),
      _pilot(
          services.avatars,
          [this] { return PilotInMobile::Rider{_services.game.profile().selected_character, outfit()}; }),
      _tried(services.game.get_equipped_avatar().head) {}

// Loads the icons for the slot shown first. Later ones are loaded by open().
void PilotCloset::entered() {
  Modal::entered();
  _loading = load_icons();
}

// Works on a copy of what is equipped and changes only the piece on trial, so trying something on
// leaves the profile as it was.
AvatarLoadout PilotCloset::outfit() const {
  AvatarLoadout outfit = _services.game.get_equipped_avatar();
  outfit.wear(_tried);
  return outfit;
}

// Going to another slot ends the trial: a hat tried but not taken is gone from the outfit once the
// body slot opens. _slot must be set before load_icons(), which reads it first.
void PilotCloset::open(AvatarSlot slot) {
  _slot = slot;
  _tried = worn_in(_services.game.get_equipped_avatar(), slot);
  _loading = load_icons();
}

// Serves both keys of the counter, to buy a new piece and to put on one already owned. The result
// only chooses the sound.
void PilotCloset::take() {
  const bool is_worn = _services.game.buy_avatar_item(_tried);
  _services.sound.play_sfx(is_worn ? "equip" : "insufficient");
}

Task PilotCloset::load_icons() {
  // The slot is copied before the wait, because the player may open another one meanwhile. The
  // flag below must go to the slot whose icons were prepared, not to the one on show by then.
  const AvatarSlot slot = _slot;
  const auto items = Cosmetics::get_items_by_slot(slot);
  co_await _services.avatars.prepare_icons({items.begin(), items.end()});
  // Set only after the wait, as card() asks for textures as soon as it finds this true.
  _has_icons[size_t(slot)] = true;
}

Part PilotCloset::picture() {
  // In the order of AvatarSlot, as the number from each() serves both as index here and as slot
  // below. A new slot needs a name here and a higher count there.
  constexpr const char* SLOTS[] = {"CABEÇA", "CORPO", "ROSTO", "COSTAS"};
  const Part stage = part(
      {.least = {480, 0}, .lay = COLUMN, .gap = 10},
      part(
          Podium{},
          {.share = 1},
          part({.at = {0, -22}, .least = PilotInMobile::SIZE, .across = CENTRE, .down = END}, _pilot)),
      part(
          {.lay = ROW, .gap = 10, .pack = CENTRE},
          coins_pill(_services.game.coins()),
          gems_pill(_services.game.gems())),
      back_button("FECHAR", [this] { closed(); }));
  return window(
      {.title = "LOJA DE SKINS", .least = {1160, 640}},
      part(
          {.lay = ROW, .gap = 16},
          stage,
          part(
              {.share = 1, .lay = COLUMN, .gap = 10},
              part(
                  {.lay = ROW, .gap = 6},
                  each(
                      4,
                      [&](int slot) {
                        return part(
                            {.share = 1}, choice(GOLD, SLOTS[slot], AvatarSlot(slot) == _slot, [this, slot] {
                              open(AvatarSlot(slot));
                            }));
                      })),
              part(
                  {.least = {0, 120},
                   .share = 1,
                   .lay = GRID,
                   .columns = 5,
                   .gap = 8,
                   .inside = {3, 3, 13, 3}},
                  scrolls(DOWN),
                  who(_slot),
                  each(Cosmetics::get_items_by_slot(_slot), [this](AvatarItemId id) { return card(id); })),
              counter())));
}

Part PilotCloset::card(AvatarItemId id) {
  const bool is_tried = id == _tried, is_owned = _services.game.is_avatar_item_owned(id);
  // Without an image until load_icons() has finished for this slot. The card keeps its size all
  // the same, so the grid doesn't jump when the icons arrive.
  const Picture icon = {
      .image = _has_icons[size_t(_slot)] ? _services.avatars.get_item_icon_texture(id) : nullptr};
  return part(
      Plate{
          .rim = colour_of(id->rarity),
          .body = is_tried ? 0x2f6ad8 : 0x14213d,
          .border = colour_of(id->rarity).mixed(INK, 0.5),
          .glow = is_tried ? Colour(0xffe45a) : CLEAR},
      {.least = {104, 112}, .lay = COLUMN, .gap = 2, .inside = {8, 8, 8, 9}},
      on_tap([this, id] { _tried = id; }),
      part(icon, {.least = 66, .share = 1}),
      is_owned ? part(caption("SEU", 14, 0x6ee7b7), {.least = {0, 18}})
               : part(
                     {.lay = ROW, .gap = 3, .pack = CENTRE},
                     part(id->currency() == Currency::GEMS ? GEM : COIN, {.least = 18}),
                     caption(with_dots(id->price), 14)));
}

Part PilotCloset::counter() {
  const GlobalGame& game = _services.game;
  const bool is_owned = game.is_avatar_item_owned(_tried);
  // Looks in the slot of the piece itself. An owned piece that is already worn gets a key without
  // a reaction.
  const bool is_worn = worn_in(game.get_equipped_avatar(), _tried->slot) == _tried;
  const bool for_gems = _tried->currency() == Currency::GEMS;
  // Decides only the colour of the key. A piece that costs 500 with 300 in hand still has a key
  // that reacts, and take() leaves the refusal to the game.
  const bool can_pay = _tried->price <= (for_gems ? game.gems() : game.coins());
  // Bright colours mean that the player can pay, dull ones that he can't: magenta or purple for
  // gems, green or brown for gold.
  const Surface price = for_gems ? (can_pay ? MAGENTA : PURPLE) : (can_pay ? GREEN : BROWN);
  const std::string cost = format_text("{} {}", with_dots(_tried->price), for_gems ? "gemas" : "gold");
  return part(
      Slot{.border = colour_of(_tried->rarity)},
      {.least = {0, 76}, .lay = ROW, .gap = 12, .inside = {14, 8, 12, 8}},
      part(
          {.share = 1, .lay = COLUMN, .gap = 4, .pack = CENTRE},
          yielding(caption_from_left(_tried->name, 18, colour_of(_tried->rarity))),
          part(
              Text{.text = _tried->desc, .size = 14, .colour = 0xc7d6f2, .across = BEGIN, .lines = 2},
              {.least = {0, 34}})),
      part(
          {.least = {150, 0}, .down = CENTRE},
          is_owned ? button(BLUE, is_worn ? "VESTIDO" : "VESTIR", when(!is_worn, [this] { take(); }))
                   : button(price, {for_gems ? GEM : COIN, cost}, [this] { take(); })));
}
