/*
 * Draws the main menu and decides where the player goes from it. Windows open over the screen
 * through open() and report back by signals, to which the menu listens in order to close them,
 * open the next one or change the scene. On entry it syncs the profile, then either tells of a
 * takeover of the account or offers a beginner the lesson and asks the server for the player's
 * last room. Ways into a match pass through may_go(), which refuses while _entry is entering a
 * room. The match is set up in the game before the scene changes.
 */
#include "menu/main_menu_screen.h"

#include "battle/online/reconnect_banner.h"
#include "engine/controls.h"
#include "kit/backdrops.h"
#include "kit/safe_area.h"
#include "menu/account_names.h"
#include "menu/art_frame.h"

namespace {

// Named here because both pictures() and top_bar() use them, so the list and the screen can't come
// to differ.
const Picture MISSIONS = {"src/assets/ui/menu_korva/icon_top_missions.png"},
              OPTIONS = {"src/assets/ui/menu_korva/icon_top_options.png"};

// One of those that divide the width.
Part column(std::string title, double share, Part content) {
  // The panel and the title's row get the same height, which keeps the title within the panel's
  // head. Change it here for both.
  constexpr double HEAD = 42;
  return part(
      Panel{HEAD},
      {.share = share, .lay = COLUMN, .inside = {7, 7, 7, 12}},
      part(caption(std::move(title), 19), {.least = {0, HEAD}}),
      part({.share = 1, .inside = {6, 12, 6, 2}}, std::move(content)));
}

// Along the top. With a number on its corner when there's something to collect.
Part key_above(const Picture& sign, const char* name, Reaction<> tapped, int waiting = 0) {
  // The badge hangs 7 over the upper right corner of the key. With nothing waiting an empty part
  // takes its place, which is also what keys get that pass no number.
  return part(
      {.down = CENTRE},
      icon_button(BLUE, sign, tapped, name),
      waiting > 0 ? part({.at = {7, -7}, .across = END, .down = BEGIN}, badge(RED, std::to_string(waiting)))
                  : Part());
}

Part dust(Vec room) {
  return part(
      Particles{
          .amount = 32,
          .life = 7.5,
          .already = 3.5,
          .area = room,
          .pull = {0, -3.5},
          .direction = -PI / 2,
          .spread = PI / 4,
          .speed = {4, 12},
          .size = {1.2, 2.6},
          .colours = {{0xfff5cc, 0.3}}},
      {});
}

}  // namespace

MainMenuScreen::MainMenuScreen(const ShopServices& services, MapLoader& maps, int skins)
    : _services(services),
      _balances(services.game, [this](Currency currency) { open(_store, _services, currency); }),
      _stage(services),
      _duel(services, maps),
      _skins(services.avatars, skins),
      _chat(services),
      _entry(services, maps) {
  // This signal has two sources: the entry itself, and return_to_last_room(), which raises it when
  // the server still keeps a seat. A match under way leads straight to the arena, any other room
  // to the lobby.
  listen(_entry->entered, [this](bool is_playing) {
    _services.screens.change_scene_smooth(is_playing ? Scene::BATTLE_ARENA : Scene::LOBBY_ROOM);
  });
  // The chat is only a part of this screen, so it asks the menu to open the window over
  // everything.
  listen(_chat->moderation_asked, [this] {
    open(_moderation, _services.social, _services.game, ModerationContext::GLOBAL_CHAT);
  });
}

// Static, so that the list can be had before a menu exists. It needs a line for each picture added
// to the screen.
std::vector<std::string> MainMenuScreen::pictures(const GlobalGame& game, MapLoader& maps) {
  std::vector<std::string> all = {
      LOGO.path,
      Sky::CLOUD,
      COIN.path,
      GEM.path,
      Ranks::get_medallion_res_path(game.player_level()),
      MISSIONS.path,
      SWORDS.path,
      SKINS.path,
      TROPHY.path,
      OPTIONS.path,
      GLOBE.path,
      DuelScene::arena(game, maps)};
  for (const std::string& it : DailyMissionsOverlay::pictures()) all.push_back(it);
  for (const std::string& it : OptionsOverlay::pictures()) all.push_back(it);
  // is_beginner() asks for this and more, so the list may hold the prompt's pictures for a player
  // who isn't offered the lesson.
  if (!game.profile().tutorial_completed)
    for (const std::string& it : TutorialWelcomePrompt::pictures()) all.push_back(it);
  return all;
}

// The player is seated twice, once for each use, and the rival once. The models of the skin show
// sit in the player's own mobile. SkinShow chooses them by the number, so pass the same one here
// and to the constructor.
std::vector<PilotAvatarComposer::Seat> MainMenuScreen::pilots(const GlobalGame& game, int skins) {
  using enum PilotAvatarComposer::Use;
  const PilotInMobile::Rider player = DuelScene::player(game), rival = DuelScene::rival(game);
  std::vector<PilotAvatarComposer::Seat> all = {
      {player.mobile, player.worn, MENU},
      {player.mobile, player.worn, PORTRAIT},
      {rival.mobile, rival.worn, MENU}};
  for (const AvatarLoadout& worn : SkinShow::models(skins)) all.push_back({player.mobile, worn, PORTRAIT});
  return all;
}

