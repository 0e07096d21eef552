#pragma once

#include "kit/buttons.h"

// The lesson's cards: each has a scene that explains itself, and a few words.
enum class Lesson : uint8_t { WELCOME, WEATHER, COMPLETION };
Part lesson_cards(Lesson);  // three, beside each other
std::vector<std::string> pictures_of_lessons();
