/*
 * Runs the garage, where the player looks through the mobiles and chooses one. Arrows, wheel,
 * swipe and dock cards all end in the game's `select_character`, so what is on show is already
 * chosen, and the key that closes the window has nothing left to save. Each draw builds one
 * `MobileSheet` from the current mobile and outfit, and the header, the hero and the telemetry
 * take their texts and values from it. Only the dock's pictures have to wait for `load`.
 */
#include "shop/garage_modal.h"

#include "kit/backdrops.h"
#include "kit/ornaments.h"
#include "kit/safe_area.h"

namespace {

constexpr float FINGER_STEP = 22, MOUSE_STEP = 32;  // how far a swipe goes

// Sign and colour of an armour, and the category that it fears, which leads back into the same
// table.
struct Armour {
  Icon::Kind sign;
  Colour colour;
  ArmorCategory fears;
};
// Rows are found by the enum's number alone, so a category that is added or moved needs the same
// change here.
constexpr Armour ARMOURS[] = {  // by ArmorCategory
    {Icon::GEAR, 0x38bdf8, ArmorCategory::SHIELD},
    {Icon::SHIELD, 0x60a5fa, ArmorCategory::BIONIC},
    {Icon::LEAF, 0x34d399, ArmorCategory::MECHANICAL}};

const Armour& armour_of(MobileId mobile) {
  return ARMOURS[size_t(mobile->category)];
}

// The gauge gets two shares: the value's own in the icon's colour, and `more` in `from_outfit`, so
// the player can tell what his clothes add.
Part measure(Icon icon, const MobileSheet::Measure& value, Colour from_outfit = 0x38bdf8) {
  return part(
      {.share = 1, .lay = ROW, .gap = 6},
      part(icon, {.least = 26, .down = CENTRE}),
      part(
          {.share = 1, .lay = COLUMN, .gap = 2},
          yielding(caption_from_left(value.text, 14, icon.colour.mixed(WHITE, 0.4))),
          part(Gauge{value.share, icon.colour, 8, value.more, from_outfit}, {.least = {0, 11}})));
}

}  // namespace

// The hero asks for mobile and outfit through a function, so a new choice needs no call to it.
GarageModal::GarageModal(const Services& services)
    : _services(services),
      _hero(services.avatars, [this] { return PilotInMobile::Rider{mobile(), worn()}; }) {}

void GarageModal::entered() {
  Modal::entered();
  load();
}

// Prepares every mobile with the outfit worn at this moment, in one go. The rest of the garage can
// be used meanwhile.
Task GarageModal::load() {
  std::vector<PilotAvatarComposer::Seat> all;
  for (const MobileId it : MobileId::all()) all.push_back({it, worn()});
  co_await _services.avatars.prepare(all);
  // From here on the dock cards may ask for their pictures; before that they show only number,
  // name and mark.
  _has_all = true;
}

void GarageModal::step(int by) {
  _services.game.select_character(mobile().next(by));
}

// For the ways that aren't a key: wheel and swipe come through here, while the arrows call `step`
// directly.
void GarageModal::step_with_click(int by) {
  _services.sound.play_click();
  step(by);
}

// One swipe, one mobile. A finger needn't lift for it, a mouse must.
Task GarageModal::swipe(Hold hold) {
  const bool is_mouse = hold.by() == MOUSE;
  // The way must be longer than this, not equal: a finger steps once it's past 22, while a mouse
  // let go at 30 changes nothing.
  const float needed = is_mouse ? MOUSE_STEP : FINGER_STEP;
  const auto is_far = [&] { return std::abs(hold.moved().x) > needed; };
  while (hold.on() && (is_mouse || !is_far())) co_await next_frame();
  // Checked again because the loop also ends when the hold does. A mouse dragged to -40 and back
  // to -10 before its release does nothing, nor does a hold that ends without a release. A move to
  // the left gives a negative x and brings the next mobile.
  if (is_far() && (hold.on() || hold.released())) step_with_click(hold.moved().x < 0 ? 1 : -1);
}

Part GarageModal::picture() {
  // Lives only for this call. The parts below may read it while they're built, but a tap's handler
  // must not keep a reference to it.
  const MobileSheet sheet(mobile(), worn());
  return full_screen(part(
      {.lay = COLUMN, .gap = 8},
      header(sheet),
      part(
          {.share = 1, .lay = ROW, .gap = 10},
          hero(sheet),
          part(
              {.share = 1, .lay = COLUMN, .gap = 6},
              telemetry(sheet),
              shot_card(mobile(), WeaponType::SHOT1),
              shot_card(mobile(), WeaponType::SHOT2),
              shot_card(mobile(), WeaponType::SS),
              part(
                  {},
                  tip("Confirmar Mobile e Ir para o Lobby"),
                  button(GOLD, {Icon::ROCKET, "IR PARA O LOBBY"}, [this] { wants_lobby(); })))),
      dock()));
}

