/*
 * Checks how looks become pixels, batches and decoded pictures. The Glass tests put pieces into a
 * frame, let the canvas show it and read pixels back; they share one context and one canvas, so
 * the frame number has to go on from test to test. Shaders adds files in memory, so that shader
 * sources can be written on the spot. Composed works one stage earlier and counts the batches and
 * corners of a composer without drawing, and the Pictures tests follow files through decoding, use
 * and release.
 */
#include "engine/canvas/canvas.h"

#include <GLES3/gl3.h>
#include <gtest/gtest.h>

#include "engine/canvas/composer.h"
#include "engine/core/files.h"
#include "engine/core/image.h"
#include "engine/core/runtime.h"
#include "engine/window/gl_context.h"

namespace engine::inside {
namespace {

constexpr Colour RED = 0xff0000, GREEN = 0x00ff00, BLUE = 0x0000ff;

std::string numbers(Colour it) {
  return format_text("{:.0f} {:.0f} {:.0f}", it.r * 255, it.g * 255, it.b * 255);
}

// Compares by the channel that is furthest off and ignores alpha. 0.02 is about 5 of 255.
testing::AssertionResult alike(Colour seen, Colour expected, double most = 0.02) {
  const double off =
      std::max({std::abs(seen.r - expected.r), std::abs(seen.g - expected.g), std::abs(seen.b - expected.b)});
  if (off <= most) return testing::AssertionSuccess();
  return testing::AssertionFailure() << "seen " << numbers(seen) << ", expected " << numbers(expected);
}
// The image is evaluated anew for each use, so passing seen() shows another frame. The open end of
// the list lets a tolerance follow the colour.
#define EXPECT_SEEN(image, x, y, ...) \
  EXPECT_TRUE(alike((image).pixel(x, y), __VA_ARGS__)) << "at " << x << ", " << y

// Goes by the size of the first image, so both must be equally large. 0 means the same in every
// byte.
double difference(Image a, Image b) {  // the largest, of all pixels
  int most = 0;
  for (size_t i = 0; i < a.bytes().size(); ++i) most = std::max(most, std::abs(a.bytes()[i] - b.bytes()[i]));
  return most / 255.0;
}

template <class L>
Drawing drawn(Palette& palette, const L& look, Vec size) {
  Drawing drawing;
  drawing.paint(palette, LookOf<L>(look), size, {});
  return drawing;
}

// A small glass of 100×60 pixels, a unit each.
struct Glass : testing::Test {
  static constexpr int WIDTH = 100, HEIGHT = 60;
  // The order counts: the canvas needs the palette, and the palette needs the resources.
  struct Shared {  // making it takes longer than most tests
    std::unique_ptr<GlContext> context = GlContext::offscreen(WIDTH, HEIGHT);
    std::unique_ptr<Files> resources = resources_of_the_game();
    Palette palette{*resources};
    Canvas canvas{palette};
    // Shared like the canvas. If each test began at 1 again, the canvas could take a new frame for
    // the one it has already shown.
    uint64_t frames = 0;
  };
  static Shared& shared() {
    static Shared shared;
    return shared;
  }
  Palette& palette = shared().palette;
  Canvas& canvas = shared().canvas;
  Frame frame = {.glass = {WIDTH, HEIGHT}};
  std::vector<std::unique_ptr<Drawing>> drawings;

  void SetUp() override { shared().context->make_current(); }  // other tests have glasses of their own
  // OpenGL reports errors only when asked, so each test asks once at its end.
  void TearDown() override { EXPECT_EQ(glGetError(), GLenum(GL_NO_ERROR)); }

