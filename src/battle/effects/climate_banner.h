#pragma once

#include "engine/widget.h"
#include "world/rules/satellite_system.h"

// Announces a weather that changes shots: each time that it begins, and when the battle is entered during it.
// The sky shows it all the time.
class ClimateBanner : public Widget {
 public:
  explicit ClimateBanner(const SatelliteSystem&);

  bool is_telling() const;

  Signal<const char*> announced;  // the key of its sound

 private:
  void entered() override { tell(); }
  void tell();
  Part picture() override;

  WeatherPhase _phase;
  Seconds _told_at = -10;
};
