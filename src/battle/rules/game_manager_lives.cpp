// Falls, deaths, lives and victory.
#include "ballistics/ground_queries.h"
#include "battle/rules/game_manager.h"
#include "vehicles/rules/battle_log.h"

namespace {

// A mobile at or beyond either of these x counts as fallen, whatever its height.
constexpr double WORLD_LEFT_X = -248, WORLD_RIGHT_X = 3098;
constexpr double LOST_UNDER_COLUMN = 16;

// The search for a place and its last resort both stay between these x, well inside the limits at
// which a mobile counts as fallen, so a rescue can't put it back outside the world.
constexpr double RESCUE_LEFT_X = 80, RESCUE_RIGHT_X = 2760, RESCUE_Y = 380, RESCUE_STEP = 40;
constexpr double RESCUE_HEIGHT = 22;

// The nearest even ground, since the nearest of all is a hole's rim; or else any that carries a mobile.
Vec place_of_rescue(const ColumnTable& columns, double fallen_at) {
  const auto within = [](double x) { return std::clamp(x, RESCUE_LEFT_X, RESCUE_RIGHT_X); };
  const double here = within(fallen_at);
  // The first pass takes only even ground, the second any that carries. Each goes outwards in
  // steps of 40, so the nearest match wins, and the left one on a tie. From a fall at x = -300,
  // here is 80. The left side then stays clamped to 80 while the right tries 120, 160 and so on.
  // The span is 2680, so the loop reaches the far end from either side.
  for (const bool must_be_even : {true, false})
    for (double aside = 0; aside <= RESCUE_RIGHT_X; aside += RESCUE_STEP)
      for (const double x : {within(here - aside), within(here + aside)}) {
        const double ground = GroundQueries::get_actual_terrain_height_at(columns, x);
        const bool carries = ground > 60 && ground < 1040 && columns.has_true_support_below_tank(x, ground);
        if (carries && (!must_be_even || GroundQueries::is_even(columns, x)))
          return {x, ground - RESCUE_HEIGHT};
      }
  // Nothing carries a mobile within the whole range, so it is put at a fixed height above or in
  // whatever is there.
  return {here, RESCUE_Y};
}

}  // namespace

// Deaths are only noted here and no life is taken, so when several mobiles fall in one pass, the
// first can't end the match or the turn before the others are seen. A guarded mobile is set back
// at once and leaves no death.
void GameManager::look_for_falls() {
  for (const Seat seat : ALL_SEATS) {
    if (!combatant(seat).is_in_play()) continue;
    VehicleBase& it = mobile(seat);
    if (it.is_dropping() || it.at_rest(_terrain.island())) continue;
    if (!has_fallen(it)) continue;
    const char* name = combatant(seat).label.c_str();
    if (it.is_bungee_guarded()) {
      BattleLog::tell("GameManager: {} caiu no abismo, mas foi SALVO pelo BUNGEE GUARD!", name);
      rescue(it);
    } else {
      BattleLog::tell("GameManager: {} caiu no abismo (BUNGEE)!", name);
      note_death(seat, EliminationReason::QUEDA_ABISMO);
    }
  }
}

bool GameManager::has_fallen(const VehicleBase& it) const {
  const Vec place = it.place();
  if (place.x <= WORLD_LEFT_X || place.x >= WORLD_RIGHT_X) return true;
  const ColumnTable& columns = _terrain.columns();
  // Support is asked before the depth, so a mobile that stands on low ground isn't lost for its
  // height alone.
  if (columns.has_true_support_below_tank(place.x, place.y)) return false;
  // Through a hole, a mobile is lost as soon as it has left the rock around it.
  const double bottom = columns.get_column_bottom_y_near(place.x);
  // y grows downwards. With a column that ends at 500, the mobile is lost from 516 on, or from
  // ABYSS_Y if that comes first. A bottom of 80 or less isn't used as a measure, and ABYSS_Y alone
  // decides.
  return place.y >= (bottom > 80 ? std::min(ABYSS_Y, bottom + LOST_UNDER_COLUMN) : ABYSS_Y);
}