Part GarageModal::header(const MobileSheet& sheet) {
  return part(
      {.least = {0, 50}, .lay = ROW, .gap = 12},
      part(
          Slab{.surface = BLUE, .precious = true},
          {.least = {0, 48}, .lay = ROW, .gap = 10, .inside = {14, 2, 18, 7}},
          part(Icon{Icon::GEAR, 0xfacc15}, {.least = 30}),
          caption("GARAGEM DE MOBILES", 23, WHITE, BLUE.ink)),
      part(Slot{}, {.least = {0, 30}, .down = CENTRE, .inside = {14, 0, 14, 0}}, caption(sheet.place, 14)),
      part({.share = 1}),
      part(
          {.down = CENTRE},
          tip("Confirmar Mobile Selecionado e Voltar"),
          back_button({Icon::CHECK, "CONFIRMAR MOBILE"}, [this] { closed(); }, GREEN)));
}

Part GarageModal::hero(const MobileSheet& sheet) {
  // Two lookups in one table: the first row fears SHIELD, so `feared` is the row of that category,
  // and its sign closes the line under the stage.
  const Armour &armour = armour_of(mobile()), &feared = ARMOURS[size_t(armour.fears)];
  return part(
      Panel{.head = 0, .surface = NAVY},
      {.share = 0.85, .lay = COLUMN, .gap = 6, .inside = {13, 12, 13, 16}},
      part(
          Slot{.border = armour.colour},
          {.least = {0, 34}, .lay = ROW, .gap = 8, .inside = {10, 0, 10, 0}},
          part(Icon{armour.sign, armour.colour}, {.least = 24}),
          part(yielding(caption_from_left(sheet.armour, 15)), {.share = 1}),
          part(Stars{.lit = mobile()->difficulty_stars, .all = 3, .size = 20}, {.down = CENTRE})),
      stage(sheet),
      part(
          Slot{.border = 0x0e7490},
          {.least = {0, 28}, .lay = ROW, .gap = 6, .inside = {8, 0, 8, 0}},
          part(Icon{armour.sign, armour.colour}, {.least = 18}),
          part(Shrinking{caption(sheet.triangle, 13), 11}, {.share = 1}),
          part(Icon{feared.sign, feared.colour}, {.least = 18})));
}

// A positive wheel step goes back one mobile, any other goes forward.
Part GarageModal::stage(const MobileSheet& sheet) {
  constexpr double PLATE = 58;
  // The hero floats 2.2 up and down once in 3 seconds. With the 58 kept free for the name plate
  // and 2 more, he hangs between 57.8 and 62.2 above the lower edge.
  constexpr double BOB = 2.2, BOBS = 3;
  return part(
      Wall{},
      {.least = {0, 200}, .share = 1},
      on_wheel([this](int clicks) { step_with_click(clicks > 0 ? -1 : 1); }),
      on_press([this](Hold hold) { _swipe = swipe(hold); }),
      part({.inside = {0, 0, 0, PLATE}}, part(Podium{armour_of(mobile()).colour}, {.share = 1})),
      part(
          {.at = {0, -PLATE - 2 + BOB * std::sin(now() * 2 * PI / BOBS)},
           .least = PilotInMobile::SIZE,
           .across = CENTRE,
           .down = END},
          _hero),
      arrow(-1),
      arrow(1),
      part(
          Plate{.rim = 0xffc94a, .body = 0x1c2c6c, .border = 0x4a78d8},
          {.at = {0, -4},
           .least = {400, 56},
           .across = CENTRE,
           .down = END,
           .lay = COLUMN,
           .inside = {14, 5, 14, 7},
           .pack = CENTRE},
          part(Shrinking{caption(sheet.name, 20)}, {.least = {0, 24}}),
          part(Shrinking{caption(sheet.role, 13, 0x93c5fd)}, {.least = {0, 17}})));
}

