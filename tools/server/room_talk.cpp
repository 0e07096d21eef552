#include "catalogue/ranks.h"
#include "profile/room.h"
#include "server/room.h"
#include "social/word_filter.h"

// What is said in a room, and who hears it.

constexpr size_t MOST_SHOWN_BYTES = 400;  // of an aim or a move, as told: many come each second

void Room::connect(const std::string& player_id, Door::Guest line) {
  Member& member = *find(player_id);
  if (member.line) member.line->close(Goodbye::NORMAL, "replaced");  // and nobody hears that he has gone
  member.line = nullptr;                                             // until he has heard how things stand
  member.keeping_seat = {};
  const Seat seat = seat_of(member);
  if (_match) _match->join(seat);
  set_connected(seat, true);

  member.line = std::move(line);
  member.has_connected = true;
  tell(member, RoomEvent::ROOM_JOINED, Record().set("room", record_for(player_id)));
  if (!_match) {
    if (!_last_match) return;
    _last_match->catch_up(seat);  // he may have missed its end, and with it his prize
    return tell(member, RoomEvent::ROOM_RETURNED_TO_LOBBY, Record().set("room", record_for(player_id)));
  }
  for (const Seat other : ALL_SEATS)
    if (_match->attendance().missing.has(other)) tell(member, RoomEvent::PLAYER_DISCONNECTED, absence(other));
  tell(
      member,
      RoomEvent::MATCH_STARTED,
      Record(_match_start).set("room", record_for(player_id)).set("turn_number", _match->turn()));
  _match->catch_up(seat);
}

void Room::disconnect(const Door::Guest& line) {
  Member* const member = find(line);
  if (!member) return;
  member->line = nullptr;
  member->keeping_seat = keep_seat_of(member->player.id);
}

// In a match his seat waits for him: he may go on with it on his other phone.
void Room::end_session(const std::string& player_id, const Record& notice) {
  const Member* const member = find(player_id);
  if (!member) return;
  const Door::Guest line = member->line;
  tell(*member, RoomEvent::SESSION_KICKED_OTHER_DEVICE, notice);
  if (line) line->close(Goodbye::NORMAL, "session over"), disconnect(line);
  if (!is_playing()) leave(player_id);
}

void Room::hear(const Door::Guest& line, const std::string& frame) {
  Member* const member = find(line);
  if (!member) return;
  const std::optional<RoomNews> news = read_news(frame, TO_SERVER);
  if (!news) return;
  // A connection that has stalled brings seconds of aims at once, so these have a limit of their own. For all
  // else the whole room is told again.
  const bool can_be_missed = !row_of(news->event).waits && news->event != RoomEvent::LEAVE_ROOM &&
                             news->event != RoomEvent::ABANDON_MATCH;
  const bool is_shown = news->event == RoomEvent::AIM_UPDATE || news->event == RoomEvent::MOVE_UPDATE;
  if (is_shown && news->record.written().size() > MOST_SHOWN_BYTES) return;
  if (can_be_missed && !_allows(is_shown ? Deed::SHOW_AIM : Deed::CHANGE_ROOM, member->player)) return;
  handle(*member, *news);
}

void Room::handle(Member& member, const RoomNews& news) {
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
      return return_to_lobby(player.id);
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

void Room::draw_seed() {
  _setup.online_match_seed = 1 + _random.pick(1'000'000'000);
}

// Lobbies show the island that follows from the seed, so each new wish for a random one gets its own.
void Room::choose_map(const std::string& map) {
  if (map != RANDOM_MAP && !std::ranges::count(_maps.get_available_map_files(), map)) return;
  if (map == RANDOM_MAP && _setup.selected_map != RANDOM_MAP) draw_seed();
  _setup.selected_map = map;
}

void Room::change_settings(Member& asker, const Record& wish) {
  const Seat seat = seat_of(asker);
  if (seat != _setup.room_host_slot_idx) return;
  const Kind before = kind();
  choose_map(trimmed(wish.text("map_id")));
  if (const auto mode = find_rule_mode(wish.text("rule_mode"))) _setup.match_rule_mode = *mode;
  const int size = int(wish.number("team_size", _setup.match_team_size, 1, TEAM_SEATS));
  if (size != _setup.match_team_size) Rosters::set_team_size(_setup, seat, size);
  if (kind() != before) asker.sought = kind();
}

// His level counts at any time: he may have risen by a match at whose result the others still look.
void Room::change_loadout(Member& member, const Record& wish) {
  int& level = _setup.seats[seat_of(member)].level;
  level = int(wish.number("player_level", level, Ranks::MIN_LEVEL, Ranks::MAX_LEVEL));
  // A kick has an event of its own. Whoever says here that he was kicked would keep a seat that nobody
  // counts.
  const bool is_kick =
      wish.flag("kicked_by_host", false) || wish.record("avatar_loadout").flag("kicked_by_host", false);
  if (_match || is_kick) return;
  change_settings(member, wish);
  const Seat own = seat_of(member);  // whichever he named: he may have had to move
  Record update = Record(wish).set("slot_idx", int(own)).set("map_id", _setup.selected_map);
  update.set("team_size", _setup.match_team_size).set("rule_mode", name_of(_setup.match_rule_mode));
  bool& is_ready = _setup.seats[own].is_ready;
  const bool was_ready = is_ready;
  merge_loadout(_setup, update, own, {});
  if (own == _setup.room_host_slot_idx)
    is_ready = was_ready;  // he always seems to be, but nobody has asked him
  settle_seats();
  tell_soon(own);
}

void Room::switch_team(const Member& member) {
  if (!_match && Rosters::switch_team(_setup, seat_of(member))) return tell_soon(seat_of(member));
  tell(member, RoomEvent::TEAM_SWITCH_DENIED, Record().set("reason", "opposite_team_full"));
}

// Whose line it is, the server says. The host speaks for the bots, too, but only to all: in the other team's
// own channel they'd be taken for friends.
void Room::chat(Member& member, const Record& record) {
  const std::string text = trimmed(record.text("text", "", 400));
  if (!says_something(text) || !_allows(Deed::CHAT, member.player)) return;
  const Seat own = seat_of(member);
  const std::optional<Seat> named = find_seat(int(record.number("slot_idx", int(own), 0, SEATS - 1)));
  const bool is_bots = own == _setup.room_host_slot_idx && _setup.seats[*named].is_bot;
  const Seat seat = is_bots ? *named : own;
  const bool for_team = !is_bots && upper_case(trimmed(record.text("channel"))) == "EQUIPE";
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
