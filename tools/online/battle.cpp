/*
 * Plays a player's online match without a screen, with a simulated player on the local seat. The
 * constructor builds all parts, connects the bonuses to the room and only then starts the match
 * and play(), which steps room and match together until the end.
 */
#include "online/battle.h"

#include "ai/bot_tactical_brain.h"
#include "battle/setup/rules/battle_map.h"

Battle::Battle(Schedule& schedule, OnlinePlayer& player, Random& random, MapLoader& maps, const Setup& setup)
    : Living(schedule),
      _player(player),
      _pace(setup.pace),
      _setup(take_match_setup(*player.game, random)),
      _match(_setup, load_battle_map(maps, _setup.map, _setup.seed), initialize_all_match_bots),
      _room(schedule, *_match, *player.room, *_setup.local_seat),
      _simulated_player(*_match, *_setup.local_seat, initialize_all_match_bots, setup.habits),
      bonuses(schedule, *_match, *player.game),
      rewards(schedule, *_match, *player.game),
      room(schedule, *_match, *player.room, *player.game) {
  _room->pay(*bonuses, *player.game);
  _match->start();
  play();
}

Battle::~Battle() {
  _player.game->end_match();
}

Task Battle::play() {
  for (Seconds due = 0; !_match->is_over();) {
    // The pace scales the time that passes: at 0.5 a frame as long as two ticks makes only one
    // tick due.
    due += _pace * co_await next_frame();
    for (; due >= TICK; due -= TICK)
      for (int times = _room->is_behind() ? 2 : 1; times > 0; --times) {
        _room->step();
        _match->step();
      }
  }
  over();
}
