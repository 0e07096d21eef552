#pragma once

#include "engine/core/life.h"

namespace engine {

struct Request {
  std::string url = {}, method = "GET", body = {};
  std::vector<std::pair<std::string, std::string>> headers = {};
  Seconds patience = 10;        // until the reply is here or the socket open
  Seconds silence = 30;         // a socket's peer that doesn't even answer a ping for so long counts as gone
  size_t most_bytes = 1 << 20;  // of the reply, or of one message of a socket
};

struct Reply {
  enum Outcome {
    ARRIVED,
    UNREACHABLE,  // no server, or no network
    TIMED_OUT,
    TOO_LONG,
    UNTRUSTED,  // a certificate that isn't the server's, or that nobody known has signed
    BROKEN,     // cut short, or no HTTP at all
    REFUSED,    // the request itself is wrong, and was never sent: its address, its method or a header
  } outcome = UNREACHABLE;
  int status = 0;  // such as 200 or 404, when the reply has ARRIVED. No redirect is followed
  std::string body = {};
  std::string trouble = {};  // for the log, when it hasn't
};

struct Socket {
  virtual ~Socket() = default;                // closes, and tells nothing more
  virtual void send(const std::string&) = 0;  // also before it's open: then it's sent as soon as it is
  virtual void close(int code = 1000, const std::string& reason = "") = 0;
  Signal<> opened;
  Signal<std::string> received;
  Signal<int, std::string> closed;  // once, whatever happened: the code and reason of whoever closed first,
                                    // 1006 when the connection broke or never came about
};

struct Net {
  virtual ~Net() = default;
  // const Reply reply = co_await net.ask({url}); a task that ends meanwhile takes its request along.
  [[nodiscard]] virtual inside::Later<Reply> ask(Request) = 0;
  [[nodiscard]] virtual std::unique_ptr<Socket> connect(Request) = 0;
};

std::string in_url(std::string_view text);  // as one piece of a path or query: "São" is "S%C3%A3o"

}  // namespace engine