  template <class L>
  Piece& put(const L& look, Rect place) {
    // Held by pointer, so that a drawing stays in place for its piece while the vector grows. The
    // reference that put returns holds only until the next put, which may move the pieces.
    drawings.push_back(std::make_unique<Drawing>(drawn(palette, look, {place.w, place.h})));
    const Vec at = {place.x, place.y}, size = {place.w, place.h};
    return frame.pieces.emplace_back(
        Piece{.drawing = drawings.back().get(), .place = {.origin = at}, .size = size});
  }
  Image seen() {
    frame.number = ++shared().frames;
    canvas.show(frame, WIDTH, HEIGHT);
    return canvas.picture();
  }
  Image seen_at_rest() {
    // show is true as long as it has drawn something, so this ends when nothing is left to refine.
    for (seen(); canvas.show(frame, WIDTH, HEIGHT);) continue;
    return canvas.picture();
  }
};

// Boxes, shapes and shaders, in a square that stands on its corner, and in another one within that.
TEST_F(Glass, is_cut_along_the_sides_of_what_is_turned) {
  // The axes are turned by 45 degrees and top is the upper corner. half is 42.4 / 1.414, about 30,
  // the distance from the centre to a corner.
  const auto square = [](Vec top, float side, const Clip* around) {
    const float half = side / std::sqrt(2.f);
    return Clip({{half / side, half / side}, {-half / side, half / side}, top}, {side, side}, around);
  };
  frame.clips = {square({50, 0}, 42.4f, nullptr)};  // a corner every 30 pixels around (50, 30)
  frame.clips.push_back(square({50, 30}, 42.4f, &frame.clips[0]));
  frame.clips.emplace_back(Affine{.origin = {50, 0}}, Vec{50, 60}, &frame.clips[1]);
  struct Shape {
    void paint(Painter p) const { p.fill({{0, 0}, {100, 0}, {100, 60}, {0, 60}}, GREEN); }
  };
  put(Box{.fill = RED}, {0, 0, 100, 60}).clip = 0;
  // A point is inside if its distances from (50, 30) across and down add up to less than 30: 27
  // for (50, 3), but 20 + 24 = 44 for (30, 6).
  for (const auto& [x, y, colour] :
       {std::tuple{50, 3, RED}, {50, 57, RED}, {23, 30, RED}, {30, 6, BLACK}, {75, 50, BLACK}})
    EXPECT_SEEN(seen(), x, y, colour);
  put(Shape{}, {0, 0, 100, 60}).clip = 1;
  // The second square has its centre at (50, 60), and both must hold. (35, 34) is 15 + 26 = 41
  // from it and stays red.
  for (const auto& [x, y, colour] :
       {std::tuple{50, 34, GREEN}, {50, 57, GREEN}, {50, 26, RED}, {35, 34, RED}})
    EXPECT_SEEN(seen(), x, y, colour);
  Piece& shaded = put(Box{.fill = BLUE}, {0, 0, 100, 60});
  // The missing shader leaves the colour alone but takes the piece through the way that shaded
  // pieces go, which has to cut as well.
  shaded.clip = 2, shaded.shader = "missing";
  for (const auto& [x, y, colour] :
       {std::tuple{52, 36, BLUE}, {47, 36, GREEN}, {52, 28, RED}, {90, 50, BLACK}})
    EXPECT_SEEN(seen(), x, y, colour);
}

TEST_F(Glass, boxes_have_round_corners_borders_and_gradients) {
  put(Box{.fill = {RED, BLUE}, .corners = {20, 0, 0, 20}, .border = {4, 0, 8, 0}, .border_colour = WHITE},
      {10, 10, 80, 40});
  const Image image = seen();
  EXPECT_SEEN(image, 12, 12, BLACK);  // outside the round corner
  EXPECT_SEEN(image, 88, 11, WHITE);
  EXPECT_SEEN(image, 11, 30, WHITE);
  EXPECT_SEEN(image, 9, 30, BLACK);
  EXPECT_SEEN(image, 83, 30, WHITE);
  // The gradient runs down the whole height of 40. The middle of this pixel is 20.5 below the top,
  // and 20.5 / 40 is about 0.51.
  EXPECT_SEEN(image, 80, 30, Colour(RED).mixed(BLUE, 0.51));
  EXPECT_SEEN(image, 50, 10, Colour(RED).mixed(BLUE, 0.01));  // no border above
  EXPECT_SEEN(image, 50, 49, Colour(RED).mixed(BLUE, 0.99));
}

// Three white boxes side by side: half clear, cut by a turned clip, and whole. They lie over a blue strip and
// below a green one.
TEST_F(Glass, a_box_hides_what_lies_below_it_and_nothing_else) {
  // Leaning by 0.1, the clip leaves a narrow strip of the middle box. At x = 33 the box is cut
  // away, so it must not hide the ground there, while at 48 it does.
  frame.clips = {Clip({at_angle(0.1, 1), at_angle(0.1 + PI / 2, 1), {44, 0}}, {10, 60}, nullptr)};
  put(Box{.fill = RED}, {0, 0, 100, 60});
  put(Box{.fill = BLUE}, {0, 0, 100, 20});
  put(Box{}, {0, 0, 30, 60}).tint.a = 0.5;
  put(Box{}, {30, 0, 40, 60}).clip = 0;
  put(Box{}, {70, 0, 30, 60});
  put(Box{.fill = GREEN}, {0, 40, 100, 20});
  const Image image = seen();
  // Half clear white turns blue into 0x8080ff and red into 0xff8080. The green strip lies above
  // and covers all three boxes.
  for (const auto& [x, above, middle] :
       {std::tuple{15, Colour(0x8080ff), Colour(0xff8080)},
        {33, BLUE, RED},
        {48, WHITE, WHITE},
        {85, WHITE, WHITE}}) {
    EXPECT_SEEN(image, x, 10, above);
    EXPECT_SEEN(image, x, 30, middle);
    EXPECT_SEEN(image, x, 50, GREEN);
  }
}

TEST_F(Glass, edges_are_soft_at_every_scale) {
  for (const float scale : {0.25f, 1.f, 3.f}) {
    frame.pieces.clear();
    // Scaled, the box is 40.5 pixels wide at each scale and ends at 50.5, so pixel 50 is half
    // covered.
    put(Box{}, {0, 0, 40.5 / scale, 20 / scale}).place = {{scale, 0}, {0, scale}, {10, 10}};
    const Image image = seen_at_rest();
    EXPECT_SEEN(image, 49, 15, WHITE);
    EXPECT_SEEN(image, 50, 15, {0x808080}, 0.03);
    EXPECT_SEEN(image, 51, 15, BLACK);
  }
}

TEST_F(Glass, a_shadow_lies_around_its_box_but_not_under_it) {
  // The box itself is fully clear, so a shadow painted under it would be seen through it. It is
  // moved down by 4, which makes it stronger below than above.
  put(Box{.fill = {WHITE, 0.0}, .corners = 4, .shadow = {RED, {0, 4}, 6}}, {30, 20, 40, 20});
  const Image image = seen();
  EXPECT_SEEN(image, 50, 30, BLACK);
  EXPECT_GT(image.pixel(50, 42).r, 0.5);
  EXPECT_GT(image.pixel(50, 42).r, image.pixel(50, 47).r);
  EXPECT_LT(image.pixel(50, 17).r, image.pixel(50, 42).r);
  EXPECT_SEEN(image, 50, 55, BLACK);
}

TEST_F(Glass, colours_fade_glow_and_are_tinted) {
  struct Stripes {
    void paint(Painter p) const {
      p.draw(Box{.fill = {WHITE, 0.5}}, {0, 0, 20, 60});
      p.faded(0.5).draw(Box{}, {20, 0, 20, 60});
      p.glowing().draw(Box{.fill = 0x202020}, {40, 0, 20, 60});
      p.glowing().fill({{60, 0}, {80, 0}, {80, 60}, {60, 60}}, 0x202020);
    }
  };
  put(Box{.fill = 0x804020}, {0, 0, 100, 60});
  put(Stripes{}, {0, 0, 100, 60});
  put(Box{}, {80, 0, 20, 30}).tint = {0x00ff00, 0.5};
  // An alpha above 1 must count as 1, or the colour would be overdriven or what lies below taken
  // away from.
  put(Box{.fill = 0xff80c0}, {80, 30, 20, 30}).tint.a = 1.3f;  // as some easing curves do
  put(Box{.fill = {0x804020, 1.3}}, {90, 45, 10, 15});
  Drawing sparks;
  sparks.paint(std::array{Spark{{70, 10}, 10, 0, 0x202020}}, {.glowing = true});
  // Last in the frame and so on top. It glows over a strip that glows already: 0x804020 + 2 ×
  // 0x202020 = 0xc08060.
  frame.pieces.push_back({.drawing = &sparks});
  const Image image = seen();
  EXPECT_SEEN(image, 70, 10, 0xc08060);
  // White at one half over 0x804020: red is (128 + 255) / 2, about 0xc0. The next strip reaches
  // the same by fading.
  EXPECT_SEEN(image, 10, 30, 0xc0a090);
  EXPECT_SEEN(image, 30, 30, 0xc0a090);
  EXPECT_SEEN(image, 50, 30, 0xa06040);
  EXPECT_SEEN(image, 70, 30, 0xa06040);
  EXPECT_SEEN(image, 90, 15, 0x40a010);
  EXPECT_SEEN(image, 85, 40, 0xff80c0);
  EXPECT_SEEN(image, 95, 50, 0x804020);
}

TEST_F(Glass, clips_cut_at_whole_pixels) {
  frame.clips = {Clip(Rect(20, 10, 30, 20))};
  put(Box{}, {0, 0, 100, 60}).clip = 0;
  put(Box{.fill = RED}, {60, 0, 40, 60});
  const Image image = seen();
  // The clip takes in its first pixels, 20 and 10, but not those at its end, 50 and 30.
  for (const Vec inside : {Vec{20, 10}, Vec{49, 29}}) EXPECT_SEEN(image, int(inside.x), int(inside.y), WHITE);
  for (const Vec outside : {Vec{19, 20}, Vec{50, 20}, Vec{30, 9}, Vec{30, 30}})
    EXPECT_SEEN(image, int(outside.x), int(outside.y), BLACK);
  EXPECT_SEEN(image, 80, 50, RED);
}

// Two halves, red and blue.
std::shared_ptr<const Image> flag(int width, int height) {
  const auto image = std::make_shared<Image>(width, height);
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) image->set(x, y, x < width / 2 ? RED : BLUE);
  return image;
}

struct Repeated {
  std::shared_ptr<const Image> image;
  void paint(Painter p) const {
    const Vec corners[] = {{0, 0}, {40, 0}, {40, 20}, {0, 0}, {40, 20}, {0, 20}};
    // From -1 to 1 across 40 units, so the picture repeats after 20, and red and blue alternate
    // every 10.
    const Vec on_picture[] = {{-1, 0}, {1, 0}, {1, 1}, {-1, 0}, {1, 1}, {-1, 1}};
    p.mesh(corners, {}, on_picture, {.image = image});
  }
};

TEST_F(Glass, pictures_fit_turn_around_and_repeat) {
  const auto image = flag(20, 10);
  put(Picture{.image = image}, {0, 0, 40, 40});  // 40×20 in the middle
  put(Picture{.mirrored = true, .image = image}, {50, 0, 40, 20});
  // Takes just the left half of the flag, so it is red up to its right end.
  put(Picture{.fit = Picture::COVER, .region = {0, 0, 10, 10}, .image = image}, {0, 40, 40, 10});
  put(Repeated{flag(20, 20)}, {50, 30, 40, 20});
  const Image seen = this->seen();
  EXPECT_SEEN(seen, 10, 5, BLACK);
  EXPECT_SEEN(seen, 10, 20, RED);
  EXPECT_SEEN(seen, 30, 20, BLUE);
  EXPECT_SEEN(seen, 60, 10, BLUE);
  EXPECT_SEEN(seen, 80, 10, RED);
  EXPECT_SEEN(seen, 38, 45, RED);
  for (const auto& [x, colour] : {std::pair(55, RED), {65, BLUE}, {75, RED}, {85, BLUE}})
    EXPECT_SEEN(seen, x, 40, colour);
}

TEST_F(Glass, a_shrunk_picture_keeps_no_fringe_of_its_clear_pixels) {
  for (const int side : {160, 1200}) {  // on a sheet with others, and too large for one
    const auto disc = std::make_shared<Image>(side, side);
    // The clear pixels are green on purpose. Shrinking mixes neighbours, and if alpha did not
    // weigh the colours, green would show at the rim.
    for (int y = 0; y < side; ++y)
      for (int x = 0; x < side; ++x)
        disc->set(x, y, (Vec{x, y} - Vec(side / 2)).length() < side * 0.4 ? WHITE : Colour(GREEN, 0.0));
    frame.pieces.clear();
    put(Picture{.image = disc}, {20, 5, 40, 40});
    const Image image = seen();
    EXPECT_SEEN(image, 40, 25, WHITE);
    for (int x = 20; x < 60; ++x) {
      const Colour it = image.pixel(x, 25);
      // White over black stays grey at any strength, so green above red can only come from the
      // clear pixels.
      EXPECT_NEAR(it.g, it.r, 0.01) << "at " << x << " of a picture of " << side;
    }
  }
}

TEST_F(Glass, text_is_sharp_and_moves_by_whole_pixels) {
  const Text text = {.text = "Ação", .size = 20, .outline = 2, .across = BEGIN};
  put(text, {5, 5, 80, 40});
  const Image still = seen();
  // Rounds to (5, 5) again, so nothing may change; 5.7 below rounds to 6 and moves the text.
  frame.pieces[0].place.origin = {5.3, 4.8};
  EXPECT_EQ(difference(seen(), still), 0);
  frame.pieces[0].place.origin = {5.7, 5};
  EXPECT_GT(difference(seen(), still), 0.5);
}

TEST_F(Glass, a_fading_text_shows_nothing_through_itself) {
  const Text text = {
      .text = "MWM⚡",
      .size = 26,
      .colour = 0xfcd34d,
      .outline_colour = 0x7f1d1d,
      .outline = 5,
      .bold = 0.5,
      .shadow = {BLUE, {3, 4}, 4}};
  put(Box{.fill = {GREEN, WHITE}}, {0, 0, 100, 60});
  const Image ground = seen();
  for (const bool turned : {false, true}) {
    Piece& piece = put(text, {0, 0, 100, 60});
    if (turned) piece.place = {at_angle(0.4, 1), at_angle(0.4 + PI / 2, 1), {5, -10}};
    const Image whole = seen();
    frame.pieces.back().tint.a = 0.5;
    const Image half = seen();
    for (int i = 0; i < WIDTH * HEIGHT; ++i) {
      const int x = i % WIDTH, y = i / WIDTH;
      // Letters, outline and shadow have to fade as one. If each were made half clear by itself,
      // the outline would show through the letters and miss this mean of ground and whole text.
      const Colour between = ground.pixel(x, y).mixed(whole.pixel(x, y), 0.5);
      ASSERT_TRUE(alike(half.pixel(x, y), between, 0.05))
          << "at " << x << ", " << y << (turned ? " turned" : "");
    }
    // Without this the turned text would stand on the first one instead of the bare ground.
    frame.pieces.pop_back();
  }
}

struct TextLineAndBox {
  void paint(Painter p) const {
    p.draw(Text{.text = "Zoom!", .size = 12, .outline = 2, .bold = 0.4}, {0, 0, 50, 20});
    p.line({{2, 22}, {25, 28}, {48, 22}}, {.colour = RED, .width = 1.5});
    p.draw(Box{.fill = BLUE, .corners = 3}, {20, 12, 10, 6});
  }
};

TEST_F(Glass, after_a_zoom_everything_looks_as_if_made_for_that_scale) {
  put(TextLineAndBox{}, {0, 0, 50, 30});
  // About 48 small steps, so that text made for an earlier scale may still be in use when the zoom
  // ends.
  for (double scale = 0.45; scale < 1.85; scale *= 1.03) {
    frame.pieces[0].place = {{scale, 0}, {0, scale}, {0, 0}};
    seen();
  }
  const Image rested = seen_at_rest();
  EXPECT_FALSE(canvas.show(frame, WIDTH, HEIGHT));  // and nothing is left to do
  const Affine place = frame.pieces[0].place;
  frame.pieces.clear();
  // A new drawing at the final place is the measure, and the rested one must equal it to the last
  // byte.
  put(TextLineAndBox{}, {0, 0, 50, 30}).place = place;
  EXPECT_EQ(difference(seen(), rested), 0);
}

TEST_F(Glass, the_same_picture_stands_after_the_context_was_lost) {
  put(Box{.fill = RED, .corners = 8}, {10, 10, 60, 40});
  put(Text{.text = "Olá", .size = 20}, {10, 10, 60, 40});
  put(Picture{.image = flag(20, 20)}, {75, 5, 20, 20});
  // Too large for a sheet with others, unlike the small flag before it, so both kinds of texture
  // have to come back.
  put(Picture{.image = flag(900, 900)}, {75, 30, 20, 20});
  put(Picture{.path = "src/assets/backgrounds/bg_ice.png"}, {5, 45, 20, 12});
  put(Box{}, {10, 10, 40, 40}).shader = "hex_shield";
  put(Text{.text = "42", .size = 20, .outline = 3}, {50, 30, 40, 20}).tint.a = 0.5;
  Drawing sparks;
  sparks.paint(std::array{Spark{{60, 20}, 9, 1, GREEN}, Spark{{40, 45}, 5, 0, BLUE}}, {});
  frame.pieces.push_back({.drawing = &sparks});
  const Image before = seen();
  ASSERT_TRUE(shared().context->renew());
  // Whatever the canvas holds belongs to the old context. forget has to come after renew and
  // before show, and the frame is then drawn again although its number is the same.
  canvas.forget();
  EXPECT_TRUE(canvas.show(frame, WIDTH, HEIGHT));
  EXPECT_EQ(difference(canvas.picture(), before), 0);
}

struct Shaders : Glass {
  std::unique_ptr<Files> files = with_a_typeface();
  // Built from the files above it and used by the canvas below it, so the order of the three must
  // stay.
  Palette own_palette{*files};
  Canvas own_canvas{own_palette};

