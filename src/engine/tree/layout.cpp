/*
 * Finds position and size for the nodes that need it. lay_out() goes over the tree three times:
 * measure() links the visible children through `first` and `next` and finds the widths needed,
 * give_width() hands widths down and finds the heights needed on its way back, give_height() hands
 * heights down and clears the stale marks. arrange() is shared by the two that give, with the axis
 * telling them apart. Marks go from a changed node up to the root, so an unmarked root means
 * there's nothing to do.
 */
#include "engine/tree/theatre.h"

// Sizes are needed from the inside out and given from the outside in, first across and then down: a text
// knows its height only when it knows its width. Only what is stale, and what gets another size, is visited.
namespace engine::inside {

namespace {

// A picture that fills its room needs none of its own. One whose place names a size has that, and keeps its
// proportions when only one side is named.
Vec least_of_picture(const Node& node, const Picture& picture, Vec natural) {
  const Vec named = node.place.least;
  if (picture.fit != Picture::INSIDE || (named.x > 0 && named.y > 0)) return {};
  // A picture of 200 by 100 with a width of 50 named gets a height of 100 * 50 / 200 = 25. The
  // named side is 0 here because need() takes it from the place.
  if (named.x > 0 && natural.x > 0) return {0, natural.y * named.x / natural.x};
  if (named.y > 0 && natural.y > 0) return {natural.x * named.y / natural.y, 0};
  return natural;
}

const Picture* as_picture(const AnyLook& look) {
  const auto* const it = dynamic_cast<const LookOf<Picture>*>(&look);
  return it ? &it->look : nullptr;
}

Vec least_of_look(const Node& node, Palette& palette) {
  if (!node.look || !node.look->has_least()) return {};
  const Vec least = least_of(palette, *node.look, 0);
  const Picture* const picture = as_picture(*node.look);
  return picture ? least_of_picture(node, *picture, least) : least;
}

// In its present width. A text that has all the width that it needs isn't asked again.
float height_of(const Node& node, Palette& palette) {
  if (!node.look || !node.look->has_least()) return 0;
  const Vec alone = node.least_of_look;
  // By itself 120 wide and 20 high, a text in a width of 150 keeps its 20, but in 80 it is asked
  // again. With a least width of 0 it's asked as well.
  const bool as_alone = node.size.x <= 0 || (alone.x > 0 && node.size.x >= alone.x) || as_picture(*node.look);
  return as_alone ? alone.y : least_of(palette, *node.look, node.size.x).y;
}

enum Axis { X, Y };

float& on(Axis axis, Vec& vec) {
  return axis == X ? vec.x : vec.y;
}
float on(Axis axis, const Vec& vec) {
  return axis == X ? vec.x : vec.y;
}
float before(Axis axis, const Edges& edges) {
  return axis == X ? edges.left : edges.top;
}
float both(Axis axis, const Edges& edges) {
  return axis == X ? edges.left + edges.right : edges.top + edges.bottom;
}
bool in_line(Axis axis, const Place& place) {
  return place.lay == (axis == X ? ROW : COLUMN);
}
bool scrolls(Axis axis, const Node& node) {
  const int way = node.on ? node.on->scroll : -1;
  return way == BOTH || way == (axis == X ? ACROSS : DOWN) || (way == NEWEST && axis == Y);
}

// ---- What is needed

float grid_needs(const Node& node, Axis axis) {
  const int columns = std::max(1, node.place.columns);
  const float gap = node.place.gap;
  float widest = 0, row = 0, rows = 0;
  int count = 0;
  for (const Node* it = node.first; it; it = it->next, ++count) {
    // A row is added when the next begins, the last one at the return. Heights of 10, 30 and 20 in
    // two columns with a gap of 5 give 30 + 5 + 20 = 55.
    if (count % columns == 0) rows += row + (count ? gap : 0), row = 0;
    row = std::max(row, on(axis, it->need));
    widest = std::max(widest, row);
  }
  return axis == X ? widest * columns + gap * (columns - 1) : rows + row;
}

float content_needs(const Node& node, Axis axis) {
  float need = 0;
  if (node.place.lay == GRID) {
    need = grid_needs(node, axis);
  } else if (in_line(axis, node.place)) {
    for (const Node* it = node.first; it; it = it->next)
      need += on(axis, it->need) + (it->next ? float(node.place.gap) : 0);
  } else {
    for (const Node* it = node.first; it; it = it->next) need = std::max(need, on(axis, it->need));
  }
  return need + both(axis, node.place.inside);
}

void need(Node& node, Axis axis) {
  const float look = axis == X ? node.least_of_look.x : node.height_of_look;
  const float content = on(axis, node.content_need) = content_needs(node, axis);
  const float least = std::max(on(axis, node.place.least), look);
  on(axis, node.need) = node.place.lay == POINT ? 0 : scrolls(axis, node) ? least : std::max(least, content);
}

// ---- What is given

struct Stand {
  float at = 0, size = 0, room = 0;
};

// In room that it shares with nobody. Usually it fills that, or lies in the middle if its place names a size.
Stand stand(const Node& node, Axis axis, float room, bool around_a_point) {
  Side side = axis == X ? node.place.across : node.place.down;
  const float need = on(axis, node.need);
  if (node.place.lay == POINT) return {side == CENTRE ? room / 2 : side == END ? room : 0};
  if (side == USUAL) side = around_a_point || on(axis, node.place.least) > 0 ? CENTRE : WHOLE;
  if (side == WHOLE) return {0, std::max(room, need), room};
  // If it needs more than there is, it sticks out: a need of 140 centred in 100 begins at -20.
  // Around a point the room is 0, so a need of 40 begins at -20 and lies evenly about it.
  return {side == CENTRE ? (room - need) / 2 : side == END ? room - need : 0, need, need};
}

// A text that wraps or may be cut needs no width of its own. In a row it takes what the others leave.
double share_of(const Node& node, Axis axis) {
  const bool yields = axis == X && node.need.x == 0 && node.least_of_look.y > 0 && node.place.lay != POINT;
  return yields && node.place.share <= 0 ? 1 : node.place.share;
}

// The size of a share of 1. A part that needs more than its share gets that, and the others divide the rest.
float size_of_share(const Node& node, Axis axis, float room) {
  // Starts without a limit and falls until it holds. With 300 and three shares of 1, one of which
  // needs 200: first 300 / 3 = 100; the 200 exceed that, so (300 - 200) / 2 = 50; the next round
  // gives 50 again, and that is returned. It ends since `share` gets smaller in each round that
  // goes on.
  for (float share = std::numeric_limits<float>::infinity();;) {
    float left = room, shares = 0;
    for (const Node* it = node.first; it; it = it->next) {
      const float own_share = share_of(*it, axis);
      if (own_share > 0 && on(axis, it->need) <= share * own_share)
        shares += own_share;
      else
        left -= on(axis, it->need);
    }
    const float next = shares > 0 ? std::max(0.f, left / shares) : 0;
    if (next >= share || next == 0) return next;
    share = next;
  }
}

class Arranging {
 public:
  explicit Arranging(Theatre& theatre) : _theatre(theatre) {}

