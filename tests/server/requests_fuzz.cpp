/*
 * Feeds the server with random events and requests of two players, then checks that neither is
 * stuck. The first byte chooses the seat and whether a match starts, the second the event or
 * route, and the rest becomes the record. The room is static, so it carries its state from one
 * input to the next, and a failure may depend on earlier inputs.
 */
#include "profile/odd_record.h"
#include "server/full_room.h"

static constexpr const char* KEYS[] = {
    "slot_idx",
    "shooter_slot",
    "turn_number",
    "players",
    "alive",
    "delay",
    "craters",
    "winner_team",
    "wind_x",
    "wind_y",
    "wind_is_physical",
    "item_id",
    "vehicle_id",
    "is_emergency",
    "is_ready",
    "character_id",
    "avatar_loadout",
    "battle_items",
    "team_size",
    "map_id",
    "rule_mode",
    "match_seed",
    "spawn_x_list",
    "target_player_id",
    "text",
    "channel",
    "room_target",
    "password",
    "pin",
    "preferred_room_id",
    "force_new"};

// Whatever two players say to their room, or ask about rooms, the server goes on, and both find a room again.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  static FullRoom room(2);
  if (size < 2) return 0;
  const Seat seat{uint8_t(data[0] % 2 * TEAM_SEATS)};
  const Record record = OddRecord(data + 2, size - 2).make(KEYS);
  // Values below ROOM_EVENTS are events of the room. The 12 above them are routes, counted on from
  // LIST_ROOMS, so the number has to fit the order of Route.
  const int what = data[1] % (ROOM_EVENTS + 12);
  if (what < ROOM_EVENTS) {
    room.say(seat, RoomEvent(what), record);
  } else {
    const Route route = Route(int(Route::LIST_ROOMS) + what - ROOM_EVENTS);
    room.rooms().answer(route, "room_1", inwards(row_of(route).asks, record), room.player(seat), "1.0");
  }
  if (data[0] & 2) room.start_match();
  room.play(0.05);
  for (const Seat each : {Seat{0}, first_seat(Team::B)}) {
    room.heard(each);
    const Record last = room.rooms().answer(Route::LAST_ROOM, "", {}, room.player(each), "1.0").record;
    // A seat alone isn't enough: if its line was closed, the player has to look for a room as
    // well.
    if (last.flag("found", false) && !room.lines[each]->closed_with) continue;
    const auto finds_room = [&] {
      return room.rooms().answer(Route::MATCHMAKE, "", {}, room.player(each), "1.0").status == 200;
    };
    if (!finds_room()) room.play(1), must(finds_room());  // nobody may look for one all the time
    room.connect(each);
  }
  return 0;
}
