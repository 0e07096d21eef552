/*
 * Flattens the laid-out tree into a list of parts, paints their looks and builds the frame from
 * them. make_parts() goes down from the root with what is inherited, fills the clips and sorts by
 * layer and order; it runs when `parts_stale` is set. paint() redoes drawings that aren't current,
 * and frame_of() refills the pieces when either has changed something. The functions at the end go
 * the other way, from one node up to its root, and don't need the list.
 */
#include "engine/tree/touch.h"

// Where each part lies on the glass, in which order, and what is drawn there.
namespace engine::inside {

namespace {

constexpr float MARGIN = 6;  // that what floats keeps from the glass's edges

// From a part's own units to those of what it lies in, as its place turns and scales it about its pivot.
Affine within_parent(const Node& node) {
  const Place& place = node.place;
  Affine it = {.origin = node.at + place.at};
  if (node.on && node.on->floats) it.origin += node.on->nudge;
  if (place.turn == 0 && place.scale == Vec(1)) return it;
  const float sine = float(std::sin(place.turn)), cosine = float(std::cos(place.turn));
  it.right = Vec{cosine, sine} * place.scale.x;
  it.down = Vec{-sine, cosine} * place.scale.y;
  // The pivot stays where it was. With a size of 100 by 40, the pivot in the middle and a scale of
  // 2, the origin moves by (50, 20) - (100, 40) = (-50, -20), and the middle is again at (50, 20).
  const Vec pivot = node.size * place.pivot;
  it.origin = it.origin + pivot - (it.right * pivot.x + it.down * pivot.y);
  return it;
}

Colour multiplied(const Colour& a, const Colour& b) {
  Colour both = a;
  both.r *= b.r, both.g *= b.g, both.b *= b.b, both.a *= b.a;
  return both;
}

// What a part hands down to those that lie in it.
struct Above {
  Affine place;
  Affine world;  // in which flying particles stay behind
  Colour tint = WHITE;
  int layer = 0, order = 0, clip = -1;
  bool ghost = false;
  Touched touched;
};

class Gathering {
 public:
  explicit Gathering(Theatre& theatre) : _theatre(theatre) {}
  void gather(Node& node, const Above& above);

 private:
  void add(Node& node, const Above& here);
  void float_above(Node& node, const Above& above);
  int clip(const Affine& place, Vec size, int within);

