#include "server/door.h"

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
#include <thread>

#include "engine/core/inside.h"

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
namespace websocket = beast::websocket;
using asio::use_awaitable;
using asio::ip::tcp;
using boost::system::error_code;

constexpr int MOST_HEADER_BYTES = 16 << 10, MOST_BODY_BYTES = 256 << 10, MOST_FRAME_BYTES = 64 << 10;
constexpr size_t MOST_UNSENT = 4000;  // frames for somebody who takes none any more
constexpr auto PATIENCE = std::chrono::seconds(30), SILENCE = std::chrono::seconds(10);

struct Door::Machine : std::enable_shared_from_this<Machine> {
  asio::io_context io{1};
  tcp::acceptor acceptor{io};
  const std::weak_ptr<const Ears> ears;
  const std::function<void(std::function<void()>)> home = engine::inside::way_back();
  int port = 0;
  std::thread thread = {};

  explicit Machine(std::weak_ptr<const Ears> ears) : ears(std::move(ears)) {}

  void tell(std::function<void(const Ears&)> what) const {
    home([ears = ears, what = std::move(what)] {
      if (const auto there = ears.lock()) what(*there);
    });
  }

  void open(int wanted) {
    const tcp::endpoint place = wanted ? tcp::endpoint(tcp::v4(), uint16_t(wanted))
                                       : tcp::endpoint(asio::ip::address_v4::loopback(), 0);
    error_code failed;
    acceptor.open(place.protocol(), failed);
    acceptor.set_option(asio::socket_base::reuse_address(true), failed);
    acceptor.bind(place, failed);
    if (!failed) acceptor.listen(asio::socket_base::max_listen_connections, failed);
    if (failed) return;
    port = acceptor.local_endpoint().port();
    asio::co_spawn(io, welcome(), asio::detached);
    thread = std::thread([this] { io.run(); });
  }

  asio::awaitable<void> welcome();
  asio::awaitable<void> serve(tcp::socket);
  asio::awaitable<void> talk_with(beast::tcp_stream, http::request<http::string_body>, Question);
  asio::awaitable<std::pair<int, std::string>> ask(std::function<void(const Ears&, Answer)>);
};

namespace {

std::string text_of(auto text) {
  return {text.data(), text.size()};
}

Door::Question read(const http::request<http::string_body>& request) {
  const std::string target = text_of(request.target()), login = text_of(request[http::field::authorization]);
  const size_t query = target.find('?');
  const std::string scheme = "Bearer ";
  return {
      .method = text_of(request.method_string()),
      .path = target.substr(0, query),
      .query = query == target.npos ? "" : target.substr(query + 1),
      .body = request.body(),
      .token = login.starts_with(scheme) ? login.substr(scheme.size()) : "",
      .version = text_of(request["X-App-Version"])};
}

// One socket, on the door's thread. It lives as long as it's read from; others only know it from afar.
struct Talk : std::enable_shared_from_this<Talk> {
  websocket::stream<beast::tcp_stream> ws;
  std::deque<std::string> unsent = {};
  std::optional<websocket::close_reason> goodbye = {};
  bool open = false, writing = false;

  explicit Talk(beast::tcp_stream stream) : ws(std::move(stream)) {}

  void send(std::string text) {
    if (goodbye) return;
    unsent.push_back(std::move(text));
    if (unsent.size() > MOST_UNSENT) return cut();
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
    for (; !unsent.empty(); unsent.pop_front())
      co_await ws.async_write(asio::buffer(unsent.front()), use_awaitable);
    if (goodbye) co_await ws.async_close(*goodbye, use_awaitable);
    writing = false;
  }
};

struct FarLine final : Door::Line {
  std::weak_ptr<Talk> talk;
  std::function<void(std::function<void()>)> there;  // leads to the door's thread

  void send(const std::string& text) override {
    there([talk = talk, text] {
      if (const auto it = talk.lock()) it->send(text);
    });
  }
  void close(int code, const std::string& reason) override {
    there([talk = talk, code, reason] {
      if (const auto it = talk.lock()) it->close(code, reason);
    });
  }
};

}  // namespace

asio::awaitable<void> Door::Machine::welcome() {
  while (true) {
    auto [failed, socket] = co_await acceptor.async_accept(asio::as_tuple(use_awaitable));
    if (!failed) {
      asio::co_spawn(io, serve(std::move(socket)), [](std::exception_ptr) {});  // he has gone
      continue;
    }
    asio::steady_timer pause(io, std::chrono::milliseconds(50));  // too many are here
    co_await pause.async_wait(use_awaitable);
  }
}

