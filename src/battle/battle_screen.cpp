/*
 * Puts a whole battle on the glass and ties its parts together. The arena owns the match; room,
 * HUD, sight and chat are built on it, and the constructor joins their signals and gives the arena
 * functions that ask for current places. Rewards that are paid during the ending are kept in
 * _paid, and when the arena has ended they decide between the result and the main menu. Every way
 * out goes through go_to, and leaving an unfinished match or a lesson does its own duties first.
 */
#include "battle/battle_screen.h"

#include "ai/bot_tactical_brain.h"

namespace {

constexpr int HUD = 50, RESULT = 60, OVER_WINDOWS = 130;
constexpr Colour REFUSED = 0xff5252;

// These functions hold the arena by reference and are asked later, again and again. The arena must
// therefore outlive the HUD, which the order of the screen's members ensures.
BattleHud::Around around(BattleArena& arena) {
  return {
      .satellite = [&arena] { return arena.satellite().face(); },
      .below_banners = [&arena] { return arena.below_banners(); },
      .is_cut_in = [&arena] { return arena.is_cut_in(); },
      .bonuses = arena.bonuses()};
}

// News that may be the reason why the match has ended: it stays.
bool is_for_good(const std::optional<ConnectionNews>& news) {
  return news && (news->kind == ConnectionNews::IS_OUT || news->kind == ConnectionNews::HAS_LEFT);
}

}  // namespace

// Static, since the pictures are wanted before there's a screen. The lesson's are added only when
// there's a lesson.
std::vector<std::string> BattleScreen::pictures(const MatchSetup& setup, const MapData& map) {
  std::vector<std::string> all = BattleArena::pictures(setup, map);
  for (const std::string& it : BattleHud::pictures(setup)) all.push_back(it);
  if (setup.is_lesson)
    for (const std::string& it : BeginnerTutorialOverlay::pictures()) all.push_back(it);
  return all;
}

BattleScreen::BattleScreen(const OnlineServices& services, const MatchSetup& setup, const MapData& map)
    : _services(services),
      _arena(services, setup, map, MakeBotMinds(initialize_all_match_bots)),
      _room(services.stage, _arena->match(), services.room, services.game),
      _hud(services.stage, _arena->match(), _arena->camera(), around(*_arena)),
      _sight(
          _arena->match(), _hud->fire(), _arena->camera(), [this](Seat seat) { return _arena->place(seat); }),
      _chat(services, _arena->match(), [this] { return _hud->places(); }) {
  _arena->lay_in_world([this] { return Part(_sight); });
  _arena->camera().covered_by([this] { return _hud->places().covered; });
  _arena->camera().raised_by([this] { return _chat->raises(); });
  // While the banner about a lost connection tells something, announcements move down by its
  // height and 8 more, so that the two don't overlap.
  _arena->announce_below([this] {
    return _hud->places().banners +
           Vec(0, _missing && _missing.get()->is_telling() ? ReconnectBanner::HEIGHT + 8 : 0);
  });
  _arena->announce_beside([this] { return _hud->places().delays; });
  if (setup.mode == MatchRuleMode::TAG) _arena->point_beside([this] { return _hud->places().tag; });
  if (setup.is_online)
    _missing.make([this, &room = _arena->join(services.room)] {
      const std::optional<ConnectionNews> news = room.news();
      return _arena->is_ending() && !is_for_good(news) ? std::nullopt : news;
    });
  listen(_room->ready, [this] { tell_ready_room(); });
  listen(_room->lost, [this] { go_to(Scene::MAIN_MENU); });

  listen(_hud->menu_pressed, [this] { open_options(); });
  listen(_hud->looks_around, [this] { _arena->camera().toggle_panoramic_overview(); });
  listen(_hud->looks_home, [this](Seat seat) { _arena->look_home(seat); });
  listen(_hud->told, [this](Seat seat, const std::string& text, Colour colour) {
    _arena->tell(seat, text, colour);
  });
  listen(_hud->refused, [this](Seat seat, const std::string& why) {
    _arena->tell(seat, why, REFUSED);
    _services.sound.play_sfx("error");
    _services.sound.trigger_haptic(35);
  });
  if (setup.is_lesson) begin_lesson();
  if (!setup.is_online && !setup.is_lesson)  // in a room, all must have the same weather
    listen(services.game.live_weather_config_changed, [this](const WeatherConfig& it) {
      match().overrule().weather.apply_live_weather_config(it);
    });
  listen(_chat->moderation_asked, [this, &social = services.social] {
    open(_moderation, social, _services.game, ModerationContext::COMBAT_CHAT);
  });
  listen(_chat->spoken, [this](Seat seat, const std::string& text) { _arena->say(seat, text); });
  listen(_arena->sounds().wind_told, [this] { _hud->trigger_top_wind_pulse(); });
  // There may be no rewards at all. Then _paid stays empty and show_result leads to the main menu.
  if (MatchRewards* rewards = _arena->rewards())
    listen(rewards->paid, [this](const PostMatchConfig& it) {
      _paid = it;
      prepare_result();
    });
  // Whatever window is open would otherwise stay over the end of the match.
  listen(match().rules.game_won, [this](std::optional<Team>) { close(_options), close(_moderation); });
  listen(_arena->ended, [this] { show_result(); });
}

