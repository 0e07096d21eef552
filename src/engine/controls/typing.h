#pragma once

#include "engine/controls.h"

// What the keys do to a text and its caret. They count characters as a reader does: a face made of five
// letters is one.
namespace engine::inside {

// Typed by keys that have no letter. Enter is "\n".
inline constexpr std::string_view BACKSPACE = "\b", DELETE = "\x7f", TO_BEGIN = "\x02", TO_END = "\x03",
                                  TO_NEXT_FIELD = "\x04", TO_FIELD_BEFORE = "\x05";

void add(Typing& field, std::string_view typed);  // as much as there is room for, on one line
int erase_before_caret(Typing& field);            // gives how many letters made up the character
void erase_after_caret(Typing& field);
void set_caret(Typing& field, size_t before_character);
void move_caret(Typing& field, int by);
int characters_before_caret(const Typing& field);
std::string shown_text(const Typing& field);

}  // namespace engine::inside
