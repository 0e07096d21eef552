#pragma once

#include "catalogue/ranks.h"
#include "kit/captions.h"

namespace RankBadgeHelper {

Picture get_rank_medallion_texture(int level);

// Medallion and title, for a row's cell.
Part rank_badge(int level);

}  // namespace RankBadgeHelper
