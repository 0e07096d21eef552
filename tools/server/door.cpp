#include "server/door.h"

#include <netinet/tcp.h>

#include <boost/asio/as_tuple.hpp>
#include <boost/asio/awaitable.hpp>
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>
#include <deque>
#include <optional>
#include <set>
#include <thread>

#include "engine/core/inside.h"
#include "engine/core/life.h"
#include "engine/core/system/system.h"
#include "server/limits.h"

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
namespace websocket = beast::websocket;
using asio::use_awaitable;
using asio::ip::tcp;
using boost::system::error_code;

constexpr int MOST_HEADER_BYTES = 8 << 10, MOST_BODY_BYTES = 256 << 10, MOST_FRAME_BYTES = 64 << 10;
constexpr size_t MOST_UNSENT_BYTES = 256 << 20;   // for all who take none any more
constexpr size_t PARTS = 256;                     // of what is left of that, a socket may have one
constexpr int MOST_ON_ITS_WAY = 32 << 10;         // for one who may not listen, beside that
constexpr int MOST_UNREAD = 16 << 10;             // of what he says while he has to wait
constexpr size_t ALWAYS_UNSENT_BYTES = 64 << 10;  // also if others listen to nothing
constexpr int MOST_FIELDS = 60;                   // of a header: thousands would fit in, and take long
constexpr size_t A_PIECE = 500;                   // bytes: to take in fewer is no quicker
constexpr int VALUES_A_KB = 100;                  // that cost as much to read
constexpr Seconds A_WORD_TAKES = 6e-5;            // as a KB does, or VALUES_A_KB
constexpr int ANSWERED_BYTES = 8 << 10;           // that cost as much as a question
constexpr int MOST_FROM_ONE = 2000;               // connections of one address at once
constexpr int MOST_UNFINISHED = 500;              // of its questions: the more, the less patience
constexpr int MOST_AT_ONCE = 50;                  // that are let in before others are served
constexpr auto PATIENCE = std::chrono::seconds(30), SILENCE = std::chrono::seconds(10);
constexpr Seconds LONGEST_WAIT = 7;  // for a question to be heard. A little later, a phone has given up
constexpr int MOST_WAITING = 4000;   // for that, each with a socket
constexpr size_t MOST_KNOWN = 100'000;

// How much a socket may still bring until something whole has come: after that, a byte a second. Each
// piece takes a turn of the door's thread, however short it is, and of empty ones nobody else would hear.
class Intake {
 public:
  Intake() { expect(MOST_HEADER_BYTES); }
  size_t expect(size_t bytes) {  // returns what the last whole took
    const size_t took = _most - _left;
    _most = _left = 2 * bytes + 10 * A_PIECE;
    return took;
  }
  void give_back(size_t bytes) { _left = std::min(_most, _left + bytes + A_PIECE); }

 private:
  friend beast::rate_policy_access;
  size_t available_read_bytes() const { return _left; }
  size_t available_write_bytes() const { return SIZE_MAX; }
  void transfer_read_bytes(size_t bytes) { _left -= std::min(_left, bytes + A_PIECE); }
  void transfer_write_bytes(size_t) const {}
  void on_timer() const {}
  size_t _most = 0, _left = 0;
};
using Wire = beast::basic_stream<tcp, asio::any_io_executor, Intake>;

// One more of an address, as long as it lasts.
struct Counted {
  using ByAddress = std::unordered_map<std::string, int>;
  ByAddress& all;
  const std::string address;
  const int number = ++all[address];
  ~Counted() {
    if (!--all[address]) all.erase(address);
  }
};

struct Door::EventLoop : std::enable_shared_from_this<EventLoop> {
  Limits limits;  // all that coroutines use until they end, with `io`
  Counted::ByAddress connections, unfinished;
  int waiting = 0;              // to ask
  size_t unsent_bytes = 0;      // for all sockets
  std::set<std::string> known;  // tokens of those who have had a socket
  asio::io_context io{1};
  tcp::acceptor acceptor{io};
  const std::weak_ptr<const Events> events;
  const std::function<void(std::function<void()>)> home = engine::inside::way_back();
  int port = 0, newest_socket = 0;  // the latter: its number
  std::thread thread = {};

