#pragma once

#include "network/events.h"
#include "profile/rosters.h"
#include "server/accounts.h"
#include "server/door.h"
#include "server/homes.h"
#include "server/limits.h"
#include "server/running_match.h"
#include "world/rules/map_loader.h"

// One room: who sits where, what they say to each other, and their match. Whoever sits there is told of each
// change, so all see the same. A lost connection keeps its seat for a while; then a bot has it.
//
// The owner has opened the room. The host begins its match and speaks for the bots: that's the owner, or
// while he isn't there, somebody else.
class Room : public Living {
 public:
  struct Facts {
    int number = 1;
    std::string id, name, pin;
    std::string version;               // of the game that all have who sit here
    bool is_from_quick_match = false;  // or somebody has opened it on purpose
  };
  using Allows = std::function<bool(Deed, const Player&)>;  // by one clock for all rooms
  Room(Schedule&, Random&, MapLoader&, Allows, Facts, const Record& wish);

  const Facts facts;
  const NextMatch& setup() const { return _setup; }  // as everybody sees it: nobody in it is the local player
  struct Kind {                                      // of a match
    int team_size;
    MatchRuleMode mode;
    bool operator==(const Kind&) const = default;
  };
  Kind kind() const { return {_setup.match_team_size, _setup.match_rule_mode}; }

  bool has(const std::string& player_id) const { return find(player_id); }
  int people() const { return int(_members.size()); }
  const Player& longest_here() const { return _members.front()->player; }
  bool is_anybody_here() const;                // by a socket
  bool is_waiting() const { return !_match; }  // for more people. When their match is over, they look at it
  bool is_playing() const { return _match && !_match->is_over(); }
  bool is_shared() const;  // somebody loses his match when another player goes

  // Who may come in.
  bool has_seat_for(const Player&) const;
  bool was_kicked(const Player&) const;
  bool invites(const Player&) const;                 // a quick match may lead him here
  bool may_meet(const Player&, const Homes&) const;  // who sits here: not too many of one home meet strangers
  void count_homes(Homes&) const;

  void seat(const Player&, const Record& wish);         // if there's one for him. He may already sit here
  void note_quick_match(const std::string& player_id);  // which has led him here
  void leave(const std::string& player_id);
  ServerAnswer kick(const Player& asker, const std::string& target);
  void return_to_lobby(const std::string& player_id);  // all, as soon as one does, when their match is over

  Record listed() const;
  Record record_for(const std::string& player_id) const;  // who sits here is told of all seats, too

  void connect(const std::string& player_id, Door::Guest);  // who sits here
  void disconnect(const Door::Guest&);
  void hear(const Door::Guest&, const std::string& frame);
  void end_session(const std::string& player_id, const Record& notice);  // he's signed in elsewhere, say

  // Somebody has parted from strangers: his home, and for how long he keeps one of its places among them.
  Signal<std::string, Seconds> left_strangers;
  Signal<std::string> abandoned;  // who has stayed away from a shared match for too long

 private:
  struct Member {
    Player player;
    bool is_owner;
    Kind sought;                        // as the room was when he came, or as he has changed it
    bool was_led_here = false;          // by a quick match, to a room that was there before him
    bool has_played = false;            // a match, since he came
    bool is_in_match = false;           // or still looks at its result
    bool has_connected = false;         // ever
    Seconds place_until = 0;            // among strangers, also if they part sooner. 0: he sits among none
    Door::Guest line = {};              // null: he's cut off, or not here yet
    Task keeping_seat = {};             // while he has no line
    Task being_kicked = {};             // once he has seen the match's end
    ~Member() { keeping_seat.stop(); }  // it would go on without him
  };
  Member* find(const std::string& player_id) const;
  Member* find(const Door::Guest&) const;
  Member* find(Seat) const;  // null: a bot's, or of somebody who has left the match
  Member* owner() const;     // null: he has left
  Seat seat_of(const Member&) const;
  std::optional<Seat> find_seat_of(const std::string& target) const;

  // room.cpp: seats, and what is told of them
  Seat free_seat() const;
  void seat_bot(Seat);
  void settle_seats();
  void restore_what_was_sought();
  void set_connected(Seat, bool is_here);
  void remove(Member&);
  void remove_with_seat(Member&);
  Task keep_seat_of(std::string player_id);
  Record record_of(Seat) const;
  Record with_seats() const;
  Record absence(Seat) const;
  int64_t now_ms() const { return int64_t(now(REAL) * 1000); }
  void tell(const Member&, RoomEvent, const Record&) const;
  void tell_all(RoomEvent, Record = {});  // with the room as it is now
  void tell_soon(Seat changed);
  Task tell_changes_soon();

  // room_admission.cpp
  bool is_leader_here() const;
  void throw_out(Member&);
  bool has_strangers() const;  // to each other: not all are of one home
  void note_strangers();
  void leave_strangers(Member&);

  // room_talk.cpp
  void handle(Member&, const RoomNews&);
  void draw_seed();
  void choose_map(const std::string& map);
  void change_settings(Member&, const Record& wish);
  void change_loadout(Member&, const Record&);
  void switch_team(const Member&);
  void chat(Member&, const Record&);

  // room_match.cpp
  bool is_ready(const Member&) const;
  void leave_time_to_get_ready();
  Task begin_by_itself();
  void drop_who_is_not_ready();
  std::string why_no_match(const Member& asker) const;
  void start_match(const Member& asker, const Record& wish);
  Task play();
  void take_attendance(const Attendance&);
  void free_who_is_left_alone();
  MatchEvent event_of(const Player& sender, const RoomNews&) const;
  void tell_match(SeatSet, MatchEvent);
  std::string frame_of(const MatchEvent&);

  Random& _random;
  MapLoader& _maps;
  const Allows _allows;
  NextMatch _setup;
  std::vector<std::unique_ptr<Member>> _members;  // in the order in which they came
  struct Kicked {
    Player player;
    Seconds time;
    bool is_stranger;  // or he has played here, and makes room for the next one
  };
  std::vector<Kicked> _kicked;                    // by this owner
  std::map<std::string, Seconds> _led_elsewhere;  // players who have left before a match, and until when
  std::optional<Seat> _changed_seat;              // the last one of which others haven't heard yet
  Task _telling_changes;

  std::unique_ptr<RunningMatch> _match;       // also when it's over, until they return to the lobby
  std::unique_ptr<RunningMatch> _last_match;  // for whoever was cut off at its end
  Record _match_start;                        // what they were told then
  Seconds _end_seen_by_all = 0;               // when even a slow phone has shown the last shot
  Task _playing;
  Seconds _waited_for_ready = 0;  // all who are, for the others
  Task _beginning;

  // What this turn has brought, as all were told it: whoever comes back hears it again.
  std::vector<std::pair<MatchEvent, std::string>> _frames_of_turn;
};
