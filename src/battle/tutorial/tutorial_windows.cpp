/*
 * Lays out one shared page, a window with a mascot on either side, and fills it for two occasions.
 * Both picture() overrides hand their words, cards and buttons to page(), which measures the safe
 * area and reads the clock in each call, so the mascots bob as long as the picture is built anew.
 * The buttons only call started, skipped or closed, and what follows is up to the listeners.
 */
#include "battle/tutorial/tutorial_windows.h"

#include "kit/pictures.h"
#include "kit/safe_area.h"

namespace {

constexpr Vec WINDOW = {830, 500};

const Picture SOLDIER = {"src/assets/vehicles/default_composed/toy_soldier.png"},
              MONK = {.path = "src/assets/vehicles/default_composed/energy_monk.png", .mirrored = true};

}  // namespace

Part TutorialWindow::page(const Page& page, Part keys) {
  constexpr float OVERLAP = 60, HEIGHT = 0.74;
  const Rect free = SafeAreaHelper::get_safe_content_rect(size(), safe());
  // The mascots take the room that the window leaves, plus OVERLAP. With 1280 free, 225 remain
  // beside the window, so a mascot is 285 wide and ends right at the edge of the free area. Below
  // 990 the least width of 140 wins and they stick out of it.
  const float beside = (free.w - WINDOW.x) / 2, width = std::clamp(beside + OVERLAP, 140.f, 290.f);
  const auto mascot = [&](const Picture& who, int side, double phase) {
    // Half of both widths less OVERLAP tucks the inner edge 60 behind the window's side. The
    // vertical shift lines the mascot's edge up with that of a box of WINDOW's size, so a window
    // that grows taller doesn't move it.
    const Vec middle =
        free.centre() + Vec(side * ((WINDOW.x + width) / 2 - OVERLAP), (WINDOW.y - HEIGHT * width) / 2);
    Place place =
        exactly(around(middle + Vec(0, 3.5 * std::sin(2.6 * now(REAL) + phase)), {width, HEIGHT * width}));
    // The mascots stand outside the window's own part, so they need its opacity to fade along with
    // it.
    place.alpha = opacity();
    return part(who, place);
  };
  return part(
      {},
      window(
          {.title = page.title, .least = WINDOW, .firm = true},
          part(
              {.lay = COLUMN, .gap = 12},
              part(Slot{}, {.least = {0, 32}}, Shrinking{caption(page.pitch, 17, 0xfef08a)}),
              lesson_cards(page.cards),
              part({.lay = ROW, .gap = 16, .pack = CENTRE}, std::move(keys)))),
      mascot(SOLDIER, -1, 0),
      mascot(MONK, 1, 1.4));
}

// Static, so the list can be had before there is a prompt. A mascot added to page() has to be
// added here too.
std::vector<std::string> TutorialWelcomePrompt::pictures() {
  std::vector<std::string> all = pictures_of_lessons();
  all.push_back(SOLDIER.path), all.push_back(MONK.path);
  return all;
}

Part TutorialWelcomePrompt::picture() {
  return page(
      {"ACADEMIA TÁTICA ORVALIS",
       "Domine a arena em 60 segundos antes de disputar o Ranking!",
       Lesson::WELCOME},
      part(
          {.lay = ROW, .gap = 16},
          button(GREEN, {Icon::PLAY, "INICIAR TREINO (60s)"}, [this] { started(); }),
          button(BLUE, {Icon::SKIP, "PULAR TUTORIAL"}, [this] { skipped(); })));
}

Part TutorialCompletion::picture() {
  return page(
      {"PRONTO PARA A ARENA!",
       "3 Dicas de Ouro dos Campeões para subir rápido de patente:",
       Lesson::COMPLETION},
      back_button({TROPHY, "IR PARA A ARENA"}, [this] { closed(); }, GOLD));
}
