#include "server/room.h"

#include "catalogue/ranks.h"
#include "profile/room.h"

constexpr Seconds UNTIL_REPORTED = 3;  // of a lost connection
constexpr Seconds UNTIL_TOLD = 0.1;    // what people wear, and which team they're in
constexpr Seconds FRIENDS_WAIT = 100;  // for the owner of a private room, until he loses his seat

Room::Room(
    Schedule& schedule, Random& random, MapLoader& maps, Allows allows, Facts facts, const Record& wish)
    : Living(schedule), facts(std::move(facts)), _random(random), _maps(maps), _allows(std::move(allows)) {
  _setup.match_team_size = int(wish.number("team_size", 1, 1, TEAM_SEATS));
  for (const Seat seat : ALL_SEATS) seat_bot(seat);
  choose_map(wish.text("map_id"));
  _setup.match_rule_mode = find_rule_mode(wish.text("rule_mode")).value_or(MatchRuleMode::SCORE);
  draw_seed();
  if (this->facts.pin.empty()) _beginning = begin_by_itself();  // friends may take their time
}

// Finding

Room::Member* Room::find(const std::string& player_id) const {
  const auto it = std::ranges::find_if(_members, [&](auto& it) { return it->player.id == player_id; });
  return it == _members.end() ? nullptr : it->get();
}

Room::Member* Room::find(const Door::Guest& line) const {
  const auto it = std::ranges::find_if(_members, [&](auto& it) { return it->line == line; });
  return it == _members.end() ? nullptr : it->get();
}

Room::Member* Room::find(Seat seat) const {
  const RosterEntry& entry = _setup.seats[seat];
  return entry.is_bot || entry.abandoned ? nullptr : find(entry.device_id);
}

Room::Member* Room::owner() const {
  return _members.empty() || !_members.front()->is_owner ? nullptr : _members.front().get();
}

Seat Room::seat_of(const Member& member) const {
  return *std::ranges::find_if(ALL_SEATS, [&](Seat seat) { return find(seat) == &member; });
}

bool Room::is_anybody_here() const {
  return std::ranges::any_of(_members, [](const auto& it) { return it->line != nullptr; });
}

// As others read it

Record Room::record_of(Seat seat) const {
  const RosterEntry& entry = _setup.seats[seat];
  Record record;
  record.set("slot_idx", int(seat)).set("display_name", entry.display_name).set("device_id", entry.device_id);
  record.set("is_bot", entry.is_bot).set("is_connected", entry.is_connected).set("is_ready", entry.is_ready);
  record.set("abandoned", entry.abandoned).set("level", entry.level);
  record.set("character_id", entry.character_id->id);
  if (entry.secondary_character) record.set("secondary_vehicle_id", (*entry.secondary_character)->id);
  record.set("battle_items", BattleItems::texts_of(entry.battle_items));
  record.set("avatar_loadout", Cosmetics::write_loadout(entry.avatar_loadout));
  return record;
}

Record Room::listed() const {
  const RosterEntry& host = _setup.seats[_setup.room_host_slot_idx];
  Record record;
  record.set("room_id", facts.id).set("room_number", facts.number);
  record.set("room_label", room_label(facts.number)).set("name", owner() ? facts.name : "");
  record.set("status", !_match ? "WAITING" : is_playing() ? "IN_PROGRESS" : "FINISHED");
  record.set("is_private", !facts.pin.empty()).set("team_size", _setup.match_team_size);
  record.set("map_id", _setup.selected_map).set("rule_mode", name_of(_setup.match_rule_mode));
  record.set("match_seed", double(_setup.online_match_seed));
  record.set("host_slot_idx", int(_setup.room_host_slot_idx)).set("host_device_id", host.device_id);
  record.set("host_nickname", host.nickname).set("has_remote_human", is_shared());
  return record.set("human_count", people()).set("max_players", 2 * _setup.match_team_size);
}

Record Room::with_seats() const {
  std::vector<Record> participants;
  for (const Seat seat : ALL_SEATS) participants.push_back(record_of(seat));
  return listed().set("participants", std::move(participants));
}

