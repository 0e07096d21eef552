/*
 * Tries the door by which players reach the server, mostly over real sockets. The first tests go
 * through a whole Meeting on wires, the next ones open a bare Door and send it raw requests and
 * frames with Wire, as rude or unlucky guests would. The door's handlers only note what happened,
 * and until() keeps calling engine::inside::receive() until the notes show what the test waits
 * for. The last test needs no wires: it checks what an outdated game is told.
 */
#include <gmock/gmock.h>

#include <thread>

#include "engine/core/runtime.h"
#include "server/meeting.h"
#include "server/wire.h"

namespace {

using testing::HasSubstr;

// The door has a thread of its own, so real time passes.
bool until(const std::function<bool()>& happened, int milliseconds = 10'000) {
  // Each round sleeps at least a millisecond, so the limit counts rounds and may take longer on a
  // busy machine.
  for (; milliseconds > 0 && !happened(); --milliseconds) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    engine::inside::receive();
  }
  // Asks once more, as the last receive() may have brought it.
  return happened();
}

struct Visitor : Living {
  const std::unique_ptr<Socket> socket;
  std::string heard;
  // Stays 0 as long as the socket has not been closed.
  int closed_with = 0;

  Visitor(Schedule& schedule, Net& net, const std::string& url, const std::string& token = "")
      : Living(schedule),
        socket(net.connect({.url = url, .headers = {{"Authorization", "Bearer " + token}}})) {
    listen(socket->received, [this](const std::string& text) { heard += text; });
    listen(socket->closed, [this](int code, const std::string&) { closed_with = code; });
  }
};

// By real sockets, without which most other tests do.
TEST(Doors, let_players_in) {
  Meeting meeting(1, Meeting::WIRES);
  Guest &ana = meeting.guest("Ana"), &bia = meeting.guest("Bia");
  EXPECT_TRUE(meeting.answer(ana->room->enter({})).entered);
  EXPECT_TRUE(meeting.answer(bia->room->enter({})).entered);
  ana->social.chat->say("Olá, Bia!");
  EXPECT_TRUE(meeting.until([&] { return bia.net.heard->find("Olá, Bia!") != std::string::npos; }));
  // Nobody calls enter() again after the line mends: the room link has to find its own way back.
  ana.net.cut();
  meeting.play(0.1);
  ana.net.mend();
  EXPECT_TRUE(meeting.until([&] { return ana->room->where() == RoomLink::IN_ROOM; }));
}

