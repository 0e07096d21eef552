#include "server/room.h"

// Who meets whom in a room, and who there keeps others from playing.

constexpr Seconds HOST_MAY_WAIT = 30;

void Room::count_homes(Homes& all) const {
  for (const auto& it : _members) all.count(it->player.address, has_strangers());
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

void Room::note_strangers() {
  for (const auto& it : _members)
    if (!has_strangers() && it->met)
      parted(it->player, now(REAL) - *std::exchange(it->met, {}));
    else if (has_strangers() && !it->met)
      it->met = now(REAL);
}

// His host may have changed it and gone, and whom else he has looked for would never find him.
void Room::restore_what_was_sought() {
  const Member& last = *_members.front();
  if (!last.was_led_here || last.sought == kind()) return;
  _setup.match_rule_mode = last.sought.second;
  Rosters::set_team_size(_setup, seat_of(last), last.sought.first);
}

// Somebody has been led here for a match. If the host doesn't begin, somebody else may. While there are seats
// left he may hope for more people.
void Room::hurry_host(Seconds time) {
  const bool is_awaited = std::ranges::any_of(_members, [](const auto& it) { return it->was_led_here; });
  if (_match || !is_awaited) return;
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