Record Room::record_for(const std::string& player_id) const {
  const Member* const member = find(player_id);
  return member ? with_seats().set("assigned_slot_idx", int(seat_of(*member))) : listed();
}

void Room::tell(const Member& member, RoomEvent event, const Record& record) const {
  if (member.line) member.line->send(written(event, facts.id, record, now_ms()));
}

// Each hears where he sits himself. All else is the same, and would take long to write for each.
void Room::tell_all(RoomEvent event, Record record) {
  _changed_seat.reset();                             // the room tells of all that somebody wears
  const std::string key = "\"assigned_slot_idx\":";  // which nobody can write into a text
  record.set("room", with_seats().set("assigned_slot_idx", 0));
  std::string frame = written(event, facts.id, record, now_ms());
  char& seat = frame[frame.find(key) + key.size()];
  for (const auto& member : _members) {
    seat = char('0' + int(seat_of(*member)));
    if (member->line) member->line->send(frame);
  }
}

// Many may change their minds, and often. The others hear of all that together.
void Room::tell_soon(Seat changed) {
  _changed_seat = changed;
  if (!_telling_changes.running()) _telling_changes = tell_changes_soon();
}
Task Room::tell_changes_soon() {
  co_await seconds(UNTIL_TOLD, REAL);
  if (_changed_seat) tell_all(RoomEvent::LOADOUT_UPDATE, record_of(*_changed_seat));
}

// Seats

void Room::seat_bot(Seat seat) {
  std::vector<std::string> taken = {YOU, SOMEBODY};
  for (const RosterEntry& entry : _setup.seats) taken.push_back(entry.nickname);
  RosterEntry& entry = _setup.seats[seat] = {};
  entry.nickname = entry.display_name = Bots::pick_unique_nicknames(1, taken, _random)[0];
  entry.personality = Bots::pick_random_personality(_random);
  entry.character_id = MobileId::all()[size_t(_random.pick(MobileId::COUNT))];
}

// A newcomer gets the first bot's, in the team with fewer people.
Seat Room::free_seat() const {
  int people[2] = {0, 0};
  std::optional<Seat> free[2];
  for (const Seat seat : ALL_SEATS) {
    if (!_setup.plays(seat)) continue;
    const size_t team = size_t(team_of(seat));
    if (!_setup.seats[seat].is_bot)
      ++people[team];
    else if (!free[team])
      free[team] = seat;
  }
  return free[0] && (people[0] <= people[1] || !free[1]) ? *free[0] : *free[1];
}

void Room::seat(const Player& player, const Record& wish) {
  Member* member = find(player.id);
  if (!member) {
    RosterEntry& entry = _setup.seats[free_seat()];
    entry = {.is_bot = false, .is_ready = false, .device_id = player.id};
    entry.nickname = entry.display_name = player.nickname;
    entry.level = int(wish.number("player_level", 1, Ranks::MIN_LEVEL, Ranks::MAX_LEVEL));
    entry.character_id = VehicleDefinitions::resolve_vehicle_id(wish.text("selected_character"));
    entry.secondary_character = VehicleDefinitions::find_vehicle(wish.text("secondary_vehicle_id"));
    entry.battle_items = BattleItems::sanitize_unique_deck(wish.texts("battle_items"));
    entry.avatar_loadout = Cosmetics::read_loadout(wish.record("avatar_loadout"));
    for (const Seat other : ALL_SEATS)  // a bot may have had his name
      if (const RosterEntry& bot = _setup.seats[other];
          bot.is_bot && lower_case(bot.nickname) == lower_case(player.nickname))
        seat_bot(other);
    member = _members.emplace_back(std::make_unique<Member>(player, _members.empty(), kind())).get();
    leave_time_to_get_ready();
    note_strangers();
    settle_seats();
    tell_all(RoomEvent::ROOM_UPDATED);
  }
  if (!member->line && !member->keeping_seat.running()) member->keeping_seat = keep_seat_of(player.id);
}

