#pragma once

#include "network/account.h"

// The phone's own push service. It's native code, and a phone may lack any part of it.
struct PushPlugin {
  virtual ~PushPlugin() = default;
  virtual std::string get_push_token() const { return ""; }      // empty: there's none yet
  virtual std::string get_install_source() const { return ""; }  // "google_play"
  virtual std::string get_installer_package_name() const {
    return "";
  }  // of the store that installed the game
  Signal<std::string> push_token_received;  // a new one
};

struct ScriptedPushPlugin : PushPlugin {  // for tests
  std::string token = "", installer = "";
  std::string get_push_token() const override { return token; }
  std::string get_installer_package_name() const override { return installer; }
};

// Tells the server that the game has started on this phone, and the push token by which news reach its
// player. The token is told again whenever it, the player or the game's version has changed.
class Installation : public Living {
 public:
  struct Surroundings {  // which outlive it
    Schedule& schedule;
    Device& device;
    Files& player_files;
    const NetworkSettings& settings;
    const Session& session;
    Api& api;
    Account& account;
    GlobalGame& game;
    const PushPlugin* push = nullptr;  // null: no phone
  };
  explicit Installation(Surroundings);

 private:
  Task tell_of_start();
  Task look_for_token();
  void sync_push_token(bool is_forced);
  Task register_tokens(bool is_forced);
  Task register_token(bool is_forced);
  Task unregister_token();
  Task tell_of_trouble(Answer);

  std::string platform() const;  // "android" or "ios"; empty: nothing is pushed there
  std::string push_token() const;
  std::string install_source() const;
  Record read(const char* file) const;
  Task store(std::string file, Record);

  const Surroundings _around;
  std::string _plugin_token;  // the last that the plugin has signalled
  Task _registering, _looking;
  bool _is_due = false, _is_due_by_force = false;  // once more, after the one that is under way
  int _removals = 0;
};
