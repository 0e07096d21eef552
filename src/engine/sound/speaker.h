#pragma once

#include <functional>

#include "engine/sounds.h"

namespace engine {

struct Files;

// The machine's loudspeaker. Where there is none, or it goes, everything runs on in silence.
std::unique_ptr<Sounds> make_sounds(const Files& resources);

// For tests: nothing is heard, and sounds end as `clock` goes on.
std::unique_ptr<Sounds> make_silent_sounds(const Files& resources, std::function<Seconds()> clock);

}  // namespace engine
