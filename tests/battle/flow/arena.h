/*
 * Gives the battle tests a started match with few surprises: the same mobile for everyone, no
 * outfits and no wind. Tests act through the match's commands where the rules matter, and through
 * overrule() where they need a state at once. Time moves only when a test steps it, by a number of
 * ticks or until something happens.
 */
#pragma once

#include <gmock/gmock.h>

#include "ai/bot_tactical_brain.h"
#include "battle/flow/match_record.h"
#include "battle/setup/rules/battle_map.h"

constexpr std::nullopt_t ACCEPTED = std::nullopt;  // a command that gives no Refusal

// A match in which the test plays for the first seat, and bots for all others. It has no wind.
struct Arena {
  Own<Match> match;

  explicit Arena(MatchRuleMode mode, int team_size = 1, const MakeBotMinds& minds = initialize_all_match_bots)
      : Arena(setup(mode, team_size), minds) {}
  explicit Arena(const MatchSetup& setup, const MakeBotMinds& minds = initialize_all_match_bots)
      : match(setup, map(), minds) {
    match->start();
  }
  static MatchSetup setup(MatchRuleMode mode, int team_size) {
    MatchSetup setup = draw_match_setup("", mode, team_size, 5);
    setup.local_seat = Seat{0};
    setup.seats[Seat{0}].is_bot = false;
    for (RosterEntry& seat : setup.seats) {
      seat.character_id = "toy_soldier";
      seat.avatar_loadout = {};
    }
    return setup;
  }
  static MapData map() {
    MapData map = create_fallback_map();
    map.wind_max = 0;
    return map;
  }

  MatchField& field() { return match->overrule(); }
  VehicleBase& mobile(Seat seat) { return *field().mobile(seat); }
  void hurt(Seat victim, double amount, std::optional<Seat> by = Seat{0}) {
    mobile(victim).take_damage(amount, DamageType::IMPACT, by);
  }
  void put(Seat seat, double x) {
    const double ground = match->terrain.columns().get_surface_y_at(x);
    mobile(seat).set_down({x, ground}, match->terrain.island());
  }
  // Arms the item directly, without asking use_item() whether the deck or the rules allow it.
  // Without an item, it clears one that was armed before.
  bool fire(double angle, double force, std::optional<BattleItemId> item = {}) {
    field().combatant(Seat{0}).armed_item = item;
    return match->fire({.seat = Seat{0}, .angle = angle, .force = force});
  }
  void step(int ticks = 1) {
    for (int tick = 0; tick < ticks; ++tick) match->step();
  }
  // Asks before each step and once more at the end, so what has already happened costs no tick,
  // and what happens on the last tick still counts.
  bool until(const std::function<bool()>& happened, Seconds at_most) {
    for (int tick = 0; tick < ticks(at_most) && !happened(); ++tick) step();
    return happened();
  }
  // The end of the match counts as well, so a caller that needs another turn must check whose it
  // is.
  bool next_turn_comes(Seconds at_most) {
    const int turn = match->rules.turns_started();
    return until([&] { return match->rules.turns_started() > turn || match->is_over(); }, at_most);
  }
};
