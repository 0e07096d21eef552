/*
 * Turns the end of a match into coins, trophies, XP and the data of the result screen. The rules'
 * game_won signal starts it: on_game_won() picks the result, pays through the profile if the match
 * may still be claimed, reads the new totals back and emits paid. One PostMatchConfig travels
 * through all the steps, each of which fills in its part and relies on what earlier ones have set,
 * above all result and pop_pct. If nothing is paid, the reward fields keep their zeros and the
 * subtitle says why.
 */
#include "battle/flow/match_rewards.h"

namespace {

struct BaseReward {
  const char* title;
  int coins, trophies;
};
// Indexed by PostMatchConfig::Result, so the rows must keep the order of that enum: victory,
// defeat, draw. A defeat still gives 30 coins, but costs 5 trophies.
constexpr BaseReward BASE_REWARDS[] = {{"VITÓRIA!", 150, 15}, {"DERROTA", 30, -5}, {"EMPATE!", 50, 2}};
constexpr int MOST_POPULARITY = 50;

// Rounds halves away from zero: 15 with 50 percent is 22.5 and becomes 23.
int boosted(int amount, int percent) {
  return int(std::round(amount * (1 + percent / 100.0)));
}

std::string subtitle(PostMatchConfig::Result result, Team local, int popularity) {
  if (result == PostMatchConfig::DEFEAT) return "FIM DE COMBATE • RECOMPENSA DE PARTICIPAÇÃO";
  // A win here is always the local team's, so that team's colour names the winner.
  const bool won = result == PostMatchConfig::VICTORY;
  const char* what = !won               ? "EMPATE TÉCNICO"
                     : local == Team::B ? "EQUIPE VERMELHA VENCEU"
                                        : "EQUIPE AZUL VENCEU";
  if (popularity > 0) return format_text("{} • BÔNUS DE POPULARIDADE +{}", what, popularity) + "%";
  return format_text("{} • {}", what, won ? "VITÓRIA OFICIAL" : "RECOMPENSA DE COMBATE");
}

}  // namespace

// The setup must name a local seat, since it's dereferenced unchecked. begin_match() here is the
// counterpart of end_match() in on_game_won(), which pays nothing and shows nothing when that
// returns false.
MatchRewards::MatchRewards(Schedule& schedule, const Match& match, GlobalGame& game)
    : Living(schedule), _match(match), _game(game), _local_seat(*match.setup.local_seat) {
  _game.begin_match();
  // A shot's bonuses are saved when it's over.
  listen(match.flow.shot_resolved, [this](const ShotResolution&) { _game.flush_pending_save_now(); });
  listen(match.rules.game_won, [this](std::optional<Team> winner) { on_game_won(winner); });
}

void MatchRewards::on_game_won(std::optional<Team> winner) {
  if (!_game.end_match()) return;
  const VehicleBase& own = *_match.field.mobile(_local_seat);
  // An empty optional equals no team, so a draw leaves this false.
  const bool won = winner == own.team();

  PostMatchConfig config = {
      .result = !winner ? PostMatchConfig::DRAW
                : won   ? PostMatchConfig::VICTORY
                        : PostMatchConfig::DEFEAT,
      .pop_pct = std::clamp(own.pilot().popularity_pct, 0, MOST_POPULARITY),
      .is_online_rematch_available = _match.setup.is_online,
      .team_size = _match.setup.team_size};
  config.title_text = BASE_REWARDS[config.result].title;
  const bool has_lost_room = _match.setup.is_online && !_match.rules.obeys_room();
  // The room is checked first, so a match that has lost it doesn't even ask for the claim.
  if (!has_lost_room && _game.claim_turn(_match.setup.kept_match, GlobalGame::MATCH_END)) {
    config.subtitle_text = subtitle(config.result, own.team(), config.pop_pct);
    pay(config, won);
  } else {
    config.subtitle_text = has_lost_room ? "SEM CONEXÃO COM O SERVIDOR" : "PARTIDA JÁ CONTABILIZADA";
    // Nothing was paid, so the screen mustn't show a popularity bonus either.
    config.pop_pct = 0;
  }
  // Read only after pay(), so that totals and level include this match's rewards.
  config.total_coins = _game.coins();
  config.total_trophies = _game.trophies();
  config.new_lvl = _game.player_level();
  config.cur_xp = _game.player_xp();
  config.req_xp = Levels::get_xp_required_for_level(config.new_lvl);
  config.rank_title = Ranks::get_level_rank_title(config.new_lvl);
  // Needs new_lvl from above, which the local player's row shows.
  config.match_stats = stats(winner, config);
  paid(config);
}

