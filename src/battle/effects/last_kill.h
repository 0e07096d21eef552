#pragma once

#include "engine/widget.h"

// Frames the last blow of a match while the camera shows it once more, with the names of killer and victim.
class LastKill : public Widget {
 public:
  static constexpr Seconds LASTS = 1.6;  // real time, also in slow motion

  void show(std::string killer, std::string victim);

 private:
  Part picture() override;

  std::string _killer, _victim;
  Seconds _since = -LASTS;
};
