#include <gtest/gtest.h>

#include "network/events.h"
#include "network/room_list.h"
#include "network/routes.h"

namespace {

TEST(Names, are_written_twice_and_read_under_any) {
  const Record line = outwards(Message::CHAT_LINE, Record().set("sender_name", "Ana").set("text", "oi"));
  EXPECT_EQ(line.text("sender"), "Ana");
  EXPECT_EQ(line.text("message"), "oi");
  const struct {
    Message message;
    const char *said, *key, *value;
  } CASES[] = {
      {Message::CHAT_LINE, R"({"chat": {"sender_id": "7"}})", "sender_id", "7"},
      {Message::CHAT_LINE, R"({"player_id": "8", "chat": {"sender_id": "7"}})", "sender_id", "8"},
      {Message::CHAT_LINE, R"({"text": "", "message": "oi"})", "text", ""},  // it's there, if empty
      {Message::SESSION, R"({"auth_token": " ", "access_token": "abc"})", "auth_token", "abc"},
      {Message::LISTED_ROOM, R"({"short_name": "b", "room_name": "a"})", "name", "a"},
      {Message::PLAIN, R"({"name": "a"})", "name", "a"},
  };
  for (const auto& it : CASES)
    EXPECT_EQ(inwards(it.message, *Record::read(it.said)).text(it.key, "nothing"), it.value) << it.said;
}

TEST(Names, join_a_players_ids_once) {
  const PlayerIds ids = player_ids("phone", "7", "ana@x.com");
  EXPECT_EQ(ids.in_rooms, "7_ana@x.com");
  EXPECT_EQ(ids.email_in_rooms, "ana@x.com#7");
  EXPECT_EQ(player_ids("phone", "", "").in_rooms, "phone");
  EXPECT_EQ(player_ids("phone", "7_ana@x.com", "ana@x.com").in_rooms, "7_ana@x.com");
}

TEST(Routes, are_found_by_their_path) {
  const struct {
    const char *method, *path;
    std::optional<Route> route;
    const char* room = "";
  } CASES[] = {
      {"POST", "/api/v1/auth/logout", Route::SIGN_OUT},
      {"POST", "/auth/logout", Route::SIGN_OUT},
      {"GET", "/rooms/reconnect-check", Route::LAST_ROOM},
      {"GET", "/rooms/room_7", Route::ROOM, "room_7"},
      {"POST", "/rooms/room_7/kick", Route::KICK_PLAYER, "room_7"},
      {"POST", "/rooms/a/b/kick", {}},
      {"POST", "/rooms//kick", {}},
      {"GET", "/auth/logout", {}},
  };
  for (const auto& it : CASES) {
    const FoundRoute found = find_route(it.method, it.path);
    EXPECT_EQ(found.row ? std::optional(found.row->route) : std::nullopt, it.route) << it.path;
    EXPECT_EQ(found.room_id, it.room) << it.path;
  }
}

TEST(RoomNews, are_read_flat_or_wrapped) {
  const struct {
    const char* frame;
    std::optional<RoomEvent> event;
    const char *key = "", *value = "";
  } CASES[] = {
      {R"({"event": "chat_received", "payload": {"message": "oi"}})", RoomEvent::CHAT_MESSAGE, "text", "oi"},
      {R"({"type": "chat_message", "text": "oi"})", RoomEvent::CHAT_MESSAGE, "text", "oi"},
      {R"({"event": "", "type": "chat_message"})", {}},
      {R"({"event": "player_kicked", "reason": "a", "payload": {"reason": "b"}})",
       RoomEvent::PLAYER_KICKED,
       "reason",
       "b"},
      {R"({"event": "player_kicked", "reason": "a", "payload": 7})", RoomEvent::PLAYER_KICKED, "reason", "a"},
      {R"(["chat_message"])", {}},
      {"{", {}},
  };
  for (const auto& it : CASES) {
    const auto news = read_news(it.frame, TO_GAME);
    ASSERT_EQ(news ? std::optional(news->event) : std::nullopt, it.event) << it.frame;
    if (news) EXPECT_EQ(news->record.text(it.key), it.value) << it.frame;
  }
}

TEST(ListedRoom, has_no_holes) {
  const ListedRoom bare = read_listed_room(Record(), 4);
  EXPECT_EQ(bare.room_label, "SALA #005");
  EXPECT_EQ(bare.mode, "1v1");
  EXPECT_EQ(bare.host_nickname, "Piloto");
  const ListedRoom full = read_listed_room(
      inwards(
          Message::LISTED_ROOM,
          *Record::read(
              R"({"team_size": 9, "cur": 3, "status": "privada", "rule": "tag", "host": " Bia "})")),
      0);
  EXPECT_EQ(full.mode, "4v4");
  EXPECT_EQ(full.max_players, 8);
  EXPECT_EQ(full.player_count, 3);
  EXPECT_TRUE(full.is_private);
  EXPECT_EQ(full.rule_mode, MatchRuleMode::TAG);
  EXPECT_EQ(full.host_nickname, "Bia");
}

}  // namespace
