#pragma once

#include "profile/profile.h"

// The server's profile, in all the forms in which it arrives.
struct ServerProfile {
  bool taken_over = false;  // the account was opened on another device: nothing else counts
  bool confirmed = false;
  Numbers<std::optional<int>> numbers;  // XP: see below
  std::optional<int> level, xp;
  std::string nickname;
  std::optional<MobileId> selected_character, secondary_character;
  std::optional<Gender> gender;
  std::vector<std::string> owned_avatar_items;
  std::vector<AvatarItemId> worn;
  std::vector<Outfit> avatar_presets;
  std::optional<BattleDeck> equipped_battle_items;
  std::optional<bool> haptics_enabled;
  int matches_played = 0;
  bool tutorial_completed = false;
  std::optional<Date> server_date;
  std::optional<Missions> missions;
};
ServerProfile read_server_profile(const Record&);

// Keeps the profile and the server's copy of it together, though replies get lost, the game ends at any
// moment, and other phones play too. It knows what each request carried, what happened here since, and
// between which bounds the server's numbers may lie: whatever is outside them happened elsewhere, and is
// added here.
//
// One exchange at a time. The profile must lie on the disk between leave() and the sending.
class CloudSync {
 public:
  explicit CloudSync(Profile& profile) : _profile(profile) {}

  void raise(uint8_t unconfirmed);  // a loss, or a choice

  Record leave();  // what the next request carries
  void answered(const ServerProfile&);
  void not_stored();
  void unknown();

  // Of a sign-in or a purchase. True: a request under way says nothing any more, and another should follow.
  bool told(const ServerProfile&);

  bool knows_numbers() const;  // exactly: then even a purchase whose answer gets lost is found again
  void purchase_leaves() { _profile.server.purchase_open = true; }
  void purchase_answered() { _profile.server.purchase_open = false; }
  void credited(int gold, int gems);

 private:
  struct Request {
    Numbers<int> carried;
    uint8_t permissions;
    Numbers<std::optional<Range>> before;  // what the server may hold if this never arrives
    bool asks_only;                        // what the server holds; it changes nothing there
    bool overtaken = false;                // by another profile of the server's
  };
  void settle_numbers(const ServerProfile&);

  Profile& _profile;
  std::optional<Request> _request;
  uint8_t _raised = 0;  // since the last request left
};
