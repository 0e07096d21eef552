/*
 * Finds profane words and phrases in a text and puts *** in their place, also when they are
 * written with accents, digits, look-alike letters, repeated letters or dots. in_one_line() first
 * tidies the text; a `Reading` then splits it into characters, swaps their codes for plainer ones
 * and groups them into tokens, which are looked up in the word lists. Only the codes are swapped,
 * while the byte places stay, so what is found can be cut from the tidied text itself.
 * contains_profanity() and sanitize_text() share this path and so agree.
 */
#include "social/word_filter.h"

#include <utf8proc.h>

#include "engine/text/characters.h"
#include "social/plain_letters.h"
#include "social/profane_words.h"

namespace {

using inside::Character;

// Sorted while compiling, because is_profane() searches by halves; the list itself may be in any
// order.
constexpr auto EXACT_WORDS = [] {
  auto words = std::to_array(PROFANITY_EXACT_WORDS);
  std::ranges::sort(words);
  return words;
}();
// A shorter form has to be one of the exact words: that it merely begins like a stem isn't enough.
constexpr size_t STEM_COUNTS_FROM = 6;  // letters

// A word of the text, in the three forms in which it's looked up.
struct Token {
  // `end` is one past the last character.
  size_t start, end;      // characters of the text
  std::string norm;       // in lower case, without accents, its digits read as letters
  std::string collapsed;  // no letter stands there more than twice in a row
  // Nor does a vowel stand twice in a row here: "looooove" is "loove" in `collapsed` and "love" in
  // this form.
  std::string vowel_collapsed;
};

struct Span {  // bytes of the text
  size_t start, end;
  auto operator<=>(const Span&) const = default;
};

bool is_between(uint32_t it, uint32_t first, uint32_t last) {
  return it >= first && it <= last;
}
// Takes the accented Latin letters from 0xc0 to 0xff, but not the two arithmetic signs among them.
// '@' and '$' count, so that a word isn't split where they replace a letter.
bool is_word_character(uint32_t it) {
  constexpr uint32_t TIMES = 0xd7, DIVIDED = 0xf7;
  return is_between(it, 'a', 'z') || is_between(it, 'A', 'Z') || is_between(it, '0', '9') || it == '@' ||
         it == '$' || (is_between(it, 0xc0, 0xff) && it != TIMES && it != DIVIDED);
}
bool is_blank(uint32_t it) {
  constexpr uint32_t EMPTY_BRAILLE = 0x2800;
  const utf8proc_category_t kind = utf8proc_category(utf8proc_int32_t(it));
  // The categories from ZS to ZP are the separators of spaces, lines and paragraphs. Empty Braille
  // is filed as a symbol and has to be named.
  return (kind >= UTF8PROC_CATEGORY_ZS && kind <= UTF8PROC_CATEGORY_ZP) || it == EMPTY_BRAILLE;
}
bool joins_letters(uint32_t it) {  // f.d.p
  return it == '.' || it == '-' || it == '_';
}

// Letters of other alphabets, and other shapes of ours, are read as what they look like.
uint32_t seen_as(uint32_t it) {
  const auto code = utf8proc_int32_t(it);
  const utf8proc_category_t kind = utf8proc_category(code);
  // The categories from LU to LO are all the letters. Codes up to 0xff stay, as
  // is_word_character() already handles them.
  if (it <= 0xff || kind < UTF8PROC_CATEGORY_LU || kind > UTF8PROC_CATEGORY_LO) return it;
  // Starts with the character itself, which remains if decomposing writes nothing. A full-width
  // "Ａ" becomes "A".
  utf8proc_int32_t letters[20] = {code};  // the first is the letter, and then come its accents
  constexpr auto APART = utf8proc_option_t(UTF8PROC_DECOMPOSE | UTF8PROC_COMPAT);
  utf8proc_decompose_char(code, letters, int(std::size(letters)), APART, nullptr);
  return our_letter(uint32_t(letters[0]));
}

template <class Drops>
std::string collapsed(const std::string& word, Drops drops) {
  // Words of one or two letters stay whole, so "oo" isn't shortened.
  if (word.size() <= 2) return word;
  std::string kept;
  for (const char letter : word)
    if (!drops(kept, letter)) kept += letter;
  return kept;
}
bool stands_twice(const std::string& before, char letter) {
  // Looks at what has been kept, not at the word: the third and all later letters of a run are
  // dropped.
  return before.size() >= 2 && before.ends_with(std::string(2, letter));
}
bool repeats_vowel(const std::string& before, char letter) {
  return before.ends_with(letter) && std::string_view("aeiou").find(letter) != std::string_view::npos;
}

Token read_token(std::span<const Character> text, size_t start, size_t end) {
  Token it = {.start = start, .end = end};
  // Accents that stand as characters of their own don't begin one and are skipped, as are the
  // signs between letters: "a.b.c" gives "abc".
  for (const Character& character : text.subspan(start, end - start))
    if (character.begins && !joins_letters(character.code)) it.norm += plain_letter(character.code);
  // Digits are read as letters only beside a real letter: "2024" stays a number.
  if (std::ranges::any_of(it.norm, [](char letter) { return letter >= 'a' && letter <= 'z'; }))
    std::ranges::transform(it.norm, it.norm.begin(), read_as_letter);
  it.collapsed = collapsed(it.norm, stands_twice);
  it.vowel_collapsed = collapsed(it.collapsed, repeats_vowel);
  return it;
}

// Letters that are parted by dots or bars are one word, if there are few of them.
std::vector<Token> tokenize_words(std::span<const Character> text) {
  const auto is_word = [&](size_t at) { return at < text.size() && is_word_character(text[at].code); };
  // An accent that follows a letter belongs to its word.
  const auto goes_on = [&](size_t at) { return is_word(at) || (at < text.size() && !text[at].begins); };
  constexpr size_t LONGEST_JOINED = 4;
  std::vector<Token> tokens;
  for (size_t at = 0; at < text.size();) {
    if (!is_word(at)) {
      ++at;
      continue;
    }
    const size_t start = at;
    bool is_spelt = false;
    // Each round takes a run of letters, then perhaps a sign and one more letter. "a.b.c" grows
    // from 1 to 3 to 5 characters, signs included, and ends there, as 5 is more than
    // LONGEST_JOINED.
    while (true) {
      while (goes_on(at)) ++at;
      const size_t length = at - start;
      const bool may_join = length <= LONGEST_JOINED && (length == 1 || is_spelt);
      if (!may_join || at >= text.size() || !joins_letters(text[at].code)) break;
      // Just one letter may follow the sign: "a.bc" remains two words.
      if (!is_word(at + 1) || is_word(at + 2)) break;
      // A hyphen alone joins only once: "a-b-c" gives "a-b" and "c", since `is_spelt` is still
      // false at length 3.
      is_spelt |= text[at].code != '-';
      at += 2;
    }
    tokens.push_back(read_token(text, start, at));
  }
  return tokens;
}

bool is_profane(const Token& token) {
  for (const std::string* form : {&token.norm, &token.collapsed, &token.vowel_collapsed}) {
    if (std::ranges::binary_search(EXACT_WORDS, std::string_view(*form))) return true;
    const auto begins_it = [&](std::string_view stem) { return form->starts_with(stem); };
    if (form->size() >= STEM_COUNTS_FROM && std::ranges::any_of(PROFANITY_STEMS, begins_it)) return true;
  }
  return false;
}

// The text, and where its characters and words are.
struct Reading {
  std::string text;
  std::vector<Character> characters = {};
  std::vector<Token> tokens = {};

