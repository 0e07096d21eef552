#include "battle/flow/match.h"

#include "battle/flow/respawn.h"
#include "battle/setup/rules/spawning.h"

static BotMinds make_minds(const MatchSetup& setup, const Combatants& combatants, const MakeBotMinds& make) {
  std::vector<BotSeat> bots;
  for (int seat = 0; seat < SEATS; ++seat)
    if (const CombatantState& its = combatants[size_t(seat)]; its.plays && its.is_bot)
      bots.push_back(
          {.seat = seat,
           .level = its.level,
           .team_size = setup.team_size,
           .deck = setup.seats[size_t(seat)].battle_items});
  return make(bots, setup.rival_level, uint64_t(setup.private_seed) + 1);
}

Match::Match(const MatchSetup& its, const MapData& its_map, const MakeBotMinds& make)
    : Living(schedule),
      setup(its),
      map(its_map),
      terrain(map),
      mobiles(Spawning::spawn_mobiles(setup, terrain.island())),
      combatants(Spawning::seat_combatants(setup)),
      shots(Battlefield{terrain, weather, cannon, mobiles}),
      rules(
          {.mode = setup.mode,
           .score_lives = setup.score_lives(),
           .max_wind = map.wind_max,
           .wind_seed = setup.seed,
           .combatants = 2 * setup.team_size},
          *this,
          terrain,
          mobiles,
          combatants),
      field{{terrain, weather, cannon, mobiles}, shots, rules, combatants, map.gravity},
      flow(
          schedule,
          field,
          setup,
          [this](int seat, BattleItemId item) { return bots->take_item(seat, item); }),
      ledger(schedule, field, *flow),
      bots(schedule, field, *flow, make_minds(setup, combatants, make)) {
  weather.apply_live_weather_config(setup.weather);
  rules.setup_match();

  for (const auto& mobile : mobiles)
    if (mobile) listen(mobile->died, [this](VehicleBase& it) { _died |= 1u << it.seat(); });
  listen(rules.turn_started, [this](int) { begin_turn(); });
  listen(rules.turn_ended, [this](int seat) {
    bots->stop();
    flow->end_turn(seat);
  });
  listen(rules.turn_timed_out, [this](int seat) { _bot_timeouts += combatants[size_t(seat)].is_bot; });
  listen(rules.game_won, [this](std::optional<Team>) { bots->stop(); });
  listen(rules.participant_eliminated, [this](int seat, EliminationReason why) {
    if (!has_left(why) && why != EliminationReason::SCORE_ZERADO)
      ledger->record_participant_kill(seat, mobiles[size_t(seat)]->life(), true);
  });
}

void Match::start() {
  rules.start_match();
}

bool Match::think(const Pace& pace) {
  return bots->think(pace);
}

void Match::step() {
  while (!think(AT_ONCE)) {
  }
  rules.step();
  const double gravity = field.effective_gravity();
  for (const auto& mobile : mobiles)
    if (mobile) mobile->step(terrain.island(), gravity);
  shots.step();
  ledger->attribute_craters();
  flow->step();
  schedule.advance(TICK);
  settle_deaths();
  rules.end_step();
  terrain.end_step();
}

int Match::safety_nets() const {
  return rules.safety_nets() + flow->safety_nets() + _bot_timeouts;
}

void Match::begin_turn() {
  flow->begin_turn();
  advance_weather();
  bots->stop();
  play_for_bot();
}

void Match::play_for_bot() {
  const std::optional<int> seat = rules.current_player();
  if (!_drives_bots || is_paused() || is_shot_open() || !seat || !rules.is_turn_of(*seat)) return;
  if (combatants[size_t(*seat)].is_bot) bots->play(*seat);
}

// Where the server decides the weather, this is the place that lets it.
void Match::advance_weather() {
  weather.advance_turn();
}

void Match::wait_for(int seat, bool missing) {
  const bool was_paused = is_paused();
  _missing = missing ? _missing | 1u << seat : _missing & ~(1u << seat);
  if (is_paused() && !was_paused) bots->stop();
  if (!is_paused() && was_paused) play_for_bot();
}

void Match::drive_bots(bool here) {
  if (std::exchange(_drives_bots, here) == here) return;
  here ? play_for_bot() : bots->stop();
}

void Match::settle_deaths() {
  const unsigned died = std::exchange(_died, 0);
  for (int seat = 0; seat < SEATS; ++seat)
    if (died >> seat & 1 && !try_handle_tag_emergency_swap(*mobiles[size_t(seat)])) rules.note_death(seat);
}

// Whoever falls is lost with both of his mobiles.
bool Match::try_handle_tag_emergency_swap(VehicleBase& mobile) {
  const bool has_partner = mobile.tag_partner() && mobile.tag_partner()->is_alive;
  if (rules.is_game_over() || !has_partner || mobile.place().y >= ABYSS_Y) return false;
  const MobileId outgoing = mobile.mobile();
  ledger->record_participant_kill(mobile.seat(), mobile.life(), false);
  mobile.perform_tag_swap(false);
  tag_emergency(mobile.seat(), outgoing);
  return true;
}

void Match::respawn_vehicle_from_sky(int seat, int lives_left) {
  VehicleBase& mobile = *mobiles[size_t(seat)];
  ledger->record_participant_kill(seat, mobile.life() - 1, false);
  std::vector<double> others;
  for (int other = 0; other < SEATS; ++other)
    if (other != seat && field.lives(other)) others.push_back(mobiles[size_t(other)]->place().x);
  const Vec landing = find_respawn_place(
      terrain.columns(), others, setup.seed_of_room_or(OFFLINE_RESPAWN_SEED), seat, lives_left);
  mobile.drop_from_sky(landing);
  dropped_from_sky(seat, landing);
}
