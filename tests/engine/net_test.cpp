/*
 * Runs the wired net against small servers on this machine, whose lambdas play the other side in
 * raw bytes or in frames. A test starts a server, lets a Caller or a Talker hold a request or a
 * socket, and turns the Schedule by hand until something has been noted. The servers block while
 * the test goes on, so they run beside it, and the counters they share with it are atomic. Game
 * time stands still unless a test turns it, which two tests use to leave news undelivered.
 */
#include <gmock/gmock.h>

#include <atomic>

#include "engine/net/wired_net.h"
#include "local_server.h"

using local::Peer;
using local::Server;
using testing::ElementsAre;

namespace {

const local::Certificate& trusted() {
  static const local::Certificate it("localhost");
  return it;
}

// Keeps the outcome of a request: ask waits in its task and fills reply once the net has an
// answer, so an empty reply means that nothing has come yet. A later answer overwrites an earlier
// one.
class Caller : public Living {
 public:
  Caller(Schedule& time, Net& net) : Living(time), _net(net) {}
  Task ask(Request request) { reply = co_await _net.ask(request); }
  std::optional<Reply> reply;

 private:
  Net& _net;
};

// Keeps a socket and notes what it tells.
class Talker : public Living {
 public:
  // The listeners are added after connect has returned, so connect must not tell its news from
  // within. Even for an address it refuses, the closing has to come later, or told would stay
  // empty.
  Talker(Schedule& time, Net& net, Request request) : Living(time), socket(net.connect(request)) {
    listen(socket->opened, [this] { told.push_back("opened"); });
    // Keeps 80 bytes at most: after "you said ", which takes 9, there is room for 71 of the 60,000
    // that a test below sends.
    listen(socket->received, [this](const std::string& text) { told.push_back(text.substr(0, 80)); });
    listen(socket->closed, [this](int code, const std::string& reason) {
      told.push_back("closed " + std::to_string(code));
      this->reason = reason;
    });
  }
  bool over() const { return !told.empty() && told.back().starts_with("closed"); }
  std::unique_ptr<Socket> socket;
  std::vector<std::string> told;
  std::string reason;
};

struct Network : testing::Test {
  Schedule time;
  std::unique_ptr<Net> net = make_net(trusted().authority);

