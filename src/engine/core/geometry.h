#pragma once

#include <optional>

#include "engine/core/values.h"

// Outlines, and questions to them. Answers are exact, and the same on every phone.
namespace engine {

using Outline = std::vector<Vec>;

// All shapes at once, holes included: a hole runs the other way round than what it lies in.
std::vector<Outline> without(const std::vector<Outline>& shapes, const std::vector<Outline>& taken_out);
std::vector<Vec> triangles(const std::vector<Outline>& with_holes);  // three points each

struct Contact {
  Vec at, normal;
  float part = 0;  // of the way
};

class Ground {  // closed outlines in a grid, so that a thousand edges cost no more than ten
 public:
  explicit Ground(std::vector<Outline> outlines = {});
  void renew(std::vector<Outline> outlines, Rect changed);  // cheap when little of it changed
  const std::vector<Outline>& outlines() const;
  std::optional<Contact> ray(Vec from, Vec to) const;  // nearest hit, from outside or inside
  std::optional<Contact> circle(Vec from, Vec to, double radius) const;  // the same for a moving circle
  bool fits(Vec centre, double radius) const;
  bool solid(Vec) const;

 private:
  // whoever builds it decides
};

}  // namespace engine
