/*
 * Plays a battle of bots in front of the player, tells who has won and goes back to the main menu.
 * entered() has to start the arena before follow() waits on its match. follow() keeps the time: it
 * sets _told_at, and picture() shows the result from that moment on.
 */
#include "menu/battle_watch.h"

#include "ai/bot_tactical_brain.h"
#include "kit/buttons.h"
#include "kit/safe_area.h"

constexpr int TEAM_SIZE = 2;
constexpr Seat OWN_SEAT{0};
constexpr Seconds LAST_BLOW = 2.2, RESULT_IS_SHOWN = 5;  // first it's seen how the last one fell
constexpr Seconds RESULT_COMES = 0.35;

MatchSetup BattleWatch::draw_setup(const GlobalGame& game, Random& random, const std::string& map) {
  MatchSetup setup = draw_match_setup(map, MatchRuleMode::SCORE, TEAM_SIZE, 1 + random.pick(1'000'000'000));
  RosterEntry& player = setup.seats[OWN_SEAT];
  player.nickname = player.display_name = game.player_nickname.empty() ? YOU : game.player_nickname;
  player.level = game.player_level();
  player.character_id = game.profile().selected_character;
  player.avatar_loadout = game.get_equipped_avatar();
  player.battle_items = game.profile().equipped_battle_items;
  return setup;
}

BattleWatch::BattleWatch(const Services& services, const MatchSetup& setup, const MapData& map)
    : _services(services), _arena(services, setup, map, MakeBotMinds(initialize_all_match_bots)) {
  _arena->mark_own(OWN_SEAT);
}

void BattleWatch::entered() {
  _arena->start();
  follow();
}

Task BattleWatch::follow() {
  while (!_arena->match().is_over()) co_await next_frame();
  // The battle stays in view for 2.2 s without a result and 5 s with it, so the scene changes 7.2
  // s after the match is over.
  co_await seconds(LAST_BLOW);
  _told_at = now();
  co_await seconds(RESULT_IS_SHOWN);
  leave();
}

std::string BattleWatch::result() const {
  const auto winner = _arena->match().rules.winner();
  // No winner means a draw. Team A is taken for the player's side, so OWN_SEAT has to belong to
  // it.
  return !winner ? "EMPATE" : *winner == Team::A ? "SUA EQUIPE VENCEU!" : "SUA EQUIPE PERDEU";
}

Part BattleWatch::picture() {
  // The last part is empty until _told_at is set. Then the slab grows with the time passed: 0.07 s
  // in, back_out() gets 0.07 / 0.35 = 0.2.
  return part(
      {},
      _arena,
      part(
          SafeAreaHelper::apply_safe_margins_to_container({.layer = 50}, size(), safe()),
          part({.across = BEGIN, .down = BEGIN}, back_button("VOLTAR", [this] { leave(); })),
          _told_at ? part(
                         Slab{GOLD, 16, 6},
                         {.at = {0, 190},
                          .least = {460, 96},
                          .across = CENTRE,
                          .down = CENTRE,
                          .inside = {24, 0, 24, 8},
                          .scale = back_out((now() - *_told_at) / RESULT_COMES)},
                         caption(result(), 38, WHITE, GOLD.ink))
                   : Part()));
}
