/*
 * Drives Rooms directly, on a schedule of its own. The constructor seats people by matchmaking and
 * gives each a Line, which keeps the frames that the server sends him. say hands a frame to the
 * server, heard takes the kept ones out, and time passes only in play. say and heard share _stamp,
 * so that whatever is said next is stamped later than anything heard so far.
 */
#include "server/full_room.h"

#include "ballistics/flight.h"

constexpr const char* ROOM = "room_1";

// The server puts a newcomer into the team with fewer people, so the seats are taken in this order.
static Seat seat_of(int number) {
  // With four seats a team, numbers 0 to 3 give seats 0, 4, 1 and 5.
  return Seat(number / 2 + TEAM_SEATS * (number % 2));
}

void FullRoom::Line::send(const std::string& text) {
  frames.push_back(text);
  if (text.find("\"turn_changed\"") == text.npos) return;
  // Set as the frame is sent, so active() is right before anybody calls heard.
  turn = Seat(uint8_t(read_news(text, TO_GAME)->record.number("next_slot_idx", 0, 0, SEATS - 1)));
}

FullRoom::FullRoom(int people, int team_size, MatchRuleMode mode) : _people(people) {
  const Record wish = Record().set("team_size", team_size).set("rule_mode", name_of(mode));
  for (const Seat seat : this->people()) {
    _rooms->answer(Route::MATCHMAKE, "", wish, player(seat), "1.0");
    connect(seat);
  }
}

std::vector<Seat> FullRoom::people() const {
  std::vector<Seat> seats;
  for (int number = 0; number < _people; ++number) seats.push_back(seat_of(number));
  return seats;
}

Player FullRoom::player(Seat seat) {
  const std::string number = std::to_string(number_of(seat));
  return {"id" + number, "Piloto" + number};
}

void FullRoom::connect(Seat seat) {
  // Frames that the old Line still held can't be heard any more.
  lines[seat] = std::make_shared<Line>();
  _rooms->came(lines[seat], player(seat), ROOM);
}

void FullRoom::disconnect(Seat seat) {
  _rooms->left(lines[seat]);
}

void FullRoom::leave(Seat seat) {
  _rooms->answer(Route::LEAVE_ROOM, ROOM, {}, player(seat), "1.0");
}

void FullRoom::start_match() {
  for (const Seat seat : people()) say(seat, RoomEvent::LOADOUT_UPDATE, Record().set("is_ready", true));
  say(Seat{0}, RoomEvent::START_MATCH, Record().set("match_seed", 7));
  play(0.1);
}

void FullRoom::play_turn() {
  // A bot's seat has no line, so the host speaks for it.
  const Seat speaker = lines[active()] ? active() : Seat{0};
  Record shot = Record().set("slot_idx", int(active())).set("delay", 900).set("alive", true);
  say(speaker, RoomEvent::SHOT_FIRED, shot);
  say(speaker, RoomEvent::SHOT_RESOLUTION, shot.set("players", std::vector<Record>{shot}));
  play(0.1);
  heard(speaker);  // or what is said next would seem to be older than this
}

void FullRoom::play_round() {
  for (int turn = 0; turn < SEATS; ++turn) play_turn();
}

void FullRoom::say(Seat seat, RoomEvent event, const Record& record) {
  say(seat, written(event, ROOM, record, ++_stamp));
}
void FullRoom::say(Seat seat, const MatchEvent& event) {
  say(seat, written(event, ROOM));
}
void FullRoom::say(Seat seat, const std::string& frame) {
  _rooms->said(lines[seat], frame);
}

std::vector<RoomNews> FullRoom::heard(Seat seat) {
  std::vector<RoomNews> all;
  for (const std::string& frame : std::exchange(lines[seat]->frames, {}))
    if (const auto news = read_news(frame, TO_GAME); news && news->room_id == ROOM) {  // as phones do
      all.push_back(*news);
      _stamp = std::max(_stamp, news->timestamp_ms);
    }
  return all;
}

void FullRoom::play(Seconds time) {
  // Half a tick of tolerance keeps rounding errors in time from adding a step.
  for (; time > TICK / 2; time -= TICK) _schedule.advance(TICK);
}
