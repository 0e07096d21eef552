/*
 * Feeds arbitrary bytes to a signed-in player as messages from his room, then sends a shot,
 * empties the row of events he has heard and checks that the next match still has sound seats and
 * sizes. The bytes choose the events and, through OddRecord, what is said under a list of known
 * names.
 */
#include "../profile/odd_record.h"
#include "phone.h"

// A room that says whatever it likes to somebody who sits there. He keeps a sound seat, or is out; and what
// he hears of a match, he can answer.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  static constexpr const char* KEYS[] = {
      "room",          "state",        "participants",   "players",     "slot_idx",       "shooter_slot",
      "next_slot_idx", "room_id",      "host_slot_idx",  "turn_number", "timestamp_ms",   "player_id",
      "force_local",   "keeps_row",    "match_seed",     "wind_seed",   "spawn_x_list",   "active_slot_idx",
      "team_size",     "map_id",       "rule_mode",      "is_self",     "sender_id",      "text",
      "reason",        "battle_state", "avatar_loadout", "is_ready",    "match_snapshot", "device_id"};
  // One phone serves all inputs, so what a message did lasts into the next input. Sign-in and
  // entering the room are repeated only when an earlier input has undone them.
  static Phone& phone = *new Phone;
  if (!phone->account->is_signed_in()) phone.sign_in();
  if (phone->room->where() != RoomLink::IN_ROOM) {
    phone.server_says("/rooms/", R"({"room": {"room_id": "room_7", "status": "WAITING"}})");
    phone->room->enter({}).start([](RoomAnswer) {});
    phone.play(0.1);
    phone.net.peers.back()->open();
    phone.play(0.1);
    must(phone->room->where() == RoomLink::IN_ROOM);
  }

  OddRecord odd(data, size);
  // Eight messages at most; the byte that picks the event also goes into the written message.
  for (size_t i = 0; i < std::min<size_t>(size, 8); ++i) {
    const auto event = RoomEvent(data[i] % ROOM_EVENTS);
    const bool is_heard = row_of(event).way & TO_GAME;
    if (!is_heard || event == RoomEvent::ERROR || event == RoomEvent::SESSION_KICKED_OTHER_DEVICE) continue;
    phone.net.peers.back()->say(written(event, "room_7", odd.make(KEYS), data[i]));
  }
  phone->room->send(RoomEvent::SHOT_FIRED, Record().set("shooter_slot", 0));
  // Emptying the row here keeps events of this input out of the next one.
  while (phone->room->row().next_event()) {
  }
  const NextMatch& match = phone->game->next_match;
  must(int(match.local_player_slot_idx) < SEATS && int(match.room_host_slot_idx) < SEATS);
  must(match.match_team_size >= 1 && match.match_team_size <= TEAM_SEATS);
  must(match.online_spawn_x_list.size() <= SEATS);
  return 0;
}
