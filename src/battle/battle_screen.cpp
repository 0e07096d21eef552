#include "battle/battle_screen.h"

#include "ai/bot_tactical_brain.h"
#include "kit/captions.h"
#include "kit/pictures.h"

namespace {

constexpr Seconds LAST_BLOW = 2.2;  // first it's seen how the last one fell
constexpr Seconds RESULT_COMES = 0.35;
constexpr int HUD = 50, RESULT = 60;
constexpr Colour REFUSED = 0xff5252;

BattleHud::Around around(BattleArena& arena) {
  return {
      .satellite = [&arena] { return arena.satellite().face(); },
      .below_banners = [&arena] { return arena.below_banners(); },
      .bonuses = arena.bonuses()};
}

}  // namespace

std::vector<std::string> BattleScreen::pictures(const MatchSetup& setup, const MapData& map) {
  std::vector<std::string> all = BattleArena::pictures(setup, map);
  for (const std::string& it : BattleHud::pictures(setup)) all.push_back(it);
  return all;
}

BattleScreen::BattleScreen(const Services& services, const MatchSetup& setup, const MapData& map)
    : _services(services),
      _arena(services, setup, map, MakeBotMinds(initialize_all_match_bots)),
      _hud(services.stage, _arena->match(), _arena->camera(), around(*_arena)),
      _sight(_arena->match(), _hud->fire(), _arena->camera(), [this](Seat seat) {
        return _arena->place(seat);
      }) {
  _arena->lay_in_world([this] { return Part(_sight); });
  _arena->camera().covered_by([this] { return _hud->places().covered; });
  _arena->announce_below([this] { return _hud->places().banners; });

  listen(_hud->menu_pressed, [this] { open_options(); });
  listen(_hud->looks_home, [this](Seat seat) { _arena->look_home(seat); });
  listen(_hud->told, [this](Seat seat, const std::string& text, Colour colour) {
    _arena->tell(seat, text, colour);
  });
  listen(_hud->refused, [this](Seat seat, const std::string& why) {
    _arena->tell(seat, why, REFUSED);
    _services.sound.play_sfx("error");
    _services.sound.trigger_haptic(35);
  });
  if (!setup.is_online)  // in a room, all must have the same weather
    listen(services.game.live_weather_config_changed, [this](const WeatherConfig& it) {
      match().overrule().weather.apply_live_weather_config(it);
    });
  listen(_arena->sounds().wind_told, [this] { _hud->trigger_top_wind_pulse(); });
  if (MatchRewards* rewards = _arena->rewards())
    listen(rewards->paid, [this](const PostMatchConfig& it) { _result = it; });
}

void BattleScreen::open_options() {
  if (match().is_over()) return leave();
  BattleOptions& options = open(_options, _services, _hud->fire());
  listen(options.mode_pressed, [this] { _hud->toggle_fire_mode(); });
  listen(options.left, [this] { abandon(); });
}

void BattleScreen::abandon() {
  GlobalGame& game = _services.game;
  if (game.end_match()) game.apply_match_abandon_penalty();
  game.flush_pending_save_now();
  leave();
}

void BattleScreen::entered() {
  _arena->start();
  follow();
}

Task BattleScreen::follow() {
  while (!_arena->match().is_over()) co_await next_frame();
  _options.drop();
  co_await seconds(LAST_BLOW);
  _told_at = now();
}

Part BattleScreen::picture() {
  const Part result = _told_at && _result ? this->result(*_result) : Part();
  return covered(part({}, _arena, part({.layer = HUD}, _hud), result), _options);
}

Part BattleScreen::result(const PostMatchConfig& it) {
  const bool won = it.result == PostMatchConfig::VICTORY;
  const Surface surface = won ? GOLD : it.result == PostMatchConfig::DEFEAT ? RED : BLUE;
  const auto gain = [&](const Picture& picture, int amount) {
    return part(
        {.lay = ROW, .gap = 6}, part(picture, {.least = 30}), caption(format_text("{:+}", amount), 23));
  };
  return part(
      {.solid = true, .layer = RESULT},
      on_tap([this] { leave(); }),
      part(
          Slab{surface, 18, 7},
          {.least = {460, 0},
           .across = CENTRE,
           .down = CENTRE,
           .lay = COLUMN,
           .gap = 8,
           .inside = {30, 14, 30, 22},
           .scale = back_out((now() - *_told_at) / RESULT_COMES)},
          caption(it.title_text, 38, WHITE, surface.ink),
          part(
              {.lay = ROW, .gap = 22, .pack = CENTRE},
              gain(COIN, it.reward_coins),
              gain(TROPHY, it.reward_trophies),
              caption(format_text("{:+} XP", it.xp_delta), 23, 0xbbf7d0)),
          caption("Toque para voltar", 15, WHITE, surface.ink)));
}
