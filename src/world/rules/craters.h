#pragma once

#include "engine/core/record.h"

// A crater as players tell it to each other, in steps of 0.01: all cut the same hole.
struct CraterEntry {
  double x = 0, y = 0, radius = 0;

  CraterEntry() = default;
  CraterEntry(double x, double y, double radius);  // rounds
  bool valid() const;                              // or else it's ignored
  bool same_as(const CraterEntry&) const;          // nearly
  bool reaches(double x, double y, double beyond_radius) const;
  bool operator==(const CraterEntry&) const = default;
};

// A peer's list, in any of the forms that have been sent. Invalid entries are left out. Nothing: the message
// has no list, or one that no match can have. That isn't an empty list, which restores the island.
std::optional<std::vector<CraterEntry>> read_craters(const Record& message, const char* key);
std::vector<Record> written(const std::vector<CraterEntry>&);
