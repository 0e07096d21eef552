/*
 * Plays a match on paper first, then has up to three players retell it through the server over
 * lines that break. Each Player sends the paper's events for the seats he decides for, follows
 * what the others send, and notes the outcome of each turn he heard from beginning to end. The
 * test then compares these outcomes with each other and the winners with the paper. All must have
 * entered and the start must have reached them before begin_match().
 */
#include <gtest/gtest.h>

#include "battle/online/reconnect_pause.h"
#include "server/meeting.h"
#include "server/paper_match.h"

namespace {

constexpr Seconds TICK = 1 / 60.0, LONGEST = 20 * 60;

// Not empty, so has_seen_end() takes it for an end and the loop need not wait for him.
constexpr const char* HAS_MISSED_IT = "?";  // when he came back, it was over

// What a player has heard of a turn, if he was there from its beginning to its end.
struct Outcome {
  int seat = -1;
  std::vector<std::string> results = {};  // one, if all went well
  bool operator==(const Outcome&) const = default;
};

// Says what stands on paper for each seat that his phone decides for, at no steady pace and on a line that
// breaks. Sometimes his game is killed, too, and starts again.
class Player {
 public:
  Player(Meeting& meeting, Guest& guest, const PaperMatch& paper, uint64_t seed)
      : _meeting(meeting), _guest(guest), _paper(paper), _random(seed) {
    _pause.make(_meeting.time(), room());
  }

  void step() {
    // In the room the line breaks at a rate of 0.4 per second, about every 2.5 seconds. Who is
    // merely cut off plays on, only a killed game stands still.
    if (_away > 0) {
      if ((_away -= TICK) <= 0) come_back();
    } else if (room().where() == RoomLink::IN_ROOM && _random.chance(0.4 * TICK)) {
      lose_connection();
    }
    if (!_is_dead) play();
  }
  bool has_seen_end() const { return !winner.empty(); }

  std::string winner = {};
  std::map<int, Outcome> turns = {};
  int cuts = 0, deaths = 0;

 private:
  RoomLink& room() { return *_guest->room; }

  void lose_connection() {
    _guest.net.cut();
    ++cuts;
    _away = _random.chance(0.7) ? _random.between(0.1, 2) : _random.between(3, 12);
    // Not after the end: a restarted game could find the match over and replace the winner he has
    // already heard.
    if (!has_seen_end() && _random.chance(0.1)) {
      // The pause was made from this game's room, so it goes first and come_back() makes a new
      // one.
      _pause.drop();
      _guest.kill_game();
      _is_dead = true;
      ++deaths;
    }
  }
  void come_back() {
    _guest.net.mend();
    if (!std::exchange(_is_dead, false)) return;
    _guest.start_game();
    _pause.make(_meeting.time(), room());
    // With turn 0 he says nothing until a turn is announced to him, and the one he returns into is
    // not noted as whole.
    _turn = 0;
    _is_whole = false;
    room().enter({.kind = RoomWish::LAST_ROOM}).start([this](const RoomAnswer& answer) {
      answer.is_playing ? _guest->game->begin_match() : void(winner = HAS_MISSED_IT);
    });
  }

