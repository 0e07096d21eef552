/*
 * Merges rooms made of arbitrary bytes into a fresh match and aborts if seats, team size, levels,
 * names or battle items leave their limits.
 */
#include "odd_record.h"
#include "profile/room.h"

// Whatever a room claims, eight sound seats come out.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  // Listing participants three times raises its odds: 24 of the 256 byte values pick it, against 7
  // or 8 for another key.
  static constexpr const char* KEYS[] = {
      "participants",
      "participants",
      "participants",
      "slot_idx",
      "slot",
      "is_bot",
      "is_host",
      "abandoned",
      "device_id",
      "email",
      "display_name",
      "nickname",
      "character_id",
      "level",
      "avatar_loadout",
      "battle_items",
      "secondary_vehicle_id",
      "head",
      "body",
      "gender",
      "room_id",
      "room_number",
      "room_label",
      "team_size",
      "map_id",
      "rule_mode",
      "host_slot_idx",
      "host_device_id",
      "match_seed",
      "wind_seed",
      "assigned_slot_idx",
      "assigned_device_id",
      "assigned_email",
      "human_count"};
  NextMatch match;
  // The device and the e-mail also occur among the texts of OddRecord, so the player can be found
  // in a seat. An odd size merges as if the match were running.
  merge_room(
      match, read_room(OddRecord(data, size).make(KEYS)), {"phone", "Ana", "ana@x.com"}, data && size % 2);

  const auto is_seat = [](Seat seat) { return int(seat) < SEATS; };
  must(is_seat(match.local_player_slot_idx) && is_seat(match.room_host_slot_idx));
  must(match.match_team_size >= 1 && match.match_team_size <= 4);
  for (const RosterEntry& entry : match.seats) {
    // The limit on names is in bytes: 64 characters of up to four bytes each in UTF-8.
    must(entry.level >= 1 && entry.level <= 24 && entry.nickname.size() <= 4 * 64);
    for (const auto& item : entry.battle_items) must(item.has_value());
  }
  return 0;
}
