#pragma once

#include "engine/net.h"

namespace engine {

// A network that a test plays: no server, no thread, and no time but the schedule's. As with the real one,
// nothing is answered before the next frame, and a request's own limits hold.
class ScriptedNet final : public Net {
 public:
  explicit ScriptedNet(Schedule&);

  // What is asked at an address that begins so. The answer given last wins; where none fits, nobody is there.
  //   net.answer("https://example.org/ranking", {Reply::ARRIVED, 200, "[]"});
  void answer(const std::string& url, Reply, Seconds delay = 0);
  void answer(const std::string& url, std::function<Reply(const Request&)>, Seconds delay = 0);
  std::vector<Request> asked;

  // The other end of a socket that the game has opened. What it says is heard at once.
  struct Peer {
    Request request;
    std::vector<std::string> heard;
    bool left = false;  // the game has closed or dropped its socket
    void open();
    void say(const std::string&);
    void close(int code = 1006, const std::string& reason = "");

   private:
    friend class ScriptedNet;
    struct End;
    End* _end = nullptr;  // the game's, while it's there
    bool _opened = false;
  };
  std::vector<std::shared_ptr<Peer>> peers;  // in the order in which they were called

  inside::Later<Reply> ask(Request) override;
  std::unique_ptr<Socket> connect(Request) override;

 private:
  struct Clockwork : Living {
    explicit Clockwork(Schedule& time) : Living(time) {}
    using Living::after;
  };
  struct Answer {
    std::string url;
    std::function<Reply(const Request&)> reply;
    Seconds delay = 0;
  };
  std::vector<Answer> _answers;
  Own<Clockwork> _clockwork;
};

}  // namespace engine
