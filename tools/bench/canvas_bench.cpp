/*
 * Measures how fast the canvas gets pictures and texts onto the glass. Two cases draw the same
 * 10,000 turning stars, once through Canvas and once by plain OpenGL calls, which gives a
 * yardstick for what the canvas adds. Both take the stars from star() and their places and angles
 * from Turning, so a change to either reaches both. The other two look at texts: letters that grow
 * under a zoom, and a large frame that is composed without being drawn.
 */
#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>

#include <chrono>

#include "engine/canvas/composer.h"
#include "engine/core/files.h"
#include "engine/core/image.h"
#include "engine/window/gl_context.h"
#include "own_time.h"

namespace {

using namespace engine::inside;

constexpr int SPRITES = 10'000, SIDE = 32;
constexpr Vec GLASS = {1280, 720};

// Beside the program lies what the build made.
const Files& resources() {
  static const auto files = resources_in({"build"});
  return *files;
}

template <class L>
void paint(Drawing& drawing, Palette& palette, L look, Vec size) {
  drawing.paint(palette, LookOf<L>(std::move(look)), size, {});
}

Image star(Colour colour) {
  Image image(SIDE, SIDE);
  for (int y = 0; y < SIDE; ++y)
    for (int x = 0; x < SIDE; ++x) {
      // Measures from the middle of the pixel, hence the 0.5, to the middle of the picture.
      const Vec at = Vec{x + 0.5, y + 0.5} - Vec(SIDE / 2);
      // The rim swings five times around between radius 6 and 14, which stays inside the half side
      // of 16. Opacity falls from 1 to 0 over the last pixel: where the rim is at 14, a distance
      // of 13.5 gives 0.5.
      const double edge = 10 + 4 * std::cos(5 * std::atan2(at.y, at.x));
      image.set(x, y, {colour, std::clamp(edge - at.length(), 0.0, 1.0)});
    }
  return image;
}

struct Turning {  // where the sprites are in a frame
  // The fixed seed gives both sprite cases the same places.
  Random random{1};
  std::vector<Vec> places;
  Turning() {
    for (int i = 0; i < SPRITES; ++i)
      places.emplace_back(random.between(0, GLASS.x), random.between(0, GLASS.y));
  }
  // The sprite's own x axis after turning, as a unit vector. Sprites start one radian apart and
  // turn by 0.05 a frame.
  static Vec right(int sprite, int frame) {
    const float angle = 0.05f * float(frame) + float(sprite);
    return {std::cos(angle), std::sin(angle)};
  }
};

void sprites(benchmark::State& state) {
  // Comes before the palette and the canvas, so that the context is there when they are made and
  // still there when they go.
  const auto context = GlContext::offscreen(int(GLASS.x), int(GLASS.y));
  Palette palette(resources());
  Canvas canvas(palette);
  std::vector<std::shared_ptr<const Image>> stars;
  for (const Colour colour : {0xfcd34d, 0x60a5fa, 0xf87171, 0x34d399})
    stars.push_back(std::make_shared<Image>(star(colour)));
  // Has its full size from the start, because the frame keeps pointers to the elements and growth
  // would move them.
  std::vector<Drawing> drawings(SPRITES);
  const Turning turning;
  Frame frame = {.glass = GLASS};
  for (int i = 0; i < SPRITES; ++i) {
    paint(drawings[size_t(i)], palette, Picture{.image = stars[size_t(i % 4)]}, SIDE);
    frame.pieces.push_back({.drawing = &drawings[size_t(i)], .size = SIDE});
  }
  for (auto _ : state) {
    ++frame.number;
    for (int i = 0; i < SPRITES; ++i) {
      const Vec right = Turning::right(i, int(frame.number)), at = turning.places[size_t(i)];
      // A piece is placed by its corner but should turn about its middle, so the turned half
      // diagonal is taken off. Unturned, right is (1, 0) and corner is (16, 16): a star at (100,
      // 50) starts at (84, 34). After a quarter turn corner is (-16, 16) and it starts at (116,
      // 34).
      const Vec corner = {SIDE / 2 * (right.x - right.y), SIDE / 2 * (right.y + right.x)};
      frame.pieces[size_t(i)].place = {right, {-right.y, right.x}, {at.x - corner.x, at.y - corner.y}};
    }
    canvas.show(frame, int(GLASS.x), int(GLASS.y));
    // Waits until the picture is really drawn. Without it the time would cover little more than
    // handing over the commands.
    glFinish();
  }
}
BENCHMARK(sprites)->Unit(benchmark::kMillisecond)->UseRealTime();

GLuint bare_program() {
  // The 640 and 360 are half of GLASS and have to change with it. They map x from 0 to 1280 onto
  // -1 to 1, and y likewise but flipped, since OpenGL's y points up.
  const char* corner = R"(#version 300 es
layout(location = 0) in vec2 at;
layout(location = 1) in vec2 on_sheet;
layout(location = 2) in vec4 colour;
out vec2 place;
out vec4 tint;
void main() {
  gl_Position = vec4(at.x / 640.0 - 1.0, 1.0 - at.y / 360.0, 0, 1);
  place = on_sheet;
  tint = colour;
})";
  const char* pixel = R"(#version 300 es
precision highp float;
uniform sampler2D sheet;
in vec2 place;
in vec4 tint;
out vec4 seen;
void main() { seen = texture(sheet, place) * tint; })";
  const GLuint program = glCreateProgram();
  for (const auto& [kind, source] :
       {std::pair(GL_VERTEX_SHADER, corner), std::pair(GL_FRAGMENT_SHADER, pixel)}) {
    const GLuint shader = glCreateShader(GLenum(kind));
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    glAttachShader(program, shader);
  }
  glLinkProgram(program);
  return program;
}

