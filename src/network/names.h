#pragma once

#include "engine/core/record.h"

// The names (JSON keys) of what the game and its server tell each other. Many values are sent under two
// names, and read under more, for older games and other servers. A table translates them: all other code, at
// either end, knows only the leading names.
enum class Message : uint8_t {
  PLAIN,  // with leading names alone
  // Questions
  DELETION,
  PROFILE,
  APPLE_RECEIPT,
  PAID_ITEM,
  ROOM_WISH,
  NEW_ROOM,
  ROOM_TARGET,
  REPORT,
  BLOCK,
  // Answers
  SESSION,
  VERDICT,
  GRANTED_ROOM,
  ROOM_LIST,
  GAME_CONFIG,
  BLOCK_LIST,
  RANKING,
  BAN_LIST,
  // What is said in a room
  CHAT_LINE,
  LOADOUT,
  KICK,
  KICKED,
  DEPARTURE,
  REFUSAL,
  TAKEOVER,
  MATCH_START,
  AIM,
  MOVE,
  ITEM,
  SWAP,
  SHOT,
  TURN,
  SNAPSHOT,
  MATCH_END,
  // Records within others
  OUTFIT,
  LISTED_ROOM,
  VERSION_POLICY,
  BLOCKED_PLAYER,
  RANKED_PLAYER,
  BANNED_PLAYER,
  MOBILE_STATE,
};

struct Name {
  Message of;
  const char* leads;               // "sender_id"; empty: unpacks the record that lies under a name in `read`
  const char* written = "";        // "device_id": always sent too
  const char* read = "";           // "player_id chat.sender_id": only read, when those are missing
  bool skips_empty = false;        // an empty text counts as missing
  Message holds = Message::PLAIN;  // how the record is translated that lies there, or each one of a list
  const char* only_with = "";      // `written` is sent only if this name is there, too
};
std::span<const Name> names_of(Message);

// Names that the table lacks stay as they are.
Record outwards(Message, const Record&);  // as it's sent
Record inwards(Message, const Record&);   // with the leading names

// The ids by which a player is known. Which of them a message carries, its Asker says.
struct PlayerIds {
  std::string device;          // this installation
  std::string account;         // the account; signed out, the same
  std::string email;           // signed out, none
  std::string in_rooms;        // account + "_" + e-mail
  std::string email_in_rooms;  // e-mail + "#" + account
};
PlayerIds player_ids(const std::string& device, const std::string& account, const std::string& email);

enum class Asker : uint8_t {  // under which names a message carries its sender's ids
  NOBODY,
  DEVICE,     // device_id: the installation
  ACCOUNT,    // device_id: the account
  GUEST,      // device_id and email, as rooms know him
  RETURNING,  // device_id as rooms know him, and his e-mail
  SEATED,     // device_id, as rooms know him
  LEAVING,    // this, and alt_device_id: the account
  PLAYING,    // these, and player_id: the installation
  SPEAKING,   // sender_id, as rooms know him
  HOST,       // device_id and host_device_id: the account
  REPORTER,   // reporter_device_id: the account
  BLOCKER,    // blocker_device_id: likewise
};
Record signed_by(Asker, const PlayerIds&, Record);
