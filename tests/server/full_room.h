#pragma once

#include "server/rooms.h"

// Players in one room, without phones: only what they say to the server, and what it says to them. The first
// one to come is the host.
class FullRoom {
 public:
  explicit FullRoom(int people = SEATS, int team_size = TEAM_SEATS, MatchRuleMode = MatchRuleMode::SOLO);

  void start_match();  // and its first turn
  void play_turn();    // nobody is hit
  void play_round();
  void say(Seat, RoomEvent, const Record&);
  void say(Seat, const MatchEvent&);
  void say(Seat, const std::string& frame);
  std::vector<RoomNews> heard(Seat);  // since he was last asked
  void play(Seconds);
  void come(Seat);  // by a new socket
  void go(Seat);    // without a word

  struct Line final : Door::Line {
    std::vector<std::string> frames;
    Seat turn{0};  // whose it is, as he has heard
    int closed_with = 0;
    void send(const std::string&) override;
    void close(int code, const std::string&) override { closed_with = code; }
  };
  BySeat<std::shared_ptr<Line>> lines;
  std::vector<Seat> people() const;
  static Player player(Seat);
  Seat active() const { return lines[Seat{0}]->turn; }
  Rooms& rooms() { return *_rooms; }

 private:
  const int _people;  // how many there are
  Schedule _schedule;
  Random _random{1};
  Own<Rooms> _rooms{_schedule, _random};
  int64_t _stamp = 0;
};