void GameManager::rescue(VehicleBase& it) {
  it.set_down(place_of_rescue(_terrain.columns(), it.place().x), _terrain.island());
  it.end_bungee_guard();
  bungee_guard_rescued(it.seat());
}

void GameManager::note_death(Seat seat, EliminationReason reason) {
  Death& death = _deaths[seat];
  // The first reason noted for a life stays, so a mobile that is noted again in the same life
  // keeps it. A new life number replaces the old note.
  if (death.life != mobile(seat).life()) death = {mobile(seat).life(), reason};
}

bool GameManager::handle_participant_death_or_fall(Seat seat, EliminationReason reason) {
  if (_is_game_over || !combatant(seat).is_in_play()) return false;
  // Clears what was noted for this seat, since the death is settled right here and would otherwise
  // cost a second life.
  _deaths[seat] = {};
  Deaths deaths;
  deaths[seat] = {mobile(seat).life(), reason};
  settle(deaths);
  // True if the player has come back, which happens in SCORE while the team has lives left.
  return combatant(seat).is_in_play();
}

// All deaths of a tick come before the question who has won.
void GameManager::settle(const Deaths& deaths) {
  // A life of 0 marks a seat without a death.
  for (const Seat seat : ALL_SEATS)
    if (deaths[seat].life > 0) take_life(seat, deaths[seat].reason);
  // Lives belong to the team, so one player's death can use up the last while others still stand.
  // These go out here, before the victory check.
  end_teams_without_lives();
  if (check_victory_conditions()) return;

  // The end of an open shot ends the turn, too.
  if (!_is_turn_active || _host.is_shot_open()) return;
  // Reading _current relies on an active turn having a seat, so whoever clears one must clear the
  // other, as drop_turn() does.
  const Death& death = deaths[*_current];
  if (!combatant(*_current).is_in_play()) return drop_turn();
  // A player who died otherwise and was brought back keeps the turn. Only a fall into the abyss
  // costs it.
  if (death.life == 0 || death.reason != EliminationReason::QUEDA_ABISMO) return;
  mobile(*_current).add_delay(LEAST_SHOT_DELAY);  // or the fallen player would have the next turn, too
  end_current_turn();
}

void GameManager::take_life(Seat seat, EliminationReason reason) {
  VehicleBase& it = mobile(seat);
  int& lives = _lives[size_t(it.team())];
  // Two deaths in one tick may share the last life: the first takes 1 to 0, the second stays at 0,
  // and both players are eliminated.
  lives = std::max(0, lives - 1);
  score_lives_changed(_lives[0], _lives[1]);
  // Outside SCORE a death is final, whatever the count says. In SCORE, going from 2 lives to 1
  // brings the player back, and from 1 to 0 eliminates.
  if (_mode != MatchRuleMode::SCORE || lives == 0) return eliminate(seat, reason);

  BattleLog::tell(
      "GameManager [SCORE]: {} perdeu 1 vida ({}). Vidas restantes da equipe {}: {} -> RENASCENDO DO CÉU!",
      combatant(seat).label,
      name_of(reason),
      name_of(it.team()),
      lives);
  if (reason == EliminationReason::QUEDA_ABISMO) {
    it.trigger_death_soul_ascension(true);
    // The place is read before the respawn, so it is still the one where the mobile fell.
    _host.notify_score_bungee_fall_at(seat, it.place());
  }
  it.revive_for_score_respawn();
  _host.respawn_vehicle_from_sky(seat, lives);
  participant_respawned(seat, lives);
}

// Doesn't check if the seat is still in play. A caller that may meet an eliminated seat has to ask
// first, or the elimination would be announced twice.
void GameManager::eliminate(Seat seat, EliminationReason reason) {
  VehicleBase& it = mobile(seat);
  BattleLog::tell(
      "GameManager: Eliminando participante: {} por motivo: {}", combatant(seat).label, name_of(reason));
  combatant(seat).ended = reason;
  it.set_tag_partner({});
  if (!has_left(reason)) it.trigger_death_soul_ascension(reason == EliminationReason::QUEDA_ABISMO);
  it.enter_defeated_wreck_state();
  participant_eliminated(seat, reason);
}

