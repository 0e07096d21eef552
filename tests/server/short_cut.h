#pragma once

#include "engine/net.h"
#include "server/door.h"

// A phone's way to the server without wires: what one says, the other hears at the beginning of the next
// frame, in the same order everywhere. So nothing depends on how busy the machine is.
class ShortCut : public Net {
 public:
  using Server = std::function<std::weak_ptr<const Door::Events>()>;  // it may be another one by now
  explicit ShortCut(Server server) : _server(std::move(server)) {}

  inside::Later<Reply> ask(Request) override;
  std::unique_ptr<Socket> connect(Request) override;

 private:
  const Server _server;
};
