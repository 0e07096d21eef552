#pragma once

#include "network/room_link.h"

// What the banner says about another player's connection, or about this device's.
struct ConnectionNews {
  enum Kind : uint8_t {
    PAUSED,      // the match waits for the player
    NOT_PAUSED,  // it goes on without
    IS_BACK,
    IS_OUT,  // the time to return is over
    HAS_LEFT,
    LOST_OWN,           // this device's connection
    LOST_OWN_IN_PAUSE,  // while the match waits for somebody else
    PLAYS_ALONE
  } kind = PAUSED;
  std::string nick = {};
  int disconnect_number = 1;  // in that player's team
  int seconds_left = 0;
};

// Keeps the seats of players who are cut off. For the first two disconnects of each team, the match pauses.
// The server's numbers count; this class counts by itself where the server sends none. All times are real
// ones.
class ReconnectPause : public Living {
 public:
  static constexpr Seconds RECONNECT_TIMEOUT_SEC = 45, LOCAL_WS_DISCONNECT_SAFETY_TIMEOUT_SEC = 15;
  static constexpr int MAX_TEAM_PAUSED_DISCONNECTS = 2;

  ReconnectPause(const Schedule&, const RoomLink&);

  Signal<Seat> timed_out;  // though the server hasn't said so

  void step();
  void force_unfreeze();    // this device is cut off for too long. Nobody loses a seat by that
  SeatSet awaited() const;  // for whom the match pauses
  std::optional<ConnectionNews> news() const;  // nothing: all is well

 private:
  struct Window {  // in which a player may return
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
  std::vector<Window> _windows;  // the oldest first
  std::array<int, 2> _team_disconnect_counts = {};
  SeatSet _permanently_disconnected;
  bool _was_cut_off = false;
  ConnectionNews _last_news;  // about somebody who is back or out
  Seconds _last_news_until = 0;
};