  bool decides(Seat seat) {
    const NextMatch& match = _guest->game->next_match;
    if (seat == match.local_player_slot_idx) return true;
    const Attendance now = room().attendance();
    // A missing player still counts as here while the pause awaits him. Only after that, or for
    // bots and those gone, does the host speak for the seat, and only while he is in the room
    // himself.
    const bool is_here = !match.seats[seat].is_bot && !now.gone.has(seat) &&
                         (!now.missing.has(seat) || _pause.get()->awaited().has(seat));
    return !is_here && now.host == match.local_player_slot_idx && room().where() == RoomLink::IN_ROOM;
  }
  void play() {
    while (const auto event = room().row().next_event()) take(*event);
    if (_turn == 0 || has_seen_end() || !_random.chance(0.1)) return;
    // Turns count from 1, the paper's list from 0.
    const PaperTurn& turn = _paper.turns.at(size_t(_turn - 1));
    if (_told >= turn.said.size() || !decides(turn.seat)) return;
    // Counted as he sends it, while take() counts what comes in from the room, so whoever takes
    // over a seat goes on where the last one stopped.
    const auto& [event, record] = turn.said[_told++];
    room().send(event, record);
  }
  void take(const MatchEvent& event) {
    switch (event.event) {
      case RoomEvent::MATCH_SNAPSHOT:
        _is_whole = false;
        _told = 0;
        return;
      case RoomEvent::MATCH_OVER:
        winner = event.payload.text("winner_team");
        [[fallthrough]];
      case RoomEvent::TURN_CHANGED:
        // Must come before _turn and _outcome change, as it files the turn just ended. The end of
        // the match falls through to here because it closes a turn, too.
        if (_is_whole) turns[_turn] = _outcome;
        _turn = event.turn_number;
        _told = 0;
        _is_whole = true;
        _outcome = {.seat = int(event.payload.number("next_slot_idx", -1, -1, SEATS))};
        return;
      case RoomEvent::SHOT_RESOLUTION:
        _outcome.results.push_back(event.payload.value("players").written());
        [[fallthrough]];
      default:
        ++_told;
    }
  }

  Meeting& _meeting;
  Guest& _guest;
  const PaperMatch& _paper;
  Random _random;
  Maybe<ReconnectPause> _pause;
  Seconds _away = 0;
  bool _is_dead = false;

  int _turn = 0;
  size_t _told = 0;  // of its events
  bool _is_whole = false;
  Outcome _outcome;
};

TEST(CutMatches, come_to_the_same_for_all) {
  int cuts = 0, deaths = 0;
  for (int number = 1; number <= 5; ++number) {
    SCOPED_TRACE(number);
    const int size = 1 + number % 3;
    const auto rules = MatchRuleMode(number % 3);
    const PaperMatch paper = play_on_paper(rules, size, number);
    Meeting meeting{uint64_t(number)};
    // A list, since the players' callbacks hold their addresses and a growing vector would move
    // them.
    std::list<Player> players;
    std::vector<Guest*> guests;
    for (const char* name : {"Ana", "Bia", "Caio"}) {
      // A size of 1, as in match 3, has two seats, so Caio stays out.
      if (int(players.size()) == 2 * size) break;
      Guest& guest = *guests.emplace_back(&meeting.guest(name));
      guest->game->next_match.match_team_size = size;
      guest->game->next_match.match_rule_mode = rules;
      ASSERT_TRUE(meeting.answer(guest->room->enter({})).entered);
      guest->room->choose({.is_ready = true});
      players.emplace_back(meeting, guest, paper, uint64_t(number) * 10 + players.size());
    }
    (*guests[0])->room->send(RoomEvent::START_MATCH);
    meeting.play(0.2);
    for (Guest* it : guests) (*it)->game->begin_match();

    Seconds time = 0;
    for (; time < LONGEST && !std::ranges::all_of(players, &Player::has_seen_end); time += TICK) {
      for (Player& it : players) it.step();
      meeting.play(TICK);
    }
    EXPECT_LT(time, LONGEST);
    std::map<int, Outcome> turns;
    int ends_seen = 0;
    for (const Player& it : players) {
      EXPECT_TRUE(it.winner == paper.winner || it.winner == HAS_MISSED_IT) << it.winner;
      ends_seen += it.winner == paper.winner;
      for (const auto& [turn, outcome] : it.turns) {
        EXPECT_EQ(outcome.results.size(), 1u) << turn;
        // The first player to have seen a turn sets its outcome, and the others must match it.
        EXPECT_TRUE(turns.try_emplace(turn, outcome).first->second == outcome) << turn;
      }
      cuts += it.cuts, deaths += it.deaths;
    }
    EXPECT_GT(ends_seen, 0);
    // Of 10 turns on paper at least 6 must have been seen whole by somebody, as 2 * 5 is not
    // enough.
    EXPECT_GT(2 * turns.size(), paper.turns.size());  // the others began with a snapshot for everybody
  }
  EXPECT_GT(cuts, 20);
  EXPECT_GT(deaths, 0);
}

}  // namespace
