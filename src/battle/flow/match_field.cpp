/*
 * Assembles a match from its setup and map, and tells whether anything on the field still moves.
 */
#include "battle/flow/match_field.h"

#include "battle/setup/rules/spawning.h"

// Members are built in the order the struct declares them. Mobiles need the terrain's island, and
// shots and rules take parts declared before them, so moving a field up or down could hand over
// one that isn't built yet.
MatchField::MatchField(const MatchSetup& setup, const MapData& map, BattleHost& host)
    : terrain(map),
      mobiles(Spawning::spawn_mobiles(setup, terrain.island())),
      combatants(Spawning::seat_combatants(setup)),
      shots(Battlefield{terrain, weather, cannon, mobiles}),
      rules(
          {.mode = setup.mode,
           .score_lives = setup.get_initial_team_score_lives(),
           .max_wind = map.wind_max,
           .wind_seed = setup.seed,
           .combatants = 2 * setup.team_size,
           .is_lesson = setup.is_lesson},
          host,
          terrain,
          mobiles,
          combatants),
      base_gravity(map.gravity) {
  weather.apply_live_weather_config(setup.weather);
}

bool MatchField::is_anything_moving() const {
  constexpr double LOST_FROM = ABYSS_Y + 20;  // after the match's end, what falls there falls for ever
  // Dead mobiles count as still, wherever they are.
  return shots.in_flight() > 0 || std::ranges::any_of(mobiles, [&](const VehicleBase& mobile) {
           return mobile.is_alive() && !mobile.at_rest(island()) && mobile.place().y < LOST_FROM;
         });
}
