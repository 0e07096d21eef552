/*
 * Turns one record of the server's room list into a ListedRoom, field by field. Later fields lean
 * on earlier ones, so the order of the reads matters: the number gives the label, and the team
 * size gives the mode and the number of seats.
 */
#include "network/room_list.h"

#include "profile/room.h"

ListedRoom read_listed_room(const Record& from, int place_in_list) {
  const auto text = [&](const char* key, const std::string& otherwise = "") {
    // Text made only of spaces counts as missing and gets the fallback too.
    const std::string told = trimmed(from.text(key, "", 120));
    return told.empty() ? otherwise : told;
  };
  const auto count = [&](const char* key, int otherwise, int least, int most) {
    return int(from.number(key, otherwise, least, most));
  };
  ListedRoom it;
  it.room_id = text("room_id");
  // The place counts from 0, so the third room in the list, without a number, becomes 3 and
  // "#003".
  it.room_number = count("room_number", place_in_list + 1, 1, 1'000'000'000);
  it.num = format_text("#{:03}", it.room_number);
  if (const std::string num = text("num"); num.starts_with('#')) it.num = num;
  it.room_label = text("room_label", room_label(it.room_number));
  it.name = text("name");
  it.team_size = count("team_size", 1, 1, TEAM_SEATS);
  it.mode = text("mode", format_text("{}v{}", it.team_size, it.team_size));
  it.rule_mode = find_rule_mode(text("rule_mode")).value_or(MatchRuleMode::SCORE);
  it.player_count = count("player_count", 1, 0, 1000);
  it.max_players = count("max_players", 2 * it.team_size, 2, 1000);
  it.status = upper_case(text("status", "WAITING"));
  it.is_private = from.flag("is_private", it.status == "PRIVADA");
  it.host_nickname = text("host_nickname", SOMEBODY);
  it.host_device_id = text("host_device_id");
  it.map_id = text("map_id");
  it.map_name = text("map_name");
  it.map_tex = text("map_tex");
  it.full_title = text("full_title");
  return it;
}
