#pragma once

#include <optional>
#include <string>

#include "catalogue/seats.h"
#include "engine/core/record.h"

// Says whose turn is next and who has won. It plays no match: what it knows stands in the players' results.
class Referee {
 public:
  explicit Referee(int team_size);

  void hear(const Record& result);
  void charge(Seat, int delay);  // for a turn without a result
  void remove(Seat);             // he has left

  std::optional<Seat> next() const;
  int delay(Seat seat) const { return _seats[seat].delay; }
  SeatSet alive() const;
  std::optional<std::string> winner() const;  // "Aliados", "Inimigos" or "Nenhum"; nothing: it goes on

 private:
  struct Player {
    bool is_alive = false, has_left = false;
    int delay = 0, priority = 0;
  };
  BySeat<Player> _seats;
  std::string _named;  // by the last result
};
