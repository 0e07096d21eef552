#include "server/limits.h"

constexpr Seconds MINUTE = 60, HOUR = 60 * MINUTE, DAY = 24 * HOUR;
constexpr double ADDRESSES = 3;  // that together have had enough

// An address may be a whole school's, or all of a phone company's.
static constexpr struct {
  Deed deed;
  double most;  // at once
  Seconds within;
} ROWS[] = {
    {Deed::ASK, 2000, 10},              // by address: a question, and each KB of it
    {Deed::SPEAK, 1500, 10},            // by socket: a frame, and each KB of it
    {Deed::COME, 20, 10},               // by player: a new socket, which is told all
    {Deed::SHOW, 60, 1},                // by player: how he aims, and whatever else can be missed
    {Deed::CHAT, 5, 10},                // by player
    {Deed::CHAT_WITH_ALL, 60, 10},      // by address: accounts cost little
    {Deed::MISS_PASSWORD, 10, MINUTE},  // by account, from one address
    {Deed::MISS_CODE, 10, DAY},         // the same
    {Deed::ASK_FOR_LETTER, 5, HOUR},    // the same
    {Deed::MISS_PIN, 10, 10 * MINUTE},  // by room, from one address
    {Deed::MAKE_GUEST, 50, HOUR},       // by address
    {Deed::LEAVE_NOTE, 300, HOUR},      // by player; by address, if he isn't signed in
};

static consteval bool is_in_order() {
  for (size_t i = 0; i < std::size(ROWS); ++i)
    if (size_t(ROWS[i].deed) != i) return false;
  return true;
}
static_assert(is_in_order());

Seconds& Limits::busy_until(Deed deed, const std::string& whom, Seconds now) {
  if (_busy_until.size() >= _most_known) {
    std::erase_if(_busy_until, [&](const auto& it) { return it.second <= now; });
    _most_known = 1000 + 2 * _busy_until.size();
  }
  Seconds& until = _busy_until[char('a' + int(deed)) + whom];
  return until = std::max(until, now);
}

bool Limits::allows(Deed deed, const std::string& whom, Seconds now, double much) {
  const auto& row = ROWS[size_t(deed)];
  Seconds& until = busy_until(deed, whom, now);
  const Seconds next = std::min(until, now + row.within) + much * row.within / row.most;
  if (next > now + row.within + 1e-6) return false;
  until = next;
  return true;
}

bool Limits::allows_from(const std::string& address, Deed deed, const std::string& whose, Seconds now) {
  return allows(deed, whose + " " + address, now) && allows(deed, whose, now, 1 / ADDRESSES);
}

void Limits::forgive(const std::string& address, Deed deed, const std::string& whose) {
  _busy_until.erase(char('a' + int(deed)) + whose + " " + address);
}
