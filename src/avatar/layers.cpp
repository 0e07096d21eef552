#include "avatar/layers.h"

void blend_layer(Image& canvas, const SharedImage& layer) {
  if (layer) canvas.blend(*layer, 0, 0);
}

void blend_subrect(Image& canvas, const SharedImage& layer, Rect part) {
  if (layer) canvas.blend(layer->part(part), int(part.x), int(part.y));
}

// The cut runs deepest in the middle and rises towards the sides, as the rim of a cockpit does. His feet
// stick out before him, so there it lies higher.
void apply_cockpit_tuck_to_image(Image& canvas, int cockpit_cutoff_y, int cockpit_feather_px) {
  const double scale = canvas.width() / 220.0;
  const double cut = std::clamp(cockpit_cutoff_y, 120, 218) * scale;
  const double feather = std::max(2, cockpit_feather_px) * scale;
  const int end = std::min(int(std::ceil(cut)), canvas.height());
  const auto pixels = canvas.bytes();
  const auto at = [&](int x, int y) { return pixels.begin() + (ptrdiff_t(y) * canvas.width() + x) * 4; };

  for (int y = std::max(0, int(cut - feather - 8 * scale)); y < end; ++y)
    for (int x = 0; x < canvas.width(); ++x) {
      const double aside = (x - 115 * scale) / (105 * scale);
      const double left = (cut - 6.5 * scale * aside * aside - y) / feather;
      uint8_t& alpha = at(x, y)[3];
      alpha = uint8_t(std::lround(alpha * std::clamp(left, 0.0, 1.0)));
    }
  const int feet_x = std::min(int(148 * scale), canvas.width());
  for (int y = int(174 * scale); y < end; ++y) std::fill(at(feet_x, y), at(canvas.width(), y), 0);
  std::fill(at(0, end), pixels.end(), 0);
}
