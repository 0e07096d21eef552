#include "menu/player_board.h"

#include "avatar/item_motion.h"
#include "kit/buttons.h"
#include "kit/pills.h"
#include "kit/safe_area.h"

namespace {

constexpr Seconds COMES_IN = 0.35;
constexpr double PANEL_WIDTH = 620;

const Picture LOGO = {"src/assets/ui/hd_theme/tmx_orvalis_winged_logo.png"},
              SWORDS = {"src/assets/ui/menu_korva/icon_cta_swords.png"},
              CLOUD = {"src/assets/backgrounds/cloud.png"};

struct Sky {
  void paint(Painter p) const {
    p.draw(Box{.fill = {0x0f5ac8, 0xa8e6ff}});
    const Vec size = p.size();
    const auto cloud = [&](double x, double y, double width, double alpha) {
      p.faded(alpha).draw(CLOUD, engine::around({size.x * x, size.y * y}, {width, width * 0.5}));
    };
    cloud(0.06, 0.4, 240, 0.35), cloud(0.5, 0.28, 300, 0.3);
    cloud(0.12, 0.95, 520, 0.9), cloud(0.5, 1, 640, 0.9), cloud(0.9, 0.96, 560, 0.9);
  }
};

struct Islet {  // a piece of the battlefield, on which the mobile stands
  void paint(Painter p) const {
    const Vec size = p.size();
    // Its edge from the left to the right, between a flat top and a belly that hangs in steps.
    const auto edge = [&](double inset, double top, double depth, double rough) {
      std::vector<Vec> edge;
      for (int i = 0; i <= 40; ++i) {
        const double part = i / 40.0, belly = std::pow(std::sin(part * PI), 0.7);
        const double tooth = std::sin(i * 1.9) * 0.6 + std::sin(i * 0.83 + 1) * 0.4;
        edge.push_back({inset + part * (size.x - 2 * inset), top + belly * (depth + tooth * rough)});
      }
      return edge;
    };
    std::vector<Vec> rock = edge(12, 16, size.y - 34, 9);
    p.fill(rock, {0xb4744a, 0x4b2b4a});
    p.line(rock, {.colour = INK, .width = 5, .round = true});
    p.line(edge(40, 26, size.y - 74, 7), {.colour = {0xe0a070, 0.35}, .width = 4, .round = true});

    std::vector<Vec> turf = edge(4, 14, 20, 5);
    for (int i = 0; i <= 10; ++i)
      turf.push_back({size.x - 4 - (size.x - 8) * i / 10, 10 - std::sin(i * PI / 10) * 6});
    p.fill(turf, {0xa6ec52, 0x3f9f22});
    p.line(turf, {.colour = INK, .width = 4, .closed = true, .round = true});
  }
};

Part layer(const SharedImage& image, const Place& place) {
  return image ? part(Picture{.fit = Picture::STRETCH, .image = image}, place) : Part();
}

}  // namespace

PlayerBoard::PlayerBoard(const Services& services)
    : _services(services), _missions(services), _closet(services) {
  listen(_closet->changed, [this] { _dressing = dress(); });
}

void PlayerBoard::entered() {
  _dressing = dress();
  after(0.1, [this] { _services.sound.play_menu_bgm("main_menu"); }, REAL);  // the picture comes first
}

std::vector<std::string> PlayerBoard::pictures(int level) {
  return {
      LOGO.path, CLOUD.path, COIN.path, GEM.path, Ranks::get_medallion_res_path(level), CLOSED_CHEST.path};
}

// The pilot

PlayerBoard::Seat PlayerBoard::wanted() const {
  return {_services.game.profile().selected_character, _closet->outfit()};
}

Task PlayerBoard::dress() {
  const Seat seat = wanted();
  co_await _services.avatars.prepare({{seat.mobile, seat.worn}});
  if (!_seat || _seat->mobile != seat.mobile) _came_at = now();
  _seat = seat;
}

