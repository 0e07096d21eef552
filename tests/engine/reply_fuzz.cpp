#include <future>

#include "engine/net/wires.h"
#include "local_server.h"

// A server that garbles what would have been right, in a few places and at the end. Every exchange must end
// soon and say how. A run takes milliseconds, so it starts from whole replies instead of finding them.
namespace {

namespace asio = boost::asio;
using asio::ip::tcp;

constexpr std::string_view REPLIES[] = {
    "HTTP/1.1 200 OK\r\nContent-Length: 12\r\nContent-Type: text/plain\r\n\r\n{\"coins\": 3}",
    "HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n4;a=b\r\nfour\r\n3\r\nend\r\n0\r\nX: y\r\n\r\n",
    "HTTP/1.1 100 Continue\r\n\r\nHTTP/1.0 404 Not Found\r\nConnection: keep-alive\r\n\r\nuntil the end",
};
constexpr std::string_view FRAMES[] = {
    "\x81\x05hello\x89\x02hi\x01\x03one\x80\x03two\x88\x05\x03\xe8"
    "bye",
    "\x82\x7e\x01\x01 a longer one, which stays unfinished",
};

struct Script {
  bool through_socket = false;
  std::string bytes = {};
};

struct Babbler {
  std::mutex mutex;
  Script next;
  asio::io_context io;
  tcp::acceptor acceptor{io, {asio::ip::address_v4::loopback(), 0}};
  const std::string address = "://127.0.0.1:" + std::to_string(acceptor.local_endpoint().port()) + "/";

  Script told() {
    const std::lock_guard lock(mutex);
    return next;
  }
  Babbler() { std::thread(&Babbler::serve, this).detach(); }
  void serve() {
    while (true) try {
        local::Peer peer(acceptor.accept(), nullptr);
        const Script script = told();
        script.through_socket ? peer.open_socket() : peer.read_head();
        peer.write(script.bytes);
        peer.cut();
      } catch (const boost::system::system_error&) {  // the other side had enough
      }
  }
};

}  // namespace

// A leak check after each run would cost more than the run.
extern "C" const char* __asan_default_options() {
  return "detect_leaks=0";
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  static Babbler& babbler = *new Babbler;  // speaks until the program ends
  static const inside::Wires& wires = *new inside::Wires("");
  if (size < 2) return 0;
  Script script = {.through_socket = bool(data[0] & 1)};
  const std::span all = script.through_socket ? std::span<const std::string_view>(FRAMES) : REPLIES;
  std::string& bytes = script.bytes = all[data[0] / 2 % all.size()];
  for (size_t i = 2; i + 1 < size; i += 2) bytes[data[i] % bytes.size()] = char(data[i + 1]);
  if (data[1] < bytes.size()) bytes.resize(data[1]);
  {
    const std::lock_guard lock(babbler.mutex);
    babbler.next = script;
  }

  std::promise<void> over;
  const Request request{.patience = 3, .silence = 3, .most_bytes = 1000};
  std::unique_ptr<inside::Line> line;
  const auto at = [&](const char* scheme) {
    Request it = request;
    it.url = scheme + babbler.address;
    return it;
  };
  if (script.through_socket) {
    line = wires.connect(
        at("ws"),
        {.opened = [] {},
         .received =
             [](const std::string& text) {
               if (text.size() > 1000) abort();
             },
         .closed = [&](int, const std::string&) { over.set_value(); }});
  } else {
    line = wires.ask(at("http"), [&](const Reply& reply) {
      if (reply.body.size() > 1000 || (reply.outcome != Reply::ARRIVED && reply.trouble.empty())) abort();
      over.set_value();
    });
  }
  if (over.get_future().wait_for(std::chrono::seconds(30)) != std::future_status::ready) abort();
  return 0;
}
