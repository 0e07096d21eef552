/*
 * Sets up a small match around a real GameManager and acts as its host, answering from plain
 * fields that a test may change at any time. The constructor seats the players and calls
 * setup_match(), but start_match() is left to the test. Time passes only through step(). The
 * terrain, mobiles and combatants are declared before the rules, because members are built in that
 * order and the rules receive them.
 */
#pragma once

#include <gmock/gmock.h>

#include "battle/rules/game_manager.h"

// The rules of a match without its shots: the test says whether one is open, and whether anything moves.
struct RuleTable : BattleHost {
  Schedule schedule;
  DestructibleTerrain terrain{MapData()};
  Mobiles mobiles;
  Combatants combatants;
  GameManager rules;

  bool shot_open = false, moving = false;
  std::vector<Seat> respawned;
  SeatSet decided_here = SeatSet::all();
  int cleared = 0;

  RuleTable(std::initializer_list<Seat> seats, MatchRuleMode mode = MatchRuleMode::SOLO, int lives = 2)
      : rules(
            {.mode = mode, .score_lives = lives, .combatants = int(seats.size())},
            *this,
            terrain,
            mobiles,
            combatants) {
    for (const Seat seat : seats) {
      const double x = 200 + 300 * int(seat);
      combatants[seat].plays = true;
      mobiles.add({.seat = seat, .team = team_of(seat), .place = {x, terrain.columns().get_surface_y_at(x)}});
    }
    // Comes after the seats are filled, since it draws up the order of turns from those who play.
    rules.setup_match();
  }

  VehicleBase& mobile(Seat seat) { return *mobiles[seat]; }
  void kill(Seat seat) {
    mobile(seat).take_damage(1e6);
    rules.note_death(seat);
  }
  void drop_into_abyss(Seat seat) { mobile(seat).set_place_authoritative({1000, 1200}, 0, true); }
  // The parameter hides the function ticks() in here, so callers convert seconds before they call.
  void step(int ticks = 1) {
    for (int tick = 0; tick < ticks; ++tick) {
      rules.step();
      rules.end_step();
    }
  }
  void end_turn() {
    rules.end_current_turn();
    step(ticks(0.8));
  }

  bool is_shot_open() const override { return shot_open; }
  bool is_anything_moving() const override { return moving; }
  // Resets both flags as well, so that rules which gave up waiting find nothing open or moving
  // afterwards.
  void clear_orphan_shots() override { ++cleared, shot_open = moving = false; }
  bool is_paused() const override { return false; }
  bool decides_for(Seat seat) const override { return decided_here.has(seat); }
  void notify_score_bungee_fall_at(Seat, Vec) override {}
  // Puts the mobile on the island at once instead of letting it drop, and records the seat for the
  // test.
  void respawn_vehicle_from_sky(Seat seat, int) override {
    respawned.push_back(seat);
    mobile(seat).set_down({1400, 400}, terrain.island());
  }
};
