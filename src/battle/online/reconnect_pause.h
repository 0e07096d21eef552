#pragma once

#include "network/room_link.h"

// What a player reads about somebody's connection, or about his own.
struct ConnectionNews {
  enum Kind : uint8_t {
    PAUSED,
    NOT_PAUSED,
    IS_BACK,
    IS_OUT,
    HAS_LEFT,
    LOST_OWN,
    LOST_OWN_IN_PAUSE,
    PLAYS_ALONE
  } kind = PAUSED;
  std::string nick = {};
  int disconnect_number = 1;  // of his team
  int seconds_left = 0;
};

// Keeps the places of those whose line has broken. The first two times in each team, the match stands still
// for them. What the server says goes first; where it says nothing, this counts by itself. All its times are
// real ones.
class ReconnectPause : public Living {
 public:
  static constexpr Seconds RECONNECT_TIMEOUT_SEC = 45, LOCAL_WS_DISCONNECT_SAFETY_TIMEOUT_SEC = 15;
  static constexpr int MAX_TEAM_PAUSED_DISCONNECTS = 2;

  ReconnectPause(const Schedule&, const RoomLink&);

  Signal<Seat> timed_out;  // and the server hasn't said so for some time

  void step();
  void force_unfreeze();  // this phone is cut off for too long. Nobody is thrown out by that
  SeatSet awaited() const;
  std::optional<ConnectionNews> news() const;  // nothing: all is well

 private:
  struct Window {
    Seat seat;
    std::string nick;
    int disconnect_number;
    bool paused_match;
    Seconds ends;
  };
  void hear(RoomEvent, const Record&);
  void register_player_disconnect(Window);
  void tell(ConnectionNews::Kind, const std::string& nick, Seconds);
  Window* window(Seat);

  const RoomLink& _room;
  std::vector<Window> _windows;  // in the order in which they were opened
  std::array<int, 2> _team_disconnect_counts = {};
  SeatSet _permanently_disconnected;
  bool _was_cut_off = false;
  ConnectionNews _told;
  Seconds _told_until = 0;
};
