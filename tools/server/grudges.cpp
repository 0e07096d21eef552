#include "server/grudges.h"

constexpr Seconds REMEMBERED = 1800, TOO_LONG = 60;
constexpr Seconds FOR_ALL = 400;    // together: more than five homes bring about, to slander another
constexpr size_t MOST_OF_ONE = 50;  // or it would take long to go through them, for each room

static const std::string& home_of(const Player& player, const Player& as_seen_by) {
  return player.address == as_seen_by.address ? player.id : player.address;
}

Grudges::Memory& Grudges::memory(const std::string& whose, const std::string& of, Seconds now) {
  forget_the_past(now);
  Memories& his = _memories[whose];
  std::erase_if(his, [&](const Memory& it) { return it.at < now - REMEMBERED; });
  auto it = std::ranges::find(his, of, &Memory::of);
  if (it == his.end()) {
    if (his.size() >= MOST_OF_ONE) his.erase(std::ranges::min_element(his, {}, &Memory::at));
    it = his.insert(his.end(), {.of = of});
  }
  it->at = now;
  return *it;
}

void Grudges::wait(const Player& whose, const Player& by, Seconds time, Seconds now) {
  memory(whose.id, home_of(by, whose), now).time += time;
  if (whose.address != by.address) memory(by.address, whose.address, now).time += time;
}

void Grudges::forgive(const Player& who, const Player& whom, Seconds now) {
  const auto forget = [&](const std::string& whose, const std::string& of) {
    Memory& it = memory(whose, of, now);
    it.time = 0;
    ++it.played;
  };
  forget(who.id, home_of(whom, who));
  if (who.address != whom.address) forget(whom.address, who.address);
}

const Grudges::Memories& Grudges::memories(const std::string& whose) const {
  static const Memories NONE;
  const auto his = _memories.find(whose);
  return his == _memories.end() ? NONE : his->second;
}

Seconds Grudges::count(const Player& whose, const Player& by, Seconds now) const {
  for (const Memory& it : memories(whose.id))
    if (it.of == home_of(by, whose) && it.at >= now - REMEMBERED) return it.time;
  return 0;
}

// Many of a phone company's players come without playing, and many play.
bool Grudges::is_notorious(const Player& player, Seconds now) const {
  Seconds time = 0;
  for (const Memory& it : memories(player.address))
    if (it.at >= now - REMEMBERED) time += std::min(it.time, TOO_LONG) - (it.played ? TOO_LONG / 2 : 0);
  return time > FOR_ALL;
}

// With whom he has played before, he's more patient. And whoever has met nobody for as long as he once waited
// would rather meet them again.
bool Grudges::spare(const Player& whom, const Player& other, Seconds now) const {
  if (whom.address != other.address && is_notorious(other, now)) return true;
  Seconds last = 0;
  Memory of_him;
  for (const Memory& it : memories(whom.id)) {
    last = std::max(last, it.at);
    if (it.of == home_of(other, whom) && it.at >= now - REMEMBERED) of_him = it;
  }
  const Seconds most = TOO_LONG * (1 + of_him.played);
  return of_him.time >= most && std::min(of_him.time, 2 * most) >= now - last;
}

void Grudges::forget_the_past(Seconds now) {
  if (_memories.size() < _most_known) return;
  std::erase_if(_memories, [&](const auto& it) {
    return std::ranges::all_of(it.second, [&](const Memory& his) { return his.at < now - REMEMBERED; });
  });
  _most_known = 1000 + 2 * _memories.size();
}
