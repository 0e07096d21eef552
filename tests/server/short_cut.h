#pragma once

#include "engine/net.h"
#include "server/door.h"

// A phone's way to the server without sockets: what one sends, the other hears at the beginning of the next
// frame, always in the same order. So nothing depends on how busy the machine is.
class ShortCut : public Net {
 public:
  // Asked each time, since it may have been restarted.
  using Server = std::function<std::weak_ptr<const Door::Events>()>;
  explicit ShortCut(Server server) : _server(std::move(server)) {}

  inside::Later<Reply> ask(Request) override;
  std::unique_ptr<Socket> connect(Request) override;

 private:
  const Server _server;
};
