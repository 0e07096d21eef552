// What is touched on a battle's glass.
#include "battle/hud/action_card.h"
#include "battle/hud/angle_sign.h"
#include "battle/hud/battle_hud.h"
#include "kit/buttons.h"
#include "kit/weapon_icons.h"

namespace {

constexpr Colour SLICE = 0x36f2c6, DRAG = 0xffa848;

struct CardPlace {
  Key key;
  // A pointer to a member, because the layout is handed to the methods anew: places.*room reads
  // this card's rectangle from whichever HudPlaces was passed in.
  Rect HudPlaces::* room;
};
// Looked up with int(type) - 1, like WEAPON_COLOURS, so the order has to follow WeaponType's
// values from 1 to 3: value 2 finds KEY_2 and shot2.
constexpr CardPlace WEAPON_CARDS[] = {
    {KEY_1, &HudPlaces::shot1}, {KEY_2, &HudPlaces::shot2}, {KEY_3, &HudPlaces::special}};
// Looked up with the slot of the deck, which counts from 0: slot 2 has KEY_F3 and item3.
constexpr CardPlace ITEM_CARDS[] = {
    {KEY_F1, &HudPlaces::item1},
    {KEY_F2, &HudPlaces::item2},
    {KEY_F3, &HudPlaces::item3},
    {KEY_F4, &HudPlaces::item4}};
constexpr Colour WEAPON_COLOURS[] = {0xffce3e, 0x38daff, 0xce6cff};

struct ItemLook {
  const char *title, *picture;
  Colour accent;
};
constexpr ItemLook ITEM_LOOKS[] = {  // in the order of the items
    {"Dual", "dual", 0x40d8ff},
    {"Cura", "cura", 0x3aeed4},
    {"Telep.", "teleport", 0xc476ff},
    {"Energia", "energy", 0x44f28a},
    {"Vento", "wind", 0x38eee0},
    {"Bungee", "bungee", 0xf8c648}};
// Catches an item that was added without a look, but not two looks that changed places, since
// item() goes by the index alone.
static_assert(std::size(ITEM_LOOKS) == BattleItemId::COUNT);

std::string picture_of(const ItemLook& it) {
  return format_text("src/assets/ui/battle_hud_modern/item_{}.png", it.picture);
}

// Both numbers count from the console's left edge, not from the glass's.
struct ConsoleFrame {  // with two lines that part its middle off
  float first, second;
  void paint(Painter p) const {
    const Vec size = p.size();
    p.draw(Plate{.rim = 0x8fb4e6, .body = 0x0e1b38, .border = 0x31568f, .radius = 16});
    for (const float x : {first, second})
      p.draw(Box{.fill = {{0x6fb2ff, 0.1}, {0x6fb2ff, 0.35}}, .corners = 1.5}, {x, 10, 3, size.y - 20});
  }
};

}  // namespace

// Uses picture_of(), as item() does, so the paths listed here are the ones that get drawn.
std::vector<std::string> BattleHud::pictures_of_items() {
  std::vector<std::string> all;
  for (const ItemLook& it : ITEM_LOOKS) all.push_back(picture_of(it));
  return all;
}

Part BattleHud::menu(const HudPlaces& places) {
  constexpr double MORE = 8;  // for a finger
  // The place grows by MORE on each side and the same amount is kept free inside. The slab stays
  // where the layout put it, while the finger gets more: for a slab of 88 by 42, an area of 104 by
  // 58 can be pressed.
  return part(
      at(places.menu.grown(MORE), {.inside = MORE}),
      on_tap([this] { menu_pressed(); }),
      part(
          Slab{NAVY, 12, 4},
          {.lay = ROW, .gap = 4, .inside = {6, 2, 6, 6}, .pack = CENTRE},
          part(Icon{Icon::GEAR}, {.least = 18}),
          caption("Menu", 15)));
}

