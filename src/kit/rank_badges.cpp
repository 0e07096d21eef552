#include "kit/rank_badges.h"

Picture RankBadgeHelper::get_rank_medallion_texture(int level) {
  return {Ranks::get_medallion_res_path(level)};
}

Part RankBadgeHelper::rank_badge(int level, double height) {
  return part(
      {.lay = ROW, .gap = height / 4},
      part(get_rank_medallion_texture(level), {.least = height}),
      yielding(caption_from_left(Ranks::get_clean_rank_title(level), std::round(height * 0.38))));
}
