/*
 * Tests reading, writing, resizing, trimming and laying pictures over each other. Most of them
 * start from a disc with a soft edge, since half-clear pixels and the colours hidden under clear
 * ones are where mistakes show. Expected values are worked out by hand, or come from doing the
 * same to a second picture that has to look alike.
 */
#include "engine/core/image.h"

#include <gtest/gtest.h>

#include "small_jpegs.h"

namespace {

// The radius is 0.4 of the size and the edge fades over one pixel. With size 20 the radius is 8
// around (10, 10), which covers pixels 2 to 17 each way.
Image disc(int size, Colour inside, Colour outside) {  // with a smooth edge
  Image image(size, size);
  for (int y = 0; y < size; ++y)
    for (int x = 0; x < size; ++x) {
      const double reach = size * 0.4 - Vec(x + 0.5 - size / 2.0, y + 0.5 - size / 2.0).length();
      const double part = std::clamp(reach + 0.5, 0.0, 1.0);
      image.set(x, y, part > 0 ? Colour(inside, part) : outside);
    }
  return image;
}

TEST(Image, comes_back_from_png_as_it_was) {
  Image image = disc(37, 0x3366cc, {0xff00ff, 0.0});
  const auto same = Image::read(image.png());
  ASSERT_TRUE(same);
  EXPECT_EQ(same->width(), 37);
  EXPECT_TRUE(std::ranges::equal(same->bytes(), image.bytes()));
}

TEST(Image, reads_grey_coloured_and_progressive_jpegs) {
  const auto grey = Image::read(GREY_JPEG), coloured = Image::read(PROGRESSIVE_JPEG);
  ASSERT_TRUE(grey && coloured);
  EXPECT_NEAR(grey->pixel(4, 3).g, 0.53, 0.05);
  EXPECT_EQ(coloured->width(), 16);
  EXPECT_NEAR(coloured->pixel(2, 7).r, 0.78, 0.05);
  EXPECT_NEAR(coloured->pixel(13, 0).b, 0.78, 0.05);
  EXPECT_EQ(coloured->pixel(13, 0).a, 1);
  // Every beginning that lacks at least 4 bytes has to be refused, so that no half-read picture
  // passes for a whole one.
  for (const std::span<const uint8_t> jpeg : {std::span(GREY_JPEG), std::span(PROGRESSIVE_JPEG)})
    for (size_t size = 0; size + 3 < jpeg.size(); ++size) EXPECT_FALSE(Image::read(jpeg.first(size))) << size;
}

TEST(Image, refuses_what_is_cut_short_too_large_or_no_picture) {
  std::string png = disc(40, 0x3366cc, CLEAR).png();
  // A PNG ends with 12 bytes that hold no pixels, after the 4 of a checksum. With more than 20
  // missing, the pixel data itself is cut.
  for (size_t size = 0; size + 20 < png.size(); size += 7) EXPECT_FALSE(Image::read(png.substr(0, size)));
  EXPECT_FALSE(Image::read("GIF89a, which nobody asked for"));
  // In a PNG, the width is in bytes 16 to 19 and the height in 20 to 23, highest byte first:
  // 0x2001 is 8193.
  std::string wide = png;
  wide[18] = 0x20, wide[19] = 1;  // 8193 pixels
  EXPECT_FALSE(Image::read(wide));
  std::string large = png;
  large[18] = large[22] = 0x1f,
  large[19] = large[23] = char(0xff);  // 8191 a side: more than 64 million pixels
  EXPECT_FALSE(Image::read(large));
}

TEST(Image, shrinks_without_fringes_of_colours_that_nobody_saw) {
  for (const auto resized : {&Image::resized, &Image::resized_fast}) {
    // The clear surroundings are red underneath. If resizing averaged colours without regard to
    // alpha, red would show up along the edge.
    const Image small = (disc(230, 0x3366cc, {0xff0000, 0.0}).*resized)(64, 47);
    int edge = 0;
    for (int y = 0; y < 47; ++y)
      for (int x = 0; x < 64; ++x) {
        const Colour pixel = small.pixel(x, y);
        edge += pixel.a > 0.02 && pixel.a < 0.98;
        // With so little alpha, the colour is too coarse to be compared.
        if (pixel.a < 0.02) continue;
        ASSERT_NEAR(pixel.r, 0x33 / 255.0, 0.01) << x << ' ' << y;
        ASSERT_NEAR(pixel.b, 0xcc / 255.0, 0.01) << x << ' ' << y;
      }
    EXPECT_GT(edge, 50);
    EXPECT_EQ(small.pixel(32, 23).a, 1);
    EXPECT_EQ(small.pixel(0, 0), CLEAR);
  }
}

TEST(Image, keeps_its_content_in_place_and_sharp_when_resized) {
  Image steps(64, 32);  // dark left, light right
  for (int y = 0; y < 32; ++y)
    for (int x = 0; x < 64; ++x) steps.set(x, y, x < 32 ? 0x404040 : 0xc0c0c0);
  Image same = steps.resized(64, 32);
  EXPECT_TRUE(std::ranges::equal(same.bytes(), steps.bytes()));
  for (const int width : {16, 30, 128}) {
    const Image other = steps.resized(width, 20);
    EXPECT_NEAR(other.pixel(width / 4, 10).r, 0.25, 0.02) << width;
    EXPECT_NEAR(other.pixel(width * 3 / 4, 10).r, 0.75, 0.02) << width;
    // The pixels on both sides of the middle add up to dark plus light, 0.25 + 0.75, as long as
    // the edge stays in the middle.
    EXPECT_NEAR(other.pixel(width / 2 - 1, 3).r + other.pixel(width / 2, 3).r, 1, 0.02) << width;
  }
  EXPECT_EQ(steps.resized(0, 5).memory(), 0u);
  EXPECT_EQ(Image(0, 0).resized(3, 3).pixel(1, 1), CLEAR);
}

TEST(Image, looks_the_same_when_its_clear_edges_are_trimmed) {
  Image whole(40, 30);
  whole.copy(disc(12, 0x3366cc, CLEAR), 20, 5);
  const auto trimmed = Image::trimmed(std::make_shared<Image>(whole));
  EXPECT_LT(trimmed->memory(), whole.memory() / 8);
  // There is nothing left to trim, so the very same picture has to come back, not a copy.
  EXPECT_EQ(Image::trimmed(trimmed), trimmed);
  EXPECT_EQ(trimmed->visible(), whole.visible());
  // Setting a pixel outside the part that was kept has to work as well, and must change nothing
  // that can be seen.
  Image painted = *trimmed;
  painted.set(1, 1, CLEAR);
  // At (7, -3) the upper rows fall outside the target, which tests the cutting together with the
  // trimming.
  const auto on_red = [](auto lay, const Image& image) {
    Image red(50, 30);
    for (int i = 0; i < 1500; ++i) red.set(i % 50, i / 50, 0xff0000);
    (red.*lay)(image, 7, -3);
    return red;
  };
  const std::pair<Image, Image> alike[] = {
      {whole, *trimmed},
      {whole, painted},
      {whole, *Image::read(trimmed->png())},
      {whole.part({22, 2, 30, 9}), trimmed->part({22, 2, 30, 9})},
      {whole.resized(23, 31), trimmed->resized(23, 31)},
      {on_red(&Image::copy, whole), on_red(&Image::copy, *trimmed)},
      {on_red(&Image::blend, whole), on_red(&Image::blend, *trimmed)}};
  // The number in the message counts pictures, two to a pair: 4 stands for the third pair. The
  // places checked go beyond the pictures too, where they have to be clear.
  for (const auto& [a, b] : alike)
    for (int i = 0; i < 1500; ++i)
      ASSERT_EQ(a.pixel(i % 50, i / 50), b.pixel(i % 50, i / 50)) << &a - &alike[0].first;
  const auto nothing = Image::trimmed(std::make_shared<Image>(9, 9));
  EXPECT_EQ(nothing->memory(), 0u);
  EXPECT_EQ(nothing->pixel(4, 4), CLEAR);
}

TEST(Image, lays_others_over_itself_with_their_alpha) {
  Image below(4, 1), above(3, 1);
  below.set(0, 0, {0x0000ff, 1.0});
  below.set(1, 0, {0x0000ff, 0.5});
  above.set(0, 0, {0xff0000, 0.5});
  above.set(1, 0, {0xff0000, 0.5});
  above.set(2, 0, {0xff0000, 0.5});
  // Half red over half blue gives alpha 0.5 + 0.5 * 0.5 = 0.75, of which red has 0.5 / 0.75 = 2/3.
  // Over a clear pixel the red stays pure.
  below.blend(above, 0, 0);
  EXPECT_NEAR(below.pixel(0, 0).r, 0.5, 0.01);
  EXPECT_EQ(below.pixel(0, 0).a, 1);
  EXPECT_NEAR(below.pixel(1, 0).r, 2 / 3.0, 0.01);
  EXPECT_NEAR(below.pixel(1, 0).a, 0.75, 0.01);
  EXPECT_EQ(below.pixel(2, 0).r, 1);
  EXPECT_NEAR(below.pixel(2, 0).a, 0.5, 0.01);
}

TEST(Image, may_be_copied_anywhere_also_beyond_its_edges) {
  const Image image = disc(20, WHITE, CLEAR);
  EXPECT_EQ(image.visible(), Rect(2, 2, 16, 16));
  EXPECT_EQ(Image(9, 9).visible(), Rect());
  const Image part = image.part({-5, 10, 12, 30});
  // The part starts 5 to the left of the picture, so the disc moves from x = 2 to 7 and 5 of the
  // 12 columns are left for it. From row 10, its last 8 rows remain.
  EXPECT_EQ(part.visible(), Rect(7, 0, 5, 8));
  EXPECT_EQ(part.pixel(11, 0), image.pixel(6, 10));
  EXPECT_EQ(part.pixel(99, -1), CLEAR);
  Image target(8, 8);
  // Close to the limits of int, sums of places and sizes must not overflow; 20 and -20 lie just
  // outside.
  for (const int far : {-2'000'000'000, 2'000'000'000, 20, -20})
    target.copy(image, far, 0), target.blend(image, 0, far);
  EXPECT_EQ(target.visible(), Rect());
  target.copy(image, -6, -6);
  // Source and target are the same and overlap. Pixel (7, 7) gets what was at (6, 6), which came
  // from (12, 12) of the picture.
  target.copy(target, 1, 1);
  EXPECT_EQ(target.pixel(7, 7), image.pixel(12, 12));
}

}  // namespace
