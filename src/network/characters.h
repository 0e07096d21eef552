/*
 * Counts and cuts UTF-8 text by code points, told apart by their first bytes.
 */
#pragma once

#include <algorithm>
#include <string>

// Players count letters, not the bytes of UTF-8.
inline bool begins_character(char byte) {
  // Bytes of the form 10xxxxxx continue a character; any other begins one.
  return (byte & 0xc0) != 0x80;
}
inline int count_characters(const std::string& text) {
  return int(std::ranges::count_if(text, begins_character));
}
inline std::string first_characters(const std::string& text, int most) {
  // `most` runs down at each beginning, and the cut falls before the one that finds it at 0:
  // "ação" with 2 gives "aç", never half a letter.
  const auto is_end = [&](char byte) { return begins_character(byte) && most-- <= 0; };
  const auto end = std::ranges::find_if(text, is_end);
  return {text.begin(), end};
}
