#include "network/events.h"
#include "network/log.h"
#include "network/room_list.h"
#include "network/routes.h"

// Whatever comes over a room's socket, whatever is asked and answered, and whatever a list of rooms holds.
// What was understood can be said again.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  const std::string text(reinterpret_cast<const char*>(data), size);
  for (const Way way : {TO_SERVER, TO_GAME})
    if (const auto news = read_news(text, way)) {
      const auto again =
          read_news(written(news->event, news->room_id, news->record, news->timestamp_ms), way);
      if (!again || again->event != news->event) __builtin_trap();
    }
  find_route("GET", text);
  if (const auto record = Record::read(text)) {
    for (int route = 0; route < ROUTES; ++route)
      for (const Message message : {row_of(Route(route)).asks, row_of(Route(route)).answers})
        inwards(message, outwards(message, *record));
    const ListedRoom room = read_listed_room(inwards(Message::LISTED_ROOM, *record), 0);
    if (room.team_size < 1 || room.team_size > TEAM_SEATS || room.host_nickname.empty()) __builtin_trap();
    NetworkLog::masked(*record);
  }
  return 0;
}
