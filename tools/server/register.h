#pragma once

#include <mutex>

#include "server/accounts.h"

// What players say of each other, and what is said of them: reports, blocks, the ranking, and the punishments
// that somebody has written down by hand. What phones tell of themselves is kept here, too. It waits for the
// disk, so call it aside.
class Register {
 public:
  Register(std::shared_ptr<Database>, Record version_policy);
  static bool takes_notes(Route);  // of whatever a phone tells
  ServerAnswer answer(Route, const Record& question, const Player&, double now);

 private:
  ServerAnswer write_down(Route, const Record& question, const Player&, double now);
  ServerAnswer block(std::string nickname, const std::string& target, const Player&, double now);
  ServerAnswer blocks_of(const Player&);
  ServerAnswer ranking(int most);
  std::vector<Record> best_players();
  ServerAnswer punishments(int most);

  const Record _version_policy;
  const std::shared_ptr<Database> _database;
  std::mutex _mutex;  // of the ranking
  std::vector<Record> _ranking;
  int64_t _ranked_at = -1;  // after how many changes of the base
};
