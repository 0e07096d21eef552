#include "server/room.h"

// Who meets whom in a room, and who there keeps others from playing.

constexpr Seconds MATCH_LASTS = 90;        // at least, if nobody hurries
constexpr Seconds MAY_WAIT = 40;           // whoever is ready, for those who aren't
constexpr Seconds GETS_READY_WITHIN = 10;  // a newcomer, however long the others have waited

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
  _setup.match_rule_mode = last.sought.mode;
  Rosters::set_team_size(_setup, seat_of(last), last.sought.team_size);
}

void Room::note_quick_match(const std::string& player_id) {
  if (std::exchange(find(player_id)->is_from_quick_match, true)) return;
  _waited_for_ready = std::min(_waited_for_ready, MAY_WAIT - GETS_READY_WITHIN);
}

// When some of those whom a quick match has led here are ready, and have waited for long, their match begins.
// Its host doesn't have to tap, and whoever isn't ready loses his seat. While there are fewer people than
// they have looked for, they wait longer: more may come. In a duel each may simply go.
Task Room::begin_by_itself() {
  for (;;) {
    co_await seconds(1, REAL);
    const auto ready = std::ranges::count_if(_members, [this](const auto& it) { return is_ready(*it); });
    if (_match || _setup.match_team_size == 1 || ready < 2) continue;
    bool is_awaited = false, is_full = false;
    for (const auto& it : _members) {
      is_awaited |= it->is_from_quick_match;
      is_full |= it->is_from_quick_match && people() >= 2 * it->sought.team_size;
    }
    if (is_awaited) _waited_for_ready += is_full ? 1 : 1.0 / 3;
    if (_waited_for_ready < MAY_WAIT) continue;
    _waited_for_ready = 0;
    drop_who_is_not_ready();
    start_match(*find(_setup.room_host_slot_idx), {});
  }
}

// A host who has laid his phone down is one of them: he'd pay for a match in which he does nothing.
void Room::drop_who_is_not_ready() {
  std::vector<std::string> late;
  for (const auto& it : _members)
    if (!is_ready(*it)) late.push_back(it->player.id);
  for (const std::string& id : late) {
    if (const Door::Guest line = find(id)->line) line->close(Goodbye::NO_SEAT, "keeps others waiting");
    leave(id);
  }
}
