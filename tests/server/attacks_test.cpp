#include <gtest/gtest.h>

#include "server/meeting.h"

namespace {

struct Attackers : testing::Test {
  Meeting meeting;
  Guest& ana = meeting.guest("Ana");
  const std::unique_ptr<Net> net = meeting.net();

  Reply ask(const char* path, const Record& question, const std::string& address, const std::string& login) {
    return meeting.answer(net->ask(
        {.url = meeting.address() + path,
         .method = "POST",
         .body = question.written(),
         .headers = {
             {"Authorization", "Bearer " + login},
             {"X-Forwarded-For", address},
             {"X-App-Version", GAME_VERSION}}}));
  }
  std::string log_in(const std::string& address) {
    return Record::read(ask("/auth/device", {}, address, "").body)->text("auth_token");
  }
};

// Somebody guesses, or fills the disk, and never tires. He's heard only so often, and whoever asks the same
// from elsewhere still is: so he shuts nobody out.
TEST_F(Attackers, get_no_further_and_shut_nobody_out) {
  EXPECT_TRUE(meeting.answer(ana->room->enter({.kind = RoomWish::NEW_ROOM, .pin = "4711"})).entered);
  const std::string login = log_in("0");
  const Record guess = Record()
                           .set("identifier", "ana")
                           .set("password", "123456")
                           .set("room_target", "1")
                           .set("mode", "reset")
                           .set("recovery_code", "000000")
                           .set("new_password", "roubada")
                           .set("confirm_password", "roubada");
  for (const auto& [path, most] :
       {std::pair("/auth/login_account", 10),
        {"/auth/recover-password", 10},
        {"/rooms/join", 10},
        {"/auth/device", 50},
        {"/analytics/app-open", 300}}) {
    const bool is_known = std::string_view(path) == "/rooms/join";
    const auto is_heard = [&](const char* address) {
      return ask(path, guess, address, is_known ? login : "").status != 429;
    };
    int heard = 0;
    for (int time = 0; time < most + 20; ++time) heard += is_heard("1");
    EXPECT_NEAR(heard, most, 2) << path;
    EXPECT_TRUE(is_heard("2")) << path;
  }
  const Record letter = Record().set("identifier", "ana").set("mode", "request_code");
  std::set<std::string> letters;
  for (int time = 0; time < 50; ++time) {
    ask("/auth/recover-password", letter, "1", "");
    letters.insert(meeting.outbox());
  }
  EXPECT_EQ(letters.size(), 5u);
}

// Accounts cost him little. But the list of rooms, and the chat, are for everybody.
TEST_F(Attackers, gain_nothing_by_many_accounts) {
  EXPECT_TRUE(meeting.answer(ana->room->enter({.kind = RoomWish::CHAT})).entered);
  std::list<std::unique_ptr<Socket>> sockets;
  for (int number = 1; number <= 210; ++number) {
    const std::string login = log_in(format_text("{}", number));
    EXPECT_EQ(ask("/rooms/create", Record(), "1", login).status, 200);
    for (const std::string& room : {format_text("room_{}", number), std::string("global_lobby")})
      sockets.push_back(net->connect(
          {.url = "ws://x/ws/room/" + room,
           .headers = {{"Authorization", "Bearer " + login}, {"X-Forwarded-For", "1"}}}));
  }
  for (const auto& it : sockets) it->send(R"({"event": "chat_message", "payload": {"text": "compre"}})");
  meeting.play(0.5);
  const std::string& heard = *ana.net.heard;
  int lines = 0;
  for (size_t at = 0; (at = heard.find("chat_message", at)) != heard.npos; ++at) ++lines;
  EXPECT_EQ(lines, 60);
  EXPECT_TRUE(meeting.answer(ana->room->enter({.kind = RoomWish::NEW_ROOM, .name = "Sala da Ana"})).entered);
  const RoomList list = meeting.answer(ana->room->list_open_rooms());
  EXPECT_EQ(list.rooms.size(), 200u);
  EXPECT_TRUE(std::ranges::count(list.rooms, "Sala da Ana", &ListedRoom::name));
}

TEST(Nicknames, look_like_nobody_elses) {
  Meeting meeting;
  meeting.guest("Ana");
  for (const char* name :
       {"ANA",
        "1P Ana",
        "[3P] Ana",
        "Ana\u200b",
        "Ana\u2800",
        "\u0410na",
        "A\u202ena",
        "Ａｎａ",
        "1P SISTEMA",
        "Sistema\u00ad",
        "Você (1P)",
        "Bia\nAna"})
    EXPECT_FALSE(meeting.guest(name)->account->is_signed_in()) << name;
  for (const char* name : {"Ana Clara", "João_PRO", "👨‍👩‍👧 Silva", "Vocêzinha"})
    EXPECT_TRUE(meeting.guest(name)->account->is_signed_in()) << name;
}

}  // namespace
