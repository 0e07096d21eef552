/*
 * Tries out a net that needs no server: it answers by address, and a test plays the far end of
 * each socket through net.peers. Answers wait for the Schedule, so a test advances time before it
 * looks at what the Lobby or the Caller has noted. The limits on time, length and address hold
 * here too.
 */
#include "engine/net/scripted_net.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

// What a screen might do with the network.
class Lobby : public Living {
 public:
  Lobby(Schedule& time, Net& net) : Living(time), _net(net) {}
  Task load(std::string url) {
    const Reply reply = co_await _net.ask({url});
    notes.push_back(reply.outcome == Reply::ARRIVED ? reply.body : "offline");
  }
  void join() {
    _socket = _net.connect({"wss://example.org/room"});
    listen(_socket->opened, [this] { _socket->send("hello"); });
    listen(_socket->received, [this](const std::string& text) {
      notes.push_back(text);
      if (text == "full") _socket->close(4000, "full");
    });
    listen(_socket->closed, [this](int code, const std::string&) {
      notes.push_back(std::to_string(code));
      // Destroys the socket inside its own signal, so nothing may use it after this.
      _socket.reset();
    });
  }
  std::vector<std::string> notes;

 private:
  Net& _net;
  std::unique_ptr<Socket> _socket;
};

struct ScriptedNetwork : testing::Test {
  Schedule time;
  ScriptedNet net{time};
  Maybe<Lobby> lobby;
  ScriptedNetwork() { lobby.make(time, net); }
};

TEST_F(ScriptedNetwork, answers_by_address_after_a_delay) {
  net.answer("https://example.org/", {Reply::ARRIVED, 200, "rooms"});
  net.answer(
      "https://example.org/slow",
      [](const Request& it) { return Reply{Reply::ARRIVED, 200, it.url.substr(24)}; },
      2);
  for (const char* url : {"https://example.org/slow?1", "https://example.org/rooms", "https://nobody.org/"})
    lobby.get()->load(url);
  EXPECT_THAT(lobby.get()->notes, ElementsAre());
  time.advance(0.1);
  EXPECT_THAT(lobby.get()->notes, ElementsAre("rooms", "offline"));
  time.advance(2);
  EXPECT_THAT(lobby.get()->notes, ElementsAre("rooms", "offline", "?1"));
  EXPECT_EQ(net.asked.size(), 3u);
}

TEST_F(ScriptedNetwork, keeps_the_limits_that_the_real_one_keeps) {
  struct Caller : Living {
    Net& net;
    std::vector<Reply::Outcome> outcomes = {};
    Caller(Schedule& time, Net& net) : Living(time), net(net) {}
    Task ask(Request request) { outcomes.push_back((co_await net.ask(std::move(request))).outcome); }
  };
  const std::string url = "https://example.org/";
  net.answer(url, {Reply::ARRIVED, 200, "a long reply"}, 5);
  const Own<Caller> caller(time, net);
  // Outcomes are kept in the order in which the requests end, not in which they are asked: the
  // refused one first, the impatient one at 2 seconds, the two others at 5.
  for (const Request& request :
       {Request{url}, {.url = url, .patience = 2}, {.url = url, .most_bytes = 5}, {"example.org"}})
    caller->ask(request);
  lobby.get()->join();
  for (int second = 0; second < 11; ++second) time.advance(1);
  EXPECT_THAT(
      caller->outcomes, ElementsAre(Reply::REFUSED, Reply::TIMED_OUT, Reply::ARRIVED, Reply::TOO_LONG));
  EXPECT_THAT(lobby.get()->notes, ElementsAre("1006")) << "nobody opened the socket";
}

TEST_F(ScriptedNetwork, lets_a_test_speak_through_sockets) {
  lobby.get()->join();
  auto& peer = *net.peers.at(0);
  peer.open();
  EXPECT_THAT(peer.heard, ElementsAre("hello"));
  peer.say("full");
  EXPECT_TRUE(peer.left);
  time.advance(0.1);
  EXPECT_THAT(lobby.get()->notes, ElementsAre("full", "4000"));

  lobby.get()->join();
  net.peers.at(1)->close();
  // The second close must change nothing: a single 1006 is noted.
  net.peers.at(1)->close();
  EXPECT_THAT(lobby.get()->notes, ElementsAre("full", "4000", "1006"));

  lobby.get()->join();
  lobby.get()->load("https://example.org/");
  // The lobby goes with a request and a socket under way. What the peer and the schedule bring
  // afterwards finds no listener and must not touch what is gone.
  lobby.drop();
  EXPECT_TRUE(net.peers.at(2)->left);
  net.peers.at(2)->say("anybody?");
  time.advance(1);
}

}  // namespace
