/*
 * Carries out HTTP requests and WebSocket connections as coroutines on the one thread of an
 * EventLoop. Wires makes a connection, and begin() starts its run() on the loop and gives the
 * caller a Line. That Line posts its calls to the loop, so a running connection needs no locks;
 * only the count of unheard bytes is changed directly from outside, and is atomic. Both kinds of
 * connection first check the address, then look it up, connect and encrypt through reach().
 * Failures travel up as exceptions, and run() turns them into the final callback, unless the
 * caller has dropped his Line.
 */
#include "engine/net/wires.h"

#include <atomic>
#include <boost/asio/as_tuple.hpp>
#include <boost/asio/awaitable.hpp>
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <deque>
#include <future>
#include <map>
#include <thread>

#include "engine/net/url.h"

namespace engine::inside {
namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
namespace websocket = beast::websocket;
using asio::use_awaitable;
using asio::ip::tcp;
using boost::system::error_code;
using boost::system::system_error;
using Moment = std::chrono::steady_clock::time_point;

constexpr int MOST_HEADER_BYTES = 64 << 10;
constexpr size_t UNHEARD_MESSAGES = 8;                             // of the greatest size
constexpr auto BEFORE_THE_NEXT = std::chrono::milliseconds(1500);  // a dead address is given up
// Sockets aren't counted.
constexpr int MOST_REQUESTS = 64;  // at once; each takes a file of the few that the system lets the game open

// What a message costs while it waits to be heard, however short it is.
size_t weight(const std::string& message) {
  return message.size() + 256;
}

// The bounds keep the sum with the present time from overflowing: 0 becomes 1 ms, and an endless
// time 1e9 ms, more than eleven days.
std::chrono::milliseconds in_milliseconds(Seconds time) {
  return std::chrono::milliseconds(int64_t(std::clamp(time, 0.001, 1e6) * 1000));
}

struct Untrusted : std::runtime_error {
  using runtime_error::runtime_error;
};

// Gives the thread to the other connections between two looks at something that can't wake a
// coroutine by itself.
asio::awaitable<void> pause() {
  asio::steady_timer timer(co_await asio::this_coro::executor, std::chrono::milliseconds(4));
  co_await timer.async_wait(use_awaitable);
}

// Plain or encrypted, as the address wants it. One type for both: Beast takes long enough to compile once.
class Stream {
 public:
  using next_layer_type = beast::tcp_stream;
  using executor_type = next_layer_type::executor_type;

  Stream(asio::io_context& io, asio::ssl::context& trust) : _tls(io, trust) {}
  next_layer_type& next_layer() { return _tls.next_layer(); }
  const next_layer_type& next_layer() const { return _tls.next_layer(); }
  executor_type get_executor() { return _tls.get_executor(); }

  // The expected name has to be set before the handshake, which checks the certificate against it.
  // A numeric address is compared with the addresses in the certificate, and isn't sent as a
  // server name, since TLS allows only host names there.
  asio::awaitable<void> encrypt(const std::string& host) {
    SSL* const tls = _tls.native_handle();
    const bool by_number = is_ip_address(host);
    const int named = by_number ? X509_VERIFY_PARAM_set1_ip_asc(SSL_get0_param(tls), host.c_str())
                                : SSL_set1_host(tls, host.c_str());
    if (!named) throw Untrusted("no certificate can be for " + host);  // else any would do
    if (!by_number) SSL_set_tlsext_host_name(tls, host.c_str());
    SSL_set_verify(tls, SSL_VERIFY_PEER, nullptr);
    // From here on, reads and writes go through TLS.
    _encrypted = true;
    const auto [failed] =
        co_await _tls.async_handshake(asio::ssl::stream_base::client, asio::as_tuple(use_awaitable));
    // Looked at before the general failure, so that a bad certificate is told as Untrusted, with
    // its reason, and not as some broken handshake.
    if (const long wrong = SSL_get_verify_result(tls); wrong != X509_V_OK)
      throw Untrusted(X509_verify_cert_error_string(wrong));
    if (failed) throw system_error(failed);
  }

  template <class Buffers, class Token>
  auto async_read_some(const Buffers& buffers, Token&& token) {
    if (_encrypted) return _tls.async_read_some(buffers, std::forward<Token>(token));
    return next_layer().async_read_some(buffers, std::forward<Token>(token));
  }
  template <class Buffers, class Token>
  auto async_write_some(const Buffers& buffers, Token&& token) {
    if (_encrypted) return _tls.async_write_some(buffers, std::forward<Token>(token));
    return next_layer().async_write_some(buffers, std::forward<Token>(token));
  }