// The same picture by a program that knows nothing else.
void sprites_bare(benchmark::State& state) {
  const auto context = GlContext::offscreen(int(GLASS.x), int(GLASS.y));
  // Goes to the graphics card as it lies in memory: the offsets 0, 8 and 16 given below have to
  // match these fields.
  struct Corner {
    float x, y, u, v;
    uint32_t colour;
  };
  std::vector<Corner> corners(SPRITES * 4);
  std::vector<uint32_t> triangles;
  // Two triangles for each sprite, sharing a diagonal. Sprite 1 owns corners 4 to 7 and gets 4, 5,
  // 6 and 4, 6, 7.
  for (uint32_t i = 0; i < SPRITES; ++i)
    for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) triangles.push_back(i * 4 + corner);
  GLuint buffers[2], sheet;
  glGenBuffers(2, buffers);
  glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(triangles.size() * 4), triangles.data(), GL_STATIC_DRAW);
  for (const auto& [place, count, type, offset] :
       {std::tuple(0, 2, GL_FLOAT, 0), {1, 2, GL_FLOAT, 8}, {2, 4, GL_UNSIGNED_BYTE, 16}}) {
    glEnableVertexAttribArray(GLuint(place));
    const auto* at = reinterpret_cast<const void*>(size_t(offset));
    // Only the colour bytes are normalised, so that 255 reaches the shader as 1.0.
    glVertexAttribPointer(GLuint(place), count, GLenum(type), type != GL_FLOAT, sizeof(Corner), at);
  }
  glGenTextures(1, &sheet);
  glBindTexture(GL_TEXTURE_2D, sheet);
  glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, SIDE * 4, SIDE);
  int nth = 0;
  for (const Colour colour : {0xfcd34d, 0x60a5fa, 0xf87171, 0x34d399}) {
    Image image = star(colour);
    // Multiplies the colours by their opacity, as the blending with GL_ONE below expects. i | 3 is
    // the pixel's alpha byte: for byte 5 it is byte 7. Alpha itself is left out. A colour of 200
    // at alpha 128 becomes 100.
    for (size_t i = 0; i < image.bytes().size(); ++i)
      if (i % 4 != 3) image.bytes()[i] = uint8_t(image.bytes()[i] * image.bytes()[i | 3] / 255);
    const auto* pixels = image.bytes().data();
    glTexSubImage2D(GL_TEXTURE_2D, 0, SIDE * nth++, 0, SIDE, SIDE, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
  }
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glUseProgram(bare_program());
  glEnable(GL_BLEND);
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  glClearColor(0, 0, 0, 1);

  const Turning turning;
  int frame = 0;
  for (auto _ : state) {
    ++frame;
    for (int i = 0; i < SPRITES; ++i) {
      const Vec right = Turning::right(i, frame), at = turning.places[size_t(i)];
      // The four stars lie side by side on one sheet, a quarter of its width each: sprite 6 takes
      // the third, from 0.5 to 0.75.
      const float x = SIDE / 2 * right.x, y = SIDE / 2 * right.y, u = 0.25f * float(i % 4);
      Corner* it = &corners[size_t(i) * 4];
      it[0] = {at.x - x + y, at.y - y - x, u, 0, 0xffffffff};
      it[1] = {at.x + x + y, at.y + y - x, u + 0.25f, 0, 0xffffffff};
      it[2] = {at.x + x - y, at.y + y + x, u + 0.25f, 1, 0xffffffff};
      it[3] = {at.x - x - y, at.y - y + x, u, 1, 0xffffffff};
    }
    glClear(GL_COLOR_BUFFER_BIT);
    // Fresh storage each frame, so the driver needn't wait for a draw that still reads the old. It
    // goes to buffers[0], which has stayed bound.
    glBufferData(
        GL_ARRAY_BUFFER, GLsizeiptr(corners.size() * sizeof(Corner)), corners.data(), GL_STREAM_DRAW);
    glDrawElements(GL_TRIANGLES, SPRITES * 6, GL_UNSIGNED_INT, nullptr);
    glFinish();
  }
}
BENCHMARK(sprites_bare)->Unit(benchmark::kMillisecond)->UseRealTime();

