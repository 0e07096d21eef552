#pragma once

#include "profile/profile.h"

// The profile as the game server tells it, in all the forms in which it arrives. What it doesn't say is
// empty.
struct ServerProfile {
  bool taken_over = false;       // the account was opened on another device: nothing else counts
  bool confirmed = false;        // it comes from the server's own record
  bool changed_nothing = false;  // the server ignored the upload: that came from an older revision than this
  int revision = 0;              // grows with each change; 0: this server counts none
  std::optional<int> coins, gems, trophies, level, xp;
  int matches_played = 0;
  bool tutorial_completed = false;
  std::string nickname;

  std::optional<MobileId> selected_character, secondary_character;
  std::optional<Gender> gender;
  std::vector<AvatarItemId> worn;
  std::vector<Outfit> avatar_presets;
  std::vector<std::string> owned_avatar_items;
  std::optional<BattleDeck> equipped_battle_items;
  std::optional<bool> haptics_enabled;

  std::optional<Date> server_date;
  Missions missions;  // with the day to which they belong, if it's known
  std::string week_key;

  Numbers<std::optional<int>> numbers(Progress ours) const;
};

ServerProfile read_server_profile(const Record& reply);

// All but the numbers. Choices that are unconfirmed stay as they are here.
void merge_choices(Profile&, const ServerProfile&, uint8_t unconfirmed);
