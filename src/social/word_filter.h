#pragma once

#include <cstdint>
#include <string>

// Masks what nobody should have to read in what others write: chat lines, nicknames, names of rooms. It looks
// for whole words, also with accents, digits for letters, or letters drawn out. A decent word in which a rude
// one only happens to stand is left alone.
bool contains_profanity(const std::string& text);
std::string sanitize_text(const std::string& text);  // "***" instead of each, all in one line

// What players write is one line, or it would look like somebody else's next one. Signs that nobody sees go
// from between its letters.
std::string in_one_line(const std::string& text);
bool is_unseen(uint32_t character);
bool says_something(const std::string& text);  // or nobody sees a letter of it