// Gives an empty part outside the TAG mode, so the caller needs no check of its own.
Part BattleHud::tag(const HudPlaces& places) {
  if (_match.setup.mode != MatchRuleMode::TAG) return {};
  const auto& partner = mobile(_own).tag_partner();
  const bool has_partner = partner && partner->is_alive, was_used = mobile(_own).tag_swapped_this_turn();
  const bool has_turn = _match.may_act(_own);
  // This decides the colour alone. The button is enabled for the whole of one's own turn, so a tap
  // on a grey one in that time still reaches swap_tag().
  const bool may = has_turn && has_partner && !was_used && !_fire->is_charging();
  // A missing or dead partner comes first: "1x" is shown then even if the swap was already used in
  // this turn.
  const char* const word = !has_partner ? "1x" : was_used ? "OK" : "TAG";
  return part(
      Slab{may ? GREEN : GREY, 12, 4},
      at(places.tag,
         {.enabled = has_turn, .solid = true, .lay = ROW, .gap = 6, .inside = {8, 2, 8, 6}, .pack = CENTRE}),
      on_tap([this] { swap_tag(); }),
      tip("Alternar para o 2º Mobile (1x por turno antes de disparar, +150 Delay)"),
      part(Icon{Icon::SWAP}, {.least = 22}),
      caption(word, 18));
}

// A weapon's card that is off says why, and changes nothing. The keys choose another weapon in that case.
void BattleHud::press(WeaponType weapon) {
  // A Refusal counts as true when there is something to refuse, and the same object then tells the
  // player why.
  if (const Refusal why_not = _match.arsenal.why_not(_own, weapon))
    show_refusal(why_not);
  else
    choose(weapon);
}

// Parts without a look that just listen. The weapons' cards are given no key of their own, unlike
// the items' cards, so 1 to 3 and Tab work through these. They call choose() directly and pass by
// the refusal in press().
Part BattleHud::weapon_keys() {
  return part(
      {.lay = POINT},
      each(
          3,
          [this](int i) {
            return part({}, key(WEAPON_CARDS[i].key), on_tap([this, i] { choose(WeaponType(i + 1)); }));
          }),
      part({}, key(KEY_TAB), on_tap([this] { choose_next(); })));
}

Part BattleHud::console(const HudPlaces& places) {
  const Rect& all = places.console;
  // Turned into the frame's own units by taking off all.x. The layout leaves 21 between the
  // weapons and the middle, and a line is 3 wide, so 9 stays free on both sides of the first one.
  // The second has the same 9 before the rival's card.
  const float first = places.weapons.x + places.weapons.w + 9 - all.x, second = places.rival.x - 12 - all.x;
  // The frame comes first, so that the cards and signs lie on top of it.
  return part(
      {},
      part(ConsoleFrame{first, second}, at(all, {.solid = true})),
      status(places.own, _own),
      each(3, [&](int i) { return weapon(places, WeaponType(i + 1)); }),
      fire_mode(places),
      angle(places),
      each(4, [&](int slot) { return item(places, slot); }),
      status(places.rival, _rival),
      // A new part each turn: a finger that is still down from the last one charges nothing.
      part(
          {},
          who(_match.rules.turns_started()),
          ruler(places),
          _fire->key(at(places.fire, {.enabled = may_charge()}))));
}

// It can be pressed from the cards above it down to the console's edge.
Part BattleHud::ruler(const HudPlaces& places) {
  // The scale without its gold rim, since a finger's share of the width has to match the painted
  // scale. Only height is added below; added width would shift the force under the finger.
  const Rect scale = places.ruler.grown(-FireControl::RULER_RIM);
  // With the console's top at 0, the items end at 65 and the scale goes from 74 to 98. That makes
  // 9 above and 12 below, so a strip 45 high can be pressed, down to the edge at 110.
  const float above = scale.y - places.items.y - places.items.h,
              below = places.console.y + places.console.h - scale.y - scale.h;
  return _fire->ruler(
      at({scale.x, scale.y - above, scale.w, scale.h + above + below},
         {.enabled = may_charge(), .inside = {0, above, 0, below}}));
}

