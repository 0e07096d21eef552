#include "server/room.h"

// Who meets whom in a room, and who there keeps others from playing.

constexpr Seconds MATCH_LASTS = 90;        // at least, if nobody hurries
constexpr Seconds MAY_WAIT = 40;           // for a match
constexpr Seconds GETS_READY_WITHIN = 10;  // at the least, however long the others have waited

void Room::count_homes(Homes& all) const {
  const bool are_strangers = has_strangers();
  for (const auto& it : _members) all.count(it->player.address, are_strangers);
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

// Whoever meets strangers keeps his place among them for as long as a match usually lasts. They may part
// sooner, and nobody asks whose fault that is. Or he could spoil one match after the other.
void Room::note_strangers() {
  for (const auto& it : _members)
    if (!has_strangers())
      leave_strangers(*it);
    else if (!it->place_until)
      it->place_until = now(REAL) + MATCH_LASTS;
}

void Room::leave_strangers(Member& member) {
  const Seconds left = std::exchange(member.place_until, 0) - now(REAL);
  if (left > 0) left_strangers(member.player.address, left);
}

// His host may have changed it and gone, and whom else he has looked for would never find him.
void Room::restore_what_was_sought() {
  const Member& last = *_members.front();
  if (last.sought == kind() || !facts.pin.empty()) return;
  _setup.match_rule_mode = last.sought.second;
  Rosters::set_team_size(_setup, seat_of(last), last.sought.first);
}

// A private room's friends have come by themselves, and one may only be back.
void Room::lead(const std::string& player_id) {
  if (!facts.pin.empty() || std::exchange(find(player_id)->was_led_here, true)) return;
  _hesitated = std::min(_hesitated, MAY_WAIT - GETS_READY_WITHIN);
}

// A quick match has led strangers here, and some are ready. Whoever isn't, or isn't here, loses his seat when
// they have waited for long, and their match begins, whether its host taps or not. While there are fewer than
// they have looked for, they may hope for more people. In a duel each may simply go. A host who has laid his
// phone down would pay for the match.
void Room::hurry(Seconds time) {
  bool is_awaited = false, is_full = false;
  for (const auto& it : _members) {
    is_awaited |= it->was_led_here;
    is_full |= it->was_led_here && people() >= 2 * it->sought.first;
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