 private:
  beast::ssl_stream<next_layer_type> _tls;
  bool _encrypted = false;
};

// Beast asks this at the end of a socket. Nobody is waited for: the good-byes have been said.
template <class Handler>
void async_teardown(beast::role_type, Stream& stream, Handler&& handler) {
  error_code ignored;
  stream.next_layer().socket().shutdown(tcp::socket::shutdown_send, ignored);
  stream.next_layer().close();
  // Posted, since Asio's handlers must not run within the call that starts the operation.
  asio::post(stream.get_executor(), beast::bind_front_handler(std::forward<Handler>(handler), error_code()));
}

}  // namespace

// The order of the members matters. Coroutines that still wait are destroyed together with io, and
// on their way out they count down requests, so what they use stands before it. The thread stands
// last, as it runs io at once.
struct EventLoop {
  int requests = 0;                                    // under way
  std::map<std::string, tcp::endpoint> answered = {};  // by host: the address that answered last
  asio::ssl::context trust{asio::ssl::context::tls_client};
  asio::io_context io{1};
  // Without this, run() would return as soon as no connection is under way, and later ones would
  // never start.
  asio::executor_work_guard<asio::io_context::executor_type> stays = asio::make_work_guard(io);
  const std::string more_authorities;
  bool knows_authorities = false;
  std::thread thread{[this] { io.run(); }};

  explicit EventLoop(std::string more_authorities) : more_authorities(std::move(more_authorities)) {
    // Set before the first connection, because each TLS stream takes this over from the context
    // when it is made.
    SSL_CTX_set_min_proto_version(trust.native_handle(), TLS1_2_VERSION);
  }
  // Connections under way don't finish: their callbacks don't come any more.
  ~EventLoop() {
    io.stop();
    thread.join();
  }

  // Called on the loop's thread only, so the flag needs no lock. Streams made earlier profit too:
  // OpenSSL looks into the context's store when it checks a certificate.
  void learn_authorities() {  // takes a while, so it waits until somebody has to be trusted
    if (std::exchange(knows_authorities, true)) return;
    error_code ignored;  // without any authority, nobody is trusted
    trust.set_default_verify_paths(ignored);
    if (!more_authorities.empty()) trust.add_certificate_authority(asio::buffer(more_authorities), ignored);
  }
};

// Lives on the loop's thread, until run() has ended.
struct Connection {
  EventLoop& loop;
  Request request;
  Url url = {};
  // Must stand after request, from which it is computed. It counts from the making of the
  // connection, so waiting for a free place and looking up the address use up the same patience.
  Moment deadline = std::chrono::steady_clock::now() + in_milliseconds(request.patience);
  bool connected = false, ended = false;  // the latter: nobody wants it any more
  // Weight of the messages handed over but not yet reported by Line::heard(), which subtracts on
  // the caller's thread while read() adds on the loop's.
  std::atomic<size_t> unheard = 0;

  Connection(EventLoop& loop, Request request) : loop(loop), request(std::move(request)) {}
  virtual ~Connection() = default;
  virtual void drop() = 0;
  virtual void send(std::string) {}
  virtual void close(int, std::string) {}

  // Has to succeed before host() or reach() is called, as both use the url that it stores.
  bool accepts(std::string_view scheme) {
    const auto address = checked_url(request, scheme);
    if (address) url = *address;
    return address.has_value();
  }

  // As the Host header wants it: an IPv6 address in brackets, and the port only if it isn't the
  // usual one. "::1" with port 8080 gives "[::1]:8080"; an encrypted "example.com" with port 443
  // stays as it is.
  std::string host() const {
    const std::string name = url.host.find(':') == url.host.npos ? url.host : "[" + url.host + "]";
    return url.port == (url.encrypted ? "443" : "80") ? name : name + ":" + url.port;
  }

  // For the loops that wait with pause(): no socket operation is pending there that a closed
  // socket or its timer could end.
  void check_if_over() const {
    if (ended) throw system_error(asio::error::operation_aborted);
    if (std::chrono::steady_clock::now() > deadline) throw system_error(beast::error::timeout);
  }

