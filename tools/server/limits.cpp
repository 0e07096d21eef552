#include "server/limits.h"

#include "catalogue/id.h"

constexpr Seconds MINUTE = 60, HOUR = 60 * MINUTE, DAY = 24 * HOUR;

// How much may be done at once, and within which time as much may be done again. Beside it stands who is
// counted by himself, and who is counted together. An address may be a whole school's, or all of a phone
// company's.
static constexpr struct {
  Deed deed;
  double each, all;
  Seconds within;
} ROWS[] = {
    // By the door, as a question or a short word costs it. Whoever does more waits.
    {Deed::ASK, 50, 100, 0.5},    // whoever has had a socket; his address
    {Deed::SPEAK, 150, 3000, 1},  // a socket; its address

    // In rooms.
    {Deed::ENTER_ROOM, 40, 800, 10},    // a player, also into the menu's chat; his address
    {Deed::RETURN_TO_SEAT, 30, 0, 30},  // a player, with a new socket
    {Deed::SIT_DOWN, 20, 0, MINUTE},    // an address in one room: each time all there are told
    {Deed::SHOW_AIM, 60, 0, 1},         // a player: how he aims and drives
    {Deed::CHANGE_ROOM, 10, 100, 1},    // a player: all else that may be lost; his address
    {Deed::CHAT, 5, 0, 10},             // a player

    // To get into accounts and private rooms. Each try counts.
    {Deed::GUESS_PASSWORD, 10, 90, MINUTE},  // an account from one address; from all where it isn't at home
    {Deed::GUESS_CODE, 10, 3000, DAY},       // as above. There are 100 million
    {Deed::ASK_FOR_LETTER, 5, 15, HOUR},     // as above
    {Deed::TRY_STRANGERS_ACCOUNT, 50, 0, HOUR},  // an address: all three
    {Deed::GUESS_PIN, 10, 1000, 10 * MINUTE},  // a room from one address; from all, or some keep friends out

    // What fills the disk.
    {Deed::OPEN_ACCOUNT, 200, 0, HOUR},   // an address
    {Deed::LEAVE_NOTE, 300, 1000, HOUR},  // a player; his address

    // Nobody is refused for these: who has done more lately waits behind others.
    {Deed::QUEUE_PASSWORD, 1, 0, 5},     // an address
    {Deed::QUEUE_QUESTION, 1, 0, 0.05},  // an address

    // What everybody shares.
    {Deed::CHAT_WITH_ALL, 10, 40, 10},         // an address; everybody, or nobody could read it all
    {Deed::KEEP_SERVER_BUSY, 0.08, 0, 1},      // an address: seconds of the thread on which all are heard
    {Deed::PING, 20, 0, 10},                   // a socket, which is asked for it every 5 s
    {Deed::BE_SENT, 60, 2000, 1},              // a socket; its address: in KB
    {Deed::FILL_SERVERS_LINE, 3000, 8000, 1},  // an address; everybody: in KB, as much as the line takes
};

static_assert(
    in_order(
        ROWS, [](const auto& it) { return it.deed; }, DEEDS),
    "Deed must name these rows, in this order, and DEEDS count them");

void Limits::forget_the_past(Seconds now) {
  if (_busy_until.size() < _most_known) return;
  std::erase_if(_busy_until, [&](const auto& it) { return it.second <= now; });
  _most_known = 1000 + 2 * _busy_until.size();
}

static std::string key_of(Deed deed, bool is_one, const std::string& whom) {
  return char(is_one ? 'a' + int(deed) : 'A' + int(deed)) + whom;
}

std::optional<Seconds> Limits::wait(Deed deed, const Whom& whom, Seconds now, double much, Seconds longest) {
  forget_the_past(now);
  const auto& row = ROWS[size_t(deed)];
  struct Count {
    Seconds* busy_until = nullptr;  // null: nobody is counted
    Seconds next = 0;               // until when they'd be busy with this, too
  };
  const auto count = [&](bool is_one, const std::string& who, double most, double price) -> Count {
    if (who.empty() || most == 0) return {};
    Seconds& busy_until = _busy_until[key_of(deed, is_one, who)];
    return {&busy_until, std::max(busy_until, now) + price * much * row.within / most};
  };
  const auto wait_of = [&](const Count& it) { return std::max(0.0, it.next - row.within - now); };
  // Where one may wait, the others' deeds hold nobody up who has done little. They only raise the price of
  // what each does.
  const Count shared = count(false, whom.all, row.all, 1);
  const double price = longest > 0 ? 1 + wait_of(shared) / row.within : 1;
  const Count own = count(true, whom.each, row.each, price);
  const bool is_fair = longest > 0 && own.busy_until;
  const Seconds wait = is_fair ? wait_of(own) : std::max(wait_of(own), wait_of(shared));
  if (wait > longest + 1e-6) return {};
  for (const Count& it : {own, shared})
    if (it.busy_until) *it.busy_until = it.next;
  return wait;
}

bool Limits::allows(Deed deed, const Whom& whom, Seconds now) {
  return wait(deed, whom, now, 1, 0).has_value();
}

void Limits::forgive(Deed deed, const std::string& each) {
  _busy_until.erase(key_of(deed, true, each));
}
