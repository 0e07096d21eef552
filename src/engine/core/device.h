#pragma once

#include <string>

#include "engine/core/values.h"

namespace engine {

struct Day {
  int year = 1970, month = 1, day = 1;
  bool operator==(const Day&) const = default;
};

struct Device {  // what the machine offers beside a glass and a loudspeaker
  virtual ~Device() = default;
  virtual void vibrate(Seconds) = 0;
  virtual void open_link(const std::string& url) = 0;
  virtual void limit_frames(int a_second) = 0;  // 0: as many as the glass shows
  virtual int refresh_rate() const = 0;
  virtual bool online() const = 0;
  virtual double wall_clock() const = 0;  // seconds since 1970
  virtual Day local_day() const = 0;
  virtual std::string unique_id() const = 0;    // empty: the system tells none
  virtual std::string system_name() const = 0;  // "Linux"
  virtual std::string system_version() const = 0;
  virtual std::string setting(const char* name) const = 0;  // from the program's environment; empty: none
};

}  // namespace engine
