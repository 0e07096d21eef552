#pragma once

#include <string_view>
#include <vector>

#include "engine/core/values.h"

namespace engine::inside {

constexpr uint32_t SHOWN_AS_PICTURE = 0xfe0f, SHOWN_AS_LETTER = 0xfe0e, LIGHTNING = 0x26a1;
constexpr uint32_t FIRST_EMOJI = 0x1f000;

struct Character {
  uint32_t code = 0;
  bool begins = true;  // what a reader calls a character; its accents and modifiers don't
  uint32_t at = 0;     // the text's byte
};

// Damaged bytes become U+FFFD each, and an accent a part of its letter where there is such a letter. Towers
// of accents, which would paint over the lines above, are cut off.
void read_characters(std::string_view text, std::vector<Character>&);

bool is_invisible(uint32_t character);  // a joiner, a soft hyphen or the like: it only guides its neighbours

// Digits and signs are neutral: they follow their neighbours.
enum Direction : uint8_t { NEUTRAL, LEFT_TO_RIGHT, RIGHT_TO_LEFT };
Direction direction_of(uint32_t character);

// Whether a line may end between these two: Unicode's rules, as far as a game's texts need them.
bool may_break_between(uint32_t before, uint32_t after);

}  // namespace engine::inside
