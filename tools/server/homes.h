#pragma once

#include <string_view>
#include <unordered_map>

// How many people of each home, which is an address, sit among strangers in rooms without a PIN. Whoever
// wants to spoil matches may lie, idle or leave in ways that nobody has thought of. But he can't spoil
// everybody's: of each home no more than two people play with strangers at once. Where many homes play, it's
// a thirtieth of their number. A whole team may sit in one room: it meets fewer people there than two would
// in two.
class Homes {
 public:
  void count(std::string_view home, bool is_among_strangers) {
    const auto [entry, is_new] = _among_strangers.try_emplace(home);
    entry->second += is_among_strangers;
    _homes += is_new;
  }
  void keep_place(std::string_view home) { ++_among_strangers[home]; }  // when all have been counted
  bool has_place_for(std::string_view home, int newcomers, int already_here, int team_size) const {
    const auto entry = _among_strangers.find(home);
    const int all = entry == _among_strangers.end() ? 0 : entry->second, most = std::max(2, _homes / 30);
    return all + newcomers <= (all == already_here ? std::max(most, team_size) : most);
  }

 private:
  std::unordered_map<std::string_view, int> _among_strangers;
  int _homes = 0;
};
