/*
 * Turns a Profile into one Record and back, and swaps profiles when the account changes. The
 * reader starts from a new Profile and lays over it what the record holds, within limits; its
 * order matters, as later fields lean on earlier ones: the first mobile before the second, owned
 * items before the outfit, the outfit before the presets. On a change of account, the profile that
 * leaves is written as text into other_saves and the one that arrives is read from there, while
 * phone settings and the day's correction are carried across.
 */
#include "profile/profile.h"

constexpr int LONGEST_ID = 64;
constexpr size_t MOST_UNKNOWN_ITEMS = 300, LONGEST_OUTFIT = 1000;  // the latter in bytes
constexpr int MOST_OTHER_SAVES = 4, LONGEST_SAVE = 100'000;

// The record must change along with the loadout: it is what the writer gets as read_from, and an
// unknown item still named there for this slot would otherwise come back.
void Outfit::wear(AvatarItemId item) {
  loadout.wear(item);
  read_from.set(name_of(item->slot), item->id);
}

// The gender is settled first, because the loadout is read from the same record. A record above
// 1000 bytes isn't kept: the loadout is written afresh in its place, without the items that this
// version doesn't know.
Outfit read_outfit(Record record, Gender otherwise) {
  record.set("gender", name_of(find_gender(record.text("gender")).value_or(otherwise)));
  const AvatarLoadout worn = Cosmetics::read_loadout(record);
  return {worn, record.written().size() > LONGEST_OUTFIT ? Cosmetics::write_loadout(worn) : record};
}

// Entries that aren't records are skipped and the later ones move up: a record, a text and a
// record give two outfits.
std::vector<Outfit> read_outfits(const std::vector<Record>& records, Gender otherwise) {
  std::vector<Outfit> outfits;
  for (const Record& record : records)
    if (record.kind(nullptr) == Record::RECORD) outfits.push_back(read_outfit(record, otherwise));
  return outfits;
}

std::vector<Record> written(std::span<const Outfit> outfits) {
  std::vector<Record> records;
  for (const Outfit& outfit : outfits)
    records.push_back(Cosmetics::write_loadout(outfit.loadout, outfit.read_from));
  return records;
}

OwnedItems::OwnedItems() {
  for (const AvatarItemId item : AvatarItemId::all()) known[item.index()] = item->free();
}

// Adds to what is owned and takes nothing away. A known item sets its bit, so naming it twice does
// no harm. Unknown ids are kept once each, up to MOST_UNKNOWN_ITEMS; known ones still get in when
// that list is full.
void OwnedItems::add(const std::vector<std::string>& texts) {
  for (const std::string& text : texts) {
    const std::string id = trimmed(text);
    if (const auto item = Cosmetics::find_item(id))
      known.set(item->index());
    else if (!id.empty() && unknown.size() < MOST_UNKNOWN_ITEMS && !std::ranges::count(unknown, id))
      unknown.push_back(id);
  }
}

// Known items come in the catalogue's order, then the unknown ones in the order they were added,
// whatever the order in the save was.
std::vector<std::string> OwnedItems::texts() const {
  std::vector<std::string> texts;
  for (const AvatarItemId item : AvatarItemId::all())
    if (has(item)) texts.push_back(item->id);
  texts.insert(texts.end(), unknown.begin(), unknown.end());
  return texts;
}

// The two mobiles of a TAG match must differ. With toy_soldier selected and none chosen,
// value_or() gives toy_soldier again, so the usual second, energy_monk, is returned. The stored
// choice isn't touched and counts again once another first mobile is selected.
MobileId Profile::get_secondary_character() const {
  const MobileId chosen = secondary_character.value_or(selected_character);
  return chosen != selected_character ? chosen : usual_second_mobile(selected_character);
}

// Missions

Record written(const Missions& missions) {
  std::vector<Record> daily;
  // Of these, read_missions() takes back the id, progress and claimed. Title, target and rewards
  // come from the catalogue, so a changed target applies to old saves too.
  for (const MissionId mission : MissionId::all())
    daily.push_back(Record()
                        .set("id", mission->id)
                        .set("title", mission->title)
                        .set("progress", missions[mission].progress)
                        .set("target", mission->target)
                        .set("reward_gold", mission->reward_gold)
                        .set("reward_gems", mission->reward_gems)
                        .set("claimed", missions[mission].claimed));
  Record record;
  record.set("daily_missions", daily);
  record.set("daily_missions_date_key", missions.day.today ? missions.day.today->key() : "");
  const auto& days = missions.weekly_login_claimed_days;
  record.set("weekly_login_claimed_days", std::vector<bool>(days.begin(), days.end()));
  record.set("weekly_login_week_key", missions.day.today ? missions.day.today->week_key() : "");
  record.set("weekly_extra_reward_claimed", missions.weekly_extra_reward_claimed);
  return record;
}

