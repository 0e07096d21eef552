#pragma once

#include <optional>
#include <string>

#include "engine/core/record.h"

// A way to the server with nothing but a socket, for whoever keeps to no rules. He says what he likes, reads
// it or not, and names the address that he comes from, as a proxy on this machine would.
class Wire {
 public:
  struct Words {
    std::string method = "GET", path, body = {}, token = {}, address = "1";
  };
  Wire(int port, const Words&);
  ~Wire();
  Wire(const Wire&) = delete;

  struct Answer {
    int status = 0;  // 0: none came in time
    engine::Record record = {};
  };
  Answer answer(engine::Seconds patience);

  // With the method "WS" it's a WebSocket, once it has opened.
  bool opens(engine::Seconds patience);
  enum Kind : uint8_t { FIRST_PART = 1, NEXT_PART = 0, TEXT = 0x81, PING = 0x89, PONG = 0x8a };
  void say(const std::string& frame, Kind = TEXT) const;
  std::string hear(engine::Seconds patience);  // the next frame; empty: none came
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
