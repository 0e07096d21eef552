/*
 * Lets the player leaf through a ring of mobiles and reports the one on show when it's confirmed.
 * The dialog hangs on one index, _at: arrows, wheel, drag, numbered tiles and the random key all
 * change it through show(), and the panels about the mobile read it when they're drawn. show()
 * also notes the way and the time, from which stage() works out how the pilot slides in. Leafing
 * changes nothing in the profile: the choice leaves through the chosen signal, and the screen that
 * opened the dialog stores it and closes the dialog.
 */
#include "lobby/mobile_picker.h"

#include "kit/backdrops.h"
#include "kit/buttons.h"
#include "kit/ornaments.h"
#include "kit/weapon_icons.h"

namespace {

constexpr Vec LEAST = {1020, 596}, MOST = {1436, 656};
constexpr double SIDE = 304;  // as wide is the column on either side
constexpr Seconds SLIDE = 0.16;
constexpr float FINGER_STEP = 38, MOUSE_STEP = 42;  // how far a drag goes for one mobile

struct CarouselEntry {
  MobileId mobile;
  const char* theme_tag;
};
// The order here is the order of leafing and gives the numbers on the tiles. It's independent of
// the order of MobileId, since entries are found by their id.
constexpr CarouselEntry CAROUSEL[] = {
    {"toy_soldier", "🎖️ BRINQUEDO"},
    {"cosmic_goalie", "⚽ COSMOS"},
    {"energy_monk", "🧘 ENERGIA"},
    {"light_dancer", "💃 LUZ"},
    {"toy_engineer", "⛏️ ESCAVAÇÃO"},
    {"time_traveler", "⏳ TEMPO"},
    {"noir_detective", "🕵️ NOIR"},
    {"sky_diver", "🪂 VENTO"},
    {"plant_biologist", "🌱 BOTÂNICA"},
    {"shadow_hunter", "🌑 SOMBRAS"}};
constexpr int COUNT = std::size(CAROUSEL);
// Compares only the number of entries, so each mobile must still be listed exactly once by hand.
static_assert(COUNT == MobileId::COUNT);

struct ClassMeta {
  const char* badge;
  Colour colour;
  const char *passive, *description;
};
constexpr ClassMeta CLASSES[] = {  // by ArmorCategory
    {"⚙️ CLASSE MECÂNICA",
     0x93c5fd,
     "✨ Passiva: Blindagem Pesada (-15% Dano Laser)",
     "Chassi reforçado em aço pesado com redução nativa contra feixes de laser."},
    {"🛡️ CLASSE ESCUDO",
     0x7dd3fc,
     "✨ Passiva: Escudo Regenerativo (300 Máx | +50/T)",
     "Inicia o combate com 300 de Escudo de Energia e regenera +50 por turno."},
    {"🌿 CLASSE BIÔNICA",
     0x86efac,
     "✨ Passiva: Regeneração Vital (+35 HP/Turno)",
     "Estrutura viva capaz de restaurar +35 HP automaticamente a cada turno."}};

// The category serves directly as an index, so CLASSES needs an entry for each category, in the
// same order.
const ClassMeta& class_of(MobileId mobile) {
  return CLASSES[size_t(mobile->category)];
}

// One row of the panel: part() says how full the gauge is, from 0 to 1, and text() writes the
// value beside it. Both get the same definition.
struct Attribute {
  const char* title;
  Icon icon;
  double (*part)(const MobileDefinition&);
  std::string (*text)(const MobileDefinition&);
};
// Each gauge is measured against a fixed full value: 900 health of 1200 fills 0.75, and more than
// 1200 stays at 1. The lower bounds keep a weak mobile's gauge from looking empty. Attack goes by
// the third weapon alone.
const Attribute ATTRIBUTES[] = {
    {"VIDA",
     {Icon::HEART, 0x4ade80},
     [](auto& it) { return std::clamp(it.health / 1200, 0.12, 1.0); },
     [](auto& it) { return format_text("{} HP", int(it.health)); }},
    {"ATAQUE",
     {Icon::SWORD, 0xfbbf24},
     [](auto& it) { return std::clamp(it.weapons[2].damage / 650, 0.2, 1.0); },
     [](auto& it) {
       // The word changes at 575 damage, apart from the gauge, which is full only at 650: 574
       // reads "MÉDIO", 575 reads "ALTO".
       return format_text(
           "{} SS ({})", int(it.weapons[2].damage), it.weapons[2].damage < 575 ? "MÉDIO" : "ALTO");
     }},
    {"DEFESA",
     {Icon::SHIELD, 0x38bdf8},
     [](auto& it) { return it.max_shield > 0 ? 0.88
                           : it.hp_regen > 0 ? 0.78
                                             : 0.84; },
     [](auto& it) {
       // Tests shield before regeneration, in the same order as the gauge above, so that bar and
       // text speak of the same trait. The bar there has one fixed length for each kind and
       // doesn't grow with the amount.
       return it.max_shield > 0 ? format_text("{} ESCUDO", int(it.max_shield))
              : it.hp_regen > 0 ? format_text("+{} HP/TURNO", int(it.hp_regen))
                                : "BLINDADO -15%";
     }},
    {"MOBILIDADE",
     {Icon::FUEL, 0xc084fc},
     [](auto& it) { return std::clamp(it.fuel / 130, 0.15, 1.0); },
     [](auto& it) { return format_text("{} COMBUST.", int(it.fuel)); }}};

constexpr const char* ELEMENTS[] = {"💥 Explosão", "🔦 Laser", "⚡ Elétrico", "☄️ Impacto"};  // by DamageType

// The first piece that isn't free stands for the whole outfit, looked for in the order head, body,
// back, face. Someone with a bought back and face sees only the back named. If all four are free,
// the standard uniform is named.
std::string skin_summary(const AvatarLoadout& worn) {
  for (const AvatarItemId item : {worn.head, worn.body, worn.back, worn.face}) {
    if (item->free()) continue;
    const std::string rarity = name_of(item->rarity), small = lower_case(rarity);
    // Keeps the first letter large and takes the rest from the small version, so "ÉPICO" becomes
    // "Épico". Cutting after one byte would split the É. The rarity's name mustn't be empty, and
    // lower_case() must keep the number of bytes, as one cut serves both strings.
    const size_t first = uint8_t(rarity[0]) < 0x80 ? 1 : 2;  // a letter with an accent takes two bytes
    return format_text(
        "✨ Conjunto Equipado: {} ({})", item->name, rarity.substr(0, first) + small.substr(first));
  }
  return "✨ Conjunto Equipado: Uniforme Cadete (Padrão)";
}

Text paragraph(std::string text, int lines, double size = 14) {
  return {
      .text = std::move(text),
      .size = size,
      .colour = 0xdbeafe,
      .outline = 1,
      .across = BEGIN,
      .down = BEGIN,
      .lines = lines};
}

// Sets the direction and the inner margins itself, so whatever a caller gives for these two is
// overwritten. The other fields of the place are kept.
Part box(Colour border, Place place, inside::Content auto&&... content) {
  place.lay = COLUMN;
  place.inside = {10, 7, 10, 7};
  return part(Slot{.border = border}, place, std::forward<decltype(content)>(content)...);
}

}  // namespace

