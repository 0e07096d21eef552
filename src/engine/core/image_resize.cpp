#include <numeric>

#include "engine/core/image.h"
#include "engine/core/pixel_weights.h"

// First every row is made narrower or wider, then every column shorter or longer. How much each pixel counts
// is worked out once a column and once a row. Colours count by their alpha: those of clear pixels don't show.
namespace engine {

using namespace inside;

namespace {

using Pixel = float __attribute__((ext_vector_type(4)));  // colours times alpha, alpha; four at a time

double tent(double x) {
  return std::max(1 - std::abs(x), 0.0);
}

// Nothing lies beyond a picture's edge: the pixels there count for all.
std::vector<Weights> weigh_all(int before, int after, const Curve& curve) {
  std::vector<Weights> all = weigh({before, after, double(after) / before}, curve);
  for (Weights& weights : all) {
    const float sum = std::accumulate(weights.of.begin(), weights.of.end(), 0.f);
    for (float& weight : weights.of) weight /= sum;
  }
  return all;
}

void unpack(const uint8_t* from, std::vector<Pixel>& row) {
  for (Pixel& pixel : row) {
    const float alpha = from[3];
    pixel = Pixel{float(from[0]), float(from[1]), float(from[2]), 255} * (alpha * (1 / 255.f));
    from += 4;
  }
}
void pack(Pixel pixel, uint8_t* to) {
  const float alpha = std::min(pixel.w, 255.f);
  if (!(alpha >= 0.5f)) return;  // clear, as all pixels are at first
  const Pixel colour = pixel * (255 / pixel.w) + 0.5f;
  for (int i = 0; i < 3; ++i) to[i] = uint8_t(std::clamp(colour[i], 0.f, 255.f));
  to[3] = uint8_t(alpha + 0.5f);
}

Image resize(Image image, int width, int height, const Curve& curve) {
  Image result(width, height);
  const std::span<const uint8_t> pixels = image.bytes();
  if (result.bytes().empty() || pixels.empty()) return result;
  const auto across = weigh_all(image.width(), width, curve), down = weigh_all(image.height(), height, curve);

  std::vector<Pixel> row(image.width()), rows(size_t(image.height()) * width);
  const Rect seen = image.visible();  // all other rows are clear, and stay so
  for (int y = int(seen.y); y < int(seen.y + seen.h); ++y) {
    unpack(&pixels[size_t(y) * image.width() * 4], row);
    for (int x = 0; x < width; ++x) {
      const Pixel* from = &row[across[x].first];
      Pixel sum = 0;
      for (const float weight : across[x].of) sum += *from++ * weight;
      rows[size_t(y) * width + x] = sum;
    }
  }
  std::vector<Pixel> sums(width);
  uint8_t* to = result.bytes().data();
  for (int y = 0; y < height; ++y) {
    std::ranges::fill(sums, Pixel(0));
    const Pixel* from = &rows[size_t(down[y].first) * width];
    for (const float weight : down[y].of)
      for (Pixel& sum : sums) sum += *from++ * weight;
    for (int x = 0; x < width; ++x) pack(sums[x], to), to += 4;
  }
  return result;
}

}  // namespace

Image Image::resized(int width, int height) const {
  return resize(*this, width, height, LANCZOS_3);
}
Image Image::resized_fast(int width, int height) const {
  return resize(*this, width, height, {tent, 1, false});
}

}  // namespace engine
