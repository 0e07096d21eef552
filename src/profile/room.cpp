/*
 * Reads a room's state into a RoomSnapshot and merges it into the NextMatch, where a field that
 * the record lacks mostly stays empty and so leaves the match's value alone. merge_room() works in
 * a fixed order: the room's facts, the participants' seats, a new host if no human has the host's
 * seat, the local player's seat, and the bots' levels last. News from a peer goes into the match
 * without a snapshot, and there the sender's seat decides what it may change: the host reaches the
 * settings and the bots, others just their own seat.
 */
#include "profile/room.h"

#include "catalogue/ranks.h"

std::string room_label(int number) {
  return format_text("SALA #{:03}", number);
}

// Reading

static std::string read_text(const Record& record, const char* key, const char* other_key = "") {
  // The second key is tried when the first is missing or blank. The call goes one level deep,
  // since it passes no other key on.
  const std::string text = trimmed(record.text(key, "", 200));
  return text.empty() && *other_key ? read_text(record, other_key) : text;
}
static std::string read_name(const Record& record, const char* key, const char* other_key) {
  // Here a first key that is present but blank isn't followed by the second: the name becomes
  // SOMEBODY.
  const std::string name = trimmed(record.text(record.has(key) ? key : other_key, SOMEBODY, 64));
  return name.empty() ? SOMEBODY : name;
}
// Nothing, rather than 0, for a missing number or one of another kind, so that the merge can tell
// "not said" from a value.
static std::optional<int> read_number(const Record& record, const char* key, int least, int most) {
  if (record.kind(key) != Record::NUMBER) return {};
  return int(record.number(key, 0, least, most));
}
// The limits lie one beyond the seats at both ends, so a wrong number finds no seat instead of
// being bent to the first or last. The fallback is for a field that isn't a number, not for a
// wrong number.
std::optional<Seat> read_seat(const Record& record, const char* key, std::optional<Seat> otherwise) {
  if (record.kind(key) != Record::NUMBER) return otherwise;
  return find_seat(int(record.number(key, -1, -1, SEATS)));
}
static std::optional<BattleDeck> read_deck(const Record& record) {
  if (record.kind("battle_items") != Record::LIST) return {};
  return BattleItems::sanitize_unique_deck(record.texts("battle_items"));
}

static RoomParticipant read_participant(const Record& record) {
  const Record outfit = record.record("avatar_loadout");
  RoomParticipant it;
  // "slot" counts from 1 and "slot_idx" from 0: slot 3 is seat 2. The limits 0 and SEATS + 1
  // become -1 and SEATS, which are no seats. With neither field given, the participant gets seat
  // 0.
  const auto by_number = find_seat(int(record.number("slot", 1, 0, SEATS + 1)) - 1);
  it.slot_idx = read_seat(record, "slot_idx", by_number);
  it.display_name = read_name(record, "display_name", "nickname");
  it.device_id = read_text(record, "device_id");
  it.email = lower_case(read_text(record, "email"));
  it.is_bot = record.flag("is_bot", true);
  it.abandoned = record.flag("abandoned", false);
  it.is_connected = record.flag("is_connected", true) && !it.abandoned;
  it.is_ready = record.flag("is_ready", record.flag("ready", it.is_bot));
  // Left empty when not said, because merge_room() treats that differently from a plain "no".
  if (record.kind("is_host") == Record::FLAG) it.is_host = record.flag("is_host", false);
  it.character_id =
      VehicleDefinitions::resolve_vehicle_id(read_text(record, "character_id", "selected_vehicle"));
  it.level = int(record.number("level", 1, Ranks::MIN_LEVEL, Ranks::MAX_LEVEL));
  if (!outfit.keys().empty()) it.avatar_loadout = Cosmetics::read_loadout(outfit);
  // Deck and second mobile may stand in the participant's record or inside its outfit; the
  // record's own goes first.
  it.battle_items = read_deck(record.kind("battle_items") == Record::LIST ? record : outfit);
  for (const Record& from : {record, outfit}) {
    const std::string second = read_text(from, "secondary_vehicle_id", "secondary_character");
    if (second.empty() || it.secondary_character) continue;
    // Needs character_id from above, as the usual second depends on the first.
    it.secondary_character =
        VehicleDefinitions::resolve_vehicle_id(second, usual_second_mobile(it.character_id));
  }
  return it;
}

