#pragma once

#include <list>

#include "engine/rehearsal.h"
#include "server/flaky_net.h"
#include "server/foreign_server.h"
#include "server/game_server.h"
#include "social/online_player.h"

// A player with a phone, but without a glass. The phone's files stay when the game ends.
class Guest {
 public:
  Guest(Schedule&, std::unique_ptr<Net>, const std::string& address, int number);

  OnlinePlayer* operator->() { return &*_player; }
  void start_game();  // or again
  void kill_game();   // without a word to the server
  ScriptedDevice device;
  FlakyNet net;
  const std::shared_ptr<MemoryDisk> disk = std::make_shared<MemoryDisk>();

 private:
  Schedule& _schedule;
  const std::unique_ptr<Files> _files, _resources;
  Random _random;
  std::optional<OnlinePlayer> _player;
};

// What a player tells who makes an account.
Registration registration_of(const std::string& name, const std::string& password = "segredo");
// The tokens of all sessions in what a phone has heard.
std::vector<std::string> tokens_in(const std::string& heard);

// The real server and several games in one process. They share one clock, which stands still while anything
// is on its way between them. Without real sockets, nothing depends on how busy the machine is.
class Meeting {
 public:
  enum Way : uint8_t {
    SHORT_CUT,       // within the process
    WIRES,           // by real sockets
    FOREIGN_SERVER,  // within the process, to a ForeignServer
    ECHOING_SERVER   // the same, but it returns to each player what he has said
  };
  explicit Meeting(uint64_t seed = 1, Way = SHORT_CUT);
  ~Meeting();

  Guest& guest();                         // on a new phone
  Guest& guest(const std::string& name);  // who has an account, and is signed in
  void sign_up(Guest&, const std::string& name);
  App app(Rehearsal&);  // a phone with a glass. From now on the meeting moves its time on, too
  void play(Seconds);
  bool until(const std::function<bool()>& happened);
  template <class T>
  T answer(inside::Later<T> asked) {
    const auto got = std::make_shared<std::optional<T>>();
    asked.start([got](T it) { *got = std::move(it); });
    until([&] { return got->has_value(); });
    return got->value_or(T{});
  }

  Schedule& time() { return _schedule; }
  std::unique_ptr<Net> net();  // a new connection, which never breaks
  std::string address() const { return (*_server)->address(); }
  void restart_server();

  ScriptedDevice servers_device;
  GameServer::Settings settings;      // of the next server
  std::string stored() const;         // all that lies on the server's disk
  std::string recovery_code() const;  // in the newest letter

 private:
  void settle();

  const Way _way;
  const uint64_t _seed;
  Schedule _schedule;
  Random _random;
  const std::string _file;
  std::optional<Own<GameServer>> _server;
  mutable Database _look;
  Own<ForeignServer> _foreign;
  std::list<Guest> _guests;
  std::vector<Rehearsal*> _rehearsals;
  std::list<FlakyNet> _nets;  // of the rehearsals
};
