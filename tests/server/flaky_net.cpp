/*
 * Wraps another net and disturbs what passes through it, with delays and faults drawn from one
 * seeded random source. A question goes through answer(), delayed() and, by chance, spoilt(), each
 * wrapping the Later before it; as_long_as_awaited() comes last. Socket traffic goes through a
 * Wire, whose two directions queue separately in on_its_way(). cut() breaks the open wires and
 * raises a counter by which pending questions learn that their answer is lost.
 */
#include "server/flaky_net.h"

struct FlakyNet::Wire : Socket {
  FlakyNet& net;
  std::unique_ptr<Socket> real;
  // Timers hold this weakly, and so can tell that the wire is gone before they touch its queues.
  const std::shared_ptr<int> life = std::make_shared<int>();
  Way up, down;

  Wire(FlakyNet& net, std::unique_ptr<Socket> wire) : net(net), real(std::move(wire)) {
    net._open.insert(this);
    if (!real) return;
    net._clockwork->listen(real->opened, [this] { opened(); });
    net._clockwork->listen(real->received, [this](const std::string& text) {
      *this->net.heard += text + "\n";
      this->net.on_its_way(*this, down, [this, text] { received(text); });
    });
    // Goes through the same queue as the texts, so a close can't overtake what was received before
    // it.
    net._clockwork->listen(real->closed, [this](int code, const std::string& why) {
      this->net.on_its_way(*this, down, [this, code, why] { closed(code, why); });
    });
  }
  // The wire belongs to whoever connected, so it must take itself out of _open, and the net has to
  // outlive it.
  ~Wire() override { net._open.erase(this); }
  void send(const std::string& text) override {
    const int times = net.repeats > 0 && net._random.chance(net.repeats) ? 2 : 1;
    for (int time = 0; time < times; ++time)
      net.on_its_way(*this, up, [this, text] {
        // Checked on arrival, not when sending: what is still on its way up when the wire breaks
        // is lost.
        if (real) real->send(text);
      });
  }
  void close(int code, const std::string& reason) override {
    net.on_its_way(*this, up, [this, code, reason] {
      if (real) real->close(code, reason);
    });
  }
  void break_off() {
    real = nullptr;
    closed(1006, "cut");
  }
};

void FlakyNet::on_its_way(Wire& wire, Way& way, std::function<void()> arrives) {
  const Seconds now = _clockwork->now(REAL);
  // Without latency things arrive at once, but not past others that still wait in the queue.
  if (most_latency == 0 && way.arrivals.empty()) return arrives();
  // With latencies from 0.1 to 0.3, a text sent at 5.0 may be due at 5.3. One sent at 5.1 that
  // draws 0.1 would be due at 5.2, and is held back until 5.3.
  way.last = std::max(way.last, now + _random.between(least_latency, most_latency));
  way.arrivals.push_back(std::move(arrives));
  _clockwork->after(
      way.last - now,
      [life = std::weak_ptr(wire.life), &way] {
        if (life.expired()) return;
        // Taken off the queue before it runs, since it may send more or destroy the wire, and the
        // queue with it.
        const auto next = std::move(way.arrivals.front());
        way.arrivals.pop_front();
        next();
      },
      REAL);
}

void FlakyNet::cut() {
  _is_cut = true;
  ++*_cuts;
  // A copy, because whoever hears `closed` may destroy wires or connect anew, which changes _open.
  // Wires that have gone meanwhile are skipped.
  const auto wires = _open;
  for (Wire* wire : wires)
    if (_open.contains(wire)) wire->break_off();
}

// As with the real net, a task that has ended while it waited hears nothing: it alone holds `waiting`.
static inside::Later<Reply> as_long_as_awaited(const inside::Later<Reply>& asked) {
  const auto waiting = std::make_shared<std::function<void(Reply)>>();
  return inside::Later<Reply>([waiting, start = asked.start](auto bring) {
    *waiting = std::move(bring);
    // Only a weak pointer goes along, or a pending timer would keep `waiting` alive after its
    // task. The function is taken out when called, so a question may bring one reply at most.
    start([waiting = std::weak_ptr(waiting)](Reply reply) {
      if (const auto bring = waiting.lock()) std::exchange(*bring, nullptr)(std::move(reply));
    });
  });
}

