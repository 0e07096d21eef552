#pragma once

#include "network/names.h"

// All that can be asked of the game's server, at either end. First what its accounts answer, then its rooms,
// from LIST_ROOMS to REMATCH, and then its register: the server goes by this order.
enum class Route : uint8_t {
  REGISTER,
  SIGN_IN,
  GUEST_ACCOUNT,
  RECOVER_PASSWORD,
  LOCK_ACCOUNT,
  SIGN_OUT,
  DELETE_ACCOUNT,
  SYNC_PROFILE,
  VERIFY_GOOGLE,
  VERIFY_APPLE,
  ITEM_BOUGHT,
  LIST_ROOMS,
  ANY_ROOM,
  MATCHMAKE,
  CREATE_ROOM,
  JOIN_ROOM,
  LAST_ROOM,
  ROOM,
  LEAVE_ROOM,
  KICK_PLAYER,
  FINISH_MATCH,
  REMATCH,
  GAME_CONFIG,
  REGISTER_PUSH,
  UNREGISTER_PUSH,
  CLIENT_LOG,
  APP_OPEN,
  REPORT,
  BLOCK,
  UNBLOCK,
  BLOCKS,
  BLOCKED,
  LEADERBOARD,
  BANS,
};
inline constexpr int ROUTES = int(Route::BANS) + 1;

enum Headers : uint8_t {
  NO_HEADERS = 0,
  CONTENT_TYPE = 1,
  ACCEPT = 2,
  USER_AGENT = 4,
  VERSION = 8,  // the game's, and the system
  BEARER = 16,
  ALL_HEADERS = 31,
  MODERATION_AGENT = 32,  // instead of the usual one
};

struct RouteRow {
  Route route;
  const char* method;
  const char* path;  // {} is the room's id
  Asker asker = Asker::NOBODY;
  Message asks = Message::PLAIN, answers = Message::PLAIN;
  bool needs_login = true;
  bool repeats_token = false;  // in the record, as auth_token
  int headers = ALL_HEADERS;
  Seconds patience = 0;  // 0: as the settings say
};
const RouteRow& row_of(Route);

struct FoundRoute {
  const RouteRow* row = nullptr;  // null: there's no such route
  std::string room_id = {};
};
FoundRoute find_route(const std::string& method, const std::string& path);  // with or without /api/v1
