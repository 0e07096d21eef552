#pragma once

#include "network/names.h"

// All that can be asked of the game's server, at either end.
enum class Route : uint8_t {
  REGISTER,
  SIGN_IN,
  RECOVER_PASSWORD,
  LOCK_ACCOUNT,
  SIGN_OUT,
  DELETE_ACCOUNT,
  SYNC_PROFILE,
  VERIFY_GOOGLE,
  VERIFY_APPLE,
  ITEM_BOUGHT,
  LIST_ROOMS,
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
  LEADERBOARD,
  BANS,
};
inline constexpr int ROUTES = int(Route::BANS) + 1;

enum Asker : uint8_t {  // by which ids he makes himself known
  NOBODY,
  DEVICE,     // device_id: the installation
  ACCOUNT,    // device_id: the account
  IN_A_ROOM,  // device_id and email, as rooms know him
  ALL_IDS,    // device_id as rooms know him, alt_device_id the account, player_id the installation
};

struct RouteRow {
  Route route;
  const char* method;
  const char* path;  // {} is the room's id
  Asker asker = NOBODY;
  Message asks = Message::PLAIN, answers = Message::PLAIN;
  bool needs_login = true;
  bool repeats_token = false;  // in the record, as auth_token
};
const RouteRow& row_of(Route);

struct FoundRoute {
  const RouteRow* row = nullptr;  // null: there's no such route
  std::string room_id = {};
};
FoundRoute find_route(const std::string& method, const std::string& path);  // with or without /api/v1
