/*
 * Shows the ranks in a grid of six columns, with the medallion of each at a large and a small size
 * above its title.
 */
#include "catalogue/ranks.h"
#include "gallery.h"
#include "kit/captions.h"

namespace {

Part medal(int level) {
  const Picture picture = {Ranks::get_medallion_res_path(level)};
  return part(
      {.lay = COLUMN, .gap = 2},
      part(
          {.lay = ROW, .gap = 6, .pack = CENTRE},
          part(picture, {.least = 104}),
          part(picture, {.least = 24, .down = END})),
      part(
          Text{
              .text = Ranks::get_clean_rank_title(level),
              .size = 15,
              .colour = Ranks::get_rank_accent_color(level),
              .outline_colour = INK,
              .outline = 2,
              .lines = 2},
          {.least = {180, 38}}));
}

const Sample RANKS("ranks", [](App) {
  return [] {
    // iota() leaves out its end, so MAX_LEVEL + 1 is needed for the highest rank to appear.
    return part(
        Box{.fill = {0x14213d, 0x0a1530}},
        {.lay = GRID, .columns = 6, .gap = 12, .inside = 24},
        each(std::views::iota(Ranks::MIN_LEVEL, Ranks::MAX_LEVEL + 1), medal));
  };
});

}  // namespace