  explicit Reading(std::string from) : text(std::move(from)) {
    inside::read_characters(text, characters);
    // Has to come before the tokens, which are made from these codes.
    for (Character& it : characters) it.code = seen_as(it.code);
    tokens = tokenize_words(characters);
  }

  size_t byte(size_t character) const {
    // A token at the very end has its `end` past the last character, which means the end of the
    // text.
    return character < characters.size() ? characters[character].at : text.size();
  }
  Span span(const Token& first, const Token& last) const { return {byte(first.start), byte(last.end)}; }

  bool are_neighbours(const Token& one, const Token& next) const {  // with nothing but blanks between them
    // "one two" are neighbours, "one, two" are not.
    return std::ranges::all_of(text.substr(byte(one.end), byte(next.start) - byte(one.end)), [](char c) {
      return uint8_t(c) <= ' ';
    });
  }

  template <size_t WORDS>
  void find_phrases(
      std::span<const std::array<std::string_view, WORDS>> phrases, std::vector<Span>& found) const {
    // Adding to `first`, rather than subtracting from the size, keeps the unsigned numbers from
    // wrapping when there are fewer tokens than WORDS.
    for (size_t first = 0; first + WORDS <= tokens.size(); ++first) {
      const auto is_here = [&](const std::array<std::string_view, WORDS>& phrase) {
        for (size_t i = 0; i < WORDS; ++i) {
          // Phrases are compared in this form alone, so the lists have to be written in it.
          if (tokens[first + i].vowel_collapsed != phrase[i]) return false;
          if (i && !are_neighbours(tokens[first + i - 1], tokens[first + i])) return false;
        }
        return true;
      };
      if (std::ranges::any_of(phrases, is_here))
        found.push_back(span(tokens[first], tokens[first + WORDS - 1]));
    }
  }

