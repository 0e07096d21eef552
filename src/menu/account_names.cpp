#include "menu/account_names.h"

#include "network/characters.h"
#include "social/word_filter.h"

constexpr int LONGEST_NAME = 24, LONGEST_EMAIL = 60;  // characters

static std::string shortened(const std::string& text, int most) {
  const std::string line = trimmed(in_one_line(text));
  return count_characters(line) > most ? first_characters(line, most) + "…" : line;
}

AccountNames names_of(const Account& account) {
  AccountNames names;
  const std::string nickname = shortened(account.holder().display_name, LONGEST_NAME),
                    email = shortened(account.holder().email, LONGEST_EMAIL);
  if (!nickname.empty()) names.nickname = nickname;
  if (!email.empty()) names.email = email, names.has_email = true;
  return names;
}
