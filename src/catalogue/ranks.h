#pragma once

#include "engine/core/values.h"

// The title, medal and colour of each of the 24 levels. Other levels count as the nearest of them.
namespace Ranks {

inline constexpr int MIN_LEVEL = 1, MAX_LEVEL = 24;
int clamp_level(int level);

std::string get_clean_rank_title(int level);    // "Canhão de Ouro"
std::string get_level_rank_title(int level);    // "🥇 Canhão de Ouro"
std::string get_medallion_res_path(int level);  // its picture
Colour get_rank_accent_color(int level);

// The level whose title stands in the text.
int resolve_level_from_rank_string(const std::string& text, int otherwise = MIN_LEVEL);

}  // namespace Ranks
