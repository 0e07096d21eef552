/*
 * Makes the name that the boards show for a seat. A bot's name first loses its "BOT"; then control
 * characters turn into spaces, the ends are trimmed, and an empty name or a bare "player" gives
 * way to a fallback.
 */
#include "battle/hud/names.h"

#include <cctype>

#include "profile/next_match.h"

// Bytes from 128 up count as letters, since UTF-8 writes accented ones with them.
static bool is_in_word(char it) {
  const auto byte = static_cast<unsigned char>(it);
  return byte >= 128 || std::isalnum(byte) || it == '_';
}

// At the start of a word it's cut off, with the signs behind it. Within a word, "Rival" takes its place.
std::string sanitize_no_bot_text(const std::string& name) {
  constexpr std::string_view BOT = "BOT", TIES = "_- \t";
  std::string clean;
  for (size_t at = 0; at < name.size();) {
    if (upper_case(name.substr(at, BOT.size())) != BOT) {
      clean += name[at++];
      continue;
    }
    // Judged by the original name, not the cleaned one: "BOT_Ana" becomes "Ana", but "RoBOT"
    // becomes "RoRival".
    const bool begins_word = at == 0 || !is_in_word(name[at - 1]);
    at += BOT.size();
    if (begins_word)
      at = std::min(name.find_first_not_of(TIES, at), name.size());
    else
      clean += "Rival";
  }
  clean = trimmed(clean);
  return clean.empty() ? "RIVAL" : clean;
}

std::string shown_name(const SeatPlan& plan) {
  std::string name = plan.is_bot ? sanitize_no_bot_text(plan.name) : plan.name;
  for (char& letter : name)
    if (static_cast<unsigned char>(letter) < ' ') letter = ' ';
  name = trimmed(name);
  if (!name.empty() && lower_case(name) != "player") return name;
  return plan.is_local_human ? YOU : SOMEBODY;
}
