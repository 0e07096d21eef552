#include "level_record.h"

#include <cstdio>

static constexpr double FARTHEST_MISS = 1000;  // also of what left the world

LevelRecord::LevelRecord(const Match& match, std::map<int, LevelFigures>& figures)
    : Living(match.time()), _match(match), _figures(figures) {
  listen(match.rules.turn_started, [this](Seat seat) {
    ++its(seat).turns;
    _has_fired = false;
  });
  listen(match.rules.turn_ended, [this](Seat seat) {
    its(seat).given_up += !_has_fired && _match.mobiles[seat]->is_alive();
  });
  listen(match.bots.aiming, [this](Seat, const BotShotPlan& plan) { _plan = plan; });
  listen(match.flow.shot_fired, [this](const Volley& volley) {
    _has_fired = true;
    _is_measured = _hit = _hit_own = false;
    LevelFigures& figures = its(volley.shooter);
    ++(shot_kind(volley.item) == ShotKind::TELEPORT ? figures.teleports : figures.shots);
  });
  listen(match.shots.ended, [this](const ProjectileBase& shot, ShotEnd end) { measure(shot, end); });
  for (const VehicleBase& mobile : match.mobiles)
    listen(mobile.hit, [this, &victim = mobile](const Hit&) {
      const std::optional<Seat> shooter = _match.flow.shooter();
      if (!shooter || !_match.flow.is_shot_open()) return;
      const bool own = !_match.field.are_opponents(*shooter, victim.seat());
      if (!std::exchange(own ? _hit_own : _hit, true)) ++(own ? its(*shooter).own_goals : its(*shooter).hits);
    });
  listen(match.rules.game_won, [this](std::optional<Team> winner) {
    for (const Seat seat : ALL_SEATS)
      if (_match.combatants[seat].plays) {
        ++its(seat).matches;
        its(seat).unplayed += _match.combatants[seat].turns == 0 && !_match.combatants[seat].is_in_play();
        its(seat).wins += winner == _match.mobiles[seat]->team();
      }
  });
}

void LevelRecord::measure(const ProjectileBase& shot, ShotEnd end) {
  const Seat shooter = *_match.flow.shooter();
  if (end == ShotEnd::TELEPORTED) ++its(shooter).arrived;
  if (!_plan.aimed || std::exchange(_is_measured, true)) return;
  const size_t number = size_t(_plan.aimed->shots_at_target) - 1;
  if (number >= 3) return;
  const double miss = (shot.position() - _match.mobiles[*_plan.target]->place() - Vec(0, -26)).length();
  its(shooter).miss[number] += std::min(miss, FARTHEST_MISS);
  ++its(shooter).shots_by_number[number];
}

void print(const std::map<int, LevelFigures>& levels) {
  for (const auto& [level, its] : levels) {
    const auto part = [](double of, int all) { return all ? of / all : 0; };
    std::printf(
        "level %2d: won %3.0f of 100, missed by %3.0f, %3.0f, %3.0f px, hit with %2.0f of 100 shots, its own "
        "side with %.1f; %d of %d teleports arrived; %.1f turns a match, %d given up; %.1f of 100 died "
        "before their "
        "first turn\n",
        level,
        100 * part(its.wins, its.matches),
        part(its.miss[0], its.shots_by_number[0]),
        part(its.miss[1], its.shots_by_number[1]),
        part(its.miss[2], its.shots_by_number[2]),
        100 * part(its.hits, its.shots),
        100 * part(its.own_goals, its.shots),
        its.arrived,
        its.teleports,
        part(its.turns, its.matches),
        its.given_up,
        100 * part(its.unplayed, its.matches));
  }
}