// Missions are matched by id, not by place, so the list may be in another order. Ids that aren't
// in the catalogue are passed over, and a mission missing from the list stays at no progress,
// unclaimed. Progress is held between 0 and the mission's present target.
Missions read_missions(const Record& record) {
  Missions missions;
  for (const Record& entry : record.list("daily_missions"))
    if (const auto mission = MissionId::named(trimmed(entry.text("id"))))
      missions.daily[mission->index()] = {
          int(entry.number("progress", 0, 0, (*mission)->target)), entry.flag("claimed", false)};
  // The 7 is the size of the array that the loop fills by index; raising it alone would write past
  // the end.
  const auto days = record.list("weekly_login_claimed_days", 7);
  for (size_t i = 0; i < days.size(); ++i)
    missions.weekly_login_claimed_days[i] = days[i].flag(nullptr, false);
  missions.weekly_extra_reward_claimed = record.flag("weekly_extra_reward_claimed", false);
  missions.day.today = Date::read(record.text("daily_missions_date_key"));
  return missions;
}

// What is known of the server's copy

constexpr const char* NUMBER_KEYS[] = {"coins", "gems", "trophies", "climbed_xp"};

static Record written(const ServerCopy& server) {
  Record record;
  record.set("account", server.account).set("merged", server.merged);
  record.set("unconfirmed", server.unconfirmed).set("revision", server.revision);
  // The index runs as in Numbers::operator[], so NUMBER_KEYS must keep that order. A number that
  // the server has never told is left out, and is empty again after reading.
  for (int i = 0; i < 4; ++i)
    if (const auto& range = server.may_hold[i])
      record.set(NUMBER_KEYS[i], std::vector<double>{double(range->low), double(range->high)});
  return record;
}

// A record without "merged" counts as merged, unlike a new ServerCopy. must_be_asked isn't read
// but set, since the server's numbers may have moved on since the save.
static ServerCopy read_server_copy(const Record& record) {
  ServerCopy server = {
      .account = record.text("account"),
      .merged = record.flag("merged", true),
      .unconfirmed = uint8_t(record.number("unconfirmed", 0, 0, 255)),
      .revision = int(record.number("revision", 0, 0, MOST_OF_ANYTHING)),
      .must_be_asked = true};
  for (int i = 0; i < 4; ++i) {
    const std::vector<double> bounds = record.numbers(NUMBER_KEYS[i]);
    if (bounds.size() != 2) continue;
    // Limited while still a double, because converting one that is too large for an int is
    // undefined. The low bound is then the least that the high one may be, so a range can't be
    // upside down: 50 and 20 become 50 to 50.
    const int low = int(std::clamp(bounds[0], -double(MOST_OF_ANYTHING), double(MOST_OF_ANYTHING)));
    server.may_hold[i] = {low, int(std::clamp(bounds[1], double(low), double(MOST_OF_ANYTHING)))};
  }
  return server;
}

// The save