  static std::unique_ptr<Files> with_a_typeface() {
    // The one file copied from the real resources; what else a test needs it writes itself.
    const char* const typeface = "src/assets/fonts/Dosis-Bold.otf";
    auto files = files_on(std::make_shared<MemoryDisk>());
    std::string content;
    shared().resources->read(typeface, content);
    files->write(typeface, content);
    return files;
  }
  // Shows a flag, or another look, of 40×20 at (20, 20) through a shader.
  Image shaded(const char* body, Seconds time = 0) {
    return shaded(Picture{.image = flag(40, 20)}, body, time);
  }
  template <class L>
  Image shaded(const L& look, const char* body, Seconds time = 0) {
    files->write("src/shaders/tried.glsl", body);
    frame.pieces.clear();
    put(look, {20, 20, 40, 20}).shader = "tried";
    frame.pieces[0].values = {0, 0, 0, 0, 0, 0.25f};
    frame.time = time;
    ++frame.number;
    // The source has changed under the same name, so what was made from the old one has to go
    // before showing.
    own_canvas.forget();
    own_canvas.show(frame, WIDTH, HEIGHT);
    return own_canvas.picture();
  }
};

TEST_F(Shaders, see_neighbours_values_and_time_and_paint_outside) {
  // Positions run from 0 to 1. Pixel 35 is at about 0.39 in the red half, and adding value(5) =
  // 0.25 leads to 0.64 in the blue one.
  EXPECT_SEEN(shaded("vec4 shown(vec2 at) { return pixel(at + vec2(value(5), 0)); }"), 35, 30, BLUE);
  const Image outside = shaded("vec4 shown(vec2 at) { return vec4(pixel(at).a, 1, 0, 1); }");
  // Three pixels outside the picture the shader still paints, and pixel() is clear there; ten
  // pixels outside it does not.
  EXPECT_SEEN(outside, 17, 30, GREEN);
  EXPECT_SEEN(outside, 30, 30, {0xffff00});
  EXPECT_SEEN(outside, 10, 30, BLACK);
  EXPECT_SEEN(shaded("vec4 shown(vec2 at) { return vec4(time / 4.0); }", 2), 30, 30, 0x808080);

  // Time goes on though nothing else has changed.
  frame.time = 4;
  // The frame number is the same, so time alone must bring about the new drawing: 4 / 4 is white.
  EXPECT_TRUE(own_canvas.show(frame, WIDTH, HEIGHT));
  EXPECT_SEEN(own_canvas.picture(), 30, 30, WHITE);
}

struct Stripe {
  void paint(Painter p) const { p.line({{0, 10}, {40, 10}}, {.width = 10}); }
};
struct Ball {
  void paint(Painter p) const { p.disc(p.size() * 0.5, 10, WHITE); }
};

TEST_F(Shaders, work_on_lines_shapes_and_texts) {
  const Image dashes =
      shaded(Stripe{}, "vec4 shown(vec2 at) { return pixel(at) * step(1.0, mod(at.x, 2.0)); }");
  // Along a line, at.x counts widths of the line, here 10 pixels: 25 is at 0.5 and dark, 35 at 1.5
  // and white.
  for (const auto& [x, colour] : {std::pair(25, BLACK), {35, WHITE}, {45, BLACK}, {55, WHITE}})
    EXPECT_SEEN(dashes, x, 30, colour);
  const Image ball = shaded(Ball{}, "vec4 shown(vec2 at) { return vec4(at, 0, 1); }");
  EXPECT_SEEN(ball, 40, 30, 0x808000, 0.06);
  // For a disc the positions cover the square around it, from 30 to 50: (46.5 - 30) / 20 = 0.825,
  // about 0xd0. The corner of that square stays black, so the shader does not undo the shape.
  EXPECT_SEEN(ball, 46, 30, 0xd08000, 0.06);
  EXPECT_SEEN(ball, 31, 21, BLACK);
  // As one picture with its outline, so that a letter's neighbours count too.
  const Text text = {.text = "HH", .size = 20, .outline = 3};
  // Green holds the brightness of the text and blue the alpha beside it. Where both are high there
  // is a letter; where blue stands alone there is outline.
  const Image green =
      shaded(text, "vec4 shown(vec2 at) { return vec4(0, pixel(at).g, pixel(at + 0.01).a, 1); }");
  float letter = 0, outline = 0;
  for (int x = 20; x < 60; ++x) {
    const Colour it = green.pixel(x, 30);
    letter = std::max(letter, std::min(it.g, it.b)), outline = std::max(outline, it.b - it.g);
  }
  EXPECT_GT(letter, 0.9);
  EXPECT_GT(outline, 0.9);
}

TEST_F(Shaders, are_ready_before_they_are_needed) {
  const char* const path = "src/shaders/expected.glsl";
  files->write(path, "vec4 shown(vec2 at) { return vec4(0, 1, 0, 1); }");
  shaded("vec4 shown(vec2 at) { return pixel(at); }");
  own_palette.shaders = {path};
  // The frame has not changed, and yet the listed shader has to be made now, for its file is gone
  // before a piece asks for it.
  own_canvas.show(frame, WIDTH, HEIGHT);
  files->remove(path);
  frame.pieces[0].shader = "expected";
  ++frame.number;
  own_canvas.show(frame, WIDTH, HEIGHT);
  EXPECT_SEEN(own_canvas.picture(), 30, 30, GREEN);
}

TEST_F(Shaders, that_are_broken_leave_the_picture_as_it_is) {
  // An empty source and one that does not compile; a name without a file follows below. In all
  // three cases the left half of the flag stays red.
  for (const char* body : {"", "vec4 shown(vec2 at) { return nothing; }"})
    EXPECT_SEEN(shaded(body), 30, 30, RED);
  frame.pieces[0].shader = "missing";
  ++frame.number;
  own_canvas.show(frame, WIDTH, HEIGHT);
  EXPECT_SEEN(own_canvas.picture(), 30, 30, RED);
}

TEST_F(Glass, an_unchanged_frame_is_not_drawn_again) {
  put(Text{.text = "Olá", .size = 20}, {10, 10, 60, 40});
  seen();
  EXPECT_FALSE(canvas.show(frame, WIDTH, HEIGHT));
  // The number is still the same, but another size needs another drawing.
  EXPECT_TRUE(canvas.show(frame, WIDTH / 2, HEIGHT / 2));
}

struct Composed : testing::Test {
  std::unique_ptr<Files> resources = resources_of_the_game();
  Palette palette{*resources};
  Composer composer{palette};
  Frame frame = {.glass = {1280, 720}};
  std::vector<Drawing> drawings;