// Called both when the room gets ready and when the result appears, as either can come first. The
// call that finds both conditions met shows the notice.
void BattleScreen::tell_ready_room() {
  PostMatchOverlay* const result = _result.get();
  if (result && _room->is_ready()) result->show_rematch_ready_notice("🔄 Sala pronta para revanche!");
}

void BattleScreen::open_options() {
  // The same window ends a lesson or gives up a match; its label and what follows from leaving
  // both depend on whether there's a lesson.
  BattleOptions& options =
      open(_options, _services, _hud->fire(), _lesson ? BattleOptions::END_LESSON : BattleOptions::ABANDON);
  listen(options.mode_pressed, [this] { _hud->toggle_fire_mode(); });
  listen(options.left, [this] { _lesson ? leave_lesson() : abandon(); });
}

void BattleScreen::begin_lesson() {
  listen(_lesson.make(_services, match(), *_hud).left, [this] { leave_lesson(); });
  _arena->pin_satellite([this] { return _lesson.get()->satellite(); });
}

// Also a player who skips it isn't asked again.
void BattleScreen::leave_lesson() {
  _services.game.mark_tutorial_completed();
  go_to(Scene::MAIN_MENU);
}

void BattleScreen::abandon() {
  // The room has to be told before the scene changes, as this screen and its room go with it.
  _room->abandon();
  go_to(Scene::MAIN_MENU);
}

// While the winners rejoice.
Task BattleScreen::prepare_result() {
  co_await _services.load(PostMatchOverlay::pictures(*_paid));
  const ParticipantMatchStats& mvp = elect_match_mvp(_paid->match_stats);
  co_await _services.avatars.prepare({PostMatchOverlay::seat_of(mvp)});
}

void BattleScreen::show_result() {
  if (!_paid) return go_to(Scene::MAIN_MENU);  // after giving up, there's no result
  PostMatchOverlay& it = _result.make(_services.avatars, *_paid);
  listen(it.rematch_pressed, [this] {
    const bool is_in_room = _paid->is_online_rematch_available;
    // After an online match that allows it, a rematch keeps the room and goes back to its lobby.
    // Otherwise the room is left and a new battle starts directly.
    is_in_room ? _room->play_again() : _room->leave();
    go_to(is_in_room ? Scene::LOBBY_ROOM : Scene::BATTLE_ARENA);
  });
  listen(it.back_to_menu_pressed, [this] {
    _room->leave();
    go_to(Scene::MAIN_MENU);
  });
  tell_ready_room();
  // Anything but a victory ends here with one sound; the music and the fanfare below are for
  // winners.
  if (_paid->result != PostMatchConfig::VICTORY) return _services.sound.play_bungee();
  _services.sound.play_menu_bgm("victory");
  _services.sound.play_victory();
}

Part BattleScreen::picture() {
  // HUD and chat vanish as soon as the match is ending. During a lesson the chat is hidden
  // throughout, and the HUD stays visible but takes no input while the lesson covers everything.
  const bool is_fought = !_arena->is_ending(), is_over = _lesson && _lesson.get()->covers_all();
  const Vec banners = _hud->places().banners;
  // With a window open the banner moves to the top edge, out of the window's way.
  const double missing_at = _options || _moderation ? 8 : banners.y;
  // The banner lies outside the covered part and on a higher layer, so that it can still be read
  // over an open window. Once there's a result it's hidden.
  return part(
      {},
      covered(
          part(
              {},
              _arena,
              part({.visible = is_fought, .enabled = !is_over, .layer = HUD}, _hud),
              part({.visible = is_fought && !_lesson, .layer = HUD + 1}, _chat),
              part({.layer = HUD + 1}, _lesson),
              part({.layer = RESULT}, _result)),
          _options,
          _moderation),
      part(
          {.at = {banners.x - size().x / 2, missing_at}, .visible = !_result, .layer = OVER_WINDOWS},
          _missing));
}
