#pragma once

#include <optional>
#include <string>
#include <vector>

#include "battle/flow/shot_resolution.h"

// Says whose turn is next, who has won, and what of a result counts. It plays no match: what it knows stands
// in the players' results.
class Referee {
 public:
  explicit Referee(int team_size);

  // What others may hear of it, by whoever speaks for that seat. Without a shot it has changed nobody but
  // himself, and can't have won.
  Record hear(const Record& result, Seat whose, Seat by, bool has_shot);
  std::vector<Record> players() const;  // as they stand, for whoever comes back
  void begin_turn();             // all keep their distance to whoever is next, as their phones count it
  void charge(Seat, int delay);  // for a turn without a result
  void pass_over(SeatSet);       // somebody else is next, if there is one
  void remove(Seat);             // he has left

  std::optional<Seat> next() const { return next_of(alive()); }
  int delay(Seat seat) const { return _seats[seat].delay; }
  SeatSet alive() const;
  std::optional<std::string> winner() const;  // "Aliados", "Inimigos" or "Nenhum"; nothing: it goes on

 private:
  struct Player {
    bool plays = false, is_alive = false, has_left = false;
    int delay = 0, priority = 0, craters = 0;
    std::optional<ResolvedTankState> state = {};  // by the last result that could change it
    bool is_sure = false;                         // until then it's as another one sees him
  };
  std::optional<Seat> next_of(SeatSet) const;
  static void hear_of(Player&, const Record& told, bool is_own, bool has_shot);
  void hear_of_match(const Record& result, Team shooters, bool has_shot);
  std::vector<CraterEntry> craters_in(const Record& result, Seat by);  // which counts them
  std::vector<Record> described(auto is_known) const;
  BySeat<Player> _seats;
  std::string _told_winner;  // by the last result
  Record _of_match;          // what the results so far have told beside craters and players
};
