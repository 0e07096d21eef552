/*
 * Draws fixed pages that show the painter's abilities side by side. Most pages are structs without
 * state whose paint() works from the size of the glass, so they can be made anew for each picture.
 * Boxes and Pictures share table(), which cuts the glass into titled cells and calls back for what
 * goes inside. The page of shaders is built from parts instead, because a shader is set on a
 * part's Place.
 */
#include "gallery.h"

// What the painter can do: boxes, pictures, texts, light and shaders.
namespace {

constexpr Fill NIGHT = {0x1b2f5c, 0x0b1330};
constexpr Colour SKY = 0x60a5fa, SUN = 0xfcd34d, ROSE = 0xfb7185, MINT = 0x34d399, INK = 0x0b1030;
constexpr const char* BEETLE = "src/assets/gallery/beetle.png";

Text label(std::string text, Side across = CENTRE) {
  return {.text = std::move(text), .size = 15, .colour = 0xb8cdf5, .across = across, .down = BEGIN};
}

// Calls `paint(cell, i)` for each cell of a table that fills the glass.
template <class Paint>
void table(Painter p, int columns, std::span<const char* const> titles, Paint paint) {
  p.draw(Box{.fill = NIGHT});
  // Rounds up, so a last row that isn't full still gets its space: 8 titles in 4 columns make 2
  // rows, 9 would make 3.
  const int rows = (int(titles.size()) + columns - 1) / columns;
  // 48 is the margin of 24 on both sides.
  const Vec size = (p.size() - Vec(48)) * Vec{1.0 / columns, 1.0 / rows};
  for (int i = 0; i < int(titles.size()); ++i) {
    // The whole-number division must come before the multiplication to give a row. In 4 columns,
    // cell 5 lands in column 1 of row 1.
    const Painter cell = p.in({24 + i % columns * size.x, 24 + i / columns * size.y, size.x, size.y});
    // The figure ends 40 above the cell's bottom and the title starts 32 above it, so they stay 8
    // apart.
    paint(cell.in({20, 14, size.x - 40, size.y - 54}), i);
    cell.draw(label(titles[size_t(i)]), {0, size.y - 32, size.x, 24});
  }
}

struct Boxes {
  void paint(Painter p) const {
    static constexpr const char* TITLES[] = {
        "gradiente",
        "um raio por canto",
        "uma borda por lado",
        "sombra macia",
        "borda fina",
        "só a borda",
        "brilho em volta",
        "círculo"};
    // Matched to TITLES by index: a box added or moved here needs the same change there.
    const Box boxes[] = {
        {.fill = {0x7dd3fc, 0x1d4ed8}, .corners = 22},
        {.fill = {SUN, 0xd97706}, .corners = {60, 4, 60, 4}, .border = 5, .border_colour = 0xfef3c7},
        {.fill = 0x14213d, .corners = 18, .border = {12, 2, 2, 12}, .border_colour = ROSE},
        {.fill = 0xf8fafc, .corners = 26, .shadow = {{BLACK, 0.7}, {0, 12}, 22}},
        {.fill = {WHITE, 0.08}, .corners = 14, .border = 1, .border_colour = SKY},
        {.fill = CLEAR, .corners = 40, .border = 9, .border_colour = MINT},
        {.fill = 0x3b0764,
         .corners = 20,
         .border = 2,
         .border_colour = 0xe879f9,
         .shadow = {{0xd946ef, 0.9}, {}, 26}},
        {.fill = {ROSE, 0x9f1239}, .corners = 200, .border = 6, .border_colour = 0xffe4e6}};
    table(p, 4, TITLES, [&](Painter cell, int i) {
      const Vec size = cell.size();
      // The first seven fill their cell less 12 on each side. The last must be square for its big
      // corners to make a circle, so it takes the shorter side of the cell.
      cell.draw(boxes[i], i < 7 ? cell.all().grown(-12) : around(size * 0.5, std::min(size.x, size.y) - 20));
    });
  }
};

struct Pictures {
  void paint(Painter p) const {
    static constexpr const char* TITLES[] = {
        "inteira, dentro da caixa",
        "enche a caixa",
        "esticada",
        "só uma parte",
        "espelhada e girada",
        "bem pequena",
        "repetida",
        "ao longo de uma linha"};
    table(p, 4, TITLES, [](Painter cell, int i) {
      const Vec size = cell.size(), middle = size * 0.5;
      // A dim ground marks the cell's bounds, which shows how much of them each way of fitting
      // leaves free or fills.
      if (i < 4) cell.draw(Box{.fill = {BLACK, 0.25}, .corners = 6});
      if (i == 0) cell.draw(Picture{BEETLE});
      if (i == 1) cell.draw(Picture{BEETLE, Picture::COVER});
      if (i == 2) cell.draw(Picture{BEETLE, Picture::STRETCH});
      if (i == 3) cell.draw(Picture{.path = BEETLE, .region = {140, 66, 92, 92}});
      // at() moves the origin to the middle and turns about it, which is why the picture is placed
      // around {} and not around middle.
      if (i == 4)
        cell.at(middle, -0.35).draw(Picture{.path = BEETLE, .mirrored = true}, around({}, {200, 150}));
      // Five sizes from 20 to 60. The steps of 52 between the middles are wider than half of two
      // neighbours together, at most 55 / 1 for the last pair, so only the biggest come close to
      // touching.
      if (i == 5)
        for (int k = 0; k < 5; ++k)
          cell.draw(Picture{BEETLE}, around({middle.x - 96 + 52 * k, middle.y}, 20 + 10 * k));
      if (i == 6) bricks(cell);
      if (i == 7)
        cell.line(wave(size), {.width = 30, .round = true, .picture = "src/assets/gallery/bricks.png"});
    });
  }

