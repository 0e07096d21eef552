/*
 * Draws three sheets: filled polygons, lines and arcs, and particles. For the first two, a table
 * of named paint functions goes to draw_cards(), which gives each a card and scales it to fit. The
 * shapes come from small outline helpers that can be chained: around_middle() makes a ring of
 * points, moved() shifts it and turned_round() reverses it to cut a hole. For the third, Weather
 * builds particle streams from two soft images, and window() frames them under a name. Y grows
 * downwards throughout, so an angle of -PI / 2 points up.
 */
#include "gallery.h"

// What a painter draws without pictures: filled shapes, lines and arcs; and what flies.
namespace {

constexpr Colour NIGHT = 0x0b1330, DUSK = 0x1d2b5e, CARD = {0x8fb3ff, 0.07}, PALE = 0xc7d7ff;
constexpr Colour GOLD = 0xfcd34d, ORANGE = 0xfb923c, RED = 0xf43f5e, PINK = 0xf472b6, VIOLET = 0xa78bfa;
constexpr Colour BLUE = 0x60a5fa, CYAN = 0x22d3ee, GREEN = 0x34d399, DEEP_GREEN = 0x047857;
constexpr Vec SHEET = {1280, 720};

// A plain function pointer, so a paint function can carry no state. It draws in its own small
// space and knows nothing of the card's place or size.
struct Cell {
  const char* name;
  void (*paint)(Painter);  // around (0, 0), at most 90 from there
};

// A sheet of cards with a name below each.
void draw_cards(Painter p, std::span<const Cell> cells, int columns) {
  // Rounds up, so a last row that is only partly filled still counts: 10 cells in 5 columns give
  // 14 / 5 = 2 rows, and 11 would give 3.
  const int rows = int(cells.size() + size_t(columns) - 1) / columns;
  const Vec step = {(SHEET.x - 60) / columns, (SHEET.y - 60) / rows};
  for (int i = 0; i < int(cells.size()); ++i) {
    const Rect room = {30 + step.x * (i % columns), 30 + step.y * (i / columns), step.x, step.y};
    p.draw(Box{.fill = CARD, .corners = 18}, room.grown(-8));
    p.write({.text = cells[i].name, .size = 17, .colour = PALE}, {room.centre().x, room.y + room.h - 24});
    // Fits the 180 wide drawing and a little air into the card, whichever direction is tighter.
    // With 4 columns and 2 rows a step is 305 by 330, so the scale is the smaller of 1.41 and 1.3.
    const double scale = std::min((step.x - 40) / 188, (step.y - 70) / 200);
    // Moved up by 12 to leave room for the name at the bottom.
    cells[i].paint(p.at(room.centre() - Vec{0, 12}).scaled(scale));
  }
}

// Spreads the corners evenly over one turn, starting at the top and going clockwise on the screen.
// radius_at gets the fraction of the turn, from 0 up to but not including 1, and is called once
// for each corner, in order.
Outline around_middle(int corners, auto radius_at) {
  Outline outline;
  for (int i = 0; i < corners; ++i) {
    const double part = double(i) / corners;
    outline.push_back(at_angle(2 * PI * part - PI / 2, radius_at(part)));
  }
  return outline;
}
// The lambda counts its own calls to alternate between tip and notch, so it depends on
// around_middle() asking for the corners in order. The count starts at 0, which puts a tip at the
// top. A size of 92 gives notches at 92 * 0.45 = 41.4.
Outline star(double size, int tips = 5, double depth = 0.45) {
  return around_middle(2 * tips, [&, i = 0](double) mutable { return i++ % 2 ? size * depth : size; });
}
// Reverses the direction in which the points run. In a fill of several outlines, those that run
// against the outer one are the holes, so leaving this out would lose them.
Outline turned_round(Outline outline) {
  std::ranges::reverse(outline);
  return outline;
}
Outline moved(Outline outline, Vec by) {
  for (Vec& point : outline) point += by;
  return outline;
}

void paint_star(Painter p) {
  p.at({0, 5}).fill(star(92), {BLACK, 0.3});
  p.fill(star(92), {GOLD, ORANGE});
  p.fill(star(58), {{WHITE, 0.55}, {WHITE, 0.05}});
}
void paint_heart(Painter p) {
  Outline heart;
  // At t = 0 the point is (0, -26), the notch between the two halves; at t = PI it is (0, 88.4),
  // the tip below. The leading minus turns the curve upright, as y grows downwards. The width
  // never passes 84 to either side.
  for (int i = 0; i < 80; ++i) {
    const double t = 2 * PI * i / 80, s = std::sin(t);
    heart.emplace_back(
        84 * s * s * s,
        -5.2 * (13 * std::cos(t) - 5 * std::cos(2 * t) - 2 * std::cos(3 * t) - std::cos(4 * t)));
  }
  p.fill(heart, {PINK, 0xbe123c});
  p.at({-38, -34}, -0.6).disc(0, {20, 11}, {WHITE, 0.45});
}
void paint_gear(Painter p) {
  // Cuts the turn into ten equal pieces and raises one stretch of each. A part of 0.23 becomes
  // 2.3, whose fraction 0.3 lies between 0.12 and 0.5, so the radius is 90; 0.27 gives 0.7 and
  // stays at 70.
  const auto tooth = [](double part) {
    const double place = part * 10 - std::floor(part * 10);
    return place > 0.12 && place < 0.5 ? 90.0 : 70.0;
  };
  std::vector<Outline> gear = {around_middle(200, tooth)};
  gear.push_back(turned_round(around_middle(40, [](double) { return 22; })));
  // The five small holes reach from 34 to 56 from the middle, so they touch neither the central
  // hole of 22 nor the body's edge at 70.
  for (int i = 0; i < 5; ++i)
    gear.push_back(moved(
        turned_round(around_middle(24, [](double) { return 11; })), at_angle(2 * PI * i / 5 - PI / 2, 45)));
  p.fill(gear, {0xcbd5e1, 0x475569});
}
void paint_gem(Painter p) {
  const Vec left = {-88, -22}, right = {88, -22}, tip = {0, 84}, top_left = {-48, -70}, top_right = {48, -70};
  const Vec inner_left = {-34, -22}, inner_right = {34, -22};
  // Each facet needs as many colours as corners, one for each in the same order. Neighbours use
  // the same named points, which keeps the facets joined without gaps when a point is moved.
  const struct {
    std::vector<Vec> outline;
    std::vector<Colour> colours;
  } facets[] = {
      {{left, top_left, inner_left}, {CYAN, WHITE, BLUE}},
      {{top_left, top_right, inner_right, inner_left}, {0xe0f2fe, CYAN, VIOLET, WHITE}},
      {{top_right, right, inner_right}, {VIOLET, PINK, VIOLET}},
      {{left, inner_left, tip}, {CYAN, 0x2563eb, 0x312e81}},
      {{inner_left, inner_right, tip}, {WHITE, VIOLET, 0x4338ca}},
      {{inner_right, right, tip}, {VIOLET, PINK, 0x701a75}}};
  for (const auto& it : facets) p.fill(it.outline, it.colours);
  // A second pass, because a facet filled later would cover half of the edge it shares with an
  // earlier one.
  for (const auto& it : facets)
    p.line(it.outline, {.colour = 0xe0e7ff, .width = 1.6, .closed = true, .round = true});
}
void paint_bolt(Painter p) {
  const Vec bolt[] = {{18, -92}, {-48, 12}, {-6, 12}, {-22, 92}, {50, -20}, {8, -20}, {36, -92}};
  p.fill(bolt, {0xfef9c3, 0xf59e0b});
}
void paint_moon(Painter p) {
  Outline moon;
  for (int i = 0; i <= 48; ++i) moon.push_back(at_angle(0.75 + 4.783 * i / 48, 88));
  // Walks back along a smaller circle centred at (36, 0). Its two ends meet the ends of the outer
  // arc, at about (64, 60) and (64, -60), so i runs only from 47 to 1 and those tips are not added
  // twice.
  for (int i = 47; i > 0; --i) moon.push_back(Vec{36, 0} + at_angle(1.128 + 4.027 * i / 48, 66.4));
  p.at({8, 0}, -0.45).fill(moon, {0xfef3c7, VIOLET});
  p.at({44, 6}).fill(star(20), GOLD);
  p.at({76, -40}).fill(star(11), GOLD);
}
void paint_cheese(Painter p) {
  // The holes may cross each other and the edge.
  std::vector<Outline> cheese = {{{-90, 30}, {40, -70}, {90, -20}, {90, 70}, {-90, 70}}};
  // The first two are about 23 apart with radii of 17 and 13, so they overlap; the last two have
  // their centres on the right and bottom edges.
  const struct {
    Vec at;
    double size;
  } holes[] = {
      {{-40, 40}, 17}, {{-18, 46}, 13}, {{30, -20}, 19}, {{45, 32}, 15}, {{90, 10}, 14}, {{10, 70}, 12}};
  for (const auto& it : holes)
    cheese.push_back(moved(turned_round(around_middle(32, [&](double) { return it.size; })), it.at));
  p.fill(cheese, {0xfde68a, 0xf59e0b});
}
void paint_sizes(Painter p) {
  float x = -90;
  // Gives 13 sizes, from 18 down to about 0.91. x moves by the size before drawing and by the size
  // plus 1.5 after it, so neighbours stay 1.5 apart and the row ends near 85.
  for (double size = 18; size > 0.8; size *= 0.78) {
    x += size;
    p.at({x, -50}).fill(star(size), GOLD);
    p.disc({x, 0}, size * 0.85, {CYAN, BLUE});
    p.at({x, 50}).fill({{0, -size}, {size, size * 0.7}, {-size, size * 0.7}}, {GREEN, DEEP_GREEN});
    x += size + 1.5;
  }
}

struct Polygons {
  void paint(Painter p) const {
    const Cell cells[] = {
        {"estrela", paint_star},
        {"coração", paint_heart},
        {"engrenagem", paint_gear},
        {"cristal", paint_gem},
        {"raio", paint_bolt},
        {"lua", paint_moon},
        {"queijo", paint_cheese},
        {"tamanhos", paint_sizes}};
    draw_cards(p, cells, 4);
  }
};

const std::vector<Vec> ZIGZAG = {{-80, 40}, {-40, -50}, {-10, 40}, {15, -50}, {25, 40}, {80, 40}, {80, -30}};

// Returns points + 1 points, so that both ends, -88 and 88, are included. A positive height dips
// down first, as y grows downwards; a height of -30 with half a turn makes a single arch.
std::vector<Vec> wave(double height, double turns, int points = 60) {
  std::vector<Vec> line;
  for (int i = 0; i <= points; ++i)
    line.emplace_back(-88 + 176.0 * i / points, height * std::sin(2 * PI * turns * i / points));
  return line;
}
void paint_widths(Painter p) {
  for (int i = 0; i < 13; ++i) {
    // The 13 spokes fan over the upper half circle, each 1.32 times as wide as the one before:
    // from 0.3 to about 8.4.
    const double angle = -PI * i / 12, width = 0.3 * std::pow(1.32, i);
    p.line({at_angle(angle, 22) + Vec{0, 42}, at_angle(angle, 88) + Vec{0, 42}}, {PALE, width});
  }
}
void paint_pointed(Painter p) {
  p.line(ZIGZAG, {.colour = {CYAN, 0.6}, .width = 15});
  // The thin line runs over the same points, to show where the true path lies within the wide
  // corners.
  p.line(ZIGZAG, {.colour = WHITE, .width = 1});
}
void paint_round(Painter p) {
  p.line(ZIGZAG, {.colour = {PINK, 0.6}, .width = 15, .round = true});
  p.line(ZIGZAG, {.colour = WHITE, .width = 1});
}
void paint_closed(Painter p) {
  // Goes from a triangle of radius 24 to a seven-cornered shape of radius 88, each turned a little
  // further. Odd ones have round corners and even ones sharp corners.
  for (int i = 0; i < 5; ++i)
    p.at(0, 0.12 * i)
        .line(
            around_middle(3 + i, [&](double) { return 24 + 16 * i; }),
            {.colour = GOLD.mixed(RED, i / 4.0), .width = 5, .closed = true, .round = i % 2 == 1});
}
void paint_swelling(Painter p) {
  // The line has 61 points but 13 widths and 3 colours, so these lists are spread along its length
  // and not matched point by point.
  p.at({0, -45}).line(
      wave(24, 1.5),
      {.round = true,
       .widths = {0, 5, 14, 18, 15, 8, 4, 6, 12, 15, 11, 4, 0},
       .colours = {CYAN, VIOLET, PINK}});
  p.at({0, 35}).line(
      wave(-30, 0.5), {.round = true, .widths = {0, 20}, .colours = {{ORANGE, 0.0}, ORANGE, 0xfef9c3}});
}
void paint_rope(Painter p) {
  p.at({0, -38}).line(wave(26, 1.5), {.width = 16, .picture = "src/assets/gallery/rope.png"});
  p.line(
      {{-75, 25}, {75, 25}, {75, 75}, {-75, 75}},
      {.width = 14, .closed = true, .picture = "src/assets/gallery/rope.png"});
}
void paint_rainbow(Painter p) {
  const Colour tones[] = {RED, ORANGE, GOLD, GREEN, BLUE, VIOLET};
  // The radii fall by 10 and each band is 10 wide, so the bands touch without overlapping. From PI
  // to 2 * PI is the upper half.
  for (int i = 0; i < 6; ++i)
    p.arc({0, 45}, 88 - 10 * i, PI, 2 * PI, {.colour = {tones[i], 0.85}, .width = 10});
}
void paint_progress(Painter p) {
  for (int i = 0; i < 3; ++i) {
    // The arcs start at the top and cover 0.8, 0.63 and 0.46 of a turn. With radii 80, 56 and 32
    // and a width of 16, a gap of 8 stays between the rings.
    const double radius = 80 - 24 * i, end = -PI / 2 + 2 * PI * (0.8 - 0.17 * i);
    const Colour tones[] = {GREEN, CYAN, VIOLET, PINK, GOLD, RED};
    p.ring(0, radius, {.colour = {WHITE, 0.1}, .width = 16});
    p.arc(0, radius, -PI / 2, end, {.width = 16, .round = true, .colours = {tones[2 * i], tones[2 * i + 1]}});
  }
}
void paint_pie(Painter p) {
  p.disc(0, 88, {BLUE, 0x1e3a8a});
  p.fill(star(52), WHITE);
  // A line of width 88 on a radius of 44 reaches from the middle to 88, which makes the arc a
  // solid wedge. It covers 0.675 of the turn.
  p.arc(0, 44, -PI / 2, PI * 0.85, {.colour = {BLACK, 0.55}, .width = 88});
  p.ring(0, 88, {.colour = PALE, .width = 4});
}
void paint_orbits(Painter p) {
  for (int i = 0; i < 3; ++i) {
    const Painter tilted = p.at(0, PI * i / 3);
    tilted.ring(0, {88, 30}, {.colour = {CYAN, 0.8}, .width = 3});
    // Scaling a point of the unit circle by the two radii puts it on the ellipse, and the tilted
    // painter turns it along with its ring.
    tilted.disc(Vec{88, 30} * at_angle(1 + 2 * i, 1), 7, {WHITE, CYAN});
  }
  p.disc(0, 15, {GOLD, ORANGE});
}

struct Lines {
  void paint(Painter p) const {
    const Cell cells[] = {
        {"larguras", paint_widths},
        {"cantos vivos", paint_pointed},
        {"cantos redondos", paint_round},
        {"fechadas", paint_closed},
        {"pinceladas", paint_swelling},
        {"corda", paint_rope},
        {"arco-íris", paint_rainbow},
        {"progresso", paint_progress},
        {"recarga", paint_pie},
        {"órbitas", paint_orbits}};
    draw_cards(p, cells, 5);
  }
};

const Box SKY = {.fill = {NIGHT, DUSK}};

const Sample POLYGONS("polygons", [](App) {
  return [] { return part(SKY, {}, part(Polygons{}, {.least = SHEET})); };
});
const Sample LINES("lines", [](App) {
  return [] { return part(SKY, {}, part(Lines{}, {.least = SHEET})); };
});

// A ball of mist, or a drop: white pictures that particles colour.
std::shared_ptr<const Image> blurred(int width, int height) {
  const auto image = std::make_shared<Image>(width, height);
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      // Takes the middle of each pixel and maps it to between -1 and 1: at width 64 the first is
      // -0.984 and the last 0.984. As both directions are scaled separately, unequal sides give a
      // stretched drop instead of a ball.
      const Vec from_middle = {(x + 0.5) / width * 2 - 1, (y + 0.5) / height * 2 - 1};
      // Only the opacity varies. The argument is near 1 in the middle, 0 at the rim and below 0 in
      // the corners.
      image->set(x, y, {WHITE, sine_both(1 - from_middle.length())});
    }
  return image;
}