TEST(Doors, stay_shut_for_strangers) {
  Meeting meeting(1, Meeting::WIRES);
  Guest& ana = meeting.guest("Ana");
  EXPECT_TRUE(meeting.answer(ana->room->enter({})).entered);
  const std::string token = tokens_in(*ana.net.heard).at(0);

  const auto net = meeting.net();
  const auto ask = [&](const std::string& method, const std::string& path, const std::string& body) {
    return meeting.answer(net->ask({.url = meeting.address() + path, .method = method, .body = body})).status;
  };
  // A limit that is no number and parameters without a name or value must not spoil the request.
  EXPECT_EQ(ask("GET", "/leaderboard?limit=x&=&&y", ""), 200);
  // These are the usual HTTP statuses: 401 without a token, 404 for an unknown path, 400 for JSON
  // that breaks off and 413 for a body that is too large.
  EXPECT_EQ(ask("GET", "/rooms", ""), 401);
  EXPECT_EQ(ask("GET", "/etc/passwd", ""), 404);
  EXPECT_EQ(ask("POST", "/auth/login_account", "[1, 2"), 400);
  EXPECT_EQ(ask("POST", "/auth/login_account", std::string(300'000, ' ')), 413);

  Schedule schedule;
  // Drops the four letters of http and puts ws in their place, so an s after them would survive
  // and give wss. All from /api on gives way to the path of the rooms.
  std::string url = meeting.address().substr(4);
  url = "ws" + url.substr(0, url.find("/api")) + "/ws/room/";
  // The first shows no token, the second has one but no seat in that room, and the third may come
  // in but then says too much at once.
  const Own<Visitor> unknown(schedule, *net, url + "room_1"), unseated(schedule, *net, url + "room_2", token),
      long_winded(schedule, *net, url + "global_lobby", token);
  long_winded->socket->send(std::string(70'000, ' '));
  EXPECT_TRUE(meeting.until(
      [&] { return unknown->closed_with && unseated->closed_with && long_winded->closed_with; }));
  // WebSocket leaves codes from 4000 to 4999 to applications. These two repeat HTTP's 401 and 404.
  EXPECT_EQ(unknown->closed_with, 4401);
  EXPECT_EQ(unseated->closed_with, 4404);
}

TEST(Doors, wait_for_nobody_who_hangs_up_stays_says_too_much_or_does_not_listen) {
  std::vector<Door::Question> asked;
  std::vector<Door::Guest> guests;
  size_t said = 0;
  bool has_left = false;
  // Port 0 lets the system choose a free one, which door.port() then tells.
  const Door door(
      0,
      {.asked = [&](Door::Question it, const Door::Answer&) { asked.push_back(it); },
       .came =
           [&](const Door::Guest& it, const Door::Question&, const Door::Answer& reply) {
             guests.push_back(it);
             reply(200, "");
           },
       .said = [&](const Door::Guest&, const std::string&) { ++said; },
       .left = [&](const Door::Guest&) { has_left = true; }});
  {
    // Lives only to the end of this block. Its destruction hangs up, and the asker must then
    // expire though nobody has answered him.
    const Wire hasty(door.port(), {.path = "/x"});
    ASSERT_TRUE(until([&] { return !asked.empty(); }));
    EXPECT_FALSE(asked[0].asker.expired());
  }
  EXPECT_TRUE(until([&] { return asked[0].asker.expired(); }));

  // Headers that follow a body would fill the memory, or end the server.
  Wire endless(
      door.port(),
      {.method = "POST",
       .path = "/x HTTP/1.1\r\nTransfer-Encoding: chunked\r\n\r\n0\r\nx: " + std::string(100'000, 'x')});
  // The path holds line breaks and so brings headers of its own, a chunked body that ends at once
  // and a trailer of 100,000 letters. No HTTP status is 0, so the door has hung up without an
  // answer.
  EXPECT_EQ(endless.answer(10).status, 0);
  EXPECT_TRUE(endless.is_closed());

  Wire clingy(door.port(), {.method = "WS", .path = "/x"});
  ASSERT_TRUE(until([&] { return clingy.opens(0); }));
  // Emptying the list makes the next guest number 0 again. Clingy never hangs up himself, yet the
  // door must report that he has left.
  std::exchange(guests, {})[0]->close(Goodbye::NORMAL, "");
  EXPECT_TRUE(until([&] { return has_left; }));
  has_left = false;

  Wire lout(door.port(), {.method = "WS", .path = "/x"});
  ASSERT_TRUE(until([&] { return lout.opens(0); }));
  const std::string frame(0xf000, ' ');
  for (int time = 0; time < 30; ++time) lout.say(frame);
  // The result does not matter. This only gives a 26th frame time to come through, so that the
  // limit below means something.
  until([&] { return said > 25; }, 200);
  EXPECT_GT(said, 0u);
  EXPECT_LE(said, 25u);
  // The lout reads nothing, so what is sent to him piles up. The door has to drop him before 1000
  // frames of 61,440 bytes have gone out.
  for (int time = 0; time < 1000 && !has_left; ++time) {
    guests[0]->send(frame);
    until([&] { return has_left; }, 1);
  }
  EXPECT_TRUE(has_left);
}

// Pings and empty parts cost the door time, too, and there may be no end of them.
TEST(Doors, lose_no_time_by_pings_and_empty_parts) {
  size_t said = 0, left = 0;
  const Door door(
      0,
      {.asked = [](const Door::Question&, const Door::Answer&) {},
       .came = [](const Door::Guest&, const Door::Question&, const Door::Answer& reply) { reply(200, ""); },
       .said = [&](const Door::Guest&, const std::string&) { ++said; },
       .left = [&](const Door::Guest&) { ++left; }});
  Wire pinging(door.port(), {.method = "WS", .path = "/x"}),
      parted(door.port(), {.method = "WS", .path = "/x"});
  ASSERT_TRUE(until([&] { return pinging.opens(0) && parted.opens(0); }));
  // However many empty parts lie between, the message must arrive, and as one.
  parted.say("Wo", Wire::FIRST_PART);
  for (int part = 0; part < 100; ++part) parted.say("", Wire::NEXT_PART);
  parted.say("rd", Wire::LAST_PART);
  EXPECT_TRUE(until([&] { return said == 1; }));
  for (int time = 0; time < 100; ++time) pinging.say("", Wire::PING);
  // Exactly one: a hundred pings in a row cost the pinging guest his place, while the one with 102
  // parts stays.
  EXPECT_TRUE(until([&] { return left == 1; }));

  parted.say("", Wire::FIRST_PART);
  for (int part = 0; part < 30'000; ++part) parted.say("", Wire::NEXT_PART);
  parted.say("", Wire::LAST_PART);
  // Waits out all 300 rounds, since nothing may arrive.
  EXPECT_FALSE(until([&] { return said > 1; }, 300));
}

// His phone has answered pings every few seconds while others talked.
TEST(Doors, hear_at_once_whoever_has_only_listened_for_long) {
  std::string heard;
  const Door door(
      0,
      {.asked = [](const Door::Question&, const Door::Answer&) {},
       .came = [](const Door::Guest&, const Door::Question&, const Door::Answer& reply) { reply(200, ""); },
       .said = [&](const Door::Guest&, const std::string& frame) { heard = frame; },
       .left = [](const Door::Guest&) {}});
  Wire guest(door.port(), {.method = "WS", .path = "/x"});
  ASSERT_TRUE(until([&] { return guest.opens(0); }));
  // The pause keeps the frames from reaching the door in one piece.
  const auto say = [&](const char* text, Wire::Kind kind) {  // alone, as if it came much later
    guest.say(text, kind);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  };
  say("Wo", Wire::FIRST_PART);  // almost as many parts as may be
  for (int part = 0; part < 125; ++part) say("", Wire::NEXT_PART);
  // WebSocket allows control frames between the parts of a message, so these must neither break up
  // the word nor delay it.
  for (int time = 0; time < 18; ++time) say("", Wire::PONG);
  say("rd", Wire::LAST_PART);
  EXPECT_TRUE(until([&] { return heard == "Word"; }, 1000));
}

TEST(Doors, let_whoever_asks_for_much_wait_though_he_hangs_up) {
  std::vector<Door::Answer> replies;
  const Door door(
      0,
      {.asked = [&](const Door::Question&, const Door::Answer& reply) { replies.push_back(reply); },
       .came = [](const Door::Guest&, const Door::Question&, const Door::Answer&) {},
       .said = [](const Door::Guest&, const std::string&) {},
       .left = [](const Door::Guest&) {}});
  // Hangs up on return and tells how many seconds the door took to pass the question on. The loop
  // does not sleep, which would blur the measure.
  const auto ask = [&] {
    const Wire hasty(door.port(), {.path = "/x"});
    const auto begin = std::chrono::steady_clock::now();
    for (const size_t before = replies.size(); replies.size() == before;) engine::inside::receive();
    return std::chrono::duration<Seconds>(std::chrono::steady_clock::now() - begin).count();
  };
  ask();
  std::this_thread::sleep_for(std::chrono::milliseconds(100));  // until the door knows that he has gone
  // Three megabytes for somebody who has gone. They still count against him, so his next question
  // has to wait for more than a second.
  replies[0](200, std::string(3 << 20, ' '));
  EXPECT_GT(ask(), 1);
}

TEST(Doors, tell_old_games_to_update) {
  Meeting meeting;
  meeting.settings.least_version = "9.0.0";
  // The version is set before the restart, and the guest comes only after it, so she meets a
  // server that already asks for 9.0.0.
  meeting.restart_server();
  Guest& ana = meeting.guest();
  EXPECT_TRUE(meeting.until([&] { return ana.net.heard->find("9.0.0") != std::string::npos; }));
  const AccountAnswer answer = meeting.answer(ana->account->login_account({"ana", "segredo"}));
  EXPECT_THAT(answer.text, HasSubstr("Atualize"));
}

}  // namespace