Record written(const Profile& profile) {
  const Outfit& avatar = profile.avatar;
  const Progress progress = profile.progress();
  std::vector<std::string> unlocked;
  for (const MobileId mobile : MobileId::all()) unlocked.push_back(mobile->id);

  // The missions' keys stand at the top level of the save, not in a record of their own; the keys
  // set below must not repeat them.
  Record save = written(profile.missions);
  save.set("game_day_correction", profile.missions.day.correction);
  save.set("coins", profile.numbers.coins).set("gems", profile.numbers.gems);
  save.set("trophies", profile.numbers.trophies);
  // climbed_xp is saved as a level and the XP within it. The reader joins the two again with
  // climbed().
  save.set("player_level", progress.level).set("player_xp", progress.xp);
  save.set("matches_played", profile.matches_played);
  save.set("tutorial_completed", profile.tutorial_completed);
  save.set("selected_character", profile.selected_character->id);
  save.set("secondary_character", profile.get_secondary_character()->id);
  save.set("unlocked_characters", unlocked);
  save.set("avatar_gender", name_of(avatar.loadout.gender));
  // A span of one lets the writer for lists serve for a single outfit too.
  save.set("equipped_avatar", written(std::span(&avatar, 1))[0]);
  save.set("avatar_presets", written(profile.avatar_presets));
  save.set("owned_avatar_items", profile.owned_avatar_items.texts());
  save.set("equipped_battle_items", BattleItems::texts_of(profile.equipped_battle_items));
  save.set("opponent_target_level", profile.opponent_target_level);
  save.set("match_rule_mode", name_of(profile.match_rule_mode));
  save.set("bgm_volume_percent", profile.bgm_volume_percent);
  save.set("sfx_volume_percent", profile.sfx_volume_percent);
  save.set("haptics_enabled", profile.haptics_enabled);
  save.set("battery_saver_mode", profile.battery_saver_mode);
  save.set("credited_receipts", profile.credited_receipts);
  save.set("active_online_room_id", profile.active_online_room_id);
  save.set("active_online_room_ts", double(profile.active_online_room_ts));
  save.set("claimed_match", double(profile.claimed_match)).set("claimed_turn", profile.claimed_turn);
  save.set("server_copy", written(profile.server));
  if (!profile.other_saves.empty()) save.set("other_accounts", profile.other_saves);
  return save;
}

// The save's avatar_gender replaces the one inside the outfit's record. An item that isn't owned
// gives way to the first of its slot, so the owned items must have been read before.
static Outfit read_worn(const Record& save, const OwnedItems& owned) {
  Outfit outfit =
      read_outfit(save.record("equipped_avatar").set("gender", save.text("avatar_gender")), Gender::MALE);
  for (const AvatarItemId item : outfit.loadout.items())
    if (!owned.has(item)) outfit.wear(Cosmetics::get_items_by_slot(item->slot).front());
  return outfit;
}

// The second key is looked at when the first is absent, not when it is blank. The profile must
// already have its selected_character: with no second set yet, get_secondary_character() derives
// the usual one from it for resolve_vehicle_id().
static std::optional<MobileId> read_secondary(const Record& save, const Profile& profile) {
  const char* key = save.has("secondary_character") ? "secondary_character" : "secondary_vehicle_id";
  const std::string id = trimmed(save.text(key));
  if (id.empty()) return {};
  return VehicleDefinitions::resolve_vehicle_id(id, profile.get_secondary_character());
}

Profile read_profile(const Record& save) {
  Profile it;
  // The limits are applied before the conversion to int, which MOST_OF_ANYTHING fits into. Unless
  // told otherwise, a count can't be negative; trophies can.
  const auto count = [&](const char* key, int otherwise, int least = 0, int most = MOST_OF_ANYTHING) {
    return int(save.number(key, otherwise, least, most));
  };
  it.numbers.coins = count("coins", it.numbers.coins);
  it.numbers.gems = count("gems", it.numbers.gems);
  it.numbers.trophies = count("trophies", it.numbers.trophies, -MOST_OF_ANYTHING);
  it.numbers.climbed_xp = Progress{count("player_level", 1), count("player_xp", 0)}.climbed();
  it.matches_played = count("matches_played", it.matches_played);
  it.tutorial_completed = save.flag("tutorial_completed", it.tutorial_completed);

  it.selected_character = VehicleDefinitions::resolve_vehicle_id(save.text("selected_character"));
  it.secondary_character = read_secondary(save, it);
  // Added to the free items that a new profile already has, so these are owned even if the save
  // doesn't list them.
  it.owned_avatar_items.add(save.texts("owned_avatar_items", MOST_UNKNOWN_ITEMS, LONGEST_ID));
  it.avatar = read_worn(save, it.owned_avatar_items);
  // Filled first, so that presets missing from the save look like the worn outfit: with one preset
  // read, the second and third are copies of it. Presets beyond the array's size are dropped.
  it.avatar_presets.fill(it.avatar);
  const auto presets = read_outfits(save.list("avatar_presets"), it.avatar.loadout.gender);
  std::copy_n(presets.begin(), std::min(presets.size(), it.avatar_presets.size()), it.avatar_presets.begin());
  it.equipped_battle_items = BattleItems::sanitize_unique_deck(save.texts("equipped_battle_items"));
  it.missions = read_missions(save);
  // Must follow read_missions(), which replaces the whole struct and would set the correction
  // back.
  it.missions.day.correction = count("game_day_correction", 0, -4'000'000, 4'000'000);

  it.opponent_target_level = count("opponent_target_level", it.opponent_target_level, 0, Ranks::MAX_LEVEL);
  it.match_rule_mode = find_rule_mode(save.text("match_rule_mode")).value_or(it.match_rule_mode);
  it.bgm_volume_percent = save.number("bgm_volume_percent", it.bgm_volume_percent, 0, 100);
  it.sfx_volume_percent = save.number("sfx_volume_percent", it.sfx_volume_percent, 0, 100);
  it.haptics_enabled = save.flag("haptics_enabled", it.haptics_enabled);
  it.battery_saver_mode = save.flag("battery_saver_mode", it.battery_saver_mode);
  it.credited_receipts = save.texts("credited_receipts", MOST_RECEIPTS, 64);
  it.active_online_room_id = trimmed(save.text("active_online_room_id"));
  it.active_online_room_ts = int64_t(save.number("active_online_room_ts", 0, 0, 1e12));
  // Below 2 to the power of 53, about 9.007e15, up to which a double holds each whole number
  // exactly.
  it.claimed_match = int64_t(save.number("claimed_match", 0, 0, 9e15));
  it.claimed_turn = count("claimed_turn", 0);
  it.server = read_server_copy(save.record("server_copy"));
  it.other_saves = save.texts("other_accounts", MOST_OTHER_SAVES, LONGEST_SAVE);
  return it;
}