struct Weather {
  // Both images are made once for each Weather, and all its streams that use a picture take one of
  // these two.
  Picture mist = {.image = blurred(64, 64)}, drop = {.image = blurred(6, 48)};

  // The colours run over a puff's life, and the first and last are fully clear, so puffs neither
  // pop up nor vanish suddenly.
  Part smoke() const {
    return part(
        Particles{
            .amount = 70,
            .life = 3.4,
            .already = 4,
            .area = {18, 4},
            .pull = {10, -8},
            .direction = -PI / 2,
            .spread = 0.22,
            .speed = {45, 80},
            .size = {50, 110},
            .colours = {{0xf1f5f9, 0.0}, {0xe2e8f0, 0.45}, {0x94a3b8, 0.25}, {0x64748b, 0.0}},
            .picture = mist},
        {.at = {0, 100}});
  }
  // Sparks shoot upwards and the pull of 330 brings them back: one that leaves straight up at 330
  // stops rising after a second, inside its life of 1.2.
  Part sparks() const {
    return part(
        Particles{
            .amount = 220,
            .life = 1.2,
            .already = 2,
            .pull = {0, 330},
            .direction = -PI / 2,
            .spread = 0.6,
            .speed = {90, 350},
            .size = {7, 18},
            .colours = {WHITE, 0xfef08a, ORANGE, {RED, 0.0}},
            .picture = mist,
            .glowing = true},
        {.at = {0, 90}});
  }
  // The colour list describes how one piece changes over its life, so a mixture of colours takes
  // one stream for each.
  Part confetti(Colour colour) const {
    return part(
        Particles{
            .amount = 40,
            .life = 3.6,
            .already = 5,
            .area = {380, 0},
            .pull = {0, 10},
            .direction = PI / 2,
            .spread = 0.4,
            .spin = 6,
            .speed = {55, 105},
            .size = {6, 12},
            .colours = {colour}},
        {.at = {0, -170}});
  }
  // Speed grows with size, so big flakes seem nearer: size 6 falls at 36 to 54, and size 12 at 72
  // to 108.
  Part snow(double size, int amount) const {
    return part(
        Particles{
            .amount = amount,
            .life = 8,
            .already = 9,
            .area = {520, 0},
            .direction = PI / 2 + 0.15,
            .spread = 0.2,
            .speed = {6 * size, 9 * size},
            .size = {size, size * 1.6},
            .colours = {WHITE},
            .picture = mist},
        {.at = {20, -175}});
  }
  // The amount follows the width, so wide and narrow fires are equally dense: 110 gives 132
  // particles and 50 gives 60.
  Part flames(double width, Colour core, Colour rim) const {
    return part(
        Particles{
            .amount = int(width * 1.2),
            .life = 1.1,
            .already = 2,
            .area = {width, 6},
            .pull = {0, -130},
            .direction = -PI / 2,
            .spread = 0.25,
            .speed = {20, 130},
            .size = {26, 64},
            .colours = {{core, 0.0}, {core, 0.22}, {rim, 0.26}, {0xdc2626, 0.2}, {0x7f1d1d, 0.0}},
            .picture = mist,
            .glowing = true},
        {.at = {0, 95}});
  }
  // In its life of 0.7 a drop falls 336 to 448, more than the window's 320.
  Part rain() const {
    return part(
        Particles{
            .amount = 130,
            .life = 0.7,
            .already = 1,
            .area = {390, 30},
            .direction = PI / 2,
            .speed = {480, 640},
            .size = {18, 34},
            .colours = {{0xdbeafe, 0.8}},
            .picture = drop},
        {.at = {0, -190}});
  }
};

