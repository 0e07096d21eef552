/*
 * Turns a level into its title, emoji, medal picture and colour, and finds the level again from a
 * text that holds a title. Lookups go through one helper that clamps the level first, so a number
 * out of range gets the first or last rank instead of reading past the table. The way back walks
 * the same table and compares titles without regard to case, so a changed title changes what older
 * texts lead to.
 */
#include "catalogue/ranks.h"

namespace Ranks {

// The pointers lead to string literals, which live as long as the program, so a Rank can be passed
// by reference without anybody owning its texts.
struct Rank {
  const char* emoji;
  const char* title;
  Colour accent;
};
// The row at index 0 is level 1. The size is fixed by MAX_LEVEL, so raising that without adding
// rows would still compile and leave null titles at the end, from which no std::string can be
// made.
constexpr Rank RANKS[MAX_LEVEL] = {
    {"🐣", "Cadete Novato", 0xfdba74},
    {"🪵", "Engrenagem de Madeira", 0xf59e0b},
    {"🪵🪵", "Engrenagem de Madeira Dupla", 0xf59e0b},
    {"🪨", "Engrenagem de Pedra", 0xcbd5e1},
    {"🪨🪨", "Engrenagem de Pedra Dupla", 0xcbd5e1},
    {"⚙️", "Canhão de Ferro", 0xfbbf24},
    {"⚙️⚙️", "Canhão de Ferro Duplo", 0xfbbf24},
    {"🥈", "Canhão de Prata", 0xe2e8f0},
    {"🥈🥈", "Canhão de Prata Duplo", 0xe2e8f0},
    {"🥇", "Canhão de Ouro", 0xfde047},
    {"🥇🥇", "Canhão de Ouro Duplo", 0xfde047},
    {"🔩", "Artilheiro de Titânio", 0x93c5fd},
    {"💠", "Artilheiro de Platina", 0x67e8f9},
    {"⚜️", "Artilheiro Imperial", 0xfca5a5},
    {"🔮", "Insígnia de Ametista", 0xd8b4fe},
    {"🔷", "Insígnia de Safira", 0x7dd3fc},
    {"♦️", "Insígnia de Rubi", 0xfda4af},
    {"💎", "Insígnia de Diamante", 0x67e8f9},
    {"✨", "Comodoro de Ametista", 0xd8b4fe},
    {"🌟", "Comodoro de Safira", 0x7dd3fc},
    {"🔥", "Comodoro de Rubi", 0xfda4af},
    {"🐉", "Guardião Celeste Azul", 0x38bdf8},
    {"🐲", "Titã Solar Carmesim", 0xfb923c},
    {"👑", "Marechal Supremo Astral", 0xfacc15},
};

// Clamps before it subtracts: level 0 becomes 1 and reads row 0, level 30 becomes 24 and reads row
// 23.
static const Rank& rank(int level) {
  return RANKS[clamp_level(level) - 1];
}

int clamp_level(int level) {
  return std::clamp(level, MIN_LEVEL, MAX_LEVEL);
}
std::string get_clean_rank_title(int level) {
  return rank(level).title;
}
std::string get_level_rank_title(int level) {
  return format_text("{} {}", rank(level).emoji, rank(level).title);
}
// Two digits with a leading zero: level 3 gives rank_03.png, and level 30 gives rank_24.png. The
// picture is chosen by number, so reordering the ranks means renumbering the pictures.
std::string get_medallion_res_path(int level) {
  return format_text("src/assets/ui/ranks/rank_{:02}.png", clamp_level(level));
}
Colour get_rank_accent_color(int level) {
  return rank(level).accent;
}

// Counts the characters of a UTF-8 text, spaces included, by leaving out the continuation bytes,
// whose top two bits are 10. "Canhão" has 7 bytes but counts as 6, so accents don't make a title
// seem longer.
static long letters(const std::string& text) {
  return std::ranges::count_if(text, [](char byte) { return (byte & 0xc0) != 0x80; });
}

// Keeps the longest title that occurs anywhere in the text, so an emoji or other words around it
// do no harm. For "Canhão de Ouro Duplo", level 10 matches with 14 characters, then level 11
// replaces it with 20.
int resolve_level_from_rank_string(const std::string& text, int otherwise) {
  const std::string said = lower_case(text);
  // The fallback is clamped as well, so the result is a valid level even if no title matches and
  // the caller passed 0.
  int found = clamp_level(otherwise);
  long longest = 0;  // "Canhão de Ouro" stands in "Canhão de Ouro Duplo" too
  for (int level = MIN_LEVEL; level <= MAX_LEVEL; ++level) {
    const std::string title = lower_case(rank(level).title);
    // With <=, a title as long as the one already found doesn't replace it: of two equally long
    // matches the lower level stays. The length is tested first, which spares the search where it
    // couldn't change the result.
    if (letters(title) <= longest || said.find(title) == said.npos) continue;
    longest = letters(title);
    found = level;
  }
  return found;
}

}  // namespace Ranks
