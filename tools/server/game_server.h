#pragma once

#include "server/register.h"
#include "server/rooms.h"

// The game's server: it keeps accounts and rooms. Each device plays its match itself.
class GameServer : public Living {
 public:
  struct Settings {
    std::string database = ":memory:";
    int port = 0;                 // any that is free, for this machine alone
    int password_cost = 1 << 17;  // a quarter of a second; tests have no time for it
    bool accepts_test_receipts = false;
  };
  GameServer(Schedule&, const Device&, Random&, const Settings&);

  std::string address() const;  // as a game is told it; empty: the port is somebody else's
  int port() const { return _door.port(); }

 private:
  GameServer(Schedule&, const Device&, Random&, const Settings&, std::shared_ptr<Database>);
  Task answer(Door::Question, Door::Answer);
  Task let_in(Door::Guest, Door::Question, Door::Answer);
  inside::Later<Accounts::Visitor> find(const std::string& token) const;

  const Device& _device;
  const std::shared_ptr<Accounts> _accounts;  // other threads work with both
  const std::shared_ptr<Register> _register;
  Own<Rooms> _rooms;
  Door _door;
};
