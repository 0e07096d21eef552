#include "server/rooms.h"

#include "catalogue/bots.h"
#include "catalogue/ranks.h"
#include "profile/room.h"

constexpr Seconds UNTIL_REPORTED = 3, SEAT_KEPT = 45;  // of a lost connection
constexpr Seconds CHAT_TIME = 10;
constexpr size_t CHAT_LINES = 5;        // in that time
constexpr size_t MOST_WRONG_PINS = 10;  // a minute
constexpr const char* GLOBAL_CHAT = "global_lobby";
enum Goodbye { BYE = 1000, NO_SEAT = 4404 };

Rooms::Rooms(Schedule& schedule, Random& random) : Living(schedule), _random(random) {}

// Finding

static std::optional<Seat> seat_of(const NextMatch& match, const std::string& player_id) {
  for (const Seat seat : ALL_SEATS)
    if (!match.seats[seat].is_bot && match.seats[seat].device_id == player_id) return seat;
  return {};
}

template <class Members>
static auto member_of(Members& members, const std::string& player_id) {
  const auto it = std::ranges::find_if(members, [&](auto& it) { return it.player.id == player_id; });
  return it == members.end() ? nullptr : &*it;
}

// Whoever is in a room sits there.
static Seat seat_of(const NextMatch& match, const auto& member) {
  return *seat_of(match, member.player.id);
}

Rooms::Room* Rooms::find(const std::string& target) {
  const int number = std::atoi(target.c_str());
  for (const auto& room : _rooms)
    if (room->id == target || (number > 0 && room->number == number)) return room.get();
  return nullptr;
}

Rooms::Room* Rooms::room_of(const std::string& player_id) {
  for (const auto& room : _rooms)
    if (member_of(room->members, player_id)) return room.get();
  return nullptr;
}

// Rooms as others read them