  Theatre& _theatre;
};

void Gathering::gather(Node& node, const Above& above) {
  const Place& place = node.place;
  Above here = above;
  // Before within_parent() below, which adds the nudge that is found here.
  if (node.on && node.on->floats) float_above(node, above), here.clip = -1;
  here.place = above.place(within_parent(node));
  if (place.world) here.world = here.place;
  if (place.tint != WHITE) here.tint = multiplied(here.tint, place.tint);
  here.tint.a *= float(place.alpha);
  // In a parent with layer 2 and order 1, a child with layer 1 and order 3 ends at layer 2 and
  // order 4.
  here.layer = std::max(here.layer, place.layer);
  here.order += place.order;
  here.ghost |= place.ghost;
  here.touched.held |= node.held > 0;
  here.touched.pointed_at |= node.pointed_at;
  here.touched.focused |= node.focused;
  here.touched.enabled &= place.enabled;

  Above inner = here;
  if (const float sunk = here.touched.held && node.look ? node.look->sinks() : 0; sunk > 0) {
    inner.place.origin = here.place(Vec(0, sunk));
    inner.touched.held = false;  // it only lies on what is held
  }
  const bool scrolls = node.on && node.on->scroll >= 0;
  if (scrolls) inner.place.origin = here.place(scrolled(node) * -1);
  if (place.clips || scrolls) inner.clip = clip(here.place, node.size, here.clip);
  // Among equal layers and orders, parts are painted in the sequence in which they are added:
  // those behind, the part itself, the others, and the bars on top.
  for (Node* it = node.first; it; it = it->next)
    if (it->place.behind) gather(*it, inner);
  add(node, here);
  for (Node* it = node.first; it; it = it->next)
    if (!it->place.behind) gather(*it, inner);
  // With `here`, so the bars neither scroll nor are cut by this part's own clip.
  if (Node* const bars = scrolls ? bars_of(node) : nullptr) add(*bars, here);
}

// Moves it so far that no edge of the glass cuts it.
void Gathering::float_above(Node& node, const Above& above) {
  // within_parent() would count in the old nudge.
  node.on->nudge = {};
  const Rect box = box_of(above.place(within_parent(node)), node.size);
  const Vec glass = _theatre.frame.glass;
  const auto within = [](float at, float size, float room) {
    // A box 50 wide at 180 on a glass of 200 goes to 200 - 6 - 50 = 144, so by -36. If it's too
    // large, the left or top margin wins.
    return std::max(MARGIN, std::min(at, room - MARGIN - size)) - at;
  };
  const Affine back = above.place.inverse();
  // The shift is in the glass's units and the nudge in the parent's. Taking the origin off turns
  // the mapped point into a mere distance.
  node.on->nudge = back(Vec(within(box.x, box.w, glass.x), within(box.y, box.h, glass.y))) - back.origin;
}

void Gathering::add(Node& node, const Above& here) {
  // Unlike `tint`, it isn't handed down.
  const Colour& own = node.place.own_tint;
  _theatre.parts.push_back(
      {.node = &node,
       .place = here.place,
       .tint = own == WHITE ? here.tint : multiplied(here.tint, own),
       .layer = here.layer,
       .order = here.order,
       .clip = here.clip,
       .enabled = here.touched.enabled,
       .ghost = here.ghost});
  if (!node.look) return;
  Shown& shown = *node.shown;
  // A drawing holds for one size and one state of touch.
  shown.current &= shown.size == node.size && shown.touched == here.touched;
  shown.size = node.size;
  shown.touched = here.touched;
  if (!shown.swarm) return;
  // make_parts() counts up before it gathers, so a part that was there last time has the number
  // before this one.
  if (shown.seen_in != _theatre.parts_made - 1) *shown.swarm = Swarm();  // it was hidden, and begins anew
  shown.seen_in = _theatre.parts_made;
  shown.in_world = here.world.inverse()(here.place);
}

int Gathering::clip(const Affine& place, Vec size, int within) {
  std::vector<Clip>& clips = _theatre.frame.clips;
  const Clip clip(place, size, within < 0 ? nullptr : &clips[size_t(within)]);
  clips.push_back(clip);
  return int(clips.size()) - 1;
}

const Particles* particles_of(const Node& node) {
  if (!node.shown || !node.shown->swarm) return nullptr;
  // The cast holds because follow_particles() keeps a swarm only with a look of this kind.
  return &static_cast<const LookOf<Particles>&>(*node.look).look;
}

void make_parts(Theatre& theatre) {
  theatre.parts_stale = false;
  theatre.frame_stale = true;
  ++theatre.parts_made;
  theatre.parts.clear();
  theatre.frame.clips.clear();
  Gathering(theatre).gather(*theatre.root, {.place = {}});
  const auto lower = [](const SeenPart& a, const SeenPart& b) {
    return a.layer != b.layer ? a.layer < b.layer : a.order < b.order;
  };
  // It must be stable: equal parts keep the order in which they were gathered.
  if (!std::ranges::is_sorted(theatre.parts, lower)) std::ranges::stable_sort(theatre.parts, lower);
}

void paint(Theatre& theatre, Node& node) {
  Shown& shown = *node.shown;
  if (shown.current) return;
  shown.current = true;
  theatre.frame_stale = true;
  ++theatre.painted;
  if (const Particles* particles = particles_of(node))
    shown.drawing.paint(shown.swarm->sparks(shown.in_world), *particles);
  else
    shown.drawing.paint(theatre.palette, *node.look, shown.size, shown.touched);
}

void paint_all(Theatre& theatre) {
  for (const SeenPart& part : parts_laid_out(theatre))
    if (part.node->look) paint(theatre, *part.node);
}

}  // namespace

const std::vector<SeenPart>& parts_laid_out(Theatre& theatre) {
  if (theatre.parts_stale) make_parts(theatre);
  return theatre.parts;
}

const std::vector<SeenPart>& parts_seen(Theatre& theatre) {
  settle(theatre);
  return parts_laid_out(theatre);
}

const SeenPart* find(const std::vector<SeenPart>& parts, const Node* node) {
  const auto it = std::ranges::find(parts, node, &SeenPart::node);
  return it == parts.end() ? nullptr : &*it;
}

Rect seen_of(const Theatre& theatre, const SeenPart& part) {
  if (part.clip < 0) return box_of(part.place, part.node->size);
  return theatre.frame.clips[size_t(part.clip)].seen_of(part.place, part.node->size);
}

// A part without a size may still paint around its place.
const SeenPart* part_that_says(Theatre& theatre, std::string_view text) {
  const auto is_seen = [&](const SeenPart& it) {
    const bool has_size = it.node->size.x > 0 && it.node->size.y > 0;
    return it.tint.a > 0 && !it.ghost && (!has_size || !seen_of(theatre, it).empty());
  };
  settle(theatre);
  paint_all(theatre);
  // From the end, so that the topmost is found first.
  for (const SeenPart& part : theatre.parts | std::views::reverse)
    if (part.node->look && part.node->shown->drawing.says(text) && is_seen(part)) return &part;
  return nullptr;
}

const Frame& frame_of(Theatre& theatre) {
  paint_all(theatre);
  Frame& frame = theatre.frame;
  frame.time = theatre.time;
  // `number` grows only when the pieces are filled anew; the time is set even if they aren't.
  if (!std::exchange(theatre.frame_stale, false)) return frame;
  ++frame.number;
  frame.pieces.clear();
  for (const SeenPart& part : theatre.parts) {
    const Place& place = part.node->place;
    if (!part.node->look || part.tint.a <= 0 || part.node->shown->drawing.empty()) continue;
    frame.pieces.push_back(
        {.drawing = &part.node->shown->drawing,
         .place = part.place,
         .tint = part.tint,
         .clip = part.clip,
         .shader = place.shader,
         .values = place.values,
         .size = part.node->size});
  }
  return frame;
}

void advance_particles(Theatre& theatre, Seconds game) {
  if (!theatre.has_particles) return;
  // Cleared, and set again below if a part with particles is on the glass; follow_particles() sets
  // it when such a look is described.
  theatre.has_particles = false;
  for (const SeenPart& part : parts_laid_out(theatre)) {
    const Particles* const particles = particles_of(*part.node);
    if (!particles) continue;
    Shown& shown = *part.node->shown;
    theatre.has_particles = true;
    shown.swarm->follow(*particles);
    // Asked before and after: when the last spark goes out, the part must be painted once more
    // without it.
    const bool burned = shown.swarm->burning();
    shown.swarm->advance(game, shown.in_world, shown.size);
    if (burned || shown.swarm->burning()) shown.current = false;
  }
}

Affine place_of(const Node& node) {
  Affine place = within_parent(node);
  for (const Node* it = node.parent; it; it = it->parent) {
    if (it->list) continue;
    // A child at 10 in a parent at 100 that is scrolled by 30 lies at 10 - 30 + 100 = 80.
    if (it->on && it->on->scroll >= 0) place.origin = place.origin - it->scrolled;
    place = within_parent(*it)(place);
  }
  return place;
}

bool is_seen(const Node& node) {
  const Node* it = &node;
  for (; it->place.visible && it->parent;) it = it->parent;
  return it->place.visible && theatre_of(*it);
}

bool is_enabled(const Node& node) {
  const Node* it = &node;
  while (it && it->place.enabled && !it->place.ghost) it = it->parent;
  return !it;
}

Theatre* theatre_of(const Node& node) {
  const Node* top = &node;
  while (top->parent) top = top->parent;
  // A node taken out of its picture ends at a top that is no Root, and a widget off the stage at a
  // Root without a theatre.
  const Root* root = dynamic_cast<const Root*>(top);
  return root ? root->theatre : nullptr;
}

Rect box_of(const Name& name) {
  const auto node = name.node.lock();
  if (!node || !is_seen(*node)) return {};
  // The nearest Root is wanted, as passes are noted for each picture. is_seen() has proved that
  // there is one.
  const Node* top = node.get();
  while (!dynamic_cast<const Root*>(top)) top = top->parent;
  const Root& root = static_cast<const Root&>(*top);  // whose picture may be asking just now
  const bool still_named =
      name.pass == root.described || (root.describing && name.pass == root.described_before);
  return still_named ? box_of(place_of(*node), node->size) : Rect{};
}

}  // namespace engine::inside