void GameManager::end_teams_without_lives() {
  if (_mode != MatchRuleMode::SCORE) return;
  for (const Seat seat : ALL_SEATS)
    if (combatant(seat).is_in_play() && _lives[size_t(mobile(seat).team())] == 0)
      eliminate(seat, EliminationReason::SCORE_ZERADO);
}

// Its player is gone. The next turn begins when the tick ends.
void GameManager::drop_turn() {
  _current.reset();
  _is_turn_active = false;
  plan_next_turn({});
}

void GameManager::eliminate_participant(Seat seat, EliminationReason reason) {
  if (_is_game_over || !combatant(seat).is_in_play()) return;
  eliminate(seat, reason);
  // The turn is touched only if the eliminated player held it and the match goes on.
  if (check_victory_conditions() || !_is_turn_active || _current != seat) return;
  if (has_left(reason) || !_host.is_shot_open()) drop_turn();  // otherwise the end of the shot ends the turn
}

void GameManager::set_score_lives(int team_a, int team_b) {
  _lives = {std::max(0, team_a), std::max(0, team_b)};
  score_lives_changed(_lives[0], _lives[1]);
}

// Ends the match directly, without judge() and even when the room has the say. The losers are
// eliminated one by one without take_life(), so their lives are set to 0 in one step afterwards.
void GameManager::force_team_victory_by_abandon(Team winner) {
  if (_is_game_over) return;
  BattleLog::tell("GameManager: VITORIA POR ABANDONO -> {}", name_of(winner));
  ++_transition_seq;
  for (const Seat seat : ALL_SEATS)
    if (combatant(seat).is_in_play() && mobile(seat).team() != winner)
      eliminate(seat, EliminationReason::ABANDONOU);
  lose_all_lives(other(winner));
  end_match(winner);
}

// Takes back an elimination, but neither returns a life to the team nor gives back a turn.
void GameManager::bring_back(Seat seat) {
  if (_is_game_over || combatant(seat).is_in_play()) return;
  combatant(seat).ended.reset();
  mobile(seat).revive_for_score_respawn();
}

// True once the match is over.
bool GameManager::check_victory_conditions() {
  if (_is_game_over) return true;
  const std::optional<Verdict> now = judge();
  // The first verdict is kept, even if a later call would judge otherwise.
  if (now && !_verdict) _verdict = now;
  if (now && _leaves_end_to_room) obey_room(true);
  // While the room has the say, the verdict is only remembered and the match stays open, so the
  // result is false.
  if (now && !_obeys_room) end_by_result(now->winner);
  return _is_game_over;
}

// An empty result means that the match goes on. A Verdict without a winner is a draw: nobody is
// left on either side.
std::optional<GameManager::Verdict> GameManager::judge() const {
  std::array<bool, 2> is_left = {};
  for (const Seat seat : ALL_SEATS)  // in SCORE, dead players in play are about to come back
    if (combatant(seat).is_in_play() && (_mode == MatchRuleMode::SCORE || mobile(seat).is_alive()))
      is_left[size_t(mobile(seat).team())] = true;
  if (is_left[0] && is_left[1]) return {};
  return Verdict{is_left[0] ? std::optional(Team::A) : is_left[1] ? std::optional(Team::B) : std::nullopt};
}

void GameManager::end_by_result(std::optional<Team> winner) {
  if (_is_game_over) return;
  if (winner && _mode == MatchRuleMode::SCORE) lose_all_lives(other(*winner));
  if (winner)
    BattleLog::tell("GameManager: VITORIA DO TIME -> {}", name_of(*winner));
  else
    BattleLog::tell("GameManager: EMPATE! Todos os combatentes foram eliminados.");
  end_match(winner);
}

void GameManager::lose_all_lives(Team team) {
  _lives[size_t(team)] = 0;
  score_lives_changed(_lives[0], _lives[1]);
}

void GameManager::end_match(std::optional<Team> winner) {
  // Set before game_won is told, so a listener that reports another death or elimination finds the
  // match closed.
  _is_game_over = true;
  _is_turn_active = _is_charging = false;
  _advance.reset();
  _winner = winner;
  game_won(winner);
}
