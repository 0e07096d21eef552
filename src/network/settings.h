#pragma once

#include "engine/core/device.h"
#include "engine/core/files.h"

extern const char* const GAME_VERSION;  // "1.0.51"; CMakeLists.txt names it

// Where the game's server is, and whom a player can turn to. It's read once, from the environment, from the
// game's own files and from the player's folder; the first that has a value counts.
struct NetworkSettings {
  NetworkSettings(const Device&, const Files& resources, const Files& player_files, bool has_display = true);

  std::string api;     // "https://…/api/v1"; empty: no server is named
  std::string socket;  // "wss://…/ws", which follows from it if it isn't named
  bool is_switched_on = true;
  bool has_display = true;  // a program without one plays offline
  Seconds patience = 8;     // with one request

  std::string privacy_url, terms_url, delete_account_url, support_email;
  std::string package_name;  // of the app, as the stores know it
  std::string old_save_key;  // under which older versions of the game sealed the save

  // If online play is only switched off, some questions are still asked: those about money, about the
  // account, and about one certain room.
  bool knows_server() const { return !api.empty() && has_display; }
  bool plays_online() const { return knows_server() && is_switched_on; }
};

bool is_in_house(const std::string& host);  // games speak to no other without encryption
