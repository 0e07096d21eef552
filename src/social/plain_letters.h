#pragma once

#include <cstdint>
#include <string_view>

// Letters of other alphabets, and which of ours they look like.
constexpr uint32_t our_letter(uint32_t letter) {
  constexpr std::u32string_view THEIRS = U"АВЕЅІЈКМНОРСТУХаеѕіјорсухһԁԛԝΑΒΕΖΗΙΚΜΝΟΡΤΥΧορνıɑɡ",
                                OURS = U"ABESIJKMHOPCTYXaesijopcyxhdqwABEZHIKMNOPTYXopviag";
  static_assert(THEIRS.size() == OURS.size());
  const size_t at = THEIRS.find(char32_t(letter));
  return at == THEIRS.npos ? letter : OURS[at];
}

// "Ã" and "a" are one letter to whoever compares words. A character that is none is given back as a blank.
constexpr char plain_letter(uint32_t character) {
  constexpr std::string_view ACCENTED = "aaaaaa ceeeeiiii nooooo  uuuu   ";  // À to ß, and à to ÿ
  if (character >= 0xc0 && character <= 0xff) return ACCENTED[(character - 0xc0) % 32];
  if (character >= 'A' && character <= 'Z') return char(character + 32);
  return character > ' ' && character < 0x7f ? char(character) : ' ';
}

// "m3rda" is read as it's meant.
constexpr char read_as_letter(char it) {
  constexpr std::string_view SIGNS = "@431!0$57", LETTERS = "aaeiiosst";
  const size_t found = SIGNS.find(it);
  return found == SIGNS.npos ? it : LETTERS[found];
}
