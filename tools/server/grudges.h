#pragma once

#include <unordered_map>
#include <vector>

#include "server/accounts.h"

// Who has let whom down of late: thrown him out, kept him waiting, or spoilt his match. They aren't led to
// each other again and again, and nobody is led to a home whose hosts do so to everybody.
class Grudges {
 public:
  static constexpr int TOO_MANY = 2;

  void let_down(const Player& whom, const Player& by, Seconds now);
  int count(const Player& whom, const Player& by, Seconds now) const;

  void visit(const Player& guest, const Player& host, bool was_good, Seconds now);
  bool is_notorious(const Player& host, Seconds now) const;

 private:
  struct Memory {
    Player of;
    Seconds at;
    bool is_good = false;
  };
  using Memories = std::unordered_map<std::string, std::vector<Memory>>;  // the newest last
  static void add(std::vector<Memory>&, Memory);
  void forget_the_past(Seconds now);
  Memories _players;  // by id: who has let them down
  Memories _homes;    // by address: who has been there, one from each other home
  size_t _most_known = 1000;
};