  // One full sine wave through 41 points, 16 away from both sides and a quarter of the height up
  // and down. Dividing by 40.0 keeps the fraction that whole numbers would lose.
  static std::vector<Vec> wave(Vec size) {
    std::vector<Vec> points;
    for (int i = 0; i <= 40; ++i)
      points.emplace_back(16 + (size.x - 32) * i / 40, size.y / 2 + size.y / 4 * std::sin(i / 40.0 * 2 * PI));
    return points;
  }

  static void bricks(Painter p) {
    std::vector<Vec> corners, on_picture;
    // A disc made of 24 triangles of 15 degrees, each from the middle to two neighbouring points
    // on the rim. Both lists grow together, so a corner and its point on the picture share an
    // index.
    for (int i = 0; i < 24; ++i)
      for (const Vec at : {Vec{}, at_angle(i * PI / 12, 84), at_angle((i + 1) * PI / 12, 84)}) {
        corners.push_back(p.size() * 0.5 + at);
        // 48 units of the glass span the picture once. The rim at 84 thus reaches 1.75, beyond the
        // picture's end at 1, and the bricks repeat.
        on_picture.push_back(at * (1 / 48.0));
      }
    p.mesh(corners, {}, on_picture, {.path = "src/assets/gallery/bricks.png"});
    // Has the radius of the mesh, so it covers the straight edges of the triangles.
    p.ring(p.size() * 0.5, 84, {.colour = SUN, .width = 5});
  }
};

constexpr Colour SHOUTS[] = {SUN, ROSE, MINT, SKY, 0xc4b5fd};

// Texts as a battle throws them: aslant, with outlines and shadows, and fading.
struct Texts {
  void paint(Painter p) const {
    p.draw(Box{.fill = {0x3b82c4, 0x1e3a8a}});
    // The three columns are 430, 420 and 390 wide, which adds up to the sheet's 1240. A change to
    // one has to be made up for in the others.
    const Painter sheet = p.in(around(p.size() * 0.5, {1240, 660}));
    aslant(sheet.in({0, 0, 430, 660}));
    fading(sheet.in({430, 0, 420, 660}));
    shadows(sheet.in({850, 0, 390, 660}));
  }

  static void aslant(Painter p) {
    // The middle one of the five is level: the turn goes from -0.2 to 0.2 while the outline grows
    // from 1 to 9.
    for (int i = 0; i < 5; ++i)
      p.at({200, 90 + 112 * i}, -0.2 + 0.1 * i)
          .draw(
              Text{
                  .text = "TIRO ESPECIAL",
                  .size = 46,
                  .colour = SHOUTS[i],
                  .outline_colour = INK,
                  .outline = 1.0 + 2 * i,
                  .bold = 0.18 + 0.1 * i},
              {-200, -30, 400, 60});
    p.draw(label("inclinadas, com contorno"), {0, 620, 400, 24});
  }

  static void fading(Painter p) {
    // The last text keeps a seventh of its strength, so none vanishes entirely. The numbers fall
    // from 1250 to 230.
    for (int i = 0; i < 7; ++i)
      p.faded(1 - i / 7.0)
          .draw(
              Text{
                  .text = format_text("−{} 💥", 1250 - 170 * i),
                  .size = 46,
                  .colour = SUN,
                  .outline_colour = 0x7f1d1d,
                  .outline = 6,
                  .bold = 0.48},
              {0, 40 + 80.0 * i, 420, 60});
    p.draw(label("sumindo"), {0, 620, 420, 24});
  }

