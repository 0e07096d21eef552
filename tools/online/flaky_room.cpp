/*
 * Plays one match between a server and several phones in a single process, over lines that delay,
 * repeat and lose what is sent. play() moves one clock tick by tick: the world, then the server,
 * then each person's seat, where step() delivers what is due, cuts or restores the line and steps
 * the phone. Events go up through send() and down through tell(), both by way of deliver_later().
 * The room's chances come from one generator seeded by the setup, so changing the order of draws
 * changes a run. Afterwards fault() compares what the phones saw.
 */
#include "online/flaky_room.h"

#include "ai/bot_tactical_brain.h"

namespace {

constexpr Seconds LEAST_LATENCY = 0.02, MOST_LATENCY = 0.15;
constexpr double REPEATED = 0.05;  // the share of a phone's events that arrive twice

constexpr Seconds NOTICED_WITHIN = 1.5;                       // until the server sees that a line is cut
constexpr Seconds PLAYS_ALONE_AFTER = 15, TRIES_EVERY = 3.5;  // a phone that is cut off
constexpr Seconds SHORT_CUT = 3;                              // a game is killed only in longer ones
constexpr Seconds LONGEST_MATCH = 3 * 60 * 60;
constexpr Seconds ENDS_WITHIN = 120;  // on all phones, after it has ended on the server

// Only our server passes these on with a result.
constexpr const char* OURS[] = {
    "winner_team",
    "heal_pots",
    "tag_secondary_vehicle_id",
    "tag_secondary_hp_ratio",
    "is_bungee_guarded",
    "battle_items",
    "kills",
    "damage_dealt"};

// Works on a copy and calls itself for the entries of players, so the keys are blanked there as
// well as at the top.
Record without_ours(Record record) {
  for (const char* key : OURS)
    if (record.has(key)) record.set(key, Record());  // which no reader of these keys accepts
  std::vector<Record> players = record.list("players", SEATS);
  for (Record& player : players) player = without_ours(player);
  if (!players.empty()) record.set("players", players);
  return record;
}

}  // namespace

FlakyRoom::FlakyRoom(const MatchSetup& setup, const MapData& map, int people_a_team, const Trouble& trouble)
    : _trouble(trouble), _random(uint64_t(setup.seed)), _setup(setup), _map(map) {
  _setup.is_online = true;
  for (const Seat seat : ALL_SEATS) {
    // With people_a_team = 1, the first place in each team is a person and the others are bots.
    // Only people get a phone and a line.
    const bool is_person = _setup.plays(seat) && place_in_team(seat) < people_a_team;
    _setup.seats[seat].is_bot = !is_person;
    if (is_person) _people.add(seat);
  }
  _server = std::make_unique<RunningMatch>(
      RunningMatch::Setup{
          .team_size = setup.team_size,
          .people = _people,
          .seed = setup.seed,
          .max_wind = _map.wind_max,
          .keeps_row = !trouble.is_foreign_server},
      RunningMatch::Sockets{
          .tell =
              [this](SeatSet seats, const MatchEvent& event) {
                for (const Seat seat : ALL_SEATS)
                  if (seats.has(seat)) tell(seat, event);
              },
          .tell_attendance =
              [this](const Attendance&) {
                for (const Seat seat : ALL_SEATS)
                  if (_people.has(seat)) tell_attendance(seat);
              }});
  // Comes after the server is made, because start() asks it for the attendance.
  for (const Seat seat : ALL_SEATS)
    if (_people.has(seat)) start(seat);
}

