/*
 * Makes a rank's medallion from its resource path, and a row that sets it before the rank's title.
 */
#include "kit/rank_badges.h"

Picture RankBadgeHelper::get_rank_medallion_texture(int level) {
  return {Ranks::get_medallion_res_path(level)};
}

Part RankBadgeHelper::rank_badge(int level) {
  return part(
      {.lay = ROW, .gap = 10},
      part(get_rank_medallion_texture(level), {.least = 40}),
      yielding(caption_from_left(Ranks::get_clean_rank_title(level), 15)));
}
