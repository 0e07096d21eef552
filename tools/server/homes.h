#pragma once

#include <string_view>
#include <unordered_map>

// How many of each home sit among strangers, in all rooms without a PIN. Who comes to spoil matches may lie,
// idle or leave in a way that nobody has thought of. But he can't spoil everybody's: no more than two of a
// home meet strangers, or where many play, as many as a thirtieth of all homes.
class Homes {
 public:
  void count(std::string_view home, bool is_among_strangers) {
    const auto [his, is_new] = _among_strangers.try_emplace(home);
    his->second += is_among_strangers;
    _homes += is_new;
  }
  void keep_place(std::string_view home) { ++_among_strangers[home]; }  // when all have been counted
  bool has_enough_from(std::string_view home) const { return places(home) >= most(); }
  bool has_too_many_from(std::string_view home) const { return places(home) > most(); }

 private:
  int most() const { return std::max(2, _homes / 30); }
  int places(std::string_view home) const {
    const auto his = _among_strangers.find(home);
    return his == _among_strangers.end() ? 0 : his->second;
  }
  std::unordered_map<std::string_view, int> _among_strangers;
  int _homes = 0;
};
