/*
 * Gives equal boxes one number by writing each as a row of floats and looking that up in a map.
 * Numbers are places in the list of records, which only grows until forget() cuts it back and
 * raises the serial.
 */
#include "engine/canvas/boxes.h"

#include <bit>

#include "engine/canvas/mesh.h"

namespace engine::inside {

namespace {

constexpr size_t MANY = 4096;  // what moves leaves records behind

}  // namespace

size_t Boxes::Hash::operator()(const Record& record) const {
  uint64_t hash = 0;
  for (const float number : record)
    hash = (hash ^ std::bit_cast<uint32_t>(number)) * 0x9e3779b97f4a7c15ull, hash ^= hash >> 29;
  return hash;
}

void Boxes::begin_frame() {
  // Done between frames, since numbers given within one must hold until it's drawn.
  if (_records.size() > MANY) forget();
}

void Boxes::forget() {
  // The empty record at 0 stays, so real boxes start at 1.
  _records.resize(1);
  _numbers.clear();
  sent = 0;
  ++_serial;
}

uint32_t Boxes::number(const Box& box, Vec size, float margin) {
  Record record;
  float* to = record.data();
  // Adding 0 turns -0 into 0: the two are equal but differ in their bits, and so would hash apart.
  const auto add = [&](auto... numbers) { ((*to++ = float(numbers) + 0.f), ...); };
  const auto add_colour = [&](Colour colour) {
    const Ink ink(colour);
    add(ink.r, ink.g, ink.b, ink.a);
  };
  // Corners that don't fit beside each other shrink together.
  const Corners& corners = box.corners;
  // Corners of 8 on a box 12 wide need 16, so all four shrink by 0.75 to 6.
  const float most = std::min(
      {1.f,
       size.x / std::max(1e-6f, std::max(corners.left + corners.top, corners.right + corners.bottom)),
       size.y / std::max(1e-6f, std::max(corners.left + corners.bottom, corners.top + corners.right))});
  add(size.x, size.y, box.shadow.offset.x, box.shadow.offset.y);
  add(margin, box.shadow.blur, box.fold, 0);
  add(corners.left * most, corners.top * most, corners.right * most, corners.bottom * most);
  add(box.border.left, box.border.top, box.border.right, box.border.bottom);
  add_colour(box.fill.top);
  add_colour(box.fill.bottom);
  add_colour(box.border_colour);
  add_colour(box.shadow.colour);
  const auto [known, fresh] = _numbers.try_emplace(record, uint32_t(_records.size()));
  const bool has_room = _records.size() < size_t(ACROSS) * DOWN;  // otherwise it looks like the last one
  if (fresh && has_room) _records.push_back(record);
  return std::min(known->second, uint32_t(_records.size() - 1));
}

}  // namespace engine::inside