RoomSnapshot read_room(const Record& record) {
  RoomSnapshot room;
  room.room_id = read_text(record, "room_id");
  room.room_number = read_number(record, "room_number", 0, 1'000'000'000);
  room.room_label = trimmed(record.text("room_label", "", 64));
  room.team_size = read_number(record, "team_size", 1, TEAM_SEATS);
  if (const auto host = read_number(record, "host_slot_idx", 0, SEATS - 1)) room.host_slot_idx = Seat(*host);
  room.assigned_slot_idx = read_seat(record, "assigned_slot_idx");
  // With both keys present, match_seed wins, as it is read last.
  for (const char* key : {"wind_seed", "match_seed"})
    if (record.kind(key) == Record::NUMBER) room.match_seed = int64_t(record.number(key, 0, -9e15, 9e15));
  room.map_id = trimmed(record.text("map_id", "", 64));
  room.host_device_id = read_text(record, "host_device_id");
  room.assigned_device_id = read_text(record, "assigned_device_id");
  room.assigned_email = lower_case(read_text(record, "assigned_email"));
  if (const std::string mode = read_text(record, "rule_mode"); !mode.empty())
    room.rule_mode = find_rule_mode(mode).value_or(MatchRuleMode::SCORE);  // the same for every player
  const std::string status = upper_case(read_text(record, "status"));
  room.is_playing = status == "IN_PROGRESS" || status == "PLAYING";
  for (const Record& participant : record.list("participants", 100))
    if (participant.kind(nullptr) == Record::RECORD)
      room.participants.push_back(read_participant(participant));
  room.has_remote_human =
      record.flag("has_remote_human", false) || record.number("human_count", 0, 0, 100) >= 2;
  return room;
}

// Finding the player

bool is_same_device(const std::string& theirs, const std::string& mine) {
  if (theirs.empty() || mine.empty()) return false;
  return theirs == mine || theirs.starts_with(mine + "_") || mine.starts_with(theirs + "_");
}
// The device id is looked at when the participant has no e-mail, as it may end in the address. The
// readers put e-mails in lower case and the comparison is exact, so mine must be in lower case
// already.
static bool is_same_email(const std::string& email, const std::string& device_id, const std::string& mine) {
  if (mine.empty()) return false;
  if (!email.empty()) return email == mine || email.starts_with(mine + "#");
  return device_id == mine || device_id.ends_with("_" + mine);
}
// SOMEBODY is what all nameless players are called, so it can't tell one from another.
static bool is_same_name(const RoomParticipant& participant, const std::string& mine) {
  return !participant.is_bot && !mine.empty() && mine != SOMEBODY &&
         lower_case(participant.display_name) == lower_case(mine);
}

// An assignment that names neither device nor e-mail is taken as meant for this player.
static std::optional<Seat> assigned_seat(const RoomSnapshot& room, const PlayerIdentity& me) {
  const bool is_mine = (room.assigned_device_id.empty() && room.assigned_email.empty()) ||
                       is_same_device(room.assigned_device_id, me.device_id) ||
                       is_same_email(room.assigned_email, room.assigned_device_id, me.email);
  return is_mine ? room.assigned_slot_idx : std::nullopt;
}

// The device is surer than the e-mail or the name. Of equals, the last one counts.
static std::optional<Seat> find_player(const RoomSnapshot& room, const PlayerIdentity& me) {
  // The assigned seat ranks with a match by device: it beats e-mail and name, but a participant
  // with this device replaces it.
  std::optional<Seat> by_device = assigned_seat(room, me), otherwise;
  for (const RoomParticipant& it : room.participants) {
    if (it.abandoned || !it.slot_idx) continue;
    if (is_same_device(it.device_id, me.device_id))
      by_device = it.slot_idx;
    else if (is_same_email(it.email, it.device_id, me.email) || is_same_name(it, me.nickname))
      otherwise = it.slot_idx;
  }
  return by_device ? by_device : otherwise;
}

// Merging

// Every player of a room must draw the same numbers, even if the server names none.
static int64_t seed_of(const std::string& room_id) {
  uint32_t hash = 2166136261;
  // Unsigned arithmetic wraps the same way on all devices. The cast matters too: char is signed on
  // some platforms, and letters beyond ASCII would then give another hash.
  for (const char letter : room_id) hash = (hash ^ uint8_t(letter)) * 16777619;
  // From 1001 to 2147484648, so it can't be 0, which means that there is no seed yet. Widened
  // before the addition, which could overflow an int.
  return int64_t(hash & 0x7fffffff) + 1001;
}

static void merge_facts(NextMatch& match, const RoomSnapshot& room) {
  // The number rules the label, which is made from it; a label sent along counts when there is no
  // number, or 0.
  if (room.room_number.value_or(0) >= 1) {
    match.active_room_number = *room.room_number;
    match.active_room_label = room_label(*room.room_number);
  } else if (!room.room_label.empty()) {
    match.active_room_label = room.room_label;
  }
  match.match_team_size = room.team_size.value_or(match.match_team_size);
  match.room_host_slot_idx = room.host_slot_idx.value_or(match.room_host_slot_idx);
  match.match_rule_mode = room.rule_mode.value_or(match.match_rule_mode);
  if (!room.map_id.empty()) match.selected_map = room.map_id;
  if (!room.host_device_id.empty()) match.room_host_device_id = room.host_device_id;
  // A seed from the room replaces the present one. One made from the room's id is used while there
  // is none, so it can't push out a seed already told.
  if (room.match_seed)
    match.online_match_seed = *room.match_seed;
  else if (match.online_match_seed == 0 && !room.room_id.empty())
    match.online_match_seed = seed_of(room.room_id);
}

static void fill_seat(RosterEntry& entry, const RoomParticipant& it, bool is_host) {
  // Compared before the fields are overwritten. Being kicked belongs to the player, so it is
  // dropped when somebody else takes the seat, and stays when the same one is merged again.
  const bool is_same_player = entry.nickname == it.display_name && entry.device_id == it.device_id;
  if (!is_same_player) entry.kicked_by_host = false;
  entry.nickname = entry.display_name = it.display_name;
  entry.character_id = it.character_id;
  entry.level = it.level;
  entry.is_bot = it.is_bot;
  entry.device_id = it.device_id;
  entry.email = it.email;
  entry.is_connected = it.is_connected;
  entry.abandoned = it.abandoned;
  // The host counts as ready whatever the record says.
  entry.is_ready = it.is_ready || is_host;
  if (it.secondary_character) entry.secondary_character = it.secondary_character;
  if (it.battle_items) entry.battle_items = *it.battle_items;
  if (it.avatar_loadout) entry.avatar_loadout = *it.avatar_loadout;
}

void merge_room(NextMatch& match, const RoomSnapshot& room, const PlayerIdentity& me, bool match_is_running) {
  // First, because the loop below compares each seat with the host's.
  merge_facts(match, room);

  int humans = 0;
  BySeat<const RoomParticipant*> active = {};  // humans
  for (const RoomParticipant& it : room.participants) {
    const bool is_active = !it.is_bot && !it.abandoned;
    // Humans without a seat count as well, though they can't become host or fill a seat.
    humans += is_active;
    if (!it.slot_idx) continue;
    const Seat seat = *it.slot_idx;
    // Of several humans in one seat the first is remembered here, while fill_seat() lets the last
    // participant stand.
    if (is_active && !active[seat]) active[seat] = &it;
    const bool has_host_seat = seat == match.room_host_slot_idx;
    // A host seat named by the room decides. Without one the participant's own flag does, and
    // without that the host's seat as the match knows it.
    const bool is_host =
        is_active && (room.host_slot_idx ? has_host_seat : it.is_host.value_or(has_host_seat));
    if (is_host) match.room_host_slot_idx = seat;
    if (is_host && !it.device_id.empty()) match.room_host_device_id = it.device_id;
    fill_seat(match.seats[seat], it, is_host);
  }

  const auto first_human = std::ranges::find_if(active, [](auto* it) { return it != nullptr; });
  // A host who has left, or turned into a bot, is replaced by the human in the first seat that has
  // one. Only seated participants are in active, so slot_idx can be read.
  if (first_human != active.end() && !active[match.room_host_slot_idx]) {
    match.room_host_slot_idx = *(*first_human)->slot_idx;
    if (!(*first_human)->device_id.empty()) match.room_host_device_id = (*first_human)->device_id;
  }
  match.local_player_slot_idx = find_player(room, me).value_or(match.local_player_slot_idx);

  // A running online match stays online when the others leave: one human left would otherwise turn
  // it into an offline one halfway through.
  const bool goes_on = match_is_running && match.is_online_room_match;
  match.is_online_room_match = goes_on || room.has_remote_human || humans >= 2;
  if (match.is_online_room_match) match.local_player().is_bot = false;
  // After the local seat is settled, whose level it is given, and after all seats are filled.
  Rosters::sync_bots_to_human_average_level(match, match.local_player().level);
}

// A peer's news

static void merge_settings(NextMatch& match, const Record& update) {
  if (const std::string map = read_text(update, "map_id"); !map.empty()) match.selected_map = map;
  match.match_team_size = read_number(update, "team_size", 1, TEAM_SEATS).value_or(match.match_team_size);
  if (const std::string mode = read_text(update, "rule_mode"); !mode.empty())
    match.match_rule_mode = find_rule_mode(mode).value_or(MatchRuleMode::SCORE);
}

void merge_match_start(NextMatch& match, const Record& start) {
  merge_settings(match, start);
  if (start.kind("match_seed") == Record::NUMBER)
    match.online_match_seed = int64_t(start.number("match_seed", 0, -9e15, 9e15));
  // Even an empty list replaces the old places, and the match then chooses them itself.
  if (start.kind("spawn_x_list") == Record::LIST)
    match.online_spawn_x_list = start.numbers("spawn_x_list", SEATS);
}

void merge_loadout(NextMatch& match, const Record& update, Seat sender, std::optional<Seat> reader) {
  const Record outfit = update.record("avatar_loadout");
  const bool is_host = sender == match.room_host_slot_idx;
  // Before the returns below, so that the host's settings are taken even from news about a seat
  // that is then skipped.
  if (is_host) merge_settings(match, update);

  // Without slot_idx the news is about the sender's own seat; a wrong number drops it. The
  // reader's seat isn't changed by others, not even by a kick.
  const auto named = read_seat(update, "slot_idx", sender);
  if (!named || named == reader) return;
  const Seat seat = *named;
  RosterEntry& entry = match.seats[seat];
  if (is_host && (update.flag("kicked_by_host", false) || outfit.flag("kicked_by_host", false))) {
    entry.is_connected = entry.is_ready = false;
    entry.kicked_by_host = true;
    return;
  }
  // Apart from kicking, the host may change a seat other than its own just while a bot sits there.
  if (seat != sender && !(is_host && entry.is_bot)) return;

  // A message from the seat shows that a human is there and connected, so a bot's place or an
  // earlier kick ends with it.
  if (seat == sender) {
    entry.is_bot = entry.kicked_by_host = false;
    entry.is_connected = match.is_online_room_match = true;
  }
  const RoomParticipant it = read_participant(update);
  // read_participant() fills in a mobile even when none is named, so the record itself is asked;
  // news without one would otherwise change the player's choice.
  if (update.has("character_id")) entry.character_id = it.character_id;
  if (it.secondary_character) entry.secondary_character = it.secondary_character;
  if (it.battle_items) entry.battle_items = *it.battle_items;
  // Later ones win: the update over the outfit, and is_ready over ready within each. If none is
  // given, the seat stays as it was.
  for (const Record& from : {outfit, update})
    for (const char* key : {"ready", "is_ready"}) entry.is_ready = from.flag(key, entry.is_ready);
  // An outfit with neither items nor gender would be read as some default, so the seat keeps what
  // it wears.
  if (!Cosmetics::read_worn(outfit).empty() || outfit.has("gender"))
    entry.avatar_loadout = Cosmetics::read_loadout(outfit);
}