inside::Later<Reply> FlakyNet::ask(Request request) {
  // Read first, because the request is moved away in the next line.
  const Seconds patience = request.patience;
  const auto answered = delayed(answer(std::move(request)));
  const bool is_spoilt = spoils > 0 && _random.chance(spoils);
  return as_long_as_awaited(is_spoilt ? spoilt(answered, patience) : answered);
}

// The net is busy as long as `counted` lives, which is until the answer has come or nobody waits for it.
inside::Later<Reply> FlakyNet::answer(Request request) {
  if (_is_cut)
    return inside::Later<Reply>([this](auto bring) { _clockwork->after(0, [bring] { bring({}); }); });
  const auto asked = _under->ask(std::move(request));
  // The lambda holds shared counters rather than `this`. `before` is taken when the question is
  // asked: if it was 2 and a cut has made it 3, the reply is BROKEN, even if the net is mended by
  // then.
  return inside::Later<Reply>(
      [start = asked.start, heard = heard, questions = _questions, cuts = _cuts, before = *_cuts](
          auto bring) {
        // The deleter runs even for a null pointer, once the last copy of the callback is gone,
        // whether or not it was called.
        const std::shared_ptr<void> counted(nullptr, [questions](void*) { --*questions; });
        ++*questions;
        start([bring, heard, counted, cuts, before](Reply reply) {
          *heard += reply.body + "\n";
          bring(*cuts == before ? std::move(reply) : Reply{.outcome = Reply::BROKEN});
        });
      });
}

inside::Later<Reply> FlakyNet::delayed(const inside::Later<Reply>& asked) {
  if (most_latency == 0 || _is_cut) return asked;
  const Seconds there = _random.between(least_latency, most_latency),
                back = _random.between(least_latency, most_latency);
  return inside::Later<Reply>([this, there, back, start = asked.start](auto bring) {
    const auto arrives = [this, back, bring](const Reply& reply) {
      _clockwork->after(back, [bring, reply] { bring(reply); }, REAL);
    };
    _clockwork->after(there, [start, arrives] { start(arrives); }, REAL);
  });
}

inside::Later<Reply> FlakyNet::spoilt(const inside::Later<Reply>& asked, Seconds patience) {
  enum { UNHEARD, UNANSWERED, LATE, BROKEN, REFUSED, KINDS };
  // All draws are made here, whatever the kind, so each spoilt question uses up the same part of
  // the random sequence.
  const int what = _random.pick(KINDS);
  const Seconds late = _random.between(0, patience);
  const int status = std::array{401, 403, 500, 503}[size_t(_random.pick(4))];
  return inside::Later<Reply>([this, what, late, status, patience, start = asked.start](auto bring) {
    const auto answer = [this, bring](Seconds when, const Reply& reply) {
      _clockwork->after(when, [bring, reply] { bring(reply); }, REAL);
    };
    if (what == REFUSED) return answer(0.1, {Reply::ARRIVED, status, "<html>"});
    // UNHEARD and UNANSWERED look alike to the asker, a timeout, but in the second case the
    // question still goes out and may have its effect on the server.
    if (what == UNHEARD || what == UNANSWERED) answer(patience, {Reply::TIMED_OUT});
    if (what == UNHEARD) return;
    start([answer, what, late](Reply reply) {
      if (what == BROKEN) reply.body.resize(reply.body.size() / 2);
      if (what != UNANSWERED) answer(what == LATE ? late : 0, reply);
    });
  });
}

std::unique_ptr<Socket> FlakyNet::connect(Request request) {
  auto wire = std::make_unique<Wire>(*this, _is_cut ? nullptr : _under->connect(std::move(request)));
  // Broken off through the clock, not at once, so the caller can first listen to `closed`. He may
  // also have destroyed the wire by then, hence the look into _open.
  if (_is_cut)
    _clockwork->after(0, [this, it = wire.get()] {
      if (_open.contains(it)) it->break_off();
    });
  return wire;
}
