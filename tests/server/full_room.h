#pragma once

#include "server/rooms.h"

// A room of the server full of players, without network and phones: a test says what each player sends, and
// reads what he hears. The first one is the host.
class FullRoom {
 public:
  explicit FullRoom(int people = SEATS, int team_size = TEAM_SEATS, MatchRuleMode = MatchRuleMode::SOLO);

  void start_match();  // and its first turn
  void play_turn();    // in which nobody is hit
  void play_round();   // as many turns as there are seats
  void say(Seat, RoomEvent, const Record&);
  void say(Seat, const MatchEvent&);
  void say(Seat, const std::string& frame);
  std::vector<RoomNews> heard(Seat);  // since he was last asked
  void play(Seconds);
  void connect(Seat);     // by a new socket
  void disconnect(Seat);  // without leaving the room
  void leave(Seat);

  struct Line final : Door::Line {    // the server's end of a player's socket
    std::vector<std::string> frames;  // sent to him
    Seat turn{0};                     // whose it is, by these
    int closed_with = 0;              // 0: it's open
    void send(const std::string&) override;
    void close(int code, const std::string&) override { closed_with = code; }
  };
  BySeat<std::shared_ptr<Line>> lines;
  std::vector<Seat> people() const;
  static Player player(Seat);
  Seat active() const { return lines[Seat{0}]->turn; }
  Rooms& rooms() { return *_rooms; }

 private:
  const int _people;  // how many; bots have the other seats
  Schedule _schedule;
  Random _random{1};
  Own<Rooms> _rooms{_schedule, _random};
  int64_t _stamp = 0;  // the newest that anybody has heard or said
};
