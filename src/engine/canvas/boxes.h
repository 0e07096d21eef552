#pragma once

#include <unordered_map>

#include "engine/controls.h"

namespace engine::inside {

// What the boxes on the glass are like, a record each, as a texture of numbers. Equal boxes share one.
class Boxes {
 public:
  static constexpr int TEXELS = 8, ACROSS = 128, DOWN = 256;  // of a record; records in the texture
  using Record = std::array<float, size_t(TEXELS) * 4>;

  void begin_frame();
  void forget();
  uint32_t number(const Box&, Vec size, float margin);  // never 0; `margin` is kept free around it
  uint32_t serial() const { return _serial; }           // another one: the numbers before are void

  const std::vector<Record>& all() const { return _records; }
  size_t known = 0;  // so many stand in the texture already

 private:
  struct Hash {
    size_t operator()(const Record&) const;
  };
  std::vector<Record> _records = {Record{}};
  std::unordered_map<Record, uint32_t, Hash> _numbers;
  uint32_t _serial = 1;
};

}  // namespace engine::inside
