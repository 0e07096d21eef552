#pragma once

#include <cstdint>

// Opens samples at random, three at a time, and presses, drags, types, resizes and closes whatever is there.
// It finds most in a build with the address checker: build/checked/gallery --shake 300
void shake(double seconds, uint64_t seed);
