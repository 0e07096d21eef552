#pragma once

#include "engine/widget.h"
#include "world/rules/satellite_system.h"

// Announces a weather that changes shots: once each time that it comes, and to whoever enters a battle in it.
// The sky shows it all the while.
class ClimateBanner : public Widget {
 public:
  explicit ClimateBanner(const SatelliteSystem&);

  bool is_telling() const;

  Signal<const char*> announced;  // the key of its cue

 private:
  void entered() override { tell(); }
  void tell();
  Part picture() override;

  WeatherPhase _phase;
  Seconds _told_at = -10;
};
