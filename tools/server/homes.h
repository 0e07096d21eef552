#pragma once

#include <string_view>
#include <unordered_map>

// How many people of each home sit among strangers, in rooms without a PIN. Who comes to spoil matches may
// lie, idle or leave in a way that nobody has thought of. But he can't spoil everybody's: no home has more
// than two people there at once, or where many play, a thirtieth of all homes' number.
class Homes {
 public:
  void count(std::string_view home, bool is_among_strangers) {
    const auto [his, is_new] = _among_strangers.try_emplace(home);
    his->second += is_among_strangers;
    _homes += is_new;
  }
  void keep_place(std::string_view home) { ++_among_strangers[home]; }  // when all have been counted
  bool has_place_for(std::string_view home, int people = 1) const {
    const auto his = _among_strangers.find(home);
    return (his == _among_strangers.end() ? 0 : his->second) + people <= std::max(2, _homes / 30);
  }

 private:
  std::unordered_map<std::string_view, int> _among_strangers;
  int _homes = 0;
};
