#pragma once

#include <set>

#include "engine/net/wired_net.h"

// The real network of one phone, which can be cut, and knows whether a question is under way.
class FlakyNet : public Net {
 public:
  explicit FlakyNet(Schedule& schedule) : _clockwork(schedule) {}

  void cut() {
    _is_cut = true;
    const auto wires = _open;
    for (Wire* wire : wires)
      if (_open.contains(wire)) wire->break_off();
  }
  void mend() { _is_cut = false; }
  bool is_busy() const { return *_under_way > 0; }

  inside::Later<Reply> ask(Request request) override {
    if (_is_cut)
      return inside::Later<Reply>([this](auto bring) { _clockwork->after(0, [bring] { bring({}); }); });
    const auto asked = _wires->ask(std::move(request));
    return inside::Later<Reply>([start = asked.start, count = _under_way](auto bring) {
      // It counts as long as somebody keeps it: who waits may end before the answer.
      const std::shared_ptr<void> counted(nullptr, [count](void*) { --*count; });
      ++*count;
      start([bring, counted](Reply reply) { bring(std::move(reply)); });
    });
  }
  std::unique_ptr<Socket> connect(Request request) override {
    auto wire = std::make_unique<Wire>(*this, _is_cut ? nullptr : _wires->connect(std::move(request)));
    if (_is_cut)
      _clockwork->after(0, [this, it = wire.get()] {
        if (_open.contains(it)) it->break_off();
      });
    return wire;
  }

 private:
  struct Clockwork : Living {
    explicit Clockwork(Schedule& schedule) : Living(schedule) {}
    using Living::after;
    using Living::listen;
  };
  struct Wire : Socket {
    FlakyNet& net;
    std::unique_ptr<Socket> real;

    Wire(FlakyNet& net, std::unique_ptr<Socket> wire) : net(net), real(std::move(wire)) {
      net._open.insert(this);
      if (!real) return;
      net._clockwork->listen(real->opened, [this] { opened(); });
      net._clockwork->listen(real->received, [this](const std::string& text) { received(text); });
      net._clockwork->listen(real->closed, [this](int code, const std::string& why) { closed(code, why); });
    }
    ~Wire() override { net._open.erase(this); }
    void send(const std::string& text) override {
      if (real) real->send(text);
    }
    void close(int code, const std::string& reason) override {
      if (real) real->close(code, reason);
    }
    void break_off() {
      real = nullptr;
      closed(1006, "cut");
    }
  };

  Own<Clockwork> _clockwork;
  const std::unique_ptr<Net> _wires = make_net();
  const std::shared_ptr<int> _under_way = std::make_shared<int>(0);
  std::set<Wire*> _open;
  bool _is_cut = false;
};