  // Each round moves game time by a 60th of a second, about 17 ms, but sleeps for just 2 ms, so
  // game time can run about eight times as fast as the clock.
  void pass(double real_seconds) {
    for (int i = 0; i * 0.002 < real_seconds; ++i) {
      time.advance(1 / 60.0);
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
  }
  // Gives up after 10,000 rounds of one frame and 2 ms each, so after at least 20 seconds. The
  // condition is asked many times and must not change what it looks at.
  [[nodiscard]] bool eventually(const std::function<bool()>& what) {
    for (int i = 0; i < 10'000 && !what(); ++i) pass(0.002);
    return what();
  }
};

// One exchange and what should come of it. The defaults, status 0 and an empty body, are what a
// failed request must show; the address is filled in later.
struct Case {
  const char* what;
  std::function<void(Peer&)> serve;
  Reply::Outcome outcome;
  int status = 0;
  std::string body = {};
  Request request = {};
};

// Each has a server of its own, and all go on at once.
void expect_replies(Network& test, const std::vector<Case>& cases) {
  std::vector<std::unique_ptr<Server>> servers;
  std::vector<Own<Caller>> callers;
  for (Case it : cases) {
    servers.push_back(std::make_unique<Server>(it.serve));
    callers.emplace_back(test.time, *test.net);
    it.request.url = servers.back()->address("http");
    callers.back()->ask(it.request);
  }
  // Waiting for one caller turns the schedule for all of them, so the time-outs of several cases
  // overlap instead of adding up.
  for (size_t i = 0; i < cases.size(); ++i) {
    SCOPED_TRACE(cases[i].what);
    ASSERT_TRUE(test.eventually([&] { return callers[i]->reply.has_value(); }));
    const Reply& reply = *callers[i]->reply;
    EXPECT_EQ(reply.outcome, cases[i].outcome) << reply.trouble;
    EXPECT_EQ(reply.status, cases[i].status);
    EXPECT_EQ(reply.body, cases[i].body);
    EXPECT_EQ(reply.trouble.empty(), reply.outcome == Reply::ARRIVED);
  }
}

// Arrived means a whole reply, not a friendly one: 404 and 302 keep their status, and the redirect
// is not followed. The chunks "one" and "two" come back as one body, and the interim 103 is passed
// over for the 200 behind it.
TEST_F(Network, brings_what_the_server_says_whatever_it_says) {
  const auto says = [](const std::string& bytes) {
    return [bytes](Peer& peer) { peer.read_head(), peer.write(bytes); };
  };
  expect_replies(
      *this,
      {
          {"a reply", says("HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nhi"), Reply::ARRIVED, 200, "hi"},
          {"an error with a text",
           says("HTTP/1.1 404 No\r\nContent-Length: 4\r\n\r\ngone"),
           Reply::ARRIVED,
           404,
           "gone"},
          {"a redirect",
           says("HTTP/1.1 302 Go\r\nLocation: http://localhost:1/\r\nContent-Length: 0\r\n\r\n"),
           Reply::ARRIVED,
           302},
          {"pieces",
           says("HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n3\r\none\r\n3\r\ntwo\r\n0\r\n\r\n"),
           Reply::ARRIVED,
           200,
           "onetwo"},
          {"no length", says("HTTP/1.0 200 OK\r\n\r\nuntil the end"), Reply::ARRIVED, 200, "until the end"},
          {"patience first",
           says("HTTP/1.1 103 Soon\r\n\r\nHTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nhi"),
           Reply::ARRIVED,
           200,
           "hi"},
      });
}

TEST_F(Network, says_what_went_wrong) {
  // The loop has no way out of its own; it ends when a write throws because the other side has
  // hung up.
  const auto endless = [](const std::string& begin, const std::string& more) {
    return [begin, more](Peer& peer) {
      peer.read_head(), peer.write(begin);
      while (true) peer.write(more);
    };
  };
  const std::string good = "HTTP/1.1 200 OK\r\n", line = "X-More: " + std::string(1000, 'x') + "\r\n";
  const auto says = [](const std::string& bytes) {
    return [bytes](Peer& peer) { peer.read_head(), peer.write(bytes); };
  };
  // One byte every 20 ms would need about 200 seconds for the promised 9999. Bytes keep coming, so
  // the time-out shows that patience covers the whole reply and not the gap between two bytes.
  const auto drips = [](Peer& peer) {
    peer.read_head(), peer.write("HTTP/1.1 200 OK\r\nContent-Length: 9999\r\n\r\n");
    while (true) peer.write("x"), std::this_thread::sleep_for(std::chrono::milliseconds(20));
  };
  const Request hurried = {.patience = 0.3};
  // The 3,000,000,000 bytes are refused for the promise alone, as none of them is sent. Six bytes
  // against a limit of five fail too, with status 0 although the server said 200.
  expect_replies(
      *this,
      {
          {"silence", [](Peer& peer) { peer.wait_until_gone(); }, Reply::TIMED_OUT, 0, "", hurried},
          {"a drop at a time", drips, Reply::TIMED_OUT, 0, "", hurried},
          {"a long reply is promised", says(good + "Content-Length: 3000000000\r\n\r\n"), Reply::TOO_LONG},
          {"a reply without end", endless(good + "\r\n", std::string(10'000, 'x')), Reply::TOO_LONG},
          {"headers without end", endless(good, line), Reply::TOO_LONG},
          {"just above the limit",
           says(good + "Content-Length: 6\r\n\r\n123456"),
           Reply::TOO_LONG,
           0,
           "",
           {.most_bytes = 5}},
          {"half a reply", says(good + "Content-Length: 100\r\n\r\nhalf"), Reply::BROKEN},
          {"half a header", says(good + "Content-Le"), Reply::BROKEN},
          {"garbage", says("\x16\x03 no HTTP at all\r\n\r\n"), Reply::BROKEN},
          {"nothing", [](Peer&) {}, Reply::BROKEN},
      });
}

TEST_F(Network, sends_what_it_was_given_and_refuses_what_could_smuggle) {
  Server echo([](Peer& peer) { peer.answer(200, peer.read_head() + peer.read(4)); });
  const Own<Caller> caller(time, *net);
  caller->ask({echo.address("http", "/a?b=" + in_url("São & Cia")), "PUT", "body", {{"X-Token", "secret"}}});
  ASSERT_TRUE(eventually([&] { return caller->reply.has_value(); }));
  using testing::HasSubstr;
  EXPECT_THAT(caller->reply->body, testing::StartsWith("PUT /a?b=S%C3%A3o%20%26%20Cia HTTP/1.1\r\n"));
  EXPECT_THAT(
      caller->reply->body,
      testing::AllOf(HasSubstr("X-Token: secret\r\n"), testing::EndsWith("\r\n\r\nbody")));

  const std::string url = echo.address("http");
  // Line breaks in the address or in a header's value, a space in the method and a colon in a
  // header's name would change how the request is split. These must be refused, not repaired, and
  // so must a scheme like ftp.
  for (const Request& wrong :
       {Request{url + "\r\nX: y"},
        {"ftp://localhost/"},
        {url, "GET /x"},
        {url, "GET", "", {{"A", "b\r\nC: d"}}},
        {url, "GET", "", {{"A:", "b"}}}}) {
    // Without this the wait below would see the previous reply and end at once.
    caller->reply.reset();
    caller->ask(wrong);
    ASSERT_TRUE(eventually([&] { return caller->reply.has_value(); }));
    EXPECT_EQ(caller->reply->outcome, Reply::REFUSED) << wrong.url;
  }
}

TEST_F(Network, reaches_nobody_where_nobody_is) {
  std::string abandoned;
  {
    // The server lives until the end of this statement, so its address has a real port where
    // nobody listens any more.
    abandoned = Server([](Peer&) {}).address("http");
  }
  const Own<Caller> to_port(time, *net), to_name(time, *net);
  to_port->ask({abandoned});
  to_name->ask({.url = "http://nobody.invalid/", .patience = 0.5});
  ASSERT_TRUE(eventually([&] { return to_port->reply && to_name->reply; }));
  EXPECT_EQ(to_port->reply->outcome, Reply::UNREACHABLE);
  EXPECT_THAT(
      to_name->reply->outcome,
      testing::AnyOf(Reply::UNREACHABLE, Reply::TIMED_OUT));  // as the system's look-up likes
}

TEST_F(Network, trusts_only_the_right_certificate) {
  // Each of the three differs from the trusted one in a single point: the host, an authority that
  // known leaves out, or a term that has run out.
  const local::Certificate other_host("example.org"), stranger("localhost"), old("localhost", -1);
  // The authority of all but the stranger is known.
  const auto known = make_net(trusted().authority + other_host.authority + old.authority);
  // Answers 200 even to a request for a socket, so the talker ends with a closing under the right
  // certificate too.
  const auto serve = [](Peer& peer) { peer.answer(200, "hi"), peer.wait_until_gone(); };
  const struct {
    const char* what;
    const local::Certificate* certificate;
    Reply::Outcome outcome;
  } cases[] = {
      {"the right one", &trusted(), Reply::ARRIVED},
      {"another host's", &other_host, Reply::UNTRUSTED},
      {"nobody knows who signed", &stranger, Reply::UNTRUSTED},
      {"run out", &old, Reply::UNTRUSTED},
      {"none at all", nullptr, Reply::BROKEN},
  };
  for (const auto& it : cases) {
    SCOPED_TRACE(it.what);
    const Server server(serve, it.certificate);
    const Own<Caller> caller(time, *known);
    caller->ask({server.address("https")});
    const Own<Talker> talker(time, *known, Request{server.address("wss")});
    ASSERT_TRUE(eventually([&] { return caller->reply && talker->over(); }));
    EXPECT_EQ(caller->reply->outcome, it.outcome) << caller->reply->trouble;
    if (it.outcome == Reply::UNTRUSTED) EXPECT_EQ(talker->reason, caller->reply->trouble);
  }
}

TEST_F(Network, wants_a_certificate_for_the_very_name_it_called) {
  const Server server([](Peer& peer) { peer.answer(200, "hi"), peer.wait_until_gone(); }, &trusted());
  const std::string address = server.address("https");
  for (const std::string host : {"127.0.0.1", "127.1"}) {  // both lead there; the second is no proper address
    const Own<Caller> caller(time, *net);
    caller->ask({"https://" + host + address.substr(address.rfind(':'))});
    ASSERT_TRUE(eventually([&] { return caller->reply.has_value(); }));
    EXPECT_EQ(caller->reply->outcome, Reply::UNTRUSTED) << host;
  }
}

TEST_F(Network, asks_many_at_once_and_mixes_nothing_up) {
  constexpr int MANY = 40;
  std::atomic<int> waiting = 0;
  // No request is answered before all 40 have arrived, so a net that sent them one after the other
  // would never finish.
  const Server server([&](Peer& peer) {
    const std::string head = peer.read_head();
    ++waiting;
    while (waiting < MANY) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    // Cuts the path out of the first line: in "GET /7 HTTP/1.1" the text " HTTP" begins at 6, so
    // two characters from 4 on give "/7".
    peer.answer(200, head.substr(4, head.find(" HTTP") - 4));
  });
  std::vector<Own<Caller>> callers;
  for (int i = 0; i < MANY; ++i) {
    callers.emplace_back(time, *net);
    callers.back()->ask({server.address("http", "/" + std::to_string(i))});
  }
  const bool all = eventually(
      [&] { return std::ranges::all_of(callers, [](auto& it) { return it->reply.has_value(); }); });
  // Releases the servers' loops when some requests never came; ASSERT_TRUE may leave the test, and
  // they would wait for ever.
  waiting = MANY;
  ASSERT_TRUE(all);
  for (int i = 0; i < MANY; ++i) EXPECT_EQ(callers[size_t(i)]->reply->body, "/" + std::to_string(i));
}

// Each takes one of the files that the system lets the game open, and saves need some too.
TEST_F(Network, lets_the_hundredth_request_wait_but_not_beyond_its_time) {
  std::atomic<int> connected = 0;
  std::atomic<bool> open = false;
  const Server server([&](Peer& peer) {
    peer.read_head();
    ++connected;
    while (!open) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    peer.answer(200, "");
  });
  std::vector<Own<Caller>> callers;
  // The server holds all of them until open is set, so connected counts how many the net lets
  // through at once.
  for (int i = 0; i < 100; ++i) {
    callers.emplace_back(time, *net);
    callers.back()->ask({server.address("http")});
  }
  pass(0.02);
  const Own<Caller> hurried(time, *net);
  hurried->ask({.url = server.address("http"), .patience = 0.3});
  // Expects instead of asserting: leaving here would keep open false and the servers in their
  // loops.
  EXPECT_TRUE(eventually([&] { return hurried->reply.has_value(); }));
  EXPECT_LT(connected, 70);
  open = true;
  ASSERT_TRUE(eventually(
      [&] { return std::ranges::all_of(callers, [](auto& it) { return it->reply.has_value(); }); }));
  EXPECT_EQ(hurried->reply->outcome, Reply::TIMED_OUT);
  for (const auto& it : callers) EXPECT_EQ(it->reply->outcome, Reply::ARRIVED);
}

TEST_F(Network, hangs_up_when_the_owner_of_a_request_has_gone) {
  std::atomic<int> asked = 0, left = 0;
  const Server server([&](Peer& peer) {
    peer.read_head();
    ++asked;
    try {
      peer.wait_until_gone();
    } catch (const boost::system::system_error&) {
      ++left;
    }
  });
  Maybe<Caller> caller;
  caller.make(time, *net).ask({server.address("http")});
  ASSERT_TRUE(eventually([&] { return asked == 1; }));
  EXPECT_EQ(left, 0);
  caller.drop();
  EXPECT_TRUE(eventually([&] { return left == 1; }));
}

TEST_F(Network, forgets_a_reply_that_comes_after_its_owner) {
  std::atomic<bool> served = false;
  const Server server([&](Peer& peer) { peer.read_head(), peer.answer(200, "late"), served = true; });
  Maybe<Caller> caller;
  caller.make(time, *net).ask({server.address("http")});
  // Sleeps without turning the schedule, so the reply can come over the line but does not reach
  // its caller yet.
  for (int i = 0; i < 10'000 && !served; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  ASSERT_TRUE(served);
  std::this_thread::sleep_for(std::chrono::milliseconds(30));  // it lies ready for the next frame now
  caller.drop();
  // These frames would deliver the late reply. Nothing is left to compare; a delivery to the gone
  // caller might show as a crash.
  pass(0.01);
}

TEST_F(Network, can_end_in_the_middle_of_everything) {
  const Server server([](Peer& peer) { peer.wait_until_gone(); });
  const Own<Caller> caller(time, *net);
  caller->ask({server.address("http")});
  caller->ask({server.address("https")});
  const Own<Talker> talker(time, *net, Request{server.address("ws")});
  pass(0.02);
  const auto begin = std::chrono::steady_clock::now();
  // The socket goes before the net that made it, but the caller's two requests are still under way
  // when the net goes. The caller keeps a reference to that net and must not ask again.
  talker->socket.reset();
  net.reset();
  EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(2));
  pass(0.01);
  EXPECT_FALSE(caller->reply);
}

TEST_F(Network, talks_over_several_sockets) {
  const auto serve = [](Peer& peer) {
    const std::string head = peer.open_socket(), name = "X-Seat: ";
    peer.say(Peer::TEXT, "seat " + head.substr(head.find(name) + name.size(), 1));
    const std::string heard = peer.hear().second;
    peer.say(Peer::TEXT, "you said " + heard);
    peer.say_close(4001, "sala cheia");
    peer.wait_until_gone();
  };
  const Server plain(serve), encrypted(serve, &trusted());
  const Own<Talker> one(time, *net, Request{.url = plain.address("ws"), .headers = {{"X-Seat", "1"}}});
  const Own<Talker> two(time, *net, Request{.url = encrypted.address("wss"), .headers = {{"X-Seat", "2"}}});
  one->socket->send("ação");  // before it's open
  two->socket->send(std::string(60'000, 'x'));
  ASSERT_TRUE(eventually([&] { return one->over() && two->over(); }));
  EXPECT_THAT(one->told, ElementsAre("opened", "seat 1", "you said ação", "closed 4001"));
  EXPECT_THAT(two->told, ElementsAre("opened", "seat 2", "you said " + std::string(71, 'x'), "closed 4001"));
  EXPECT_EQ(one->reason, "sala cheia");
}

TEST_F(Network, tells_once_that_a_socket_has_closed_whatever_happened) {
  const Request hurried = {.patience = 0.3}, small = {.most_bytes = 1000};
  const auto says = [](const std::string& bytes) {
    return [bytes](Peer& peer) { peer.open_socket(), peer.write(bytes), peer.wait_until_gone(); };
  };
  const auto silent = [](Peer& peer) { peer.wait_until_gone(); };
  // 1005 and 1006 are never sent on the line: they tell of a closing without a code and of a
  // connection that failed. One that never opened gives 1006 without "opened". The message that is
  // too long gets no further than its first four bytes, so its announced length ends it, not a
  // count of what came.
  const struct {
    const char* what;
    std::function<void(Peer&)> serve;
    std::vector<std::string> told;
    Request request = {};
  } cases[] = {
      {"the line breaks", [](Peer& peer) { peer.open_socket(); }, {"opened", "closed 1006"}},
      {"it breaks in the middle of a message",
       [](Peer& peer) { peer.open_socket(), peer.write({char(0x81), 100, 'h', 'a'}); },
       {"opened", "closed 1006"}},
      {"no code", says({char(0x88), 0}), {"opened", "closed 1005"}},
      {"turned away", [](Peer& peer) { peer.read_head(), peer.answer(403, "no"); }, {"closed 1006"}},
      {"no HTTP", [](Peer& peer) { peer.write("garbage\r\n\r\n"), peer.wait_until_gone(); }, {"closed 1006"}},
      {"silence from the start", silent, {"closed 1006"}, hurried},
      {"silence later", says(""), {"opened", "closed 1006"}, {.silence = 0.3}},
      {"a message too long", says({char(0x81), 126, 4, 0}), {"opened", "closed 1009"}, small},
      {"one of four exabytes", says({char(0x81), 127, 0x40, 0, 0, 0, 0, 0, 0, 0}), {"opened", "closed 1009"}},
      {"wrong frames", says({char(0x83), 0}), {"opened", "closed 1006"}},
  };
  std::vector<std::unique_ptr<Server>> servers;
  std::vector<Own<Talker>> talkers;
  for (const auto& it : cases) {
    servers.push_back(std::make_unique<Server>(it.serve));
    Request request = it.request;
    request.url = servers.back()->address("ws");
    talkers.emplace_back(time, *net, request);
  }
  const Own<Talker> lost(time, *net, Request{"ws://local host/"});
  ASSERT_TRUE(eventually(
      [&] { return lost->over() && std::ranges::all_of(talkers, [](auto& it) { return it->over(); }); }));
  // A few frames more, in which a second closing would show up in told.
  pass(0.03);
  for (size_t i = 0; i < talkers.size(); ++i) EXPECT_EQ(talkers[i]->told, cases[i].told) << cases[i].what;
  EXPECT_THAT(lost->told, ElementsAre("closed 1006"));
  // Index 3 is the case that is turned away, so a new case before it moves this number.
  EXPECT_EQ(talkers[3]->reason, "the server answered 403");
}

TEST_F(Network, closes_politely_and_without_waiting_for_a_dead_peer) {
  std::vector<std::string> heard;
  const Server polite([&](Peer& peer) {
    peer.open_socket();
    heard.push_back(peer.hear().second);
    heard.push_back(peer.hear().second);
    peer.say(Peer::CLOSE, heard.back());
  });
  const Server dead([](Peer& peer) { peer.open_socket(), peer.wait_until_gone(); });
  const Own<Talker> one(time, *net, Request{polite.address("ws")});
  const Own<Talker> two(time, *net, Request{.url = dead.address("ws"), .silence = 0.3});
  const Own<Talker> early(time, *net, Request{dead.address("ws")});
  early->socket->close(4000);
  ASSERT_TRUE(eventually([&] { return one->told.size() == 1 && two->told.size() == 1; }));
  // Words sent before close still arrive, those sent after it are dropped, as heard shows for the
  // polite server. Both talkers are told their own code, whether the peer answers or not.
  for (auto* it : {&one, &two}) {
    (*it)->socket->send("last words");
    (*it)->socket->close(4000, "até " + std::string(200, 'x'));  // a reason has room for 123 bytes
    (*it)->socket->send("too late");
  }
  ASSERT_TRUE(eventually([&] { return one->over() && two->over() && early->over(); }));
  EXPECT_THAT(early->told, ElementsAre("closed 4000"));
  EXPECT_THAT(one->told, ElementsAre("opened", "closed 4000"));
  EXPECT_THAT(two->told, ElementsAre("opened", "closed 4000"));
  // The closing holds its code in two bytes, 15 * 256 + 160 = 4000, and then the reason. "até "
  // takes 5 of the 123 bytes, which leaves room for 118 of the 200 x. The literal is split because
  // the a of "até" would otherwise join the hexadecimal escape.
  EXPECT_THAT(
      heard,
      ElementsAre(
          "last words",
          "\x0f\xa0"
          "até " +
              std::string(118, 'x')));
}

TEST_F(Network, lets_a_socket_be_dropped_in_its_own_signals) {
  std::atomic<int> left = 0;
  const Server server([&](Peer& peer) {
    peer.open_socket();
    peer.say(Peer::TEXT, "one"), peer.say(Peer::TEXT, "two");
    if (peer.hear().first == Peer::CLOSE) ++left;
  });
  const Own<Talker> one(time, *net, Request{server.address("ws")}),
      two(time, *net, Request{server.address("ws")});
  // Destroys a socket inside the very signal that it is sending. The talkers still note that piece
  // of news, but the "two" that the server has sent as well must not reach them any more.
  struct Dropper : Living {
    Dropper(Schedule& time, Talker& one, Talker& two) : Living(time) {
      listen(one.socket->opened, [&one] { one.socket.reset(); });
      listen(two.socket->received, [&two](const std::string&) { two.socket.reset(); });
    }
  };
  const Own<Dropper> dropper(time, *one, *two);
  ASSERT_TRUE(eventually([&] { return left == 2; }));
  EXPECT_THAT(one->told, ElementsAre("opened"));
  EXPECT_THAT(two->told, ElementsAre("opened", "one"));
}

TEST_F(Network, slows_a_flood_down_while_nobody_listens) {
  std::atomic<size_t> sent = 0;
  const Server server([&](Peer& peer) {
    for (peer.open_socket(); sent < 100'000'000; sent += 60'000)
      peer.say(Peer::TEXT, std::string(60'000, 'x'));
  });
  const Own<Talker> talker(time, *net, Request{.url = server.address("ws"), .most_bytes = 60'000});
  // The loop below starts with before at 0, so it would end at once if nothing had been sent yet.
  ASSERT_TRUE(eventually([&] { return sent > 0; }));
  // Game time stands still here, so no message is delivered. The same count in two looks 100 ms
  // apart means that the server is stuck.
  for (size_t before = 0; sent != before;) {
    before = sent;
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
  }
  EXPECT_LT(sent, 50'000'000);  // most of it lies in the system's buffers
  // Once frames go on, the messages held back must come after all. Each has exactly the 60,000
  // bytes allowed.
  EXPECT_TRUE(eventually([&] { return talker->told.size() > 50; }));
}

}  // namespace
