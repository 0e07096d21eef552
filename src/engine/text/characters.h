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

bool guides(uint32_t character);  // says how its neighbours look, and isn't seen itself

enum Way : uint8_t {
  EITHER,
  FORTH,
  BACK
};  // in which one reads it: numbers and signs follow their neighbours
Way way_of(uint32_t character);

// Whether a line may end between these two: Unicode's rules, as far as a game's texts need them.
bool may_part(uint32_t before, uint32_t after);

}  // namespace engine::inside
