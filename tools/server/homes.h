#pragma once

#include <string_view>
#include <unordered_map>

// In how many rooms without a PIN each home sits among strangers. Who comes to spoil matches may lie, idle or
// leave in a way that nobody has thought of. But he can't spoil everybody's: no home meets strangers in more
// than two rooms at once, or where many play, in as many as a thirtieth of all homes.
class Homes {
 public:
  void count(std::string_view home, bool is_among_strangers) {
    const auto [his, is_new] = _among_strangers.try_emplace(home);
    his->second += is_among_strangers;
    _homes += is_new;
  }
  void keep_place(std::string_view home) { ++_among_strangers[home]; }  // when all have been counted
  bool has_enough_from(std::string_view home) const {
    const auto his = _among_strangers.find(home);
    return his != _among_strangers.end() && his->second >= std::max(2, _homes / 30);
  }

 private:
  std::unordered_map<std::string_view, int> _among_strangers;
  int _homes = 0;
};
