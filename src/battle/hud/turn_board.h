#pragma once

#include "catalogue/vehicle_definitions.h"
#include "engine/paint.h"

// Whose turn it is, by colour: on the top bar, and on the board.
inline constexpr Colour OWN_TURN = 0x2ee2b6, OTHERS_TURN = 0xffa248;

// Where somebody stands in the order after the shot that he prepares.
struct TurnPreview {
  bool is_double_turn = false;
  int projected_delay = 0, shot_cost = 0, target_rank = 1;
  std::string text = {};
};
TurnPreview compute_post_shot_turn_preview(int delay, int shot_cost, std::vector<int> others);

struct TurnRow {
  std::string name;
  MobileId mobile = "toy_soldier";
  Colour team;
  int delay = 0;  // as it's now, with the time that he has taken so far
  bool has_turn = false, is_own = false;
};

// Who comes when, and what the next shot changes about it.
struct TurnBoard {
  std::vector<TurnRow> rows;  // the next one first
  std::string preview;
  bool is_double_turn = false;

  static constexpr float WIDTH = 220;
  static float height(int rows);
  static std::string picture_of(MobileId);
  void paint(Painter p) const;

 private:
  void row(Painter, int number) const;
};

// The same in a few words. Whoever has the turn leads, whatever he has booked already.
struct TurnOrder {
  struct Next {
    int seat;  // as players read it
    std::string name;
    int delay;
  };
  std::vector<Next> all;
  void paint(Painter p) const;
};
