/*
 * Listens to one match and adds what its bots do to figures that are kept by level and outlive the
 * match. Each turn clears _has_fired, and each volley clears the three flags of a shot, so a
 * volley with several projectiles counts once for each thing. The plan heard at aiming is kept
 * until a projectile ends, when measure() needs its target.
 */
#include "level_record.h"

#include <cstdio>

static constexpr double FARTHEST_MISS = 1000;  // farther ones, and shots that left the world, count as this

LevelRecord::LevelRecord(const Match& match, std::map<int, LevelFigures>& figures)
    : Living(match.time()), _match(match), _figures(figures) {
  listen(match.rules.turn_started, [this](Seat seat) {
    ++figures_of(seat).turns;
    _has_fired = false;
  });
  listen(match.rules.turn_ended, [this](Seat seat) {
    // Adds 0 or 1. A bot that is dead when its turn ends hasn't given it up.
    figures_of(seat).given_up += !_has_fired && _match.mobiles[seat]->is_alive();
  });
  listen(match.bots.aiming, [this](Seat, const BotShotPlan& plan) { _plan = plan; });
  listen(match.flow.shot_fired, [this](const Volley& volley) {
    _has_fired = true;
    _is_measured = _hit = _hit_own = false;
    LevelFigures& level = figures_of(volley.shooter);
    ++(shot_kind(volley.item) == ShotKind::TELEPORT ? level.teleports : level.shots);
  });
  listen(match.shots.ended, [this](const ProjectileBase& shot, ShotEnd end) { measure(shot, end); });
  for (const VehicleBase& mobile : match.mobiles)
    listen(mobile.hit, [this, &victim = mobile](const Hit&) {
      const std::optional<Seat> shooter = _match.flow.shooter();
      if (!shooter || !_match.flow.is_shot_open()) return;
      const bool own = !_match.field.are_opponents(*shooter, victim.seat());
      // exchange() returns the flag's old value, so only the first hit of a volley on each side
      // counts. One volley can still score both a hit and an own goal.
      if (!std::exchange(own ? _hit_own : _hit, true))
        ++(own ? figures_of(*shooter).own_goals : figures_of(*shooter).hits);
    });
  listen(match.rules.game_won, [this](std::optional<Team> winner) {
    for (const Seat seat : ALL_SEATS)
      if (_match.combatants[seat].plays) {
        ++figures_of(seat).matches;
        figures_of(seat).unplayed +=
            _match.combatants[seat].turns == 0 && !_match.combatants[seat].is_in_play();
        // Without a winner the optional is empty and equals no team, so a draw is a win for
        // nobody.
        figures_of(seat).wins += winner == _match.mobiles[seat]->team();
      }
  });
}

void LevelRecord::measure(const ProjectileBase& shot, ShotEnd end) {
  const Seat shooter = *_match.flow.shooter();
  if (end == ShotEnd::TELEPORTED) ++figures_of(shooter).arrived;
  // Blind shots have no aimed part and aren't measured. Of the others, only the first projectile
  // of a volley to end is.
  if (!_plan.aimed || std::exchange(_is_measured, true)) return;
  // shots_at_target counts from 1, so the first shot goes to index 0. A count of 0 would wrap
  // round to a huge number and be dropped by the next line.
  const size_t number = size_t(_plan.aimed->shots_at_target) - 1;
  if (number >= 3) return;
  // The miss is the distance to a point 26 px from the target's place along y. With the target at
  // (500, 300) that is (500, 274), and a shot that ends at (530, 234) missed by 50.
  const double miss = (shot.position() - _match.mobiles[*_plan.target]->place() - Vec(0, -26)).length();
  figures_of(shooter).miss[number] += std::min(miss, FARTHEST_MISS);
  ++figures_of(shooter).shots_by_number[number];
}

void print(const std::map<int, LevelFigures>& levels) {
  for (const auto& [level, figures] : levels) {
    // A level without matches or shots of a kind shows 0 there instead of dividing by zero.
    const auto mean = [](double sum, int count) { return count ? sum / count : 0; };
    std::printf(
        "level %2d: won %3.0f of 100, missed by %3.0f, %3.0f, %3.0f px, hit with %2.0f of 100 shots, its own "
        "side with %.1f; %d of %d teleports arrived; %.1f turns a match, %d given up; %.1f of 100 died "
        "before their "
        "first turn\n",
        level,
        100 * mean(figures.wins, figures.matches),
        mean(figures.miss[0], figures.shots_by_number[0]),
        mean(figures.miss[1], figures.shots_by_number[1]),
        mean(figures.miss[2], figures.shots_by_number[2]),
        100 * mean(figures.hits, figures.shots),
        100 * mean(figures.own_goals, figures.shots),
        figures.arrived,
        figures.teleports,
        mean(figures.turns, figures.matches),
        figures.given_up,
        100 * mean(figures.unplayed, figures.matches));
  }
}
