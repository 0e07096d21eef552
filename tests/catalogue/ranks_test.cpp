/*
 * Checks how a level is found from a text that contains a rank's title, and how levels outside 1
 * to 24 are pulled back before a title or picture is chosen.
 */
#include "catalogue/ranks.h"

#include <gtest/gtest.h>

using namespace Ranks;

namespace {

TEST(Ranks, are_read_from_texts_in_which_their_title_stands) {
  // The longest title in the text wins: the first row also contains the shorter Engrenagem de
  // Madeira, and Comodoro de Rubi has 16 letters and spaces against 15. Without a whole title the
  // fallback of 99 counts and is held at 24.
  const std::pair<std::string, int> CASES[] = {
      {"🪵🪵 Engrenagem de Madeira Dupla", 3},
      {"CANHÃO DE OURO DUPLO", 11},
      {"título: insígnia de safira!", 16},
      {"Artilheiro de Titânio, Engrenagem de Madeira", 2},  // equally long
      {"Comodoro de Rubi e Canhão de Prata", 21},
      {"Almirante", 24},
      {" ", 24},
  };
  for (const auto& [text, level] : CASES) EXPECT_EQ(resolve_level_from_rank_string(text, 99), level) << text;
}

TEST(Ranks, hold_levels_within_their_limits) {
  EXPECT_EQ(get_level_rank_title(0), "🐣 Cadete Novato");
  EXPECT_EQ(get_clean_rank_title(99), "Marechal Supremo Astral");
  EXPECT_EQ(get_medallion_res_path(7), "src/assets/ui/ranks/rank_07.png");
  EXPECT_EQ(get_medallion_res_path(-1), "src/assets/ui/ranks/rank_01.png");
  EXPECT_EQ(get_rank_accent_color(13), get_rank_accent_color(18));
}

}  // namespace
