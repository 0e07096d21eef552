#include "server/room.h"

// Who meets whom in a room, and who there keeps others from playing.

constexpr Seconds TO_BEGIN = 5;         // once somebody says that he's ready
constexpr Seconds TO_LOOK_AROUND = 10;  // for whoever has just come
constexpr Seconds HOST_MAY_WAIT = 30;

void Room::count_homes(Homes& all, const Player& without) const {
  for (const auto& his : _members) {
    const auto is_stranger = [&](const auto& it) {
      return it->player.id != without.id && it->player.address != his->player.address;
    };
    const bool counts = his->player.id != without.id;
    all.count(his->player.address, counts && std::ranges::any_of(_members, is_stranger));
  }
}

bool Room::may_meet(const Player& player, const Homes& homes) const {
  const auto is_elsewhere = [&](const Player& it) { return it.address != player.address; };
  const bool are_counted = has_strangers();  // who sits here, among all who do so
  if (!has_anybody(is_elsewhere) || (are_counted && has_neighbour_of(player))) return true;
  const auto is_too_much = [&](const Player& it) {
    return are_counted ? homes.has_too_many_from(it.address) : homes.has_enough_from(it.address);
  };
  return !homes.has_enough_from(player.address) && !has_anybody(is_too_much);
}

bool Room::has_strangers() const {
  return std::ranges::any_of(_members, [this](auto& it) { return it->player.address != first().address; });
}

bool Room::has_anybody(const std::function<bool(const Player&)>& whom) const {
  return std::ranges::any_of(_members, [&](const auto& it) { return whom(it->player); });
}

bool Room::has_neighbour_of(const Player& player) const {
  return has_anybody([&](const Player& it) { return it.address == player.address; });
}

// His host may have changed it and gone, and whom else he has looked for would never find him.
void Room::restore_what_was_sought() {
  const Member& last = *_members.front();
  if (!last.was_led_here || last.sought == kind()) return;
  _setup.match_rule_mode = last.sought.second;
  Rosters::set_team_size(_setup, seat_of(last), last.sought.first);
}

// How much of their time the others lose by him, before a match. The host could begin, or throw out who isn't
// ready, but he may wish for more people; and somebody may only say that he's ready, and go.
double Room::blame(const Member& his) const {
  if (now(REAL) - his.since < TO_LOOK_AROUND) return 0;
  if (!is_ready(his) || (his.ready_since && now(REAL) - his.ready_since < TO_BEGIN)) return 1;
  if (his.player.id != host().id) return 0;
  const bool are_all_ready = std::ranges::all_of(_members, [this](const auto& it) { return is_ready(*it); });
  return !are_all_ready ? 0 : people() < 2 * _setup.match_team_size ? 0.3 : 1;
}

// Whoever wants to spoil matches finds a way that looks like somebody else's fault. So nobody asks for that:
// the time is counted that others lose by him, and all of them together see who it is.
void Room::count_time(Seconds time) {
  if (_match || people() < 2) return;
  for (const auto& by : _members)
    if (const Seconds lost = time * blame(*by); lost > 0)
      for (const auto& whose : _members)
        if (whose != by && is_ready(*whose)) share_wait(*whose, by->player, lost);
  if (facts.pin.empty() && !invites()) hurry_host(time);
}

// Strangers have come for a match. If their host doesn't begin, somebody else may. While there are seats left
// he may hope for more people.
void Room::hurry_host(Seconds time) {
  const auto ready = std::ranges::count_if(_members, [this](const auto& it) { return is_ready(*it); });
  if (ready < 2) return;
  _hesitated += ready == 2 * _setup.match_team_size ? time : time / 3;
  if (_hesitated < HOST_MAY_WAIT) return;
  _hesitated = 0;
  auto next = std::ranges::find(_members, find(_setup.room_host_slot_idx), &std::unique_ptr<Member>::get);
  do
    if (next == _members.end() || ++next == _members.end()) next = _members.begin();
  while (!is_ready(**next));
  for (const auto& it : _members) it->is_owner = false;  // or he'd soon be it again
  _setup.room_host_slot_idx = seat_of(**next);
  tell_all(RoomEvent::ROOM_UPDATED);
}

// What all in one room have lost is one loss, or one slow beginner among eight would be everybody's enemy.
void Room::share_wait(const Member& whose, const Player& by, Seconds time) {
  complain(whose, by, time / std::max(1, people() - 1));
}

// Whoever has chosen somebody's own room himself may choose another.
void Room::complain(const Member& his, const Player& about, Seconds time) {
  const bool has_chosen = invites() && !his.was_led_here && about.id == owner()->player.id;
  if (!has_chosen) kept_waiting(his.player, about, time);
}
