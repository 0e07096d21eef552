/*
 * Draws a stage offscreen and reports two things: the processor time of the drawing threads for
 * each frame, and how often the pixels of the glass get painted. The time is taken around every
 * draw, as manual time. The overdraw is worked out once after the loop, by walking through the
 * triangles of the last composed frame on the processor, so it costs no measured time.
 */
#include "overdraw.h"

#include <GLES3/gl3.h>

#include <cstdlib>
#include <ctime>

#include "engine/canvas/composer.h"
#include "engine/tree/show.h"
#include "engine/window/gl_context.h"

namespace {

using namespace engine::inside;

constexpr int WIDTH = 1280, HEIGHT = 720;

double seconds(clockid_t clock) {
  timespec it = {};
  clock_gettime(clock, &it);
  return double(it.tv_sec) + 1e-9 * double(it.tv_nsec);
}
// What the whole process used, less the share of the calling thread.
double of_other_threads() {
  return seconds(CLOCK_PROCESS_CPUTIME_ID) - seconds(CLOCK_THREAD_CPUTIME_ID);
}

// Twice the signed area of the triangle: the sign tells on which side of the line the point lies.
// From (0, 0) to (4, 0), the point (1, 2) gives 8.
float side(Vec from, Vec to, Vec at) {
  return (to.x - from.x) * (at.y - from.y) - (to.y - from.y) * (at.x - from.x);
}

// Calls call(pixel) for those whose middle lies in the triangle.
void each_pixel(const Vertex* const (&corners)[3], const Rect& clip, auto call) {
  const Vec a = corners[0]->at, b = corners[1]->at, c = corners[2]->at;
  // The first pixel whose middle isn't before the edge: 10.2 gives 10, as its middle is 10.5, but
  // 10.6 gives 11.
  const auto first = [](float least, float edge) { return int(std::ceil(std::max(least, edge) - 0.5f)); };
  const int left = first(std::min({a.x, b.x, c.x}), std::max(0.f, clip.x)),
            top = first(std::min({a.y, b.y, c.y}), std::max(0.f, clip.y));
  const float right = std::min({std::max({a.x, b.x, c.x}), clip.x + clip.w, float(WIDTH)}),
              below = std::min({std::max({a.y, b.y, c.y}), clip.y + clip.h, float(HEIGHT)});
  // Flips the signs for triangles that turn the other way, so both kinds are filled.
  const float turns = side(a, b, c) < 0 ? -1 : 1;
  for (int y = top; y + 0.5f < below; ++y)
    for (int x = left; x + 0.5f < right; ++x) {
      const Vec at = {x + 0.5013f, y + 0.5007f};  // never on an edge that two triangles share
      if (turns * side(a, b, at) > 0 && turns * side(b, c, at) > 0 && turns * side(c, a, at) > 0)
        call(y * WIDTH + x);
    }
}

struct Overdraw {
  double all = 0, boxes = 0;  // painted pixels, divided by those of the glass
};

Overdraw overdraw_of(const Composer& composer) {
  Overdraw sum;
  // For each pixel, the first corner of the topmost solid triangle. Triangles with earlier corners lie below
  // it, and don't paint the pixel.
  std::vector<uint32_t> solid(size_t(WIDTH * HEIGHT));
  for (const Batch& batch : composer.batches) {
    const Rect clip = batch.clip < 0 ? Rect(0, 0, WIDTH, HEIGHT) : composer.clips[size_t(batch.clip)].box();
    for (uint32_t i = batch.first; i < batch.first + batch.count; i += 3) {
      const uint32_t* const triangle = &composer.triangles[i];
      const Vertex* const corners[] = {
          &composer.corners[triangle[0]], &composer.corners[triangle[1]], &composer.corners[triangle[2]]};
      int pixels = 0;
      each_pixel(corners, clip, [&](int pixel) {
        // Starts at 0, which hides nothing. After a solid triangle with first corner 40, one with
        // 12 is skipped and one with 44 still counts.
        uint32_t& hides = solid[size_t(pixel)];
        if (triangle[0] < hides) return;
        if (batch.solid) hides = triangle[0];
        ++pixels;
      });
      const double part = double(pixels) / (WIDTH * HEIGHT);
      sum.all += part;
      const bool is_box = batch.kind == Stretch::INSIDE || (batch.kind == Stretch::BOXED && corners[0]->more);
      if (is_box) sum.boxes += part;
    }
  }
  return sum;
}

}  // namespace

void report_overdraw(benchmark::State& state, engine::Stage& stage) {
  // Has to be set before the context is made, since the software driver reads it when it starts.
  setenv("LP_NUM_THREADS", "2", 1);  // with none, this thread would draw, and its time isn't counted
  // Made before the canvas and destroyed after it, as the canvas needs a current context.
  const auto context = GlContext::offscreen(WIDTH, HEIGHT);
  Canvas canvas(palette_of(stage));
  const auto draw = [&] {
    canvas.redraw();
    canvas.show(show_now(stage), WIDTH, HEIGHT);
    // Waits until the drawing is done. Without it, part of the work could fall outside the
    // measured span.
    glFinish();
  };
  for (int i = 0; i < 5; ++i) draw();  // until all is sharp
  for (auto _ : state) {
    const double before = of_other_threads();
    draw();
    state.SetIterationTime(of_other_threads() - before);
  }
  const Overdraw sum = overdraw_of(canvas.composed());
  state.counters["overdraw"] = sum.all;
  state.counters["by_boxes"] = sum.boxes;
}
