#include "server/grudges.h"

constexpr Seconds REMEMBERED = 1800, TOO_LONG = 60;
constexpr Seconds SHUT_OUT = 600;    // by all: whoever meets nobody can't make up for anything
constexpr Seconds FOR_ALL = 400;     // together: more than five homes bring about, to slander another
constexpr size_t MOST_OF_ONE = 200;  // or it would take long to go through them, for each room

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
  const auto count = [&](const std::string& whose, const std::string& of) {
    Seconds& his = memory(whose, of, now).time;
    his = std::max(his + time, -TOO_LONG / 2);
  };
  count(whose.id, home_of(by, whose));
  if (whose.address != by.address) count(by.address, whose.address);
}

const Grudges::Memories& Grudges::memories(const std::string& whose) const {
  static const Memories NONE;
  const auto his = _memories.find(whose);
  return his == _memories.end() ? NONE : his->second;
}

Seconds Grudges::count(const Player& whose, const Player& by, Seconds now) const {
  for (const Memory& it : memories(whose.id))
    if (it.of == home_of(by, whose) && it.at >= now - REMEMBERED) return std::max(0.0, it.time);
  return 0;
}

// Many of a phone company's players come without playing, and many play.
bool Grudges::is_notorious(const std::string& home, Seconds now) const {
  Seconds time = 0;
  for (const Memory& it : memories(home))
    if (it.at >= now - SHUT_OUT) time += std::min(it.time, TOO_LONG);
  return time > FOR_ALL;
}

// For as long as he has waited, but not for long: it may have been a friend, who comes back.
bool Grudges::spare(const Player& whom, const Player& other, Seconds now) const {
  for (const Memory& it : memories(whom.id))
    if (it.of == home_of(other, whom))
      return it.time >= TOO_LONG && now - it.at <= std::min(it.time, 2 * TOO_LONG);
  return false;
}

void Grudges::forget_the_past(Seconds now) {
  if (_memories.size() < _most_known) return;
  std::erase_if(_memories, [&](const auto& it) {
    return std::ranges::all_of(it.second, [&](const Memory& his) { return his.at < now - REMEMBERED; });
  });
  _most_known = 1000 + 2 * _memories.size();
}
