#pragma once

#include <unordered_map>
#include <vector>

#include "server/accounts.h"

// Who has let whom down of late: thrown him out, kept him waiting, or spoilt his match. They aren't led to
// each other again and again, and nobody meets a home whose people do so to everybody.
class Grudges {
 public:
  void let_down(const Player& whom, const Player& by, Seconds now);
  int count(const Player& whom, const Player& by, Seconds now) const;

  // In a room: they have played, or it was in vain, by the other's fault. Who is a bad guest may be a good
  // host, and the other way round.
  enum Role { GUEST, HOST };
  void meet(const Player& whom, const Player& other, Role, bool have_played, Seconds now);
  bool spare(const Player& whom, const Player& other, Role, Seconds now) const;  // he's had enough, or all

 private:
  struct Memory {
    Player of;
    Seconds at;
    bool have_played = false;
  };
  using Memories = std::unordered_map<std::string, std::vector<Memory>>;  // the newest last
  static void add(std::vector<Memory>&, Memory);
  bool is_notorious(const Player&, Role, Seconds now) const;
  void forget_the_past(Seconds now);
  Memories _players;   // by id: who has let them down
  Memories _homes[2];  // by role and address: who has met people from there, one from each other home
  size_t _most_known = 1000;
};