void MainMenuScreen::entered() {
  after(0.1, [this] { _services.sound.play_menu_bgm("main_menu"); }, REAL);  // the picture comes first
  _services.game.sync_profile_with_vps();
  listen(_services.device.focused, [this](bool is_focused) {  // also after a time in the background
    if (is_focused) _services.game.sync_profile_with_vps();
  });
  listen(_services.account.signed_in, [this] { arrive(); });
  listen(_services.account.forgotten, [this] { ask_to_sign_in(); });
  // Taken once and copied into the listener, because the penalty may be reported after this method
  // has returned. Empty means there is nothing to tell.
  const std::string why = _services.room.take_farewell();
  listen(_services.room.penalty(), [this, why] {
    const std::string& name = _services.game.next_match.local_player().nickname;
    _toast->say(
        Tone::FAILED,
        why == WAS_IDLE ? why + " (-15🏆 -100 XP -100🪙)"
                        : ReconnectBanner::text({ConnectionNews::IS_OUT, name}));
  });
  // A takeover comes before all else: the farewell isn't shown, and arrive() is left to the
  // signed_in listener above, once the player has signed in again. The listeners must therefore be
  // in place before this line.
  if (_services.account.takeover()) return tell_of_takeover();
  if (!why.empty()) _toast->say(Tone::MIND_THIS, why);
  arrive();
}

// The two steps don't exclude each other. A beginner with a valid session sees the offer while the
// server is asked about his last room.
void MainMenuScreen::arrive() {
  if (is_beginner()) offer_lesson();
  return_to_last_room();
}

Task MainMenuScreen::return_to_last_room() {
  // Either sign is enough to ask: a session that is still valid, or a room noted in the profile.
  // Only when both are missing is the server left alone.
  const bool knows_room = !_services.game.profile().active_online_room_id.empty();
  if (!_services.account.has_valid_30_day_session() && !knows_room) co_return;
  // The menu stays in use while this waits, so the player may choose something else before the
  // answer comes. may_go() deals with that by calling stay().
  const RoomAnswer answer = co_await _services.room.enter({RoomWish::LAST_ROOM});
  if (answer.entered) _entry->entered(answer.is_playing);
}

// While the player is entering a room, nothing else leads away from here, and a notice says why. The question
// whether his last room still waits is dropped: its answer would take him away from what he has chosen now.
bool MainMenuScreen::may_go() {
  // The refusal comes before stay(), so a tap that leads nowhere leaves the room being entered
  // alone.
  if (_entry->is_entering()) return _toast->say(Tone::MIND_THIS, _entry->status()), false;
  _services.room.stay();
  return true;
}

// Somebody with an account who has done nothing yet.
bool MainMenuScreen::is_beginner() const {
  const GlobalGame& game = _services.game;
  const Profile& profile = game.profile();
  const Session::Holder& holder = _services.account.holder();
  // One match played, a trophy or a second level is enough not to count as a beginner. So is a
  // room noted in the profile, since the player then has somewhere to return to.
  return _services.account.is_signed_in() && !profile.tutorial_completed && profile.matches_played == 0 &&
         game.player_level() == 1 && game.trophies() == 0 && profile.active_online_room_id.empty() &&
         !is_store_reviewer(holder.display_name, holder.email);
}

// Only skipping marks the tutorial as completed here. If the player starts it and may_go()
// refuses, the prompt stays open and he can try again.
void MainMenuScreen::offer_lesson() {
  TutorialWelcomePrompt& prompt = open(_welcome);
  listen(prompt.started, [this] { begin_lesson(); });
  listen(prompt.skipped, [this] {
    close(_welcome);
    _services.game.mark_tutorial_completed();
  });
}

void MainMenuScreen::begin_lesson() {
  if (!may_go()) return;
  _services.game.configure_beginner_tutorial_match();
  _services.screens.change_scene_smooth(Scene::BATTLE_ARENA);
}

// Leads to the list of rooms and not into a match, so may_go() isn't asked here. The missions
// close first, to leave the rooms alone over the menu.
void MainMenuScreen::open_missions() {
  listen(open(_missions, _services).wants_battle, [this] {
    close(_missions);
    open_rooms();
  });
}

// The browser works with the menu's own _entry, so may_go() and the big battle key also take
// account of a room chosen there.
void MainMenuScreen::open_rooms() {
  listen(open(_rooms, _services, *_entry).wants_quick_match, [this] { play(); });
}