void PlayerBoard::turn(int by) {
  const auto all = MobileId::all();
  const int count = MobileId::COUNT, at = _services.game.profile().selected_character.index();
  _services.game.select_character(all[size_t((at + by + count) % count)]);
  _services.sound.play_click();
  _dressing = dress();
}

Part PlayerBoard::pilot_in_mobile() const {
  if (!_seat) return {};
  PilotAvatarComposer& avatars = _services.avatars;
  const auto& [mobile, worn] = *_seat;
  const double breath = std::sin(now() * 2.4);
  Place whole = exactly({0, 0, 460, 340}), pilot = whole, back = whole;
  pilot.at.y = back.at.y = float(breath * 1.5);
  if (const auto moves =
          ItemMotion::create_item_physics_material(worn.back, Cosmetics::has_legendary_item(worn)))
    back = moves->on(back);
  return part(
      {.least = {460, 340}, .scale = back_out((now() - _came_at) / COMES_IN), .pivot = {0.5, 0.92}},
      layer(avatars.get_normalized_vehicle_chassis_ui_texture(mobile, worn), whole),
      layer(avatars.get_normalized_vehicle_back_ui_texture(mobile, worn), back),
      layer(avatars.get_normalized_vehicle_pilot_fg_ui_texture(mobile, worn), pilot));
}

// The board

Part PlayerBoard::picture() {
  const auto tab = [this](const char* text, bool closet) {
    return choice(GOLD, text, _shows_closet == closet, [this, closet] {
      _shows_closet = closet;
      _services.sound.play_click();
    });
  };
  return part(
      Sky{},
      {},
      part(
          SafeAreaHelper::apply_safe_margins_to_container({.lay = COLUMN, .gap = 14}, size(), safe(), 4),
          top_bar(),
          part(
              {.share = 1, .lay = ROW, .gap = 16},
              stage(),
              part(
                  {.least = {PANEL_WIDTH, 0}, .lay = COLUMN, .gap = 8},
                  part({.lay = ROW, .gap = 8}, tab("MISSÕES", false), tab("GUARDA-ROUPA", true)),
                  part({.share = 1}, _shows_closet ? Part(_closet) : Part(_missions))))));
}

Part PlayerBoard::top_bar() {
  const GlobalGame& game = _services.game;
  return part(
      {.least = {0, 68}, .lay = ROW, .gap = 12},
      part(LOGO, {.least = {190, 66}}),
      level_pill(game.profile().progress()),
      part({.share = 1}),
      part({.down = CENTRE}, coins_pill(game.coins())),
      part({.down = CENTRE}, gems_pill(game.gems())));
}

Part PlayerBoard::stage() {
  const GlobalGame& game = _services.game;
  const auto arrow = [this](const char* sign, int by) {
    return part({.least = {56, 48}}, button(BLUE, sign, [this, by] { turn(by); }));
  };
  return part(
      {.share = 1, .lay = COLUMN, .gap = 10, .pack = END},
      part(
          {.least = {460, 420}, .across = CENTRE},
          part(Islet{}, {.at = {0, 0}, .least = {430, 120}, .across = CENTRE, .down = END}),
          part({.at = {0, -77}, .across = CENTRE, .down = END}, pilot_in_mobile())),
      part(
          {.lay = ROW, .gap = 10, .pack = CENTRE},
          arrow("◀", -1),
          part(
              Plate{.rim = 0xffc94a, .body = 0x1c2c6c, .border = 0x4a78d8},
              {.least = {280, 48}, .inside = {16, 4, 16, 6}},
              caption(game.profile().selected_character->name, 20)),
          arrow("▶", 1)),
      caption(format_text("{} troféus • {} combates", game.trophies(), game.profile().matches_played), 16),
      part({.across = CENTRE}, action(GOLD, SWORDS, "ASSISTIR", [this] {
             _services.sound.play_click();
             _services.screens.change_scene_smooth(Scene::BATTLE_ARENA);
           })));
}
