/*
 * Plots easing functions with balls that move by them, and compares two ways of making a picture
 * smaller. The curves are computed anew from the clock for each picture, with one time shared by
 * all cells so that they run in step. The pictures are made once when the sample is built and then
 * only drawn, at their own size and enlarged.
 */
#include "gallery.h"

// Easing curves, each with a ball that moves by it, and pictures made smaller.
namespace {

constexpr Colour NIGHT = 0x0d1b33, DUSK = 0x24476b, TILE = 0x122c4d, EDGE = 0x3a6ea5, PALE = 0xc9e2ff;

struct Easing {
  const char* name;
  float (*at)(double);
  Colour colour;
};
// The grid takes its count from this table, so a new row here is enough to add a curve.
constexpr Easing EASINGS[] = {
    {"straight", straight, 0xdbeafe},
    {"sine_in", sine_in, 0xfde68a},
    {"sine_out", sine_out, 0xfde68a},
    {"sine_both", sine_both, 0xfde68a},
    {"quad_in", quad_in, 0xfdba74},
    {"quad_out", quad_out, 0xfdba74},
    {"quad_both", quad_both, 0xfdba74},
    {"cubic_in", cubic_in, 0xfca5a5},
    {"cubic_out", cubic_out, 0xfca5a5},
    {"cubic_both", cubic_both, 0xfca5a5},
    {"back_in", back_in, 0x86efac},
    {"back_out", back_out, 0x86efac},
    {"back_both", back_both, 0x86efac},
    {"elastic_in", elastic_in, 0x7dd3fc},
    {"elastic_out", elastic_out, 0x7dd3fc},
};

struct Curve {
  int easing = 0;
  double time = 0;  // 0 to 1

  void paint(Painter p) const {
    const Easing& curve = EASINGS[easing];
    // Leaves 50 free on the right for the second ball, and room above and below for curves that go
    // beyond 0 and 1.
    const Rect box = {16, 78, p.size().x - 66, p.size().y - 124};
    // Subtracted from 1 because y grows downwards, while a higher value should stand higher.
    const auto place = [&](double t) { return Vec(box.x + box.w * t, box.y + box.h * (1 - curve.at(t))); };
    std::vector<Vec> line;
    for (int i = 0; i <= 60; ++i) line.push_back(place(i / 60.0));
    for (const double level : {0.0, 1.0}) {
      const double y = box.y + box.h * level;
      p.line({{box.x, y}, {p.size().x - 16, y}}, {.colour = {PALE, 0.18}, .width = 1.5});
    }
    // The same line twice: a wide faint one as a glow, then the narrow one on top.
    p.line(line, {.colour = {curve.colour, 0.25}, .width = 8, .round = true});
    p.line(line, {.colour = curve.colour, .width = 3, .round = true});
    const Vec ball = place(time);
    p.disc(ball, 5, WHITE);
    // Moves only up and down, level with the ball on the curve, and so shows the motion without
    // the time axis.
    p.disc({p.size().x - 28, ball.y}, 10, curve.colour);
  }
};

class EasingCurves : public Widget {
  Part picture() override {
    // Runs from -0.2 to 1.3 in 2.4 seconds and is clamped below. The ball waits 0.32 seconds at
    // the start, moves for 1.6 and waits 0.48 at the end.
    const double time = std::fmod(now(), 2.4) / 1.6 - 0.2;  // it rests at both ends
    return part(
        Box{{NIGHT, DUSK}},
        {.lay = GRID, .columns = 5, .gap = 14, .inside = 22},
        each(int(std::size(EASINGS)), [time](int easing) {
          return part(
              Box{.fill = TILE, .corners = 16, .border = 2, .border_colour = {EDGE, 0.7}},
              {.least = {0, 216}},
              part(
                  Text{.text = EASINGS[easing].name, .size = 17, .colour = PALE, .bold = 0.3},
                  {.at = {0, 9}, .across = CENTRE, .down = BEGIN}),
              part(Curve{easing, std::clamp(time, 0.0, 1.0)}, {}));
        }));
  }
};
const Sample EASING_CURVES(
    "easing_curves",
    [](App) {
      const auto curves = std::make_shared<Own<EasingCurves>>();
      return [curves] { return part({}, *curves); };
    },
    0.95);

// A shield with fine rays. Its clear pixels are red, which mustn't show.
Image shield() {
  Image image(460, 340);
  for (int y = 0; y < image.height(); ++y)
    for (int x = 0; x < image.width(); ++x) {
      // Measured from the middle between the pixels, as x goes from 0 to 459 and y from 0 to 339.
      // The factor 1.3 flattens the circle to an ellipse, 212 wide and about 163 high from its
      // middle.
      const Vec from = {x - 229.5, (y - 169.5) * 1.3};
      // 48 rays go around. Tripling the sine before it is clamped makes their edges steeper than a
      // plain wave's.
      const double reach = from.length(), ray = exact::sin(from.angle() * 48) * 3;
      const Colour colour = reach < 60    ? Colour(0xfff3c4)
                            : reach < 72  ? Colour(0x7c2d12)
                            : reach < 190 ? Colour(0xf59e0b).mixed(0x1d4ed8, std::clamp(ray + 0.5, 0.0, 1.0))
                                          : Colour(0xfcd34d);
      // The edge fades over one unit: a reach of 211.5 is half clear, and from 212 on nothing is
      // seen.
      const double seen = std::clamp(212 - reach, 0.0, 1.0);
      // Resizing that mixes colours without regard to how clear they are would bring this red into
      // the shield's edge.
      image.set(x, y, seen > 0 ? Colour(colour, seen) : Colour(0xff0000, 0.0));
    }
  return image;
}

Part shown(const std::shared_ptr<const Image>& image, const char* name, double scale) {
  return part(
      {.lay = COLUMN, .gap = 10, .pack = CENTRE},
      part(
          Picture{.fit = Picture::STRETCH, .image = image},
          {.least = Vec(image->width(), image->height()) * scale}),
      Text{.text = name, .size = 18, .colour = PALE, .bold = 0.3});
}
const Sample PICTURES("pictures_made_smaller", [](App) {
  const auto keep = [](Image image) { return std::make_shared<const Image>(std::move(image)); };
  // Both small pictures come from the same whole one at about 3.6 times less, so what differs
  // between them is the method.
  const auto whole = keep(shield()), smooth = keep(whole->resized(128, 94)),
             fast = keep(whole->resized_fast(128, 94));
  // Captures the shared pointers by value, so the images stay alive and aren't resized again for
  // each picture.
  return [=] {
    return part(
        Box{{NIGHT, DUSK}},
        {.lay = ROW, .gap = 34, .inside = 40, .pack = CENTRE},
        shown(whole, "460 × 340", 1),
        part(
            {.lay = COLUMN, .gap = 24, .pack = CENTRE},
            shown(smooth, "resized", 1),
            shown(fast, "resized_fast", 1)),
        part(
            {.lay = COLUMN, .gap = 24, .pack = CENTRE},
            shown(smooth, "resized, 2.5 times", 2.5),
            shown(fast, "resized_fast, 2.5 times", 2.5)));
  };
});

}  // namespace
