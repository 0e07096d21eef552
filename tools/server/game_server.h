#pragma once

#include "server/queue.h"
#include "server/register.h"
#include "server/rooms.h"

// The game's server: it keeps accounts and rooms. Each device plays its match itself. What comes in goes this
// way:
//
//   Door                  HTTP and WebSocket, on a thread of its own
//     GameServer          finds out who asks, and passes it on
//       Accounts          who is signed in, and what he has earned; on other threads
//       Register          reports, blocks and the ranking; on other threads
//       Rooms             who sits where
//         MenuChat
//         Room            its people, and what they say to each other
//           RunningMatch  what counts of it in a match, and in which order all hear it
//             Referee     whose turn is next, and who has won
//
// Limits says how much anybody may do. homes.h tells how matches are kept from those who come to spoil them.
//
// A question waits three times, for as long as limits.cpp says: at the door, until he who asks may ask again;
// here, behind those who have wanted less of late; and once more if it tries a password, which takes long.
class GameServer : public Living {
 public:
  struct Settings {
    std::string database = ":memory:";
    int port = 0;                 // any that is free, for this machine alone
    int password_cost = 1 << 17;  // a quarter of a second; tests have no time for it
    bool accepts_test_receipts = false;
    std::string least_version = {};  // of the games that it still lets in; empty: any
  };
  GameServer(Schedule&, const Device&, Random&, const Settings&);

  std::string address() const;  // as a game is told it; empty: the port is somebody else's
  int port() const { return _door.port(); }
  std::weak_ptr<const Door::Events> events() const { return _door.events(); }  // for tests without wires

 private:
  GameServer(Schedule&, const Device&, Random&, const Settings&, std::shared_ptr<Database>);
  void hear(const Door::Question&, const Door::Answer&);
  void line_up(Queue&, Deed, const Door::Question&, const Door::Answer&, std::function<void()> begin);
  struct Understood {
    std::optional<Record> question;
    Accounts::Visitor visitor;
    bool is_sure = true;  // else the base can't be read, and he may be somebody
  };
  inside::Later<Understood> understand(Message, const Door::Question&) const;
  Task answer(FoundRoute, Door::Question, Door::Answer);
  Task answer_aside(Message, std::function<ServerAnswer()> work, Door::Answer);
  Task ask_accounts(RouteRow, Record question, Accounts::Asker, Door::Answer);
  void meet(const Door::Guest&, const Door::Question&, const Door::Answer&);
  Task let_in(Door::Guest, Door::Question, Door::Answer);
  bool is_too_old(const std::string& version) const;
  bool has_had_enough(Route, const Player&);

  const Device& _device;
  const std::string _least_version;
  const std::shared_ptr<Accounts> _accounts;  // other threads work with both
  const std::shared_ptr<Register> _register;
  Own<Rooms> _rooms;
  Limits _limits;
  Queue _questions;  // of which a turn in somebody's match never waits for many
  Queue _passwords;  // that are tried
  Door _door;
};
