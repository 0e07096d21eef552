#include "app/orvalis.h"

#include "battle/setup/rules/battle_map.h"
#include "lobby/lobby_room_screen.h"
#include "menu/main_menu_screen.h"

constexpr int ABOVE_ALL = 130;        // also above the curtain between two screens
constexpr Seconds MARK_ALONE = 0.05;  // nothing else is loaded before the maker's mark is on the glass

Orvalis::Orvalis(App app, const StorePlugins& plugins)
    : _app(app),
      _maps(app.resources),
      _player(app.stage, app.player_files, app.resources, app.device, app.random, app.net),
      _billing(IAPBillingService::Surroundings{
          app.stage, app.device, _player.settings, _player.log, *_player.account, *_player.game, plugins}),
      _sound(app, *_player.game),
      _avatars(app.resources),
      _screens([this](Scene next) { return load(next); }, [this](Scene next) { return make(next); }),
      _frame_cap(services()) {
  listen(app.stage.tapped, [this] { _sound->play_click(); });
  listen(app.device.background, [this](bool is_away) {
    if (is_away) _avatars.clear_intermediates();
  });
  listen(_player.account->taken_over, [this] { tell_of_takeover(); });
  listen(_player.live_settings->update_required, [this](const VersionPolicy& policy) {
    _update.make(services(), policy);
  });
  _screens->change_scene_smooth(Scene::MAIN_MENU, 0);
}

Task Orvalis::begin() {
  after(MARK_ALONE, [this] { load_menu(); }, REAL);
  co_await _intro.make(services(), _maps).ended;
  if (!_intro) co_return;  // a takeover has ended it
  _intro.drop();
  _app.forget_all_but(MainMenuScreen::pictures(*_player.game, _maps));
  _sound->play_menu_bgm("main_menu");  // as if the film's went on
  if (_player.account->has_valid_30_day_session()) co_return;
  co_await open(_sign_in, services(), false).signed_in;
  co_await load_menu();  // the account may have brought another outfit
  close(_sign_in);
}

// Whatever was open goes, without a penalty: only the menu tells what has happened.
void Orvalis::tell_of_takeover() {
  _intro.drop();
  _sign_in.drop();
  _screens->change_scene_smooth(Scene::MAIN_MENU, 0);
}

// Which name makes which screen, and what it needs before it's seen.

inside::Later<bool> Orvalis::load_only(std::vector<std::string> pictures) {
  if (!_intro) _app.forget_all_but(pictures);  // the film may still need what it has loaded
  return _app.load(std::move(pictures));
}

Task Orvalis::load(Scene next) {
  if (next == Scene::LOBBY_ROOM) {
    co_await load_only(LobbyRoomScreen::pictures(*_player.game, _maps));
    co_await _avatars.prepare(LobbyRoomScreen::pilots(*_player.game));
    co_return;
  }
  if (next == Scene::MAIN_MENU) {
    _menu_skins = _app.random.pick(SEATS);
    co_await load_menu();
    co_return;
  }
  _battle = take_match_setup(*_player.game, _app.random);
  _battle_map = load_battle_map(_maps, _battle.map, _battle.seed);
  co_await load_only(BattleScreen::pictures(_battle, _battle_map));
  co_await _avatars.prepare(BattleArena::pilots(_battle));
}

Task Orvalis::load_menu() {
  co_await load_only(MainMenuScreen::pictures(*_player.game, _maps));
  co_await _avatars.prepare(MainMenuScreen::pilots(*_player.game, _menu_skins));
}

Screens::Screen Orvalis::make(Scene next) {
  if (next == Scene::LOBBY_ROOM) return screen<LobbyRoomScreen>(services(), _maps);
  if (next == Scene::MAIN_MENU) return screen<MainMenuScreen>(services(), _maps, _menu_skins);
  _avatars.clear_intermediates();  // now, for the curtain stands still
  _app.give_back_memory();
  const auto battle = std::make_shared<Own<BattleScreen>>(services(), _battle, _battle_map);
  _shown_battle = **battle;
  return [battle] { return Part(*battle); };
}

// The menu enters when film and sign-in have gone.
Part Orvalis::picture() {
  const bool signs_in = _sign_in && !_sign_in.get()->is_fading();
  const Part front = _intro ? Part(_intro) : signs_in ? Part() : Part(_screens);
  return part(
      {},
      part({.enabled = !_update}, covered(front, _sign_in)),
      part({.layer = ABOVE_ALL}, _update ? Part(_update) : Part()));
}
