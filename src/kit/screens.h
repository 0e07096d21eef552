#pragma once

#include "engine/widget.h"

enum class Scene : uint8_t { MAIN_MENU, LOBBY_ROOM, BATTLE_ARENA };

// Shows one screen after the other. While a curtain falls over the old one, what the next one needs is
// loaded; then it lifts again. As long as it moves, nothing can be touched.
class Screens : public Widget {
 public:
  using Screen = std::function<Part()>;  // which keeps its widget: see screen<MainMenu>(…)
  Screens(std::function<Task(Scene)> load, std::function<Screen(Scene)> make);

  // Without a duration at once, whatever else is under way. Otherwise the change that began first wins until
  // its screen is there; that one may already ask for the next.
  void change_scene_smooth(Scene next, Seconds duration = 0.18);

  Scene scene() const { return _scene; }
  Signal<Scene> changed;  // the new screen is there

 private:
  Task change(Scene next, Seconds fade);
  void show(Scene);
  Part picture() override;

  const std::function<Task(Scene)> _load;
  const std::function<Screen(Scene)> _make;

  Scene _scene = Scene::MAIN_MENU;
  Screen _screen;
  int _shown = 0;  // how many screens there have been

  Task _change, _loading;
  bool _closes = false;  // the curtain, and the next screen isn't there yet
  double _curtain = 0;   // 1: closed
};

template <class Shown, class... Values>
Screens::Screen screen(Values&&... values) {
  return [kept = std::make_shared<Own<Shown>>(std::forward<Values>(values)...)] { return Part(*kept); };
}
