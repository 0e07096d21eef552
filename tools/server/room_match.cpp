#include "ballistics/flight.h"
#include "battle/setup/rules/battle_map.h"
#include "server/room.h"
#include "world/rules/spawn_list.h"

// A room's match: how it begins, and what its people are told of it.

constexpr Seconds MAY_WAIT = 60;           // whoever is ready, for those who aren't
constexpr Seconds GETS_READY_WITHIN = 10;  // a newcomer, however long the others have waited
constexpr Seconds COMES_BACK_WITHIN = 3;   // whoever was cut off just as their match would begin
constexpr Seconds LAST_SHOT_LASTS = 30;    // on other phones than its shooter's, if they are behind

bool Room::is_ready(const Member& member) const {
  const Seat seat = seat_of(member);
  const bool is_host = seat == _setup.room_host_slot_idx;  // who never says it
  return member.line && (_setup.seats[seat].is_ready || (is_host && !member.is_in_match));
}

std::string Room::why_no_match(const Member& asker) const {
  if (seat_of(asker) != _setup.room_host_slot_idx) return "Só o líder da sala inicia a partida.";
  const bool are_all_here = std::ranges::all_of(_members, [](const auto& it) { return it->line != nullptr; });
  if (!are_all_here || !Rosters::are_all_active_players_ready(_setup))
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
  if (const std::string reason = why_no_match(asker); !reason.empty()) {
    for (const auto& member : _members)  // or the host couldn't see for whom he waits
      if (!member->line) set_connected(seat_of(*member), false);
    return tell(asker, RoomEvent::MATCH_START_REJECTED, Record().set("reason", reason));
  }
  choose_map(trimmed(wish.text("map_id")));  // all else the others have seen, and are ready for

  SeatSet people;
  for (const auto& member : _members) {
    people.add(seat_of(*member));
    member->has_played = member->is_in_match = true;
  }
  _last_match.reset();  // whoever was cut off at its end is back, or he couldn't play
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
  const Record loadout = record_of(host);
  _match_start = Record().set("slot_idx", int(host)).set("keeps_row", true);
  for (const char* key : {"secondary_vehicle_id", "battle_items"})
    if (loadout.has(key)) _match_start.set(key, loadout.value(key));
  for (const char* key : {"map_id", "team_size", "rule_mode", "match_seed"})
    _match_start.set(key, listed().value(key));
  _match_start.set("spawn_x_list", places_of(wish, _setup)).set("weather_config", written(weather));
  _match_start.set("active_slot_idx", int(*_match->active())).set("turn_number", _match->turn());
  _match->write_air(_match_start);
  tell_all(RoomEvent::MATCH_STARTED, _match_start);
  _waited_for_ready = 0;
  _playing = play();
}

void Room::note_quick_match(const std::string& player_id) {
  find(player_id)->was_led_here = true;
}

void Room::leave_time_to_get_ready() {
  _waited_for_ready = std::min(_waited_for_ready, MAY_WAIT - GETS_READY_WITHIN);
}

