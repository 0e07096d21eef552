/*
 * Feeds chat lines and player labels to the text filter and the nickname reader and compares what
 * comes back with fixed tables. The second test takes its inputs from the word list itself, so a
 * word added there must also be masked in capitals, with an accent and with a digit.
 */
#include "social/word_filter.h"

#include <gtest/gtest.h>

#include "engine/core/values.h"
#include "social/nicknames.h"
#include "social/profane_words.h"

namespace {

TEST(WordFilter, masks_what_is_rude_and_nothing_else) {
  constexpr std::pair<const char*, const char*> LINES[] = {
      {"computador e cuidado", "computador e cuidado"},
      {"PÖRRA p0rr4 porrrrra m3rd4", "*** *** *** ***"},
      {"merdaaaa cuuu caralhoooo Bucetinha", "*** *** *** ***"},
      {"bucet caralh buceta123 100", "bucet *** *** 100"},
      {"f.d.p f_d_p p.q.p k.y.s c-u f-d-p v.s.f.", "*** *** *** *** *** f-d-p ***."},
      {"seu filho  da   puta!", "seu ***!"},
      {"filho, da puta", "filho, da ***"},
      {"vai tomar no cu", "vai ***"},
      {"puta merda", "***"},
      {"oi porra tudo bem", "oi *** tudo bem"},
      {"me😀rda 👨‍👩‍👧", "me😀rda 👨‍👩‍👧"},
      {"   ", "   "},
      {"mer\u200bda me\u00ad\u2060rda e merda\u0301", "*** *** e ***"},
      {"me\U000e0fffrda me\u2028rda me\ufff0\ufffcrda me\u2065rda", "*** *** *** ***"},
      {"mеrdа 𝖒𝖊𝖗𝖉𝖆 ｍｅｒｄａ mērda привет",
       "*** *** *** *** привет"},  // the first with letters of another alphabet
      {"oi\n[3P Ana] eu perco", "oi [3P Ana] eu perco"}};
  for (const auto& [line, masked] : LINES) {
    EXPECT_EQ(sanitize_text(line), masked);
    // The expected answer is read off the masked line: asterisks in it mean that the line counts
    // as rude.
    EXPECT_EQ(contains_profanity(line), std::string_view(masked).find("***") != std::string_view::npos)
        << line;
  }
}

TEST(WordFilter, knows_each_word_in_capitals_with_an_accent_and_with_a_digit) {
  // The three lists run in parallel: "a" at index 0 pairs with "Ã" and "4". Letters without such a
  // variant stand for themselves, which keeps the indices aligned.
  constexpr std::string_view LETTERS = "aeioucnst";
  constexpr const char *ACCENTS[] = {"Ã", "ê", "Í", "ö", "Ù", "Ç", "ñ", "s", "t"},
                       *DIGITS[] = {"4", "3", "1", "0", "u", "c", "n", "5", "7"};
  for (const std::string_view it : PROFANITY_EXACT_WORDS) {
    const std::string word(it);
    EXPECT_EQ(sanitize_text(upper_case(word)), "***") << word;
    for (size_t at = 0; at < word.size(); ++at)
      for (const auto& signs : {ACCENTS, DIGITS})
        if (const size_t letter = LETTERS.find(word[at]); letter != LETTERS.npos)
          EXPECT_EQ(sanitize_text(std::string(word).replace(at, 1, signs[letter])), "***") << word;
  }
}

TEST(Nicknames, are_the_same_wherever_somebody_sits) {
  for (const char* label : {"3P Ana", "3P • ANA", "3p:Ana", "[3P] Ana", "[3P] 3P Ana", " ana "})
    EXPECT_EQ(nickname_key(label), "ana") << label;
  // These come back whole: the seat is out of range, nothing separates it from the name, no name
  // follows, or it stands at the end.
  for (const char* label : {"9P Ana", "0P Ana", "3PAna", "[3P]", "3P", "", "Ana [3P]"})
    EXPECT_EQ(extract_clean_nickname(label), label);
  // Labels count seats from 1, Seat from 0.
  EXPECT_EQ(read_sender("[8P] Ana").seat, Seat{7});
}

}  // namespace
