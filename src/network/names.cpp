#include "network/names.h"

#include <sstream>

namespace {

constexpr Name DELETION[] = {{"identifier", "login"}};
constexpr Name PROFILE[] = {{"display_name", "nickname"}};
constexpr Name APPLE_RECEIPT[] = {{"receipt_data", "receipt"}, {"package_name", "bundle_id"}};
constexpr Name PAID_ITEM[] = {{"price", "cost"}};
constexpr Name ROOM_WISH[] = {
    {"display_name", "nickname"},
    {"selected_character", "selected_vehicle"},
    {"name", "room_name"},
    {"pin", "password"}};
constexpr Name ROOM_TARGET[] = {
    {"display_name", "nickname"}, {"selected_character", "selected_vehicle"}, {"room_target", "room_id"}};
constexpr Name KICK[] = {{"target_player_id", "target_device_id"}, {"device_id", "host_device_id"}};

constexpr Name SESSION[] = {{"auth_token", "", "access_token", true}};
constexpr Name VERDICT[] = {
    {"gold_added", "", "coins_credited"},
    {"gems_added", "", "added_gems gems_credited"},
    {"reason", "", "error"}};
constexpr Name ROOM_LIST[] = {{"rooms", "", "items"}};
constexpr Name GAME_CONFIG[] = {{"version_policy", "", "app_version_policy"}};

constexpr Name VERSION_POLICY[] = {
    {"min_required_version", "", "latest_version", true},
    {"message", "", "update_message", true},
    {"play_store_url", "", "store_url", true},
    {"app_store_url", "", "store_url", true}};
constexpr Name LISTED_ROOM[] = {
    {"name", "", "room_name short_name"},
    {"mode", "", "game_mode"},
    {"rule_mode", "", "rule"},
    {"player_count", "", "human_count cur"},
    {"max_players", "", "max"},
    {"is_private", "", "private"},
    {"host_nickname", "", "host_name host"},
    {"map_id", "", "selected_map map"}};
constexpr Name CHAT_LINE[] = {
    {"sender_name", "sender", "chat.sender"},
    {"sender_id", "device_id", "player_id chat.sender_id"},
    {"text", "message", "chat.message"},
    {"channel", "", "chat.channel"}};
constexpr Name LOADOUT[] = {{"is_ready", "ready"}};
constexpr Name KICKED[] = {{"target_player_id", "target_device_id", "device_id"}};
constexpr Name DEPARTURE[] = {
    {"nickname", "", "display_name"},
    {"slot_idx", "", "room.last_left_slot_idx room.last_abandoned_slot_idx"}};
constexpr Name REFUSAL[] = {{"reason", "", "message", true}};
constexpr Name TAKEOVER[] = {
    {"security_lock_token", "", "lock_token", true}, {"kicking_device_id", "", "new_device_id", true}};

std::vector<std::string> words(const std::string& text) {
  std::istringstream from(text);
  std::vector<std::string> words;
  for (std::string word; from >> word;) words.push_back(word);
  return words;
}

// "chat.sender_id" stands within another record.
std::optional<Record> find(const Record& record, const std::string& name) {
  const size_t dot = name.find('.');
  if (dot != name.npos) return find(record.record(name.substr(0, dot).c_str()), name.substr(dot + 1));
  return record.has(name.c_str()) ? std::optional(record.value(name.c_str())) : std::nullopt;
}

bool is_empty_text(const Record& value) {
  return value.kind(nullptr) == Record::TEXT && trimmed(value.text(nullptr)).empty();
}

}  // namespace

std::span<const Name> names_of(Message message) {
  switch (message) {
    case Message::PLAIN:
      return {};
    case Message::DELETION:
      return DELETION;
    case Message::PROFILE:
      return PROFILE;
    case Message::APPLE_RECEIPT:
      return APPLE_RECEIPT;
    case Message::PAID_ITEM:
      return PAID_ITEM;
    case Message::ROOM_WISH:
      return ROOM_WISH;
    case Message::ROOM_TARGET:
      return ROOM_TARGET;
    case Message::KICK:
      return KICK;
    case Message::SESSION:
      return SESSION;
    case Message::VERDICT:
      return VERDICT;
    case Message::ROOM_LIST:
      return ROOM_LIST;
    case Message::GAME_CONFIG:
      return GAME_CONFIG;
    case Message::VERSION_POLICY:
      return VERSION_POLICY;
    case Message::LISTED_ROOM:
      return LISTED_ROOM;
    case Message::CHAT_LINE:
      return CHAT_LINE;
    case Message::LOADOUT:
      return LOADOUT;
    case Message::KICKED:
      return KICKED;
    case Message::DEPARTURE:
      return DEPARTURE;
    case Message::REFUSAL:
      return REFUSAL;
    case Message::TAKEOVER:
      return TAKEOVER;
  }
}

Record outwards(Message message, const Record& record) {
  Record out = record;
  for (const Name& name : names_of(message))
    if (record.has(name.leads))
      for (const std::string& other : words(name.written)) out.set(other.c_str(), record.value(name.leads));
  return out;
}

Record inwards(Message message, const Record& record) {
  Record in = record;
  for (const Name& name : names_of(message))
    for (const std::string& each : words(std::string(name.leads) + " " + name.written + " " + name.read)) {
      const std::optional<Record> value = find(record, each);
      if (!value || (name.is_filled && is_empty_text(*value))) continue;
      if (each != name.leads) in.set(name.leads, *value);
      break;
    }
  return in;
}

PlayerIds player_ids(const std::string& device, const std::string& account, const std::string& email) {
  PlayerIds ids = {.device = device, .account = account.empty() ? device : account};
  const bool has_email = email.empty() || ids.account.ends_with(email);
  ids.in_rooms = has_email ? ids.account : ids.account + "_" + email;
  ids.email_in_rooms = email.empty() ? ids.account : email + "#" + ids.account;
  return ids;
}
