/*
 * Draws a letter as a picture of coverage, one byte a pixel, from a typeface's outline. The
 * outline is loaded, thickened and shifted, and its box decides the picture's size; FreeType then
 * fills it. For a letter with a border, the same outline is cut into straight edges, and pixels
 * near one of them are covered too. FreeType measures in 64ths of a pixel with y pointing up,
 * while pictures and edges use whole pixels with y pointing down, so signs and factors change
 * wherever the two meet.
 */
#include "engine/text/drawn_letters.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

namespace engine::inside {

namespace {

constexpr int MOST_PIXELS = 2048;  // a side; nothing of a game is larger
constexpr float MOST_OUTLINE = 64, MOST_BOLD = 4;
constexpr float FINE = 64;  // FreeType counts in 64ths of a pixel

FT_Pos fine(float pixels) {
  return FT_Pos(std::lround(pixels * FINE));
}

// Starts at x, y; the other two lead from there to its end and aren't the end itself.
struct Edge {
  float x, y, along_x, along_y;
};

// The outline's curves as straight edges, y pointing down.
struct Contour {
  std::vector<Edge> edges;
  float x = 0, y = 0;

  void line(float to_x, float to_y) {
    edges.push_back({x, y, to_x - x, to_y - y});
    x = to_x, y = to_y;
  }
  // The three points are FreeType's, in 64ths and with y up, while x and y are already in pixels
  // with y down.
  void curve(FT_Vector a, FT_Vector b, FT_Vector c) {
    const float from_x = x, from_y = y;
    const float bend = std::abs(a.x / FINE - x) + std::abs(a.y / -FINE - y) + std::abs((c.x - b.x) / FINE) +
                       std::abs((c.y - b.y) / FINE);
    // More parts for a larger bend, which is the way from the start to `a` plus that from `b` to
    // `c`, in pixels: a bend of 9 gives 6 parts.
    const int parts = std::clamp(int(std::sqrt(bend) * 2), 2, 16);
    for (int i = 1; i <= parts; ++i) {
      const float t = float(i) / float(parts), s = 1 - t;
      // The start is in pixels already, so only the other three weights carry the division by
      // FINE.
      const float k0 = s * s * s, k1 = 3 * s * s * t / FINE, k2 = 3 * s * t * t / FINE, k3 = t * t * t / FINE;
      line(
          k0 * from_x + k1 * float(a.x) + k2 * float(b.x) + k3 * float(c.x),
          k0 * from_y - k1 * float(a.y) - k2 * float(b.y) - k3 * float(c.y));
    }
  }