// The pilot gets a function and not a fixed mobile, so it can ask for the one on show after each
// step without being told.
MobilePicker::MobilePicker(const Services& services, Purpose purpose)
    : _services(services), _purpose(purpose), _pilot(services.avatars, [this] {
        return PilotInMobile::Rider{mobile(), _services.game.get_equipped_avatar()};
      }) {
  const Profile& profile = services.game.profile();
  const MobileId now = purpose == FIRST ? profile.selected_character : profile.get_secondary_character();
  // The distance from the start of the table is the index. The mobile must be in the carousel:
  // otherwise find gives the end, and _at would be COUNT, one past the last entry that
  // about_class() may read.
  _at = int(std::ranges::find(CAROUSEL, now, &CarouselEntry::mobile) - CAROUSEL);
}

void MobilePicker::entered() {
  Modal::entered();
  _preparing = prepare_all();
}

// So that no picture comes late while the player leafs through them.
Task MobilePicker::prepare_all() {
  std::vector<PilotAvatarComposer::Seat> all;
  // Counts from the mobile on show, so that one stands first in the list and its neighbours to the
  // right come next.
  for (int i = 0; i < COUNT; ++i) all.push_back({mobile(i), _services.game.get_equipped_avatar()});
  co_await _services.avatars.prepare(all);
}

// Gives the mobile so many places further round the ring without moving there. COUNT is added
// because % keeps the sign: from 0, a step of -1 gives (0 - 1 + 10) % 10 = 9. It works down to
// -COUNT.
MobileId MobilePicker::mobile(int further) const {
  return CAROUSEL[(_at + further + COUNT) % COUNT].mobile;
}

