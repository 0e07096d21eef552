#pragma once

#include "engine/controls.h"

// What the keys do to a text and its caret. They count characters as a reader does: a face made of five
// letters is one.
namespace engine::inside {

void add(Typing& field, std::string_view typed);  // as much as there is room for, on one line
int take_back(Typing& field);                     // tells how many letters made up the character
void set_caret(Typing& field, size_t before_character);
void move_caret(Typing& field, int by);
std::string shown_text(const Typing& field);

}  // namespace engine::inside
