#pragma once

#include <unordered_map>

#include "engine/controls.h"

namespace engine::inside {

// What the boxes on the glass are like: a record for each, as number() writes it and a shader reads it from a
// texture. Equal boxes share one.
class Boxes {
 public:
  // Texels of a record, and records in the texture. The shaders in programs.cpp count on the first two.
  static constexpr int TEXELS = 8, ACROSS = 128, DOWN = 256;
  using Record = std::array<float, size_t(TEXELS) * 4>;

  void begin_frame();
  void forget();
  // The number of its record, never 0. `margin` is the room around it for its shadow and its soft edge.
  uint32_t number(const Box&, Vec size, float margin);
  uint32_t serial() const { return _serial; }  // when it changes, all numbers given before are void

  const std::vector<Record>& records() const { return _records; }
  size_t sent = 0;  // so many of them are in the texture already

 private:
  struct Hash {
    size_t operator()(const Record&) const;
  };
  std::vector<Record> _records = {Record{}};
  std::unordered_map<Record, uint32_t, Hash> _numbers;
  uint32_t _serial = 1;
};

}  // namespace engine::inside
