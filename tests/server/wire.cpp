/*
 * Speaks plain HTTP and WebSocket over a raw loopback socket. The constructor connects and sends
 * the whole request; then either answer() waits for the reply, or opens() strips the upgrade's
 * headers and say() and hear() exchange frames. Incoming bytes gather in _heard, from which
 * opens() and take_frame() cut what they have used up.
 */
#include "server/wire.h"

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>

using namespace engine;

Wire::Wire(int port, const Request& request) : _socket(::socket(AF_INET, SOCK_STREAM, 0)) {
  const sockaddr_in door = {AF_INET, htons(uint16_t(port)), {htonl(INADDR_LOOPBACK)}, {}};
  // The ports of closed sockets stay taken for a while. So that tests don't run out of them, each client
  // address has an IP of its own.
  const int yes = 1;
  // bind() then fixes only the IP and leaves the port to connect(), which can reuse one towards
  // another destination.
  setsockopt(_socket, IPPROTO_IP, IP_BIND_ADDRESS_NO_PORT, &yes, sizeof yes);
  setsockopt(_socket, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
  const auto ip = uint32_t(std::hash<std::string>()(request.address) % 0xffff);
  const sockaddr_in home = {AF_INET, 0, {htonl(INADDR_LOOPBACK + ip)}, {}};
  bind(_socket, reinterpret_cast<const sockaddr*>(&home), sizeof home);
  _is_closed = connect(_socket, reinterpret_cast<const sockaddr*>(&door), sizeof door) != 0;
  const bool is_upgrade = request.method == "WS";
  std::string all = (is_upgrade ? "GET" : request.method) + " " + request.path + " HTTP/1.1\r\nHost: x\r\n";
  if (is_upgrade)
    all +=
        "Connection: Upgrade\r\nUpgrade: websocket\r\nSec-WebSocket-Version: 13\r\n"
        "Sec-WebSocket-Key: AAAAAAAAAAAAAAAAAAAAAA==\r\n";
  all += "X-Forwarded-For: " + request.address + "\r\nAuthorization: Bearer " + request.token + "\r\n";
  if (!request.body.empty()) all += "Content-Length: " + std::to_string(request.body.size()) + "\r\n";
  all += "\r\n" + request.body;
  ::send(_socket, all.data(), all.size(), MSG_NOSIGNAL);
}

Wire::~Wire() {
  ::close(_socket);
}

// Takes what comes next; false: nothing came in time, or it's closed.
bool Wire::read(Seconds patience) {
  pollfd it = {_socket, POLLIN, 0};
  // A spent patience is negative, which poll() would take as "wait forever"; at 0 it still reports
  // what has already come.
  if (_is_closed || poll(&it, 1, int(std::max(0.0, patience) * 1000)) <= 0) return false;
  char part[65536];
  const ssize_t size = ::recv(_socket, part, sizeof part, 0);
  if (size > 0) _heard.append(part, size_t(size));
  _is_closed = size <= 0;
  return !_is_closed;
}

static auto what_is_left_of(Seconds patience) {
  using Clock = std::chrono::steady_clock;
  // The clock starts when the lambda is made, so a loop of reads shares one patience.
  return [patience, begin = Clock::now()] {
    return patience - std::chrono::duration<Seconds>(Clock::now() - begin).count();
  };
}

Wire::Answer Wire::answer(Seconds patience) {
  const auto left = what_is_left_of(patience);
  // Reads until the server closes; if it is still open when time runs out, the status stays 0.
  while (read(left())) {
  }
  const size_t body = _heard.find("\r\n\r\n");
  if (!_is_closed || body == _heard.npos) return {};
  // The status follows the nine characters of "HTTP/1.1 ".
  return {std::atoi(_heard.c_str() + 9), Record::read(_heard.substr(body + 4)).value_or(Record())};
}

bool Wire::opens(Seconds patience) {
  const std::string end = "\r\n\r\n";
  const auto left = what_is_left_of(patience);
  while (!_is_open && _heard.find(end) == _heard.npos && read(left())) {
  }
  if (!_is_open && _heard.find(end) != _heard.npos) {
    // Frames may have come along with the headers, so what follows them stays.
    _heard.erase(0, _heard.find(end) + end.size());
    _is_open = true;
  }
  return _is_open;
}

void Wire::say(const std::string& frame, Kind kind) const {
  std::string all = {char(kind)};
  // 5 bytes give the length byte 0x85; 300 give 0xfe, then 0x01 and 0x2c.
  if (frame.size() < 126)
    all += char(0x80 + frame.size());
  else
    (all += '\xfe') += {char(frame.size() >> 8), char(frame.size())};
  all += std::string(4, 0) + frame;  // its mask changes nothing
  ::send(_socket, all.data(), all.size(), MSG_NOSIGNAL | MSG_DONTWAIT);
}

// The next frame, if all of it has come.
std::optional<Wire::Frame> Wire::take_frame() {
  const auto number = [this](size_t at, size_t bytes) {
    size_t all = 0;
    // Without the cast a char above 0x7f could be negative and fill the upper bits with ones.
    for (size_t i = 0; i < bytes; ++i) all = all << 8 | uint8_t(_heard[at + i]);
    return all;
  };
  if (_heard.size() < 2) return {};
  // For 81 7e 01 2c, told is 126, longer 2, header 4 and the size 300.
  const size_t told = number(1, 1), longer = told == 126 ? 2 : told == 127 ? 8 : 0, header = 2 + longer;
  if (_heard.size() < header) return {};
  const size_t size = longer ? number(2, longer) : told;
  // Nothing is cut before the whole frame is there, so the caller can read more and try again.
  if (_heard.size() < header + size) return {};
  const Frame frame = {Kind(number(0, 1)), _heard.substr(header, size)};
  _heard.erase(0, header + size);
  return frame;
}

std::string Wire::hear(Seconds patience) {
  const auto left = what_is_left_of(patience);
  // Frames that have already come go first; a ping is answered and the wait goes on.
  while (true) {
    const std::optional<Frame> frame = take_frame();
    if (frame && frame->kind == TEXT) return frame->text;
    if (frame && frame->kind == PING) say(frame->text, PONG);
    if (!frame && !read(left())) return {};
  }
}