// Nobody but this course keeps what waits for the answer, which may come when all has ended.
asio::awaitable<std::pair<int, std::string>> Door::Machine::ask(
    std::function<void(const Ears&, Answer)> question) {
  struct Waiting {
    asio::steady_timer bell;
    std::pair<int, std::string> answer = {503, "{}"};
  };
  const auto waiting = std::make_shared<Waiting>(asio::steady_timer(io, PATIENCE));
  const Answer answer = [machine = weak_from_this(), here = std::weak_ptr(waiting)](
                            int status, const std::string& body) {
    const auto there = machine.lock();
    if (!there) return;
    asio::post(there->io, [here, status, body] {
      const auto waiting = here.lock();
      if (!waiting) return;
      waiting->answer = {status, body};
      waiting->bell.cancel();
    });
  };
  tell([question = std::move(question), answer](const Ears& ears) { question(ears, answer); });
  co_await waiting->bell.async_wait(asio::as_tuple(use_awaitable));
  co_return waiting->answer;
}

asio::awaitable<void> Door::Machine::talk_with(
    beast::tcp_stream stream, http::request<http::string_body> request, Question question) {
  stream.expires_never();  // from here on, Beast watches the time
  const auto talk = std::make_shared<Talk>(std::move(stream));
  talk->ws.read_message_max(MOST_FRAME_BYTES);
  talk->ws.set_option(websocket::stream_base::timeout{PATIENCE, SILENCE, true});
  const auto line = std::make_shared<FarLine>();
  line->talk = talk;
  line->there = [machine = weak_from_this()](std::function<void()> what) {
    if (const auto there = machine.lock()) asio::post(there->io, std::move(what));
  };
  co_await ask([line, question](const Ears& ears, Answer answer) { ears.came(line, question, answer); });

  auto [failed] = co_await talk->ws.async_accept(request, asio::as_tuple(use_awaitable));
  talk->open = true;
  if (talk->goodbye || !talk->unsent.empty()) talk->write();
  while (!failed) {
    std::string text;
    auto into = asio::dynamic_buffer(text);
    std::tie(failed, std::ignore) = co_await talk->ws.async_read(into, asio::as_tuple(use_awaitable));
    if (!failed) tell([line, text = std::move(text)](const Ears& ears) { ears.said(line, text); });
  }
  tell([line](const Ears& ears) { ears.left(line); });
  talk->cut();
}

asio::awaitable<void> Door::Machine::serve(tcp::socket socket) {
  beast::tcp_stream stream(std::move(socket));
  stream.expires_after(PATIENCE);
  error_code ignored;
  stream.socket().set_option(tcp::no_delay(true), ignored);
  beast::flat_buffer buffer;
  http::request_parser<http::string_body> parser;
  parser.header_limit(MOST_HEADER_BYTES);
  parser.body_limit(MOST_BODY_BYTES);
  const auto [failed, size] =
      co_await http::async_read(stream, buffer, parser, asio::as_tuple(use_awaitable));
  const bool is_too_long = failed == http::error::body_limit;
  if (failed && !is_too_long) co_return;
  const http::request<http::string_body> request = parser.release();
  const Question question = read(request);

  if (!is_too_long && websocket::is_upgrade(request))
    co_return co_await talk_with(std::move(stream), request, question);

  std::pair<int, std::string> answer = {413, "{}"};
  if (!is_too_long)
    answer = co_await ask([question](const Ears& ears, Answer reply) { ears.asked(question, reply); });
  http::response<http::string_body> reply(http::status(answer.first), request.version());
  reply.set(http::field::content_type, "application/json");
  reply.keep_alive(false);
  reply.body() = answer.second;
  reply.prepare_payload();
  stream.expires_after(PATIENCE);
  co_await http::async_write(stream, reply, use_awaitable);
  stream.socket().shutdown(tcp::socket::shutdown_send, ignored);
}

Door::Door(int port, Ears ears)
    : _ears(std::make_shared<const Ears>(std::move(ears))), _machine(std::make_shared<Machine>(_ears)) {
  _machine->open(port);
}

Door::~Door() {
  _machine->io.stop();
  if (_machine->thread.joinable()) _machine->thread.join();
}

int Door::port() const {
  return _machine->port;
}
