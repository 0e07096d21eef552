#pragma once

#include <algorithm>
#include <string>

// Players count letters, not bytes.
inline int count_characters(const std::string& text) {
  return int(std::ranges::count_if(text, [](char byte) { return (byte & 0xc0) != 0x80; }));
}
