/*
 * Draws small signs along the glass's edge for mobiles and shots that can't be seen. edge_signs
 * drops those that aren't needed, counts the mobiles beyond each side, and finds heights for them
 * one below the other. Other signs stay at the point of the free area nearest to their target.
 * Each sign is then drawn with a pointer turned towards the target and, on it, a portrait or a
 * spark.
 */
#include "battle/edge_signs.h"

#include "avatar/pilot_composer.h"
#include "battle/free_place.h"
#include "kit/light.h"

namespace {

constexpr double SIDE = 40;
constexpr float MARGIN = 32, APART = 42;
constexpr int ON_TOP = 130;
constexpr double SMALLER = 320;  // at that distance a shot's sign is halfway to its least size
constexpr double FIRST = 0.64;   // how far down the signs at the sides begin: few mobiles are there

// Drawn pointing to the right; sign() turns it. The black shape reaches 5 further than the
// coloured one and forms its outline.
struct Pointer {
  Colour colour;
  void paint(Painter p) const {
    p.fill({{SIDE / 2 - 3, -13}, {SIDE / 2 + 15, 0}, {SIDE / 2 - 3, 13}}, BLACK);
    p.fill({{SIDE / 2 - 3, -9}, {SIDE / 2 + 10, 0}, {SIDE / 2 - 3, 9}}, colour);
  }
};

struct Medal {
  Colour colour;
  std::shared_ptr<const Image> portrait;
  void paint(Painter p) const {
    const Rect all = around(0, SIDE);
    p.draw(
        Box{.fill = {colour.mixed(BLACK, 0.35), colour.mixed(BLACK, 0.7)},
            .corners = 8,
            .border = 2.5,
            .border_colour = colour},
        all);
    p.draw(Picture{.region = PilotComposer::HEAD, .image = portrait}, all.grown(-3.5));
  }
};

struct Spark {
  Colour colour;
  void paint(Painter p) const {
    shine_around(p, 0, 26, {colour, 0.8});
    p.disc(0, 9, colour);
    p.disc(0, 6, colour.mixed(WHITE, 0.85));
  }
};

Part sign(const EdgeSign& it, Vec at) {
  const Vec apart = it.at - at;
  const bool is_beside = it.portrait && apart.x != 0;  // those are listed one below the other
  // A listed sign may stand far above or below its mobile, so it points straight left or right
  // instead of along the slanting line.
  const double way = is_beside ? Vec(apart.x, 0).angle() : apart.angle();
  const double far = apart.length();  // the spark grows as the shot comes closer
  return part(
      {.at = at, .across = BEGIN, .down = BEGIN, .lay = POINT, .order = ON_TOP},
      part(Pointer{it.has_turn ? Colour(0xffd640) : it.colour}, {.lay = POINT, .turn = way}),
      it.portrait ? part(Medal{it.colour, it.portrait}, {.lay = POINT})
                  : part(Spark{it.colour}, {.lay = POINT, .scale = mix(0.5, 1, SMALLER / (SMALLER + far))}));
}

// Heights for signs one below the other. They begin higher up if there isn't enough room.
std::vector<float> free_places(
    int count, Vec first, float highest, float lowest, const std::vector<Rect>& names) {
  std::vector<float> all;
  do {
    all.clear();
    // Each next place is sought 42 below the one really found, not the one asked for, so a sign
    // that had to avoid a name pushes the following ones along.
    for (Vec at = first; int(all.size()) < count; at.y = all.back() + APART)
      all.push_back(free_place(around(at, APART), names).centre().y);
    first.y -= APART / 2;
  } while (count > 0 && all.back() > lowest && first.y > highest);
  return all;
}

}  // namespace

// A shot also has one while it's behind the controls.
bool EdgeSign::is_needed(Vec glass, Edges covered) const {
  // A mobile gets a sign once it's more than 20 beyond the glass.
  const Edges edges = portrait ? Edges(-20) : covered;
  return at.x < edges.left || at.x > glass.x - edges.right || at.y < edges.top ||
         at.y > glass.y - edges.bottom;
}

Part edge_signs(std::vector<EdgeSign> signs, Vec glass, Edges covered, const std::vector<Rect>& names) {
  std::erase_if(signs, [&](const EdgeSign& it) { return !it.is_needed(glass, covered); });
  // Those nearest the middle come first and so get the upper places in their list.
  std::ranges::stable_sort(signs, {}, [&](const EdgeSign& it) { return std::abs(it.at.x - glass.x / 2); });
  const Vec first = {covered.left + MARGIN, covered.top + MARGIN},
            last = glass - Vec(covered.right + MARGIN, covered.bottom + MARGIN);
  const auto within = [&](Vec at) {
    // If the controls leave no room and first lies beyond last, first wins. std::clamp wouldn't
    // allow such bounds.
    return Vec(std::max(first.x, std::min(at.x, last.x)), std::max(first.y, std::min(at.y, last.y)));
  };
  const auto is_beside = [&](const EdgeSign& it) { return it.portrait && it.at.x != within(it.at).x; };
  const auto side_of = [&](const EdgeSign& it) { return size_t(it.at.x > glass.x / 2); };
  int count[2] = {0, 0}, shown[2] = {0, 0};
  // Counted with the same test and the same side as in the drawing below, so that shown never runs
  // past the places found.
  for (const EdgeSign& it : signs) count[side_of(it)] += is_beside(it);
  const auto places_at = [&](float x, int signs_there) {
    const float lowest = glass.y - covered.bottom - APART / 2;
    // On a glass 720 high the list starts at 460.8, and moves up from there if it's too long.
    return free_places(signs_there, {x, FIRST * glass.y}, first.y, lowest, names);
  };
  const std::vector<float> places[] = {places_at(first.x, count[0]), places_at(last.x, count[1])};
  return part({}, each(signs, [&](const EdgeSign& it) {
                Vec at = within(it.at);
                const size_t side = side_of(it);
                if (is_beside(it)) at.y = places[side][size_t(shown[side]++)];
                return sign(it, at);
              }));
}
