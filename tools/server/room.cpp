#include "server/room.h"

#include "ballistics/flight.h"
#include "battle/setup/rules/battle_map.h"
#include "catalogue/ranks.h"
#include "profile/room.h"
#include "world/rules/spawn_list.h"

constexpr Seconds UNTIL_REPORTED = 3, SEAT_KEPT = 45;  // of a lost connection
constexpr const char* RANDOM_MAP = "random";
enum Goodbye { BYE = 1000, TOO_MUCH = 1008 };

Room::Room(Schedule& schedule, Random& random, MapLoader& maps, Facts facts, const Record& wish)
    : Living(schedule), facts(std::move(facts)), _random(random), _maps(maps) {
  Rosters::setup_lobby_roster(_setup, {}, _random, int(wish.number("team_size", 1, 1, TEAM_SEATS)), true);
  seat_bot(_setup.local_player_slot_idx);  // nobody here plays
  choose_map(wish.text("map_id"));
  _setup.match_rule_mode = find_rule_mode(wish.text("rule_mode")).value_or(MatchRuleMode::SCORE);
  draw_seed();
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

Seat Room::seat_of(const Member& member) const {
  return *std::ranges::find_if(ALL_SEATS, [&](Seat seat) { return find(seat) == &member; });
}

bool Room::has_seat_for(const std::string& player_id) const {
  return has(player_id) || (!_match && !was_kicked(player_id) && people() < 2 * _setup.match_team_size);
}

bool Room::was_kicked(const std::string& player) const {
  return std::ranges::any_of(_kicked, [&](const Player& it) {
    return it.id == player || lower_case(it.nickname) == lower_case(player);
  });
}

// As others read it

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

Record Room::listed() const {
  const RosterEntry& host = _setup.seats[_setup.room_host_slot_idx];
  Record record;
  record.set("room_id", facts.id).set("room_number", facts.number);
  record.set("room_label", room_label(facts.number)).set("name", facts.name);
  record.set("status", !_match ? "WAITING" : is_playing() ? "IN_PROGRESS" : "FINISHED");
  record.set("is_private", !facts.pin.empty()).set("team_size", _setup.match_team_size);
  record.set("map_id", _setup.selected_map).set("rule_mode", name_of(_setup.match_rule_mode));
  record.set("match_seed", double(_setup.online_match_seed));
  record.set("host_slot_idx", int(_setup.room_host_slot_idx)).set("host_device_id", host.device_id);
  record.set("host_nickname", host.nickname).set("has_remote_human", people() > 1);
  return record.set("human_count", people()).set("max_players", 2 * _setup.match_team_size);
}

Record Room::with_seats() const {
  std::vector<Record> participants;
  for (const Seat seat : ALL_SEATS) participants.push_back(record_of(_setup.seats[seat], seat));
  return listed().set("participants", participants);
}

Record Room::record_for(const std::string& player_id) const {
  const Member* const member = find(player_id);
  return member ? with_seats().set("assigned_slot_idx", int(seat_of(*member))) : listed();
}

void Room::tell(const Member& member, RoomEvent event, const Record& record) const {
  if (member.line) member.line->send(written(event, facts.id, record, now_ms()));
}

void Room::tell_all(RoomEvent event, Record record) const {
  record.set("room", with_seats());
  for (const auto& member : _members) {
    Record his = record.record("room").set("assigned_slot_idx", int(seat_of(*member)));
    tell(*member, event, Record(record).set("room", his));
  }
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
    member = _members.emplace_back(std::make_unique<Member>(player)).get();
    settle_seats();
    tell_all(RoomEvent::ROOM_UPDATED);
  }
  if (!member->line) member->waiting = wait_for(player.id);
}

// After each change: the bots are as strong as the people, and one of these is the host. He stays it until
// he's reported missing.
void Room::settle_seats() {
  Seat& host = _setup.room_host_slot_idx;
  if (is_playing()) return (void)(host = _match->attendance().host);
  Rosters::sync_bots_to_human_average_level(_setup, 1);
  const auto is_here = [&](Seat seat) { return find(seat) && _setup.seats[seat].is_connected; };
  const auto next = std::ranges::find_if(ALL_SEATS, is_here);
  if (!is_here(host) && next != ALL_SEATS.end()) host = *next;
}

void Room::remove(const Member& member) {
  std::erase_if(_members, [&](const auto& it) { return it.get() == &member; });
}

void Room::leave(const std::string& player_id) {
  const Member* const member = find(player_id);
  if (!member) return;
  const Seat seat = seat_of(*member);
  remove(*member);
  if (is_playing()) return _match->leave(seat);
  seat_bot(seat);
  settle_seats();
  tell_all(RoomEvent::ROOM_UPDATED);
}