  std::vector<Span> find_profane_spans() const {  // from left to right, none within another
    std::vector<Span> found, merged;
    find_phrases<3>(PROFANITY_PHRASES_3, found);
    find_phrases<2>(PROFANITY_PHRASES_2, found);
    for (const Token& token : tokens)
      if (is_profane(token)) found.push_back(span(token, token));
    std::ranges::sort(found);
    // Sorted by start, each span need only be compared with the last one merged: {0, 4}, {0, 9}
    // and {12, 15} become {0, 9} and {12, 15}. Spans that touch are joined too.
    for (const Span& it : found)
      if (!merged.empty() && it.start <= merged.back().end)
        merged.back().end = std::max(merged.back().end, it.end);
      else
        merged.push_back(it);
    return merged;
  }
};

}  // namespace

// Also what Unicode only keeps free for such signs, and a few that no typeface draws.
bool is_unseen(uint32_t it) {
  return utf8proc_get_property(utf8proc_int32_t(it))->ignorable || it == 0x2065 ||
         is_between(it, 0x2028, 0x2029) || is_between(it, 0xfff0, 0xfffc) || is_between(it, 0xe0000, 0xe0fff);
}

std::string in_one_line(const std::string& text) {
  // Control characters, line breaks among them, become blanks byte for byte. Compared as unsigned,
  // the bytes of longer characters aren't taken for them.
  std::string line = text;
  for (char& letter : line)
    if (uint8_t(letter) < ' ' || letter == 0x7f) letter = ' ';
  std::vector<Character> characters;
  inside::read_characters(line, characters);
  const auto is_word = [&](size_t at) {
    return at < characters.size() && is_word_character(characters[at].code);
  };
  const auto hides = [&](size_t at) { return at < characters.size() && is_unseen(characters[at].code); };
  for (size_t at = characters.size(); at--;) {  // from the end, so that the places before it stay true
    if (!hides(at)) continue;
    // A run of unseen characters goes only if it parts two word characters, which are then read as
    // one word. Elsewhere it stays, such as a joiner between emojis.
    size_t first = at;
    while (first && hides(first - 1)) --first;
    if (first && is_word(first - 1) && is_word(at + 1))
      line.erase(characters[first].at, characters[at + 1].at - characters[first].at);
    // The loop goes on before the run; at 0 it ends.
    at = first;
  }
  return line;
}

bool says_something(const std::string& text) {
  std::vector<Character> characters;
  inside::read_characters(text, characters);
  // An empty text says nothing either.
  return !std::ranges::all_of(
      characters, [](const Character& it) { return is_unseen(it.code) || is_blank(it.code); });
}

bool contains_profanity(const std::string& text) {
  return !Reading(in_one_line(text)).find_profane_spans().empty();
}

std::string sanitize_text(const std::string& text) {
  // Spans count bytes of the tidied text, so the pieces have to come from `reading.text` and not
  // from `text`.
  const Reading reading(in_one_line(text));
  std::string clean;
  size_t end = 0;
  // With a span of {3, 7}, bytes 0 to 2 are copied, *** is added, and copying goes on at 7. A
  // whole phrase gets a single ***, whatever its length.
  for (const Span& it : reading.find_profane_spans()) {
    clean += reading.text.substr(end, it.start - end) + "***";
    end = it.end;
  }
  return clean + reading.text.substr(end);
}
