#pragma once

#include "battle/rules/combatant_state.h"
#include "battle/rules/wind.h"
#include "profile/next_match.h"

// What the rules need to know of the match around them, and what they ask it to do.
struct BattleHost {
  virtual ~BattleHost() = default;
  virtual bool is_shot_open() const = 0;        // from the trigger until it's closed
  virtual bool is_anything_moving() const = 0;  // shots that fly, mobiles that fall
  virtual void clear_orphan_shots() = 0;
  virtual bool is_paused() const = 0;             // while the room waits for a player who is cut off
  virtual bool decides_for(Seat seat) const = 0;  // false: another device ends that seat's turns
  virtual void notify_score_bungee_fall_at(Seat seat, Vec place) = 0;
  virtual void respawn_vehicle_from_sky(Seat seat, int lives_left) = 0;
};

enum class TurnState : uint8_t { ACTIVE, CHARGING, PROJECTILE_FLYING, RESOLVING };

struct DelayRankingEntry {
  Seat seat;
  int delay;
};

// The rules of a match: whose turn it is and for how long, the wind, who is out, and who has won. It plays no
// turn itself. Deaths and falls of one tick are collected and settled together at its end, so that the order
// of the seats never decides who wins. Turns begin there, too.
class GameManager {
 public:
  static constexpr int TURN_TICKS = ticks(25), LESSON_TICKS = ticks(99);
  static constexpr int TIMEOUT_DELAY = 400, LEAST_SHOT_DELAY = 180, TIME_DELAY_PER_SECOND = 8;
  // How long a room waits for a turn's shot, and then for its result, before the match goes on without them.
  static constexpr Seconds ROOM_AWAITS_SHOT = 60, ROOM_AWAITS_RESULT = 30;

  struct Setup {
    MatchRuleMode mode = MatchRuleMode::SOLO;  // TAG plays by SOLO's rules
    int score_lives = 2;
    double max_wind = 115;
    int64_t wind_seed = 1;
    int combatants = 2;
    bool is_lesson = false;  // nothing presses its player: the clock stands still, and the wind stays
  };
  GameManager(const Setup&, BattleHost&, const DestructibleTerrain&, Mobiles&, Combatants&);
  GameManager(const GameManager&) = delete;

  Signal<Seat> turn_started, turn_ended;  // whose
  Signal<int> turn_timer_tick;            // whole seconds left
  Signal<Seat> turn_timed_out;
  Signal<Seat, EliminationReason> participant_eliminated;
  Signal<Seat, int> participant_respawned;  // who, and the lives that the team has left
  Signal<int, int> score_lives_changed;     // of team A and B
  Signal<Seat> bungee_guard_rescued;
  Signal<std::optional<Team>> game_won;  // once; nothing: a draw

  Wind& wind() { return _wind; }
  const Wind& wind() const { return _wind; }
  MatchRuleMode match_rule_mode() const { return _mode; }
  int score_lives(Team team) const { return _lives[size_t(team)]; }
  bool is_game_over() const { return _is_game_over; }
  std::optional<Team> winner() const { return _winner; }
  std::optional<Seat> current_player() const { return _current; }
  bool is_turn_of(Seat seat) const { return _is_turn_active && _current == seat; }
  bool is_turn_active() const { return _is_turn_active; }
  TurnState turn_state() const {
    if (!_is_turn_active) return TurnState::RESOLVING;
    return _host.is_shot_open() ? TurnState::PROJECTILE_FLYING
           : _is_charging       ? TurnState::CHARGING
                                : TurnState::ACTIVE;
  }
  Seconds turn_time_left() const { return _ticks_left * TICK; }
  bool is_paused() const { return _host.is_paused(); }
  int turns_started() const { return _turns_started; }
  int turn_transition_seq() const { return _transition_seq; }
  int safety_nets() const { return _safety_nets; }  // how often a turn hung and was forced on

  // The match's tick: the first before all else moves, the second after it.
  void step();
  void end_step();

