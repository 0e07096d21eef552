/*
 * Keeps a player's newest choices and puts them to the match's rules.
 */
#include "network/room_choices.h"

void RoomChoices::add(const RoomChoices& newer) {
  if (newer.team_size) team_size = newer.team_size;
  if (newer.rule_mode) rule_mode = newer.rule_mode;
  if (newer.map) map = newer.map;
  // A chosen `false` counts, too: it replaces an older `true`.
  if (newer.is_ready) is_ready = newer.is_ready;
}

void RoomChoices::apply_to(NextMatch& match) {
  const auto by = [&](auto rule, auto& choice) {
    // An accepted choice stays, to be applied again over older news.
    if (choice && !rule(match, match.local_player_slot_idx, *choice)) choice = {};
  };
  by(Rosters::set_team_size, team_size);
  by(Rosters::set_rule_mode, rule_mode);
  by(Rosters::select_map, map);
  by(Rosters::set_ready, is_ready);
}
