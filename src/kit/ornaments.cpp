/*
 * Paints bars, stars, medallions, ribbons and badges from plain values, fitted to the size of the
 * painter. The shapes are layers laid one over another, so the order of the drawing calls decides
 * what is seen. The rarity functions turn one value into stars, a colour or a surface, and
 * banner() and badge() add words.
 */
#include "kit/ornaments.h"

void Gauge::paint(Painter p) const {
  const Vec size = p.size();
  // Leaves 2 at each end, where the border lies.
  const double radius = size.y / 2, room = size.x - 4;
  p.draw(Box{.fill = INK, .corners = radius + 1.5}, p.all().grown(1.5));
  p.draw(Box{.fill = 0x060c1a, .corners = radius, .border = 1.4, .border_colour = 0x5f86c8});
  // Keeps both shares in the bar: 0.7 with 0.5 more ends at 1, and a negative `more` adds nothing.
  const double first = std::clamp(part, 0.0, 1.0), both = std::clamp(part + more, first, 1.0);
  const auto fill = [&](double part, Colour base) {  // the longer one lies below
    const double length = room * part;
    if (length < 1) return;
    const Fill shades = {base.mixed(WHITE, 0.55), base.mixed(BLACK, 0.25)};
    // Half the length limits the corners, so a short filling isn't rounded by more than it has.
    p.draw(Box{.fill = shades, .corners = std::min(radius - 2, length / 2)}, {2, 2, length, size.y - 4});
  };
  if (both > first) fill(both, more_colour);
  fill(first, colour);
  // Lines stand between the divisions only: 4 parts get 3 lines, 1 part gets none.
  for (int i = 1; i < parts; ++i)
    p.draw(Box{.fill = {INK, 0.7}}, {2 + room * i / parts - 0.8, 2, 1.6, size.y - 4});
}

void Stars::paint(Painter p) const {
  const Vec star = {p.size().x / all, p.size().y};
  for (int i = 0; i < all; ++i)
    p.draw(Icon{Icon::STAR, i < lit ? colour : Colour(0x3a4a70)}, {star.x * i, 0, star.x, star.y});
}

Stars stars_of(Rarity rarity) {
  // Counts from the enum's first value, which has 0 and gets one star.
  return {.lit = 1 + int(rarity), .colour = colour_of(rarity)};
}

Colour colour_of(Rarity rarity) {
  constexpr Colour COLOURS[] = {0x4a90e2, 0x00e5ff, 0xc084fc, 0xffb800};
  return COLOURS[size_t(rarity)];
}

Surface surface_of(Rarity rarity) {
  constexpr Surface CYAN = {0x67e8f9, 0x0891b2, 0x0e4a5e, 0xcffafe},
                    VIOLET = {0xd8b4fe, 0x8b3fe0, 0x43137a, 0xf3e8ff};
  // In the order of the enum, like the colours above; a further rarity needs an entry in both.
  constexpr Surface SURFACES[] = {BLUE, CYAN, VIOLET, GOLD};
  return SURFACES[size_t(rarity)];
}

void Medallion::paint(Painter p) const {
  const Vec middle = p.size() * 0.5;
  const float radius = std::min(middle.x, middle.y);
  const auto disc = [&](float part, Fill fill) { p.disc(middle, radius * part, fill); };
  p.disc(middle + Vec(0, radius * 0.1), radius, {BLACK, 0.4});
  disc(1, surface.ink);
  // Each smaller disc covers the middle of the one before and leaves a ring of it. The gleam below
  // runs at 0.875, halfway between 0.93 and 0.82, and so stays on the metal rim.
  disc(0.93, {surface.rim, surface.lip});
  disc(0.82, {surface.lip, surface.bottom});
  disc(0.74, surface.ink);
  disc(0.69, {surface.bottom.mixed(surface.lip, 0.35), surface.top});
  p.arc(
      middle,
      radius * 0.875,
      PI * 1.1,
      PI * 1.5,
      {.colour = {WHITE, 0.8}, .width = radius * 0.07, .round = true});
}

void Banner::paint(Painter p) const {
  const Vec size = p.size();
  // A ribbon 27 high has tails of 20.25, folds of 8.1 and ends hanging 4.32 lower. From a height
  // of 40 on, the tails stay at 30.
  const float tail = std::min(size.y * 0.75f, 30.f), fold = tail * 0.4f, low = size.y * 0.16f;
  const auto cloth = [&](std::vector<Vec> points, Fill fill) {
    // Drawn first, so that the cloth covers the inner half of the line and 2 of ink show outside.
    p.line(points, {.colour = surface.ink, .width = 4, .closed = true, .round = true});
    p.fill(points, fill);
  };
  for (const int right : {0, 1}) {
    // Mirrors x for the right end, so that one list of points serves both. The ends reach below
    // the painter's own height by `low`.
    const auto at = [&](float x, float y) { return Vec(right ? size.x - x : x, y); };
    cloth(
        {at(0, low),
         at(tail + fold, low),
         at(tail + fold, size.y + low),
         at(0, size.y + low),
         at(tail * 0.45f, size.y / 2 + low)},
        {surface.bottom, surface.lip});
    cloth(
        {at(tail, size.y), at(tail + fold, size.y), at(tail + fold, size.y + low)},
        surface.lip.mixed(INK, 0.5));
  }
  const Rect face = {tail, 0, size.x - 2 * tail, size.y};
  // The face comes after the ends, to lie upon them: shadow, ink, rim and then the cloth.
  p.draw(Box{.fill = {BLACK, 0.3}, .corners = 4}, {face.x, 3, face.w, face.h});
  p.draw(Box{.fill = surface.ink, .corners = 4}, face.grown(2));
  p.draw(Box{.fill = {surface.rim, surface.bottom}, .corners = 3}, face);
  p.draw(Box{.fill = {surface.top, surface.bottom}, .fold = 0.56, .corners = 2}, face.grown(-1.6));
}

// The inner margin grows with the letters and keeps the words clear of the ends: at size 15 it's
// 33, while tail and fold take 28.35.
Part banner(Surface surface, const Words& words, double size) {
  return part(
      {.across = CENTRE, .down = BEGIN, .lay = POINT},
      part(
          Banner{surface},
          {.least = {0, size * 1.8}, .lay = ROW, .gap = 4, .inside = {size * 2.2, 0, size * 2.2, 0}},
          words.sign ? part({.least = size * 1.3}, words.sign) : Part(),
          caption(words.text, size, WHITE, surface.ink)));
}

// Sign and text may each be missing; an empty part then stands in its place.
Part badge(Surface surface, const Words& words) {
  return part(
      Slab{surface, 10, 2.5},
      {.least = {26, 26}, .lay = ROW, .gap = 4, .inside = {8, 0, 8, 3}, .pack = CENTRE},
      words.sign ? part({.least = 18}, words.sign) : Part(),
      words.text.empty() ? Part() : Part(caption(words.text, 14, WHITE, surface.ink)));
}
