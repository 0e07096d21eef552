#pragma once

#include "kit/buttons.h"

// What the lesson tells in pictures: a scene for one look, and a few words for those who read.
enum class Lesson : uint8_t { WELCOME, WEATHER, COMPLETION };
Part lesson_cards(Lesson);  // its three, beside each other
std::vector<std::string> pictures_of_lessons();