  // The system's look-up can take half a minute and can't be called off: its thread is left to itself.
  asio::awaitable<std::vector<tcp::endpoint>> look_up() const {
    std::promise<std::vector<tcp::endpoint>> promise;
    auto found = promise.get_future();
    // A bare system has no file that tells its own name.
    const std::string host = url.host == "localhost" ? "127.0.0.1" : url.host;
    // The thread gets copies and the promise, nothing of the connection, which may be gone before
    // it ends. A failed look-up gives an empty list.
    std::thread([host, port = url.port, promise = std::move(promise)]() mutable {
      asio::io_context io;
      error_code failed;
      std::vector<tcp::endpoint> all;
      for (const auto& it : tcp::resolver(io).resolve(host, port, failed)) all.push_back(it.endpoint());
      promise.set_value(std::move(all));
    }).detach();
    // Only asks whether the result is there; really waiting would hold up all connections.
    while (found.wait_for(std::chrono::seconds(0)) != std::future_status::ready) {
      check_if_over();
      co_await pause();
    }
    co_return found.get();
  }

  // One address after the other. Many a phone is told an IPv6 address that it can't reach.
  asio::awaitable<void> reach(Stream& stream) {
    beast::tcp_stream& tcp = stream.next_layer();
    auto addresses = co_await look_up();
    // The reference stays valid while this waits, even if other connections add hosts to the map.
    // For a new host it's an empty endpoint, which equals none of the addresses.
    tcp::endpoint& known = loop.answered[url.host];
    std::ranges::stable_partition(addresses, [&](const auto& it) { return it == known; });
    // Stays if the list is empty, and lets the loop begin if it isn't.
    error_code failed = asio::error::host_not_found;
    for (size_t i = 0; i < addresses.size() && failed; ++i) {
      // drop() only makes the current attempt fail; without this, the next address would be tried.
      if (ended) throw system_error(asio::error::operation_aborted);
      // A fresh socket for each attempt, since the next address may be of the other IP version.
      tcp.close();
      const bool last = i + 1 == addresses.size();
      // With three dead addresses and 10 s left, the attempts get 1.5 s, 1.5 s and the remaining 7
      // s.
      tcp.expires_at(
          last ? deadline : std::min(deadline, std::chrono::steady_clock::now() + BEFORE_THE_NEXT));
      std::tie(failed) = co_await tcp.async_connect(addresses[i], asio::as_tuple(use_awaitable));
      if (!failed) known = addresses[i];
    }
    if (failed) throw system_error(failed);
    // Later failures, such as one in the TLS handshake, count as BROKEN instead of UNREACHABLE.
    connected = true;
    tcp.expires_at(deadline);
    tcp.socket().set_option(tcp::no_delay(true), failed);
    if (!url.encrypted) co_return;
    loop.learn_authorities();
    co_await stream.encrypt(url.host);
  }
};

namespace {

struct HttpConnection final : Connection {
  std::function<void(Reply)> done;
  Stream stream{loop.io, loop.trust};

  HttpConnection(EventLoop& loop, Request request, std::function<void(Reply)> done)
      : Connection(loop, std::move(request)), done(std::move(done)) {}

  // Closing the socket makes the pending operation fail, so run() comes to its end, and ended
  // keeps it from calling done.
  void drop() override {
    ended = true;
    stream.next_layer().close();
  }

  asio::awaitable<void> run() {
    Reply reply;
    try {
      reply = co_await answer();
    } catch (const system_error& error) {
      reply = {outcome_of(error.code()), 0, {}, error.code().message()};
    } catch (const Untrusted& error) {
      reply = {Reply::UNTRUSTED, 0, {}, error.what()};
    } catch (const std::exception& error) {
      reply = {Reply::BROKEN, 0, {}, error.what()};
    }
    stream.next_layer().close();
    if (!ended) done(std::move(reply));
  }

  // The time is asked first, because a passed deadline can show itself under different error
  // codes.
  Reply::Outcome outcome_of(const error_code& error) const {
    if (std::chrono::steady_clock::now() >= deadline) return Reply::TIMED_OUT;
    if (error == http::error::body_limit || error == http::error::header_limit) return Reply::TOO_LONG;
    return connected ? Reply::BROKEN : Reply::UNREACHABLE;
  }

