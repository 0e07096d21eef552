/*
 * Turns UTF-8 into the characters that text is laid out with, and answers what a layout asks about
 * them: whether they're invisible, which way they run and where a line may end. Reading goes
 * through the bytes once; utf8proc finds where a reader's characters begin, and accents are merged
 * into the letter before them where Unicode has a single code for both.
 */
#include "engine/text/characters.h"

#include <utf8proc.h>

namespace engine::inside {

namespace {

constexpr uint32_t UNREADABLE = 0xfffd, NOTHING = 0x2060;
constexpr uint32_t SOFT_HYPHEN = 0xad, NO_WIDTH = 0x200b, HYPHEN = 0x2010, SHORT_DASH = 0x2013,
                   LONG_DASH = 0x2014;

constexpr int MOST_ACCENTS = 3;

// Wider than its name: kana, Hangul syllables and emoji count too.
bool ideograph(uint32_t it) {
  return (it >= 0x2e80 && it < 0xd7b0) || (it >= 0xf900 && it < 0xfb00) || it >= FIRST_EMOJI;
}

// Changes the letter only if the pair becomes a single code: e and U+0301 become U+00E9.
bool composed(uint32_t& letter, uint32_t accent) {
  utf8proc_int32_t pair[] = {utf8proc_int32_t(letter), utf8proc_int32_t(accent)};
  if (utf8proc_normalize_utf32(pair, 2, UTF8PROC_COMPOSE) != 1) return false;
  letter = uint32_t(pair[0]);
  return true;
}

}  // namespace

void read_characters(std::string_view text, std::vector<Character>& characters) {
  characters.clear();
  const auto* const bytes = reinterpret_cast<const utf8proc_uint8_t*>(text.data());
  utf8proc_int32_t state = 0, before = 0;
  int accents = 0;
  for (size_t at = 0, next; at < text.size(); at = next) {
    utf8proc_int32_t code = 0;
    const utf8proc_ssize_t length = utf8proc_iterate(bytes + at, utf8proc_ssize_t(text.size() - at), &code);
    // At least one byte onwards, even where decoding fails, or the loop would never end.
    next = at + size_t(std::max<utf8proc_ssize_t>(1, length));
    if (length <= 0) code = UNREADABLE;
    if (utf8proc_category(code) == UTF8PROC_CATEGORY_CC) code = NOTHING;
    const bool begins = characters.empty() || utf8proc_grapheme_break_stateful(before, code, &state);
    // Remembered even if the character is dropped or merged below, because the next break depends
    // on the text as it was written.
    before = code;
    const utf8proc_category_t kind = utf8proc_category(code);  // what isn't seen parts no accents
    if (kind != UTF8PROC_CATEGORY_CF && kind != UTF8PROC_CATEGORY_CN)
      accents = kind == UTF8PROC_CATEGORY_MN ? accents + 1 : 0;
    // The first character always begins, so back() is never asked of an empty list. A fourth
    // accent in a row is neither merged nor added.
    if (accents <= MOST_ACCENTS && (begins || !composed(characters.back().code, uint32_t(code))))
      characters.push_back({uint32_t(code), begins, uint32_t(at)});
  }
}

bool is_invisible(uint32_t it) {
  return it == SHOWN_AS_PICTURE || it == SHOWN_AS_LETTER || (it >= NO_WIDTH && it <= 0x200f) ||
         it == SOFT_HYPHEN || it == NOTHING || it == 0xfeff;
}

Direction direction_of(uint32_t character) {
  switch (utf8proc_get_property(utf8proc_int32_t(character))->bidi_class) {
    case UTF8PROC_BIDI_CLASS_L:
      return LEFT_TO_RIGHT;
    case UTF8PROC_BIDI_CLASS_R:
    case UTF8PROC_BIDI_CLASS_AL:
      return RIGHT_TO_LEFT;
    default:
      return NEUTRAL;
  }
}

bool may_break_between(uint32_t before, uint32_t after) {
  const bool hyphen = before == '-' || before == '/' || before == HYPHEN;
  // Only before a letter, so that "-5" stays whole while "well-known" may part after its hyphen.
  if (hyphen) return utf8proc_category(utf8proc_int32_t(after)) <= UTF8PROC_CATEGORY_LO;  // a letter
  if (before == SOFT_HYPHEN) return true;
  if (std::max(before, after) < 0x2000) return false;
  if (before == NO_WIDTH || before == SHORT_DASH || before == LONG_DASH) return true;
  if (is_invisible(before)) return ideograph(after);
  // The categories from here on hold punctuation, signs and spaces. A Chinese character may part
  // from a following "a", but not from a following ")".
  const bool punctuation = utf8proc_category(utf8proc_int32_t(after)) >= UTF8PROC_CATEGORY_PC;
  return ideograph(after) || (ideograph(before) && !punctuation);
}

}  // namespace engine::inside
