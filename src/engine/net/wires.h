#pragma once

#include "engine/net.h"

namespace engine::inside {

struct Machine;  // the thread on which everything waits
struct Far;      // what goes on there for one request or one socket

// This thread's end of a request or a socket. Dropping it ends what is under way, and nothing more is told.
struct Line {
  std::shared_ptr<Machine> machine;
  std::shared_ptr<Far> far;
  Line(std::shared_ptr<Machine> machine, std::shared_ptr<Far> far);
  Line(const Line&) = delete;
  ~Line();
  void send(std::string);
  void close(int code, std::string reason);
  void heard(const std::string&);  // the far end stops reading while too much lies unheard
};

// All that goes over the network does so on a thread of its own: nothing on the other end can hold up a
// frame. The callbacks come on that thread.
class Wires {
 public:
  explicit Wires(std::string more_authorities);

  std::unique_ptr<Line> ask(Request, std::function<void(Reply)> done) const;

  struct Ears {
    std::function<void()> opened;
    std::function<void(std::string)> received;
    std::function<void(int, std::string)> closed;
  };
  std::unique_ptr<Line> connect(Request, Ears) const;

 private:
  std::shared_ptr<Machine> _machine;
};

}  // namespace engine::inside