static std::string account_of(const std::string& save) {
  const auto record = Record::read(save);
  return record ? record->record("server_copy").text("account") : "";
}

// A saved name without a blank names no server and fits the account on any: "u7" fits "u7" and "u7
// east", but not "u71 east", as the blank must follow. "u7 east" fits nothing but itself.
bool is_account(const std::string& saved, const std::string& account) {
  const bool names_server = saved.find(' ') != saved.npos;
  return account == saved || (!names_server && account.starts_with(saved + " "));
}

// For an account other than the present one, which isn't looked for: it would go to the saves and
// get a new profile in its place.
void change_account(Profile& profile, const std::string& account) {
  Profile before = std::exchange(profile, {});
  // Taken out before the old profile is written below; otherwise each save would contain all the
  // others and grow with every change.
  std::vector<std::string> saves = std::exchange(before.other_saves, {});
  const auto saved = std::ranges::find_if(
      saves, [&](const std::string& save) { return is_account(account_of(save), account); });
  if (saved != saves.end()) {
    // Reading succeeds again where account_of() has found a name. The save is then erased, so that
    // the account isn't kept twice.
    profile = read_profile(*Record::read(*saved));
    saves.erase(saved);
  } else {  // what the player earns from here on is added to what the server holds
    profile.server.must_be_asked = true;
    // Low and high start at the new profile's own numbers, 1200 to 1200 for coins, so that later
    // earnings stand out against them.
    for (int i = 0; i < 4; ++i) profile.server.may_hold[i] = {profile.numbers[i], profile.numbers[i]};
  }
  // Who leaves goes to the end, so the first is the one that left longest ago. With four saves and
  // an account that has none, the fifth pushes that one out; an account that returns has made room
  // itself.
  saves.push_back(written(before).written());
  if (saves.size() > MOST_OTHER_SAVES) saves.erase(saves.begin());

  profile.other_saves = saves;
  // Set even for a profile just read, whose save may name the account without its server.
  profile.server.account = account;
  profile.missions.day.correction = before.missions.day.correction;
  // The cast limits the assignment to the PhoneSettings part. It must come after read_profile(),
  // whose save holds the settings from when that account last played.
  static_cast<PhoneSettings&>(profile) = before;
}

// Unlike in change_account(), the old profile isn't put among the other saves, so nothing of it
// remains but the phone's settings and the day's correction.
void forget_account(Profile& profile) {
  const Profile before = std::exchange(profile, {});
  profile.other_saves = before.other_saves;
  profile.missions.day.correction = before.missions.day.correction;
  static_cast<PhoneSettings&>(profile) = before;
}
