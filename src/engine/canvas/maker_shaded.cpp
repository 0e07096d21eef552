#include "engine/canvas/maker.h"
#include "engine/core/image.h"

// What a part's shader works on: each picture, text, box and shape by itself, on a sheet of its own.
namespace engine::inside {

namespace {

constexpr float AROUND = 0.125f;  // a shader may paint so far outside its picture, in parts of it

std::shared_ptr<const Image> white() {
  Image image(1, 1);
  image.set(0, 0, WHITE);
  return std::make_shared<const Image>(std::move(image));
}

}  // namespace

// For what has no picture.
Stamp Maker::white_alone() {
  static const Picture picture = {.image = white()};
  return _sheets.picture_alone(picture);
}

// What is drawn is larger than the picture: a shader may paint outside.
void Maker::shaded(const Stamp& stamp, Rect to, Rect part, const Fill& fill) {
  if (stamp.sheet < 0) return;
  const Vec size = {std::abs(to.w) / part.w, to.h / part.h}, around = Vec{part.w, part.h} * AROUND;
  to = {to.x - AROUND * to.w, to.y - AROUND * to.h, to.w * (1 + 2 * AROUND), to.h * (1 + 2 * AROUND)};
  part = {part.x - around.x, part.y - around.y, part.w + 2 * around.x, part.h + 2 * around.y};
  if (!trim(stamp, around * Vec{stamp.width, stamp.height}, to, part)) return;
  stretch(Stretch::SHADED, &stamp).size = size;
  const uint32_t top = inked(Ink(fill.top).packed()), bottom = inked(Ink(fill.bottom).packed());
  for (const Vec side : {Vec{0, 0}, Vec{1, 0}, Vec{1, 1}, Vec{0, 1}}) {
    const Vec on_picture = Vec{part.x, part.y} + side * Vec{part.w, part.h};
    const Vec in_command = Vec{to.x, to.y} + side * Vec{to.w, to.h};
    corner(_command->frame(in_command), on_picture, side.y > 0 ? bottom : top);
  }
}

// Without a picture to repeat, the mesh counts as a white one as large as itself.
void Maker::put_shaded_mesh(const Stamp* repeated, Vec size) {
  Vec least = {}, by = 1;
  if (!repeated) {
    Vec most = least = _mesh.corners[0].at;
    for (const Mesh::Corner& it : _mesh.corners) {
      least = {std::min(least.x, it.at.x), std::min(least.y, it.at.y)};
      most = {std::max(most.x, it.at.x), std::max(most.y, it.at.y)};
    }
    size = most - least;
    by = {1 / std::max(size.x, 1e-6f), 1 / std::max(size.y, 1e-6f)};
  }
  const Stamp white = repeated ? Stamp{} : white_alone();
  Stretch& it = stretch(Stretch::SHADED, repeated ? repeated : &white, false);
  it.size = size, it.repeats = repeated;
  add_triangles(it);
  for (const Mesh::Corner& from : _mesh.corners)
    corner(_command->frame(from.at), repeated ? from.on_picture : (from.at - least) * by, inked(from.colour));
}

}  // namespace engine::inside
