#include "gallery.h"

// What the painter can do: boxes, pictures, texts, light and shaders.
namespace {

constexpr Fill NIGHT = {0x1b2f5c, 0x0b1330};
constexpr Colour SKY = 0x60a5fa, SUN = 0xfcd34d, ROSE = 0xfb7185, MINT = 0x34d399, INK = 0x0b1030;
constexpr const char* BEETLE = "src/assets/gallery/beetle.png";

Text label(std::string text, Side across = CENTRE) {
  return {.text = std::move(text), .size = 15, .colour = 0xb8cdf5, .across = across, .down = BEGIN};
}

// Calls `paint(p, i)` for each cell of a table that fills the glass.
template <class Paint>
void table(Painter p, int columns, std::span<const char* const> titles, Paint paint) {
  p.draw(Box{.fill = NIGHT});
  const int rows = (int(titles.size()) + columns - 1) / columns;
  const Vec cell = (p.size() - Vec(48)) * Vec{1.0 / columns, 1.0 / rows};
  for (int i = 0; i < int(titles.size()); ++i) {
    const Painter its = p.in({24 + i % columns * cell.x, 24 + i / columns * cell.y, cell.x, cell.y});
    paint(its.in({20, 14, cell.x - 40, cell.y - 54}), i);
    its.draw(label(titles[size_t(i)]), {0, cell.y - 32, cell.x, 24});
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
    table(p, 4, TITLES, [&](Painter its, int i) {
      const Vec size = its.size();
      its.draw(boxes[i], i < 7 ? its.all().grown(-12) : around(size * 0.5, std::min(size.x, size.y) - 20));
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
    table(p, 4, TITLES, [](Painter its, int i) {
      const Vec size = its.size(), middle = size * 0.5;
      if (i < 4) its.draw(Box{.fill = {BLACK, 0.25}, .corners = 6});
      if (i == 0) its.draw(Picture{BEETLE});
      if (i == 1) its.draw(Picture{BEETLE, Picture::COVER});
      if (i == 2) its.draw(Picture{BEETLE, Picture::STRETCH});
      if (i == 3) its.draw(Picture{.path = BEETLE, .region = {140, 66, 92, 92}});
      if (i == 4)
        its.at(middle, -0.35).draw(Picture{.path = BEETLE, .mirrored = true}, around({}, {200, 150}));
      if (i == 5)
        for (int k = 0; k < 5; ++k)
          its.draw(Picture{BEETLE}, around({middle.x - 96 + 52 * k, middle.y}, 20 + 10 * k));
      if (i == 6) bricks(its);
      if (i == 7)
        its.line(wave(size), {.width = 30, .round = true, .picture = "src/assets/gallery/bricks.png"});
    });
  }

  static std::vector<Vec> wave(Vec size) {
    std::vector<Vec> points;
    for (int i = 0; i <= 40; ++i)
      points.emplace_back(16 + (size.x - 32) * i / 40, size.y / 2 + size.y / 4 * std::sin(i / 40.0 * 2 * PI));
    return points;
  }

  static void bricks(Painter p) {
    std::vector<Vec> corners, on_picture;
    for (int i = 0; i < 24; ++i)
      for (const Vec at : {Vec{}, at_angle(i * PI / 12, 84), at_angle((i + 1) * PI / 12, 84)}) {
        corners.push_back(p.size() * 0.5 + at);
        on_picture.push_back(at * (1 / 48.0));
      }
    p.mesh(corners, {}, on_picture, {.path = "src/assets/gallery/bricks.png"});
    p.ring(p.size() * 0.5, 84, {.colour = SUN, .width = 5});
  }
};

struct Texts {
  void paint(Painter p) const {
    p.draw(Box{.fill = NIGHT});
    double y = 26;
    for (const int size : {8, 10, 12, 14, 17, 20, 24, 30, 36, 42}) {
      const Text text = {
          .text = format_text("{} Ação, coração!", size), .size = double(size), .across = BEGIN};
      p.draw(text, {40, y, 380, size * 1.3});
      Text outlined = text;
      outlined.outline = 1 + size / 6.0, outlined.outline_colour = INK, outlined.bold = 0.48;
      p.draw(outlined, {440, y, 380, size * 1.3});
      y += size * 1.35 + 16;
    }
    const Painter right = p.in({850, 20, p.size().x - 870, p.size().y - 40});
    const Colour colours[] = {SUN, ROSE, MINT, SKY};
    for (int i = 0; i < 4; ++i)
      right.at({20 + 14 * i, 60 + 92 * i}, -0.16 + 0.1 * i)
          .draw(
              Text{
                  .text = "TIRO ESPECIAL",
                  .size = 40,
                  .colour = colours[i],
                  .outline = 3.0 + 2 * i,
                  .outline_colour = INK,
                  .bold = 0.18 + 0.13 * i,
                  .across = BEGIN},
              {0, 0, 360, 50});
    right.draw(
        Text{.text = "sombra dura", .size = 30, .bold = 0.3, .shadow = {BLACK, {3, 4}}}, {0, 440, 340, 44});
    right.draw(
        Text{.text = "sombra macia", .size = 30, .bold = 0.3, .shadow = {BLACK, {0, 5}, 8}},
        {0, 495, 340, 44});
    right.draw(
        Text{.text = "letras de néon", .size = 34, .colour = 0xe0f9ff, .shadow = {0x22d3ee, {}, 14}},
        {0, 560, 340, 54});
  }
};

struct Lights {
  void paint(Painter p) const {
    p.draw(Box{.fill = {0x131a36, 0x05070f}});
    const Vec middle = p.size() * 0.5;
    const Colour lamps[] = {0xff3b30, 0x30d158, 0x2f6bff};
    for (int i = 0; i < 3; ++i)
      p.glowing().disc(middle + at_angle(-PI / 2 + i * 2 * PI / 3, 110), 170, {lamps[i], 0.9});
    Random random(4);
    for (int i = 0; i < 160; ++i) {
      const Vec at = p.size() * Vec{random.between(0, 1), random.between(0, 1)};
      const double size = random.between(4, 26);
      const Box firefly = {.fill = 0xfff1d0, .corners = size, .shadow = {{0xffb454, 0.5}, {}, size}};
      p.glowing().draw(firefly, around(at, size / 4));
    }
    p.draw(
        Text{.text = "luz soma com luz", .size = 34, .outline = 4, .outline_colour = {BLACK, 0.6}},
        {0, middle.y - 24, p.size().x, 48});
  }
};

struct Beetle {
  void paint(Painter p) const { p.draw(Picture{BEETLE}); }
};

// A figure as it is, and with each shader.
Part shaders() {
  const Place place = {.least = {300, 225}};
  Place hit = place, moving = place, dome = place;
  hit.shader = "hit_flash", hit.values = {0.9f, 1, 1, 1};
  moving.shader = "item_motion", moving.values = {0.05f};
  dome.shader = "hex_shield", dome.least = 290;
  const auto shown = [](const char* title, Part figure, Part above = {}) {
    return part(
        {.least = {300, 360}, .lay = COLUMN, .gap = 30},
        part({.least = {300, 300}}, figure, above),
        label(title));
  };
  return part(
      Box{.fill = NIGHT},
      {.lay = ROW, .gap = 8, .pack = CENTRE},
      shown("sem nada", part(Beetle{}, place)),
      shown("hit_flash", part(Beetle{}, hit)),
      shown("item_motion", part(Beetle{}, moving)),
      shown("hex_shield", part(Beetle{}, {.least = {200, 150}}), part(Box{}, dome)));
}

const Sample BOXES("boxes", [](App) { return [] { return part(Boxes{}, {}); }; });
const Sample PICTURES("pictures", [](App) { return [] { return part(Pictures{}, {}); }; });
const Sample TEXTS("texts", [](App) { return [] { return part(Texts{}, {}); }; });
const Sample LIGHTS("light", [](App) { return [] { return part(Lights{}, {}); }; });
const Sample SHADERS("shaders", [](App) { return shaders; });

}  // namespace
