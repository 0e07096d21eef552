/*
 * Places decorations on the island and decides which of them fall as the ground changes. The
 * constructor lays them out through place; settle is then to be called after changes and either
 * drops a prop, lowers it to the new ground or leaves it. Both work from the island's column
 * table, and the count of restorations tells settle when to begin afresh.
 */
#include "world/rules/standing_props.h"

namespace {

constexpr double LOWEST_GROUND = 1020;
constexpr double BRIDGE_HALF = 140, BRIDGE_SAG = 36;

using Prop = StandingProps::Prop;

// The bridge's key, wherever it is in the list, chooses a fixed layout and the other keys are
// ignored. Otherwise the first key alone is used, four times.
std::vector<Prop> layout(const std::vector<std::string>& keys) {
  if (std::ranges::find(keys, "prop_bridge") != keys.end())
    return {
        {0, "prop_grass_tuft", 195, 46, false, false},
        {1, "prop_totem", 310, 132, false, false},
        {2, "prop_mushrooms", 790, 76, false, false},
        {3, "prop_bridge", ARENA_CENTER_X, 106, false, true},
        {4, "prop_mushrooms", 2050, 92, true, false},
        {5, "prop_totem", 2490, 128, true, false},
        {6, "prop_grass_tuft", 2645, 48, true, false},
    };
  if (keys.empty()) return {};
  return {
      {0, keys[0], 255, 128, false, false},
      {1, keys[0], 865, 98, true, false},
      {2, keys[0], 1975, 102, false, false},
      {3, keys[0], 2585, 126, true, false},
  };
}

// Measures the slope between two points 36 px apart. As y grows downwards, a positive angle falls
// to the right; a drop of 10 px is about 15.5 degrees, cut to 14 when that is the most.
double tilt(const ColumnTable& columns, double x, double reference_y, double most_degrees) {
  const double left = columns.get_surface_y_at(x - 18, reference_y);
  const double right = columns.get_surface_y_at(x + 18, reference_y);
  if (!is_ground(left) || !is_ground(right)) return 0;
  const double most = most_degrees * PI / 180;
  return std::clamp(exact::atan2(right - left, 36), -most, most);
}

bool is_at_a_cliff(const ColumnTable& columns, const Prop& prop) {
  const auto is_cliff = [&](double x) {
    // A step up counts as much as a step down, and so does missing ground, whose y of 2000 is far
    // from the base.
    return std::abs(columns.get_surface_y_at(x, prop.base_y - 32) - prop.base_y) > 20;
  };
  return is_cliff(prop.x - 26) || is_cliff(prop.x + 26);
}

bool bridges(const ColumnTable& columns, const Prop& prop) {
  const auto holds = [&](double x) {
    return columns.has_solid_ground_below(x, prop.base_y - 24) &&
           std::abs(columns.get_surface_y_at(x, prop.base_y - 32) - prop.base_y) <= BRIDGE_SAG;
  };
  return holds(prop.x - BRIDGE_HALF) && holds(prop.x + BRIDGE_HALF);
}

// Sinking more than 26 px fells a prop whatever the cause. Between 6 and 26 it falls only if a
// crater reaches its foot: 10 px lower without one, it just settles. A bridge also falls when
// either end loses its hold.
bool falls(const Prop& prop, const Island& island, double ground_y) {
  const ColumnTable& columns = island.columns();
  const double sunk = ground_y - prop.base_y;
  if (!is_ground(ground_y) || sunk > 26 || !columns.has_solid_ground_below(prop.x, prop.base_y - 24))
    return true;
  if (prop.is_bridge && !bridges(columns, prop)) return true;
  return sunk > 6 && std::ranges::any_of(island.carved_craters_history(), [&](const CraterEntry& crater) {
           return crater.reaches(prop.x, prop.base_y, 6);
         });
}

}  // namespace

StandingProps::StandingProps(std::vector<std::string> surface_prop_keys, const Island& island)
    : _keys(std::move(surface_prop_keys)) {
  place(island);
}

void StandingProps::place(const Island& island) {
  _times_restored = island.times_restored();
  _props = layout(_keys);
  const ColumnTable& columns = island.columns();
  for (Prop& prop : _props) {
    prop.base_y = columns.get_surface_y_at(prop.x);
    if (!prop.is_bridge) prop.tilt = tilt(columns, prop.x, ColumnTable::NO_REFERENCE, 14);
    prop.at_a_cliff = is_at_a_cliff(columns, prop);
  }
  std::erase_if(_props, [&](const Prop& prop) {
    // Missing ground answers 2000, so this limit removes props with nothing under them too.
    return prop.base_y >= LOWEST_GROUND || (prop.is_bridge && !bridges(columns, prop));
  });
}

std::vector<Prop> StandingProps::settle(const Island& island) {
  // Must come before the checks for falling, because the old props no longer match the restored
  // island.
  if (_times_restored != island.times_restored()) {
    place(island);
    return {};
  }
  const ColumnTable& columns = island.columns();
  std::vector<Prop> fallen;
  std::erase_if(_props, [&](Prop& prop) {
    const double ground_y = columns.get_surface_y_at(prop.x, prop.base_y - 32);
    if (falls(prop, island, ground_y)) {
      // Copied before anything is changed, so the caller gets the base and tilt it had while
      // standing.
      fallen.push_back(prop);
      return true;
    }
    // Smaller changes leave base_y alone, so slow sinking adds up until it passes 0.8. A bridge
    // keeps its first base, and its sinking is measured from there.
    if (!prop.is_bridge && std::abs(ground_y - prop.base_y) > 0.8) {
      prop.base_y = ground_y;
      prop.tilt = tilt(columns, prop.x, ground_y - 32, 18);
    }
    prop.at_a_cliff = is_at_a_cliff(columns, prop);
    return false;
  });
  return fallen;
}
