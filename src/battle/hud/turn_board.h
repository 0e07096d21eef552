#pragma once

#include "catalogue/vehicle_definitions.h"
#include "engine/paint.h"

// Whose turn it is, by colour: on the top bar, and on the board.
inline constexpr Colour OWN_TURN = 0x2ee2b6, OTHERS_TURN = 0xffa248;

// A player's place in the order of turns after the next shot.
struct TurnPreview {
  bool is_double_turn = false;
  int projected_delay = 0, shot_cost = 0, target_rank = 1;
  std::string text = {};
};
TurnPreview compute_post_shot_turn_preview(int delay, int shot_cost, const std::vector<int>& others);

struct TurnRow {
  std::string name;
  MobileId mobile = "toy_soldier";
  Colour team;
  int delay = 0;  // with the time that the current turn has taken so far
  bool has_turn = false, is_own = false;
};

// The order of turns, and what the next shot will change about it.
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

// The same in a few words. The player on turn comes first, even if others have less delay by now.
struct TurnOrder {
  struct Next {
    int seat;  // as players read it
    std::string name;
    int delay;
  };
  std::vector<Next> all;
  void paint(Painter p) const;
};
