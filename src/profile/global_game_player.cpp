/*
 * Changes what the player owns, has chosen and has earned. The usual path is to alter _profile,
 * mark in _cloud what the server has yet to confirm, refresh the seats if the change concerns
 * them, and ask for a save. Balances go through change(), which keeps them in range; experience is
 * stored as one climbed total. The private helpers change() and wear() don't save, so that a
 * caller can join several changes in one save.
 */
#include "profile/global_game.h"

// What the player earns, spends, chooses and wears.

constexpr int ABANDON_PENALTY_TROPHIES = -15, ABANDON_PENALTY_XP = -100, ABANDON_PENALTY_COINS = -100;

// Balances

void GlobalGame::change(int Numbers<int>::* number, int by) {
  // Adds in 64 bits, so that a large amount can't overflow before the clamp. With 60 coins, -100
  // leaves 0, not -40. A loss is marked as unconfirmed, a gain isn't.
  int& it = _profile.numbers.*number;
  it = int(std::clamp<int64_t>(int64_t(it) + by, 0, MOST_OF_ANYTHING));
  if (by < 0) _cloud.mark_unconfirmed(number == &Numbers<int>::trophies ? PENALISED : SPENT);
}

void GlobalGame::add_coins(int amount) {
  change(&Numbers<int>::coins, amount);
  save_progress();
}

void GlobalGame::add_gems(int amount, const std::string& reason) {
  if (amount <= 0) return;
  change(&Numbers<int>::gems, amount);
  log_line(format_text(
      "GlobalGame: +{} Gemas adicionadas (motivo: {}). Saldo atual: {} Gemas.", amount, reason, gems()));
  save_progress();
}

bool GlobalGame::spend_gems(int amount, const std::string& reason) {
  // A negative price counts as 0, so it can't raise the balance. The check comes before change(),
  // which would stop at 0 and let the player pay less.
  const int cost = std::max(amount, 0);
  if (gems() < cost) {
    log_line(format_text(
        "GlobalGame: Saldo insuficiente de Gemas ({}) para debitar {} (motivo: {}).", gems(), cost, reason));
    return false;
  }
  change(&Numbers<int>::gems, -cost);
  log_line(format_text(
      "GlobalGame: -{} Gemas debitadas (motivo: {}). Saldo restante: {} Gemas.", cost, reason, gems()));
  save_progress();
  return true;
}

void GlobalGame::add_trophies(int amount) {
  change(&Numbers<int>::trophies, amount);
  save_progress();
}

// Levels

XpResult GlobalGame::apply_xp_delta_with_demotion(int xp_delta) {
  // The old progress is kept because the result needs both ends. xp_delta is returned as asked
  // for, even where the limits of the levels cut it short.
  const Progress before = _profile.progress(), after = Levels::after(before, xp_delta);
  _profile.numbers.climbed_xp = after.climbed();
  if (xp_delta < 0) _cloud.mark_unconfirmed(PENALISED);
  refresh_seats();
  save_progress();
  return {xp_delta, before, after};
}

XpResult GlobalGame::apply_duel_xp_result(int opponent_level, bool won) {
  // player_level() is read before the XP changes, so the duel is rated by the level from before
  // this result.
  XpResult result =
      apply_xp_delta_with_demotion(Levels::calculate_duel_xp_delta(player_level(), opponent_level, won));
  result.opponent_level = Ranks::clamp_level(opponent_level);
  return result;
}

AbandonPenaltyResult GlobalGame::apply_match_abandon_penalty() {
  // These two changes don't save; the XP change at the end saves all three. The full penalty is
  // reported even if less was taken: 10 trophies fall to 0, yet the result says -15.
  change(&Numbers<int>::trophies, ABANDON_PENALTY_TROPHIES);
  change(&Numbers<int>::coins, ABANDON_PENALTY_COINS);
  return {ABANDON_PENALTY_TROPHIES, ABANDON_PENALTY_COINS, apply_xp_delta_with_demotion(ABANDON_PENALTY_XP)};
}

void GlobalGame::count_finished_match() {
  ++_profile.matches_played;
  save_progress();
}