// Size and outline both follow from i % 4, hence four styles. For i = 5 this is "Jogador 5 [+35]"
// in size 15 with an outline of 3.
Text caption(int i) {  // names, levels, hits: four styles
  return {
      .text = format_text("Jogador {} [+{}]", i, i * 7 % 100),
      .size = 12.0 + i % 4 * 3,
      .outline = i % 2 * 3.0,
      .bold = 0.4};
}

// The worst frame while the camera zooms in on texts, whose letters are drawn anew as they grow: the game's
// own work in it. The counter has the whole frame, with its drawing in software.
void zoom(benchmark::State& state) {
  constexpr int TEXTS = 200, FRAMES = 150;
  const auto context = GlContext::offscreen(int(GLASS.x), int(GLASS.y));
  double whole = 0;
  for (auto _ : state) {
    // New in each iteration, or the letters would already be there from the last zoom.
    Palette palette(resources());
    Canvas canvas(palette);
    std::vector<Drawing> drawings(TEXTS);
    Frame frame = {.glass = GLASS};
    for (int i = 0; i < TEXTS; ++i) {
      paint(drawings[size_t(i)], palette, caption(i), {150, 30});
      frame.pieces.push_back({.drawing = &drawings[size_t(i)], .size = {150, 30}});
    }
    double worst = 0;
    for (int shown = -1; shown < FRAMES + 30; ++shown) {  // it rests at both ends
      // Grows by the same factor each frame, from 0.45 to 1.85; halfway, at frame 75, it is about
      // 0.91.
      const double scale = 0.45 * std::pow(1.85 / 0.45, std::clamp(double(shown) / FRAMES, 0.0, 1.0));
      frame.number = uint64_t(2 + std::min(shown, FRAMES));
      for (int i = 0; i < TEXTS; ++i) {
        // Ten columns and twenty rows fill the glass at scale 1, and the zoom keeps its middle in
        // place. At 0.45 the first text lies at (352, 198).
        const Vec at = (Vec{i % 10 * 128, i / 10 * 36} - GLASS * 0.5) * scale + GLASS * 0.5;
        frame.pieces[size_t(i)].place = {{scale, 0}, {0, scale}, at};
      }
      const auto before = std::chrono::steady_clock::now();
      const double ours = milliseconds([&] { canvas.show(frame, int(GLASS.x), int(GLASS.y)); });
      glFinish();
      const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - before;
      if (shown <= 0) continue;  // belongs to the game's beginning
      worst = std::max(worst, ours);
      whole = std::max(whole, took.count());
    }
    // The library wants seconds. The reported time is thus the mean of each zoom's worst frame,
    // while whole_ms is the worst of all zooms.
    state.SetIterationTime(worst / 1000);
  }
  state.counters["whole_ms"] = whole;
}
BENCHMARK(zoom)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(5);

// Our own share of a frame of 1,500 parts with 300 texts, of which 100 say something new.
void frame_composed(benchmark::State& state) {
  constexpr int PARTS = 1500, TEXTS = 300, CHANGED = 100;
  Palette palette(resources());
  // A composer alone needs no OpenGL context, so none is made.
  Composer composer(palette);
  std::vector<Drawing> drawings(PARTS);
  Frame frame = {.glass = GLASS};
  for (int i = 0; i < PARTS; ++i) {
    if (i < TEXTS)
      paint(drawings[size_t(i)], palette, caption(i), {150, 30});
    else
      paint(
          drawings[size_t(i)], palette, Box{.fill = 0x2563eb, .corners = 8, .border = 2}, {30 + i % 20, 20});
    frame.pieces.push_back(
        {.drawing = &drawings[size_t(i)],
         .place = {.origin = {i % 40 * 30, i / 40 * 18}},
         .size = {150, 30}});
  }
  int said = 0;
  for (auto _ : state) {
    ++frame.number;
    // said runs on, so these captions differ from the frame before: 1 to 100, then 101 to 200.
    // They come round again after 50 frames.
    for (int i = 0; i < CHANGED; ++i) paint(drawings[size_t(i)], palette, caption(++said % 5000), {150, 30});
    composer.compose(frame, int(GLASS.x), int(GLASS.y));
    for (inside::Sheet& sheet : composer.sheets.all()) sheet.fresh.clear();
    benchmark::DoNotOptimize(composer.corners.data());
  }
}
BENCHMARK(frame_composed)->Unit(benchmark::kMillisecond);

}  // namespace