void MainMenuScreen::open_options() {
  OptionsOverlay& options = open(_options, _services);
  // Closes the options before opening the sign-in. It's passed by value to the listeners, which
  // outlive this method.
  const auto change_account = [this] { close(_options), open_account(); };
  listen(options.wants_account, change_account);
  listen(options.wants_lesson, [this] { begin_lesson(); });
  listen(options.deleted, [this, change_account](const std::string& text) {
    change_account();
    // may_go() can refuse to open the sign-in, and then there's no window to speak in. Hence the
    // test for null.
    if (AuthOverlay* const sign_in = _sign_in.get()) sign_in->say(Tone::DONE, "✅ " + text);
  });
}

// The listener only closes the window. What follows a sign-in is done by arrive(), through the
// account's own signal.
void MainMenuScreen::open_account() {
  if (!may_go()) return;
  listen(open(_sign_in, _services, true).signed_in, [this] { close(_sign_in); });
}

void MainMenuScreen::tell_of_takeover() {
  listen(open(_takeover, _services).answered, [this] {
    close(_takeover);
    open_account();
  });
}

// Not while the player is entering a room or already signing in: he's asked the next time.
void MainMenuScreen::ask_to_sign_in() {
  if (_entry->is_entering() || _sign_in) return;
  _services.account.close_session();
  open_account();
  // No test for null is needed: may_go() refuses only while a room is being entered, and the first
  // line has ruled that out, so the window is open.
  _sign_in.get()->say(Tone::MIND_THIS, NOT_SIGNED_IN);
}

// The duel is set up before the scene changes, so that the lobby finds it in the game.
void MainMenuScreen::play() {
  if (!may_go()) return;
  set_up_duel(_services.game);
  _services.screens.change_scene_smooth(Scene::LOBBY_ROOM);
}

Part MainMenuScreen::picture() {
  return covered(
      screen(),
      _missions,
      _ranking,
      _rooms,
      _garage,
      _shop,
      _moderation,
      _options,
      _welcome,
      _sign_in,
      _takeover,
      _store);
}

Part MainMenuScreen::screen() {
  return part(
      Sky{},
      {},
      dust(size()),
      part(
          SafeAreaHelper::apply_safe_margins_to_container({.lay = COLUMN, .gap = 8}, size(), safe()),
          top_bar(),
          part(
              {.share = 1, .lay = ROW, .gap = 12},
              pilot_column(),
              battle_column(),
              shop_column(),
              part({.share = 1.04}, _chat))),
      part({.at = {0, -24}, .across = CENTRE, .down = END, .layer = 101}, _toast));  // above all windows
}

Part MainMenuScreen::top_bar() {
  // The empty part with a share of 1 takes the width left over, which pushes the balances and the
  // keys to the right edge.
  GlobalGame& game = _services.game;
  return part(
      {.least = {0, 72}, .lay = ROW, .gap = 10},
      part(LOGO, {.least = {180, 66}}),
      part({.down = CENTRE}, level_pill(game.profile().progress())),
      part({.share = 1}),
      part({.down = CENTRE}, _balances),
      part({.least = {2, 0}}),
      key_above(
          MISSIONS, "MISSÕES", [this] { open_missions(); }, game.missions().collectable()),
      key_above(TROPHY, "RANKING", [this] { open(_ranking, _services); }),
      key_above(OPTIONS, "OPÇÕES", [this] { open_options(); }));
}

// The shares of the three columns and the chat add up to 4.08. Of 1020 units of free width, this
// column and the chat get 260 each, the other two 250 each.
Part MainMenuScreen::pilot_column() {
  return column(
      "MEU PILOTO & MOBILE",
      1.04,
      part(
          {.lay = COLUMN, .gap = 8},
          framed(_stage),
          outfit_gauges(_services.game),
          button(RED, {Icon::SWAP, "TROCAR MOBILE"}, [this] {
            // The garage leads to a match through play(), so may_go() is still asked.
            listen(open(_garage, _services).wants_lobby, [this] { play(); });
          })));
}

Part MainMenuScreen::battle_column() {
  // While a room is being entered the big key has no reaction and says so. The framed duel can
  // still be tapped, and there play() answers with the notice from may_go().
  const bool waits = _entry->is_entering();
  // The local name hides the method, so the call inside needs this->.
  const auto play = [this] { this->play(); };
  return column(
      "BATALHA ONLINE",
      1,
      part(
          {.lay = COLUMN, .gap = 10},
          framed(_duel, play),
          action(
              GOLD,
              waits ? Words{SWORDS, "⏳ ...", "(ENTRANDO NA SALA)"}
                    : Words{SWORDS, "JOGAR", "(ENTRADA RÁPIDA)"},
              when(!waits, play)),
          button(BLUE, {GLOBE, "SALAS ONLINE"}, [this] { open_rooms(); })));
}

Part MainMenuScreen::shop_column() {
  // One reaction for both the picture and the button, so they open the same window with the same
  // origin.
  const auto shop = [this] { open(_shop, _services, "main_menu"); };
  return column(
      "LOJA DE SKINS",
      1,
      part({.lay = COLUMN, .gap = 10}, framed(_skins, shop), button(GREEN, {SKINS, "LOJA DE SKINS"}, shop)));
}
