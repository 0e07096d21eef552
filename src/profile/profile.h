#pragma once

#include <bitset>

#include "catalogue/battle_items.h"
#include "catalogue/cosmetics.h"
#include "profile/levels.h"
#include "profile/missions.h"
#include "profile/next_match.h"

// What is counted, and must be right to the last coin on phone and server.
template <class Value>
struct Numbers {
  Value coins = {}, gems = {}, trophies = {}, climbed_xp = {};
  Value& operator[](int number) { return *std::array{&coins, &gems, &trophies, &climbed_xp}[number]; }
  const Value& operator[](int number) const { return const_cast<Numbers&>(*this)[number]; }
  bool operator==(const Numbers&) const = default;
};
inline constexpr int MOST_OF_ANYTHING = 1'000'000'000;

// An outfit, and the record that it was read from. Items in it that only a newer version of the game knows
// are written again, until something else is put on in their place.
struct Outfit {
  AvatarLoadout loadout;
  Record read_from = {};

  void wear(AvatarItemId);
};
Outfit read_outfit(Record, Gender otherwise);

struct OwnedItems {
  std::bitset<AvatarItemId::COUNT> known;
  std::vector<std::string> unknown = {};  // kept for the newer version of the game that has them

  OwnedItems();  // what everyone owns
  bool has(AvatarItemId item) const { return known[item.index()]; }
  void add(const std::vector<std::string>& texts);
  std::vector<std::string> texts() const;
};

// What has happened here and the server hasn't confirmed. A loss also allows it to lower its numbers; a
// choice isn't overwritten by the one that it has stored.
enum Unconfirmed : uint8_t {
  SPENT = 1,      // gold or gems
  PENALISED = 2,  // trophies or XP
  MOBILE_CHOSEN = 4,
  GENDER_CHOSEN = 8,
  OUTFIT_CHOSEN = 16,
  PRESETS_CHOSEN = 32,
  DECK_CHOSEN = 64,
  HAPTICS_CHOSEN = 128,
};

// What this phone knows of the server's copy of the profile. See CloudSync.
struct ServerCopy {
  struct Range {
    int low, high;
  };
  std::string account;  // whose profile this is; nobody's yet when empty
  bool merged = false;  // at least once; until then the server gets none of this phone's choices
  uint8_t unconfirmed = 0;
  int revision = 0;                        // the last that it has told
  Numbers<std::optional<Range>> may_hold;  // nothing: it has never told that number
  // It may hold more: what another phone has earned since this was saved, or a purchase whose answer got
  // lost.
  bool must_be_asked = false;
};

inline constexpr size_t MOST_RECEIPTS = 100;

// What belongs to this phone, and stays whoever signs in. Only the vibration also follows a player to his
// other phones. The rest isn't for the server, whose is_kept_back() names it.
struct PhoneSettings {
  int opponent_target_level = 0;  // of all opponents; 0: as it comes
  MatchRuleMode match_rule_mode = MatchRuleMode::SCORE;
  double bgm_volume_percent = 85, sfx_volume_percent = 90;
  bool haptics_enabled = true, battery_saver_mode = false;
  std::vector<std::string> credited_receipts;  // as sha256 of their ids, the newest last
};

// All that is saved. A new one is a new player's. What is added here needs its line in the reader and in the
// writer; a save without it leaves the value that stands here.
struct Profile : PhoneSettings {
  Numbers<int> numbers = {.coins = 1200, .gems = 25};
  int matches_played = 0;
  bool tutorial_completed = false;

  MobileId selected_character = "toy_soldier";
  std::optional<MobileId> secondary_character;  // in TAG matches, once one was chosen
  Outfit avatar;
  std::array<Outfit, 3> avatar_presets;
  OwnedItems owned_avatar_items;
  BattleDeck equipped_battle_items = BattleItems::get_default_inventory();  // always four
  Missions missions;

  std::string active_online_room_id;  // empty: in none
  int64_t active_online_room_ts = 0;  // since when, in seconds since 1970
  // The player's last match in a room, and the last turn that has paid. See GlobalGame::claim_turn()
  int64_t claimed_match = 0;
  int claimed_turn = 0;

  ServerCopy server;
  std::vector<std::string> other_saves;  // of this phone's other accounts; who played last comes last

  Progress progress() const { return Progress::at(numbers.climbed_xp); }
  MobileId get_secondary_character() const;
};

// The save's one reader and one writer. Whatever is missing or makes no sense stays as in a new profile.
Profile read_profile(const Record& save);
Record written(const Profile&);

bool is_account(const std::string& saved, const std::string& account);  // older saves name no server after it

// Another account has signed in. It gets its own profile back, with all that the server doesn't know yet, or
// a new one. The phone's settings stay.
void change_account(Profile&, const std::string& account);
// The account was deleted. A new profile, which is nobody's yet, takes its place; other accounts' saves stay.
void forget_account(Profile&);

// What the save and the server's profile have in common.
Record written(const Missions&);
Missions read_missions(const Record&);
std::vector<Record> written(std::span<const Outfit>);
std::vector<Outfit> read_outfits(const std::vector<Record>&, Gender otherwise);