// After each change: the bots are as strong as the people, and one of these is the host. He stays it until
// he's reported missing, or whoever has opened the room is back.
void Room::settle_seats() {
  Seat& host = _setup.room_host_slot_idx;
  if (is_playing()) return (void)(host = _match->attendance().host);
  Rosters::sync_bots_to_human_average_level(_setup, 1);
  const auto is_here = [&](Seat seat) { return find(seat) && _setup.seats[seat].is_connected; };
  const auto next = std::ranges::find_if(ALL_SEATS, is_here);
  const Member* const owner = this->owner();
  if (owner && is_here(seat_of(*owner)))
    host = seat_of(*owner);
  else if (!is_here(host) && next != ALL_SEATS.end())
    host = *next;
  if (people() == 1 && !_match) restore_what_was_sought();
}

// Whoever is left alone gets back the kind of match that he has looked for. The host may have changed it and
// gone, and others who look for it would never find him.
void Room::restore_what_was_sought() {
  const Member& last = *_members.front();
  if (last.sought == kind() || !facts.pin.empty()) return;
  _setup.match_rule_mode = last.sought.mode;
  Rosters::set_team_size(_setup, seat_of(last), last.sought.team_size);
}

void Room::remove(Member& member) {
  if (member.is_owner) _kicked.clear();  // they were thrown out by him, and not by the next host
  leave_strangers(member);
  std::erase_if(_members, [&](const auto& it) { return it.get() == &member; });
  note_strangers();
}

void Room::remove_with_seat(Member& member) {
  const Seat seat = seat_of(member);
  remove(member);
  if (is_playing()) return _match->leave(seat);
  seat_bot(seat);
  settle_seats();
  tell_all(RoomEvent::ROOM_UPDATED);
}

// Until he's back, or his seat is a bot's.
Task Room::keep_seat_of(std::string player_id) {
  co_await seconds(UNTIL_REPORTED, REAL);
  const Member& member = *find(player_id);
  const Seat seat = seat_of(member);
  if (is_playing()) _match->lose(seat);
  set_connected(seat, false);
  const bool may_tell_friends_its_pin = !facts.pin.empty() && member.is_owner && member.has_connected;
  const Seconds longest = may_tell_friends_its_pin ? PRIVATE_ROOM_IS_KEPT : SEAT_IS_KEPT;
  Seconds others_wait = 0;  // as nobody can begin without him
  for (Seconds away = UNTIL_REPORTED; away < longest && others_wait < FRIENDS_WAIT; ++away) {
    co_await seconds(1, REAL);
    others_wait += people() > 1;
  }
  while (is_playing()) co_await seconds(SEAT_IS_KEPT, REAL);  // the match says itself when he's out
  leave(player_id);
}

void Room::set_connected(Seat seat, bool is_here) {
  if (std::exchange(_setup.seats[seat].is_connected, is_here) == is_here) return;
  settle_seats();
  tell_all(is_here ? RoomEvent::PLAYER_RECONNECTED : RoomEvent::PLAYER_DISCONNECTED, absence(seat));
}

Record Room::absence(Seat seat) const {
  Record record = Record().set("slot_idx", int(seat)).set("nickname", _setup.seats[seat].nickname);
  if (!is_playing() || !_match->attendance().missing.has(seat)) return record;
  const RunningMatch::Window window = _match->window(seat);
  record.set("disconnect_number", window.disconnect_number).set("paused_match", window.paused_match);
  return record.set("time_left", window.time_left);
}

// By his id or his whole name: a part of one could be anybody's. A seat's number only names a bot, since
// somebody may have sat down there meanwhile.
std::optional<Seat> Room::find_seat_of(const std::string& target) const {
  if (const Member* const member = find(target)) return seat_of(*member);
  for (const Seat seat : ALL_SEATS) {
    const RosterEntry& entry = _setup.seats[seat];
    const bool is_this_bot = entry.is_bot && target == std::to_string(int(seat));
    if (is_this_bot || lower_case(target) == lower_case(entry.nickname)) return seat;
  }
  return {};
}