// The state is worked out from the match whenever the card is built, and nothing is kept here. A
// refusal outranks the choice: a chosen weapon that can't be used is shown as OFF.
Part BattleHud::weapon(const HudPlaces& places, WeaponType type) {
  const CombatantState& combatant = _match.combatants[_own];
  const WeaponDefinition& it = mobile(_own).mobile()->weapon(type);
  const bool is_ss = type == WeaponType::SS;
  const Refusal why_not = _match.arsenal.why_not(_own, type);
  const bool is_chosen = mobile(_own).aim().weapon() == type;
  const Rect room = places.*WEAPON_CARDS[int(type) - 1].room;
  // The SS card's upper text goes by urgency: the turns left of its cooldown, such as "SS 2T",
  // then "BLOQ" for another refusal, then plain "SS". The other cards show their number.
  Part card = action_card(
      room,
      {.above = !is_ss                      ? std::to_string(int(type))
                : combatant.ss_cooldown > 0 ? format_text("SS {}T", combatant.ss_cooldown)
                : why_not                   ? "BLOQ"
                                            : "SS",
       .below = format_text("[{}]", it.delay),
       .accent = WEAPON_COLOURS[int(type) - 1],
       .state = why_not     ? ActionCard::OFF
                : is_chosen ? ActionCard::CHOSEN
                            : ActionCard::READY},
      WeaponIcon{it.effect},
      around(Vec(room.w / 2, room.h / 2 - 1), 38),
      it.weapon_name,
      [this, type] { press(type); });
  // A usable card goes out as it is. A refused one is wrapped, with a sign of 26 over its centre.
  if (!why_not) return card;
  const Icon sign = {combatant.ss_cooldown > 0 ? Icon::HOURGLASS : Icon::LOCK};
  return part({}, card, part(sign, at(around(room.centre(), 26))));
}

Part BattleHud::fire_mode(const HudPlaces& places) {
  const bool drags = _fire->mode() == FireControl::DRAG;
  const Rect room = places.fire_mode;
  return action_card(
      room,
      {.above = "MODO", .below = drags ? "DRAG" : "SLICE", .accent = drags ? DRAG : SLICE},
      Icon{Icon::GAUGE},
      around(Vec(room.w / 2, room.h / 2 - 1), 32),
      "Alternar modo de disparo: Drag Tático (DRAG) ou Barra de Força (SLICE)",
      [this] { toggle_fire_mode(); });
}

Part BattleHud::item(const HudPlaces& places, int slot) {
  const CombatantState& combatant = _match.combatants[_own];
  // The deck's slot is empty once its item is used. The look then comes from _decks, so a used
  // card keeps its picture. Both are empty for a slot that held nothing, which ends in the "Vazio"
  // card.
  const std::optional<BattleItemId> now = combatant.deck[size_t(slot)],
                                    shown = now ? now : _decks[_own][size_t(slot)];
  const Rect room = places.*ITEM_CARDS[slot].room;
  const std::string key = format_text("F{}", slot + 1);
  if (!shown)
    return action_card(
        room, {.above = key, .aside = " ", .below = "Vazio", .state = ActionCard::USED}, {}, {}, "", nullptr);
  const ItemLook& look = ITEM_LOOKS[shown->index()];
  // Armed means that the item has left its slot but is the one in armed_item. Such a card keeps
  // its title and delay and is CHOSEN; after that it says "Usado". This needs the return above, so
  // that shown has a value here.
  const bool is_armed = !now && combatant.armed_item == shown, may = now && _match.may_act(_own);
  // Depends on the pilot's multiplier. The same number goes onto the card and into the tip, so the
  // two agree.
  const int delay = BattleItems::get_effective_item_delay(*shown, mobile(_own).pilot().item_delay_multiplier);
  return action_card(
      room,
      {.above = key,
       .aside = now || is_armed ? format_text("+{}", delay) : " ",
       .below = now || is_armed ? look.title : "Usado",
       .accent = look.accent,
       .state = is_armed ? ActionCard::CHOSEN
                : !now   ? ActionCard::USED
                : may    ? ActionCard::READY
                         : ActionCard::WAITS},
      part(Picture{picture_of(look)}, {.least = 30}),
      around(Vec(room.w / 2 - 5, 22), 30),
      format_all((*shown)->desc, {delay}),
      when(may, [this, shown] { use(*shown); }),
      ITEM_CARDS[slot].key);
}

// The tap asks the camera again when it comes, so it acts on the view of that moment: a panned
// camera goes home, another one starts to look around.
Part BattleHud::angle(const HudPlaces& places) {
  return angle_sign(
      places.angle,
      mobile(_own).get_true_elevation_angle(),
      _last_angles[_own],
      _camera.is_manually_panned(),
      [this] { _camera.is_manually_panned() ? looks_home(_own) : looks_around(); });
}
