#include "engine/tree/sketch.h"
#include "engine/tree/touch.h"

// What a mouse does beside pressing: it points, it turns its wheel, and asks for tips.
namespace engine {

namespace inside {

namespace {

constexpr Seconds BEFORE_A_TIP = 0.5;
constexpr size_t LONG_TIP = 46;  // bytes; a longer one takes several lines
constexpr float BESIDE_POINTER = 12, GAP = 8;
constexpr int ABOVE_ALL = 10'000;

bool notices(const Reactions& on) {
  return on.takes_presses() || on.wheel || !on.tip.empty();
}

// The uppermost part that has anything to do with a mouse, or lets nothing through.
Node* below(const Theatre& theatre, const std::vector<SeenPart>& parts, Vec at) {
  for (const SeenPart& it : parts | std::views::reverse)
    if (!it.ghost && (it.node->place.solid || (it.node->on && notices(*it.node->on))) &&
        hits(theatre, it, at))
      return it.node;
  return nullptr;
}

const Node* with_own_tip(const Node* node) {
  for (; node && !(node->on && node->on->everywhere); node = node->parent)
    if (node->on && !node->on->tip.empty()) return node;
  return nullptr;
}

void choose_tip(Theatre& theatre, const Node* pointed_at) {
  Hands& hands = hands_of(theatre);
  const bool may_come = hands.pointing >= BEFORE_A_TIP && hands.fingers.empty();
  const Node* const told_of = may_come ? with_own_tip(pointed_at) : nullptr;
  const std::string tip = told_of ? told_of->on->tip : "";
  const Rect box = told_of ? box_of(place_of(*told_of), told_of->size) : Rect();
  if (tip == hands.tip && box == hands.told_of) return;
  hands.tip = tip;
  hands.told_of = box;
  theatre.pictures_stale = true;
}

struct TipBox {
  void paint(Painter p) const {
    const Rect all = p.all();
    p.draw(
        Box{.fill = {0x23407a, 0x122550},
            .corners = 9,
            .border = 1.5,
            .border_colour = 0x7cc4ff,
            .shadow = {{BLACK, 0.5}, {0, 3}, 7}},
        all);
  }
};

}  // namespace

void look_below_pointer(Theatre& theatre) {
  Hands& hands = hands_of(theatre);
  const auto before = hands.pointed_at.lock();
  if (!hands.has_mouse && !before) return;
  Node* now = before.get();
  const std::vector<SeenPart>& parts = parts_laid_out(theatre);
  if (!hands.has_mouse || hands.parts_made != theatre.parts_made || hands.pointed_from != hands.pointer)
    now = hands.has_mouse ? below(theatre, parts, hands.pointer) : nullptr;
  hands.parts_made = theatre.parts_made;
  hands.pointed_from = hands.pointer;
  if (now != before.get()) {
    if (before) before->pointed_at = false;
    if (now) now->pointed_at = true;
    hands.pointed_at = now ? now->weak_from_this() : std::weak_ptr<Node>();
    hands.pointing = 0;
    theatre.parts_stale = true;
  }
  choose_tip(theatre, now);
}

bool are_idle(const Hands& hands) {
  const bool may_get_tip = hands.has_mouse && hands.pointing <= BEFORE_A_TIP;
  const auto field = hands.field.lock();
  const bool types = field && field->focused;
  return hands.fingers.empty() && hands.glides.empty() && !types && !may_get_tip;
}

// It lies beside the game's own picture, which keeps its place whether there is a tip or not. It covers
// neither what it tells of nor what stands in a row with that.
Part with_tip(const Theatre& theatre, const Part& picture) {
  Sketch* const all = sketch_list();
  put(all, picture);
  const Hands& hands = hands_of(theatre);
  if (hands.tip.empty()) return put(all, Part()), Part(all);
  const bool is_long = hands.tip.size() > LONG_TIP;
  const float glass = theatre.frame.glass.y;
  const Rect& box = hands.told_of;
  const bool is_above = box.centre().y > glass / 2;
  put(all,
      part(
          TipBox{},
          {.at = {hands.pointer.x + BESIDE_POINTER, is_above ? box.y - GAP - glass : box.y + box.h + GAP},
           .least = {is_long ? 340 : 0, 0},
           .across = BEGIN,
           .down = is_above ? END : BEGIN,
           .inside = {11, 6, 11, 7},
           .layer = ABOVE_ALL},
          floats(),
          Text{.text = hands.tip, .size = 15, .bold = 0.1, .across = BEGIN, .lines = is_long ? 8 : 1}));
  return Part(all);
}

}  // namespace inside

using namespace inside;

void Stage::wheel(int clicks, Vec at) {
  used();
  const Call call;
  _theatre->pictures_stale = true;
  Node* const node = below(*_theatre, parts_seen(*_theatre), at);
  if (!node) return;
  const auto kept = node->shared_from_this();  // while it's told
  turn_wheel(*_theatre, *node, clicks);
}

}  // namespace engine