// Clipped because the streams start or drift beyond the window's edges. The name comes after the
// streams so that they do not cover it.
Part window(const char* name, Fill sky, Part first, Part second = {}, Part third = {}) {
  return part(
      Box{.fill = sky},
      {.least = {390, 320}, .clips = true},
      first,
      second,
      third,
      part(Text{.text = name, .size = 17, .colour = PALE, .outline = 2}, {.at = {0, -10}, .down = END}));
}

const Sample PARTICLES("particles", [](App) {
  // The capture is made when the sample opens, so the images are not computed again for each
  // picture.
  return [weather = Weather()] {
    return part(
        SKY,
        {},
        part(
            {.least = SHEET, .lay = GRID, .columns = 3, .gap = 20, .inside = 20},
            window("fumaça", {0x475569, 0x0f172a}, weather.smoke()),
            window("faíscas", {0x1e1b4b, 0x0f0a24}, weather.sparks()),
            window(
                "confete",
                {0x4c1d95, 0x1e1b4b},
                weather.confetti(GOLD),
                weather.confetti(PINK),
                weather.confetti(CYAN)),
            window("neve", {0x3b82c4, 0x1e3a8a}, weather.snow(6, 90), weather.snow(12, 45)),
            window(
                "fogo",
                {0x1c1917, 0x431407},
                weather.flames(110, ORANGE, 0xea580c),
                weather.flames(50, 0xfde68a, ORANGE)),
            window("chuva", {0x475569, 0x1e293b}, weather.rain())));
  };
});

}  // namespace
