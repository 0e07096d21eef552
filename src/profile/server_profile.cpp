/*
 * Turns a reply of the server into a ServerProfile and merges that into the player's own profile.
 * Reading looks for each value under several keys and in nested records, and mostly leaves empty
 * what the reply doesn't tell, so that merging can pass over it. Choices are taken from the server
 * unless ours are still unconfirmed; progress only grows, so a late reply can't undo it.
 */
#include "profile/server_profile.h"

namespace {

using Keys = std::initializer_list<const char*>;  // for one thing; the first that is there counts

// A value of another kind is passed over like a missing one. Nothing found gives no number rather
// than 0, which would be a real amount.
std::optional<int> number(const Record& record, Keys keys) {
  for (const char* key : keys)
    if (record.kind(key) == Record::NUMBER) return int(record.number(key, 0, 0, MOST_OF_ANYTHING));
  return {};
}
std::string text(const Record& record, Keys keys) {
  for (const char* key : keys)
    if (const std::string text = trimmed(record.text(key, "", 64)); !text.empty()) return text;
  return "";
}
// A false is an answer too and ends the search; only a record without such a flag passes it on.
std::optional<bool> flag(std::initializer_list<Record> records, const char* key) {
  for (const Record& record : records)
    if (record.kind(key) == Record::FLAG) return record.flag(key, false);
  return {};
}
// Of two records, the one in which a thing stands.
const Record& holding(const char* key, const Record& first, const Record& second) {
  return first.has(key) ? first : second;
}

bool tells_of_takeover(const Record& record) {
  return record.flag("session_kicked_other_device", false) || record.flag("account_security_locked", false) ||
         lower_case(trimmed(record.text("status"))) == "kicked";
}

}  // namespace

ServerProfile read_server_profile(const Record& reply) {
  // The profile may be nested in the reply or be the reply itself.
  const Record profile = reply.kind("profile") == Record::RECORD ? reply.record("profile") : reply;
  const Record progress = holding("progression_data", profile, reply).record("progression_data");

  ServerProfile it;
  it.taken_over = tells_of_takeover(reply) || tells_of_takeover(profile);
  it.confirmed =
      reply.has("profile") || profile.has("updated_at") || reply.flag("_confirmed_http_200", false);
  it.changed_nothing = reply.flag("changed_nothing", false);
  it.revision = number(profile, {"revision"}).value_or(0);
  it.coins = number(profile, {"coins"});
  it.gems = number(profile, {"gems"});
  it.trophies = number(profile, {"trophies"});
  it.level = number(profile, {"player_level"});
  it.xp = number(profile, {"player_xp", "xp"});
  it.matches_played =
      number(profile, {"matches_played"}).value_or(number(reply, {"matches_played"}).value_or(0));
  // One true among the three records is enough, and a false elsewhere doesn't take it back.
  for (const Record& record : {progress, profile, reply})
    it.tutorial_completed |= record.flag("tutorial_completed", false);
  it.nickname = text(profile, {"nickname", "display_name"});

  it.selected_character =
      VehicleDefinitions::find_vehicle(text(profile, {"selected_character", "selected_vehicle"}));
  it.secondary_character =
      VehicleDefinitions::find_vehicle(text(profile, {"secondary_character", "secondary_vehicle_id"}));
  it.gender = find_gender(profile.text("avatar_gender"));
  const char* outfit = profile.has("avatar_loadout") ? "avatar_loadout" : "equipped_avatar";
  it.worn = Cosmetics::read_worn(profile.record(outfit));
  const char* owned = profile.has("owned_avatar_items") ? "owned_avatar_items" : "owned_avatars";
  it.owned_avatar_items = profile.texts(owned, 1000, 64);
  it.avatar_presets = read_outfits(
      holding("avatar_presets", progress, profile).list("avatar_presets", 3),
      it.gender.value_or(Gender::MALE));
  const auto deck = holding("equipped_battle_items", progress, profile).texts("equipped_battle_items");
  // An empty deck counts as not told, so merge_choices leaves ours in place.
  if (!deck.empty()) it.equipped_battle_items = BattleItems::sanitize_unique_deck(deck);
  it.haptics_enabled = flag({progress, profile}, "haptics_enabled");

  it.server_date = Date::read(holding("server_date_key", reply, profile).text("server_date_key"));
  it.missions = read_missions(holding("daily_missions", progress, profile));
  it.week_key = text(holding("weekly_login_week_key", progress, profile), {"weekly_login_week_key"});
  return it;
}

// Level and XP make one number, so a missing half is filled in from ours: told level 5 without XP,
// while we have level 4 with 30 XP, it counts level 5 with 30 XP. If neither is told there is no
// number, or ours would come back as if the server had said it.
Numbers<std::optional<int>> ServerProfile::numbers(Progress ours) const {
  const Progress theirs = {level.value_or(ours.level), xp.value_or(ours.xp)};
  const bool tells_xp = level || xp;
  return {coins, gems, trophies, tells_xp ? std::optional(theirs.climbed()) : std::nullopt};
}

// Missions count if the reply names our day or none; those of another day are left out. With
// progress 2 here and 3 there it becomes 3, and what either side has claimed stays claimed. The
// week is checked separately, and ours.day.today must be set if the reply names one.
static void merge_missions(Missions& ours, const ServerProfile& theirs) {
  const Missions& done = theirs.missions;
  if (!done.day.today || done.day.today == ours.day.today)
    for (const MissionId mission : MissionId::all()) {
      Missions::Done& it = ours.daily[mission.index()];
      it.progress = std::max(it.progress, done[mission].progress);
      it.claimed |= done[mission].claimed;
    }
  if (!theirs.week_key.empty() && theirs.week_key != ours.day.today->week_key()) return;
  for (int i = 0; i < 7; ++i) ours.weekly_login_claimed_days[i] |= done.weekly_login_claimed_days[i];
  ours.weekly_extra_reward_claimed |= done.weekly_extra_reward_claimed;
}

void merge_choices(Profile& ours, const ServerProfile& theirs, uint8_t unconfirmed) {
  // A set bit marks a choice of ours that the server hasn't confirmed, which its older one mustn't
  // replace.
  const auto may_change = [&](Unconfirmed choice) { return !(unconfirmed & choice); };

  // Comes before the outfit, because only items that are owned by then are put on.
  ours.owned_avatar_items.add(theirs.owned_avatar_items);
  if (theirs.selected_character && may_change(MOBILE_CHOSEN))
    ours.selected_character = *theirs.selected_character;
  if (theirs.secondary_character) ours.secondary_character = theirs.secondary_character;
  if (theirs.gender && may_change(GENDER_CHOSEN)) ours.avatar.loadout.gender = *theirs.gender;
  if (may_change(OUTFIT_CHOSEN))
    for (const AvatarItemId item : theirs.worn)
      if (ours.owned_avatar_items.has(item)) ours.avatar.wear(item);
  if (may_change(PRESETS_CHOSEN)) std::ranges::copy(theirs.avatar_presets, ours.avatar_presets.begin());
  if (theirs.equipped_battle_items && may_change(DECK_CHOSEN))
    ours.equipped_battle_items = *theirs.equipped_battle_items;
  if (theirs.haptics_enabled && may_change(HAPTICS_CHOSEN)) ours.haptics_enabled = *theirs.haptics_enabled;

  // With 12 matches here and 10 in the reply it stays 12.
  ours.matches_played = std::max(ours.matches_played, theirs.matches_played);
  ours.tutorial_completed |= theirs.tutorial_completed;
  merge_missions(ours.missions, theirs);
}