// Every change of _at after the constructor comes through here, so the slide starts anew each
// time. The index may lie one round outside the ring: -1 becomes 9 and 10 becomes 0.
void MobilePicker::show(int at, int way) {
  _at = (at + COUNT) % COUNT;
  _way = way;
  _came_at = now();
}
void MobilePicker::step(int way) {
  show(_at + way, way);
}
void MobilePicker::step_with_click(int way) {  // keys click by themselves
  _services.sound.play_click();
  step(way);
}
// The way follows the numbers and not the ring: from 9 to 0 the pilot comes in as if leafing back,
// though 0 is also the next one.
void MobilePicker::jump(int to) {  // takes no short cut past the end
  show(to, to > _at ? 1 : -1);
}
// Goes on by at least one place and by less than a full round, so the mobile on show isn't drawn
// again. With _at = 7 and a pick of 5 it lands on 13 % 10 = 3.
void MobilePicker::roll() {
  jump((_at + 1 + _services.random.pick(COUNT - 1)) % COUNT);
}

// A long drag takes one step for each stretch. To the right it leads to the mobile before.
Task MobilePicker::follow_drag(Hold hold) {
  const float stretch = hold.by() == MOUSE ? MOUSE_STEP : FINGER_STEP;
  // Where the last step was taken, measured from the start of the drag.
  float from = 0;
  while (hold.on()) {
    co_await next_frame();
    const float moved = hold.moved().x - from;
    if (std::abs(moved) < stretch) continue;
    // The next stretch is counted from where the pointer is now. A finger that moves 90 within one
    // frame makes one step, not two, and needs another 38 for the next.
    from += moved;
    step_with_click(moved > 0 ? -1 : 1);
  }
}

// What one sees

Part MobilePicker::picture() {
  // The confirming key asks for the mobile at the moment of the tap, not when the window is built.
  return window(
      {.title = _purpose == FIRST ? "ESCOLHER MOBILE" : "ESCOLHER 2º MOBILE (TAG)",
       .least = LEAST,
       .most = MOST},
      part(
          {.lay = ROW, .gap = 12},
          part({.least = {SIDE, 0}, .lay = COLUMN, .gap = 8}, about_class(), attributes(), bonuses()),
          part(
              {.share = 1, .lay = COLUMN, .gap = 8},
              stage(),
              action(
                  GREEN,
                  {Icon::CHECK, _purpose == FIRST ? "EQUIPAR MOBILE" : "EQUIPAR 2º MOBILE"},
                  [this] { chosen(mobile()); }),
              part(
                  {.lay = ROW, .gap = 8},
                  part({.share = 1}, button(BLUE, "🎲  ALEATÓRIO", [this] { roll(); })),
                  part({.share = 1}, back_button({Icon::CROSS, "FECHAR"}, [this] { closed(); })))),
          weapons()));
}

Part MobilePicker::about_class() const {
  const ClassMeta& mobile_class = class_of(mobile());
  return box(
      mobile_class.colour,
      {.least = {0, 232}, .gap = 3},
      part(
          {.lay = ROW, .gap = 6},
          part(yielding(caption_from_left(mobile_class.badge, 15, mobile_class.colour)), {.share = 1}),
          caption(CAROUSEL[_at].theme_tag, 13)),
      part(paragraph(mobile_class.passive, 1, 13), {.least = {0, 20}}),
      part(paragraph(mobile_class.description, 3), {.least = {0, 40}}),
      part(paragraph(mobile()->desc, 8), {.share = 1}));
}

Part MobilePicker::attributes() const {
  return box(
      0x60a5fa, {.share = 1, .gap = 4}, each(ATTRIBUTES, [this](const Attribute& it) {
        return part(
            {.share = 1, .lay = COLUMN, .gap = 5, .pack = CENTRE},
            part(
                {.lay = ROW, .gap = 6},
                part(it.icon, {.least = 20}),
                part(caption_from_left(it.title, 15), {.share = 1}),
                caption(it.text(*mobile()), 15, it.icon.colour.mixed(WHITE, 0.32))),
            part(
                Gauge{.part = it.part(*mobile()), .colour = it.icon.colour, .parts = 8}, {.least = {0, 12}}));
      }));
}

// They belong to the pilot, so they're the same for all mobiles.
Part MobilePicker::bonuses() const {
  // The values must stand in the order of BONUS_ICONS, as the two are joined by index in the grid
  // below.
  const AvatarLoadout& worn = _services.game.get_equipped_avatar();
  const LoadoutStats stats = Cosmetics::calculate_loadout_stats(worn);
  const std::string values[] = {
      format_text("+{}%", stats.attack_pct),
      format_text("+{}%", stats.defense_pct),
      format_text("+{} HP", stats.hp_bonus),
      format_text("+{}%", stats.delay_bonus)};
  return box(
      0xfacc15,
      {.gap = 4},
      caption_from_left("👑 BÔNUS DE SKIN (PILOTO)", 15, 0xfde047),
      part(
          {.lay = GRID, .columns = 4, .gap = 4},
          each(
              4,
              [&](int i) {
                return part(
                    {.across = WHOLE, .lay = ROW, .gap = 3, .pack = CENTRE},
                    part(BONUS_ICONS[i], {.least = 18}),
                    caption(values[i], 13));
              })),
      part(paragraph(skin_summary(worn), 2), {.least = {0, 36}}));
}

