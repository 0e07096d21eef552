/*
 * Builds two moving samples from nested parts: a room whose shelves each lay out their tiles in
 * another way, and a world seen through a swaying camera. Both derive their motion from now()
 * whenever picture() runs, so none of it is stored; the count of taps is the one thing remembered.
 * The widgets are made on opening and shared with the function that shows them.
 */
#include "gallery.h"
#include "kit/buttons.h"
#include "kit/light.h"

// How parts find their room, and how a camera looks at a world.
namespace {

constexpr Surface LIT[] = {GOLD, GREEN, BLUE, RUBY, FIRE};

// The colours repeat after five tiles, so tile 5 looks like tile 0. The 5 has to match the length
// of LIT, and colour must not be negative. An inside set by the caller is overwritten.
Part tile(int colour, std::string text, Place place) {
  place.inside = {10, 4, 10, 8};
  return part(Slab{LIT[colour % 5]}, place, caption(std::move(text), 16));
}

// Splits one Place in two: share goes to the frame, while lay, columns and pack go to the inner
// part around the content. Other fields, such as least or gap, are dropped, so setting them in a
// call has no effect.
Part shelf(std::string title, Place place, Part content) {
  return part(
      Box{.fill = {{0x8fb3ff, 0.16}, {0x8fb3ff, 0.07}},
          .corners = 16,
          .border = 2,
          .border_colour = {0x8fb3ff, 0.3}},
      {.share = place.share, .lay = COLUMN, .gap = 8, .inside = {14, 10, 14, 14}},
      part({.least = {0, 24}}, caption_from_left(std::move(title), 15, 0xc7e4ff)),
      part({.share = 1, .lay = place.lay, .columns = place.columns, .gap = 8, .pack = place.pack}, content));
}

Part tiles(int count, Place place) {
  return each(count, [=](int i) { return tile(i, std::to_string(i + 1), place); });
}

struct Room : Widget {
  Part picture() override;
};
Part Room::picture() {
  const double passed = now();
  // Runs from 0.5 to 2.5. Beside two neighbours with a share of 1, the middle tile gets from 0.5
  // of 2.5, a fifth, up to 2.5 of 4.5, a good half.
  const double share = 1.5 + std::sin(1.4 * passed);
  const Text wrapped = {
      .text = "Um texto longo quebra onde o lugar acaba, e o que está embaixo dele desce.",
      .size = 17,
      .bold = 0.3,
      .across = BEGIN,
      .lines = 12};
  return part(
      Box{.fill = {0x16294f, 0x3a2f66}},
      {.lay = COLUMN, .gap = 16, .inside = 28},
      part(
          {.share = 1, .lay = ROW, .gap = 16},
          shelf(
              "Partes de um mesmo espaço",
              {.share = 2, .lay = ROW},
              each(
                  3, [=](int i) { return tile(i, i == 1 ? "muda" : "1", {.share = i == 1 ? share : 1.0}); })),
          shelf("Empacotados no fim", {.share = 1, .lay = ROW, .pack = END}, tiles(3, {.least = {56, 56}}))),
      part(
          {.share = 2, .lay = ROW, .gap = 16},
          shelf("Grade", {.share = 1, .lay = GRID, .columns = 4}, tiles(15, {.least = {0, 72}})),
          shelf(
              "Largura antes da altura",
              {.share = 1, .lay = ROW},
              part(
                  {.least = {240 + 90 * std::sin(passed), 0}, .lay = COLUMN, .gap = 10},
                  part(Slot{}, {.inside = 12}, wrapped),
                  tile(2, "embaixo", {.least = {0, 48}}))),
          shelf(
              "Em volta de um ponto",
              {.share = 1},
              part(
                  {.across = CENTRE, .down = CENTRE, .lay = POINT, .turn = 0.3 * std::sin(passed)},
                  each(8, [=](int i) {
                    return part(
                        {.at = at_angle(i * PI / 4, 125), .lay = POINT, .scale = 0.8 + 0.06 * i},
                        tile(i, std::to_string(i + 1), {.least = {52, 52}}));
                  })))));
}

// ---- A world under a camera

struct Sky {
  void paint(Painter p) const {
    p.draw(Box{.fill = {0x2a5bd7, 0xffc98a}});
    const Vec sun = p.size() * Vec{0.72, 0.4};
    // The largest disc, 186 in radius, goes first and the smallest, 82, last. Their faint layers
    // add up towards the middle, which makes the glow.
    for (int i = 5; i > 0; --i) p.disc(sun, 56 + 26 * i, {0xfff3c4, 0.09});
    p.disc(sun, 56, {0xfffbe6, 0xffe08a});
  }
};

struct Hills {  // from the left of the world to its right, around its ground line
  Colour top, bottom;
  double height, length, seed;
  void paint(Painter p) const {
    // Takes the two lower corners, right then left, and then the crest from left to right, so the
    // outline closes without crossing itself. The sines take away at most 0.75, so the crest stays
    // at least a quarter of height above 0.
    Outline outline = {{2400, 900}, {-2400, 900}};
    for (int x = -2400; x <= 2400; x += 20)
      outline.emplace_back(
          x,
          -height * (1 + 0.5 * std::sin(x / length + seed) + 0.25 * std::sin(2.7 * x / length + 2 * seed)));
    p.fill(outline, {top, bottom});
  }
};

struct Meadow {
  void paint(Painter p) const {
    p.draw(Box{.fill = {0x8be35f, 0x1c6b3a}}, {-2400, -44, 4800, 600});
    p.draw(Box{.fill = {0xd9ff9e, 0x8be35f}}, {-2400, -44, 4800, 10});
    for (int i = 0; i < 160; ++i) {
      // Depends on i alone, so the grass stays put from frame to frame. As 7 and 23 share no
      // factor, 23 blades in a row get 23 different heights, from -20 to 178, and size grows with
      // them from about 0.47 to 1.79.
      const Vec at = {-2400 + 30 * i + 17 * std::sin(5.0 * i), -20 + 9 * (i * 7 % 23)};
      const double size = 0.6 + at.y / 150;
      p.fill(
          {at - Vec{7, 0} * size, at - Vec{4, 14} * size, at, at + Vec{5, -17} * size, at + Vec{8, 0} * size},
          0x2f8f47);
      if (i % 4 == 0) p.disc(at + Vec{15, -6}, 4 * size, i % 8 ? 0xfff1a8 : 0xffb3d1);
    }
  }
};

struct Tank {
  void paint(Painter p) const {
    p.disc({0, 4}, {46, 8}, {BLACK, 0.3});
    // The same line twice, 15 wide in ink and 9 wide in yellow, leaves a rim of 3 on either side.
    // The body is drawn later and hides the lower end.
    p.line({{14, -38}, {52, -62}}, {.colour = INK, .width = 15, .round = true});
    p.line({{14, -38}, {52, -62}}, {.colour = 0xfbbf24, .width = 9, .round = true});
    p.draw(
        Box{.fill = {0xf87171, 0xb91c1c}, .corners = 14, .border = 3, .border_colour = INK},
        {-38, -42, 76, 32});
    p.disc({0, -42}, {22, 17}, INK), p.disc({0, -42}, {19, 14}, {0xbae6fd, 0x0ea5e9});
    for (int x : {-26, 0, 26}) p.disc({x, -8}, 13, INK), p.disc({x, -8}, 9, {0x94a3b8, 0x475569});
  }
};

class World : public Widget {
  Part picture() override {
    const double t = 0.5 * now();
    // The camera goes 0.8 of the tank's way, so sideways the tank is never more than 84 units from
    // the camera's centre.
    const Vec glass = size(), tank = {420 * std::sin(t), -52};
    const Camera camera = {
        .centre = {tank.x * 0.8, -130 - 30 * std::cos(t)},
        .zoom = 1.05 + 0.45 * std::sin(1.3 * t),
        .turn = 0.02 * std::sin(0.9 * t)};
    return part(
        {},
        Sky{},
        part(camera.place(glass, 0.25), Hills{0x8ea2ea, 0x5a6cc0, 95, 260, 1}),
        part(camera.place(glass, 0.5), Hills{0x4c7fc5, 0x2c4a94, 62, 240, 4}),
        part(
            camera.place(glass),
            Meadow{},
            part(
                {.at = tank, .lay = POINT, .turn = 0.05 * std::sin(9 * t)},
                part(
                    Particles{
                        .amount = 40,
                        .life = 1.6,
                        .already = 1.6,
                        .pull = {0, -40},
                        .direction = -1.9,
                        .spread = 0.5,
                        .speed = {20, 60},
                        .size = {20, 50},
                        .colours = {{0xffffff, 0.6}, {0x8899bb, 0.0}},
                        .picture = puff()},
                    {.at = {-34, -30}}),
                Tank{},
                part(
                    Slab{GOLD},
                    {.at = {0, -104}, .inside = {12, 2, 12, 6}},
                    on_tap([this] { ++_cheers; }),
                    caption(_cheers > 0 ? format_text("❤️ {}", _cheers) : "TOQUE EM MIM", 17)))));
  }

  int _cheers = 0;
};

// Makes the widget once per opening. The returned function shares its ownership, so later pictures
// meet the same widget, and the bare this kept by on_tap stays valid as long.
template <class Shown>
Sample::Opened opened(App) {
  const auto it = std::make_shared<Own<Shown>>();
  return [it] { return part({}, *it); };
}

const Sample ROOM("room", opened<Room>);
const Sample WORLD("world", opened<World>);

}  // namespace
