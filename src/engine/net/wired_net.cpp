#include "engine/net/wired_net.h"

#include "engine/net/wires.h"

namespace engine {
namespace {

using Home = std::function<void(std::function<void()>)>;  // leads from any thread to the game's

// What waits for a reply belongs to the game's thread. The network's has only a weak pointer to it.
struct Asked {
  std::function<void(Reply)> bring;
  std::unique_ptr<inside::Line> line;
};

class WiredSocket final : public Socket {
 public:
  WiredSocket(const inside::Wires& wires, const Home& home, Request request) {
    // Each event finds the socket as long as it's there, and touches nothing after it has told its listeners:
    // they may have dropped it.
    const auto tell = [home, here = std::weak_ptr(_here)](std::function<void(WiredSocket&)> what) {
      home([here, what] {
        const auto socket = here.lock();
        if (socket && !(*socket)->_over) what(**socket);
      });
    };
    _line = wires.connect(
        std::move(request),
        {.opened = [tell] { tell([](auto& it) { it.opened(); }); },
         .received =
             [tell](std::string text) {
               tell([text = std::move(text)](auto& it) {
                 it._line->heard(text);
                 it.received(text);
               });
             },
         .closed =
             [tell](int code, std::string reason) {
               tell([code, reason](auto& it) {
                 it._over = true;
                 it.closed(code, reason);
               });
             }});
  }

  void send(const std::string& text) override { _line->send(text); }
  void close(int code, const std::string& reason) override { _line->close(code, reason); }

 private:
  std::shared_ptr<WiredSocket*> _here = std::make_shared<WiredSocket*>(this);
  std::unique_ptr<inside::Line> _line;
  bool _over = false;
};

class WiredNet final : public Net {
 public:
  explicit WiredNet(const std::string& more_authorities) : _wires(more_authorities) {}

  inside::Later<Reply> ask(Request request) override {
    // The waiting task holds `asked`; when it ends, the request ends.
    const auto asked = std::make_shared<Asked>();
    return inside::Later<Reply>([asked, request, wires = _wires, home = _home](auto bring) {
      asked->bring = std::move(bring);
      asked->line = wires.ask(request, [home, waiting = std::weak_ptr(asked)](Reply reply) {
        home([waiting, reply = std::move(reply)] {
          if (const auto asked = waiting.lock()) std::exchange(asked->bring, nullptr)(reply);
        });
      });
    });
  }

  std::unique_ptr<Socket> connect(Request request) override {
    return std::make_unique<WiredSocket>(_wires, _home, std::move(request));
  }

 private:
  inside::Wires _wires;
  Home _home = inside::way_back();
};

}  // namespace

std::unique_ptr<Net> make_net(const std::string& more_authorities) {
  return std::make_unique<WiredNet>(more_authorities);
}

}  // namespace engine
