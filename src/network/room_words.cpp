/*
 * Builds the records that the player sends to rooms and their server, out of the game's state and
 * his ids. identity() is the base: question() adds to it what most wishes need, while loadout()
 * and match_request() pick from it what they send. Nothing is kept between calls, so a record
 * shows the game as it is at that moment.
 */
#include "network/room_words.h"

#include "profile/seat_names.h"
#include "world/rules/spawn_list.h"

namespace RoomWords {

static std::string nickname(const GlobalGame& game, const PlayerIds& ids) {
  // Placeholder names don't count. The part of the email before the @ stands in for them, or the
  // whole of it if it has no @.
  const std::string name = trimmed(game.player_nickname);
  if (!is_nobodys_name(name) && name != SOMEBODY && name != "Jogador") return name;
  return ids.email.empty() ? SOMEBODY : ids.email.substr(0, ids.email.find('@'));
}

PlayerIdentity me(const GlobalGame& game, const PlayerIds& ids) {
  return {ids.account, nickname(game, ids), ids.email};
}

Record with(Record record, const Record& newer) {
  // Keys that only the older record has survive: {a: 1, b: 2} with {b: 3} gives {a: 1, b: 3}. The
  // record came by value, so the caller's own stays as it was.
  for (const std::string& key : newer.keys()) record.set(key.c_str(), newer.value(key.c_str()));
  return record;
}

Record identity(const GlobalGame& game, const PlayerIds& ids) {
  const Profile& profile = game.profile();
  const char* second = profile.get_secondary_character()->id;
  const auto deck = BattleItems::texts_of(profile.equipped_battle_items);
  Record outfit = Cosmetics::write_loadout(game.get_equipped_avatar());
  // These two also go into the outfit, because loadout() sends the outfit without the fields
  // beside it.
  outfit.set("secondary_vehicle_id", second).set("battle_items", deck);
  return Record()
      .set("display_name", nickname(game, ids))
      .set("player_level", game.player_level())
      .set("selected_character", profile.selected_character->id)
      .set("secondary_vehicle_id", second)
      .set("battle_items", deck)
      .set("avatar_loadout", outfit);
}

Record question(const RoomWish& wish, const GlobalGame& game, const PlayerIds& ids, double unix_time) {
  constexpr double IS_RECENT = 50;
  const NextMatch& match = game.next_match;
  const Profile& profile = game.profile();
  if (wish.kind == RoomWish::LAST_ROOM) return Record().set("nickname", nickname(game, ids));
  Record record = identity(game, ids);
  if (wish.kind == RoomWish::CHAT) return record;
  record.set("map_id", match.selected_map);
  if (wish.kind == RoomWish::BY_NUMBER) {
    std::string target = trimmed(wish.target);
    if (target.starts_with('#')) target.erase(0, 1);
    // Only a target made of digits gets a room_number: "#007" goes out as number 7 and as
    // room_target "007", while an id with letters goes out as room_target alone.
    const bool is_number = !target.empty() && target.find_first_not_of("0123456789") == target.npos;
    if (is_number) record.set("room_number", std::strtod(target.c_str(), nullptr));
    return record.set("room_target", target).set("password", wish.pin);
  }
  // The wish goes before the next match. The clamped size is used for both fields, so the mode
  // always agrees with it: 2 gives "2v2".
  const int size = std::clamp(wish.team_size.value_or(match.match_team_size), 1, TEAM_SEATS);
  record.set("team_size", size).set("mode", format_text("{}v{}", size, size));
  record.set("rule_mode", name_of(wish.rules.value_or(match.match_rule_mode)));
  const std::string name = trimmed(wish.name), pin = trimmed(wish.pin);
  // A room stamped 1000 is still preferred at 1050, but no longer at 1051.
  const bool was_there = !profile.active_online_room_id.empty() &&
                         unix_time - double(profile.active_online_room_ts) <= IS_RECENT;
  if (wish.kind == RoomWish::NEW_ROOM) {
    record.set("is_private", !pin.empty());
    if (!name.empty()) record.set("name", name);
    if (!pin.empty()) record.set("pin", pin);
  } else if (was_there) {
    // Only a quick match gets this far, since the other kinds have returned or taken the branch
    // above.
    record.set("force_new", false).set("preferred_room_id", profile.active_online_room_id);
  }
  return record;
}

Record loadout(const GlobalGame& game, const PlayerIds& ids) {
  const NextMatch& match = game.next_match;
  const Record me = identity(game, ids);
  Record record = Record()
                      .set("slot_idx", int(match.local_player_slot_idx))
                      .set("character_id", me.text("selected_character"))
                      .set("is_ready", match.local_player().is_ready)
                      .set("player_level", me.value("player_level"))
                      .set("avatar_loadout", me.record("avatar_loadout"));
  // A guest's record leaves these out, so it says nothing about the room's settings.
  if (match.is_local_player_room_host())
    record.set("team_size", match.match_team_size)
        .set("map_id", match.selected_map)
        .set("rule_mode", name_of(match.match_rule_mode));
  return record;
}

Record match_request(const Record& wish, const GlobalGame& game, const PlayerIds& ids, int64_t chance) {
  const NextMatch& match = game.next_match;
  const Record me = identity(game, ids);
  const Record ours = Record()
                          .set("slot_idx", int(match.local_player_slot_idx))
                          .set("map_id", match.selected_map)
                          .set("team_size", match.match_team_size)
                          .set("rule_mode", name_of(match.match_rule_mode))
                          .set("match_seed", double(match.online_match_seed))
                          .set("secondary_vehicle_id", me.value("secondary_vehicle_id"))
                          .set("battle_items", me.value("battle_items"));
  // The wish is laid over the game's own values, so whatever it holds after inwards() wins, the
  // seed and team size included. Both are therefore read from the merged request below.
  Record request = with(ours, inwards(Message::MATCH_START, wish));
  if (request.list("spawn_x_list").size() >= 2) return request;
  // The limits lie below 2^53, so a double holds each whole number between them exactly.
  const auto seed = int64_t(request.number("match_seed", 0, -9e15, 9e15));
  const int people = 2 * int(request.number("team_size", 1, 1, TEAM_SEATS));
  // Two teams need twice the team size: 2 gives 4 places. A seed of 0 counts as none, and then
  // chance takes its place.
  return request.set("spawn_x_list", generate_spawn_x_list(people, seed ? seed : chance));
}

}  // namespace RoomWords