static Record record_of(const RosterEntry& entry, Seat seat) {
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

Record Rooms::record_of(const Room& room, const std::string& for_player) const {
  const NextMatch& match = room.match;
  std::vector<Record> participants;
  for (const Seat seat : ALL_SEATS) participants.push_back(::record_of(match.seats[seat], seat));
  const RosterEntry& host = match.seats[match.room_host_slot_idx];
  Record record;
  record.set("room_id", room.id).set("room_number", room.number).set("room_label", room_label(room.number));
  record.set("name", room.name).set("status", "WAITING").set("is_private", !room.pin.empty());
  record.set("team_size", match.match_team_size).set("map_id", match.selected_map);
  record.set("rule_mode", name_of(match.match_rule_mode)).set("match_seed", double(match.online_match_seed));
  record.set("host_slot_idx", int(match.room_host_slot_idx)).set("host_device_id", host.device_id);
  record.set("host_nickname", host.nickname).set("has_remote_human", room.members.size() > 1);
  record.set("human_count", int(room.members.size())).set("max_players", 2 * match.match_team_size);
  if (const auto seat = seat_of(match, for_player)) record.set("assigned_slot_idx", int(*seat));
  return record.set("participants", participants);
}

ServerAnswer Rooms::list(const std::string& mode, const std::string& version) const {
  std::vector<Record> rooms;
  for (const auto& room : _rooms) {
    const int size = room->match.match_team_size;
    if (room->version == version && (mode.empty() || mode == format_text("{}v{}", size, size)))
      rooms.push_back(record_of(*room, ""));
  }
  return {200, Record().set("rooms", rooms)};
}

void Rooms::tell(const Door::Guest& line, const Room& room, RoomEvent event, Record record) const {
  if (line) line->send(written(event, room.id, record, int64_t(now(REAL) * 1000)));
}

void Rooms::tell_all(const Room& room, RoomEvent event, const Record& record) const {
  for (const Member& member : room.members)
    tell(member.line, room, event, Record(record).set("room", record_of(room, member.player.id)));
}

// Seats

static void seat_bot(NextMatch& match, Seat seat, Random& random) {
  std::vector<std::string> taken = {YOU, SOMEBODY};
  for (const RosterEntry& entry : match.seats) taken.push_back(entry.nickname);
  RosterEntry& entry = match.seats[seat] = {};
  entry.nickname = entry.display_name = Bots::pick_unique_nicknames(1, taken, random)[0];
  entry.personality = Bots::pick_random_personality(random);
  entry.character_id = MobileId::all()[size_t(random.pick(MobileId::COUNT))];
}

static void seat_player(RosterEntry& entry, const Player& player, const Record& wish) {
  entry = {.is_bot = false, .is_ready = false, .device_id = player.id};
  entry.nickname = entry.display_name = player.nickname;
  entry.level = int(wish.number("player_level", 1, Ranks::MIN_LEVEL, Ranks::MAX_LEVEL));
  entry.character_id = VehicleDefinitions::resolve_vehicle_id(wish.text("selected_character"));
  entry.secondary_character = VehicleDefinitions::find_vehicle(wish.text("secondary_vehicle_id"));
  entry.battle_items = BattleItems::sanitize_unique_deck(wish.texts("battle_items"));
  entry.avatar_loadout = Cosmetics::read_loadout(wish.record("avatar_loadout"));
}

// A newcomer gets a bot's, in the team with fewer people.
bool Rooms::take_seat(Room& room, const Record& wish, const Player& player) {
  NextMatch& match = room.match;
  int people[2] = {0, 0};
  std::optional<Seat> free[2];
  for (const Seat seat : ALL_SEATS) {
    if (!match.plays(seat)) continue;
    const int team = int(team_of(seat));
    if (!match.seats[seat].is_bot)
      ++people[team];
    else if (!free[team])
      free[team] = seat;
  }
  const int team = free[0] && (people[0] <= people[1] || !free[1]) ? 0 : 1;
  if (!free[team]) return false;
  seat_player(match.seats[*free[team]], player, wish);
  Rosters::sync_bots_to_human_average_level(match, 1);
  room.members.push_back({player});
  return true;
}

void Rooms::choose_host(Room& room) {
  NextMatch& match = room.match;
  const auto is_here = [&](Seat seat) {
    const Member* member = member_of(room.members, match.seats[seat].device_id);
    return !match.seats[seat].is_bot && member && !member->is_missing;
  };
  if (is_here(match.room_host_slot_idx)) return;
  const auto next = std::ranges::find_if(ALL_SEATS, is_here);
  if (next != ALL_SEATS.end()) match.room_host_slot_idx = *next;
}

void Rooms::give_up_seat(Room& room, const std::string& player_id) {
  const auto seat = seat_of(room.match, player_id);
  std::erase_if(room.members, [&](const Member& it) { return it.player.id == player_id; });
  if (seat) seat_bot(room.match, *seat, _random);
  Rosters::sync_bots_to_human_average_level(room.match, 1);
  choose_host(room);
  if (room.members.empty())
    std::erase_if(_rooms, [&](const auto& it) { return it.get() == &room; });
  else
    tell_all(room, RoomEvent::ROOM_UPDATED);
}

// Until he's back, or his seat is a bot's.
Task Rooms::wait_for(std::string room_id, std::string player_id, int line) {
  for (const Seconds time : {UNTIL_REPORTED, SEAT_KEPT - UNTIL_REPORTED}) {
    co_await seconds(time, REAL);
    Room* const room = find(room_id);
    Member* const member = room ? member_of(room->members, player_id) : nullptr;
    if (!member || member->lines != line) co_return;
    const auto seat = seat_of(room->match, player_id);
    if (!seat || std::exchange(member->is_missing, true)) co_return give_up_seat(*room, player_id);
    const Record who = Record().set("slot_idx", int(*seat)).set("nickname", member->player.nickname);
    room->match.seats[*seat].is_connected = false;
    choose_host(*room);
    tell_all(*room, RoomEvent::PLAYER_DISCONNECTED, who);
  }
}

// Requests

// Four digits are soon guessed, if one may try them all.
bool Rooms::is_right_pin(const Room& room, const std::string& pin, const Player& player) {
  std::vector<double>& wrong = _wrong_pins[player.id];
  std::erase_if(wrong, [&](double when) { return now(REAL) - when > 60; });
  if (wrong.size() < MOST_WRONG_PINS && pin == room.pin) return true;
  wrong.push_back(now(REAL));
  return false;
}

Rooms::Room& Rooms::open(const Record& wish, const Player& player, const std::string& version) {
  Room& room = *_rooms.emplace_back(std::make_unique<Room>());
  room.number = ++_numbers;
  room.id = format_text("room_{}", room.number);
  room.version = version;
  room.name = trimmed(wish.text("name", "", 32));
  room.pin = trimmed(wish.text("pin", "", 8));
  NextMatch& match = room.match;
  Rosters::setup_lobby_roster(match, {}, _random, int(wish.number("team_size", 1, 1, TEAM_SEATS)), true);
  seat_bot(match, match.local_player_slot_idx, _random);  // nobody here plays
  match.selected_map = trimmed(wish.text("map_id", "mapa_01", 64));
  match.match_rule_mode = find_rule_mode(wish.text("rule_mode")).value_or(MatchRuleMode::SCORE);
  match.online_match_seed = 1 + _random.pick(1'000'000'000);
  take_seat(room, wish, player);
  choose_host(room);
  return room;
}

// Where he has just been, else where most are.
Rooms::Room* Rooms::find_match(const Record& wish, const std::string& version) {
  const int size = int(wish.number("team_size", 1, 1, TEAM_SEATS));
  const auto rules = find_rule_mode(wish.text("rule_mode")).value_or(MatchRuleMode::SCORE);
  Room* best = nullptr;
  for (const auto& room : _rooms) {
    const bool has_seat = int(room->members.size()) < 2 * room->match.match_team_size;
    if (!has_seat || room->version != version) continue;
    if (room->id == wish.text("preferred_room_id")) return room.get();
    const bool fits =
        room->pin.empty() && room->match.match_team_size == size && room->match.match_rule_mode == rules;
    if (fits && (!best || room->members.size() > best->members.size())) best = room.get();
  }
  return best;
}

ServerAnswer Rooms::enter(Room* room, const Record& wish, const Player& player, const std::string& version) {
  if (!room) return refuse(404, "Sala não encontrada.");
  if (room->version != version) return refuse(409, "Esta sala usa outra versão do jogo.");
  Room* const before = room_of(player.id);
  if (before != room) {
    if (!take_seat(*room, wish, player)) return refuse(409, "A sala está cheia.");
    if (before) give_up_seat(*before, player.id);
  }
  const Member& member = *member_of(room->members, player.id);
  if (!member.line) wait_for(room->id, player.id, member.lines);
  tell_all(*room, RoomEvent::ROOM_UPDATED);
  const Record record = record_of(*room, player.id);
  return {
      200,
      Record()
          .set("room_id", room->id)
          .set("room", record)
          .set("assigned_slot_idx", record.value("assigned_slot_idx"))
          .set("has_remote_human", room->members.size() > 1)};
}

ServerAnswer Rooms::answer(
    Route route,
    const std::string& room_id,
    const Record& question,
    const Player& player,
    const std::string& version) {
  Room* const room = find(room_id);
  const bool sits_there = room && member_of(room->members, player.id);
  switch (route) {
    case Route::LIST_ROOMS:
      return list(question.text("mode"), version);
    case Route::MATCHMAKE:
      if (Room* const found = find_match(question, version)) return enter(found, question, player, version);
      [[fallthrough]];
    case Route::CREATE_ROOM: {
      if (Room* const before = room_of(player.id)) give_up_seat(*before, player.id);
      return enter(&open(question, player, version), question, player, version);
    }
    case Route::JOIN_ROOM: {
      Room* const wanted = find(question.text("room_target"));
      const bool needs_pin = wanted && !wanted->pin.empty() && !member_of(wanted->members, player.id);
      if (needs_pin && !is_right_pin(*wanted, trimmed(question.text("password")), player))
        return refuse(403, "A senha da sala está errada.");
      return enter(wanted, question, player, version);
    }
    case Route::LAST_ROOM: {
      Room* const last = room_of(player.id);
      if (!last) return {200, Record().set("found", false)};
      return {200, Record().set("found", true).set("room", record_of(*last, player.id))};
    }
    case Route::LEAVE_ROOM:
      if (sits_there) give_up_seat(*room, player.id);
      return {};
    default:
      break;
  }
  if (!sits_there) return refuse(404, "Você não está nesta sala.");
  if (route == Route::KICK_PLAYER) return kick(*room, player, question.text("target_player_id"));
  return {200, Record().set("room", record_of(*room, player.id))};
}

// Sockets

void Rooms::came(Door::Guest line, const Player& player, const std::string& room_id) {
  if (room_id == GLOBAL_CHAT) {
    std::erase_if(_lobby, [&](const Chatter& it) { return it.player.id == player.id; });
    _lobby.push_back({player, line});
    return;
  }
  Room* const room = find(room_id);
  Member* const member = room ? member_of(room->members, player.id) : nullptr;
  if (!member) return line->close(NO_SEAT, "no seat there");
  if (member->line) member->line->close(BYE, "replaced");  // it only looks open: nobody has left
  member->line = line;
  ++member->lines;
  const Seat seat = seat_of(room->match, *member);
  room->match.seats[seat].is_connected = true;
  tell(line, *room, RoomEvent::ROOM_JOINED, Record().set("room", record_of(*room, player.id)));
  if (std::exchange(member->is_missing, false))
    tell_all(
        *room,
        RoomEvent::PLAYER_RECONNECTED,
        Record().set("slot_idx", int(seat)).set("nickname", player.nickname));
}

void Rooms::left(const Door::Guest& line) {
  std::erase_if(_lobby, [&](const Chatter& it) { return it.line == line; });
  for (const auto& room : _rooms)
    for (Member& member : room->members)
      if (member.line == line) {
        member.line = nullptr;
        wait_for(room->id, member.player.id, member.lines);
        return;
      }
}

void Rooms::end_session(const std::string& player_id, const Record& notice) {
  const auto tell_him = [&](const Door::Guest& line) {
    if (line) line->send(written(RoomEvent::SESSION_KICKED_OTHER_DEVICE, "", notice, 0));
    if (line) line->close(BYE, "signed in elsewhere");
  };
  if (const Chatter* chatter = member_of(_lobby, player_id)) tell_him(chatter->line);
  if (Room* const room = room_of(player_id)) {
    tell_him(member_of(room->members, player_id)->line);
    give_up_seat(*room, player_id);
  }
}

void Rooms::said(const Door::Guest& line, const std::string& frame) {
  const auto news = read_news(frame, TO_SERVER);
  if (!news) return;
  for (const auto& room : _rooms)
    for (Member& member : room->members)
      if (member.line == line) return take(*room, member, *news);
  for (Chatter& chatter : _lobby) {
    if (chatter.line != line || news->event != RoomEvent::CHAT_MESSAGE) continue;
    std::erase_if(chatter.chatted, [&](double when) { return now(REAL) - when > CHAT_TIME; });
    if (chatter.chatted.size() >= CHAT_LINES) return;
    chatter.chatted.push_back(now(REAL));
    const Record words = Record()
                             .set("sender_name", chatter.player.nickname)
                             .set("sender_id", chatter.player.id)
                             .set("text", news->record.text("text", "", 400))
                             .set("channel", "TODOS");
    for (const Chatter& other : _lobby)
      if (other.line != line) other.line->send(written(RoomEvent::CHAT_MESSAGE, GLOBAL_CHAT, words, 0));
    return;
  }
}

void Rooms::take(Room& room, Member& member, const RoomNews& news) {
  const Player player = member.player;
  const Seat seat = seat_of(room.match, member);
  switch (news.event) {
    case RoomEvent::LOADOUT_UPDATE:
      return change_loadout(room, member, news.record);
    case RoomEvent::CHAT_MESSAGE:
      return chat(room, member, news.record);
    case RoomEvent::LEAVE_ROOM:
      return give_up_seat(room, player.id);
    case RoomEvent::KICK_PLAYER:
      return (void)kick(room, player, news.record.text("target_player_id"));
    case RoomEvent::RETURN_TO_LOBBY:
      return tell_all(room, RoomEvent::ROOM_RETURNED_TO_LOBBY);
    case RoomEvent::SWITCH_TEAM:
      if (Rosters::switch_team(room.match, seat)) return tell_all(room, RoomEvent::TEAM_SWITCHED);
      return tell(
          member.line, room, RoomEvent::TEAM_SWITCH_DENIED, Record().set("reason", "opposite_team_full"));
    case RoomEvent::START_MATCH:
      return tell(
          member.line,
          room,
          RoomEvent::MATCH_START_REJECTED,
          Record().set("reason", "Este servidor ainda não conduz partidas."));
    default:
      return;  // the rest belongs to a match, or to the server alone
  }
}

void Rooms::change_loadout(Room& room, const Member& member, Record update) {
  NextMatch& match = room.match;
  const bool is_kick =
      update.flag("kicked_by_host", false) || update.record("avatar_loadout").flag("kicked_by_host", false);
  if (is_kick) return;  // that is asked for by its own name
  const Seat before = seat_of(match, member);
  const bool was_random = match.selected_map == "random";
  if (update.has("team_size"))
    Rosters::set_team_size(match, before, int(update.number("team_size", 1, 1, TEAM_SEATS)));
  update.set("team_size", match.match_team_size);

  const Seat seat = seat_of(match, member);  // he may have had to move
  const Seat named{uint8_t(update.number("slot_idx", int(seat), 0, SEATS - 1))};
  if (!match.seats[named].is_bot) update.set("slot_idx", int(seat));
  merge_loadout(match, update, seat, {});
  if (match.selected_map == "random" && !was_random)
    match.online_match_seed = 1 + _random.pick(1'000'000'000);
  Rosters::sync_bots_to_human_average_level(match, 1);
  tell_all(room, RoomEvent::ROOM_UPDATED);
}

// Whose line it is, the server says. The host speaks for the bots, too.
void Rooms::chat(Room& room, Member& member, const Record& record) {
  std::erase_if(member.chatted, [&](double when) { return now(REAL) - when > CHAT_TIME; });
  if (member.chatted.size() >= CHAT_LINES) return;
  member.chatted.push_back(now(REAL));
  const NextMatch& match = room.match;
  const Seat own = seat_of(match, member);
  const Seat named{uint8_t(record.number("slot_idx", int(own), 0, SEATS - 1))};
  const Seat seat = own == match.room_host_slot_idx && match.seats[named].is_bot ? named : own;
  const bool for_team = upper_case(trimmed(record.text("channel"))) == "EQUIPE";
  const Record line = Record()
                          .set("sender_name", match.seats[seat].nickname)
                          .set("sender_id", member.player.id)
                          .set("text", record.text("text", "", 400))
                          .set("channel", for_team ? "EQUIPE" : "TODOS")
                          .set("is_team_a", team_of(seat) == Team::A);
  for (const Member& other : room.members) {
    const bool is_ally = team_of(seat_of(match, other)) == team_of(seat);
    if (&other != &member && (is_ally || !for_team)) tell(other.line, room, RoomEvent::CHAT_MESSAGE, line);
  }
}

// By his id, his seat's number or his whole name. It's asked for twice, by event and by request: a part of a
// name would hit somebody else the second time.
static std::optional<Seat> find_target(const NextMatch& match, const std::string& target) {
  if (const auto seat = seat_of(match, target)) return seat;
  for (const Seat seat : ALL_SEATS)
    if (target == std::to_string(int(seat)) || lower_case(target) == lower_case(match.seats[seat].nickname))
      return seat;
  return {};
}

ServerAnswer Rooms::kick(Room& room, const Player& asker, const std::string& target) {
  const Seat host = seat_of(room.match, *member_of(room.members, asker.id));
  const std::optional<Seat> seat = find_target(room.match, target);
  const std::string who = seat ? format_text("{}p", number_of(*seat)) : "nobody";
  const KickResult result = Rosters::kick(room.match, host, who);
  if (!result.ok())
    return refuse(result.reason == KickResult::NOT_HOST ? 403 : 404, "Não foi possível expulsar o jogador.");
  const std::string id = room.match.seats[*seat].device_id;
  if (const Member* const member = member_of(room.members, id)) {
    const Door::Guest line = member->line;
    tell(line, room, RoomEvent::PLAYER_KICKED, Record().set("target_player_id", id).set("is_self", true));
    if (line) line->close(BYE, "kicked");
    give_up_seat(room, id);
  } else {
    seat_bot(room.match, *seat, _random);
  }
  tell_all(room, RoomEvent::PLAYER_KICKED, Record().set("target_player_id", id.empty() ? who : id));
  return {200, Record().set("room", record_of(room, asker.id))};
}
