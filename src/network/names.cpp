/*
 * Translates records between the leading names and all others, by one table. names_of() finds a
 * message's rows; outwards() copies leading values to the names that are sent too, and inwards()
 * fills missing leading names from the others. Both work on a copy, take the rows from top to
 * bottom, and call themselves for records that lie within, so the order of rows matters. Apart
 * from that, player_ids() derives a player's ids, and signed_by() puts those that an Asker calls
 * for into a record.
 */
#include "network/names.h"

namespace {

using enum Message;

constexpr bool SKIPS_EMPTY = true;
constexpr const char* NONE = "";

// A row for a record, or a list of records, that has names of its own: `inner` says by which rows
// it is translated in turn.
constexpr Name holds(Message of, const char* leads, Message inner, const char* read = NONE) {
  return {.of = of, .leads = leads, .read = read, .holds = inner};
}
// The condition counts only on the way out: a MOVE with `wind_x` but no `wind_scale` is sent
// without `new_wind_x`. On the way in, `new_wind_x` stands in for a missing `wind_x` regardless.
constexpr Name only_with(const char* other, Message of, const char* leads, const char* written) {
  return {.of = of, .leads = leads, .written = written, .only_with = other};
}

// clang-format off
constexpr Name NAMES[] = {
    {DELETION, "identifier", "login"},
    {PROFILE, "display_name", "nickname"},
    {APPLE_RECEIPT, "receipt_data", "receipt"},
    {APPLE_RECEIPT, "package_name", "bundle_id"},
    {PAID_ITEM, "price", "cost"},

    {ROOM_WISH, "display_name", "nickname"},
    {ROOM_WISH, "selected_character", "selected_vehicle"},
    holds(ROOM_WISH, "avatar_loadout", OUTFIT),

    {NEW_ROOM, "display_name", "nickname"},
    {NEW_ROOM, "selected_character", "selected_vehicle"},
    {NEW_ROOM, "battle_items", "equipped_battle_items"},
    holds(NEW_ROOM, "avatar_loadout", OUTFIT),
    {NEW_ROOM, "name", "room_name"},
    {NEW_ROOM, "pin", "password"},

    {ROOM_TARGET, "display_name", "nickname"},
    {ROOM_TARGET, "selected_character", "selected_vehicle"},
    {ROOM_TARGET, "battle_items", "equipped_battle_items"},
    holds(ROOM_TARGET, "avatar_loadout", OUTFIT),
    {ROOM_TARGET, "room_target", "room_id"},

    {REPORT, "reported_nickname", NONE, "target_nickname"},
    {REPORT, "reported_device_id", NONE, "target_user_id target_id"},
    {REPORT, "message_excerpt", NONE, "details"},
    {BLOCK, "blocked_nickname", NONE, "target_nickname"},
    {BLOCK, "blocked_device_id", NONE, "target_user_id blocked_user_id"},

    {SESSION, "auth_token", NONE, "access_token token", SKIPS_EMPTY},

    {VERDICT, "new_gem_balance", NONE, "gems"},
    {VERDICT, "gems_added", NONE, "added_gems gems_credited"},
    {VERDICT, "gold_added", NONE, "coins_credited"},
    {VERDICT, "reason", NONE, "error"},

    {GRANTED_ROOM, "room_id", NONE, "room.room_id"},
    {GRANTED_ROOM, "room_status", NONE, "room.status"},
    {GRANTED_ROOM, "has_remote_human", NONE, "room.has_remote_human"},

    holds(ROOM_LIST, "rooms", LISTED_ROOM, "items"),
    {GAME_CONFIG, "version_policy", NONE, "app_version_policy"},
    holds(BLOCK_LIST, "blocks", BLOCKED_PLAYER, "blocked_users items"),
    holds(RANKING, "leaderboard", RANKED_PLAYER),
    holds(BAN_LIST, "bans", BANNED_PLAYER),

    {CHAT_LINE, "sender_name", "sender", "chat.sender"},
    {CHAT_LINE, "sender_id", "device_id", "player_id chat.sender_id"},
    {CHAT_LINE, "text", "message", "chat.message"},
    {CHAT_LINE, "channel", NONE, "chat.channel"},

    {LOADOUT, "is_ready", "ready avatar_loadout.is_ready avatar_loadout.ready"},
    {LOADOUT, "team_size", "avatar_loadout.team_size"},
    {LOADOUT, "map_id", "avatar_loadout.map_id"},
    {LOADOUT, "rule_mode", "avatar_loadout.rule_mode"},
    {LOADOUT, "device_id", "avatar_loadout.device_id"},
    {LOADOUT, "nickname", "avatar_loadout.nickname"},
    {LOADOUT, "kicked_by_host", "avatar_loadout.kicked_by_host"},
    holds(LOADOUT, "avatar_loadout", OUTFIT),

    {KICK, "target_player_id", "target_device_id"},
    {KICKED, "target_player_id", NONE, "target_device_id device_id"},

    {DEPARTURE, "slot_idx", NONE, "room.last_left_slot_idx room.last_abandoned_slot_idx"},
    {DEPARTURE, "nickname", NONE, "display_name"},
    {DEPARTURE, "device_id", NONE, "player_id"},
    {DEPARTURE, "new_host_slot_idx", NONE, "host_slot_idx room.host_slot_idx"},
    {DEPARTURE, "new_host_device_id", NONE, "host_device_id room.host_device_id"},

    {REFUSAL, "reason", NONE, "message", SKIPS_EMPTY},

    {TAKEOVER, "security_lock_token", NONE, "lock_token", SKIPS_EMPTY},
    {TAKEOVER, "kicking_device_id", NONE, "new_device_id", SKIPS_EMPTY},

    {MATCH_START, "", NONE, "battle_state"},
    {MATCH_START, "match_seed", "wind_seed"},
    {MATCH_START, "active_slot_idx", NONE, "next_slot_idx"},
    {MATCH_START, "lunar_phase", NONE, "moon_phase"},

    {AIM, "weapon_type", "weapon_id"},

    only_with("wind_scale", MOVE, "wind_x", "new_wind_x"),
    only_with("wind_scale", MOVE, "wind_y", "new_wind_y"),

    {ITEM, "slot_idx", NONE, "player_slot shooter_slot"},
    {ITEM, "item_id", NONE, "instant_item_id"},
    {ITEM, "delay", "total_delay"},
    only_with("wind_scale", ITEM, "wind_x", "new_wind_x"),
    only_with("wind_scale", ITEM, "wind_y", "new_wind_y"),
    {ITEM, "message", NONE, "instant_item_msg"},

    {SWAP, "vehicle_id", "active_vehicle_id"},
    {SWAP, "tag_secondary_vehicle_id", "secondary_vehicle_id"},
    {SWAP, "tag_secondary_alive", "secondary_alive"},
    {SWAP, "tag_secondary_hp_ratio", "secondary_hp_ratio"},

    {SHOT, "slot_idx", "shooter_slot"},
    {SHOT, "x", "tank_x"},
    {SHOT, "y", "tank_y"},
    {SHOT, "hp", "shooter_hp"},
    {SHOT, "delay", "total_delay"},
    {SHOT, "lunar_phase", NONE, "moon_phase"},

    {TURN, "next_slot_idx", NONE, "active_slot_idx"},
    {TURN, "lunar_phase", NONE, "moon_phase"},

    {SNAPSHOT, "", NONE, "state initial_snapshot battle_state"},
    holds(SNAPSHOT, "players", MOBILE_STATE, "participants tanks"),
    {SNAPSHOT, "wind_x", NONE, "wind.x wind.wind_x"},
    {SNAPSHOT, "wind_y", NONE, "wind.y wind.wind_y"},
    {SNAPSHOT, "wind_is_physical", NONE, "wind.wind_is_physical"},
    {SNAPSHOT, "team_a_score_lives", NONE, "lives_a"},
    {SNAPSHOT, "team_b_score_lives", NONE, "lives_b"},
    {SNAPSHOT, "lunar_phase", NONE, "moon_phase"},
    {SNAPSHOT, "active_turn_slot", NONE, "current_turn_slot turn_owner_slot"},

    {MATCH_END, "winner_team", NONE, "winning_team"},

    {OUTFIT, "secondary_vehicle_id", "secondary_character"},

    {LISTED_ROOM, "name", NONE, "room_name short_name"},
    {LISTED_ROOM, "mode", NONE, "game_mode"},
    {LISTED_ROOM, "rule_mode", NONE, "rule"},
    {LISTED_ROOM, "player_count", NONE, "human_count cur"},
    {LISTED_ROOM, "max_players", NONE, "max"},
    {LISTED_ROOM, "is_private", NONE, "private"},
    {LISTED_ROOM, "host_nickname", NONE, "host_name host", SKIPS_EMPTY},
    {LISTED_ROOM, "map_id", NONE, "selected_map map"},

    {VERSION_POLICY, "min_required_version", NONE, "latest_version", SKIPS_EMPTY},
    {VERSION_POLICY, "message", NONE, "update_message", SKIPS_EMPTY},
    {VERSION_POLICY, "play_store_url", NONE, "store_url", SKIPS_EMPTY},
    {VERSION_POLICY, "app_store_url", NONE, "store_url", SKIPS_EMPTY},

    {BLOCKED_PLAYER, "nickname", NONE, "blocked_nickname"},
    {BLOCKED_PLAYER, "device_id", NONE, "blocked_device_id"},

    {RANKED_PLAYER, "nickname", NONE, "display_name"},
    {RANKED_PLAYER, "player_level", NONE, "level"},
    {RANKED_PLAYER, "selected_character", NONE, "selected_vehicle"},
    {RANKED_PLAYER, "rating_points", NONE, "gp"},

    {BANNED_PLAYER, "nickname", NONE, "nick"},
    {BANNED_PLAYER, "ban_type", NONE, "type"},
    {BANNED_PLAYER, "is_permanent", NONE, "perm"},
    {BANNED_PLAYER, "banned_at_formatted", NONE, "date"},
    {BANNED_PLAYER, "system_source", NONE, "sys"},

    {MOBILE_STATE, "slot_idx", NONE, "slot"},
    {MOBILE_STATE, "vehicle_id", NONE, "active_vehicle_id"},
    {MOBILE_STATE, "hp", NONE, "health"},
    {MOBILE_STATE, "max_hp", NONE, "max_health"},
};
// clang-format on
static_assert(std::ranges::is_sorted(NAMES, {}, &Name::of));

// Hands over the names of a list parted by single spaces, in their order, so that a caller can
// prefer the earlier ones. Each is copied into a string of its own, because the record's methods
// want a text that ends where the name does.
template <class Do>
void each_word(std::string_view text, const Do& call) {  // until `call` returns true
  while (!text.empty()) {
    const size_t end = std::min(text.find(' '), text.size());
    if (call(std::string(text.substr(0, end)))) return;
    // The last word has no space behind it, and removing more than is left would be undefined.
    text.remove_prefix(std::min(end + 1, text.size()));
  }
}

// "chat.sender_id" stands within another record.
std::optional<Record> find(const Record& record, const std::string& name) {
  // "chat.sender_id" looks for "sender_id" in the record under "chat", and so on for further dots.
  // Only a name that isn't there gives nullopt: a 0 or false is found like any other value.
  const size_t dot = name.find('.');
  if (dot != name.npos) return find(record.record(name.substr(0, dot).c_str()), name.substr(dot + 1));
  return record.has(name.c_str()) ? std::optional(record.value(name.c_str())) : std::nullopt;
}

void put(Record& record, const std::string& name, const Record& value) {
  const size_t dot = name.find('.');
  if (dot == name.npos) return (void)record.set(name.c_str(), value);
  // The inner record is taken out, changed and set again, so its other keys stay. Thus `team_size`
  // joins the outfit that already lies in `avatar_loadout` instead of replacing it.
  const std::string outer = name.substr(0, dot);
  Record inner = record.record(outer.c_str());
  put(inner, name.substr(dot + 1), value);
  record.set(outer.c_str(), inner);
}

// Blanks alone count as empty, too. A number or a flag is never empty, whatever its value.
bool is_empty_text(const Record& value) {
  return value.kind(nullptr) == Record::TEXT && trimmed(value.text(nullptr)).empty();
}

// The first name that has a value wins: the leading one, then those in `written`, then those in
// `read`. A chat line without `sender_id` is searched for `device_id`, `player_id` and
// `chat.sender_id`, in this order. The value is copied to the leading name, and the old name
// stays. If nothing is found, the record stays as it was.
void take_leading(Record& record, const Name& name) {
  const auto take = [&](const std::string& each) {
    std::optional<Record> value = find(record, each);
    // With `skips_empty`, an empty `auth_token` doesn't hide a filled `access_token`. If all are
    // empty, the leading one keeps its empty text.
    if (!value || (name.skips_empty && is_empty_text(*value))) return false;
    if (each != name.leads) record.set(name.leads, std::move(*value));
    return true;
  };
  if (take(name.leads)) return;
  // Stopping each_word() ends only one of the two lists, so this must outlive the first, or a name
  // in `read` could overwrite what `written` has given.
  bool is_found = false;
  for (const char* others : {name.written, name.read})
    if (!is_found) each_word(others, [&](const std::string& each) { return is_found = take(each); });
}

// What a record lacks may stand in one that lies within.
void unpack(Record& record, const Name& name) {
  // Only the first name that holds a record is unpacked. What the outer record has already wins:
  // with a `match_seed` of 5 outside and 7 in `battle_state`, 5 stays.
  each_word(name.read, [&](const std::string& each) {
    if (record.kind(each.c_str()) != Record::RECORD) return false;
    const Record inner = record.record(each.c_str());
    for (const std::string& key : inner.keys())
      if (!record.has(key.c_str())) record.set(key.c_str(), inner.value(key.c_str()));
    return true;
  });
}

// `translate` is outwards() or inwards(), which call this in turn, so one walk serves both
// directions at any depth. The value must already lie under its leading name.
void translate_inner(Record& record, const Name& name, Record (*translate)(Message, const Record&)) {
  if (name.holds == PLAIN) return;
  if (record.kind(name.leads) == Record::RECORD)
    record.set(name.leads, translate(name.holds, record.record(name.leads)));
  if (record.kind(name.leads) != Record::LIST) return;
  std::vector<Record> all = record.list(name.leads, 10'000);
  // Entries of a list that aren't records stay as they are, and keep their places.
  for (Record& it : all)
    if (it.kind(nullptr) == Record::RECORD) it = translate(name.holds, it);
  record.set(name.leads, std::move(all));
}

}  // namespace

// The binary search needs the table sorted by message, in the order of the enum; the static_assert
// above stops the build if a row is put elsewhere. A message without rows, such as PLAIN, gives an
// empty span, and its record passes unchanged.
std::span<const Name> names_of(Message message) {
  const auto found = std::ranges::equal_range(NAMES, message, {}, &Name::of);
  return {found.begin(), found.end()};
}

Record outwards(Message message, const Record& record) {
  Record out = record;
  for (const Name& name : names_of(message)) {
    // This asks the original record, not `out`, so a name that an earlier row has added can't set
    // off a later row.
    if (!record.has(name.leads) || (*name.only_with && !record.has(name.only_with))) continue;
    // This works on `out`, because earlier rows may have put values into the inner record: LOADOUT
    // adds `team_size` to `avatar_loadout` before its outfit is translated. Starting from `record`
    // would lose them.
    translate_inner(out, name, outwards);
    each_word(name.written, [&](const std::string& other) {
      put(out, other, record.value(name.leads));
      // Going on to the end fills every name in `written`, not just the first.
      return false;
    });
  }
  return out;
}

// In MATCH_START and SNAPSHOT the row that unpacks comes first, so that the rows after it see the
// inner names: a `moon_phase` in `battle_state` is first lifted out, then becomes `lunar_phase`.
Record inwards(Message message, const Record& record) {
  Record in = record;
  for (const Name& name : names_of(message)) {
    *name.leads ? take_leading(in, name) : unpack(in, name);
    // This must follow the step above: a list of rooms that came as `items` lies under `rooms`
    // only now.
    translate_inner(in, name, inwards);
  }
  return in;
}

// Device D, account A and e-mail E give A_E in rooms, and E#A as the e-mail there. Signed out,
// with account and e-mail empty, every id is D except the e-mail, which stays empty.
PlayerIds player_ids(const std::string& device, const std::string& account, const std::string& email) {
  PlayerIds ids = {.device = device, .account = account.empty() ? device : account, .email = email};
  // An account that ends with the e-mail already isn't given it twice: A_E stays A_E. Without an
  // e-mail there is nothing to add.
  const bool has_email = email.empty() || ids.account.ends_with(email);
  ids.in_rooms = has_email ? ids.account : ids.account + "_" + email;
  ids.email_in_rooms = email.empty() ? ids.account : email + "#" + ids.account;
  return ids;
}

// Works on its own copy of the record, and replaces what the caller has set under the same keys.
// NOBODY has no row, so that record comes back as it was.
Record signed_by(Asker asker, const PlayerIds& ids, Record record) {
  using Id = std::string PlayerIds::*;
  struct Row {
    Asker asker;
    const char* key;
    Id id;
  };
  // The same key can carry different ids: `device_id` is the installation for DEVICE, the account
  // for HOST, and the id in rooms for SEATED. A new Asker needs a row for each key it sends.
  static constexpr Row ROWS[] = {
      {Asker::DEVICE, "device_id", &PlayerIds::device},
      {Asker::ACCOUNT, "device_id", &PlayerIds::account},
      {Asker::GUEST, "device_id", &PlayerIds::in_rooms},
      {Asker::GUEST, "email", &PlayerIds::email_in_rooms},
      {Asker::RETURNING, "device_id", &PlayerIds::in_rooms},
      {Asker::RETURNING, "email", &PlayerIds::email},
      {Asker::SEATED, "device_id", &PlayerIds::in_rooms},
      {Asker::LEAVING, "device_id", &PlayerIds::in_rooms},
      {Asker::LEAVING, "alt_device_id", &PlayerIds::account},
      {Asker::PLAYING, "device_id", &PlayerIds::in_rooms},
      {Asker::PLAYING, "alt_device_id", &PlayerIds::account},
      {Asker::PLAYING, "player_id", &PlayerIds::device},
      {Asker::SPEAKING, "sender_id", &PlayerIds::in_rooms},
      {Asker::HOST, "device_id", &PlayerIds::account},
      {Asker::HOST, "host_device_id", &PlayerIds::account},
      {Asker::REPORTER, "reporter_device_id", &PlayerIds::account},
      {Asker::BLOCKER, "blocker_device_id", &PlayerIds::account},
  };
  // The loop doesn't stop at the first match, because an Asker may have several rows: PLAYING sets
  // `device_id`, `alt_device_id` and `player_id`.
  for (const Row& row : ROWS)
    if (row.asker == asker) record.set(row.key, ids.*row.id);
  return record;
}
