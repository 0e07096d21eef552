#pragma once

#include "profile/next_match.h"

// Filling and changing the eight seats. After each change all bots are as strong as the humans are on
// average.

struct Pilot {           // what the player brings along
  std::string nickname;  // empty: none
  int level = 1;
  MobileId mobile = "toy_soldier", secondary_mobile = "energy_monk";
  BattleDeck battle_items;
  AvatarLoadout avatar;
};

struct KickResult {
  enum Reason : uint8_t { OK, NOT_HOST, EMPTY_TARGET, NOT_FOUND } reason = OK;
  std::optional<Seat> seat = {};
  std::string nickname = {};
  bool ok() const { return reason == OK; }
};

struct OfflineTeamSwitchResult {
  bool ok;  // or the opposite team is full
  Seat old_slot_idx, new_slot_idx;
};

namespace Rosters {

// Who sits there stays, unless all are to be new.
void setup_lobby_roster(NextMatch&, const Pilot&, Random&, int team_size, bool force_reset = false);
void seat_local_player(NextMatch&, const Pilot&);  // with what he has chosen meanwhile

// The player changes places with the other team's first bot.
OfflineTeamSwitchResult switch_local_player_team_offline(NextMatch&, const Pilot&, Random&);
void randomize_bot_mobiles(NextMatch&, const Pilot&, Random&);
void configure_beginner_tutorial_match(NextMatch&, const Pilot&, Random&);

// What players may change in a room. The lobby does it when they are alone with bots, else the game server.
// Where the asker isn't allowed to, or it's impossible, nothing changes.
bool set_team_size(
    NextMatch&, Seat asker, int team_size);  // the host, and only if there's a seat for each human
bool set_rule_mode(NextMatch&, Seat asker, MatchRuleMode);        // the host
bool select_map(NextMatch&, Seat asker, const std::string& map);  // the host
bool set_ready(NextMatch&, Seat asker, bool is_ready);            // host and bots always are
std::optional<Seat> switch_team(NextMatch&, Seat asker);  // the asker's new seat; nothing: there's none
KickResult kick(NextMatch&, Seat asker, const std::string& who);  // "3p", a name, or a part of one
bool are_all_active_players_ready(const NextMatch&);
int people(const NextMatch&);  // how many sit here

// These bots, or all of them, are shown as not there yet.
void reset_lobby_connections_for_matchmaking(NextMatch&, std::span<const Seat> active_indices = {});

int compute_active_human_average_level(const NextMatch&, int otherwise);
void sync_bots_to_human_average_level(NextMatch&, int otherwise);  // if there are no humans

}  // namespace Rosters