void MatchRewards::pay(PostMatchConfig& config, bool won) {
  const BaseReward& base = BASE_REWARDS[config.result];
  pay_coins_and_trophies(config, base.coins, base.trophies);
  _game.record_mission_progress("mission_play_matches", 1);
  if (won) _game.record_mission_progress("mission_win_match", 1);
  _game.count_finished_match();
  pay_xp(config, won);
}

void MatchRewards::pay_coins_and_trophies(PostMatchConfig& config, int coins, int trophies) {
  config.base_coins = config.reward_coins = coins;
  config.reward_trophies = trophies;
  if (config.pop_pct > 0) {
    // Popularity is worth at least one coin: 30 with 1 percent rounds back to 30, so 31 are paid.
    // With 50 percent, 150 become 225, and the bonus is 75.
    config.reward_coins = std::max(coins + 1, boosted(coins, config.pop_pct));
    config.pop_gold_bonus = config.reward_coins - coins;
    // Only gains grow. A defeat's -5 would otherwise become -8 with 50 percent.
    if (trophies > 0) config.reward_trophies = boosted(trophies, config.pop_pct);
  }
  // The set bonus is reckoned on the coins with popularity, but booked under base_coins, so that
  // base_coins + pop_gold_bonus is still reward_coins. If a set made 198 of 150 + 30, the base
  // would be 168 and the popularity bonus still 30.
  const int with_set = Cosmetics::with_set_bonus(config.reward_coins, _game.get_equipped_avatar());
  config.base_coins += with_set - config.reward_coins;
  config.reward_coins = with_set;
  _game.add_coins(config.reward_coins);
  _game.add_trophies(config.reward_trophies);
}

// A draw counts as a loss here. Popularity adds its XP afterwards, which can lead to another level.
void MatchRewards::pay_xp(PostMatchConfig& config, bool won) {
  // Kept from before both XP steps, so the flags at the end compare the net change of the two
  // together.
  const int level_before = _game.player_level();
  const XpResult result = _game.apply_duel_xp_result(compute_opposing_team_average_level(), won);
  config.xp_delta = result.xp_delta;
  if (config.pop_pct > 0 && config.xp_delta > 0) {
    // At least 1 here as well: 10 XP with 3 percent give 0.3, which would round to nothing. Lost
    // XP isn't touched, or popularity would deepen the loss.
    config.xp_popularity_bonus = std::max(1, int(std::round(config.xp_delta * config.pop_pct / 100.0)));
    config.xp_delta += config.xp_popularity_bonus;
    _game.apply_xp_delta_with_demotion(config.xp_popularity_bonus);
  }
  config.leveled_up = _game.player_level() > level_before;
  config.leveled_down = _game.player_level() < level_before;
}

// Rounds the mean to a whole level: 4 and 5 give 4.5, so 5. Rivals who have died or left still
// count as long as their seat plays. At least one must, since their number is the divisor.
int MatchRewards::compute_opposing_team_average_level() const {
  int sum = 0, rivals = 0;
  for (const Seat seat : ALL_SEATS) {
    if (!_match.combatants[seat].plays || !_match.field.are_opponents(seat, _local_seat)) continue;
    sum += _match.combatants[seat].level;
    ++rivals;
  }
  return Ranks::clamp_level(int(std::round(double(sum) / rivals)));
}

std::vector<ParticipantMatchStats> MatchRewards::stats(
    std::optional<Team> winner, const PostMatchConfig& config) const {
  std::vector<ParticipantMatchStats> rows;
  for (const Seat seat : ALL_SEATS) {
    const CombatantState& combatant = _match.combatants[seat];
    if (!combatant.plays) continue;
    const VehicleBase& mobile = *_match.field.mobile(seat);
    const bool is_local = seat == _local_seat;
    rows.push_back(
        {.player_name = sanitize_combat_name(combatant.name),
         .vehicle_id = mobile.mobile(),
         .team = mobile.team(),
         .is_winner_team = winner == mobile.team(),
         .is_local_player = is_local,
         .slot_idx = seat,
         .damage_dealt = int(std::round(combatant.damage_dealt)),
         .kills = combatant.kills,
         .rank_lvl = is_local ? config.new_lvl : combatant.level,
         .pop_pct = std::clamp(mobile.pilot().popularity_pct, 0, MOST_POPULARITY),
         .loadout = _match.setup.seats[seat].avatar_loadout});
  }
  return rows;
}