// When some of those whom a quick match has led here are ready, and have waited for long, their match begins.
// Its host doesn't have to tap, and whoever isn't ready loses his seat. In a duel each may simply go.
Task Room::begin_by_itself() {
  const auto was_led_here = [](const auto& it) { return it->was_led_here; };
  const auto was_just_cut_off = [this](const auto& it) {
    return !it->line && _setup.seats[seat_of(*it)].is_connected;
  };
  for (;;) {
    co_await seconds(1, REAL);
    const auto ready = std::ranges::count_if(_members, [this](const auto& it) { return is_ready(*it); });
    if (_match || _setup.match_team_size == 1 || ready < 2) continue;
    if (std::ranges::none_of(_members, was_led_here) || ++_waited_for_ready < MAY_WAIT) continue;
    const bool may_wait_on = _waited_for_ready < MAY_WAIT + COMES_BACK_WITHIN;
    if (may_wait_on && std::ranges::any_of(_members, was_just_cut_off)) continue;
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
  const Record notice =
      Record().set("reason", "A partida começou sem você, porque você não tocou em MARCAR PRONTO.");
  for (const std::string& id : late) {
    tell(*find(id), RoomEvent::MATCH_START_REJECTED, notice);
    if (const Door::Guest line = find(id)->line) line->close(Goodbye::NO_SEAT, "keeps others waiting");
    leave(id);
  }
}

Task Room::play() {
  for (Seconds due = 0; is_playing();) {
    due += co_await next_frame(REAL);
    for (; due >= TICK && is_playing(); due -= TICK) {
      _match->step();
      free_who_is_left_alone();
    }
  }
}

// Everybody else has given up. Against the bots that are left he'd have to play for minutes, or pay for
// going. Friends in a private room have come for just that.
void Room::free_who_is_left_alone() {
  if (people() == 1 && !_match->attendance().gone.empty() && facts.pin.empty())
    _match->end_for(team_of(seat_of(*_members.front())));
}

bool Room::is_shared() const {
  const auto is_persons = [this](Seat seat) { return _setup.plays(seat) && !_setup.seats[seat].is_bot; };
  return std::ranges::count_if(ALL_SEATS, is_persons) > 1;
}

void Room::take_attendance(const Attendance& now) {
  for (const Seat seat : ALL_SEATS) {
    RosterEntry& entry = _setup.seats[seat];
    if (!now.gone.has(seat) || entry.abandoned) continue;
    Member* const member = find(seat);  // null: he has left by himself
    if (member && is_shared()) abandoned(member->player.id);
    if (member) {
      if (member->line) member->line->close(Goodbye::IDLE, "has done nothing");
      remove(*member);
    }
    entry.abandoned = true;
    entry.is_connected = false;
  }
  const Seat host = _setup.room_host_slot_idx;
  settle_seats();
  for (const Seat seat : ALL_SEATS)
    if (find(seat) && is_playing()) set_connected(seat, !now.missing.has(seat));
  const bool is_still_here = find(host) && _setup.seats[host].is_connected;
  if (host != now.host && is_still_here) tell_all(RoomEvent::ROOM_UPDATED);
}

// The server says whose words they are. Whoever names no turn means this one.
MatchEvent Room::event_of(const Player& sender, const RoomNews& news) const {
  MatchEvent event = match_event(news);
  event.player_id = sender.id;
  event.payload.set("room_id", facts.id);  // phones don't hear what is said to another
  event.force_local = false;
  if (!news.record.has("turn_number")) event.turn_number = _match->turn();
  return event;
}

// Many may come back at once, and hear again all that a long turn has brought: so it's written once.
std::string Room::frame_of(const MatchEvent& event) {
  const bool tells_of_room = event.event == RoomEvent::PLAYER_ABANDONED;  // which may have changed since
  if (!row_of(event.event).waits || tells_of_room) return written(event, facts.id);
  const auto known = std::ranges::find_if(_frames_of_turn, [&](const auto& it) {
    return it.first.payload.is(event.payload) && it.first.force_local == event.force_local;
  });
  if (known != _frames_of_turn.end()) return known->second;
  if (event.event == RoomEvent::TURN_CHANGED) _frames_of_turn.clear();
  return _frames_of_turn.emplace_back(event, written(event, facts.id)).second;
}

void Room::tell_match(SeatSet seats, MatchEvent event) {
  if (event.event == RoomEvent::MATCH_OVER && is_playing()) _end_seen_by_all = now(REAL) + LAST_SHOT_LASTS;
  if (event.event == RoomEvent::PLAYER_ABANDONED) {
    const Seat seat{uint8_t(event.payload.number("slot_idx", 0, 0, SEATS - 1))};
    event.payload.set("nickname", _setup.seats[seat].nickname).set("room", with_seats());
  }
  const std::string frame = frame_of(event);
  for (const auto& member : _members)
    if (member->line && seats.has(seat_of(*member))) member->line->send(frame);
}

// Bots get the seats of those who have left the match, and the others say anew that they're ready. Whoever
// plays alone with bots may go back at any time: nobody else loses a match.
void Room::return_to_lobby(const std::string& player_id) {
  if (is_playing() && people() > 1) return;
  if (Member* const member = find(player_id)) member->is_in_match = false;
  if (!_match) return;
  _last_match = std::move(_match);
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
