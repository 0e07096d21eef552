#pragma once

#include <deque>
#include <set>

#include "engine/core/life.h"
#include "engine/net.h"

// One phone's network, which is slow, repeats itself and breaks. All of its chance comes from the seed: what
// is lost when it breaks is what is under way here, and not in some wire.
class FlakyNet : public Net {
 public:
  FlakyNet(Schedule& schedule, std::unique_ptr<Net> under, uint64_t seed)
      : _clockwork(schedule), _under(std::move(under)), _random(seed) {}

  Seconds least_latency = 0, most_latency = 0;  // each way
  double repeats = 0;                           // of all that is sent
  double spoils = 0;  // of all that is asked: the reply comes late, never, broken, or is a refusal
  const std::shared_ptr<std::string> heard = std::make_shared<std::string>();  // all that the server has said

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
