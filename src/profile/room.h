#pragma once

#include "profile/rosters.h"

// A room of the game server, as it reports it, and what becomes of it here.

struct RoomParticipant {
  int slot_idx = 0;
  std::string display_name, device_id, email;
  bool is_bot = true, abandoned = false, is_connected = true, is_ready = true;
  std::optional<bool> is_host;
  MobileId character_id = "toy_soldier";
  std::optional<MobileId> secondary_character;
  int level = 1;
  std::optional<AvatarLoadout> avatar_loadout;
  std::optional<BattleDeck> battle_items;
};

struct RoomSnapshot {
  std::string room_id;  // empty: it isn't said, like all others here that are empty
  std::optional<int> room_number;
  std::string room_label;
  std::optional<int> team_size, host_slot_idx, assigned_slot_idx;
  std::optional<int64_t> match_seed;
  std::string map_id, host_device_id, assigned_device_id, assigned_email;
  std::optional<MatchRuleMode> rule_mode;
  std::vector<RoomParticipant> participants;
  bool has_remote_human = false;
};

RoomSnapshot read_room(const Record&);

struct PlayerIdentity {  // by which the player finds himself in a room
  std::string device_id, nickname, email;
};

// Seats that the room doesn't list stay as they are.
void merge_room(NextMatch&, const RoomSnapshot&, const PlayerIdentity&, bool match_is_running);

std::string room_label(int number);  // "SALA #007"
