#include "app/orvalis.h"

#include "menu/player_board.h"

Orvalis::Orvalis(App app)
    : _app(app),
      _game(GlobalGame::Surroundings{app.stage, app.player_files, app.device, app.random}),
      _sound(app, *_game),
      _avatars(app.resources),
      _screens([this](Scene next) { return load(next); }, [this](Scene next) { return make(next); }),
      _frame_cap(services()) {
  load(Scene::MAIN_MENU);  // as far as it's there by the first picture
  _screens->change_scene_smooth(Scene::MAIN_MENU, 0);
}

// Which name makes which screen, and what it needs before it's seen.
Task Orvalis::load(Scene) {
  co_await _app.load(PlayerBoard::pictures(_game->player_level()));
}
Screens::Screen Orvalis::make(Scene) {
  return screen<PlayerBoard>(services());
}

Part Orvalis::picture() {
  return part({}, on_any_press([this](Hold) { _frame_cap->wake(); }), _screens);
}
