
#include "engine/core/image.h"

// First every row is made narrower or wider, then every column shorter or longer. How much each pixel counts
// is worked out once a column and once a row. Colours count by their alpha: those of clear pixels don't show.
namespace engine {

namespace {

using Pixel = float __attribute__((ext_vector_type(4)));  // colours times alpha, alpha; four at a time

struct Weights {  // of the old pixels that make a new one up
  int first = 0;
  std::vector<float> of;
};

double lanczos(double x) {  // reaches 3 to either side
  if (x == 0) return 1;
  if (std::abs(x) >= 3) return 0;
  return 3 * exact::sin(PI * x) * exact::sin(PI * x / 3) / (PI * PI * x * x);
}
double tent(double x) {
  return std::max(1 - std::abs(x), 0.0);
}

// `wide`: in old pixels, how far the curve is stretched.
std::vector<Weights> weigh(int old_size, int new_size, double (*curve)(double), int reach, double wide) {
  std::vector<Weights> all(new_size);
  for (int i = 0; i < new_size; ++i) {
    const double middle = (i + 0.5) * old_size / new_size - 0.5;
    const int first = std::clamp(int(std::ceil(middle - reach * wide)), 0, old_size - 1);
    const int last = std::clamp(int(std::floor(middle + reach * wide)), 0, old_size - 1);
    Weights& its = all[i];
    its.first = first;
    double sum = 0;
    for (int old = first; old <= last; ++old) {
      const double weight = curve((old - middle) / wide);
      its.of.push_back(float(weight));
      sum += weight;
    }
    for (float& weight : its.of) weight = float(weight / sum);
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

Image resize(const Image& image, int width, int height, double (*curve)(double), int reach, bool all_count) {
  Image result(width, height);
  if (result.bytes().empty() || image.bytes().empty()) return result;
  const auto wide = [&](int old_size, int new_size) {
    return all_count ? std::max(double(old_size) / new_size, 1.0) : 1.0;
  };
  const auto across = weigh(image.width(), width, curve, reach, wide(image.width(), width));
  const auto down = weigh(image.height(), height, curve, reach, wide(image.height(), height));

  std::vector<Pixel> row(image.width()), rows(size_t(image.height()) * width);
  for (int y = 0; y < image.height(); ++y) {
    unpack(&image.bytes()[size_t(y) * image.width() * 4], row);
    for (int x = 0; x < width; ++x) {
      const Pixel* from = &row[across[x].first];
      Pixel sum = 0;
      for (const float weight : across[x].of) sum += *from++ * weight;
      rows[size_t(y) * width + x] = sum;
    }
  }
  std::vector<Pixel> sums(width);
  for (int y = 0; y < height; ++y) {
    std::ranges::fill(sums, Pixel(0));
    const Pixel* from = &rows[size_t(down[y].first) * width];
    for (const float weight : down[y].of)
      for (Pixel& sum : sums) sum += *from++ * weight;
    for (int x = 0; x < width; ++x) pack(sums[x], &result.bytes()[(size_t(y) * width + x) * 4]);
  }
  return result;
}

}  // namespace

Image Image::resized(int width, int height) const {
  return resize(*this, width, height, lanczos, 3, true);
}
Image Image::resized_fast(int width, int height) const {
  return resize(*this, width, height, tent, 1, false);
}

}  // namespace engine
