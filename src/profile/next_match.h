#pragma once

#include "catalogue/battle_items.h"
#include "catalogue/bots.h"
#include "catalogue/cosmetics.h"
#include "catalogue/seats.h"

// Who plays the next match, where, and by which rules. Menu, lobby and rooms write it; the match reads it
// once, when it is set up.

enum class MatchRuleMode : uint8_t { SCORE, SOLO, TAG };
enum class AiDifficulty : uint8_t { FACIL, MEDIO, DIFICIL };

std::optional<MatchRuleMode> find_rule_mode(const std::string& text);
const char* name_of(MatchRuleMode);  // "SCORE"

MobileId usual_second_mobile(MobileId first);  // in TAG matches, until another is chosen

// What players without a name are called: the device's own, and all others.
inline constexpr const char *YOU = "Você", *SOMEBODY = "Piloto";

inline constexpr const char* RANDOM_MAP = "random";  // instead of a map's name

struct RosterEntry {
  std::string nickname, display_name;
  int level = 1;
  BotPersonality personality = BotPersonality::TACTICAL;
  MobileId character_id = "toy_soldier";
  std::optional<MobileId> secondary_character;  // in TAG matches
  BattleDeck battle_items = BattleItems::get_default_inventory();
  AvatarLoadout avatar_loadout;

  bool is_bot = true, is_connected = true, is_ready = true;
  bool abandoned = false, kicked_by_host = false;
  std::string device_id, email;  // of players online
};

struct NextMatch {
  // Of each team, as many seats play as the team has members; the others keep who sits there.
  BySeat<RosterEntry> seats;
  int match_team_size = 1;
  Seat local_player_slot_idx{0}, room_host_slot_idx{0};
  std::string room_host_device_id;

  bool is_online_room_match = false;  // with a human far away
  bool is_tutorial_match = false;
  bool manual_control_all_allies = false;  // offline, the player steers them all

  std::string selected_map = "mapa_01";  // or RANDOM_MAP. Only the maps' loader knows which there are
  MatchRuleMode match_rule_mode = MatchRuleMode::SCORE;
  AiDifficulty ai_difficulty = AiDifficulty::MEDIO;
  int64_t online_match_seed = 0;  // 0: none yet
  int64_t kept_match = 0;         // its number on a server that lets players return to it; 0: none does
  std::vector<double> online_spawn_x_list;  // empty: the match chooses the places

  int active_room_number = 1;
  std::string active_room_label = "SALA #001";

  NextMatch() { enemy_leader().character_id = "energy_monk"; }

  RosterEntry& local_player() { return seats[local_player_slot_idx]; }
  const RosterEntry& local_player() const { return seats[local_player_slot_idx]; }
  RosterEntry& enemy_leader() { return seats[first_seat(other(team_of(local_player_slot_idx)))]; }

  bool plays(Seat seat) const { return place_in_team(seat) < match_team_size; }
  bool is_local_player_room_host() const { return local_player_slot_idx == room_host_slot_idx; }
  std::string label(Seat) const;  // "3P • Malu_Tornado"
};
