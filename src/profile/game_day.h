#pragma once

#include <optional>

#include "engine/core/device.h"

class Date {  // counted, so that days can be compared and added
 public:
  constexpr Date() = default;  // 1970-01-01
  explicit Date(const Day&);
  static std::optional<Date> read(const std::string& key);  // nothing: that's no date

  std::string key() const;       // "2026-01-08"
  std::string week_key() const;  // "WEEK_2026-01-05", which was its Monday
  int weekday() const;           // Monday is 0

  Date operator+(int days) const;
  int operator-(Date before) const { return _days - before._days; }
  auto operator<=>(const Date&) const = default;

 private:
  int _days = 0;
};

// The day to which missions and calendar belong. It follows the device's date, but neither a journey over the
// date line nor a wrong clock begins a day twice, since each new day pays again.
struct GameDay {
  std::optional<Date> today;  // nothing: no day has begun yet
  int correction = 0;         // days that the device's clock is behind

  bool update(Date device);  // true: a new day has begun
  // Servers are in other time zones: only if both are more than a day apart is the device's clock wrong.
  void correct(Date server, Date device);
};
