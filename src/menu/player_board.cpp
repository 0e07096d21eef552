/*
 * Builds the opening screen: a bar with level and money, the pilot on his islet, and a panel that
 * holds either the missions or the closet. The pilot's outfit comes from the closet, so what is
 * tried on there shows on the stage too. The chosen mobile goes straight to the game, and play()
 * readies the next match there before it asks for the battle scene.
 */
#include "menu/player_board.h"

#include "kit/backdrops.h"
#include "kit/pills.h"
#include "kit/safe_area.h"

namespace {

constexpr double PANEL_WIDTH = 620;

struct Islet {  // a piece of the battlefield, on which the mobile stands
  void paint(Painter p) const {
    const Vec size = p.size();
    // Its edge from the left to the right, between a flat top and a belly that hangs in steps.
    const auto edge = [&](double inset, double top, double depth, double rough) {
      std::vector<Vec> edge;
      // The belly is 0 at both ends and 1 in the middle, so the edge meets its flat top at the
      // sides; the power of 0.7 makes those sides steeper. The teeth come from fixed sines between
      // -1 and 1, so the shape is the same at each paint.
      for (int i = 0; i <= 40; ++i) {
        const double part = i / 40.0, belly = std::pow(std::sin(part * PI), 0.7);
        const double tooth = std::sin(i * 1.9) * 0.6 + std::sin(i * 0.83 + 1) * 0.4;
        edge.push_back({inset + part * (size.x - 2 * inset), top + belly * (depth + tooth * rough)});
      }
      return edge;
    };
    // On an islet 120 high the rock hangs to at most 16 + 86 + 9 = 111, which leaves room for the
    // thick outline.
    std::vector<Vec> rock = edge(12, 16, size.y - 34, 9);
    p.fill(rock, {0xb4744a, 0x4b2b4a});
    p.line(rock, {.colour = INK, .width = 5, .round = true});
    p.line(edge(40, 26, size.y - 74, 7), {.colour = {0xe0a070, 0.35}, .width = 4, .round = true});

    // The turf's lower edge runs from left to right; the loop then goes back along a top that
    // arches by 6, so the points make one closed outline.
    std::vector<Vec> turf = edge(4, 14, 20, 5);
    for (int i = 0; i <= 10; ++i)
      turf.push_back({size.x - 4 - (size.x - 8) * i / 10, 10 - std::sin(i * PI / 10) * 6});
    p.fill(turf, {0xa6ec52, 0x3f9f22});
    p.line(turf, {.colour = INK, .width = 4, .closed = true, .round = true});
  }
};

}  // namespace

// The pilot's callback uses _closet, so _closet must stay declared before _pilot: members are
// built in that order and destroyed in reverse.
PlayerBoard::PlayerBoard(const Services& services)
    : _services(services), _missions(services), _closet(services), _pilot(services.avatars, [this] {
        return PilotInMobile::Rider{_services.game.profile().selected_character, _closet->outfit()};
      }) {}

void PlayerBoard::entered() {
  after(
      0.1, [this] { _services.sound.play_menu_bgm("main_menu"); }, REAL);  // the picture comes first
}

std::vector<std::string> PlayerBoard::pictures(int level) {
  return {
      LOGO.path, Sky::CLOUD, COIN.path, GEM.path, Ranks::get_medallion_res_path(level), CLOSED_CHEST.path};
}

void PlayerBoard::turn(int by) {
  const auto all = MobileId::all();
  const int count = MobileId::COUNT, at = _services.game.profile().selected_character.index();
  // Adding count keeps the sum from going below zero, since % keeps the sign in C++: with 10
  // mobiles, one back from the first is (0 - 1 + 10) % 10 = 9, the last.
  _services.game.select_character(all[size_t((at + by + count) % count)]);
}

// Against a bot, until there is a lobby to meet others.
void PlayerBoard::play() {
  _services.game.setup_lobby_roster(1, true);
  _services.game.next_match.selected_map = "random";
  _services.screens.change_scene_smooth(Scene::BATTLE_ARENA);
}

Part PlayerBoard::picture() {
  // Both panels are members and live on while hidden, so the stage can ask the closet for the
  // outfit even when the missions show.
  const auto tab = [this](const char* text, bool closet) {
    return choice(GOLD, text, _shows_closet == closet, [this, closet] { _shows_closet = closet; });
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
  const auto arrow = [this](Icon::Kind way, int by) {
    return icon_button(BLUE, way, [this, by] { turn(by); });
  };
  return part(
      {.share = 1, .lay = COLUMN, .gap = 10, .pack = END},
      part(
          {.least = {460, 420}, .across = CENTRE},
          part(Islet{}, {.at = {0, 0}, .least = {430, 120}, .across = CENTRE, .down = END}),
          part({.at = {0, -77}, .least = PilotInMobile::SIZE, .across = CENTRE, .down = END}, _pilot)),
      part(
          {.lay = ROW, .gap = 10, .pack = CENTRE},
          arrow(Icon::LEFT, -1),
          part(
              Plate{.rim = 0xffc94a, .body = 0x1c2c6c, .border = 0x4a78d8},
              {.least = {280, 48}, .inside = {16, 4, 16, 6}},
              caption(game.profile().selected_character->name, 20)),
          arrow(Icon::RIGHT, 1)),
      caption(format_text("{} troféus • {} combates", game.trophies(), game.profile().matches_played), 16),
      part({.across = CENTRE}, action(GOLD, {SWORDS, "JOGAR"}, [this] { play(); })));
}
