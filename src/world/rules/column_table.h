#pragma once

#include <memory>

#include "world/rules/island_shape.h"

// The island as columns of rock, 4 px apart, so that a question about the ground takes some nanoseconds,
// however battered it is. A plain value: bots think over a copy. Heights are NO_GROUND_Y where nothing is.
//
// A reference height asks for the floor of a body that is near it, and not for a ledge above: give one some
// way above the body's feet. NO_REFERENCE asks for the topmost ground.
class ColumnTable {
 public:
  static constexpr int LUT_COLUMN_COUNT = 841, LUT_STEP_PX = 4;
  static constexpr double LUT_INV_STEP = 0.25;
  static constexpr double NO_REFERENCE = -1000;  // as is all up to -500

  struct RockSpan {
    float top, bottom;
    bool operator==(const RockSpan&) const = default;
  };
  template <class T>
  using Columns = std::array<T, LUT_COLUMN_COUNT>;

  int revision = 0;                                   // changes with each crater, also where no rock did
  Columns<uint8_t> lut_span_pairs;                    // how many spans of rock a column has
  Columns<float> lut_single_top_y, lut_single_bot_y;  // of its topmost one
  Columns<float> lut_top_y;                           // of the topmost that is thick enough to stand on

  ColumnTable(std::shared_ptr<const IslandShape> uncarved, const std::vector<Outline>& rock);
  void renew(const std::vector<Outline>& rock);  // all columns: that takes no longer than finding the changed

  std::span<const RockSpan> spans(int column) const;  // from the top down
  static int nearest_column(double x);
  static double sample_x(int column);
  const IslandShape& uncarved() const { return *_uncarved; }

  bool is_point_solid(Vec) const;
  bool has_solid_ground_below(double x, double from_y = NO_REFERENCE) const;
  bool has_true_support_below_tank(double x, double tank_y, double half_width = 14) const;  // at any depth
  double get_surface_y_at(double x, double reference_y = NO_REFERENCE) const;
  double get_column_bottom_y_near(double x) const;    // the uncarved one's if no rock is near
  double find_safe_respawn_ground_y(double x) const;  // -1 where nobody may land

 private:
  struct Carrying;
  bool carries(double x, const Carrying&) const;
  double floor_for(int column, double reference_y) const;
  double lowest_bottom(int column) const;

  std::shared_ptr<const IslandShape> _uncarved;
  std::vector<RockSpan> _spans;
  std::array<uint32_t, LUT_COLUMN_COUNT + 1> _first;  // each column's first span
};
