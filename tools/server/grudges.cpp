#include "server/grudges.h"

constexpr Seconds REMEMBERED = 600;
constexpr size_t MOST_OF_ONE = 50;  // or it would take long to go through them, for each room
constexpr int TOO_OFTEN = 2;
constexpr int MOST_IN_VAIN = 10;  // homes. A stranger has no more of them, to slander another

void Grudges::add(std::vector<Memory>& his, Memory it) {
  if (his.size() >= MOST_OF_ONE) his.erase(his.begin());
  his.push_back(std::move(it));
}

void Grudges::let_down(const Player& whom, const Player& by, Seconds now) {
  if (whom.id == by.id) return;
  forget_the_past(now);
  add(_players[whom.id], {by, now});
}

void Grudges::meet(const Player& whom, const Player& other, Role role, bool have_played, Seconds now) {
  if (whom.address == other.address) return;
  forget_the_past(now);
  std::vector<Memory>& met = _homes[role][other.address];
  std::erase_if(met, [&](const Memory& it) { return it.of.address == whom.address; });
  add(met, {whom, now, have_played});
  if (have_played) add(_players[whom.id], {other, now, true});
}

// One home may have many accounts for that, so once it was two, all there count for each. But it may be a
// phone company's, so whole matches with others there make up for it. In his own, he knows them apart.
int Grudges::count(const Player& whom, const Player& by, Seconds now) const {
  const auto his = _players.find(whom.id);
  if (his == _players.end()) return 0;
  int by_him = 0, by_his_home = 0;
  const Player* one = nullptr;
  bool were_several = false;
  for (const auto& [other, at, have_played] : his->second) {
    if (at < now - REMEMBERED || (other.address != by.address && other.id != by.id)) continue;
    by_his_home += have_played ? -1 : 1;
    if (have_played) continue;
    if (!one) one = &other;
    were_several |= other.id != one->id;
    by_him += other.id == by.id;
  }
  return were_several && by.address != whom.address ? std::max(by_him, by_his_home) : by_him;
}

// Many look in without playing, so a whole phone company's home has some of both.
bool Grudges::is_notorious(const Player& player, Role role, Seconds now) const {
  const auto met = _homes[role].find(player.address);
  if (met == _homes[role].end()) return false;
  int in_vain = 0, played = 0;
  for (const Memory& it : met->second)
    if (it.at >= now - REMEMBERED) ++(it.have_played ? played : in_vain);
  return in_vain > MOST_IN_VAIN + 3 * played;
}

// Who has come and gone a few times may only have changed his mind, but not when others of his home do so,
// too.
bool Grudges::spare(const Player& whom, const Player& other, Role role, Seconds now) const {
  if (whom.address != other.address && is_notorious(other, role, now)) return true;
  const int times = count(whom, other, now);
  if (role == HOST) return times >= TOO_OFTEN;
  return times > TOO_OFTEN || count(whom, {"", "", other.address}, now) >= TOO_OFTEN;
}

void Grudges::forget_the_past(Seconds now) {
  const auto known = [&] { return _players.size() + _homes[GUEST].size() + _homes[HOST].size(); };
  if (known() < _most_known) return;
  for (Memories* all : {&_players, &_homes[GUEST], &_homes[HOST]})
    std::erase_if(*all, [&](const auto& it) { return it.second.back().at < now - REMEMBERED; });
  _most_known = 1000 + 2 * known();
}
