#include "server/grudges.h"

constexpr Seconds REMEMBERED = 600;
constexpr size_t MOST_OF_ONE = 50;  // or it would take long to go through them, for each room
constexpr int MOST_IN_VAIN = 10;  // homes, more than have played there. A stranger hasn't more, to slander it

void Grudges::add(std::vector<Memory>& his, Memory it) {
  if (his.size() >= MOST_OF_ONE) his.erase(his.begin());
  his.push_back(std::move(it));
}

void Grudges::let_down(const Player& whom, const Player& by, Seconds now) {
  if (whom.id == by.id) return;
  forget_the_past(now);
  add(_players[whom.id], {by, now});
}

void Grudges::visit(const Player& guest, const Player& host, bool was_good, Seconds now) {
  if (guest.address == host.address) return;
  forget_the_past(now);
  std::vector<Memory>& guests = _homes[host.address];
  std::erase_if(guests, [&](const Memory& it) { return it.of.address == guest.address; });
  add(guests, {guest, now, was_good});
}

// One home may have many accounts for that, so once it was two, all there count for each. In his own, he
// knows them apart.
int Grudges::count(const Player& whom, const Player& by, Seconds now) const {
  const auto his = _players.find(whom.id);
  if (his == _players.end()) return 0;
  int by_him = 0, by_his_home = 0;
  const Player* one = nullptr;
  bool were_several = false;
  for (const auto& [other, at, is_good] : his->second) {
    if (at < now - REMEMBERED || (other.address != by.address && other.id != by.id)) continue;
    if (!one) one = &other;
    were_several |= other.id != one->id;
    by_him += other.id == by.id;
    ++by_his_home;
  }
  return were_several && by.address != whom.address ? by_his_home : by_him;
}

bool Grudges::is_notorious(const Player& host, Seconds now) const {
  const auto guests = _homes.find(host.address);
  if (guests == _homes.end()) return false;
  int balance = 0;
  for (const Memory& it : guests->second)
    if (it.at >= now - REMEMBERED) balance += it.is_good ? -1 : 1;
  return balance > MOST_IN_VAIN;
}

void Grudges::forget_the_past(Seconds now) {
  if (_players.size() + _homes.size() < _most_known) return;
  for (Memories* all : {&_players, &_homes})
    std::erase_if(*all, [&](const auto& it) { return it.second.back().at < now - REMEMBERED; });
  _most_known = 1000 + 2 * (_players.size() + _homes.size());
}
