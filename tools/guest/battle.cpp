/*
 * Plays one online match for a player who sits in a room, with a bot's thumb on the local seat.
 * The constructor builds the match from the player's game, tells the online side who is there and
 * starts play(), which steps both in fixed ticks as frames pass. Room events keep _awaited up to
 * date, and attendance() joins it with the roster whenever the room changes.
 */
#include "battle.h"

#include "ai/bot_tactical_brain.h"
#include "battle/setup/rules/battle_map.h"

Battle::Battle(Schedule& schedule, OnlinePlayer& player, Random& random, MapLoader& maps)
    : Living(schedule),
      _player(player),
      _setup(take_match_setup(*player.game, random)),
      _match(_setup, load_battle_map(maps, _setup.map, _setup.seed), initialize_all_match_bots),
      _online(*_match, player.room->row(), *_setup.local_seat),
      _thumb(*_match, *_online, *_setup.local_seat, initialize_all_match_bots, Habits{.swaps = 0}) {
  player.game->begin_match();
  listen(player.room->heard, [this](RoomEvent event, const Record& record) {
    const std::optional<Seat> seat = find_seat(int(record.number("slot_idx", -1, -1, SEATS)));
    if (!seat) return;
    if (event == RoomEvent::PLAYER_DISCONNECTED && record.flag("paused_match", false)) _awaited.add(*seat);
    if (event == RoomEvent::PLAYER_RECONNECTED || event == RoomEvent::PLAYER_ABANDONED) _awaited.take(*seat);
  });
  listen(player.room->changed, [this] { _online->hear(attendance()); });
  _online->hear(attendance());
  _match->start();
  play();
}

Battle::~Battle() {
  _player.game->end_match();
}

Attendance Battle::attendance() const {
  const NextMatch& room = _player.game->next_match;
  Attendance now = {.host = room.room_host_slot_idx};
  for (const Seat seat : ALL_SEATS) {
    const RosterEntry& entry = room.seats[seat];
    if (entry.abandoned)
      now.gone.add(seat);
    else if (!entry.is_bot && !entry.is_connected)
      now.missing.add(seat);
  }
  // A seat counts as awaited only while it is also missing, so an entry in _awaited has no effect
  // once its player is connected or has abandoned.
  now.awaited = _awaited.within(now.missing);
  return now;
}

// Two ticks for one while a later turn waits, or all would wait for him.
Task Battle::play() {
  for (Seconds due = 0; !_match->is_over();) {
    due += co_await next_frame();
    // What is left below a tick stays in due: a frame of 2.5 ticks goes round twice and hands half
    // a tick to the next frame.
    for (; due >= TICK; due -= TICK)
      for (int times = _player.room->row().is_behind() ? 2 : 1; times > 0; --times) {
        _online->step();
        _match->step();
      }
  }
  over();
}