  asio::awaitable<Reply> answer() {
    if (!accepts("http"))
      co_return Reply{Reply::REFUSED, 0, {}, "the address, the method or a header is wrong"};
    while (loop.requests >= MOST_REQUESTS) {
      check_if_over();
      co_await pause();
    }
    // Nothing waits between the check above and this, so no other request can take the place. It's
    // given back however answer() ends.
    ++loop.requests;
    const Finally make_room([this] { --loop.requests; });
    co_await reach(stream);

    http::request<http::string_body> question;
    question.method_string(request.method);
    question.target(url.target);
    question.set(http::field::host, host());
    question.set(http::field::connection, "close");
    // set() replaces, so of two headers with the same name the later one counts.
    for (const auto& [name, value] : request.headers) question.set(name, value);
    question.body() = std::move(request.body);
    // Writes the length of the body into the header, so it must follow the body.
    question.prepare_payload();
    // A server that hangs up on a long request may have said why. So a failure here is told by the reply.
    co_await http::async_write(stream, question, asio::as_tuple(use_awaitable));

    // Outlives the parsers: what was read beyond one answer belongs to the next.
    beast::flat_buffer buffer;
    while (true) {
      // A parser takes a single message. If a 103 comes before the 200, the second round reads the
      // 200.
      http::response_parser<http::string_body> parser;
      parser.header_limit(MOST_HEADER_BYTES);
      parser.body_limit(request.most_bytes);
      // The answer to HEAD may announce a length, but no body follows; without this, the parser
      // would wait for it.
      parser.skip(request.method == "HEAD");
      co_await http::async_read(stream, buffer, parser, use_awaitable);
      const int status = parser.get().result_int();
      if (status >= 200) co_return Reply{Reply::ARRIVED, status, std::move(parser.get().body()), {}};
    }  // below 200, the answer is still to come
  }
};

struct SocketConnection final : Connection, std::enable_shared_from_this<SocketConnection> {
  Wires::SocketEvents events;
  websocket::stream<Stream, false> ws{loop.io, loop.trust};
  // The first text stays here while it is being written. Adding to the end of a deque doesn't move
  // it.
  std::deque<std::string> unsent;
  std::optional<websocket::close_reason> goodbye;  // ours
  // open: hands are shaken, so texts may go out. writing: write_all() is under way. dropped: no
  // event is told any more.
  bool open = false, writing = false, dropped = false;

  SocketConnection(EventLoop& loop, Request request, Wires::SocketEvents events)
      : Connection(loop, std::move(request)), events(std::move(events)) {}

  // An open socket still sends what is unsent and says good-bye, but silently.
  void drop() override {
    dropped = true;
    close(websocket::close_code::normal, "");
  }

  void send(std::string text) override {
    if (goodbye) return;
    unsent.push_back(std::move(text));
    write();
  }

  void close(int code, std::string reason) override {
    if (goodbye) return;
    // A control frame holds 125 bytes, two of which are the code. If a two-byte character lies at
    // bytes 122 and 123, the end moves from 123 to 122 and the whole character is left out.
    constexpr size_t LONGEST_REASON = 123;
    size_t end = std::min(reason.size(), LONGEST_REASON);
    while (end < reason.size() && (reason[end] & 0xc0) == 0x80) --end;  // not within a character
    goodbye.emplace(websocket::close_code(code), reason.substr(0, end));
    if (open) return write();
    // Before the handshake is done there's nobody to say good-bye to. The attempt is broken off,
    // and run() reports the code given here.
    ended = true;
    cut();
  }

  void cut() { ws.next_layer().next_layer().close(); }

  // Beast allows one write at a time. A running write_all() finds new texts and the good-bye by
  // itself. After a failure, writing stays true, so no other begins.
  void write() {
    if (!open || writing) return;
    writing = true;
    asio::co_spawn(loop.io, write_all(), [self = shared_from_this()](std::exception_ptr failed) {
      if (failed) self->cut();  // so that read() fails, too, and run() ends
    });
  }

  asio::awaitable<void> write_all() {
    for (; !unsent.empty(); unsent.pop_front())
      co_await ws.async_write(asio::buffer(unsent.front()), use_awaitable);
    // After all texts, since nothing may follow a close frame.
    if (goodbye) co_await ws.async_close(*goodbye, use_awaitable);
    writing = false;
  }

  asio::awaitable<void> run() {
    // Kept when the line breaks without a close frame. If the server closes with a code, that one
    // is told, or no_status if it gave none; our own good-bye goes before both.
    int code = websocket::close_code::abnormal;
    std::string reason;
    try {
      co_await shake_hands();
      if (!dropped) events.opened();
      while (true) co_await read();
    } catch (const system_error& error) {
      reason = error.code().message();
      if (error.code() == websocket::error::closed) {
        code = ws.reason().code ? ws.reason().code : int(websocket::close_code::no_status);
        reason = ws.reason().reason.c_str();
      }
      if (error.code() == websocket::error::message_too_big) code = websocket::close_code::too_big;
    } catch (const std::exception& error) {
      reason = error.what();
    }
    cut();
    if (goodbye) code = goodbye->code, reason = goodbye->reason.c_str();
    if (!dropped) events.closed(code, reason);
  }

