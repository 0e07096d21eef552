#include "server/grudges.h"

#include <set>

constexpr Seconds REMEMBERED = 600;
constexpr size_t MOST_OF_ONE = 50;  // or somebody could gather so many that they'd take long to read
constexpr int MOST_LET_DOWN = 5;    // homes, more than it has pleased. A stranger hasn't more, to slander it

static bool is_recent(const std::optional<Seconds>& at, Seconds now) {
  return at && *at >= now - REMEMBERED;
}

void Grudges::let_down(const Player& whom, const Player& by, Seconds now) {
  if (whom.id == by.id) return;
  forget_the_past(now);
  std::vector<LetDown>& his = _players[whom.id];
  if (his.size() >= MOST_OF_ONE) his.erase(his.begin());
  his.push_back({by, now});
  if (whom.address != by.address) _homes_of[by.address][whom.address].let_down = now;
}

void Grudges::please(const Player& whom, const Player& by, Seconds now) {
  if (whom.address != by.address) _homes_of[by.address][whom.address].pleased = now;
}

// One home may have many accounts for that, so once it was two, all there count for each. In his own, he
// knows them apart.
int Grudges::count(const Player& whom, const Player& by, Seconds now) const {
  const auto his = _players.find(whom.id);
  if (his == _players.end()) return 0;
  std::set<std::string> people;
  int by_him = 0, by_his_home = 0;
  for (const LetDown& it : his->second) {
    if (!is_recent(it.at, now) || (it.by.id != by.id && it.by.address != by.address)) continue;
    by_him += it.by.id == by.id;
    ++by_his_home;
    people.insert(it.by.id);
  }
  return by.address != whom.address && people.size() > 1 ? by_his_home : by_him;
}

bool Grudges::is_notorious(const Player& host, Seconds now) const {
  const auto home = _homes_of.find(host.address);
  if (home == _homes_of.end()) return false;
  int balance = 0;
  for (const auto& [address, met] : home->second)
    balance += is_recent(met.let_down, now) - is_recent(met.pleased, now);
  return balance > MOST_LET_DOWN;
}

void Grudges::forget_the_past(Seconds now) {
  if (_players.size() + _homes_of.size() < _most_known) return;
  std::erase_if(_players, [&](const auto& it) { return !is_recent(it.second.back().at, now); });
  for (auto& [address, homes] : _homes_of)
    std::erase_if(homes, [&](const auto& it) {
      return !is_recent(it.second.let_down, now) && !is_recent(it.second.pleased, now);
    });
  std::erase_if(_homes_of, [](const auto& it) { return it.second.empty(); });
  _most_known = 1000 + 2 * (_players.size() + _homes_of.size());
}