// `way` is -1 or 1 and serves three times: as the step, as the side, and for the shift. That is 8
// for the left arrow and -8 for the right one, so both move inwards. The number below, counted
// from 1, is that of the mobile it leads to.
Part GarageModal::arrow(int way) {
  return part(
      {.at = {way * -8.0, 0}, .across = way < 0 ? BEGIN : END, .down = CENTRE, .lay = COLUMN, .gap = 2},
      icon_button(BLUE, way < 0 ? Icon::LEFT : Icon::RIGHT, [this, way] { step(way); }),
      caption(format_text("#{}", mobile().next(way).index() + 1), 14));
}

Part GarageModal::telemetry(const MobileSheet& sheet) const {
  // Bonus i takes the icon at ICONS[i]: the fourth gets icon 4 and the sixth icon 3. The length
  // also sets how many bonuses are drawn, so the sheet must have at least six.
  constexpr int ICONS[] = {0, 1, 2, 4, 5, 3};  // in the order of the sheet's bonuses
  const Armour& armour = armour_of(mobile());
  return part(
      Plate{.rim = 0x67e8f9, .body = 0x0c1a33},
      {.lay = COLUMN, .gap = 5, .inside = {12, 8, 12, 10}},
      part(
          {.lay = GRID, .columns = 2, .gap = 6},
          measure({Icon::HEART, 0x34d399}, sheet.health),
          measure({Icon::FUEL, 0xfb923c}, sheet.fuel),
          measure({armour.sign, 0x38bdf8}, sheet.protection),
          measure({Icon::BOLT, 0xfacc15}, sheet.difficulty)),
      caption_from_left("BÔNUS DA SKIN EQUIPADA:", 13, 0xb6c6e2),
      part({.lay = ROW, .gap = 6}, each(std::size(ICONS), [&](size_t i) {
             const Icon icon = BONUS_ICONS[ICONS[i]];
             return part(
                 Slot{.border = icon.colour.mixed(INK, 0.35)},
                 {.least = {74, 24}, .share = 1, .lay = ROW, .gap = 3, .inside = {4, 0, 5, 0}},
                 part(icon, {.least = 18}),
                 part(Shrinking{caption(sheet.bonuses[i], 13), 11}, {.share = 1}));
           })));
}

// The cards share the row's width equally, and none asks for less than 60.
Part GarageModal::dock() {
  return part({.least = {0, 92}, .lay = ROW, .gap = 6}, each(MobileId::all(), [this](MobileId it) {
                return dock_card(it);
              }));
}

Part GarageModal::dock_card(MobileId it) {
  const bool is_chosen = it == mobile();
  const Colour text = is_chosen ? 0xfde047 : 0xe2e8f0;
  PilotAvatarComposer& avatars = _services.avatars;
  // Each picture fills the same frame, so chassis, back item and pilot fit over one another.
  // They're stacked in that order, to keep the back item behind the pilot. A missing one is left
  // out.
  const auto layer = [](const SharedImage& image) {
    return image ? part(Picture{.image = image}, {.least = 1, .across = WHOLE, .down = WHOLE}) : Part();
  };
  // The "SUB" mark goes to each firing domain but AERIAL, so a domain added later would get it as
  // well.
  return part(
      Plate{
          .rim = is_chosen ? 0xfacc15 : 0x6f8fc4,
          .body = is_chosen ? 0x2a4fa8 : 0x14213d,
          .glow = is_chosen ? Colour(0xffe45a) : CLEAR},
      {.least = {60, 0}, .share = 1, .inside = {7, 5, 7, 7}},
      on_tap([this, it] { _services.game.select_character(it); }),
      _has_all ? part(
                     {.at = {0, -1}, .least = {100, 66}, .across = CENTRE, .down = CENTRE},
                     layer(avatars.get_normalized_vehicle_chassis_ui_texture(it, worn())),
                     layer(avatars.get_normalized_vehicle_back_ui_texture(it, worn())),
                     layer(avatars.get_normalized_vehicle_pilot_fg_ui_texture(it, worn())))
               : Part(),
      part({.across = BEGIN, .down = BEGIN}, caption(format_text("#{}", it.index() + 1), 13, text)),
      it->firing_domain != FiringDomain::AERIAL ? part(
                                                      {.across = END, .down = BEGIN, .lay = ROW, .gap = 2},
                                                      part(Icon{Icon::BELOW, 0xf59e0b}, {.least = 18}),
                                                      caption("SUB", 13, 0xfbbf24))
                                                : Part(),
      part(
          {.least = {0, 16}, .across = WHOLE, .down = END},
          part(Shrinking{caption(it->short_name, 14, text)}, {.across = WHOLE})));
}
