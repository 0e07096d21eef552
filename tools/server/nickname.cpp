#include "server/nickname.h"

#include <utf8proc.h>

#include "engine/core/values.h"
#include "engine/text/characters.h"
#include "profile/seat_names.h"
#include "social/nicknames.h"
#include "social/plain_letters.h"
#include "social/word_filter.h"

// Letters of other alphabets may look like ours, and some look like nothing.
static utf8proc_int32_t seen_letter(utf8proc_int32_t letter, void*) {
  constexpr utf8proc_int32_t NOTHING = 0x200b, EMPTY_BRAILLE = 0x2800;
  const bool is_seen = !is_unseen(uint32_t(letter)) && letter != EMPTY_BRAILLE;
  return is_seen ? utf8proc_int32_t(our_letter(uint32_t(letter))) : NOTHING;
}

std::string look_of(const std::string& nickname) {
  constexpr auto ALIKE = utf8proc_option_t(
      UTF8PROC_STABLE | UTF8PROC_COMPOSE | UTF8PROC_COMPAT | UTF8PROC_CASEFOLD | UTF8PROC_IGNORE |
      UTF8PROC_STRIPCC | UTF8PROC_LUMP);
  const auto* const text = reinterpret_cast<const utf8proc_uint8_t*>(nickname.data());
  utf8proc_uint8_t* look = nullptr;
  const auto size = utf8proc_ssize_t(nickname.size());
  if (utf8proc_map_custom(text, size, &look, ALIKE, seen_letter, nullptr) < 0) return "";  // broken letters
  const std::unique_ptr<utf8proc_uint8_t, decltype(&std::free)> owned(look, std::free);
  std::string key = nickname_key(reinterpret_cast<const char*>(look));
  // On phones a capital I is a small L, so each of them is an i, whatever its case.
  std::ranges::replace_if(key, [](char it) { return it == 'l' || it == '|'; }, 'i');
  return key;
}

bool may_be_called(const std::string& nickname) {
  constexpr std::string_view OURS[] = {"system", "piioto", "jogador", "adm"};  // as they look: without an L
  constexpr std::string_view TRUSTED[] = {
      "orvaiis", "sistema", "suporte", "moderador", "moderacao", "admin", "staff"};
  const std::string look = look_of(nickname);
  if (is_nobodys_name(look) || in_one_line(nickname) != nickname) return false;
  if (look.find("  ") != look.npos) return false;  // who would count them?
  if (nickname_key(look) != look) return false;    // "3P 3P Ana": who silences him in a room silences Ana
  std::string plain;
  std::vector<inside::Character> characters;
  inside::read_characters(look, characters);
  for (const inside::Character& it : characters)
    if (const char letter = read_as_letter(plain_letter(it.code)); std::isalnum(uint8_t(letter)))
      plain += letter;
  // Whoever is called "Equipe Orvalis" is told passwords.
  const auto is_in_it = [&](std::string_view word) { return plain.find(word) != plain.npos; };
  return !std::ranges::count(OURS, plain) && std::ranges::none_of(TRUSTED, is_in_it);
}
