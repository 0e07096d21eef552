#include "examples/tutorial_spotlight.h"

namespace {

constexpr Colour GOLDEN = 0xfde047, CYAN = 0x38bdf8, EMERALD = 0x34d399;

struct Ring {
  Rect around;
  Colour colour;
};
struct Callout {
  std::string text;
  Colour colour;
  Vec centre, tip;
};

// Everything that the step lights up. Whatever is nowhere on the glass drops out by itself.
struct Scene {
  std::vector<Rect> holes = {};
  std::vector<Ring> rings = {};
  std::vector<Callout> callouts = {};

  void hole(Rect at, double around) {
    if (!at.empty()) holes.push_back(at.grown(around));
  }
  void ring(Rect at, Colour colour, double around = 8) {
    hole(at, around);
    if (!at.empty()) rings.push_back({at, colour});
  }
  void say(const char* text, Colour colour, Rect about, Vec centre, Vec tip) {
    if (!about.empty()) callouts.push_back({text, colour, centre, tip});
  }
};

Vec above(Rect at, double by, double aside = 0) {
  return {at.centre().x + aside, at.y - by};
}
Vec below(Rect at, double by, double aside = 0) {
  return {at.centre().x + aside, at.y + at.h + by};
}

Rect arena(const HudPlaces& hud, Vec glass) {
  const float top = hud.top_bar.empty() ? 56 : std::max(54.f, hud.top_bar.y + hud.top_bar.h + 2);
  const float bottom = hud.weapons.empty() ? glass.y - 114 : std::min(glass.y - 114, hud.weapons.y - 4);
  const float left = hud.delays.empty() ? 212 : std::max(212.f, hud.delays.x + hud.delays.w + 4);
  return {left, top, std::max(320.f, glass.x - left), std::max(220.f, bottom - top)};
}

void hold_fire(Scene& scene, const HudPlaces& hud) {
  scene.ring(hud.fire, GOLDEN);
  scene.say("SEGURE AQUI!", GOLDEN, hud.fire, above(hud.fire, 52), above(hud.fire, 7));
}

Scene scene_of(const Lesson& lesson, const HudPlaces& hud, Vec glass) {
  Scene scene;
  scene.hole(arena(hud, glass), 0);
  const auto on_ruler = [&](double part, double up, double aside = 0) {
    return Vec{hud.ruler.x + hud.ruler.w * part + aside, hud.ruler.y - up};
  };
  const double ideal = lesson.ideal_force, last = lesson.last_force, lean = last <= ideal ? 1 : -1;

  switch (lesson.step) {
    case 1: {
      const Rect both = hud.left.with(hud.right);
      scene.hole(hud.pad.empty() ? both : hud.pad, 8);
      scene.ring(hud.left, GOLDEN);
      scene.ring(hud.right, GOLDEN);
      scene.say("USE ◀ ▶ (GASTA MOV)!", GOLDEN, both, above(hud.pad.with(both), 34, 28), above(both, 6));
      scene.ring(hud.delays, CYAN, 6);
      scene.say("SOMA LEVE +DELAY", CYAN, hud.delays, below(hud.delays, 32, 12), below(hud.delays, 4));
      break;
    }
    case 2:
      scene.hole(hud.pad, 8);
      scene.hole(hud.top_bar, 4);
      scene.ring(hud.up, GOLDEN);
      scene.ring(hud.down, GOLDEN);
      scene.ring(hud.angle, CYAN, 6);
      scene.ring(hud.wind, CYAN);
      scene.say("MIRE EM ▲ / ▼!", GOLDEN, hud.up, above(hud.up, 36, 22), above(hud.up, 6));
      scene.say("CONFIRA O VENTO (00-26)!", CYAN, hud.wind, below(hud.wind, 26), below(hud.wind, 3));
      break;
    case 3:
      scene.hole(hud.top_bar, 4);
      scene.hole(hud.angle, 5);
      scene.ring(hud.ruler, CYAN);
      scene.say("PINO LAST!", CYAN, hud.ruler, on_ruler(last, 98, -54 * lean), on_ruler(last, 4));
      scene.say("SOLTE NA ZONA OURO!", GOLDEN, hud.ruler, on_ruler(ideal, 98, 64 * lean), on_ruler(ideal, 5));
      hold_fire(scene, hud);
      break;
    case 4:
      scene.hole(hud.weapons, 8);
      scene.ring(hud.second_weapon, GOLDEN);
      scene.ring(hud.delays, EMERALD);
      scene.say(
          "TOQUE NO TIRO 2!",
          GOLDEN,
          hud.second_weapon,
          above(hud.second_weapon, 50),
          above(hud.second_weapon, 7));
      scene.say(
          "OLHE SEU +DELAY: JOGA 2X!", EMERALD, hud.delays, below(hud.delays, 34, 36), below(hud.delays, 4));
      break;
    case 5:
      if (lesson.dual_armed) {
        scene.ring(hud.ruler, CYAN);
        scene.say("SOLTE NA ZONA OURO!", GOLDEN, hud.ruler, on_ruler(ideal, 96), on_ruler(ideal, 5));
        hold_fire(scene, hud);
      } else {
        scene.hole(hud.items, 6);
        scene.hole(hud.delays, 6);
        scene.ring(hud.first_item, GOLDEN);
        scene.say(
            "ATIVE F1 DUAL (+DELAY)!",
            GOLDEN,
            hud.first_item,
            above(hud.first_item, 48),
            above(hud.first_item, 7));
      }
      break;
  }
  return scene;
}

struct Veil {
  std::vector<Rect> holes;
  void paint(Painter p) const {
    std::vector<Outline> outlines = {{0, {p.size().x, 0}, p.size(), {0, p.size().y}}};
    for (const Rect& hole : holes)
      outlines.push_back(
          {{hole.x, hole.y},
           {hole.x, hole.y + hole.h},
           {hole.x + hole.w, hole.y + hole.h},
           {hole.x + hole.w, hole.y}});
    p.fill(outlines, {0x060e26, 0.44});
  }
};

struct IdealZone {
  void paint(Painter p) const {
    p.draw(Box{.fill = {0xfacc14, 0.5}, .corners = 4.5, .border = 2, .border_colour = GOLDEN});
  }
};

}  // namespace