  explicit EventLoop(std::weak_ptr<const Events> events) : events(std::move(events)) {}

  void tell(std::function<void(const Events&)> what) const {
    home([events = events, what = std::move(what)] {
      if (const auto there = events.lock()) what(*there);
    });
  }

  void open(int wanted) {
    const tcp::endpoint place = wanted ? tcp::endpoint(tcp::v4(), uint16_t(wanted))
                                       : tcp::endpoint(asio::ip::address_v4::loopback(), 0);
    error_code failed;
    acceptor.open(place.protocol(), failed);
    acceptor.set_option(asio::socket_base::reuse_address(true), failed);
    acceptor.set_option(asio::socket_base::receive_buffer_size(MOST_UNREAD), failed);
    acceptor.bind(place, failed);
    const int most_ms = 30'000;  // or the system would keep for minutes what nobody takes
    setsockopt(acceptor.native_handle(), IPPROTO_TCP, TCP_USER_TIMEOUT, &most_ms, sizeof most_ms);
    if (!failed) acceptor.listen(asio::socket_base::max_listen_connections, failed);
    if (failed) return;
    port = acceptor.local_endpoint().port();
    asio::co_spawn(io, welcome(), asio::detached);
    thread = std::thread([this] { io.run(); });
  }

  asio::awaitable<void> welcome();
  asio::awaitable<void> let_in(tcp::socket);
  struct Heard {
    http::request<http::string_body> request;
    Whom whom;
    bool is_too_long;
  };
  asio::awaitable<std::optional<Heard>> hear(Wire&, const asio::ip::address& peer);
  asio::awaitable<void> serve(Wire, asio::ip::address);
  asio::awaitable<void> serve_socket(Wire, http::request<http::string_body>, Question);
  asio::awaitable<std::pair<int, std::string>> ask(
      std::function<void(const Events&, Answer)>, Whom = {}, tcp::socket* asker = nullptr);
  asio::awaitable<bool> keep_pace(Deed, Whom, double much);
};

namespace {

std::string text_of(auto text) {
  return {text.data(), text.size()};
}

// What it costs to read something, beside the question itself: long ones fill the memory, and small values
// are many, as are their names. A letter in disguise costs as much when it's written again.
double cost_of_bytes(uint64_t bytes) {
  return double(bytes) / 1024;
}
double cost_of_values(std::string_view text) {
  const auto begins_one = [](char c) {
    return c == ',' || c == ':' || c == '[' || c == '{' || c == '&' || c == '\\';
  };
  return double(std::ranges::count_if(text, begins_one)) / VALUES_A_KB;
}

// A proxy on this machine brings everybody from its own address, and says whose it is. Of the long ones,
// every home has more than anybody can count, and their first seven bytes are alike.
std::string address_of(const asio::ip::address& peer, const http::request<http::string_body>& request) {
  std::string all;  // he may have said something himself: the last is the proxy's word
  const auto [begin, end] = request.equal_range("X-Forwarded-For");
  for (auto it = begin; it != end; ++it) all = text_of(it->value());
  const std::string told = trimmed(all.substr(all.rfind(',') + 1));
  if (!peer.is_loopback() || told.empty()) return peer.to_string();
  error_code unknown;
  const auto long_address = asio::ip::make_address_v6(told, unknown);
  if (unknown || long_address.is_v4_mapped()) return told;
  auto home = long_address.to_bytes();
  std::fill(home.begin() + 7, home.end(), 0);
  return asio::ip::address_v6(home).to_string();
}

std::string token_of(const http::request<http::string_body>& request) {
  const std::string login = text_of(request[http::field::authorization]), scheme = "Bearer ";
  return login.starts_with(scheme) ? login.substr(scheme.size()) : "";
}

Door::Question read(const http::request<http::string_body>& request, const std::string& address) {
  const std::string target = text_of(request.target());
  const size_t query = target.find('?');
  return {
      .method = text_of(request.method_string()),
      .path = target.substr(0, query),
      .query = query == target.npos ? "" : target.substr(query + 1),
      .body = request.body(),
      .token = token_of(request),
      .version = text_of(request["X-App-Version"]),
      .address = address};
}

// Then there's nothing to read, and nothing to wait for.
bool has_hung_up(tcp::socket& socket) {
  char next;
  error_code why;
  socket.non_blocking(true, why);
  return socket.receive(asio::buffer(&next, 1), tcp::socket::message_peek, why) == 0 &&
         why != asio::error::would_block;
}

// One socket, on the door's thread. It lives as long as it's read from; others only know it from afar.
struct SocketConnection : std::enable_shared_from_this<SocketConnection> {
  websocket::stream<Wire> ws;
  using Pace = std::function<asio::awaitable<bool>(double kilobytes)>;
  const Pace keep_pace;
  std::deque<std::string> unsent = {};
  size_t unsent_bytes = 0, &unsent_for_all;
  std::optional<websocket::close_reason> goodbye = {};
  bool open = false, writing = false;

