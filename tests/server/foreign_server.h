#pragma once

#include <set>

#include "engine/core/life.h"
#include "engine/net.h"
#include "network/routes.h"

// Stands between phones and our server, so that it looks like a foreign one: events and keys have their other
// names, and what only ours tells is missing. It passes on TURN_END to the other players, and may return to
// each player what he has said.
class ForeignServer : public Living {
 public:
  ForeignServer(Schedule& schedule, bool echoes) : Living(schedule), _echoes(echoes) {}
  std::unique_ptr<Net> translating(std::unique_ptr<Net>);

 private:
  struct TranslatingNet;
  struct Wire;
  void pass_on(Wire& from, const std::string& frame);

  const bool _echoes;
  std::set<Wire*> _wires;
};
