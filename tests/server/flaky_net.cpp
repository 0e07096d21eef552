#include "server/flaky_net.h"

struct FlakyNet::Wire : Socket {
  FlakyNet& net;
  std::unique_ptr<Socket> real;
  const std::shared_ptr<int> life = std::make_shared<int>();
  Seconds last_up = 0, last_down = 0;  // when something arrives: nothing overtakes

  Wire(FlakyNet& net, std::unique_ptr<Socket> wire) : net(net), real(std::move(wire)) {
    net._open.insert(this);
    if (!real) return;
    net._clockwork->listen(real->opened, [this] { opened(); });
    net._clockwork->listen(real->received, [this](const std::string& text) {
      *this->net.heard += text + "\n";
      this->net.on_its_way(*this, last_down, [this, text] { received(text); });
    });
    net._clockwork->listen(real->closed, [this](int code, const std::string& why) {
      this->net.on_its_way(*this, last_down, [this, code, why] { closed(code, why); });
    });
  }
  ~Wire() override { net._open.erase(this); }
  void send(const std::string& text) override {
    const int times = net.repeats > 0 && net._random.chance(net.repeats) ? 2 : 1;
    for (int time = 0; time < times; ++time)
      net.on_its_way(*this, last_up, [this, text] {
        if (real) real->send(text);
      });
  }
  void close(int code, const std::string& reason) override {
    net.on_its_way(*this, last_up, [this, code, reason] {
      if (real) real->close(code, reason);
    });
  }
  void break_off() {
    real = nullptr;
    closed(1006, "cut");
  }
};

void FlakyNet::on_its_way(Wire& wire, Seconds& last, std::function<void()> arrives) {
  const Seconds now = _clockwork->now(REAL);
  if (most_latency == 0 && last <= now) return arrives();
  last = std::max(last, now + _random.between(0, most_latency));
  _clockwork->after(
      last - now,
      [life = std::weak_ptr(wire.life), arrives = std::move(arrives)] {
        if (!life.expired()) arrives();
      },
      REAL);
}

void FlakyNet::cut() {
  _is_cut = true;
  ++*_cuts;
  const auto wires = _open;
  for (Wire* wire : wires)
    if (_open.contains(wire)) wire->break_off();
}

// It counts as long as somebody keeps it: who waits may end before the answer.
inside::Later<Reply> FlakyNet::ask(Request request) {
  if (_is_cut)
    return inside::Later<Reply>([this](auto bring) { _clockwork->after(0, [bring] { bring({}); }); });
  const auto asked = _under->ask(std::move(request));
  return inside::Later<Reply>(
      [start = asked.start, heard = heard, questions = _questions, cuts = _cuts, before = *_cuts](
          auto bring) {
        const std::shared_ptr<void> counted(nullptr, [questions](void*) { --*questions; });
        ++*questions;
        start([bring, heard, counted, cuts, before](Reply reply) {
          *heard += reply.body + "\n";
          bring(*cuts == before ? std::move(reply) : Reply{.outcome = Reply::BROKEN});
        });
      });
}

std::unique_ptr<Socket> FlakyNet::connect(Request request) {
  auto wire = std::make_unique<Wire>(*this, _is_cut ? nullptr : _under->connect(std::move(request)));
  if (_is_cut)
    _clockwork->after(0, [this, it = wire.get()] {
      if (_open.contains(it)) it->break_off();
    });
  return wire;
}