  SocketConnection(Wire stream, Pace pace, size_t& unsent_for_all)
      : ws(std::move(stream)), keep_pace(std::move(pace)), unsent_for_all(unsent_for_all) {}
  ~SocketConnection() { unsent_for_all -= unsent_bytes; }

  void send(std::string text) {
    if (goodbye) return;
    unsent_bytes += text.size();
    unsent_for_all += text.size();
    unsent.push_back(std::move(text));
    if (unsent_bytes > ALWAYS_UNSENT_BYTES && unsent_for_all + PARTS * unsent_bytes > MOST_UNSENT_BYTES)
      return cut();
    write();
  }
  void close(int code, const std::string& reason) {
    if (goodbye) return;
    goodbye.emplace(websocket::close_code(code), reason);
    write();
  }
  void cut() { beast::get_lowest_layer(ws).close(); }

  void write() {
    if (!open || std::exchange(writing, true)) return;
    asio::co_spawn(ws.get_executor(), write_all(), [self = shared_from_this()](std::exception_ptr failed) {
      if (failed) self->cut();
    });
  }
  asio::awaitable<void> write_all() {
    asio::steady_timer patience(ws.get_executor());
    for (; !unsent.empty(); unsent.pop_front()) {
      // A few of his words may bring many, also to himself: the server's line is everybody's.
      if (!co_await keep_pace(double(unsent.front().size()) / 1024)) co_return cut();
      patience.expires_after(SILENCE);  // he may be awake, and read nothing all the same
      patience.async_wait([self = weak_from_this()](error_code stopped) {
        if (const auto it = stopped ? nullptr : self.lock()) it->cut();
      });
      co_await ws.async_write(asio::buffer(unsent.front()), use_awaitable);
      unsent_bytes -= unsent.front().size();
      unsent_for_all -= unsent.front().size();
    }
    if (goodbye) co_await ws.async_close(*goodbye, use_awaitable);
    writing = false;
  }
};

struct FarLine final : Door::Line {
  std::weak_ptr<SocketConnection> connection;
  std::function<void(std::function<void()>)> there;  // leads to the door's thread
  bool is_over = false;                              // on the thread where he's heard
  bool has_left() const override { return is_over; }

  void send(const std::string& text) override {
    there([connection = connection, text] {
      if (const auto it = connection.lock()) it->send(text);
    });
  }
  void close(int code, const std::string& reason) override {
    there([connection = connection, code, reason] {
      if (const auto it = connection.lock()) it->close(code, reason);
    });
  }
};

}  // namespace