TutorialSpotlight::TutorialSpotlight(std::function<HudPlaces()> places, std::function<Lesson()> lesson)
    : _places(std::move(places)), _lesson(std::move(lesson)) {}

Part TutorialSpotlight::picture() {
  const Lesson lesson = _lesson();
  if (lesson.shot_flies) return {};
  const HudPlaces hud = _places();
  const Scene scene = scene_of(lesson, hud, size());
  const double pulse = 0.5 + 0.5 * std::sin(5.4 * now()), bounce = 4.5 * (0.5 + 0.5 * std::sin(6 * now()));
  const double half_zone = std::max(11.0, 0.028 * hud.ruler.w);
  const bool forces = (lesson.step == 3 || lesson.dual_armed) && !hud.ruler.empty();
  return part(
      {.layer = 90},
      Veil{scene.holes},
      each(
          scene.rings,
          [&](const Ring& ring) {
            return part(
                Box{.fill = CLEAR, .corners = 10, .border = 4, .border_colour = ring.colour},
                exactly(ring.around.grown(5 + pulse)));
          }),
      part(
          IdealZone{},
          {.at = {hud.ruler.x + hud.ruler.w * lesson.ideal_force - half_zone, hud.ruler.y - 2},
           .least = {2 * half_zone, hud.ruler.h + 4},
           .across = BEGIN,
           .down = BEGIN,
           .visible = forces,
           .alpha = 0.8 + 0.2 * pulse}),
      each(scene.callouts, [&](const Callout& it) {
        return part(
            Slab{{.top = it.colour, .bottom = it.colour}, 10, 3},
            exactly(
                around({std::clamp(it.centre.x, 110.f, size().x - 110), it.centre.y - bounce}, {200, 36})),
            caption(it.text, 14));
      }));
}
