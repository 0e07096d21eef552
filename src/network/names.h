#pragma once

#include "engine/core/record.h"

// What things are called on the way. Many values go out under two names, and are read under more; behind this
// table only the leading names are known, at either end.
enum class Message : uint8_t {
  PLAIN,  // all of whose names lead
  // Questions
  DELETION,
  PROFILE,
  APPLE_RECEIPT,
  PAID_ITEM,
  ROOM_WISH,
  ROOM_TARGET,
  KICK,
  // Answers
  SESSION,
  VERDICT,
  ROOM_LIST,
  GAME_CONFIG,
  // Records within others, and news of a room
  VERSION_POLICY,
  LISTED_ROOM,
  CHAT_LINE,
  LOADOUT,
  KICKED,
  DEPARTURE,
  REFUSAL,
  TAKEOVER,
};

struct Name {
  const char* leads;         // "sender_id"
  const char* written = "";  // "device_id": always sent too
  const char* read = "";     // "player_id chat.sender_id": only read, when those are missing
  bool is_filled = false;    // an empty text doesn't count; else the first name present does
};
std::span<const Name> names_of(Message);

// What the table lacks stays as it is.
Record outwards(Message, const Record&);
Record inwards(Message, const Record&);

// By what a player is known. Each question says which of them go along.
struct PlayerIds {
  std::string device;          // this installation
  std::string account;         // the account; signed out, the same
  std::string in_rooms;        // account + "_" + e-mail
  std::string email_in_rooms;  // e-mail + "#" + account
};
PlayerIds player_ids(const std::string& device, const std::string& account, const std::string& email);