// Many who have knocked, or they'd wait for one another while others are served. Not all: there may be no end
// of them.
asio::awaitable<void> Door::EventLoop::welcome() {
  error_code failed;
  acceptor.non_blocking(true, failed);
  while (true) {
    co_await acceptor.async_wait(tcp::acceptor::wait_read, asio::as_tuple(use_awaitable));
    failed = {};
    for (int count = 0; !failed && count < MOST_AT_ONCE; ++count) {
      tcp::socket socket(io);
      acceptor.accept(socket, failed);
      if (!failed) asio::co_spawn(io, let_in(std::move(socket)), [](std::exception_ptr) {});  // he has gone
    }
    if (!failed || failed == asio::error::would_block) continue;
    asio::steady_timer pause(io, std::chrono::milliseconds(50));  // too many are here
    co_await pause.async_wait(use_awaitable);
  }
}

// Nothing of what he says is lost, and nobody else waits for him. False: it would take too long. The more
// people wait to ask, the sooner that is.
asio::awaitable<bool> Door::EventLoop::keep_pace(Deed deed, Whom whom, double much) {
  const bool asks = deed == Deed::ASK;
  const Seconds longest =
      asks ? LONGEST_WAIT * (MOST_WAITING - waiting) / MOST_WAITING : double(PATIENCE.count());
  const std::optional<Seconds> wait = limits.wait(deed, whom, system::stopwatch(), much, longest);
  if (!wait) co_return false;
  if (*wait <= 0) co_return true;
  waiting += asks;
  const Finally done([this, asks] { waiting -= asks; });
  asio::steady_timer pause(io, std::chrono::milliseconds(int(*wait * 1000)));
  co_await pause.async_wait(use_awaitable);
  co_return true;
}

// Only this coroutine keeps what waits for the answer, which may come when all has ended. Until then a socket
// that can be read, but has nothing, has been closed.
asio::awaitable<std::pair<int, std::string>> Door::EventLoop::ask(
    std::function<void(const Events&, Answer)> question, Whom whom, tcp::socket* asker) {
  struct Waiting {
    asio::steady_timer bell;
    std::pair<int, std::string> answer = {503, "{}"};
  };
  const auto waiting = std::make_shared<Waiting>(asio::steady_timer(io, PATIENCE));
  const Answer answer = [loop = weak_from_this(), whom, here = std::weak_ptr(waiting)](
                            int status, const std::string& body) {
    const auto there = loop.lock();
    if (!there) return;
    asio::post(there->io, [&limits = there->limits, whom, here, status, body] {
      // If this was long, his next question waits, even if he has hung up.
      limits.wait(Deed::ASK, whom, system::stopwatch(), double(body.size()) / ANSWERED_BYTES, 1e9);
      const auto waiting = here.lock();
      if (!waiting) return;
      waiting->answer = {status, body};
      waiting->bell.cancel();
    });
  };
  tell([question = std::move(question), answer](const Events& events) { question(events, answer); });
  if (asker)
    asker->async_wait(tcp::socket::wait_read, [asker, here = std::weak_ptr(waiting)](error_code failed) {
      const auto waiting = here.lock();
      if (waiting && !failed && !asker->available(failed)) waiting->bell.cancel();
    });
  co_await waiting->bell.async_wait(asio::as_tuple(use_awaitable));
  co_return waiting->answer;
}

