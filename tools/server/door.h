#pragma once

#include <functional>
#include <memory>
#include <string>

// Where everybody comes in: HTTP and WebSocket on one port, on a thread of its own. What comes is told on the
// thread that made the door, at the beginning of its next frame. Lengths and times are limited here, so
// nobody behind it waits for a visitor. Whoever says a lot is heard more slowly, and whoever doesn't listen
// is cut off: he may come back.
class Door {
 public:
  struct Question {
    std::string method, path, query, body;
    std::string token, version;       // of his login, and of his game
    std::string address;              // where he asks from
    std::weak_ptr<const void> asker;  // expired: he has hung up
  };
  using Answer = std::function<void(int status, const std::string& body)>;

  struct Line {  // somebody's socket. It may have closed long ago
    virtual ~Line() = default;
    virtual void send(const std::string&) = 0;
    virtual void close(int code, const std::string& reason) = 0;  // once all that was sent has gone
    virtual bool has_left() const { return false; }               // who was at its other end
  };
  using Guest = std::shared_ptr<Line>;

  struct Events {
    std::function<void(Question, Answer)> asked;
    // His socket opens with the answer, whatever it says: by then he has his place, and misses nothing.
    std::function<void(Guest, Question, Answer)> came;
    std::function<void(Guest, std::string)> said;
    std::function<void(Guest)> left;  // once, whoever closed
  };
  Door(int port, Events);  // 0: any that is free, for this machine alone
  ~Door();
  int port() const;                                               // 0: somebody else has it
  std::weak_ptr<const Events> events() const { return _events; }  // for whoever comes another way

 private:
  struct EventLoop;
  const std::shared_ptr<const Events> _events;
  const std::shared_ptr<EventLoop> _loop;
};
