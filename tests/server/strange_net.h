#pragma once

#include <set>

#include "engine/core/life.h"
#include "engine/net.h"
#include "network/routes.h"

// Makes our server sound like another one: it calls everything by its other names and knows nothing of what
// is only ours. It passes on the end of a turn, and may return to everybody what he has said.
class Stranger : public Living {
 public:
  Stranger(Schedule& schedule, bool echoes) : Living(schedule), _echoes(echoes) {}
  std::unique_ptr<Net> translating(std::unique_ptr<Net>);

 private:
  struct StrangeNet;
  struct Wire;
  void pass_on(Wire& from, const std::string& frame);

  const bool _echoes;
  std::set<Wire*> _wires;
};
