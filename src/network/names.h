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
  const char* leads;               // "sender_id"; empty: all keys of the record that is read here
  const char* written = "";        // "device_id": always sent too
  const char* read = "";           // "player_id chat.sender_id": only read, when those are missing
  bool is_filled = false;          // an empty text doesn't count; else the first name present does
  Message holds = Message::PLAIN;  // what lies there, or in each place of a list
  const char* beside = "";         // without this key, only the leading name is written
};
std::span<const Name> names_of(Message);

// What the table lacks stays as it is.
Record outwards(Message, const Record&);
Record inwards(Message, const Record&);

// By what a player is known. Each message says which of them go along.
struct PlayerIds {
  std::string device;          // this installation
  std::string account;         // the account; signed out, the same
  std::string email;           // signed out, none
  std::string in_rooms;        // account + "_" + e-mail
  std::string email_in_rooms;  // e-mail + "#" + account
};
PlayerIds player_ids(const std::string& device, const std::string& account, const std::string& email);

enum class Asker : uint8_t {  // in which keys he makes himself known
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
