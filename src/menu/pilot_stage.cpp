/*
 * Draws the pilot in his mobile before a bright sky, with his portrait and name, and separately
 * builds the gauges of his outfit's bonuses. Both figures ask the game through callbacks for what
 * to show, so the arrows need only change the selected character there. The picture is laid out
 * from the widget's size and the clock, while outfit_gauges() is a free function that reads the
 * game it's handed.
 */
#include "menu/pilot_stage.h"

#include "engine/controls.h"
#include "kit/backdrops.h"
#include "kit/gender_key.h"
#include "kit/light.h"
#include "kit/ornaments.h"
#include "menu/art_frame.h"
#include "menu/islet.h"

namespace {

struct Daylight {  // in which he stands
  // Clouds and glows are placed by shares of the size, so the sky fits a widget of any shape. The
  // three shafts start together 20 above the top edge and end at 10, 50 and 90 percent of the
  // width.
  void paint(Painter p) const {
    const Vec size = p.size();
    p.draw(Box{.fill = {0x0f56c4, 0x9fe2ff}});
    for (const auto& [at, width] :
         {std::pair(Vec(0.02, 0.34), 0.7), {Vec(1, 0.52), 0.8}, {Vec(0.3, 0.97), 1.3}})
      p.faded(0.75).draw(Picture{Sky::CLOUD}, around(size * at, Vec(1, 0.5) * (width * size.x)));
    const Painter glows = p.glowing();
    for (const double to : {0.1, 0.5, 0.9})
      shine(
          glows,
          {size.x * 0.5, -20},
          {size.x * to, size.y * 0.9},
          size.x * 0.5,
          {0xfff3c4, 0.26},
          {0xfff3c4, 0.0});
    shine_around(glows, size * Vec(0.5, 0.5), size * Vec(0.6, 0.42), {0xfff3c4, 0.28});
  }
};

struct Bonus {
  const char* name;
  double share;       // of the gauge
  std::string value;  // beside it
};

}  // namespace

PilotStage::PilotStage(const Services& services)
    : _services(services),
      _pilot(
          services.avatars,
          [this] {
            const GlobalGame& game = _services.game;
            return PilotInMobile::Rider{game.profile().selected_character, game.get_equipped_avatar()};
          }),
      _portrait(services.avatars, [this] { return _services.game.get_equipped_avatar(); }) {}

void PilotStage::turn(int by) {
  _services.game.select_character(_services.game.profile().selected_character.next(by));
}

Part PilotStage::picture() {
  constexpr double PLATE = 64, HANGS = 103;  // how high the name stands, and how deep the islet reaches down
  constexpr double BOB_HEIGHT = 2.5, BOB_TIME = 2.8;
  const Vec room = size();
  // The tighter of two scales: the height above the name must hold the mobile and the islet's
  // depth, the width must hold the islet with 22 to spare.
  const double fits =
      std::min<double>((room.y - PLATE) / (PilotInMobile::GROUND + HANGS), room.x / (Islet::SIZE.x + 22));
  // In a very small room the scale stays at 0.4, even if the scene then runs over its space; in a
  // large one it stops at 1.1.
  const double scale = std::clamp(fits, 0.4, 1.1);
  const double bob = BOB_HEIGHT * std::sin(now() * 2 * PI / BOB_TIME);
  // The foot stands so high that the scaled islet ends at the name plate: a room 600 high at scale
  // 1 gives 600 - 64 - 103 = 433, give or take the 2.5 of the bobbing.
  const Vec foot = {room.x / 2, room.y - PLATE - HANGS * scale + bob};
  return part(
      Daylight{},
      {},
      part(
          Particles{
              .amount = 24,
              .life = 7.5,
              .already = 7.5,
              .area = room,
              .pull = {0, -3.5},
              .direction = -PI / 2,
              .spread = PI / 4,
              .speed = {4, 12},
              .size = {2, 4.5},
              .colours = {{0xfff5cc, 0.0}, {0xfff5cc, 0.9}, {0xfff5cc, 0.0}},
              .picture = puff(),
              .glowing = true},
          {}),
      scenery(on_islet({}, _pilot, foot, scale)),
      part({.at = {8, 8}, .across = BEGIN, .down = BEGIN}, gender_key(_services.game)),
      part(
          Plate{.rim = 0xffc94a, .body = 0x2f6ad8},
          {.at = {-8, 8}, .least = 76, .across = END, .down = BEGIN, .inside = 6},
          part({.clips = true}, part({.scale = 1.45, .pivot = {0.5, 0.02}}, _portrait))),
      name_plate());
}

Part PilotStage::name_plate() {
  const auto arrow = [this](Icon::Kind way, int by) {
    return icon_button(BLUE, way, [this, by] { turn(by); });
  };
  return part(
      {.least = {0, 48}, .across = WHOLE, .down = END, .lay = ROW, .gap = 6, .inside = {8, 0, 8, 8}},
      arrow(Icon::LEFT, -1),
      part(
          Plate{.rim = 0xffc94a, .body = 0x1c2c6c, .border = 0x4a78d8},
          {.least = {0, 44}, .share = 1, .down = CENTRE, .inside = {5, 4, 5, 6}},
          Shrinking{
              caption("MOBILE: " + upper_case(_services.game.profile().selected_character->short_name), 18),
              11}),
      arrow(Icon::RIGHT, 1));
}

Part outfit_gauges(const GlobalGame& game) {
  const LoadoutStats stats = Cosmetics::calculate_loadout_stats(game.get_equipped_avatar());
  // The bonus is part of the total: 1000 and 50 show as "1050 (+50)" and fill 1050 / 1400 = 0.75.
  // From 1400 up the total is its own measure, so the gauge is just full.
  const int health = int(game.profile().selected_character->health) + stats.hp_bonus;
  const auto percent = [](const char* name, double least, double each, int bonus) {
    // The clamp leaves a stub of 18 percent and stops at full, while the text keeps the true
    // bonus. With 24 and 1.4, +20 gives 52 percent, and -10 gives 10, raised to 18.
    return Bonus{name, std::clamp(least + each * bonus, 18.0, 100.0) / 100, format_text("{:+}%", bonus)};
  };
  const Bonus bonuses[] = {
      // in the order of BONUS_ICONS
      percent("ATAQUE", 24, 1.4, stats.attack_pct),
      percent("DEFESA", 24, 1.4, stats.defense_pct),
      {"VIDA",
       health / std::max(1400.0, double(health)),
       stats.hp_bonus ? format_text("{} ({:+})", health, stats.hp_bonus) : format_text("{} HP", health)},
      percent("DELAY", 20, 2, stats.delay_bonus),
      percent("ESCAVAÇÃO", 20, 1.5, stats.dig_pct),
      percent("POPULARIDADE", 22, 1.4, stats.popularity_pct)};
  return part(
      Slot{},
      {.lay = GRID, .columns = 2, .gap = 8, .inside = {9, 6, 9, 10}},
      each(std::size(bonuses), [&](size_t number) {
        const Bonus& bonus = bonuses[number];
        // Colours are found by place alone, so a bonus added or moved above needs the same change
        // in BONUS_ICONS.
        const Colour colour = BONUS_ICONS[number].colour;
        return part(
            {.share = 1, .lay = COLUMN, .gap = 3},
            part(
                {.lay = ROW, .gap = 4},
                part(caption_from_left(bonus.name, 13), {.share = 1}),
                caption(bonus.value, 13, colour.mixed(WHITE, 0.35))),
            part(Gauge{bonus.share, colour, 8}, {.least = {0, 11}}));
      }));
}
