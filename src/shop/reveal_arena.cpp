/*
 * Paints one moment of the light show around an unwrapped item. RevealArena::paint gathers the
 * measures, the rarity's spotlight and two painters, a plain and a glowing one, in a Scene, and
 * then draws from back to front: pillar, podium, rays, rings, sparks, flash. No step keeps
 * anything for the next frame; movement comes from formulas over the time, so a moment can be
 * painted alone or out of order.
 */
#include "shop/reveal_arena.h"

#include "kit/backdrops.h"
#include "kit/light.h"
#include "shop/rules/rarity_spotlight.h"

namespace {

constexpr Colour CORE = 0xfff5c7;
constexpr float ABOVE_EDGE = 34;  // as high lies the floor

// Growth from 0 to 1 that then stays: 0.07 s of 0.28 s gives 0.25, and 5 s gives 1.
double grown(Seconds time, Seconds takes) {
  return std::min(1.0, time / takes);
}
double lap(double turns) {  // 0 to 1, again and again
  // For example, 2.3 turns give 0.3.
  return turns - std::floor(turns);
}

// The fields are set in the order they are declared, so p must stay before size, and size before
// middle and floor, which are worked out from it.
struct Scene {
  const Painter p, glows;
  const Rarity rarity;
  const RaritySpotlight& spotlight;
  const Seconds time;
  const Vec size = p.size(), middle = RevealArena::middle(size);
  const float floor = size.y - ABOVE_EDGE;

  // Relies on the order of the enum: epic and what is above it.
  bool has_two_lights() const { return rarity >= Rarity::EPIC; }
  // Breathes between 82 and 86. The sparks of a standard item use it too, which keeps them on the
  // ring.
  double ring() const { return 84 + 2 * std::sin(3 * time); }