// The wheel passes its clicks on with the sign turned, and the number of clicks goes into _way
// too. Two clicks step by -2, and the pilot then starts 56 to the left instead of 28.
Part MobilePicker::stage() {
  // Is 0 when the mobile arrives and 1 after 0.16 seconds, then goes on growing, so the easing
  // functions must rest at their end value beyond 1. At 0 the pilot stands 28 to the side it comes
  // from and is drawn at 0.93 of its size.
  const double slide = (now() - _came_at) / SLIDE;
  const ClassMeta& mobile_class = class_of(mobile());
  return part(
      Plate{.rim = 0xfde047, .body = 0x123a94, .border = 0xb45309},
      {.share = 1, .inside = {10, 10, 10, 8}},
      on_wheel([this](int clicks) { step_with_click(-clicks); }),
      on_press([this](Hold hold) { follow_drag(hold); }),
      part(Podium{mobile_class.colour}, {.inside = {0, 0, 0, 44}, .scale = 1}),
      part(
          {.at = {28 * _way * (1 - cubic_out(slide)), -30},
           .least = PilotInMobile::SIZE * 0.9,
           .across = CENTRE,
           .down = END,
           .scale = mix(0.93, 1, back_out(slide)),
           .pivot = {0.5, 0.9}},
          _pilot),
      part(
          {.down = BEGIN, .lay = COLUMN, .gap = 2},
          caption(format_text("{}  {}/{}", upper_case(mobile()->name), _at + 1, COUNT), 23),
          yielding(caption(upper_case(mobile()->role_subtitle), 14, mobile_class.colour))),
      arrow(-1),
      arrow(1),
      dots());
}

// Beneath each arrow stands the name of the mobile it leads to. mobile() wraps, so both arrows
// work at either end of the row.
Part MobilePicker::arrow(int way) {
  return part(
      {.across = way < 0 ? BEGIN : END, .down = CENTRE, .lay = COLUMN, .gap = 4},
      part(
          {.across = CENTRE},
          icon_button(GOLD, way < 0 ? Icon::LEFT : Icon::RIGHT, [this, way] { step(way); })),
      caption(mobile(way)->short_name, 14));
}

Part MobilePicker::dots() {
  // The tile of the mobile on show takes no tap, as a jump to the same place would make the pilot
  // slide in again for nothing.
  return part(
      {.least = {0, 48}, .down = END, .lay = ROW, .gap = 0, .pack = CENTRE}, each(COUNT, [this](int i) {
        return part(
            {.share = 1, .inside = {2, 8, 2, 6}},
            on_tap(when(i != _at, [this, i] { jump(i); })),
            part(
                Slab{_at == i ? GOLD : NAVY, 9, 3},
                {.inside = {0, 0, 0, 4}},
                caption(std::to_string(i + 1), 14)));
      }));
}

// Shows exactly three weapons, so each mobile must define at least that many. The third is the one
// that attributes() measures as attack.
Part MobilePicker::weapons() const {
  struct Card {
    const char* title;
    Colour colour;
  };
  constexpr Card TITLES[] = {{"TIRO 1", 0xfde047}, {"TIRO 2", 0x7dd3fc}, {"⭐ SUPER SS", 0xe9a8ff}};
  return part(
      {.least = {SIDE, 0}, .lay = COLUMN, .gap = 8}, each(3, [&](int i) {
        const WeaponDefinition& weapon = mobile()->weapons[size_t(i)];
        // The caption is kept in a variable because it must be changed before it's placed: a long
        // weapon name may run over two lines.
        Text name = caption_from_left(upper_case(weapon.weapon_name), 15, TITLES[i].colour);
        name.lines = 2;
        return part(
            Plate{.rim = TITLES[i].colour},
            {.share = 1, .lay = ROW, .gap = 8, .inside = {10, 9, 10, 9}},
            part(
                {.least = {74, 0}, .lay = COLUMN, .gap = 4, .pack = CENTRE},  // as wide as the last title
                part(WeaponIcon{weapon.effect}, {.least = 64, .across = CENTRE}),
                caption(TITLES[i].title, 13, TITLES[i].colour)),
            part(
                {.share = 1, .lay = COLUMN, .gap = 3},
                name,
                part(paragraph(weapon.weapon_desc, 4), {.share = 1}),
                yielding(caption_from_left(
                    format_text(
                        "💥 {}  ⏳ {}  {}",
                        int(weapon.damage),
                        weapon.delay,
                        ELEMENTS[size_t(weapon.damage_type)]),
                    13))));
      }));
}
