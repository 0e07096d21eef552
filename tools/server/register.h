#pragma once

#include "server/accounts.h"

// What players say of each other, and what is said of them: reports, blocks, the ranking, and the punishments
// that somebody has written down by hand. It waits for the disk, so call it aside.
class Register {
 public:
  explicit Register(std::shared_ptr<Database>);
  ServerAnswer answer(Route, const Record& question, const Player&, double now);

 private:
  ServerAnswer blocks_of(const Player&);
  ServerAnswer ranking(int most);
  ServerAnswer punishments(int most);

  const std::shared_ptr<Database> _its_base;
  Database& _base = *_its_base;
};
