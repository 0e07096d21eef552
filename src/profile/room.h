#pragma once

#include "profile/rosters.h"

// A room of the game server, as it reports it, and what becomes of it here.

struct RoomParticipant {
  std::optional<Seat> slot_idx;  // nothing: the room has no such seat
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
  std::string room_id;  // empty, here as below: the room doesn't tell it
  std::optional<int> room_number;
  std::string room_label;
  std::optional<int> team_size;
  std::optional<Seat> host_slot_idx, assigned_slot_idx;
  std::optional<int64_t> match_seed;
  std::string map_id, host_device_id, assigned_device_id, assigned_email;
  std::optional<MatchRuleMode> rule_mode;
  bool is_playing = false;  // its match has begun
  std::vector<RoomParticipant> participants;
  bool has_remote_human = false;
};

RoomSnapshot read_room(const Record&);
// Nothing: no seat has this number. A record without a number gives `otherwise`.
std::optional<Seat> read_seat(const Record&, const char* key, std::optional<Seat> otherwise = {});

struct PlayerIdentity {  // by which the player finds himself in a room
  std::string device_id, nickname, email;
};

// Whether two ids are one player's. Requests join his device's id and his e-mail, with "_" or with "#", and
// rooms report either.
bool is_same_device(const std::string& theirs, const std::string& mine);

// Seats that the room doesn't list stay as they are.
void merge_room(NextMatch&, const RoomSnapshot&, const PlayerIdentity&, bool match_is_running);

// A player's update changes his own seat; the host's also the room's settings, the bots, and who was thrown
// out. It never changes the seat of `reader`, this device's own player; a server has none.
void merge_loadout(NextMatch&, const Record& update, Seat sender, std::optional<Seat> reader);

// How the host begins the match, as the server tells it to all.
void merge_match_start(NextMatch&, const Record& start);

std::string room_label(int number);  // "SALA #007"
