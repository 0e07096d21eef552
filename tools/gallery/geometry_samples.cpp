/*
 * Draws the results of the geometry functions so that they can be judged by eye. One rock lives
 * behind a shared pointer: a press replaces it, and each frame paints a copy. Triangles and ground
 * are worked out anew from that copy, so they match the rock as it is drawn.
 */
#include "gallery.h"

// An island that was blown to pieces, with the triangles that fill it, rays from a lamp and circles that fly
// until they touch something. A tap blows another hole.
namespace {

constexpr Colour SKY = 0x10243f, DUSK = 0x3b6c8f, GRASS = 0xa3d977, LIGHT = 0xffe08a, BALL = 0xff8f6b;

Outline disc(Vec centre, double radius) {
  Outline outline;
  // The last corner is at 27/28 of the turn; the first isn't repeated, since the outline is closed
  // by those who use it.
  for (int i = 0; i < 28; ++i) outline.push_back(centre + at_angle(2 * PI * i / 28, radius));
  return on_grid(outline);
}

std::vector<Outline> island() {
  Outline whole;
  for (int x = 90; x <= 1190; x += 10)
    whole.emplace_back(x, 330 + 34 * exact::sin(x / 95.0) + 16 * exact::sin(x / 31.0));
  // The underside runs back from right to left, so the outline goes round once. Its parabola is 0
  // at both ends and deepest at x = 640: 0.00095 * 550 * 550, about 287.
  for (int x = 1190; x >= 90; x -= 22)
    whole.emplace_back(x, 370 + 0.00095 * (x - 90.0) * (1190 - x) + 9 * exact::sin(x * 1.7));
  std::vector<Outline> rock = {on_grid(whole)};
  // A fixed seed brings the same holes at each opening.
  Random random(16);
  for (int i = 0; i < 26; ++i)
    rock =
        without(rock, {disc({random.between(140, 1140), random.between(310, 620)}, random.between(16, 58))});
  return rock;
}

struct Battered {
  std::vector<Outline> rock;

  void paint(Painter p) const {
    p.fill(rock, {0x9a6b4f, 0x4d3346});
    const std::vector<Vec> corners = triangles(rock);
    // Three corners in a row are one triangle.
    for (size_t i = 0; i < corners.size(); i += 3)
      p.line({corners[i], corners[i + 1], corners[i + 2]}, {.colour = {WHITE, 0.1}, .closed = true});
    for (const Outline& outline : rock)
      p.line(outline, {.colour = GRASS, .width = 3, .closed = true, .round = true});
    const Ground ground(rock);
    shine(p, ground, {640, 130});
    // From the first circle to the last, the angle goes from 1.1 to 1.95 and the radius from 12 to
    // 27. Straight down is about 1.57, so the first three lean right and the others left.
    for (int i = 0; i < 6; ++i) fly(p, ground, {130 + 200 * i, 90}, 1.1 + 0.17 * i, 12 + 3 * i);
  }

  static void shine(Painter p, const Ground& ground, Vec lamp) {
    for (double angle = 0.1; angle < 3.1; angle += 0.075) {
      const Vec end = lamp + at_angle(angle, 700);
      const std::optional<Contact> hit = ground.ray(lamp, end);
      // A ray that hits ends at the contact, still faintly visible; one that misses fades out at
      // its full 700.
      p.line(
          {lamp, hit ? hit->at : end}, {.width = 1.5, .colours = {{LIGHT, 0.7}, {LIGHT, hit ? 0.25 : 0.0}}});
      if (hit) p.disc(hit->at, 3, LIGHT);
    }
    p.disc(lamp, 9, LIGHT);
  }

  static void fly(Painter p, const Ground& ground, Vec from, double angle, double radius) {
    const Vec way = at_angle(angle, 800);
    const std::optional<Contact> hit = ground.circle(from, from + way, radius);
    // The share of the way flown before touching, 1 if nothing is met. With 0.5 the seven rings
    // spread over 400 of the 800, and the last marks the touch.
    const double part = hit ? hit->part : 1;
    for (int i = 0; i <= 6; ++i) p.ring(from + way * (part * i / 6), radius, {{BALL, 0.15 + 0.1 * i}, 2});
    if (!hit) return;
    p.disc(from + way * part, radius, {BALL, 0.6});
    p.line({hit->at, hit->at + hit->normal * (radius + 16)}, {.width = 2, .round = true});
  }
};

const Sample GEOMETRY("geometry", [](App) {
  const auto rock = std::make_shared<std::vector<Outline>>(island());
  const auto blow = [rock](Hold hold) { *rock = without(*rock, {disc(hold.at(), 45)}); };
  return [rock, blow] {
    return part(Box{{SKY, DUSK}}, {}, part(Battered{*rock}, {.least = {1280, 720}}, on_press(blow)));
  };
});

}  // namespace