int GlobalGame::get_default_bot_level_for_difficulty(int slot_offset) const {
  // A target of 0 means that none is set, and the difficulty decides. At player level 5 and offset
  // 1 the bots get 4, 8 or 15 before clamping, as the offset counts double in the last case.
  if (_profile.opponent_target_level) return Ranks::clamp_level(_profile.opponent_target_level + slot_offset);
  switch (next_match.ai_difficulty) {
    case AiDifficulty::FACIL:
      return Ranks::clamp_level(player_level() - 2 + slot_offset);
    case AiDifficulty::MEDIO:
      return Ranks::clamp_level(player_level() + 2 + slot_offset);
    case AiDifficulty::DIFICIL:
      return Ranks::clamp_level(player_level() + 8 + 2 * slot_offset);
  }
}

int GlobalGame::get_average_enemy_level() const {
  if (_profile.opponent_target_level) return _profile.opponent_target_level;
  int sum = 0;
  for (const Seat seat : ALL_SEATS)
    if (next_match.plays(seat) && team_of(seat) == Team::B) sum += next_match.seats[seat].level;
  // Divides by the team size, which must match the number of seats added up. Levels 3 and 4 in a
  // team of two give 3.5, rounded to 4.
  return int(std::round(double(sum) / next_match.match_team_size));
}

// What the player takes along

void GlobalGame::select_character(MobileId mobile) {
  _profile.selected_character = mobile;
  _cloud.mark_unconfirmed(MOBILE_CHOSEN);
  refresh_seats();
  log_line(format_text("GlobalGame: Personagem '{}' selecionado e salvo com sucesso.", mobile->id));
  save_progress();
}

void GlobalGame::set_secondary_character(MobileId mobile) {
  _profile.secondary_character = mobile;
  refresh_seats();
  save_progress();
}

void GlobalGame::set_equipped_battle_items(std::span<const BattleItemId> items) {
  _profile.equipped_battle_items = BattleItems::sanitize_unique_deck(items);
  _cloud.mark_unconfirmed(DECK_CHOSEN);
  refresh_seats();
  save_progress();
  inventory_or_loadout_changed();
}

void GlobalGame::set_battle_item_slot(int slot_idx, BattleItemId item) {
  BattleDeck& deck = _profile.equipped_battle_items;
  // slot_idx isn't checked and must lie within the deck. Putting C into slot 0 of A, B, C gives C,
  // B, A; a new item D gives D, B, C.
  const auto before = std::ranges::find(deck, item);
  if (before == deck.begin() + slot_idx) return save_progress();
  // Must run before the slot is overwritten, or the item that gives way would be lost.
  if (before != deck.end()) *before = deck[slot_idx];
  deck[slot_idx] = item;
  _cloud.mark_unconfirmed(DECK_CHOSEN);
  refresh_seats();
  save_progress();
  inventory_or_loadout_changed();
}

// The pilot

void GlobalGame::wear(AvatarItemId item) {
  // Ownership isn't checked here; that is up to the caller.
  _profile.avatar.wear(item);
  _cloud.mark_unconfirmed(OUTFIT_CHOSEN);
  refresh_seats();
}

bool GlobalGame::equip_avatar_item(AvatarItemId item) {
  if (!is_avatar_item_owned(item)) {
    log_line(format_text("GlobalGame: Item '{}' ainda não pertence ao jogador.", item->id));
    return false;
  }
  wear(item);
  save_progress();
  inventory_or_loadout_changed();
  log_line(format_text("GlobalGame: Item '{}' equipado no slot '{}'.", item->id, name_of(item->slot)));
  return true;
}

