/*
 * Takes the fuzzer's bytes as two server records and lets one profile live through both. The first
 * is merged unasked; then an upload begins and the second is merged as its answer, so the calls
 * must keep this order. After a credit the numbers must lie within their limits, the loadout must
 * hold owned items only, and the profile must survive being written and read.
 */
#include "odd_record.h"
#include "profile/cloud_sync.h"

// Whatever the server says, and whenever, the profile stays clean.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  static constexpr const char* KEYS[] = {
      "profile",
      "progression_data",
      "coins",
      "gems",
      "trophies",
      "player_level",
      "player_xp",
      "xp",
      "selected_character",
      "secondary_character",
      "avatar_gender",
      "owned_avatar_items",
      "avatar_loadout",
      "equipped_avatar",
      "head",
      "body",
      "face",
      "back",
      "gender",
      "avatar_presets",
      "equipped_battle_items",
      "haptics_enabled",
      "tutorial_completed",
      "matches_played",
      "nickname",
      "daily_missions",
      "daily_missions_date_key",
      "id",
      "progress",
      "claimed",
      "weekly_login_week_key",
      "weekly_login_claimed_days",
      "server_date_key",
      "status",
      "updated_at"};
  const size_t half = size / 2;
  Profile profile;
  CloudSync sync(profile);
  const Date today(Day{2026, 9, 21});
  // The server's date, if it sent one, corrects the mission day first, so that the missions have
  // moved on before the record is merged.
  const auto look = [&](const ServerProfile& theirs) {
    if (theirs.server_date) profile.missions.day.correct(*theirs.server_date, today);
    profile.missions.update_day(today);
    return theirs;
  };
  sync.merge_unasked(look(read_server_profile(OddRecord(data, half).make(KEYS))));
  sync.begin_upload();
  sync.merge_answer(look(read_server_profile(OddRecord(data + half, size - half).make(KEYS))));
  sync.credit(int(size) * 1'000'000, 5);

  for (int i = 0; i < 4; ++i) must(profile.numbers[i] >= 0 && profile.numbers[i] <= MOST_OF_ANYTHING);
  for (const AvatarItemId item : profile.avatar.loadout.items()) must(profile.owned_avatar_items.has(item));
  const std::string text = written(profile).written();
  // Texts are compared, so a field that changes on its way through a save shows up here.
  must_be_same(written(read_profile(*Record::read(text))).written(), text);
  return 0;
}