  size_t batches() {
    // The pieces are made anew, because the vector of drawings may have moved them. This undoes
    // changes to a piece, so tests that change one call compose directly.
    frame.pieces.clear();
    for (Drawing& drawing : drawings) frame.pieces.push_back({.drawing = &drawing});
    composer.compose(frame, 1280, 720);
    return composer.batches.size();
  }
};

TEST_F(Composed, only_another_texture_shader_or_clip_ends_a_batch) {
  const auto picture = [](int side) { return Picture{.image = flag(side, side)}; };
  for (int i = 0; i < 20; ++i) {
    drawings.push_back(drawn(palette, Text{.text = "Olá", .size = 10.0 + i, .outline = 2}, {100, 30}));
    drawings.push_back(drawn(palette, picture(200 + i), {200, 200}));  // too many for one sheet
    drawings.push_back(drawn(palette, Box{.corners = 5}, {100, 30}));
    drawings.push_back(drawn(palette, TextLineAndBox{}, {}));
  }
  EXPECT_EQ(batches(), 2);  // the first one has the insides of all boxes
  drawings.push_back(drawn(palette, picture(900), {900, 900}));
  drawings.push_back(drawn(palette, Box{}, {100, 30}));
  // The picture of 900 has a texture of its own and needs a batch, and the edge of the box after
  // it needs another. The box's inside joins the first batch.
  EXPECT_EQ(batches(), 4);
  frame.clips = {Clip(Rect(0, 0, 50, 50))};
  frame.pieces[2].clip = 0;
  frame.pieces[41].shader = "some";
  composer.compose(frame, 1280, 720);
  // Piece 2 is a box and piece 41 a picture. The rest now falls into 0 to 1, 2, 3 to 40, 41, 42 to
  // 79, 80 and 81, and the clipped box's inside leaves the others: 7 + 2.
  EXPECT_EQ(composer.batches.size(), 9);
}

TEST_F(Composed, what_hides_others_is_painted_first_from_the_uppermost_down) {
  for (int i = 0; i < 3; ++i) drawings.push_back(drawn(palette, Box{.corners = 5}, {100, 30}));
  const auto solid = [this] {
    std::vector<uint32_t> first_corners;
    for (const Batch& batch : composer.batches)
      for (uint32_t i = batch.first; batch.solid && i < batch.first + batch.count; ++i)
        first_corners.push_back(composer.triangles[i]);
    return first_corners;
  };
  EXPECT_EQ(batches(), 2);
  const std::vector<uint32_t> all = solid();
  ASSERT_FALSE(all.empty());
  // Later pieces have higher corners, so falling numbers mean that the uppermost comes first.
  EXPECT_GT(all.front(), all.back());
  frame.pieces[1].tint.a = 0.5;
  composer.compose(frame, 1280, 720);
  // A half clear box hides nothing, so two of the three insides remain.
  EXPECT_EQ(solid().size(), all.size() / 3 * 2);
}

TEST_F(Composed, nothing_is_made_of_what_lies_below_a_window_over_the_whole_glass) {
  drawings.push_back(drawn(palette, Text{.text = "Uma janela", .size = 20}, {100, 30}));
  batches();
  const size_t text = composer.corners.size();
  drawings.push_back(drawn(palette, Box{}, {1280, 720}));
  batches(), batches();
  const size_t window = composer.corners.size();
  // A window takes four corners. Fewer than text + 4 means that the covered text was left out at
  // least in part; once the window is half clear the text is back in full.
  EXPECT_LT(window, text + 4);
  frame.pieces[1].tint.a = 0.5;
  composer.compose(frame, 1280, 720);
  EXPECT_EQ(composer.corners.size(), text + 4);
  drawings.pop_back();
  batches();
  EXPECT_EQ(composer.corners.size(), text);
}

TEST_F(Composed, what_lies_out_of_sight_costs_nothing) {
  drawings.push_back(drawn(palette, Text{.text = "Olá", .size = 20}, {100, 30}));
  batches();
  frame.clips = {Clip(Rect(0, 0, 50, 50))};
  const struct {
    Vec at;
    int clip;
    bool seen;
  } CASES[] = {
      {{0, 0}, -1, true},
      {{1250, 0}, -1, false},
      {{1230, 0}, -1, true},
      {{-20, -10}, 0, true},
      {{40, 0}, 0, false}};
  for (const auto& [at, clip, seen] : CASES) {
    frame.pieces[0].place.origin = at;
    frame.pieces[0].clip = clip;
    composer.compose(frame, 1280, 720);
    EXPECT_EQ(!composer.corners.empty(), seen) << at.x << ' ' << at.y;
  }
}

TEST_F(Composed, what_grows_from_next_to_nothing_comes_into_sight) {
  struct Triangle {
    double scale = 1;
    void paint(Painter p) const { p.scaled(scale).fill({{0, 0}, {20, 0}, {0, 20}}, GREEN); }
  };
  for (const double scale : {1.0, 0.05}) drawings.push_back(drawn(palette, Triangle{scale}, {}));
  drawings.push_back(drawn(palette, Text{.text = "⚡", .size = 20}, {100, 30}));
  for (Drawing& drawing : drawings) {
    // The tiny scale comes first, so that a size or picture made for it would be found again at
    // full scale and leave nothing to see.
    for (const float scale : {0.001f, 1.f}) {
      frame.pieces = {{.drawing = &drawing, .place = {{scale, 0}, {0, scale}, {600, 300}}}};
      composer.compose(frame, 1280, 720);
    }
    EXPECT_FALSE(composer.corners.empty());
  }
}

TEST_F(Composed, what_a_list_does_not_show_is_not_even_made) {
  drawings.push_back(drawn(palette, Text{.text = "Olá", .size = 20}, {100, 30}));
  frame.clips = {Clip(Rect(0, 0, 300, 300))};
  // Out of sight has to come first, since what was drawn onto a sheet once would count for the
  // second case too.
  for (const bool is_seen : {false, true}) {
    frame.pieces = {{.drawing = &drawings[0], .clip = 0, .size = {100, 30}}};
    frame.pieces[0].place.origin = {0, is_seen ? 100 : 900};
    composer.compose(frame, 1280, 720);
    EXPECT_EQ(composer.sheets.drawn() > 0, is_seen);
  }
}

TEST_F(Composed, memory_does_not_grow_with_what_was_seen_long_ago) {
  const auto bytes = [this] {
    size_t sum = 0;
    for (const Sheet& sheet : composer.sheets.all()) sum += size_t(sheet.width) * size_t(sheet.height) * 4;
    return sum;
  };
  for (int screen = 0; screen < 20; ++screen) {
    drawings.clear();
    // These take about 13 million bytes a screen, 260 million for 20 screens. The limit of 180
    // million holds only if old ones make room.
    for (const int side : {500, 501, 502, 503, 1500})
      drawings.push_back(drawn(palette, Picture{.image = std::make_shared<Image>(side, side)}, side));
    for (int shown = 0; shown < 3; ++shown) {
      EXPECT_EQ(batches(), 2);
      // There is no canvas here to take over the new parts of the sheets, so they are cleared by
      // hand.
      for (Sheet& sheet : composer.sheets.all()) sheet.fresh.clear();
    }
  }
  EXPECT_LT(bytes(), 180'000'000);
}

TEST_F(Composed, letters_find_room_though_pictures_fill_all_sheets) {
  for (int i = 0; i < 60; ++i)
    drawings.push_back(drawn(palette, Picture{.image = std::make_shared<Image>(500, 500)}, 500));
  drawings.push_back(drawn(palette, Text{.text = "Olá", .size = 20, .outline = 2}, {100, 30}));
  for (int shown = 0; shown < 5; ++shown) batches();
  // A picture takes one rectangle of four corners, and each of the three letters takes two, one
  // being its outline.
  EXPECT_EQ(composer.corners.size(), 4 * (60 + 2 * 3));
  EXPECT_TRUE(composer.finished());
}

TEST_F(Composed, what_is_still_faint_may_take_some_frames) {
  const auto open = [this](double alpha) {
    drawings.clear(), frame.pieces.clear();
    for (int i = 0; i < 600; ++i) drawings.push_back(drawn(palette, Box{}, {100, 30}));
    for (Drawing& it : drawings) frame.pieces.push_back({.drawing = &it, .tint = {WHITE, alpha}});
  };
  const auto show = [this] {
    composer.compose(frame, 1280, 720);
    return composer.corners.size();
  };
  open(0.9);
  const size_t all = show();
  EXPECT_TRUE(composer.finished());
  open(0.1);
  for (size_t before = 0, frames = 0; frames < 3; ++frames) {
    // Asked before show, so it tells of the frame before: finished from the strong boxes at first,
    // then unfinished twice.
    EXPECT_EQ(composer.finished(), frames == 0);
    const size_t now = show();
    EXPECT_GT(now, before);
    before = now;
  }
  EXPECT_TRUE(composer.finished());
  // Spread over three frames, the faint boxes end up with as many corners as the strong ones had
  // at once.
  EXPECT_EQ(show(), all);
}

TEST_F(Composed, many_emoji_may_take_some_frames) {
  std::string line;
  // The last byte runs from 0x80 to 0x93, which makes 20 emoji. Even if char is signed, both ends
  // are negative and the order holds.
  for (char last = '\x80'; last < '\x94'; ++last) line += std::string("\xf0\x9f\x98") + last;  // from U+1F600
  drawings.push_back(drawn(palette, Text{.text = line, .size = 30}, {900, 40}));
  for (const bool is_all : {false, false, true}) {
    batches();
    // Twenty emoji take three frames, and the flag turns true only with the last.
    EXPECT_EQ(composer.finished(), is_all);
  }
  EXPECT_EQ(composer.corners.size(), 4 * 20);
}

TEST(Pictures, know_their_size_and_refuse_what_is_no_picture) {
  const auto files = files_on(std::make_shared<MemoryDisk>());
  files->write("flag.png", flag(30, 20)->png());
  // Forty bytes keep the head of a PNG, which takes the first 33 and contains the size, but not
  // the pixels. This is why the loop over sizes below leaves this file out.
  files->write("cut.png", flag(30, 20)->png().substr(0, 40));
  files->write("text.png", "not a picture");
  Pictures pictures(*files);
  EXPECT_EQ(pictures.size("flag.png"), (Vec{30, 20}));
  EXPECT_EQ(pictures.image("flag.png")->width(), 30);
  for (const char* path : {"cut.png", "text.png", "missing.png"})
    EXPECT_EQ(pictures.image(path), nullptr) << path;
  for (const char* path : {"text.png", "missing.png"}) EXPECT_EQ(pictures.size(path), Vec{}) << path;
}

TEST(Pictures, are_decoded_aside_and_told_when_all_are_there) {
  const auto files = files_on(std::make_shared<MemoryDisk>());
  files->write("flag.png", flag(30, 20)->png());
  Pictures pictures(*files);
  std::vector<bool> told;
  const auto load = [&](std::vector<std::string> paths) {
    pictures.load(std::move(paths), [&](bool all) { told.push_back(all); });
    // The answer arrives in two steps: the workers finish, and receive then runs the callback on
    // this thread.
    wait_for_workers();
    receive();
  };
  load({"flag.png"});
  pictures.forget_pixels();
  EXPECT_NE(pictures.image("flag.png"), nullptr) << "They can be decoded again";
  files->remove("flag.png");
  // The line before has decoded it again, so the pixels are held and the file is no longer needed.
  // For the same reason only missing.png makes the second answer false.
  EXPECT_NE(pictures.image("flag.png"), nullptr);
  load({"flag.png", "missing.png"});
  EXPECT_EQ(told, (std::vector{true, false}));
}

TEST(Pictures, stay_until_they_are_shown_and_then_make_room_for_others) {
  const auto files = files_on(std::make_shared<MemoryDisk>());
  const std::string large = flag(3000, 3000)->png();
  for (const char* path : {"a.png", "b.png"}) files->write(path, large);
  Pictures pictures(*files);
  pictures.load({"a.png", "b.png"}, [](bool) {});
  wait_for_workers();
  receive();
  EXPECT_TRUE(pictures.is_decoded("a.png") && pictures.is_decoded("b.png"));
  // Each has about 36 million bytes of pixels. Both wait undisturbed until used; then the one used
  // earlier makes room.
  pictures.image("a.png"), pictures.image("b.png");
  EXPECT_FALSE(pictures.is_decoded("a.png"));
}

TEST(Pictures, are_not_held_twice_when_they_have_a_texture_of_their_own) {
  const auto files = Shaders::with_a_typeface();
  files->write("flag.png", flag(900, 900)->png());
  Palette palette{*files};
  Sheets sheets{palette};
  const Picture picture = {.path = "flag.png"};
  const int texture = sheets.picture(picture, 1).sheet;
  EXPECT_FALSE(palette.pictures.is_decoded("flag.png"));
  // A much smaller scale gets the same texture, so the dropped pixels are not needed again.
  EXPECT_EQ(sheets.picture(picture, 0.1f).sheet, texture);
  const auto load = [&] {
    palette.pictures.load({"flag.png"}, [](bool) {});
    wait_for_workers();
    receive();
    return palette.pictures.is_decoded("flag.png");
  };
  // Loading decodes nothing as long as the texture stands. After forget the pixels are needed for
  // a new one.
  EXPECT_FALSE(load());
  sheets.forget();
  EXPECT_TRUE(load());
}

}  // namespace
}  // namespace engine::inside
