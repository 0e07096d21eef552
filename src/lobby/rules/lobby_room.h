#pragma once

#include "lobby/rules/arrivals.h"
#include "network/room_link.h"
#include "world/rules/map_loader.h"

enum class SeatState : uint8_t { CLOSED, KICKED, WAITING, HOST, READY, NOT_READY, BOT };

// The room before a battle, as its player may change it. What it shows stands in GlobalGame::next_match, and
// is what is played.
//
// Among bots he's the host, and what he asks for is done. Meanwhile a room of the server is looked for.
// There, what he asks for is shown at once, but after a moment the room's own word counts.
class LobbyRoom : public Living {
 public:
  struct Surroundings {  // which outlive it
    const Schedule& schedule;
    Random& random;
    MapLoader& maps;
    GlobalGame& game;
    RoomLink& link;
  };
  explicit LobbyRoom(const Surroundings&);

  // For the host. From anybody else they change nothing.
  void set_team_size(int size) { choose({.team_size = size}); }
  void set_rule_mode(MatchRuleMode);
  void select_map(const std::string&);  // or RANDOM_MAP
  void select_next_map();               // after the last one comes RANDOM_MAP
  KickResult execute_host_kick_command(const std::string& who);

  void start();  // the match. Only the host can: for anybody else it's the key for being ready
  void toggle_ready() { choose({.is_ready = !match().local_player().is_ready}); }  // the host always is
  void switch_team();
  void leave();

  bool is_host() const { return match().is_local_player_room_host(); }
  bool is_cut_off() const { return _around.link.where() == RoomLink::CUT_OFF; }
  bool may_choose() const { return is_host() && !is_cut_off(); }  // size, rules and map
  bool has_seats_for_all(int team_size) const { return Rosters::people(match()) <= 2 * team_size; }
  bool is_starting() const { return _starting.running(); }  // the server has been asked, and hasn't answered
  bool is_own(Seat seat) const { return seat == match().local_player_slot_idx; }
  bool are_all_active_players_ready() const;
  SeatState state(Seat) const;
  std::string map() const;  // the one that will be played, also when it's random
  bool is_map_random() const;
  const NextMatch& match() const { return _around.game.next_match; }

  Signal<std::string, std::optional<Seat>> said;  // for the chat, and about which seat
  Signal<Arrivals::Arrival> arrived;
  Signal<> begins;      // the battle
  Signal<> thrown_out;  // the player, by the host

 private:
  bool is_in_room() const { return _around.link.where() == RoomLink::IN_ROOM || is_cut_off(); }
  bool can_change() const { return !_is_over && !is_cut_off(); }
  void choose(const RoomChoices&);
  NextMatch& next() { return _around.game.next_match; }
  Task look_for_room();
  void play_among_bots();
  void update();
  void update_seats();
  void announce_real_players();
  void draw_seed();
  void begin();
  void finish();

  const Surroundings _around;
  Own<Arrivals> _arrivals;
  bool _was_in_room = false;
  bool _is_over = false;        // the player is on his way into the battle, or out
  int _announced_people = 1;    // as many real players as the chat has last told of
  std::string _announced_room;  // and in which room
  Task _looking, _starting;
};