  asio::awaitable<void> shake_hands() {
    if (!accepts("ws")) throw std::runtime_error("the address or a header is wrong");
    co_await reach(ws.next_layer());
    ws.next_layer().next_layer().expires_never();  // from here on, Beast watches the time
    // The handshake gets what is left of the patience.
    ws.set_option(websocket::stream_base::timeout{
        deadline - std::chrono::steady_clock::now(), websocket::stream_base::none(), false});
    ws.read_message_max(std::max<size_t>(1, request.most_bytes));  // to Beast, 0 is no limit
    ws.set_option(websocket::stream_base::decorator([this](websocket::request_type& question) {
      for (const auto& [name, value] : request.headers) question.set(name, value);
    }));
    websocket::response_type answer;
    const auto [failed] =
        co_await ws.async_handshake(answer, host(), url.target, asio::as_tuple(use_awaitable));
    if (failed == websocket::error::upgrade_declined)
      throw std::runtime_error("the server answered " + std::to_string(answer.result_int()));
    if (failed) throw system_error(failed);
    // Now silence is measured. Beast pings a quiet server, so one that is alive but has nothing to
    // say stays connected, and a dead one is noticed.
    ws.set_option(websocket::stream_base::timeout{
        in_milliseconds(request.silence), in_milliseconds(request.silence), true});
    // Texts sent before this moment have waited in unsent, and go out now.
    open = true;
    if (goodbye || !unsent.empty()) write();
  }

  asio::awaitable<void> read() {
    // Unread data makes TCP slow the server down. With most_bytes at 1000 the limit is 80,000:
    // messages of 44 bytes weigh 300 each, so after 267 of them reading pauses. After our good-bye
    // it goes on, to reach the server's close frame.
    while (unheard > UNHEARD_MESSAGES * std::max<size_t>(request.most_bytes, 10'000) && !goodbye)
      co_await pause();
    std::string text;
    auto buffer = asio::dynamic_buffer(text);
    co_await ws.async_read(buffer, use_awaitable);
    // Added before the text is handed over: the callback may lead to heard() at once, and the
    // unsigned count would wrap below zero.
    unheard += weight(text);
    if (!dropped && !goodbye) events.received(std::move(text));
  }
};

std::unique_ptr<Line> begin(std::shared_ptr<EventLoop> loop, auto connection) {
  // The captured pointer keeps the connection alive until run() has ended, even if the Line is
  // long gone.
  asio::co_spawn(loop->io, connection->run(), [connection](std::exception_ptr) {});
  return std::make_unique<Line>(std::move(loop), std::move(connection));
}

}  // namespace

Line::Line(std::shared_ptr<EventLoop> loop, std::shared_ptr<Connection> connection)
    : loop(std::move(loop)), connection(std::move(connection)) {}

Line::~Line() {
  // The connection is moved along, so that it is dropped on the loop's thread and not in the
  // middle of a step there.
  asio::post(loop->io, [connection = std::move(connection)] { connection->drop(); });
}

void Line::send(std::string text) {
  asio::post(loop->io, [connection = connection, text = std::move(text)]() mutable {
    connection->send(std::move(text));
  });
}

void Line::close(int code, std::string reason) {
  asio::post(loop->io, [connection = connection, code, reason] { connection->close(code, reason); });
}

// Needs each received text once, at its full length, since the same weight must be taken off that
// read() added.
void Line::heard(const std::string& text) {
  connection->unheard -= weight(text);
}

Wires::Wires(std::string more_authorities)
    : _loop(std::make_shared<EventLoop>(std::move(more_authorities))) {}

std::unique_ptr<Line> Wires::ask(Request request, std::function<void(Reply)> done) const {
  // The connection refers to the loop without owning it; the Line does own it, and keeps it alive.
  return begin(_loop, std::make_shared<HttpConnection>(*_loop, std::move(request), std::move(done)));
}

std::unique_ptr<Line> Wires::connect(Request request, SocketEvents events) const {
  return begin(_loop, std::make_shared<SocketConnection>(*_loop, std::move(request), std::move(events)));
}

}  // namespace engine::inside
