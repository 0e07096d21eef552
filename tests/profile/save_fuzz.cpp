/*
 * Reads a profile from arbitrary bytes, checks its limits, and then checks that neither saving nor
 * a change of accounts alters it. Texts are compared rather than profiles, so whatever written()
 * puts out is covered.
 */
#include "odd_record.h"
#include "profile/profile.h"

static void must_come_back(const Profile& profile) {
  const std::string text = written(profile).written();
  // The first writing has to be stable already: reading it and writing again must give the same
  // text.
  must_be_same(written(read_profile(*Record::read(text))).written(), text);
}

// Whatever stands in a save, a clean profile comes out, and is read again as it was written, also after
// another account had its turn.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  // Must outlive the list below, which keeps pointers into these strings. Taking the names from a
  // default profile brings each key written there into the fuzzing by itself.
  static const std::vector<std::string> names = written(Profile()).keys();
  static const std::vector<const char*> keys = [] {
    // These are added by hand, mostly for records nested inside the profile.
    std::vector<const char*> keys = {
        "head",
        "body",
        "face",
        "back",
        "gender",
        "id",
        "progress",
        "claimed",
        "account",
        "unconfirmed",
        "climbed_xp",
        "other_accounts"};
    for (const std::string& name : names) keys.push_back(name.c_str());
    return keys;
  }();
  Profile profile = read_profile(OddRecord(data, size).make(keys));
  must(profile.numbers.coins >= 0 && profile.numbers.gems >= 0 && profile.progress().level <= 24);
  for (const auto& item : profile.equipped_battle_items) must(item.has_value());
  // Whatever the pilot wears must also be owned, even if the save says otherwise.
  for (const AvatarItemId item : profile.avatar.loadout.items()) must(profile.owned_avatar_items.has(item));

  must_come_back(profile);
  // Set directly, so that the way to bia and back starts from a known account whatever the bytes
  // named.
  profile.server.account = "ana";
  const std::vector<std::string> owned = profile.owned_avatar_items.texts();
  change_account(profile, "bia");
  must_come_back(profile);
  change_account(profile, "ana");
  // The items of ana must return unchanged after bia's turn, neither lost nor mixed with hers.
  must(profile.owned_avatar_items.texts() == owned);
  return 0;
}
