#pragma once

#include <map>
#include <vector>

#include "server/accounts.h"

// Who has let whom down of late: thrown him out, kept him waiting, or spoilt his match. They aren't led to
// each other again and again, and nobody is led to a home that does so to everybody.
class Grudges {
 public:
  static constexpr int TOO_MANY = 2;

  void let_down(const Player& whom, const Player& by, Seconds now);
  void please(const Player& whom, const Player& by, Seconds now);  // with a whole match
  int count(const Player& whom, const Player& by, Seconds now) const;
  bool is_notorious(const Player& host, Seconds now) const;

 private:
  struct LetDown {
    Player by;
    Seconds at;
  };
  struct Met {
    std::optional<Seconds> let_down, pleased;  // when it was last
  };
  void forget_the_past(Seconds now);
  std::map<std::string, std::vector<LetDown>> _players;         // by id: each has been let down
  std::map<std::string, std::map<std::string, Met>> _homes_of;  // by address: whom people from there have met
  size_t _most_known = 1000;
};