  void measure(Node& node);                             // widths needed
  void give_width(Node& node, float size, float room);  // and heights needed
  void give_height(Node& node, float size, float room);

 private:
  void gather(Node& node, Node**& end);
  void arrange(Node& node, Axis axis);
  void arrange_line(Node& node, Axis axis, float room, float from);
  void arrange_grid(Node& node, Axis axis, float room, float from);
  void give(Node& node, Axis axis, Stand stand);

  Theatre& _theatre;
};

void Arranging::gather(Node& node, Node**& end) {
  const auto add = [&](Node& it) {
    if (!it.place.visible) return;
    // A list is dissolved and never measured itself, so its mark is cleared here. Left set, it
    // would stop make_stale() on the way up, and later changes inside would go unnoticed.
    if (it.list) return it.stale = false, gather(it, end);
    *end = &it;
    // `end` is the link to fill next, in the node itself or in the last child found, so the chain
    // runs on through nested lists.
    end = &it.next;
  };
  for (const auto& it : node.content) add(*it);
  if (node.guest) add(*node.guest);
}

void Arranging::measure(Node& node) {
  if (!node.stale) return;
  Node** end = &node.first;
  gather(node, end);
  *end = nullptr;
  // Children first, since need() reads theirs. The mark stays, because both steps that follow rely
  // on it.
  for (Node* it = node.first; it; it = it->next) measure(*it);
  need(node, X);
}

void Arranging::give_width(Node& node, float size, float room) {
  if (!node.stale && node.size.x == size && node.room.x == room) return;
  ++_theatre.arranged;
  // A new width may change heights inside, so give_height() must not pass over this node even if
  // its own height stays.
  node.stale = true;
  node.size.x = size;
  node.room.x = room;
  arrange(node, X);
  if (node.look) node.height_of_look = height_of(node, _theatre.palette);
  need(node, Y);
}

void Arranging::give_height(Node& node, float size, float room) {
  if (!node.stale && node.size.y == size && node.room.y == room) return;
  node.stale = false;
  node.size.y = size;
  node.room.y = room;
  arrange(node, Y);
}

void Arranging::give(Node& node, Axis axis, Stand stand) {
  on(axis, node.at) = stand.at;
  axis == X ? give_width(node, stand.size, stand.room) : give_height(node, stand.size, stand.room);
}

void Arranging::arrange(Node& node, Axis axis) {
  const Place& place = node.place;
  const bool point = place.lay == POINT;
  const float whole = place.lay == STACK ? on(axis, node.room) : on(axis, node.size);
  const float room = point ? 0 : whole - both(axis, place.inside), from = before(axis, place.inside);
  if (place.lay == GRID) return arrange_grid(node, axis, room, from);
  if (in_line(axis, place)) return arrange_line(node, axis, room, from);
  for (Node* it = node.first; it; it = it->next) {
    Stand given = stand(*it, axis, room, point);
    given.at += from;
    give(*it, axis, given);
  }
}

void Arranging::arrange_line(Node& node, Axis axis, float room, float from) {
  const float gap = node.place.gap;
  float left = room, shares = 0;
  for (const Node* it = node.first; it; it = it->next) {
    if (it != node.first) left -= gap;
    shares += share_of(*it, axis);
  }
  const float share = shares > 0 ? size_of_share(node, axis, left) : 0;
  // Shares take what is left, so packing matters only without them. With 100, two needs of 30 and
  // a gap of 10, 30 are left: CENTRE begins at 15, END at 30. An overfull line begins at the edge.
  if (shares <= 0 && node.place.pack != BEGIN) {
    for (const Node* it = node.first; it; it = it->next) left -= on(axis, it->need);
    from += std::max(0.f, node.place.pack == CENTRE ? left / 2 : node.place.pack == END ? left : 0);
  }
  for (Node* it = node.first; it; it = it->next) {
    const float size = std::max(on(axis, it->need), share * float(share_of(*it, axis)));
    give(*it, axis, {from, size, size});
    from += size + gap;
  }
}

void Arranging::arrange_grid(Node& node, Axis axis, float room, float from) {
  const int columns = std::max(1, node.place.columns);
  // A room of 320 with three columns and gaps of 10 gives (320 - 20) / 3 = 100, so the columns
  // begin at 0, 110 and 220.
  const float gap = node.place.gap, column = (room - gap * (columns - 1)) / columns;
  int count = 0;
  for (Node* it = node.first; it; ++count) {
    if (axis == X) {
      Stand given = stand(*it, axis, column, false);
      given.at += from + (column + gap) * (count % columns);
      give(*it, axis, given);
      it = it->next;
      continue;
    }
    float height = 0;  // of a whole row
    Node* end = it;
    // Downwards each turn of the outer loop handles a whole row: `end` is the first node after it,
    // and the tallest need sets the height.
    for (int i = 0; i < columns && end; ++i, end = end->next) height = std::max(height, end->need.y);
    for (; it != end; it = it->next) {
      Stand given = stand(*it, axis, height, false);
      given.at += from;
      give(*it, axis, given);
    }
    from += height + gap;
  }
}

}  // namespace

void measure_look(Node& node, Palette& palette) {
  // Stored before height_of() is called, which reads it.
  const Vec least = least_of_look(node, palette), before = std::exchange(node.least_of_look, least);
  const float height = std::exchange(node.height_of_look, height_of(node, palette));
  if (least != before || height != node.height_of_look) make_stale(node);
}

void lay_out(Theatre& theatre) {
  Node& root = *theatre.root;
  const Vec glass = theatre.frame.glass;
  if (!root.stale) return;
  Arranging arranging(theatre);
  arranging.measure(root);
  arranging.give_width(root, glass.x, glass.x);
  arranging.give_height(root, glass.y, glass.y);
  theatre.parts_stale = true;
}

void make_stale(Node& node) {
  // Stops at the first marked node, as those above it are taken to be marked already.
  for (Node* it = &node; it && !it->stale; it = it->parent) it->stale = true;
}

void make_neighbours_stale(Node& node) {
  node.stale = true;
  // The parent is marked by itself: a hidden node can still carry a mark under a parent without
  // one, and a walk from it would end at once.
  if (node.parent) make_stale(*node.parent);
}

}  // namespace engine::inside
