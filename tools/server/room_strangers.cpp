#include "server/room.h"

// Who meets whom in a room, and who there keeps others from playing.

constexpr Seconds MAY_WAIT = 40;  // for a match

void Room::count_homes(Homes& all) const {
  for (const auto& it : _members) all.count(it->player.address, has_strangers());
}

// Neighbours may be as many as they like, among themselves.
bool Room::may_meet(const Player& player, const Homes& homes) const {
  if (!has_strangers() && player.address == first().address) return true;
  return homes.has_place_for(player.address) &&
         (has_strangers() || homes.has_place_for(first().address, people()));
}

bool Room::has_strangers() const {
  return std::ranges::any_of(_members, [this](auto& it) { return it->player.address != first().address; });
}

bool Room::has_neighbour_of(const Player& player) const {
  return std::ranges::any_of(_members, [&](auto& it) { return it->player.address == player.address; });
}

void Room::note_strangers() {
  if (has_strangers())
    for (const auto& it : _members) _met.try_emplace(it->player.address, now(REAL));
  std::erase_if(_met, [this](const auto& it) {
    const bool stays = has_strangers() && has_neighbour_of({.address = it.first});
    if (!stays) parted(it.first, now(REAL) - it.second);
    return !stays;
  });
}

// His host may have changed it and gone, and whom else he has looked for would never find him.
void Room::restore_what_was_sought() {
  const Member& last = *_members.front();
  if (last.sought == kind() || !facts.pin.empty()) return;
  _setup.match_rule_mode = last.sought.second;
  Rosters::set_team_size(_setup, seat_of(last), last.sought.first);
}

// A quick match has led strangers here, and some are ready. Whoever isn't, or isn't here, loses his seat when
// they have waited for long, and their match begins, whether its host taps or not. While there are fewer than
// they have looked for, they may hope for more people. In a duel each may simply go.
void Room::hurry(Seconds time) {
  bool is_awaited = false, is_full = false;
  for (const auto& it : _members) {
    is_awaited |= it->was_led_here;
    is_full |= it->was_led_here && (people() >= 2 * it->sought.first || it->sought != kind());
  }
  const auto ready = std::ranges::count_if(_members, [this](const auto& it) { return is_ready(*it); });
  if (_match || _setup.match_team_size == 1 || !is_awaited || ready < 2) return;
  _hesitated += is_full ? time : time / 3;
  if (_hesitated < MAY_WAIT) return;
  _hesitated = 0;
  std::vector<std::string> late;
  for (const auto& it : _members)
    if (!is_ready(*it)) late.push_back(it->player.id);
  for (const std::string& id : late) {
    if (const Door::Guest line = find(id)->line) line->close(Goodbye::NO_SEAT, "keeps others waiting");
    leave(id);
  }
  start_match(*find(_setup.room_host_slot_idx), {});
}
