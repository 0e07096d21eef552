#pragma once

#include "engine/net.h"

namespace engine::inside {

struct EventLoop;   // on a thread of its own, where all connections wait
struct Connection;  // one request, or one socket. It lives on that thread

// The caller's end of a connection. Dropping it ends the connection, and nothing more is told.
struct Line {
  std::shared_ptr<EventLoop> loop;
  std::shared_ptr<Connection> connection;
  Line(std::shared_ptr<EventLoop> loop, std::shared_ptr<Connection> connection);
  Line(const Line&) = delete;
  ~Line();
  void send(std::string);
  void close(int code, std::string reason);
  void heard(const std::string&);  // that came. While too much lies unheard, the connection stops reading
};

// All that goes over the network does so on a thread of its own: nothing on the other end can hold up a
// frame. The callbacks come on that thread.
class Wires {
 public:
  explicit Wires(std::string more_authorities);

  std::unique_ptr<Line> ask(Request, std::function<void(Reply)> done) const;

  struct SocketEvents {
    std::function<void()> opened;
    std::function<void(std::string)> received;
    std::function<void(int, std::string)> closed;
  };
  std::unique_ptr<Line> connect(Request, SocketEvents) const;

 private:
  std::shared_ptr<EventLoop> _loop;
};

}  // namespace engine::inside
