#pragma once

#include <algorithm>
#include <string>

// Players count letters, not bytes.
inline int count_characters(const std::string& text) {
  return int(std::ranges::count_if(text, [](char byte) { return (byte & 0xc0) != 0x80; }));
}

inline std::string first_characters(const std::string& text, int most) {
  const auto begins = [](char byte) { return (byte & 0xc0) != 0x80; };
  const auto end = std::ranges::find_if(text, [&](char byte) { return begins(byte) && most-- <= 0; });
  return {text.begin(), end};
}
