#pragma once

#include <string_view>
#include <unordered_map>

// Some only come to spoil matches. They may lie, idle or leave in ways that nobody has thought of, and nobody
// can tell whose fault it was. So the server sees to it that they spoil few. Of each home, which is an
// address, only two people may sit among strangers at once, and whoever has soon parted from them keeps his
// place for as long as a match usually lasts. Quick matches lead nobody back to a lobby that he has just
// left. Where teams gather, whoever is ready waits a minute for the others. In a match, whoever has taken far
// more time than somebody else waits for him, and whoever does nothing for long loses his seat. Who comes
// into a room with a PIN, and when its match begins, is up to the friends there.
//
// Here the homes are counted. Where many play, a thirtieth of their number may sit among strangers from each.
// A whole team may sit in one room: it meets fewer people there than two would in two.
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
