/*
 * Draws a Sketch on a Painter. World places are shifted by the view's corner and scaled; then rock
 * goes down first, and lines, marks, notes and the title follow, so later layers cover earlier
 * ones.
 */
#include "sketch.h"

void Sketch::paint(Painter p) const {
  // The smaller ratio keeps the whole view inside the picture: 1420 by 1060 gives min(0.5, 1) =
  // 0.5 for the default view.
  const double scale = std::min(p.size().x / view.w, p.size().y / view.h);
  const auto place = [&](Vec world) { return Vec((world.x - view.x) * scale, (world.y - view.y) * scale); };
  // Takes its points by value, so the sketch's own world points stay unchanged.
  const auto placed = [&](std::vector<Vec> points) {
    for (Vec& point : points) point = place(point);
    return points;
  };
  std::vector<Outline> outlines;
  for (const Outline& outline : rock) outlines.push_back(placed(outline));
  p.fill(outlines, {0x365b46, 1.0});
  for (const Outline& outline : outlines) p.line(outline, {.colour = 0x86efac, .width = 1, .closed = true});

  for (const Line& line : lines) {
    if (line.dots)
      for (const Vec point : line.points) p.disc(place(point), line.width, line.colour);
    else
      p.line(placed(line.points), {.colour = line.colour, .width = line.width, .round = true});
  }
  // A mark's radius is a world length and scales; its stroke width does not.
  for (const Mark& mark : marks)
    p.ring(place(mark.place), mark.radius * scale, {.colour = mark.colour, .width = 1});
  for (const Note& note : notes)
    p.write({.text = note.text, .size = 12, .colour = note.colour, .outline = 2}, place(note.place));
  p.write({.text = title, .size = 15, .outline = 3, .across = BEGIN}, {8, 18});
}
