// What is shown when a match ends.
#include "battle/battle_arena.h"

namespace {

constexpr Seconds CELEBRATED = 4.2;  // from the last blow, or from the match's end if that's LONG_PAST
constexpr Seconds STILL_FRESH = 3;   // an older blow isn't shown again
constexpr Seconds LONG_PAST = 8;
constexpr Seconds ARRIVES = 0.36, SLOWED_FOR = 0.42;  // at the victim
constexpr double SLOWED_TO = 0.42, CALM = 6;
constexpr double LEAST_ZOOM = 0.5, CLOSE_TO_VICTIM = 1.22, CLOSE_TO_WINNER = 1.35;
constexpr Vec OVER_VICTIM = {0, -58};
constexpr float DEEPEST = 700;  // the camera follows no fall further down

}  // namespace

Task BattleArena::show_end(std::optional<Team> winner) {
  // Set before all else: from here on, new shots and blasts no longer take the camera, and the
  // banners' column moves up.
  _is_ending = true;
  const Seconds since_blow = now(REAL) - _last_blow.when;
  // Counted from the blow, so a late call waits less: after 1 s, 3.2 s remain. After 5 s the time
  // is already over, and the `max` below turns the wait into zero. A blow more than 8 s old gives
  // the full 4.2 s.
  const Seconds over = now(REAL) + CELEBRATED - (since_blow <= LONG_PAST ? since_blow : 0);
  if (winner)
    for (const Seat seat : standing(*winner)) _fighters->celebrate(seat);
  if (since_blow <= STILL_FRESH) co_await show_last_blow();
  _kills->make_way();
  if (winner) show_winners(*winner);
  co_await seconds(std::max(0.0, over - now(REAL)), REAL);
  ended();
}

// The camera goes to the victim and stays there.
Task BattleArena::show_last_blow() {
  const Seat victim = _last_blow.victim;
  if (_kills->in_shot() == 1) _kills->make_way();  // its banner would say the same
  _last_kill->show(_last_blow.killer ? name(*_last_blow.killer) : "Vencedor", name(victim));
  _camera->calm_shake(CALM);
  _camera->slow_down(SLOWED_TO, SLOWED_FOR);
  const Camera from = _camera->view();
  // The view never zooms out on its way: 0.8 goes to 1.22, but 1.4 stays.
  const double zoom = std::max(LEAST_ZOOM, from.zoom), close = std::max(zoom, CLOSE_TO_VICTIM);
  const Seconds began = now(REAL);
  for (Seconds age = 0; age < LastKill::LASTS; age = now(REAL) - began) {
    // Fast at first, then gentle: after 0.18 s, half the time, about 84% of the way is done.
    const double gone = 1 - std::pow(1 - straight(age / ARRIVES), 1 / 0.38);
    Vec sight = _fighters->place(victim).value_or(_match->mobiles[victim]->place());
    sight.y = std::min(sight.y, DEEPEST);
    _camera->set_user_zoom(mix(zoom, close, gone));
    // Mixed from the fixed start to where the victim is now, so that the camera also keeps up with
    // one that's still falling.
    _camera->hold_at(from.centre + (sight + OVER_VICTIM - from.centre) * gone);
    co_await next_frame(REAL);
  }
}

std::vector<Seat> BattleArena::standing(Team team) const {
  std::vector<Seat> seats;
  for (const Seat seat : ALL_SEATS)
    if (_match->field.lives(seat) && _match->mobiles[seat]->team() == team) seats.push_back(seat);
  return seats;
}

void BattleArena::show_winners(Team team) {
  const std::vector<Seat> winners = standing(team);
  if (winners.empty()) return;
  // The last shooter is shown if he's among the winners still standing, otherwise the first of
  // them by seat.
  const auto last_shooter = std::ranges::find(winners, _match->flow.shooter());
  const Seat star = last_shooter == winners.end() ? winners[0] : *last_shooter;
  _camera->clear_manual_pan_lock();
  // Asks for the place again each time, so the view follows the star; the player's own panning is
  // unlocked first.
  _camera->hand_back_to([this, star] {
    const auto place = _fighters->place(star);
    return place ? std::optional(*place + CHEST) : std::nullopt;
  });
  _camera->set_user_zoom(CLOSE_TO_WINNER, true);
  for (const Seat seat : winners) _fighters->triumph(seat);
}