  // Walks the outline and collects its edges. Moving to a new contour adds none, and each callback
  // returns 0, which tells FreeType to go on.
  explicit Contour(FT_Outline& outline) {
    FT_Outline_Funcs calls = {};
    calls.move_to = [](const FT_Vector* to, void* me) {
      auto& it = *static_cast<Contour*>(me);
      it.x = float(to->x) / FINE, it.y = float(to->y) / -FINE;
      return 0;
    };
    calls.line_to = [](const FT_Vector* to, void* me) {
      static_cast<Contour*>(me)->line(float(to->x) / FINE, float(to->y) / -FINE);
      return 0;
    };
    calls.conic_to = [](const FT_Vector* middle, const FT_Vector* to, void* me) {
      auto& it = *static_cast<Contour*>(me);
      const FT_Vector from = {fine(it.x), fine(-it.y)};
      // A curve with one middle point is the same as one with two, each two thirds of the way from
      // an end to the middle. From 0 over 3 to 6, they are 2 and 4.
      const auto towards = [&](const FT_Vector& end) {
        return FT_Vector{end.x + (middle->x - end.x) * 2 / 3, end.y + (middle->y - end.y) * 2 / 3};
      };
      it.curve(towards(from), towards(*to), *to);
      return 0;
    };
    calls.cubic_to = [](const FT_Vector* a, const FT_Vector* b, const FT_Vector* to, void* me) {
      static_cast<Contour*>(me)->curve(*a, *b, *to);
      return 0;
    };
    FT_Outline_Decompose(&outline, &calls, this);
  }
};

// Covers all that lies within `reach` of the letter's edge. A distance has round corners by itself, and knows
// none of the loops that a shifted outline runs into where a letter is narrow.
void broaden(GlyphPicture& picture, FT_Outline& outline, float reach) {
  const int width = picture.width, height = picture.height;
  const float far = reach + 0.5f;  // beyond it nothing is covered
  // Holds squared distances, so that a root is taken once a pixel and not once an edge. Pixels
  // that no edge comes near keep this start value and end up with no coverage.
  std::vector<float> nearest(picture.pixels.size(), far * far);
  for (const Edge& edge : Contour(outline).edges) {
    // Half a pixel less, so that whole rows and columns stand for the centres of pixels.
    const float x = edge.x - picture.offset.x - 0.5f, y = edge.y - picture.offset.y - 0.5f;
    const float square = edge.along_x * edge.along_x + edge.along_y * edge.along_y;
    // An edge without length counts as a point; 0 avoids the division.
    const float each = square > 0 ? 1 / square : 0;
    const int left = std::max(0, int(std::ceil(std::min(x, x + edge.along_x) - far)));
    const int right = std::min(width, int(std::max(x, x + edge.along_x) + far) + 1);
    const int top = std::max(0, int(std::ceil(std::min(y, y + edge.along_y) - far)));
    const int bottom = std::min(height, int(std::max(y, y + edge.along_y) + far) + 1);
    for (int row = top; row < bottom; ++row) {
      float* const line = nearest.data() + size_t(row) * size_t(width);
      const float down = float(row) - y;
      for (int column = left; column < right; ++column) {
        const float across = float(column) - x;
        // How far along the edge its nearest point lies, from 0 to 1. The clamp makes the ends
        // round.
        const float part = std::clamp((across * edge.along_x + down * edge.along_y) * each, 0.f, 1.f);
        const float dx = across - part * edge.along_x, dy = down - part * edge.along_y;
        line[column] = std::min(line[column], dx * dx + dy * dy);
      }
    }
  }
  for (size_t i = 0; i < nearest.size(); ++i) {
    // Fades over one pixel around `reach`. If that is 2, a distance of 1.5 is fully covered, 2
    // gives 128 and 2.5 nothing.
    const float covered = std::clamp(far - std::sqrt(nearest[i]), 0.f, 1.f);
    // The larger value keeps the letter's inside, which may be far from any edge, so the letter
    // has to be filled before this.
    picture.pixels[i] = std::max(picture.pixels[i], uint8_t(covered * 255 + 0.5f));
  }
}

// The dot within this face's zero makes it an 8 in small and in heavy numbers.
void leave_out_dot(FT_Face face, uint32_t number, FT_Outline& shape) {
  if (shape.n_contours != 3 || number != FT_Get_Char_Index(face, '0')) return;
  shape.n_contours = 2;
  // An outline's `contours` hold the index of each one's last point, so one more is the count.
  // This relies on the dot being the third contour.
  shape.n_points = short(shape.contours[1] + 1);
}

}  // namespace

// Gives an empty picture where there is nothing to draw, as for a space, where FreeType fails, or
// where a side would be too long.
GlyphPicture drawn_letter(
    FT_Face face, uint32_t number, float pixels, float bold, float outline, float shift) {
  if (pixels > MOST_PIXELS) return {};
  outline = std::min(outline, MOST_OUTLINE);
  if (FT_Set_Char_Size(face, 0, fine(pixels), 72, 72)) return {};
  if (FT_Load_Glyph(face, number, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT)) return {};
  FT_Outline& shape = face->glyph->outline;
  if (face->glyph->format != FT_GLYPH_FORMAT_OUTLINE || shape.n_points == 0) return {};

  leave_out_dot(face, number, shape);

  // A `bold` of 1 adds a sixteenth of the size: 2 pixels, or 128 of FreeType's units, at 32
  // pixels.
  const FT_Pos thicker = fine(std::min(MOST_BOLD, std::max(0.f, bold)) * pixels / 16);
  if (thicker > 0) FT_Outline_Embolden(&shape, thicker);
  // Emboldening widens the letter to the right and upwards. Going back by half of it spreads the
  // gain over both sides.
  FT_Outline_Translate(&shape, fine(shift) - thicker / 2, -thicker / 2);

  FT_BBox box;
  FT_Outline_Get_CBox(&shape, &box);
  // Room for the border on each side, with one more pixel for its soft rim.
  const int room = outline > 0 ? int(std::ceil(outline)) + 1 : 0;
  // Rounds outwards to whole pixels: from 70 to 130 in 64ths becomes 1 to 3.
  const int left = int(box.xMin >> 6) - room, right = int((box.xMax + 63) >> 6) + room;
  const int top = int((box.yMax + 63) >> 6) + room, bottom = int(box.yMin >> 6) - room;
  GlyphPicture picture{.width = right - left, .height = top - bottom, .offset = Vec(left, -top)};
  if (picture.width <= 0 || picture.height <= 0) return {};
  if (picture.width > MOST_PIXELS || picture.height > MOST_PIXELS) return {};
  picture.pixels.resize(size_t(picture.width) * size_t(picture.height));

  // FreeType draws straight into the picture's own bytes, which resize() has set to 0. With a
  // positive pitch the top row comes first.
  FT_Bitmap bitmap = {};
  bitmap.rows = unsigned(picture.height), bitmap.width = unsigned(picture.width),
  bitmap.pitch = picture.width;
  bitmap.buffer = picture.pixels.data();
  bitmap.num_grays = 256, bitmap.pixel_mode = FT_PIXEL_MODE_GRAY;
  // The bitmap's lower left corner is 0, 0, so the box is moved there for the filling.
  FT_Outline_Translate(&shape, -FT_Pos(left) * 64, -FT_Pos(bottom) * 64);
  FT_Outline_Get_Bitmap(face->glyph->library, &shape, &bitmap);
  if (outline > 0) {
    // Back to where it was, since broaden() subtracts the picture's offset itself.
    FT_Outline_Translate(&shape, FT_Pos(left) * 64, FT_Pos(bottom) * 64);
    broaden(picture, shape, outline);
  }
  return picture;
}

}  // namespace engine::inside