asio::awaitable<void> Door::EventLoop::serve_socket(
    Wire stream, http::request<http::string_body> request, Question question) {
  stream.expires_never();  // from here on, Beast watches the time
  const std::string me = std::to_string(++newest_socket);
  const auto pace = [this, me, home = question.address](double kilobytes) -> asio::awaitable<bool> {
    co_return co_await keep_pace(Deed::BE_SENT, {me, home}, kilobytes) &&
        co_await keep_pace(Deed::FILL_SERVERS_LINE, {home, "all"}, kilobytes);
  };
  const auto connection = std::make_shared<SocketConnection>(std::move(stream), pace, unsent_bytes);
  connection->ws.read_message_max(MOST_FRAME_BYTES);
  connection->ws.set_option(websocket::stream_base::timeout{SILENCE, SILENCE, true});
  // Each would have its answer at once, so they have a limit of their own. Whoever only listens shows life
  // for hours, and has used up nothing when he speaks.
  connection->ws.control_callback([this, me, it = connection.get()](auto, beast::string_view text) {
    if (!limits.allows(Deed::PING, {me}, system::stopwatch())) it->cut();
    beast::get_lowest_layer(it->ws).rate_policy().give_back(text.size() + 6);
  });
  const auto line = std::make_shared<FarLine>();
  line->connection = connection;
  line->there = [loop = weak_from_this()](std::function<void()> what) {
    if (const auto there = loop.lock()) asio::post(there->io, std::move(what));
  };
  const auto [status, words] = co_await ask(
      [line, question](const Events& events, Answer answer) { events.came(line, question, answer); },
      {},
      &beast::get_lowest_layer(connection->ws).socket());
  auto [failed] = co_await connection->ws.async_accept(request, asio::as_tuple(use_awaitable));
  if (known.size() >= MOST_KNOWN) known.clear();  // they'll soon be back
  if (status == 200 && !failed && !connection->goodbye) known.insert(question.token);
  connection->open = !failed;
  if (connection->goodbye || !connection->unsent.empty()) connection->write();
  Intake& intake = beast::get_lowest_layer(connection->ws).rate_policy();
  intake.expect(MOST_FRAME_BYTES);
  // How long it took to hear what he said. At first, as long as a large match's result.
  const auto last = std::make_shared<Seconds>(8e-4);
  while (!failed) {
    std::string text;
    auto into = asio::dynamic_buffer(text);
    std::tie(failed, std::ignore) = co_await connection->ws.async_read(into, asio::as_tuple(use_awaitable));
    if (failed) break;
    const double cost = std::max(1.0, cost_of_bytes(intake.expect(MOST_FRAME_BYTES))) + cost_of_values(text);
    if (!co_await keep_pace(Deed::SPEAK, {me, question.address}, cost)) break;
    // All are heard on one thread. Until this has been, it counts as the one before, or by its length: many
    // who come anew would all be heard at once. Short ones may take long, too: results of matches against
    // bots, say.
    const Seconds likely = std::max(*last, A_WORD_TAKES * cost);
    if (!co_await keep_pace(Deed::KEEP_SERVER_BUSY, {question.address}, likely)) break;
    tell([=, this, address = question.address, text = std::move(text)](const Events& events) {
      const Seconds begin = system::time_worked();
      events.said(line, text);
      line->there([=, this, took = system::time_worked() - begin] {  // also if he has gone by then
        limits.wait(Deed::KEEP_SERVER_BUSY, {address}, system::stopwatch(), took - likely, 1e9);
        *last = std::max(took, 0.99 * *last);  // a short word between two long ones changes little
      });
    });
  }
  tell([line](const Events& events) {
    line->is_over = true;
    events.left(line);
  });
  connection->cut();
}

asio::awaitable<void> Door::EventLoop::let_in(tcp::socket socket) {
  error_code ignored;
  const asio::ip::address peer = socket.remote_endpoint(ignored).address();
  const Counted connection{connections, peer.to_string()};
  const bool has_place = connection.number <= MOST_FROM_ONE || peer.is_loopback();  // a proxy's are all's
  if (has_place) co_await serve(Wire(std::move(socket)), peer);
}

