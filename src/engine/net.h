#pragma once

#include "engine/core/life.h"

namespace engine {

struct Request {
  std::string url = {}, method = "GET", body = {};
  std::vector<std::pair<std::string, std::string>> headers = {};
  Seconds patience = 10;
  size_t most_bytes = 1 << 20;  // of the reply, or of one message of a socket
};

struct Reply {
  enum Outcome { ARRIVED, UNREACHABLE, TIMED_OUT, TOO_LONG, UNTRUSTED } outcome = UNREACHABLE;
  int status = 0;  // the server's word, whatever it says, when the reply has arrived
  std::string body = {};
};

struct Socket {
  virtual ~Socket() = default;  // closes
  virtual void send(const std::string&) = 0;
  virtual void close(int code = 1000, const std::string& reason = "") = 0;
  Signal<> opened;
  Signal<std::string> received;
  Signal<int, std::string> closed;  // code and reason; once, whatever happened
};

struct Net {
  virtual ~Net() = default;
  virtual inside::Later<Reply> ask(Request) = 0;  // const Reply reply = co_await net.ask({url});
  virtual std::unique_ptr<Socket> connect(Request) = 0;
};

}  // namespace engine
