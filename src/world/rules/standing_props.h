#pragma once

#include "world/rules/island.h"

// Totems, monuments and the bridge: where each stands on the island, and when it falls. They are in nobody's
// way.
class StandingProps {
 public:
  struct Prop {
    int index;        // its row in the layout
    std::string key;  // its picture in src/assets/terrain/props
    double x, height;
    bool mirrored, is_bridge;
    double base_y = 0;  // of the ground under it
    double tilt = 0;
    bool at_a_cliff = false;  // where no shadow can lie
  };

  StandingProps(std::vector<std::string> surface_prop_keys, const Island&);
  const std::vector<Prop>& all() const { return _props; }

  // After the island changed. What fell is returned as it stood, and gone. After a full replay of the craters
  // all stand again, but no bridge hangs in the air.
  std::vector<Prop> settle(const Island&);

 private:
  void place(const Island&);

  std::vector<std::string> _keys;
  std::vector<Prop> _props;
  int _times_restored = 0;
};
