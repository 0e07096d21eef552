/*
 * Fits an account's name and e-mail into a window, and tells by either of them whether somebody
 * plays for a store.
 */
#include "menu/account_names.h"

#include "network/characters.h"
#include "social/word_filter.h"

constexpr int LONGEST_NAME = 24, LONGEST_EMAIL = 60;  // characters

// Counts characters, not bytes, so no accented letter is cut in two. The "…" comes on top: of 30
// characters 24 and the sign remain, while exactly 24 stay whole.
static std::string shortened(const std::string& text, int most) {
  const std::string line = trimmed(in_one_line(text));
  return count_characters(line) > most ? first_characters(line, most) + "…" : line;
}

bool is_store_reviewer(const std::string& nickname, const std::string& email) {
  constexpr const char *NICKNAMES[] = {"revisao_google", "revisao_apple"},
                       *IN_EMAILS[] = {"revisao.google@", "revisao.apple@"};
  const std::string name = lower_case(trimmed(nickname)), address = lower_case(trimmed(email));
  // The nickname has to match as a whole, the address only has to contain one of the parts.
  return std::ranges::count(NICKNAMES, name) > 0 ||
         std::ranges::any_of(IN_EMAILS, [&](const char* part) { return address.find(part) != address.npos; });
}

AccountNames names_of(const Account& account) {
  return {
      shortened(account.holder().display_name, LONGEST_NAME),
      shortened(account.holder().email, LONGEST_EMAIL)};
}
