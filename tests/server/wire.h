#pragma once

#include <optional>
#include <string>

#include "engine/core/record.h"

// A client with nothing but a socket, for what no game would do: it may send anything, leave the answers
// unread, and claim to come from any address, as a proxy on this machine may.
class Wire {
 public:
  struct Request {
    std::string method = "GET";  // or "WS", for a WebSocket
    std::string path, body = {}, token = {}, address = "1";
  };
  Wire(int port, const Request&);
  ~Wire();
  Wire(const Wire&) = delete;

  struct Answer {
    int status = 0;  // 0: none came in time
    engine::Record record = {};
  };
  Answer answer(engine::Seconds patience);

  // For a WebSocket, once it has opened.
  bool opens(engine::Seconds patience);
  enum Kind : uint8_t {
    FIRST_PART = 1,
    NEXT_PART = 0,
    LAST_PART = 0x80,
    TEXT = 0x81,  // in one part
    PING = 0x89,
    PONG = 0x8a
  };
  void say(const std::string& frame, Kind = TEXT) const;
  std::string hear(engine::Seconds patience);  // the next text; empty: none came
  bool is_closed() const { return _is_closed; }

 private:
  struct Frame {
    Kind kind;
    std::string text;
  };
  std::optional<Frame> take_frame();
  bool read(engine::Seconds patience);
  const int _socket;
  std::string _heard;
  bool _is_closed = false, _is_open = false;
};