bool GlobalGame::buy_avatar_item(AvatarItemId item) {
  if (is_avatar_item_owned(item)) {
    wear(item);
    save_progress();
    return true;
  }
  const bool for_gems = item->currency() == Currency::GEMS;
  if (item->price > (for_gems ? gems() : coins())) {
    log_line(
        for_gems ? format_text(
                       "GlobalGame: Saldo insuficiente de Gemas ({} 💎) para comprar o item Lendário '{}' "
                       "(custo: {} 💎).",
                       gems(),
                       item->id,
                       item->price)
                 : format_text(
                       "GlobalGame: Saldo insuficiente ({} Gold) para comprar o item '{}' (preço: {} Gold).",
                       coins(),
                       item->id,
                       item->price));
    return false;
  }
  // Price, ownership and outfit all change before the save is asked for, so that they are written
  // together. The balance was checked above, so the clamp in change() can't forgive part of the
  // price.
  change(for_gems ? &Numbers<int>::gems : &Numbers<int>::coins, -item->price);
  _profile.owned_avatar_items.known.set(item.index());
  wear(item);
  log_line(format_text(
      "GlobalGame: Roupa '{}' comprada ({}) e equipada no slot '{}'! Saldos -> Gold: {} | Gemas: {}",
      item->id,
      for_gems ? "GEMS" : "GOLD",
      name_of(item->slot),
      coins(),
      gems()));
  save_progress();
  inventory_or_loadout_changed();
  if (_around.server && _around.server->syncs_by_itself()) _around.server->item_bought(item);
  return true;
}

void GlobalGame::set_avatar_gender(Gender gender) {
  _profile.avatar.loadout.gender = gender;
  _cloud.mark_unconfirmed(GENDER_CHOSEN);
  refresh_seats();
  log_line(format_text("GlobalGame: Gênero do Avatar alterado para '{}'.", name_of(gender)));
  save_progress();
}

void GlobalGame::save_avatar_preset(int slot_index) {
  // slot_index isn't checked and counts from 0; only the log adds 1.
  _profile.avatar_presets[slot_index] = _profile.avatar;
  _cloud.mark_unconfirmed(PRESETS_CHOSEN);
  save_progress();
  log_line(format_text(
      "GlobalGame: Preset de Avatar #{} salvo com sucesso: {}",
      slot_index + 1,
      written(std::span(&_profile.avatar, 1))[0].written()));
}

void GlobalGame::load_avatar_preset(int slot_index) {
  const AvatarLoadout preset = _profile.avatar_presets[slot_index].loadout;
  // Items that aren't owned are passed over, and nothing is put on in their place. The gender is
  // taken regardless and needs its own mark, as wear() marks only the outfit.
  for (const AvatarItemId item : preset.items())
    if (is_avatar_item_owned(item)) wear(item);
  _profile.avatar.loadout.gender = preset.gender;
  _cloud.mark_unconfirmed(GENDER_CHOSEN);
  refresh_seats();
  save_progress();
  inventory_or_loadout_changed();
  log_line(format_text("GlobalGame: Preset de Avatar #{} carregado e equipado com sucesso!", slot_index + 1));
}

// Missions

const Missions& GlobalGame::missions() {
  // May reset daily and weekly progress, so the methods below call it before they touch a mission.
  // Otherwise progress made after midnight would count for the old day and be wiped with it.
  _profile.missions.update_day(Date(_around.device.local_day()));
  return _profile.missions;
}

void GlobalGame::record_mission_progress(MissionId mission, int amount) {
  missions();
  if (_profile.missions.record_mission_progress(mission, amount)) save_progress();
}

RewardClaimResult GlobalGame::claim_mission_reward(MissionId mission) {
  missions();
  const RewardClaimResult result = pay(_profile.missions.claim_mission_reward(mission));
  if (result.ok())
    log_line(format_text(
        "GlobalGame [Missão Diária]: Recompensa de '{}' resgatada! +{} Gold | +{} Gemas.",
        mission->id,
        result.gold,
        result.gems));
  return result;
}
RewardClaimResult GlobalGame::claim_weekly_login_day(int day_idx) {
  missions();
  return pay(_profile.missions.claim_weekly_login_day(day_idx));
}
RewardClaimResult GlobalGame::claim_weekly_extra_reward() {
  missions();
  return pay(_profile.missions.claim_weekly_extra_reward());
}

// Missions has already noted the claim when this runs, so claim and payment share one save. A
// refusal passes through with nothing paid or saved.
RewardClaimResult GlobalGame::pay(const RewardClaimResult& result) {
  if (!result.ok()) return result;
  change(&Numbers<int>::coins, result.gold);
  change(&Numbers<int>::gems, result.gems);
  save_progress();
  return result;
}
