#include "server/room.h"

// Who may come into a room, and who has to go.

constexpr Seconds MATCH_LASTS = 90;          // at least, if nobody hurries
constexpr Seconds LOOK_LASTS = 15;           // at a lobby, before somebody goes on to another
constexpr Seconds LED_ELSEWHERE = 120;       // whoever has left before a match
constexpr Seconds FRIENDS_COME_WITHIN = 60;  // once the room's owner has thrown out a stranger
constexpr Seconds NEXT_STRANGER_AFTER = 15;  // one was thrown out
constexpr size_t MOST_KICKED = 50;           // that a room remembers
constexpr Seconds STAYS_OUT = 600;           // whoever was thrown out

bool Room::has_seat_for(const Player& player) const {
  return has(player.id) || (!is_playing() && !was_kicked(player) && people() < 2 * _setup.match_team_size);
}

// Nobody is led back to a lobby that he has just left, nor to an owner who has just thrown a stranger out:
// she may wait for a friend. While the line of whoever leads the room is cut, nobody could play there.
bool Room::invites(const Player& player) const {
  if (!facts.pin.empty() || !people() || !is_leader_here()) return false;
  const auto elsewhere = _led_elsewhere.find(player.id);
  if (elsewhere != _led_elsewhere.end() && now(REAL) < elsewhere->second) return false;
  const auto is_news = [this](const Kicked& it) {
    return it.is_stranger && now(REAL) < it.time + FRIENDS_COME_WITHIN;
  };
  return facts.is_from_quick_match || !owner() || std::ranges::none_of(_kicked, is_news);
}

bool Room::is_leader_here() const {
  return _setup.seats[owner() ? seat_of(*owner()) : _setup.room_host_slot_idx].is_connected;
}

// Whoever was thrown out stays out for ten minutes. But who knows the PIN is mostly a friend, and may come
// back once: it may have been a mistake. A new account costs nothing, so when two strangers of one home were
// thrown out, all of it stay out; not at the first one, as all of a phone company's players may share an
// address.
bool Room::was_kicked(const Player& player) const {
  if (has(player.id)) return false;
  int times = 0;
  for (const Kicked& it : _kicked) {
    if (now(REAL) >= it.time + STAYS_OUT) continue;
    const bool is_he = it.player.id == player.id;
    if (is_he && facts.pin.empty()) return true;
    const bool is_his_home = it.player.address == player.address && player.address != longest_here().address;
    times += it.is_stranger && (is_he || is_his_home);
  }
  return times >= 2;
}

void Room::count_homes(Homes& all) const {
  const bool are_strangers = has_strangers();
  for (const auto& it : _members) all.count(it->player.address, are_strangers);
}

// Among themselves, neighbours may be as many as they like.
bool Room::may_meet(const Player& player, const Homes& homes) const {
  const bool are_strangers = has_strangers();
  if (!are_strangers && player.address == longest_here().address) return true;
  const auto have_place = [&](const std::string& home, int newcomers) {
    const auto is_of_it = [&](const auto& it) { return it->player.address == home; };
    const int already_here = are_strangers ? int(std::ranges::count_if(_members, is_of_it)) : 0;
    return homes.has_place_for(home, newcomers, already_here, _setup.match_team_size);
  };
  return have_place(player.address, 1) && (are_strangers || have_place(longest_here().address, people()));
}

bool Room::has_strangers() const {
  return std::ranges::any_of(
      _members, [this](auto& it) { return it->player.address != longest_here().address; });
}

// Whoever meets strangers keeps his place among them for as long as a match usually lasts. They may part
// sooner, and nobody asks whose fault that is. Or he could spoil one match after the other. After a mere look
// at a lobby it's as long as two of them.
void Room::note_strangers() {
  const bool are_strangers = has_strangers();
  for (const auto& it : _members)
    if (!are_strangers)
      leave_strangers(*it);
    else if (!it->place_until)
      it->place_until = now(REAL) + MATCH_LASTS;
}

void Room::leave_strangers(Member& member) {
  Seconds left = std::exchange(member.place_until, 0) - now(REAL);
  const Seconds together = MATCH_LASTS - left;
  if (!_match && together <= LOOK_LASTS) left = 2 * LOOK_LASTS - together;
  if (left > 0) left_strangers(member.player.address, left);
}

void Room::leave(const std::string& player_id) {
  Member* const member = find(player_id);
  if (!member) return;
  if (!_match && !member->is_in_match) {  // or the others were only faster to leave the result
    std::erase_if(_led_elsewhere, [this](const auto& it) { return it.second <= now(REAL); });
    _led_elsewhere[player_id] = now(REAL) + LED_ELSEWHERE;
  }
  remove_with_seat(*member);
}

// It's asked for twice, by event and by request. In a match a host could win by it. Whoever only stands in
// for the owner, whose line is cut, could take the room from him and his friends.
ServerAnswer Room::kick(const Player& asker, const std::string& target) {
  constexpr const char* REFUSAL = "Não foi possível expulsar o jogador.";
  const Seat host = _setup.room_host_slot_idx;
  const Member* const kicker = find(asker.id);  // null: he has left since he asked
  if (!kicker || kicker != find(host) || is_playing() || (owner() && kicker != owner()))
    return refuse(403, REFUSAL);
  const std::optional<Seat> seat = find_seat_of(trimmed(target));
  Member* const member = seat ? find(*seat) : nullptr;
  // Whoever is thrown out while he still watches the last shot would lose what the match pays him.
  if (const Seconds wait = _end_seen_by_all - now(REAL); member && member->has_played && wait > 0) {
    member->being_kicked = after(wait, [=, this] { kick(asker, target); }, REAL);
    return {200, Record().set("room", record_for(asker.id))};
  }
  if (seat && seat != host && !_setup.seats[*seat].abandoned) {
    const std::string id = member ? member->player.id : target;
    if (member) {
      throw_out(*member);
    } else if (!_match) {
      seat_bot(*seat);
      settle_seats();
    }
    tell_all(RoomEvent::PLAYER_KICKED, Record().set("target_player_id", id));
  } else if (std::ranges::none_of(_kicked, [&](const Kicked& it) {
               return it.player.id == target || lower_case(it.player.nickname) == lower_case(target);
             })) {
    return refuse(404, REFUSAL);
  }
  return {200, Record().set("room", record_for(asker.id))};
}

void Room::throw_out(Member& member) {
  if (_kicked.size() >= MOST_KICKED) _kicked.erase(_kicked.begin());
  _kicked.push_back({member.player, now(REAL), !member.has_played});
  const Record notice = Record().set("target_player_id", member.player.id).set("is_self", true);
  tell(member, RoomEvent::PLAYER_KICKED, notice);
  if (const Door::Guest line = std::exchange(member.line, nullptr)) line->close(Goodbye::NORMAL, "kicked");
  // Nobody can use up another's places by throwing him out, or by making others do that. But whoever throws
  // out all at once keeps his own place as after a look, or he'd have the next one every few seconds.
  for (const auto& it : _members)
    if (it->place_until - now(REAL) < MATCH_LASTS - LOOK_LASTS)
      it->place_until = std::min(it->place_until, now(REAL) + NEXT_STRANGER_AFTER);
  member.place_until = 0;
  remove_with_seat(member);
}