  void pillar() const;
  void rays() const;
  void ray(double angle, double spread, double length, Colour) const;
  void rings() const;
  void sparks() const;
  void star(Vec at, double radius, Colour) const;
  void crystal(Vec at, double radius, Colour) const;
  void flash() const;
};

void Scene::pillar() const {
  // Opens within 0.28 s, then wavers between 0.76 and 1 of the full width.
  const double width = grown(time, 0.28) * (0.88 + 0.12 * std::sin(7.5 * time));
  // The white core holds 0.5 for half a second, then dims to 0.5 * 0.35 = 0.175, reached after
  // about 1.94 s.
  const double core = 0.5 * (1 - std::clamp(0.45 * (time - 0.5), 0.0, 0.65));
  const Vec above = {middle.x, 4}, below = {middle.x, floor}, between = {middle.x, middle.y * 0.6f};
  // Two pieces that meet at the same colour, so no seam shows: the upper one comes out of nothing,
  // the lower one loses a little towards the floor.
  const auto beam = [&](double wide, Colour colour) {  // out of the dark
    shine(glows, above, between, wide * width, colour.faded(0), colour);
    shine(glows, between, below, wide * width, colour, colour.faded(0.7));
  };
  beam(154, {spotlight.light, 0.4});
  beam(62, {CORE, core});
}

void Scene::rays() const {
  // The smaller side decides: on 600 by 800 it is 1.25 * min(276, 352) = 345, reached after 0.32
  // s.
  const double length = 1.25 * std::min(0.46 * size.x, 0.44 * size.y) * grown(time, 0.32);
  // With counter-rotation a step draws two rays, one for each direction, so half the steps give
  // the same number: 12 rays are 6 pairs. An odd count loses one.
  const int count = spotlight.counter_rotates ? spotlight.rays / 2 : spotlight.rays;
  for (int i = 0; i < count; ++i) {
    const double angle = 2 * PI * i / count;
    if (!spotlight.counter_rotates) {
      ray(angle + 0.65 * time, 0.13, length, {spotlight.light, 0.37});
      continue;
    }
    ray(angle + 0.19 - 0.62 * time, 0.11, 0.94 * length, {spotlight.second_light, 0.37});
    ray(angle + 0.74 * time, 0.12, length, {spotlight.light, 0.48});
  }
}

// Bright along its middle, it fades to both sides and to its end.
void Scene::ray(double angle, double spread, double length, Colour colour) const {
  constexpr double BEGINS = 14;
  // At time 0 the length is 0; without this the ray would point backwards until it had outgrown
  // its start.
  if (length <= BEGINS) return;
  const Vec from = middle + at_angle(angle, BEGINS), to = middle + at_angle(angle, length);
  const Colour dark = colour.faded(0);
  for (const int side : {-1, 1}) {
    const Vec near = middle + at_angle(angle + side * 0.4 * spread, BEGINS),
              far = middle + at_angle(angle + side * 1.3 * spread, 1.05 * length);
    // Two triangles for each side, and both sides share the edge from "from" to "to". Only "from"
    // carries the colour, so the light runs out in the other corners.
    const Vec corners[] = {from, to, far, from, far, near};
    const Colour colours[] = {colour, dark, dark, colour, dark, dark};
    glows.mesh(corners, colours, {}, {});
  }
}

void Scene::rings() const {
  constexpr Seconds EACH = 1.35, APART = 0.18;
  shine_around(glows, middle, 120, {spotlight.light, 0.5});
  p.ring(middle, ring(), {.colour = {spotlight.light, 0.45}, .width = 1.6});
  if (has_two_lights())
    p.ring(middle, 1.22 * ring(), {.colour = {spotlight.second_light, 0.36}, .width = 1.4});
  // Ring i sets out 0.18 * i seconds late, the third at 0.36. The loop stops at the first one not
  // yet due; lap() would otherwise wrap its negative time and show it halfway out.
  for (int i = 0; i < spotlight.rings && time >= APART * i; ++i) {
    // How far the ring has run. For i = 1 at 0.855 s it is 0.675 / 1.35 = 0.5, so the strength is
    // 0.26. The ellipse on the floor uses the same value and spreads in step.
    const double part = lap((time - APART * i) / EACH), strength = 0.52 * (1 - part);
    const Colour colour = i % 2 && has_two_lights() ? spotlight.second_light : spotlight.light;
    glows.ring(
        middle,
        mix(26, 0.47 * std::min(size.x, size.y), part),
        {.colour = {colour, strength}, .width = 2.2 + 5 * (1 - part)});
    glows.ring(
        {middle.x, floor},
        {42 + 86 * part, 7 + 15 * part},
        {.colour = {colour, 0.85 * strength}, .width = 1.8 + 2 * (1 - part)});
  }
}

// Rare and legendary ones rise, epic ones circle the item, common ones ride on the ring.
void Scene::sparks() const {
  // Seeded by the rarity alone, so each frame throws the same numbers and a spark keeps its path.
  // The four throws after the angle's come before the switch; one more or one fewer would move the
  // sparks that follow.
  Random dice(1045 + uint64_t(rarity));
  for (int i = 0; i < spotlight.sparks; ++i) {
    const double angle = 2 * PI * i / spotlight.sparks + dice.between(-0.18, 0.18);
    const double away = dice.between(0.24, 0.92), speed = dice.between(0.45, 1.15);
    const double phase = dice.between(0, 2 * PI), radius = dice.between(3.2, 7.4);
    const Colour colour = i % 3 ? spotlight.light.mixed(WHITE, 0.28) : spotlight.second_light;
    switch (rarity) {
      case Rarity::STANDARD: {
        const double twinkle = 0.55 + 0.35 * std::sin(4 * time + phase);
        star(middle + at_angle(angle + 0.35 * time, ring()), 5.2, {WHITE, twinkle});
        break;
      }
      case Rarity::RARE: {
        // The phase spreads the sparks over the height. The strength follows sin(PI * risen),
        // which is 0 at both ends, so the jump from the top back to the floor isn't seen.
        const double risen = lap(0.52 * speed * time + phase / (2 * PI));
        star(
            {middle.x + std::cos(angle) * 112 * away, mix(floor - 4, 42, risen)},
            0.85 * radius,
            {spotlight.light, 0.88 * std::sin(PI * risen)});
        break;
      }
      case Rarity::EPIC: {
        const Vec orbit = at_angle(angle + 0.55 * speed * time, 48 + 98 * away) * Vec(1, 0.86);
        const double twinkle = 0.55 + 0.45 * std::sin(5 * time + phase);
        // On its flattened orbit a crystal also drifts up by as much as 26 and starts over, at
        // speed 1 after 26 / 18 = 1.44 s.
        crystal(
            middle + orbit - Vec(0, 26 * lap(18 * speed * time / 26)),
            0.9 * radius,
            {colour, twinkle * grown(time, 0.4)});
        break;
      }
      case Rarity::LEGENDARY: {
        const double risen = lap(0.55 * speed * time + phase / (2 * PI));
        const double sways = std::sin(3.1 * phase + 1.4 * time) * 0.4 * size.x * away;
        star({middle.x + sways, mix(floor - 6, 22, risen)}, radius, {colour, 0.92 * std::sin(PI * risen)});
      }
    }
  }
}

void Scene::star(Vec at, double radius, Colour colour) const {
  // Tips at r and notches at 0.26 * r take turns around the centre.
  const double r = radius, e = 0.26 * r;
  const Vec points[] = {{0, -r}, {e, -e}, {r, 0}, {e, e}, {0, r}, {-e, e}, {-r, 0}, {-e, -e}};
  shine_around(glows, at, r * 1.8, colour.faded(0.5));
  p.at(at).fill(points, colour);
}

void Scene::crystal(Vec at, double radius, Colour colour) const {
  const double r = radius;
  const Vec points[] = {{0, -1.25 * r}, {0.72 * r, 0}, {0, 1.25 * r}, {-0.72 * r, 0}};
  shine_around(glows, at, r * 2, colour.faded(0.5));
  p.at(at).fill(points, colour);
}

void Scene::flash() const {
  constexpr Seconds TAKES = 0.22;
  // Standard items have no flash. For the others it fades evenly: halfway, at 0.11 s, a legendary
  // one is at 0.5 and the rest at 0.325.
  if (rarity == Rarity::STANDARD || time >= TAKES) return;
  const double strength = rarity == Rarity::LEGENDARY ? 1 : 0.65;
  shine_around(glows, middle, 190, {WHITE, strength * (1 - time / TAKES)});
}

}  // namespace

void RevealArena::paint(Painter p) const {
  constexpr float STAND = 220;
  const Scene scene{p, p.glowing(), rarity, spotlight_of(rarity), time};
  if (scene.spotlight.has_pillar) scene.pillar();
  p.draw(Podium{scene.spotlight.light}, {scene.middle.x - STAND / 2, 0, STAND, p.size().y - 6});
  if (scene.spotlight.rays) scene.rays();
  scene.rings();
  scene.sparks();
  scene.flash();
}
