#pragma once

#include "network/api.h"
#include "profile/global_game.h"

struct RankedPlayer {
  std::string nickname;
  int level = 1;
  std::string mobile;  // its name, as players read it
  int64_t points = 0;
};
struct RankingRow {
  int place;
  RankedPlayer player;
  bool is_own;
};

struct Punishment {
  std::string nickname;
  bool is_permanent = true;
  std::string term;  // "PERMANENTE"
  std::string date, reason, source;
};

// Who's best this season, and who was punished. It keeps the server's last lists. Until the first ranking
// arrives, it shows the player among bots of about his level.
class Ranking : public Living {
 public:
  Ranking(Schedule&, Api&, const GlobalGame&, Random&);

  void refresh_ranking();  // one question at a time
  void refresh_punishments();

  std::vector<RankingRow> rows() const;  // the player is always among them
  const std::vector<Punishment>& punishments() const { return _punishments; }

 private:
  struct Listed {
    RankedPlayer player;
    std::string device_id;
  };
  Task ask_for_ranking();
  Task ask_for_punishments();
  bool is_own(const Listed&) const;
  RankedPlayer own() const;
  std::vector<RankingRow> first_rows() const;

  Api& _api;
  const GlobalGame& _game;
  std::vector<std::string> _bots;  // their names, until there's a list
  std::optional<std::vector<Listed>> _listed;
  std::vector<Punishment> _punishments;
  Task _asks_for_ranking, _asks_for_punishments;
};