// Nothing: he has gone, or it would take too long.
asio::awaitable<std::optional<Door::EventLoop::Heard>> Door::EventLoop::hear(
    Wire& stream, const asio::ip::address& peer) {
  beast::flat_buffer buffer(MOST_HEADER_BYTES);  // or what follows the parts of a body could be endless
  const std::string_view end = "\r\n\r\n";
  std::string_view header;
  for (size_t seen = 0; header.find(end, seen) == header.npos;) {  // Beast would look at each piece again
    seen = header.size() - std::min(header.size(), end.size() - 1);
    if (buffer.size() == buffer.max_size()) co_return std::nullopt;
    const auto [gone, bytes] = co_await stream.async_read_some(
        buffer.prepare(buffer.max_size() - buffer.size()), asio::as_tuple(use_awaitable));
    if (gone) co_return std::nullopt;
    buffer.commit(bytes);
    header = {static_cast<const char*>(buffer.data().data()), buffer.size()};
  }
  if (std::ranges::count(header.substr(0, header.find(end)), '\n') > MOST_FIELDS) co_return std::nullopt;

  http::request_parser<http::string_body> parser;
  parser.header_limit(MOST_HEADER_BYTES);
  parser.body_limit(MOST_BODY_BYTES);
  auto [failed, size] =
      co_await http::async_read_header(stream, buffer, parser, asio::as_tuple(use_awaitable));
  const std::string token = token_of(parser.get());
  const Whom whom = {known.contains(token) ? token : "", address_of(peer, parser.get())};
  if (!failed) {  // what he has to wait for isn't read yet: it would fill the memory
    const uint64_t bytes = parser.chunked() ? MOST_BODY_BYTES : parser.content_length().value_or(0);
    const double cost = 1 + cost_of_values(text_of(parser.get().target())) + cost_of_bytes(bytes);
    if (!co_await keep_pace(Deed::ASK, whom, cost)) co_return std::nullopt;
    stream.rate_policy().expect(bytes);
    {  // whoever never ends his would take everybody's sockets
      const Counted question{unfinished, whom.all};
      const int left = std::max(0, MOST_UNFINISHED - question.number);
      stream.expires_after(std::chrono::milliseconds(PATIENCE) * left / MOST_UNFINISHED);
      std::tie(failed, size) =
          co_await http::async_read(stream, buffer, parser, asio::as_tuple(use_awaitable));
    }
    if (!failed && !co_await keep_pace(Deed::ASK, whom, cost_of_values(parser.get().body())))
      co_return std::nullopt;
  }
  const bool is_too_long = failed == http::error::body_limit;
  if ((failed && !is_too_long) || has_hung_up(stream.socket())) co_return std::nullopt;
  co_return Heard{parser.release(), whom, is_too_long};
}

asio::awaitable<void> Door::EventLoop::serve(Wire stream, asio::ip::address peer) {
  stream.expires_after(PATIENCE);
  error_code ignored;
  stream.socket().set_option(tcp::no_delay(true), ignored);
  stream.socket().set_option(asio::socket_base::send_buffer_size(MOST_ON_ITS_WAY), ignored);
  stream.socket().set_option(
      asio::socket_base::linger(true, 0), ignored);  // whoever is cut off has had his time
  const std::optional<Heard> heard = co_await hear(stream, peer);
  if (!heard) co_return;
  const auto& [request, whom, is_too_long] = *heard;
  Question question = read(request, whom.all);
  const auto asker = std::make_shared<const int>();  // as long as he waits
  question.asker = asker;
  if (!is_too_long && websocket::is_upgrade(request))
    co_return co_await serve_socket(std::move(stream), request, question);

  std::pair<int, std::string> answer = {413, "{}"};
  if (!is_too_long)
    answer = co_await ask(
        [question](const Events& events, Answer reply) { events.asked(question, reply); },
        whom,
        &stream.socket());
  http::response<http::string_body> reply(http::status(answer.first), request.version());
  reply.set(http::field::content_type, "application/json");
  reply.keep_alive(false);
  reply.body() = answer.second;
  reply.prepare_payload();
  stream.expires_after(SILENCE);
  co_await http::async_write(stream, reply, use_awaitable);
  stream.socket().shutdown(tcp::socket::shutdown_send, ignored);
  char more;  // until he has read it, or the system would keep it for everybody who doesn't
  co_await stream.async_read_some(asio::buffer(&more, 1), asio::as_tuple(use_awaitable));
}

Door::Door(int port, Events events)
    : _events(std::make_shared<const Events>(std::move(events))),
      _loop(std::make_shared<EventLoop>(_events)) {
  _loop->open(port);
}

Door::~Door() {
  _loop->io.stop();
  if (_loop->thread.joinable()) _loop->thread.join();
}

int Door::port() const {
  return _loop->port;
}
