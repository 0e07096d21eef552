#pragma once

#include <unordered_map>
#include <vector>

#include "server/accounts.h"

// How long people have been kept from playing, of late, and by whom. Who has waited long enough for others
// isn't led to them, and nobody at all is led to a home for which many have waited. Accounts cost nothing, so
// all of a home count together; only in his own somebody tells them apart.
class Grudges {
 public:
  // Less than no time: they have played, which makes up for it.
  void wait(const Player& whose, const Player& by, Seconds time, Seconds now);
  Seconds count(const Player& whose, const Player& by, Seconds now) const;
  bool spare(const Player& whom, const Player& other, Seconds now) const;  // he's had enough
  bool is_notorious(const std::string& home, Seconds now) const;           // all have

 private:
  struct Memory {
    std::string of;
    Seconds time = 0, at = 0;  // of the newest
  };
  using Memories = std::vector<Memory>;
  Memory& memory(const std::string& whose, const std::string& of, Seconds now);
  const Memories& memories(const std::string& whose) const;
  void forget_the_past(Seconds now);
  // By a player's id, for which homes he has waited; by a home's address, which others have waited for it.
  std::unordered_map<std::string, Memories> _memories;
  size_t _most_known = 1000;
};
