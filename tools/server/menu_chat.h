/*
 * Keeps one line for each player and sends what one says to the others, after a wait that the
 * limits reckon, or not at all if that's too long.
 */
#pragma once

#include <list>

#include "server/accounts.h"
#include "server/door.h"
#include "server/limits.h"

// What everybody says to everybody in the menu.
class MenuChat : public Living {
 public:
  explicit MenuChat(const Schedule&);

  void connect(const Player&, Door::Guest);
  void disconnect(const Door::Guest&);
  void hear(const Door::Guest&, const std::string& frame);
  void end_session(const std::string& player_id, const Record& notice);

 private:
  void close(const std::string& player_id, const char* why);

  struct Chatter {
    Player player;
    Door::Guest line;
  };
  std::list<Chatter> _chatters;
  Limits _limits;
};