// Until he's back, or his seat is a bot's.
Task Room::wait_for(std::string player_id) {
  co_await seconds(UNTIL_REPORTED, REAL);
  const Seat seat = seat_of(*find(player_id));
  if (is_playing()) _match->lose(seat);
  mark(seat, false);
  do co_await seconds(SEAT_KEPT - UNTIL_REPORTED, REAL);
  while (is_playing());  // which has a rule of its own for him
  leave(player_id);
}

void Room::mark(Seat seat, bool is_here) {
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

// By his id, his seat's number or his whole name: a part of one could be anybody's.
std::optional<Seat> Room::find_seat_of(const std::string& target) const {
  if (const Member* const member = find(target)) return seat_of(*member);
  for (const Seat seat : ALL_SEATS)
    if (target == std::to_string(int(seat)) || lower_case(target) == lower_case(_setup.seats[seat].nickname))
      return seat;
  return {};
}

// It's asked for twice, by event and by request.
ServerAnswer Room::kick(const Player& asker, const std::string& target) {
  constexpr const char* REFUSAL = "Não foi possível expulsar o jogador.";
  const Seat host = _setup.room_host_slot_idx;
  if (find(asker.id) != find(host)) return refuse(403, REFUSAL);
  const std::optional<Seat> seat = find_seat_of(trimmed(target));
  if (seat && seat != host && !_setup.seats[*seat].abandoned) {
    const Member* const member = find(*seat);
    const std::string id = member ? member->player.id : target;
    if (member) {
      _kicked.push_back(member->player);
      tell(*member, RoomEvent::PLAYER_KICKED, Record().set("target_player_id", id).set("is_self", true));
      if (member->line) member->line->close(BYE, "kicked");
      leave(id);
    } else if (!_match) {
      seat_bot(*seat);
      settle_seats();
    }
    tell_all(RoomEvent::PLAYER_KICKED, Record().set("target_player_id", id));
  } else if (!was_kicked(target)) {
    return refuse(404, REFUSAL);
  }
  return {200, Record().set("room", record_for(asker.id))};
}

// Sockets

void Room::came(const std::string& player_id, Door::Guest line) {
  Member& member = *find(player_id);
  if (member.line) member.line->close(BYE, "replaced");  // it only looks open: nobody has left
  member.line = nullptr;                                 // until he has heard how things stand
  member.waiting = {};
  const Seat seat = seat_of(member);
  if (_match) _match->join(seat);
  mark(seat, true);

  member.line = std::move(line);
  tell(member, RoomEvent::ROOM_JOINED, Record().set("room", record_for(player_id)));
  if (!_match) return;
  for (const Seat other : ALL_SEATS)
    if (_match->attendance().missing.has(other)) tell(member, RoomEvent::PLAYER_DISCONNECTED, absence(other));
  tell(
      member,
      RoomEvent::MATCH_STARTED,
      Record(_start).set("room", record_for(player_id)).set("turn_number", _match->turn()));
  _match->catch_up(seat);
}

void Room::left(const Door::Guest& line) {
  Member* const member = find(line);
  if (!member) return;
  member->line = nullptr;
  member->waiting = wait_for(member->player.id);
}

// In a match his seat waits for him: he may go on with it on his other phone.
void Room::hang_up(const std::string& player_id, const Record& notice) {
  const Member* const member = find(player_id);
  if (!member) return;
  const Door::Guest line = member->line;
  tell(*member, RoomEvent::SESSION_KICKED_OTHER_DEVICE, notice);
  if (line) line->close(BYE, "session over");
  if (!is_playing()) return leave(player_id);
  if (line) left(line);
}

void Room::said(const Door::Guest& line, const std::string& frame) {
  Member* const member = find(line);
  if (!member) return;
  if (!member->flood.allows(now(REAL))) return line->close(TOO_MUCH, "too many frames");
  const std::optional<RoomNews> news = read_news(frame, TO_SERVER);
  if (!news) return;
  // A connection that has stalled brings seconds of aims at once.
  const bool can_be_missed = !row_of(news->event).waits && news->event != RoomEvent::LEAVE_ROOM &&
                             news->event != RoomEvent::ABANDON_MATCH;
  if (!member->frames.allows(now(REAL)) && can_be_missed) return;
  take(*member, *news);
}

void Room::take(Member& member, const RoomNews& news) {
  const Player player = member.player;
  switch (news.event) {
    case RoomEvent::LOADOUT_UPDATE:
      return change_loadout(member, news.record);
    case RoomEvent::SWITCH_TEAM:
      return switch_team(member);
    case RoomEvent::CHAT_MESSAGE:
      return chat(member, news.record);
    case RoomEvent::LEAVE_ROOM:
    case RoomEvent::ABANDON_MATCH:
      return leave(player.id);
    case RoomEvent::KICK_PLAYER:
      return (void)kick(player, news.record.text("target_player_id"));
    case RoomEvent::START_MATCH:
      return start_match(member, news.record);
    case RoomEvent::RETURN_TO_LOBBY:
      return return_to_lobby();
    case RoomEvent::AIM_UPDATE:
    case RoomEvent::MOVE_UPDATE:
    case RoomEvent::ITEM_USED:
    case RoomEvent::TAG_SWAP:
    case RoomEvent::SHOT_FIRED:
    case RoomEvent::SHOT_RESOLUTION:
      if (_match) _match->hear(seat_of(member), event_of(player, news));
      return;
    default:
      return;  // that's for the server to say
  }
}

// The lobby

void Room::draw_seed() {
  _setup.online_match_seed = 1 + _random.pick(1'000'000'000);
}

// Lobbies show the island that follows from the seed, so each new wish for a random one gets its own.
void Room::choose_map(const std::string& map) {
  if (map != RANDOM_MAP && !std::ranges::count(_maps.get_available_map_files(), map)) return;
  if (map == RANDOM_MAP && _setup.selected_map != RANDOM_MAP) draw_seed();
  _setup.selected_map = map;
}

void Room::change_settings(const Member& asker, const Record& wish) {
  const Seat seat = seat_of(asker);
  if (seat != _setup.room_host_slot_idx) return;
  choose_map(trimmed(wish.text("map_id")));
  if (const auto mode = find_rule_mode(wish.text("rule_mode"))) _setup.match_rule_mode = *mode;
  const int size = int(wish.number("team_size", _setup.match_team_size, 1, TEAM_SEATS));
  if (size != _setup.match_team_size) Rosters::set_team_size(_setup, seat, size);
}

void Room::change_loadout(const Member& member, const Record& wish) {
  if (_match || wish.flag("kicked_by_host", false)) return;  // that is asked for by its own name
  const Seat named{uint8_t(wish.number("slot_idx", int(seat_of(member)), 0, SEATS - 1))};
  const bool is_for_a_bot = _setup.seats[named].is_bot;
  change_settings(member, wish);
  const Seat own = seat_of(member);  // he may have had to move
  const Seat seat = is_for_a_bot ? named : own;
  Record update = Record(wish).set("slot_idx", int(seat)).set("map_id", _setup.selected_map);
  update.set("team_size", _setup.match_team_size).set("rule_mode", name_of(_setup.match_rule_mode));
  merge_loadout(_setup, update, own, {});
  settle_seats();
  tell_all(RoomEvent::LOADOUT_UPDATE, record_of(_setup.seats[seat], seat));
}

void Room::switch_team(const Member& member) {
  if (!_match && Rosters::switch_team(_setup, seat_of(member))) return tell_all(RoomEvent::TEAM_SWITCHED);
  tell(member, RoomEvent::TEAM_SWITCH_DENIED, Record().set("reason", "opposite_team_full"));
}

// Whose line it is, the server says. The host speaks for the bots, too.
void Room::chat(Member& member, const Record& record) {
  const std::string text = trimmed(record.text("text", "", 400));
  if (text.empty() || !member.chat.allows(now(REAL))) return;
  const Seat own = seat_of(member);
  const std::optional<Seat> named = find_seat(int(record.number("slot_idx", int(own), 0, SEATS - 1)));
  const bool is_bots = own == _setup.room_host_slot_idx && _setup.seats[*named].is_bot;
  const Seat seat = is_bots ? *named : own;
  const bool for_team = upper_case(trimmed(record.text("channel"))) == "EQUIPE";
  const Record line = Record()
                          .set("slot_idx", int(seat))
                          .set("sender_name", _setup.seats[seat].nickname)
                          .set("sender_id", member.player.id)
                          .set("text", text)
                          .set("channel", for_team ? "EQUIPE" : "TODOS")
                          .set("is_team_a", team_of(seat) == Team::A);
  for (const auto& other : _members) {
    const bool is_ally = team_of(seat_of(*other)) == team_of(seat);
    if (other.get() != &member && (is_ally || !for_team)) tell(*other, RoomEvent::CHAT_MESSAGE, line);
  }
}

// The match

std::string Room::why_no_match(const Member& asker) const {
  if (seat_of(asker) != _setup.room_host_slot_idx) return "Só o líder da sala inicia a partida.";
  if (!Rosters::are_all_active_players_ready(_setup))
    return "Todos os jogadores ativos precisam estar conectados e com status PRONTO antes de iniciar!";
  return "";
}

// The host's device has chosen them. If it hasn't, or strangely, the server does.
static std::vector<double> places_of(const Record& wish, const NextMatch& setup) {
  const std::vector<double> places = wish.numbers("spawn_x_list", SEATS + 1);
  const auto is_on_island = [](double x) { return x >= SPAWN_ZONE.left && x <= SPAWN_ZONE.right; };
  const int count = 2 * setup.match_team_size;
  if (int(places.size()) == count && std::ranges::all_of(places, is_on_island)) return places;
  return generate_spawn_x_list(count, setup.online_match_seed);
}

void Room::start_match(const Member& asker, const Record& wish) {
  if (_match) return;  // he has pressed twice
  if (const std::string reason = why_no_match(asker); !reason.empty())
    return tell(asker, RoomEvent::MATCH_START_REJECTED, Record().set("reason", reason));
  change_settings(asker, wish);
  const int64_t seed = int64_t(wish.number("match_seed", 0, 0, 9e15));
  if (seed > 0) _setup.online_match_seed = seed;

  SeatSet people;
  for (const auto& member : _members) people.add(seat_of(*member));
  const WeatherConfig weather;
  _match = std::make_unique<RunningMatch>(
      RunningMatch::Setup{
          .team_size = _setup.match_team_size,
          .mode = _setup.match_rule_mode,
          .people = people,
          .host = _setup.room_host_slot_idx,
          .seed = _setup.online_match_seed,
          .max_wind = load_battle_map(_maps, _setup.selected_map, _setup.online_match_seed).wind_max,
          .weather = weather},
      RunningMatch::Sockets{
          .tell = [this](SeatSet seats, const MatchEvent& event) { tell_match(seats, event); },
          .tell_attendance = [this](const Attendance& now) { take_attendance(now); }});

  const Seat host = _setup.room_host_slot_idx;
  const Record his = record_of(_setup.seats[host], host);
  _start = Record().set("slot_idx", int(host)).set("keeps_row", true);
  for (const char* key : {"secondary_vehicle_id", "battle_items"}) _start.set(key, his.value(key));
  for (const char* key : {"map_id", "team_size", "rule_mode", "match_seed"})
    _start.set(key, listed().value(key));
  _start.set("spawn_x_list", places_of(wish, _setup)).set("weather_config", written(weather));
  _start.set("active_slot_idx", int(*_match->active())).set("turn_number", _match->turn());
  _match->write_air(_start);
  tell_all(RoomEvent::MATCH_STARTED, _start);
  _playing = play();
}

Task Room::play() {
  for (Seconds due = 0; is_playing();) {
    due += co_await next_frame(REAL);
    for (; due >= TICK && is_playing(); due -= TICK) _match->step();
  }
}

void Room::take_attendance(const Attendance& now) {
  for (const Seat seat : ALL_SEATS) {
    RosterEntry& entry = _setup.seats[seat];
    if (!now.gone.has(seat) || entry.abandoned) continue;
    const Member* const member = find(seat);  // null: he has said so himself
    if (member) abandoned(member->player.id);
    if (member) remove(*member);
    entry.abandoned = true;
    entry.is_connected = false;
  }
  settle_seats();
  for (const Seat seat : ALL_SEATS)
    if (find(seat)) mark(seat, !now.missing.has(seat));
}

// Whose words they are, the server knows. Whoever names no turn means this one.
MatchEvent Room::event_of(const Player& sender, const RoomNews& news) const {
  MatchEvent event = match_event(news);
  event.player_id = sender.id;
  event.force_local = false;
  if (!news.record.has("turn_number")) event.turn_number = _match->turn();
  return event;
}

void Room::tell_match(SeatSet seats, MatchEvent event) const {
  if (event.event == RoomEvent::PLAYER_ABANDONED) {
    const Seat seat{uint8_t(event.payload.number("slot_idx", 0, 0, SEATS - 1))};
    event.payload.set("nickname", _setup.seats[seat].nickname).set("room", with_seats());
  }
  const std::string frame = written(event, facts.id);
  for (const auto& member : _members)
    if (member->line && seats.has(seat_of(*member))) member->line->send(frame);
}

// Those who have left it make room for bots, and the others say anew that they're ready.
void Room::return_to_lobby() {
  if (!_match || is_playing()) return;
  _match.reset();
  _playing = {};
  for (const Seat seat : ALL_SEATS)
    if (_setup.seats[seat].abandoned)
      seat_bot(seat);
    else
      _setup.seats[seat].is_ready = _setup.seats[seat].is_bot;
  draw_seed();
  settle_seats();
  tell_all(RoomEvent::ROOM_RETURNED_TO_LOBBY);
}
