/*
 * Shows the whole game, a page of pills and badges, and the passage between two screens. Each
 * sample builds its objects once and returns a function that makes the picture from them, holding
 * them by shared pointer for as long as it exists. The profile sample changes the real game state
 * through buttons, so that saving can be tried by hand.
 */
#include <cstdlib>

#include "app/orvalis.h"
#include "gallery.h"
#include "kit/buttons.h"
#include "kit/pills.h"
#include "kit/rank_badges.h"
#include "menu/main_menu_screen.h"

namespace {

// The function holds the game, so it lives as long as the sample is shown.
const Sample FIRST_SCREEN("first_screen", [](App app) {
  const auto game = std::make_shared<Own<Orvalis>>(app);
  return [game] { return Part(*game); };
});

// The first screen, with buttons that win and lose matches and kill the program: after that, all must still
// be saved.
const Sample PROFILE("profile", [](App app) {
  const auto orvalis = std::make_shared<Own<Orvalis>>(app);
  // A bare pointer into the game; it stays valid because the function returned below holds orvalis
  // as well.
  const auto play = [game = &(*orvalis)->services().game](bool wins) {
    game->add_coins(wins ? 400 : 60);
    game->add_trophies(wins ? 12 : -5);
    game->apply_duel_xp_result(game->get_average_enemy_level(), wins);
    // A win advances every mission, a defeat only the one for matches played.
    for (const MissionId mission : MissionId::all())
      if (wins || mission == "mission_play_matches") game->record_mission_progress(mission);
    game->count_finished_match();
  };
  // _Exit ends the process without running destructors or exit handlers. Whatever is there at the
  // next start was saved before the button was tapped.
  return [orvalis, play] {
    return part(
        {},
        *orvalis,
        part(
            {.at = {0, 80}, .across = BEGIN, .down = BEGIN, .lay = ROW, .gap = 6, .inside = 12},
            button(GREEN, "VENCER", [play] { play(true); }),
            button(BLUE, "PERDER", [play] { play(false); }),
            button(RED, "MATAR O PROGRAMA", [] { std::_Exit(0); })));
  };
});

// Amounts from 0 to a billion show how the pills cope with short and long numbers, with and
// without something to do on a tap.
const Sample PILLS("pills", [](App) {
  return [] {
    return part(
        Box{.fill = {0x0f5ac8, 0xa8e6ff}},
        {.lay = COLUMN, .gap = 20, .inside = 40, .pack = CENTRE},
        part(
            {.lay = ROW, .gap = 14, .pack = CENTRE},
            coins_pill(65'430, [] {}),
            gems_pill(1'250, [] {}),
            coins_pill(1'000'000'000, [] {}),
            coins_pill(0),
            gems_pill(25)),
        part(
            {.lay = GRID, .columns = 3, .gap = 14},
            each(
                std::vector<Progress>{{1, 0}, {3, 60}, {7, 1380}, {12, 900}, {17, 3000}, {24, 7000}},
                level_pill)),
        part(
            {.lay = GRID, .columns = 4, .gap = 10},
            each(std::views::iota(Ranks::MIN_LEVEL, Ranks::MAX_LEVEL + 1), [](int level) {
              // The range above leaves out its upper end, so the + 1 is what brings in the badge
              // of MAX_LEVEL.
              return part(
                  Slot{}, {.least = {280, 46}, .inside = {8, 0, 10, 0}}, RankBadgeHelper::rank_badge(level));
            })));
  };
});

// Two screens that lead to each other. A picture shows them half way.
class Doorway : public Widget {
 public:
  Doorway(Screens& screens, Scene next) : _screens(screens), _next(next) {}

 private:
  Part picture() override {
    // _next is where the button leads, not where the player is: a doorway to the battle is the
    // menu.
    const bool is_menu = _next == Scene::BATTLE_ARENA;
    return part(
        Box{.fill = is_menu ? Fill(0x0f5ac8, 0xa8e6ff) : Fill(0x7c0c20, 0xff8a3c)},
        {.lay = COLUMN, .gap = 20, .pack = CENTRE},
        caption(is_menu ? "MENU" : "BATALHA", 60),
        part({.across = CENTRE}, button(GOLD, "MUDAR DE TELA", [this] {
               _screens.change_scene_smooth(_next, 0.6);
             })));
  }
  Screens& _screens;
  const Scene _next;
};

class TwoScreens : public Widget {
 public:
  // Screens gets one function that loads and one that builds the screen for a scene. The second
  // uses _screens itself, which is complete only once this initializer is done, so the scene
  // changes are left to the body.
  TwoScreens()
      : _screens(
            [this](Scene) { return load(); },
            [this](Scene scene) {
              return screen<Doorway>(
                  *_screens, scene == Scene::MAIN_MENU ? Scene::BATTLE_ARENA : Scene::MAIN_MENU);
            }) {
    // The first change takes no time and gives the second a screen to leave. The order matters: it
    // is the second, over 0.6 seconds, that the picture catches on its way.
    _screens->change_scene_smooth(Scene::MAIN_MENU, 0);
    _screens->change_scene_smooth(Scene::BATTLE_ARENA, 0.6);
  }

 private:
  // There is nothing to load, but co_return is needed to make this a coroutine that gives back a
  // Task.
  Task load() { co_return; }
  Part picture() override { return _screens; }
  Own<Screens> _screens;
};

const Sample CURTAIN(
    "curtain",
    [](App) {
      const auto screens = std::make_shared<Own<TwoScreens>>();
      return [screens] { return Part(*screens); };
    },
    0.12);

}  // namespace