// Makes the phone of a seat, at the beginning and again after its game was killed. The new phone
// knows only the setup, not how far the match has come.
void FlakyRoom::start(Seat seat) {
  MatchSetup setup = _setup;
  setup.local_seat = seat;
  // Each start draws another private seed, so the phones share the match's seed but not this one.
  setup.private_seed = 1 + _random.pick(1'000'000'000);
  Phone& phone = _phones[seat].make(
      _world,
      Phone::Setup{
          .match = setup,
          .habits = _trouble.habits,
          .pace = int(seat) % 2 ? _trouble.slow_pace : 1,
          .send = [this, seat](const MatchEvent& event) { send(seat, event); },
          .server_keeps_row = !_trouble.is_foreign_server},
      _map,
      initialize_all_match_bots);
  phone.online.hear(_server->attendance());
}

void FlakyRoom::play() {
  Seconds over_at = LONGEST_MATCH;
  // Ends when all phones are done, or ENDS_WITHIN after the server: if that is over at 600 s, the
  // phones have until 720 s. A phone that hasn't finished by then is left for fault() to report.
  while (!is_done() && _now < std::min(LONGEST_MATCH, over_at + ENDS_WITHIN)) {
    _now += TICK;
    _world.advance(TICK);
    _server->step();
    for (const Seat seat : ALL_SEATS)
      if (_people.has(seat)) step(seat);
    // The clock only goes forward, so min() keeps the first moment at which the server was over.
    if (_server->is_over()) over_at = std::min(over_at, _now);
  }
}

bool FlakyRoom::is_done() const {
  for (const Seat seat : ALL_SEATS)
    if (_people.has(seat) && !_lines[seat].is_out && !_phones[seat].get()->is_over()) return false;
  return true;
}

void FlakyRoom::step(Seat seat) {
  Line& line = _lines[seat];
  for (Deliveries* deliveries : {&line.up, &line.down})
    while (!deliveries->empty() && deliveries->front().first <= _now) {
      // Taken out of the queue before it is called, since an arrival may itself queue more. Those
      // are due later than now, so the loop comes to an end.
      const std::function<void()> arrives = std::move(deliveries->front().second);
      deliveries->pop_front();
      arrives();
    }
  // The server learns of a cut with a delay. If the line is open again by then, it isn't told at
  // all: a cut of 0.5 s noticed after 1.2 s passes without lose().
  if (line.noticed_at && _now >= *line.noticed_at) {
    line.noticed_at.reset();
    if (!line.is_open) _server->lose(seat);
  }
  if (_server->attendance().gone.has(seat)) line.is_out = true;
  if (line.is_out) return;

  OnlineMatch& online = _phones[seat].get()->online;
  if (!line.is_open && !online.is_alone() && _now - line.cut_at > PLAYS_ALONE_AFTER) {
    ++_figures["played alone"];
    online.play_alone();
  }
  // A phone may still play alone though its line is open. come_back() sets back_at anew, so the
  // tries are TRIES_EVERY apart.
  const bool must_try_again = line.is_open && online.is_alone() && _now - line.back_at > TRIES_EVERY;
  if ((!line.is_open && _now >= line.back_at) || must_try_again) come_back(seat);
  // The rate is per second of the match, so it is multiplied by the tick: 0.01 means a cut about
  // every 100 seconds of open line.
  if (line.is_open && _random.chance(_trouble.cuts * TICK)) cut(seat);
  if (line.is_open && _random.chance(_trouble.leaves * TICK)) {
    _server->leave(seat);
    line.is_out = true;
  }
  _phones[seat].get()->step();
}

void FlakyRoom::cut(Seat seat) {
  ++_figures["cuts"];
  Line& line = _lines[seat];
  // Half of the cuts last up to a second, 30 of 100 up to 14 and 15 of 100 from 15 to 44. The last
  // 5 of 100 are as long as the longest match, so that phone stays away.
  const double dice = _random.between(0, 1);
  const Seconds length = dice < 0.5    ? _random.between(0.1, 1)
                         : dice < 0.8  ? _random.between(1, 14)
                         : dice < 0.95 ? _random.between(15, 44)
                                       : LONGEST_MATCH;
  line.is_open = line.has_joined = false;
  // Whatever was under way in either direction is lost with the connection. The phone has to get
  // it again through catch_up().
  line.up.clear();
  line.down.clear();
  line.cut_at = _now;
  line.back_at = _now + length;
  line.was_killed = length > SHORT_CUT && _random.chance(_trouble.kills);
  line.noticed_at = _now + _random.between(0, NOTICED_WITHIN);
}

// With a new socket: once that has joined, the server tells how the match stands.
void FlakyRoom::come_back(Seat seat) {
  Line& line = _lines[seat];
  if (_phones[seat].get()->is_over()) return;
  if (std::exchange(line.was_killed, false)) {
    ++_figures["killed"];
    // start() replaces the phone, so the turns it saw are saved first. fault() checks them along
    // with those of the new phone.
    _turns_before_kill[seat].merge(_phones[seat].get()->turns);
    start(seat);
  }
  line.is_open = true;
  line.has_joined = false;
  line.back_at = _now;
  _phones[seat].get()->row.come_back();
  // The join takes its time on the way up, and until it arrives tell() drops events for this seat.
  // has_joined has to be set first in here, or tell_attendance() would return without sending.
  deliver_later(line.up, [this, seat] {
    _lines[seat].has_joined = true;
    _server->join(seat);
    tell_attendance(seat);
    _server->catch_up(seat);
  });
}

void FlakyRoom::deliver_later(Deliveries& deliveries, std::function<void()> arrives) {
  // Each delivery draws its own delay but is never due before the one queued ahead of it, so a
  // line keeps its order: after one due at 10.12, one drawn for 10.05 waits until 10.12.
  const Seconds at = _now + _random.between(LEAST_LATENCY, MOST_LATENCY);
  deliveries.emplace_back(
      deliveries.empty() ? at : std::max(at, deliveries.back().first), std::move(arrives));
}

void FlakyRoom::send(Seat seat, const MatchEvent& event) {
  if (!_lines[seat].is_open) return;
  MatchEvent sent = event;
  sent.payload = *Record::read(event.payload.written());  // no value may change by being written as text
  // A repeated event is queued twice with the same content, so the server has to cope with hearing
  // it again.
  for (int times = _random.chance(REPEATED) ? 2 : 1; times > 0; --times)
    deliver_later(_lines[seat].up, [this, seat, sent] { _server->hear(seat, sent); });
}

void FlakyRoom::tell(Seat seat, MatchEvent event) {
  // A socket that hasn't joined gets nothing. The event isn't kept for later either.
  if (!_lines[seat].has_joined) return;
  if (_trouble.is_foreign_server && event.event == RoomEvent::SHOT_RESOLUTION)
    event.payload = without_ours(event.payload);
  if (event.event == RoomEvent::SHOT_FIRED && _random.chance(_trouble.altered_replays))
    event = altered(event);
  deliver_later(_lines[seat].down, [this, seat, event] { _phones[seat].get()->row.hear(event); });
}

void FlakyRoom::tell_attendance(Seat seat) {
  if (!_lines[seat].has_joined) return;
  // The attendance is copied when it is sent, so the phone hears how things stood then, even if
  // they change on the way.
  deliver_later(_lines[seat].down, [this, seat, now = _server->attendance()] {
    _phones[seat].get()->online.hear(now);
  });
}

// Shifts the angle by up to 4 degrees and the force by up to 5 percent: 45 and 80 become something
// from 41 to 49 and from 76 to 84. The phones then replay another shot than the one fired, and
// tell() draws this for each phone by itself.
MatchEvent FlakyRoom::altered(MatchEvent shot) {
  const double angle = shot.payload.number("angle_deg", 0, -1e4, 1e4) + _random.between(-4, 4);
  const double force = shot.payload.number("force", 0, 0, 1e4) * _random.between(0.95, 1.05);
  shot.payload.set("angle_deg", angle).set("force", force);
  return shot;
}

// Returns the first disagreement found, or nothing if the phones agree. The first phone that saw a
// turn sets how it began, and the others are compared with that.
std::optional<std::string> FlakyRoom::fault() const {
  std::map<int, Moment> turns;
  // The outer optional is empty until a phone has told its result; the inner one is empty if that
  // result has no winner. So a draw is compared like any other result.
  std::optional<std::optional<Team>> winner;
  for (const Seat seat : ALL_SEATS) {
    if (!_people.has(seat)) continue;
    const Phone& phone = *_phones[seat].get();
    for (const auto* seen : {&_turns_before_kill[seat], &phone.turns})
      for (auto [turn, moment] : *seen) {
        // A phone that comes back begins the turn anew, and by then another player may have left.
        std::erase_if(moment.players, [&](const ResolvedTankState& player) {
          return _server->attendance().gone.has(player.slot_idx);
        });
        if (turns.try_emplace(turn, moment).first->second != moment)
          return format_text("turn {} began otherwise for {}P", turn, number_of(seat));
      }
    // Those who left or play alone needn't see the common end, but their turns have been compared
    // above.
    if (_lines[seat].is_out || phone.online.is_alone()) continue;
    if (!phone.is_over())
      return format_text("{}P saw no end, in turn {}", number_of(seat), phone.row.turn_number());
    if (winner && *winner != phone.winner()) return format_text("{}P saw another winner", number_of(seat));
    winner = phone.winner();
  }
  return {};
}

Figures FlakyRoom::figures() const {
  Figures figures = _figures;
  figures["turns"] = _server->turn();
  figures["left"] = _server->attendance().gone.count();
  figures["snapshots"] = _server->figures.snapshots;
  figures["refused"] = _server->figures.refused;
  figures["turns forced"] = _server->figures.forced;
  // Seats of bots have no phone and add nothing.
  for (const Seat seat : ALL_SEATS)
    if (const Phone* phone = _phones[seat].get()) {
      figures["results"] += phone->results;
      figures["results that changed something"] += phone->corrected;
    }
  return figures;
}