  // Turns
  void setup_match();  // with all who play, and their mobiles
  void start_match();
  void end_current_turn();
  void forfeit_turn();  // ends it at the price of a time-out
  void apply_authoritative_remote_turn(Seat next_player);
  void end_remote_turn();  // another device has ended it. If it still runs here, it counts as timed out
  std::vector<DelayRankingEntry> get_delay_ranking() const;
  std::optional<Seat> get_next_participant() const;

  // The clock
  void set_charging(bool charging);
  int get_turn_thinking_delay(Seat shooter) const;
  int get_shot_delay(Seat shooter, WeaponType) const;  // without the time taken

  // Lives
  void note_death(Seat, EliminationReason = EliminationReason::VIDA_ZERO);  // settled when the tick ends
  bool handle_participant_death_or_fall(Seat seat, EliminationReason);  // at once; true: still in the match
  void eliminate_participant(Seat seat, EliminationReason);             // costs the team no life
  void eliminate_disconnected_participant(Seat seat) {
    eliminate_participant(seat, EliminationReason::DESCONECTADO);
  }
  void set_score_lives(int team_a, int team_b);  // as another player's match has them
  void force_team_victory_by_abandon(Team winner);

  // While a room decides, it begins each turn, and nothing is final before the turn's result: the match
  // doesn't end, and dead players may come back.
  void obey_room(bool);
  bool obeys_room() const { return _obeys_room; }
  // The match goes on without its room, but won't end without it: then it waits for the room.
  void leave_end_to_room(bool on) { _leaves_end_to_room = on; }
  struct Verdict {
    std::optional<Team> winner;  // nothing: a draw
    bool operator==(const Verdict&) const = default;
  };
  std::optional<Verdict> judge() const;  // nothing: the match goes on
  // What the rules said when this turn decided the match. The rest of the volley may still kill the winner.
  const std::optional<Verdict>& verdict() const { return _verdict; }
  void end_by_result(std::optional<Team> winner);
  void bring_back(Seat);  // the room's result says that this player hasn't died

 private:
  struct Death {
    int life = 0;  // the one that was lost, by VehicleBase::life(); 0: none
    EliminationReason reason = EliminationReason::VIDA_ZERO;
  };
  using Deaths = BySeat<Death>;
  struct Advance {  // to the next turn
    int ticks_left = 0, waited = 0;
    bool waits_for_rest = false;  // until nothing moves, but not for ever
  };

  VehicleBase& mobile(Seat seat) const { return *_mobiles[seat]; }
  CombatantState& combatant(Seat seat) const { return _combatants[seat]; }
  bool is_in_flight() const { return _host.is_shot_open() || _host.is_anything_moving(); }
  std::vector<Seat> in_turn_order(bool only_alive) const;

  void next_turn();
  void plan_next_turn(Advance);
  void hand_turn_to(Seat seat);
  void tell_turn_start();
  void advance_when_due();
  void count_down();
  void time_out();
  void watch_resolving();

  void look_for_falls();
  bool has_fallen(const VehicleBase&) const;
  void rescue(VehicleBase&);
  void settle(const Deaths&);
  void take_life(Seat seat, EliminationReason);
  void eliminate(Seat seat, EliminationReason);
  void end_teams_without_lives();
  void drop_turn();
  bool check_victory_conditions();
  void end_match(std::optional<Team> winner);
  void lose_all_lives(Team);

  BattleHost& _host;
  const DestructibleTerrain& _terrain;
  Mobiles& _mobiles;
  Combatants& _combatants;
  const MatchRuleMode _mode;
  const bool _is_lesson;
  const int _turn_ticks;
  std::array<int, 2> _lives;
  Wind _wind;

  std::optional<Seat> _current;
  bool _match_begun = false, _is_game_over = false, _is_turn_active = false;
  bool _obeys_room = false, _leaves_end_to_room = false;
  std::optional<Team> _winner;
  std::optional<Verdict> _verdict;
  std::optional<Advance> _advance;  // the only way to the next turn. Each turn's start clears it
  Deaths _deaths;                   // of this tick

  int _ticks_left = _turn_ticks;
  bool _is_charging = false;
  int _grace_ticks = 0, _overtime_ticks = 0;  // after the turn's time: left to a charge, and passed in all
  int _resolving_ticks = 0;
  int _turns_started = 0, _transition_seq = 0, _safety_nets = 0;
};
