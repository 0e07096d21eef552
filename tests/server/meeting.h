#pragma once

#include <list>

#include "server/flaky_net.h"
#include "server/game_server.h"
#include "social/online_player.h"

// A player without a glass, on a phone of his own: its files stay when the game ends there.
class Guest {
 public:
  Guest(Schedule&, const std::string& address, int number);

  OnlinePlayer* operator->() { return &*_player; }
  void start();  // the game, or again
  void die();    // without a good-bye
  ScriptedDevice device;
  FlakyNet net;

 private:
  Schedule& _schedule;
  const std::unique_ptr<Files> _files, _resources;
  Random _random;
  std::optional<OnlinePlayer> _player;
};

// The real server and several games, in one process and one time. No time passes while a question is under
// way.
class Meeting {
 public:
  explicit Meeting(uint64_t seed = 1);
  ~Meeting();

  Guest& guest();                         // on a new phone
  Guest& guest(const std::string& name);  // who has an account, and is signed in
  void play(Seconds);
  bool until(const std::function<bool()>& happened);
  template <class T>
  T answer(inside::Later<T> asked) {
    const auto got = std::make_shared<std::optional<T>>();
    asked.start([got](T it) { *got = std::move(it); });
    until([&] { return got->has_value(); });
    return got->value_or(T{});
  }

  ScriptedDevice servers_device;
  std::string stored() const;  // all that lies on the server's disk
  std::string outbox() const;  // the newest letter in it

 private:
  Schedule _schedule;
  Random _random;
  const std::string _file;
  std::optional<Own<GameServer>> _server;
  mutable Database _look;
  std::list<Guest> _guests;
};
