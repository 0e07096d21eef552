/*
 * Reduces players' names to characters that can be drawn, and gives teams and reasons for leaving
 * their fixed texts.
 */
#include "battle/rules/combatant_state.h"

std::string sanitize_combat_name(const std::string& name, const char* otherwise) {
  constexpr int LAST = 0x2af;  // of the Latin letters
  std::string clean;
  for (size_t at = 0, next; at < name.size(); at = next) {
    // Steps over UTF-8 continuation bytes, so that a character is kept or dropped whole: a
    // four-byte emoji leaves nothing behind.
    for (next = at + 1; next < name.size() && (name[next] & 0xc0) == 0x80;) ++next;
    const size_t bytes = next - at;
    const int first = static_cast<unsigned char>(name[at]);
    const bool is_plain = bytes == 1 && first >= ' ' && first <= '~';
    // Puts a two-byte character together: "é" is c3 a9, so 3 << 6 | 0x29 gives 0xe9. For other
    // lengths the value means nothing, and the test of bytes below discards it.
    const int letter = (first & 0x1f) << 6 | (name[at + bytes - 1] & 0x3f);
    const bool is_latin = bytes == 2 && first < 0xe0 && letter >= 0xa0 && letter <= LAST;
    if (is_plain || is_latin) clean.append(name, at, bytes);
  }
  clean = trimmed(clean);
  return clean.empty() ? otherwise : clean;
}

const char* name_of(Team team) {
  return team == Team::A ? "Aliados" : "Inimigos";
}
const char* name_of(EliminationReason why) {
  using enum EliminationReason;
  switch (why) {  // the compiler misses a new one here
    case VIDA_ZERO:
      return "vida_zero";
    case QUEDA_ABISMO:
      return "queda_abismo";
    case DESCONECTADO:
      return "desconectado";
    case ABANDONOU:
      return "abandonou";
    case SCORE_ZERADO:
      return "score_zerado";
  }
}
