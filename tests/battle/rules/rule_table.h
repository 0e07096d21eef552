#pragma once

#include <gmock/gmock.h>

#include "battle/rules/game_manager.h"

// A match that only its rules know of: the test says what flies, and nobody shoots.
struct RuleTable : BattleHost {
  Schedule schedule;
  DestructibleTerrain terrain{MapData()};
  Mobiles mobiles;
  Combatants combatants;
  GameManager rules;

  bool shot_open = false, moving = false;
  std::vector<int> waiting_for, respawned;
  int cleared = 0;

  RuleTable(std::initializer_list<int> seats, MatchRuleMode mode = MatchRuleMode::SOLO, int lives = 2)
      : rules(
            {.mode = mode, .score_lives = lives, .combatants = int(seats.size())},
            *this,
            terrain,
            mobiles,
            combatants) {
    for (const int seat : seats) {
      const double x = 200 + 300 * seat;
      combatants[size_t(seat)].plays = true;
      mobiles[size_t(seat)] = std::make_unique<VehicleBase>(VehicleBase::Setup{
          .seat = seat,
          .team = seat < 4 ? Team::A : Team::B,
          .place = {x, terrain.columns().get_surface_y_at(x)}});
    }
    rules.setup_match();
  }

  VehicleBase& mobile(int seat) { return *mobiles[size_t(seat)]; }
  void kill(int seat) {
    mobile(seat).take_damage(1e6);
    rules.note_death(seat);
  }
  void drop_into_abyss(int seat) { mobile(seat).set_place_authoritative({1000, 1200}, 0, true); }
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
  void clear_orphan_shots() override { ++cleared, shot_open = moving = false; }
  bool is_paused() const override { return false; }
  bool is_waiting_for(int seat) const override { return std::ranges::count(waiting_for, seat) > 0; }
  void notify_score_bungee_fall_at(int, Vec) override {}
  void respawn_vehicle_from_sky(int seat, int) override {
    respawned.push_back(seat);
    mobile(seat).set_down({1400, 400}, terrain.island());
  }
};