  static void shadows(Painter p) {
    const Text texts[] = {
        {.text = "sombra dura", .bold = 0.4, .shadow = {INK, {3, 4}}},
        {.text = "sombra macia", .bold = 0.4, .shadow = {INK, {0, 5}, 8}},
        {.text = "letras de néon", .colour = 0xe0f9ff, .shadow = {0x22d3ee, {}, 14}},
        {.text = "brasa", .colour = 0xfff7ed, .bold = 0.4, .shadow = {0xf97316, {}, 16}},
        {.text = "placa de ouro",
         .colour = SUN,
         .outline_colour = 0x78350f,
         .outline = 3,
         .bold = 0.5,
         .shadow = {{BLACK, 0.6}, {0, 6}, 6}}};
    for (int i = 0; i < 5; ++i) {
      // A copy, because the table is const and the common size is set in one place here.
      Text text = texts[i];
      text.size = 46;
      p.draw(text, {0, 60 + 112.0 * i, 390, 60});
    }
    p.draw(label("sombras e brilho"), {0, 620, 390, 24});
  }
};

struct Lights {
  void paint(Painter p) const {
    p.draw(Box{.fill = {0x131a36, 0x05070f}});
    const Vec middle = p.size() * 0.5;
    const Colour lamps[] = {0xff3b30, 0x30d158, 0x2f6bff};
    // The lamps stand 120 degrees apart, the first at the top. They are 110 from the middle with a
    // radius of 170, so all three overlap there and their colours add up.
    for (int i = 0; i < 3; ++i)
      p.glowing().disc(middle + at_angle(-PI / 2 + i * 2 * PI / 3, 110), 170, {lamps[i], 0.9});
    // A fixed seed repeats the same fireflies at each painting. With a changing one they would
    // jump about from picture to picture.
    Random random(4);
    for (int i = 0; i < 160; ++i) {
      // Braces evaluate from left to right, so x always gets the first random number and y the
      // second. Parentheses wouldn't promise that.
      const Vec at = p.size() * Vec{random.between(0, 1), random.between(0, 1)};
      const double size = random.between(4, 26);
      const Box firefly = {.fill = 0xfff1d0, .corners = size, .shadow = {{0xffb454, 0.5}, {}, size}};
      p.glowing().draw(firefly, around(at, size / 4));
    }
    // Painted last and without glowing(), so its dark outline can cover the light below instead of
    // adding to it.
    p.draw(
        Text{.text = "luz soma com luz", .size = 34, .outline = 4, .outline_colour = {BLACK, 0.6}},
        {0, middle.y - 24, p.size().x, 48});
  }
};

struct Beetle {
  void paint(Painter p) const { p.draw(Picture{BEETLE}); }
};
struct Path {
  void paint(Painter p) const {
    std::vector<Vec> points;
    for (int i = -20; i <= 20; ++i)
      points.push_back(p.size() * Vec(0.5 + i / 40.0, 0.15 + 0.7 * i * i / 400));
    p.line(points, {.colour = SUN, .width = 9});
  }
};

// What shaders make of pictures, boxes, lines and texts.
Part shaders() {
  const Place place = {.least = {280, 210}};
  // Works on a copy of place, so one figure's shader doesn't stay for the next. Values that a
  // caller leaves out are zero, which is what the array is filled up with.
  const auto with = [place](const char* shader, std::array<float, 8> values = {}) {
    Place shaded = place;
    shaded.shader = shader, shaded.values = values;
    return shaded;
  };
  const auto shown = [](const char* title, Part figure, Part above = {}) {
    return part(
        {.least = {380, 320}, .lay = COLUMN, .pack = CENTRE},
        part({.least = {380, 270}}, figure, above),
        label(title));
  };
  // The dome is larger than the beetle of 170 by 128 that it goes over, and square where the other
  // figures are 280 by 210.
  Place dome = with("hex_shield");
  dome.least = 250;
  const Text legend = {
      .text = "LENDÁRIO", .size = 58, .colour = SUN, .outline_colour = 0x78350f, .outline = 5, .bold = 0.5};
  return part(
      Box{.fill = NIGHT},
      {},
      part(
          {.least = {1200, 680}, .lay = GRID, .columns = 3, .gap = 20},
          shown("hit_flash", part(Beetle{}, with("hit_flash", {0.9f, 1, 1, 1}))),
          shown(
              "avatar_item_physics",
              part(Beetle{}, with("avatar_item_physics", {2, 3.2f, 0.07f, 0.026f, 0.5f, 0.3f}))),
          shown("hex_shield", part(Beetle{}, {.least = {170, 128}}), part(Box{}, dome)),
          shown("marching_dashes", part(Path{}, with("marching_dashes", {3, 2}))),
          shown("avatar_item_physics", part(legend, with("avatar_item_physics", {0, 0, 0, 0, 0, 0, 3}))),
          shown("hit_flash", part(legend, with("hit_flash", {0.8f, 1, 0.35f, 0.1f})))));
}

const Sample BOXES("boxes", [](App) { return [] { return part(Boxes{}, {}); }; });
const Sample PICTURES("pictures", [](App) { return [] { return part(Pictures{}, {}); }; });
const Sample TEXTS("texts", [](App) { return [] { return part(Texts{}, {}); }; });
const Sample LIGHTS("light", [](App) { return [] { return part(Lights{}, {}); }; });
const Sample SHADERS("shaders", [](App) { return shaders; }, 4.9);

}  // namespace
