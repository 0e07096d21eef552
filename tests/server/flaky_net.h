#pragma once

#include <deque>
#include <set>

#include "engine/core/life.h"
#include "engine/net.h"

// One phone's connection, which may be slow, repeat itself and break. What is on its way waits here, not in a
// socket, so the seed alone decides what is lost when it breaks.
class FlakyNet : public Net {
 public:
  FlakyNet(Schedule& schedule, std::unique_ptr<Net> under, uint64_t seed)
      : _clockwork(schedule), _under(std::move(under)), _random(seed) {}

  Seconds least_latency = 0, most_latency = 0;  // each way
  double repeats = 0;                           // the part of all frames that is sent twice
  double spoils = 0;  // the part of all questions whose answer comes late, never or broken, or is a refusal
  const std::shared_ptr<std::string> heard =
      std::make_shared<std::string>();  // all that the server has sent here

  void cut();
  void mend() { _is_cut = false; }
  bool is_cut() const { return _is_cut; }
  bool is_busy() const { return *_questions > 0; }

  inside::Later<Reply> ask(Request) override;
  std::unique_ptr<Socket> connect(Request) override;

 private:
  struct Clockwork : Living {
    explicit Clockwork(Schedule& schedule) : Living(schedule) {}
    using Living::after;
    using Living::listen;
    using Living::now;
  };
  struct Wire;
  struct Way {  // in one direction: nothing overtakes
    Seconds last = 0;
    std::deque<std::function<void()>> arrivals = {};
  };
  inside::Later<Reply> answer(Request);
  inside::Later<Reply> delayed(const inside::Later<Reply>& answer);
  inside::Later<Reply> spoilt(const inside::Later<Reply>& answer, Seconds patience);
  void on_its_way(Wire&, Way&, std::function<void()> arrives);

  Own<Clockwork> _clockwork;
  const std::unique_ptr<Net> _under;
  Random _random;
  std::set<Wire*> _open;
  const std::shared_ptr<int> _questions = std::make_shared<int>(0), _cuts = std::make_shared<int>(0);
  bool _is_cut = false;
};
