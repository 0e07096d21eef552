#include "battle/online/battle_room.h"

#include "battle/online/battle_records.h"

BattleRoom::BattleRoom(const Schedule& schedule, const Match& match, RoomLink& link, GlobalGame& game)
    : Living(schedule), _match(match), _link(link), _game(game) {
  listen(match.rules.game_won, [this](std::optional<Team> winner) { tell_end(winner); });
  if (!match.setup.is_online) return;
  listen(link.rematch_ready, [this] {
    if (!_match.rules.is_game_over()) return;
    _is_ready = true;
    ready();
  });
  listen(link.kicked, [this] { lost(); });
  listen(link.changed, [this] {
    if (_link.where() == RoomLink::NOWHERE && _game.end_match()) lost();
  });
}

// A room that leads the match knows of its end. One that no longer answers is given up, and one in which
// nobody else has played has to be told.
void BattleRoom::tell_end(std::optional<Team> winner) {
  if (_match.setup.is_online) {
    if (!_match.rules.obeys_room()) _link.stop_reconnecting();
    return;
  }
  if (!is_there()) return;
  Record end;
  write_winner(end, winner);
  _link.send(RoomEvent::MATCH_OVER, end);
}

void BattleRoom::abandon() {
  if (_game.end_match() && _game.claim_turn(_match.setup.kept_match, GlobalGame::MATCH_END))
    _game.apply_match_abandon_penalty();
  if (is_there()) _link.abandon();
  _game.flush_pending_save_now();
}

void BattleRoom::leave() {
  if (is_there()) _link.leave(true);
}

void BattleRoom::play_again() {
  _link.send(RoomEvent::RETURN_TO_LOBBY);
}
